// Accounts, sessions and saved games. The server stores saved games without reading them.
#include "desktop/DeskAccount.h"
#include "desktop/server/Calls.h"

namespace desktop {

namespace {

bool IsGenuine(const std::string& id, const std::string& token) {
    return !id.empty() && token == DeskAccount::Token(id);
}

// Returns the player that this device belonged to, or an empty string. The ID alone proves nothing, because
// the leaderboard shows it to everybody.
std::string ProvenUser(const Asked& asked) {
    return asked.store.One("select user from keys where user = ? and key = ?",
                           {asked["uid"], Digest(asked["key"])});
}

std::string BoundTo(const Asked& asked, const std::string& kind, const std::string& user) {
    return asked.store.One("select id from accounts where kind = ? and user = ?", {kind, user});
}

std::string NewUser(const Asked& asked) {
    const std::string id = RandomName(5);
    asked.store.Ask("insert into users values (?, '', '', 0, 0, 0)", {id});
    return id;
}

std::string UserOfAccount(const Asked& asked) {
    const std::string kind = asked["type"], id = asked["sdkId"];
    if (!IsGenuine(id, asked["token"])) throw Refusal("1001", "this account isn't genuine");
    std::string user = asked.store.One("select user from accounts where kind = ? and id = ?", {kind, id});
    if (!user.empty()) return user;
    user = ProvenUser(asked);
    if (user.empty() || !BoundTo(asked, kind, user).empty()) user = NewUser(asked);
    asked.store.Ask("insert into accounts values (?, ?, ?)", {kind, id, user});
    return user;
}

Reply Bound(const Asked& asked, const std::string& user) {
    return {{"g", BoundTo(asked, "googlepc", user)},
            {"a", BoundTo(asked, "apple", user)},
            {"f", BoundTo(asked, "facebook", user)}};
}

} // namespace

std::string UserOf(Store& store, const std::string& session, int64_t now) {
    return store.One("select user from sessions where token = ? and ends > ?",
                     {session, std::to_string(now)});
}

Reply Login(const Asked& asked) {
    std::string user = asked["type"] == "visitor" ? ProvenUser(asked) : UserOfAccount(asked);
    if (user.empty()) user = NewUser(asked);
    // Remembers that this device belongs to the player.
    if (!asked["key"].empty())
        asked.store.Ask("insert or ignore into keys values (?, ?)", {user, Digest(asked["key"])});

    const std::string token = RandomName(32);
    const int64_t ends = asked.now + asked.settings.sessionSeconds;
    asked.store.Ask("delete from sessions where ends <= ?", {std::to_string(asked.now)});
    asked.store.Ask("insert into sessions values (?, ?, ?)", {Digest(token), user, std::to_string(ends)});
    Reply reply{{"token", token}, {"expire", ends}, {"userId", user}};
    reply.update(Bound(asked, user));
    return reply;
}

Reply Bind(const Asked& asked) {
    const std::string kind = asked["type"], id = asked["uid"];
    if (!IsGenuine(id, asked["token"])) throw Refusal("1001", "this account isn't genuine");
    const std::string owner =
        asked.store.One("select user from accounts where kind = ? and id = ?", {kind, id});
    if (!owner.empty() && owner != asked.user) throw Refusal("3002", "the account belongs to another hunter");
    if (owner.empty()) {
        if (!BoundTo(asked, kind, asked.user).empty())
            throw Refusal("2002", "the hunter has another account");
        asked.store.Ask("insert into accounts values (?, ?, ?)", {kind, id, asked.user});
    }
    return {{"sdkId", id}};
}

Reply GetBound(const Asked& asked) {
    return {{"data", Bound(asked, asked.user)}};
}

Reply DeleteUser(const Asked& asked) {
    for (const char* sql : {"delete from keys where user = ?", "delete from accounts where user = ?",
                            "delete from sessions where user = ?", "delete from archives where user = ?",
                            "delete from redeemed where user = ?", "delete from users where id = ?"})
        asked.store.Ask(sql, {asked.user});
    return Reply::object();
}

Reply StoreArchive(const Asked& asked) {
    if (asked["content"].empty()) throw Refusal("400", "there is nothing to keep");
    asked.store.Ask("insert or replace into archives values (?, ?)", {asked.user, asked["content"]});
    return Reply::object();
}

Reply GetArchive(const Asked& asked) {
    return {{"data",
             {{"content", asked.store.One("select content from archives where user = ?", {asked.user})}}}};
}

} // namespace desktop
