// Where the phone's answers arrive: a component for each of its areas, on the object "UACommunication".
#pragma once

namespace game {

void MakeReceivers(); // those that aren't there yet

} // namespace game
