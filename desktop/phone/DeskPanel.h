// Dialogs for purchases and videos on a desktop, above all windows. They tell the player that no money is
// taken and no video is shown.
#pragma once

#include <functional>
#include <string>

namespace desktop::DeskPanel {

using Then = std::function<void(bool isDone)>; // false = cancelled by the player

// Both return false, and never call `then`, if there is no UI that could show the dialog.
bool AskToBuy(const std::string& product, const std::string& price, Then then);
bool PlayVideo(Then then);

} // namespace desktop::DeskPanel
