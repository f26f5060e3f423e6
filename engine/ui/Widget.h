#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// The base of the widget kit: a node that hears of its own changes of size, and that can be copied with
/// everything in it, so that a list can make its items from one model. Its anchor is its centre.
class Widget : public Node {
public:
	Widget();

	virtual bool init() { return true; }

	void setContentSize(Size size) final;

	/// Whether fingers have an effect on the widget.
	bool isTouchEnabled() const { return touchEnabled_; }
	void setTouchEnabled(bool enabled) { touchEnabled_ = enabled; }

	/// A copy of the widget, its look and its child widgets.
	virtual Ref<Widget> clone() const;

	/// How the widget looks while a finger presses it. It tells the
	/// widgets in it that fingers have an effect on.
	virtual void setPressed(bool pressed);

protected:
	/// Called after the content size has changed.
	virtual void onSizeChanged() {}
	void copyTo(Widget& copy) const;

private:
	bool touchEnabled_ = false;
};

} // namespace engine
