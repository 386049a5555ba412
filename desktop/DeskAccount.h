// The accounts that a desk hands out instead of Google, Apple and Facebook. As with those, a token proves
// that an id is genuine: it is the id, signed with a key that the phone's stand-in and the server's share.
//
// Each installation draws a key of its own, so nobody else on the machine can sign in as the player. It lies
// with the server's data, where "desk.keyFile" in the settings names no other one.
#pragma once

#include <string>

namespace desktop {

struct DeskAccount {
    static std::string Token(const std::string& id); // never to be logged
    // The key's file in a server's folder; both are made when they are missing, and only their owner can read
    // them.
    static std::string KeyFile(const std::string& folder);
};

// Upper-case hex.
std::string RandomName(size_t bytes); // nobody can guess it
std::string Digest(const std::string& secret);

} // namespace desktop
