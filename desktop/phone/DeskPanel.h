// What the desk's store and videos show, above all windows. It says that it is only a test.
#pragma once

#include <functional>
#include <string>

namespace desktop::DeskPanel {

using Then = std::function<void(bool isDone)>; // false: the player has cancelled

// False, and nothing comes, where there is no screen to ask on.
bool AskToBuy(const std::string& product, const std::string& price, Then then);
bool PlayVideo(Then then);

} // namespace desktop::DeskPanel
