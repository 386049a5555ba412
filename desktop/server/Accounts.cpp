// Accounts, sessions and saved games. The server stores saved games without reading them.
#include "desktop/DeskAccount.h"
#include "desktop/server/Calls.h"

namespace desktop {

namespace {

bool IsGenuine(const std::string& accountId, const std::string& token) {
    return !accountId.empty() && token == DeskAccount::Token(accountId);
}

// Returns the player whose ID was sent, if they have signed in on this device before, else an empty string.
// The ID alone proves nothing, because the leaderboard shows it to everybody.
std::string UserIdOfDevice(const Request& request) {
    return request.store.QueryValue("select user from keys where user = ? and key = ?",
                                    {request["uid"], Digest(request["key"])});
}

std::string BoundAccountId(const Request& request, const std::string& accountType,
                           const std::string& userId) {
    return request.store.QueryValue("select id from accounts where kind = ? and user = ?",
                                    {accountType, userId});
}

std::string CreateUser(const Request& request) {
    const std::string userId = RandomName(5);
    request.store.Query("insert into users values (?, '', '', 0, 0, 0)", {userId});
    return userId;
}

std::string FindOrCreateAccountUser(const Request& request) {
    const std::string accountType = request["type"], accountId = request["sdkId"];
    if (!IsGenuine(accountId, request["token"])) throw Refusal("1001", "this account isn't genuine");
    std::string userId = request.store.QueryValue("select user from accounts where kind = ? and id = ?",
                                                  {accountType, accountId});
    if (!userId.empty()) return userId;
    userId = UserIdOfDevice(request);
    if (userId.empty() || !BoundAccountId(request, accountType, userId).empty()) userId = CreateUser(request);
    request.store.Query("insert into accounts values (?, ?, ?)", {accountType, accountId, userId});
    return userId;
}

Reply BoundAccounts(const Request& request, const std::string& userId) {
    return {{"g", BoundAccountId(request, "googlepc", userId)},
            {"a", BoundAccountId(request, "apple", userId)},
            {"f", BoundAccountId(request, "facebook", userId)}};
}

} // namespace

std::string UserOf(Store& store, const std::string& session, int64_t now) {
    return store.QueryValue("select user from sessions where token = ? and ends > ?",
                            {session, std::to_string(now)});
}

Reply Login(const Request& request) {
    std::string userId =
        request["type"] == "visitor" ? UserIdOfDevice(request) : FindOrCreateAccountUser(request);
    if (userId.empty()) userId = CreateUser(request);
    // Remembers that the player has signed in on this device.
    if (!request["key"].empty())
        request.store.Query("insert or ignore into keys values (?, ?)", {userId, Digest(request["key"])});

    const std::string sessionToken = RandomName(32);
    const int64_t sessionEndTime = request.now + request.settings.sessionSeconds;
    request.store.Query("delete from sessions where ends <= ?", {std::to_string(request.now)});
    request.store.Query("insert into sessions values (?, ?, ?)",
                        {Digest(sessionToken), userId, std::to_string(sessionEndTime)});
    Reply reply{{"token", sessionToken}, {"expire", sessionEndTime}, {"userId", userId}};
    reply.update(BoundAccounts(request, userId));
    return reply;
}

Reply Bind(const Request& request) {
    const std::string accountType = request["type"], accountId = request["uid"];
    if (!IsGenuine(accountId, request["token"])) throw Refusal("1001", "this account isn't genuine");
    const std::string ownerId = request.store.QueryValue(
        "select user from accounts where kind = ? and id = ?", {accountType, accountId});
    if (!ownerId.empty() && ownerId != request.user)
        throw Refusal("3002", "the account belongs to another hunter");
    if (ownerId.empty()) {
        if (!BoundAccountId(request, accountType, request.user).empty())
            throw Refusal("2002", "the hunter has another account");
        request.store.Query("insert into accounts values (?, ?, ?)", {accountType, accountId, request.user});
    }
    return {{"sdkId", accountId}};
}

Reply GetBound(const Request& request) {
    return {{"data", BoundAccounts(request, request.user)}};
}

Reply DeleteUser(const Request& request) {
    for (const char* sql : {"delete from keys where user = ?", "delete from accounts where user = ?",
                            "delete from sessions where user = ?", "delete from archives where user = ?",
                            "delete from redeemed where user = ?", "delete from users where id = ?"})
        request.store.Query(sql, {request.user});
    return Reply::object();
}

Reply StoreArchive(const Request& request) {
    if (request["content"].empty()) throw Refusal("400", "the saved game is empty");
    request.store.Query("insert or replace into archives values (?, ?)", {request.user, request["content"]});
    return Reply::object();
}

Reply GetArchive(const Request& request) {
    return {{"data",
             {{"content",
               request.store.QueryValue("select content from archives where user = ?", {request.user})}}}};
}

} // namespace desktop
