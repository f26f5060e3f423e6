#include "tests/support/Overlaps.h"

#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "engine/ui/ListView.h"
#include "engine/ui/MenuItem.h"
#include "widgets/PageControl.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

bool isBelow(const Node* node, const Node* ancestor) {
	while (node && node != ancestor)
		node = node->parent();
	return node;
}

/// Where a text shows: boxes are wider, and hold it at the top of their middle.
Rect placeOfText(const Label& label, float lineGap) {
	const Ref<Label> line = Label::create("", "", 0.0f);
	line->copyTextFrom(label);
	line->setBox(0.0f, 0.0f);
	const Size box = label.contentSize();
	const Size text(std::min(line->contentSize().width, box.width), line->contentSize().height);
	return {(box.width - text.width) * 0.5f, box.height - text.height * (1.0f - lineGap), text.width,
	        text.height * (1.0f - 2.0f * lineGap)};
}

Rect inWorld(const Node& node, const Rect& place) {
	const Vec2 a = node.toWorldSpace(place.origin);
	const Vec2 b = node.toWorldSpace({place.maxX(), place.maxY()});
	return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

void collect(Node* node, float lineGap, std::vector<Thing>& things) {
	if (!node->isVisible())
		return;
	node->stopAllActions();
	node->setRotation(0.0f);
	const auto add = [&](const std::string& name, const Rect& place) {
		const Rect inTheWorld = inWorld(*node, place);
		if (inTheWorld.intersects(Director::get().visibleRect()))
			things.push_back({node, name, inTheWorld});
	};
	const Rect whole({}, node->contentSize());
	if (dynamic_cast<ListView*>(node)) {
		add("list", whole); // may hold more than it shows
		return;
	}
	if (const auto* label = dynamic_cast<Label*>(node); label && !label->text().empty())
		add(label->text(), placeOfText(*label, lineGap));
	else if (dynamic_cast<MenuItem*>(node) && !dynamic_cast<LabelMenuItem*>(node)) // its text counts
		add("button " + std::to_string(node->tag()), whole);
	else if (dynamic_cast<PageControl*>(node))
		for (const Ref<Node>& dot : node->children())
			add("dot", dot->boundingBox());
	for (const Ref<Node>& child : node->children())
		collect(child.get(), lineGap, things);
}

} // namespace

std::vector<Thing> thingsIn(Node* node, float lineGap) {
	std::vector<Thing> things;
	collect(node, lineGap, things);
	return things;
}

void expectNoOverlaps(const std::vector<Thing>& things) {
	const Rect visible = Director::get().visibleRect();
	for (std::size_t i = 0; i < things.size(); ++i) {
		const Rect& place = things[i].place;
		EXPECT_TRUE(visible.contains(place.origin) && visible.contains({place.maxX(), place.maxY()}))
			<< things[i].name << " reaches beyond the screen";
		for (std::size_t j = 0; j < i; ++j)
			EXPECT_TRUE(isBelow(things[i].node, things[j].node) || !place.intersects(things[j].place))
				<< things[i].name << " lies over " << things[j].name;
	}
}
