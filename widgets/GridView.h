#pragma once

#include "engine/ui/Widget.h"

#include <functional>
#include <limits>
#include <vector>

namespace gridview {

/// A slot of a `GridView`, from the upper left. The default one stands for no slot.
struct Position {
	static constexpr unsigned int kNone = std::numeric_limits<unsigned int>::max();

	unsigned int row = kNone;
	unsigned int col = kNone;

	constexpr Position() = default;
	constexpr Position(unsigned int row, unsigned int col) : row(row), col(col) {}
	constexpr bool operator==(const Position&) const = default;
	constexpr explicit operator bool() const { return row != kNone && col != kNone; }
};

/// A table of equal slots, each with at most one widget, scaled to fit and centred. Everything is fitted
/// again when the grid's size, gap or dimensions change. Points are in the grid's own space.
/// No screen shows one.
class GridView : public engine::Widget {
public:
	using PositionPredicate = std::function<bool(Position)>;
	using ComponentPredicate = std::function<bool(Position, engine::Widget*)>;
	using PositionCallback = std::function<void(Position)>;
	using ComponentCallback = std::function<void(Position, engine::Widget*)>;
	/// Rows from the top, each from the left; null where a slot is empty.
	using Table = std::vector<std::vector<engine::Ref<engine::Widget>>>;

	static engine::Ref<GridView> create(unsigned int rows, unsigned int cols, float gap);
	GridView(unsigned int rows, unsigned int cols, float gap) : rows_(rows), cols_(cols), gap_(gap) {}
	bool init() override;
	void DoInit();

	// Geometry. A grid without rows or columns has slots of size 0.
	engine::Size get_slot_size(const Position& position) const;
	engine::Vec2 get_slot_origin(const Position& position) const;
	engine::Rect get_slot_area(const Position& position) const;

	unsigned int rows() const { return rows_; }
	unsigned int cols() const { return cols_; }
	float get_gap() const { return gap_; }
	/// Components whose slots go are removed; the others keep their row and column.
	void set_dimension(unsigned int rows, unsigned int cols);
	void set_gap(float gap);

	// Components. A position outside the grid holds nothing and takes nothing.
	/// Puts a widget into a slot in place of the one there; null empties the slot.
	void set_component(const Position& position, engine::Widget* widget);
	/// Puts a widget into an empty slot.
	void AddComponent(const Position& position, engine::Widget* widget);
	void RemoveComponent(const Position& position, engine::Widget* widget);
	void RemoveAllComponents();

	// Searches go row by row from the upper left and give the first that matches.
	bool IsValidPosition(const Position& position) const {
		return position.row < rows_ && position.col < cols_;
	}
	std::vector<Position> positions() const;
	Position get_slot(const PositionPredicate& predicate) const;
	Position get_slot(engine::Vec2 point) const;
	engine::Widget* get_component(const Position& position) const;
	engine::Widget* get_component(const ComponentPredicate& predicate) const;
	engine::Widget* get_component(engine::Vec2 point) const;

	void IteratePositions(const PositionCallback& callback) const;
	void Iterate(const ComponentCallback& callback) const;

	// Fitting.
	void ScaleComponents();
	void AlignComponents();
	void ScaleComponent(const Position& position);
	void AlignComponent(const Position& position);
	void DoScaleComponent(const Position& position, engine::Widget* widget) const;
	void DoScaleComponent(engine::Widget* widget, const engine::Size& size) const;
	void DoAlignComponent(const Position& position, engine::Widget* widget) const;

	// The steps of a change of dimensions, which fill another table.
	void RecicleComponents();
	void ReciclePosition(const Position& position, Table& table);
	void KeepComponent(const Position& position, Table& table);
	void DiscardComponent(const Position& position);

protected:
	void onSizeChanged() override;

private:
	void forget(const engine::Widget* widget);

	unsigned int rows_;
	unsigned int cols_;
	float gap_;
	Table components_;
};

} // namespace gridview
