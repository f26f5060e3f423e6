/*
 * Reports changes of content size to the subclass, hands a press down to touchable child widgets,
 * and copies widget trees by letting copyTo fill in a fresh object.
 */
#include "engine/ui/Widget.h"

namespace engine {

Widget::Widget() {
	setAnchor(0.5f, 0.5f);
}

void Widget::setContentSize(Size size) {
	if (size == contentSize())
		return;
	Node::setContentSize(size);
	onSizeChanged();
}

void Widget::setPressed(bool pressed) {
	for (const Ref<Node>& child : children())
		if (auto* widget = dynamic_cast<Widget*>(child.get()); widget && widget->isTouchEnabled())
			widget->setPressed(pressed);
}

Ref<Widget> Widget::clone() const {
	auto copy = makeRef<Widget>();
	copyTo(*copy);
	return copy;
}

void Widget::copyTo(Widget& copy) const {
	copy.setContentSize(contentSize());
	copy.setAnchor(anchor());
	copy.setPosition(position());
	copy.setScale(scaleX(), scaleY());
	copy.setRotation(rotation());
	copy.setVisible(isVisible());
	copy.setOpacity(opacity());
	copy.setCascadesOpacity(cascadesOpacity());
	copy.setColour(colour());
	copy.setTag(tag());
	copy.setName(name());
	copy.setTouchEnabled(touchEnabled_);
	// Children that aren't widgets are left out, so a subclass that draws with sprites or labels
	// has to rebuild them in its own clone.
	for (const Ref<Node>& child : children())
		if (const auto* widget = dynamic_cast<const Widget*>(child.get()))
			copy.addChild(widget->clone(), child->zOrder());
}

} // namespace engine
