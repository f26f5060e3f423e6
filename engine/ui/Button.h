#pragma once

#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace engine {

/// An image with a title on it, and another image for the pressed look. It takes its image's size; given
/// another size, it stretches the image.
class Button : public Widget {
public:
	Button();
	static Ref<Button> create(const std::string& normalFile, const std::string& pressedFile = {});

	void loadNormalImage(const std::string& fileName);
	void setTitle(const std::string& text);
	void setTitleColour(Colour colour);
	Label* titleLabel() const { return title_.get(); }
	Ref<Widget> clone() const override;
	void setPressed(bool pressed) override;

protected:
	void onSizeChanged() override;

private:
	std::string normalFile_;
	std::string pressedFile_;
	Ref<Sprite> image_;
	Ref<Label> title_;
};

} // namespace engine
