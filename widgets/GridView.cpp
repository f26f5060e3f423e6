/*
 * Keeps widgets in a table of shared references that mirrors the grid's children, and derives each
 * slot's place from the content size, the gap and the dimensions. Adding a widget fits it at once,
 * while a change of size, gap or dimensions fits them all again. Searches run over one list of
 * positions, and a position outside the grid serves as the answer for no match. Changing the
 * dimensions first sorts the old table into a new one, then fits what remains.
 */
#include "widgets/GridView.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace gridview {

namespace {

/// The size of one of `count` equal parts of a length, with gaps between them, in whole units.
float partOf(float length, unsigned int count, float gap) {
	// Without this, a count of 0 would wrap around in count - 1 and then divide by zero. Otherwise
	// a length of 330 in 3 parts with gaps of 10 gives 310 / 3, rounded to 103.
	if (count == 0)
		return 0.0f;
	return std::round((length - gap * static_cast<float>(count - 1)) / static_cast<float>(count));
}

} // namespace

Ref<GridView> GridView::create(unsigned int rows, unsigned int cols, float gap) {
	auto grid = makeRef<GridView>(rows, cols, gap);
	return grid->init() ? grid : nullptr;
}

bool GridView::init() {
	if (!Widget::init())
		return false;
	DoInit();
	return true;
}

void GridView::DoInit() {
	setCascadesOpacity(true);
	// The table is empty until this runs, yet positions are checked against the dimensions alone,
	// so components must not be looked up earlier.
	components_.assign(rows_, std::vector<Ref<Widget>>(cols_));
}

Size GridView::get_slot_size(const Position& /*position*/) const {
	return {partOf(contentSize().width, cols_, gap_), partOf(contentSize().height, rows_, gap_)};
}

Vec2 GridView::get_slot_origin(const Position& position) const {
	const Size slot = get_slot_size(position);
	const auto column = static_cast<float>(position.col);
	// Rows count from the top but y grows upwards. With 3 rows of height 100 and a gap of 10, row
	// 0 starts at 220 and row 2 at 0. The position must be valid, or the unsigned subtraction
	// wraps around.
	const auto rowFromBelow = static_cast<float>(rows_ - 1 - position.row);
	return {std::round(column * slot.width + column * gap_),
	        std::round(rowFromBelow * slot.height + rowFromBelow * gap_)};
}

Rect GridView::get_slot_area(const Position& position) const {
	return {get_slot_origin(position), get_slot_size(position)};
}

void GridView::set_dimension(unsigned int rows, unsigned int cols) {
	rows_ = rows;
	cols_ = cols;
	// Sorting needs the new dimensions to tell which slots stay, and must come before fitting,
	// which looks up the table by those dimensions.
	RecicleComponents();
	ScaleComponents();
	AlignComponents();
}

void GridView::set_gap(float gap) {
	gap_ = gap;
	ScaleComponents();
	AlignComponents();
}

void GridView::onSizeChanged() {
	Widget::onSizeChanged();
	ScaleComponents();
	AlignComponents();
}

void GridView::set_component(const Position& position, Widget* widget) {
	Widget* const present = get_component(position);
	if (present == widget)
		return;
	// Holds the new widget while the old one goes, in case the old one had the last reference to
	// it. Both steps below ignore null, which is how null merely empties a slot.
	const Ref<Widget> keptAlive(widget);
	RemoveComponent(position, present);
	AddComponent(position, widget);
}

void GridView::AddComponent(const Position& position, Widget* widget) {
	if (!widget || !IsValidPosition(position))
		return;
	const Ref<Widget> component(widget);
	// Clears the slot the widget may have had before. The reference above keeps it alive if the
	// table held the last one. An occupant of the target slot is not removed as a child here, so
	// the slot must be empty.
	forget(widget);
	addChild(component);
	components_[position.row][position.col] = component;
	DoScaleComponent(position, widget);
	DoAlignComponent(position, widget);
}

void GridView::RemoveComponent(const Position& position, Widget* widget) {
	if (!widget || !IsValidPosition(position))
		return;
	const Ref<Widget> component(widget);
	forget(widget);
	removeChild(widget);
	components_[position.row][position.col] = nullptr;
}

void GridView::RemoveAllComponents() {
	for (const Position& position : positions())
		DiscardComponent(position);
}

/// A widget has one slot at most.
void GridView::forget(const Widget* widget) {
	for (auto& row : components_)
		for (Ref<Widget>& component : row)
			if (component == widget)
				component = nullptr;
}

