#pragma once

#include "engine/render/Sprite.h"
#include "engine/text/Label.h"
#include "engine/ui/Widget.h"

namespace engine {

/// A plain box for other widgets, with a background image if it has one, stretched to its size as a
/// nine-slice.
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

/// An image with a title on it, and another image for the pressed look. It takes its image's size; given
/// another size, it stretches the image.
class Button : public Widget {
public:
	Button();
	static Ref<Button> create(const std::string& normalFile, const std::string& pressedFile = {});

	void loadNormalImage(const std::string& fileName);
	void setTitle(const std::string& text);
	void setTitleColour(Colour colour);
	void setTitleFontSize(float fontSize);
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
