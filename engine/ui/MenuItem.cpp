/*
 * Implements what a menu can press: the base item holds the callback and the enabled and selected
 * states, and the others add a look. Sprite items swap two pictures, label items scale their text,
 * and toggles show one of several nested items. A selection changes only the look; activate runs
 * the callback.
 */
#include "engine/ui/MenuItem.h"

#include "engine/scene/Actions.h"

namespace engine {

namespace {

constexpr float kPressedLabelScale = 1.1f;
constexpr float kLabelGrowSeconds = 0.1f;
constexpr int kPlateZ = -1; // under the text and its signs

} // namespace

MenuItem::MenuItem(Callback callback) : callback_(std::move(callback)) {
	setAnchor(0.5f, 0.5f);
	setCascadesOpacity(true);
}

void MenuItem::activate() {
	if (!enabled_ || !callback_)
		return;
	// The callback may drop the last other reference to the item, which would destroy the callback
	// while it runs.
	const Ref<MenuItem> keptAlive(this);
	callback_(this);
}

SpriteMenuItem::SpriteMenuItem(const Ref<Node>& normal, const Ref<Node>& pressed, Callback callback)
	: MenuItem(std::move(callback)) {
	setNormalImage(normal);
	setPressedImage(pressed);
}

Ref<SpriteMenuItem> SpriteMenuItem::withFrames(const std::string& normal, const std::string& pressed,
                                               Callback callback) {
	return create(Sprite::withFrame(normal), Sprite::withFrame(pressed), std::move(callback));
}

void SpriteMenuItem::setNormalImage(const Ref<Node>& image) {
	// The field is changed before replace is called, which looks at both fields to see whether the
	// old picture is still in use.
	const Ref<Node> before = std::exchange(normal_, image);
	replace(before, image);
	// Without a picture the item keeps its former size.
	if (image)
		setContentSize(image->boundingBox().size);
	showCurrentImage();
}

void SpriteMenuItem::setPressedImage(const Ref<Node>& image) {
	const Ref<Node> before = std::exchange(pressed_, image);
	replace(before, image);
	showCurrentImage();
}

void SpriteMenuItem::setSelected(bool selected) {
	MenuItem::setSelected(selected);
	showCurrentImage();
}

void SpriteMenuItem::replace(const Ref<Node>& before, const Ref<Node>& image) {
	// A node that still serves as the other picture has to stay a child.
	if (before && before != normal_ && before != pressed_)
		removeChild(before.get());
	// One node used for both looks is added only once.
	if (image && image->parent() != this)
		addChild(image);
}

/// The item is as large as its usual picture, and both pictures lie
/// on its middle, wherever their anchors are.
void SpriteMenuItem::showCurrentImage() {
	// Without a pressed picture the usual one stays in view.
	const Ref<Node>& current = isSelected() && pressed_ ? pressed_ : normal_;
	for (const Ref<Node>& image : {normal_, pressed_})
		if (image) {
			const Size size = image->boundingBox().size;
			// A 40 by 20 picture anchored at its lower-left corner is put 20 left of and 10 below
			// the middle, which centres it.
			const Vec2 anchor = image->anchor() - Vec2(0.5f, 0.5f);
			image->setPosition(contentSize().centre() + Vec2(anchor.x * size.width, anchor.y * size.height));
			image->setVisible(image == current);
		}
}

LabelMenuItem::LabelMenuItem(const Ref<Label>& label, Callback callback)
	: MenuItem(std::move(callback)), label_(label) {
	addChild(label_);
	setSizeIsDue();
}

void LabelMenuItem::measure() const {
	setMeasuredSize(label_->contentSize());
	label_->setPosition(contentSize().centre());
	setSizeIsDue(); // the text may change at any time
}

void LabelMenuItem::setPlate(const Ref<Node>& plate) {
	if (plate_)
		label_->removeChild(plate_.get());
	plate_ = plate;
	// As a child of the label, the plate grows together with the text.
	if (plate_)
		label_->addChild(plate_, kPlateZ);
}

Rect LabelMenuItem::touchArea() const {
	return plate_ ? plate_->boundingBox() : MenuItem::touchArea();
}

void LabelMenuItem::setSelected(bool selected) {
	if (selected == isSelected())
		return;
	MenuItem::setSelected(selected);
	// While an action runs, the scale may be halfway, say 1.05. Taking that as the usual one would
	// leave the label larger after each quick press.
	if (selected && label_->runningActionCount() == 0)
		usualScale_ = label_->scaleX();
	// Growing and shrinking must not work on the scale at the same time.
	label_->stopAction(growing_.get());
	const float scale = selected ? usualScale_ * kPressedLabelScale : usualScale_;
	// Outside a running scene the scale is set at once.
	if (isRunning())
		growing_ = label_->runAction(scaleTo(kLabelGrowSeconds, scale));
	else
		label_->setScale(scale);
}

ToggleMenuItem::ToggleMenuItem(std::vector<Ref<MenuItem>> items, Callback callback)
	: MenuItem(std::move(callback)), items_(std::move(items)) {
	// The other methods use the items without checking for null.
	std::erase(items_, nullptr);
	for (const Ref<MenuItem>& item : items_)
		addChild(item);
	setSelectedIndex(0);
}

void ToggleMenuItem::setSelectedIndex(int index) {
	if (index < 0 || index >= static_cast<int>(items_.size()))
		return;
	selectedIndex_ = index;
	const Ref<MenuItem>& shown = items_[static_cast<std::size_t>(index)];
	// Compares items rather than indices, so an item listed twice is visible at both of its
	// places.
	for (const Ref<MenuItem>& item : items_)
		item->setVisible(item == shown);
	setContentSize(shown->boundingBox().size);
	shown->setPosition(contentSize().centre());
}

void ToggleMenuItem::setSelected(bool selected) {
	MenuItem::setSelected(selected);
	// Only the shown item gets the look. Menu clears it before it calls activate, so the toggle
	// doesn't move on from an item that still looks pressed.
	if (MenuItem* item = selectedItem())
		item->setSelected(selected);
}

void ToggleMenuItem::activate() {
	if (!isEnabled())
		return;
	// Moves on first, so the callback sees the new index; of three items, 2 is followed by 0. The
	// nested items' own callbacks are not called.
	if (!items_.empty())
		setSelectedIndex((selectedIndex_ + 1) % static_cast<int>(items_.size()));
	MenuItem::activate();
}

} // namespace engine