std::vector<Position> GridView::positions() const {
	std::vector<Position> all;
	// Widened before multiplying, so that the product is not cut to the range of unsigned int.
	all.reserve(std::size_t{rows_} * cols_);
	for (unsigned int row = 0; row < rows_; ++row)
		for (unsigned int col = 0; col < cols_; ++col)
			all.emplace_back(row, col);
	return all;
}

Position GridView::get_slot(const PositionPredicate& predicate) const {
	// Calling an empty function would throw, so it counts as matching nothing.
	if (!predicate)
		return {};
	const std::vector<Position> all = positions();
	const auto found = std::find_if(all.begin(), all.end(), predicate);
	return found == all.end() ? Position() : *found;
}

// A point in a gap between slots belongs to none and gives the default position.
Position GridView::get_slot(Vec2 point) const {
	return get_slot([&](Position position) { return get_slot_area(position).contains(point); });
}

Widget* GridView::get_component(const Position& position) const {
	return IsValidPosition(position) ? components_[position.row][position.col].get() : nullptr;
}

Widget* GridView::get_component(const ComponentPredicate& predicate) const {
	if (!predicate)
		return nullptr;
	// The predicate also sees empty slots, with null. If it accepts one, the search ends there and
	// the result is null, just as for no match.
	return get_component(
		get_slot([&](Position position) { return predicate(position, get_component(position)); }));
}

Widget* GridView::get_component(Vec2 point) const {
	// Tests the widget's own box, so a point in the slot beside a narrow widget finds nothing.
	return get_component(
		[&](Position, Widget* component) { return component && component->boundingBox().contains(point); });
}

void GridView::IteratePositions(const PositionCallback& callback) const {
	if (!callback)
		return;
	for (const Position& position : positions())
		callback(position);
}

void GridView::Iterate(const ComponentCallback& callback) const {
	if (!callback)
		return;
	for (const Position& position : positions())
		callback(position, get_component(position));
}

void GridView::ScaleComponents() {
	for (const Position& position : positions())
		ScaleComponent(position);
}

void GridView::AlignComponents() {
	for (const Position& position : positions())
		AlignComponent(position);
}

void GridView::ScaleComponent(const Position& position) {
	DoScaleComponent(position, get_component(position));
}

void GridView::AlignComponent(const Position& position) {
	DoAlignComponent(position, get_component(position));
}

void GridView::DoScaleComponent(const Position& position, Widget* widget) const {
	DoScaleComponent(widget, get_slot_size(position));
}

void GridView::DoScaleComponent(Widget* widget, const Size& size) const {
	// The smaller ratio keeps the proportions: a 200 by 100 widget in a 100 by 100 slot gets 0.5
	// and fills 100 by 50. A widget without a size is skipped, as it would divide by zero.
	if (widget && !widget->contentSize().isEmpty())
		widget->setScale(
			std::min(size.width / widget->contentSize().width, size.height / widget->contentSize().height));
}

void GridView::DoAlignComponent(const Position& position, Widget* widget) const {
	if (!widget)
		return;
	// The anchor goes to the middle so that the position means the widget's centre; an anchor set
	// by the caller is lost.
	widget->setAnchor(0.5f, 0.5f);
	widget->setPosition(get_slot_area(position).centre());
}

void GridView::RecicleComponents() {
	Table table(rows_, std::vector<Ref<Widget>>(cols_));
	// Walks the old table by its own sizes, as the dimensions are already the new ones. From 3 by
	// 3 to 2 by 4, rows 0 and 1 are kept, row 2 is discarded and column 3 starts empty.
	for (unsigned int row = 0; row < components_.size(); ++row)
		for (unsigned int col = 0; col < components_[row].size(); ++col)
			ReciclePosition({row, col}, table);
	components_ = std::move(table);
}

void GridView::ReciclePosition(const Position& position, Table& table) {
	if (IsValidPosition(position))
		KeepComponent(position, table);
	else
		DiscardComponent(position);
}

void GridView::KeepComponent(const Position& position, Table& table) {
	table[position.row][position.col] = components_[position.row][position.col];
}

void GridView::DiscardComponent(const Position& position) {
	// Checked against the table and not the dimensions, which during a change would reject the
	// very slots that have to be emptied.
	if (position.row >= components_.size() || position.col >= components_[position.row].size())
		return;
	// Takes the reference out of the table but holds it until the child is removed, so the pointer
	// stays valid for that call.
	const Ref<Widget> component = std::exchange(components_[position.row][position.col], nullptr);
	removeChild(component.get());
}

} // namespace gridview
