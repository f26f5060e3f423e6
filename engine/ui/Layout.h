#pragma once

#include "engine/render/Sprite.h"
#include "engine/ui/Widget.h"

namespace engine {

/// A plain box for other widgets, with a background image if it has
/// one, stretched to its size as a nine-slice.
class Layout : public Widget {
public:
	static Ref<Layout> create() { return makeRef<Layout>(); }

	void setBackgroundImage(const std::string& fileName);
	Ref<Widget> clone() const override;

protected:
	void onSizeChanged() override;

private:
	std::string backgroundFile_;
	Ref<Sprite> background_;
};

} // namespace engine
