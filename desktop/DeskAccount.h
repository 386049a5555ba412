// The accounts that a desk hands out instead of Google, Apple and Facebook. As with those, a token proves
// that an id is genuine: it is the id, signed with a key that the phone's stand-in and the server's share.
#pragma once

#include <string>

namespace desktop {

struct DeskAccount {
    static std::string Token(const std::string& id); // never to be logged
};

// Upper-case hex.
std::string RandomName(size_t bytes); // nobody can guess it
std::string Digest(const std::string& secret);

} // namespace desktop
