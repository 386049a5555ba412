// Components that receive the phone's answers, one for each service, on the object "UACommunication".
#pragma once

namespace game {

void MakeReceivers(); // creates those that are missing

} // namespace game
