/*
 * Keeps at most one background sprite beneath a widget's other children and fits it to the
 * widget's size.
 */
#include "engine/ui/Layout.h"

namespace engine {

namespace {

constexpr int kBackgroundZ = -1; // under everything else in the widget

} // namespace

void Layout::setBackgroundImage(const std::string& fileName) {
	backgroundFile_ = fileName;
	if (background_)
		removeChild(background_.get());
	background_ = Sprite::withFile(fileName);
	const Size picture = background_->contentSize();
	// The border is a third of the shorter side: a 90 by 60 picture gives 20.
	background_->setNineSlice(std::min(picture.width, picture.height) / 3.0f);
	addChild(background_, kBackgroundZ);
	// The new sprite still has its picture's own size.
	onSizeChanged();
}

void Layout::onSizeChanged() {
	if (!background_)
		return;
	background_->setContentSize(contentSize());
	background_->setPosition(contentSize().centre());
}

Ref<Widget> Layout::clone() const {
	auto copy = create();
	copyTo(*copy);
	if (background_)
		copy->setBackgroundImage(backgroundFile_);
	return copy;
}

} // namespace engine
