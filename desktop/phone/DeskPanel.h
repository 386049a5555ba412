// Dialogs for purchases and videos on a desktop, above all windows. They tell the player that no money is
// taken and no video is shown.
#pragma once

#include <functional>
#include <string>

namespace desktop::DeskPanel {

using OnClosed = std::function<void(bool isDone)>; // false = cancelled by the player

// Both return false, and never call `onClosed`, if there is no UI that could show the dialog.
bool AskToBuy(const std::string& productName, const std::string& price, OnClosed onClosed);
bool PlayVideo(OnClosed onClosed);

} // namespace desktop::DeskPanel
