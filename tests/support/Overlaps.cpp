/*
 * Flattens a node tree into named rectangles in world space, then compares them pair by pair. The
 * walk takes a parent before its children, so a thing's ancestors stand before it in the list. The
 * check relies on that order: it sets each thing only against earlier ones, and excuses an overlap
 * only where the later one lies below the earlier. Collecting changes the scene, as it stops
 * actions and turns visited nodes upright.
 */
#include "tests/support/Overlaps.h"

#include "engine/files/PropertyList.h"
#include "engine/render/SpriteFrame.h"
#include "engine/scene/Director.h"
#include "engine/text/Label.h"
#include "engine/ui/ListView.h"
#include "engine/ui/MenuItem.h"
#include "widgets/PageControl.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

constexpr const char* kButtonSheet = "menus_1.plist";

// A node counts as below itself. The climb ends at the ancestor or at the null past the root, so
// the pointer that is left is the answer.
bool isBelow(const Node* node, const Node* ancestor) {
	while (node && node != ancestor)
		node = node->parent();
	return node;
}

/// The name of the picture that a button shows, by which a person knows it; its tag when it has none.
std::string nameOf(const MenuItem& item) {
	// A toggle shows the picture of its selected item, so that one gives the name.
	const auto* toggle = dynamic_cast<const ToggleMenuItem*>(&item);
	const auto* button = dynamic_cast<const SpriteMenuItem*>(toggle ? toggle->selectedItem() : &item);
	const auto* picture = button ? dynamic_cast<const Sprite*>(button->normalImage()) : nullptr;
	const PropertyValue sheet = readPropertyList(kButtonSheet);
	if (picture && picture->frame())
		for (const auto& [name, entry] : sheet["frames"].asDictionary())
			if (SpriteFrameCache::get().frame(name) == picture->frame())
				return name;
	return "button " + std::to_string(item.tag());
}

Rect inWorld(const Node& node, const Rect& place) {
	// Two opposite corners are enough only while nothing is turned, which is why collect() resets
	// a node's rotation before it measures.
	return Rect::between(node.toWorldSpace(place.origin), node.toWorldSpace({place.maxX(), place.maxY()}));
}

void collect(Node* node, std::vector<Thing>& things) {
	if (!node->isVisible())
		return;
	node->stopAllActions();
	node->setRotation(0.0f);
	const auto add = [&](const std::string& name, const Rect& place) {
		const Rect inTheWorld = inWorld(*node, place);
		// What lies wholly off the screen is dropped here; what lies partly on it stays, for
		// expectNoOverlaps() to report.
		if (inTheWorld.intersects(Director::get().visibleRect()))
			things.push_back({node, name, inTheWorld});
	};
	const Rect whole({}, node->contentSize());
	if (dynamic_cast<ListView*>(node)) {
		add("list", whole); // may hold more than it shows
		return;
	}
	// The order of the cases matters: a LabelMenuItem is caught before the general MenuItem. If
	// its touch area is just its own size, it adds nothing, and its label is met among the
	// children.
	if (const auto* label = dynamic_cast<Label*>(node); label && !label->text().empty())
		add(label->text(), label->inkRect());
	else if (const auto* text = dynamic_cast<LabelMenuItem*>(node); text && text->touchArea() != whole)
		add("plate of " + text->label()->text(), text->touchArea());
	else if (const auto* button = dynamic_cast<MenuItem*>(node); button && !text) // a bare text counts itself
		add(nameOf(*button), whole);
	else if (dynamic_cast<PageControl*>(node))
		for (const Ref<Node>& dot : node->children())
			add("dot", dot->boundingBox());
	for (const Ref<Node>& child : node->children())
		collect(child.get(), things);
}

} // namespace

std::vector<Thing> thingsIn(Node* node) {
	std::vector<Thing> things;
	collect(node, things);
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
