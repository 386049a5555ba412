// Stand-in for accounts of Google, Apple and Facebook. As with those, a token proves that an ID is genuine:
// it is the ID's signature, with a key that the stand-ins for the phone and the server share.
//
// Each installation creates its own random key, so other users of the machine can't sign in as the player.
// The key is stored with the server's data, unless the setting "desk.keyFile" names another file.
#pragma once

#include <string>

namespace desktop {

struct DeskAccount {
    static std::string Token(const std::string& id); // never log it
    // Returns the path of the key's file in a server's folder. Creates the folder and the file if they are
    // missing, readable only by their owner.
    static std::string KeyFile(const std::string& folder);
};

// Both return upper-case hex.
std::string RandomName(size_t byteCount); // from this many random bytes, so that nobody can guess it
std::string Digest(const std::string& secret);

} // namespace desktop
