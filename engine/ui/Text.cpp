/*
 * Wraps a label in a widget that takes the label's size when its text is set and keeps the label
 * in its middle.
 */
#include "engine/ui/Text.h"

namespace engine {

namespace {

constexpr float kPressedScale = 1.1f;

} // namespace

Text::Text(const std::string& text, const std::string& font, float fontSize)
	: label_(Label::create(text, font, fontSize)) {
	addChild(label_);
	setContentSize(label_->contentSize());
}

void Text::setText(const std::string& text) {
	label_->setText(text);
	setContentSize(label_->contentSize());
}

void Text::setPressed(bool pressed) {
	// Only the label is scaled; the widget's content size stays the same, so its neighbours
	// needn't move.
	label_->setScale(pressed && zoomsWhenPressed_ ? kPressedScale : 1.0f);
}

void Text::onSizeChanged() {
	label_->setPosition(contentSize().centre());
}

Ref<Widget> Text::clone() const {
	auto copy = create({}, {}, 0.0f);
	copy->label_->copyTextFrom(*label_);
	copy->zoomsWhenPressed_ = zoomsWhenPressed_;
	copyTo(*copy);
	return copy;
}

} // namespace engine
