#pragma once

#include "engine/scene/Node.h"
#include "engine/text/Label.h"
#include "engine/ui/Menu.h"

#include <string>

/// Pieces that several menu screens share.
namespace menus {

/// The house in the upper right corner.
engine::MenuItem* addHomeButton(engine::Node* screen, engine::MenuItem::Callback callback);

/// To −3 degrees and to +3, over and over, with a rest after each round.
engine::Ref<engine::Action> wobble(float restSeconds);

/// The look of titles on the sky: white with a blue outline and a hard shadow, centred.
void styleTitle(engine::Label* label);

/// Makes a text smaller than `fontSize` when it would be wider than this on a single line.
void fitOnOneLine(engine::Label* label, float fontSize, float width);

/// A label for short messages, which waits outside the screen at this height.
engine::Ref<engine::Label> alertLabel(float boxHeight, float y);
/// Lets a message glide to the middle of the screen's foot, stay, and leave to the left.
void glideAlert(engine::Label* label, const std::string& text);

} // namespace menus
