#pragma once

#include "widgets/PageControl.h"
#include "widgets/SlidingMenuGrid.h"

#include <vector>

/// The grid of moons, 5 columns and 2 rows a page, that letters and languages are chosen in.
namespace menus {

inline constexpr int kPagedGridZ = 521;

/// The dots under a grid; hidden while there is a single page.
engine::Ref<PageControl> pageDots();
/// Lays the items out around the middle of the screen and sets the dots to its pages, on the first one.
engine::Ref<SlidingMenuGrid> pagedGrid(const std::vector<engine::Ref<engine::MenuItem>>& items,
                                       PageControl* dots);

/// Where the upper row's moons end.
float gridTop();

} // namespace menus
