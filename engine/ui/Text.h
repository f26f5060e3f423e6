#pragma once

#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace engine {

/// A line of text as a widget. It is as large as the text.
class Text : public Widget {
public:
	Text(const std::string& text, const std::string& font, float fontSize);
	static Ref<Text> create(const std::string& text, const std::string& font, float fontSize) {
		return makeRef<Text>(text, font, fontSize);
	}

	void setText(const std::string& text);
	/// For the text's look; what changes its size goes through the widget.
	Label* label() const { return label_.get(); }
	/// Whether the text grows while it is pressed.
	void setZoomsWhenPressed(bool zooms) { zoomsWhenPressed_ = zooms; }
	Ref<Widget> clone() const override;
	void setPressed(bool pressed) override;

protected:
	void onSizeChanged() override;

private:
	Ref<Label> label_;
	bool zoomsWhenPressed_ = false;
};

} // namespace engine
