// The dialogs of the desk's store and videos, above all windows. They tell the player that this is only a
// test.
#pragma once

#include <functional>
#include <string>

namespace desktop::DeskPanel {

using Then = std::function<void(bool isDone)>; // false = cancelled by the player

// Both return false, and never call `then`, if there is no UI that could show the dialog.
bool AskToBuy(const std::string& product, const std::string& price, Then then);
bool PlayVideo(Then then);

} // namespace desktop::DeskPanel
