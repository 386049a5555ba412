#include "game/progression/codes/CDKeySystem.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/account/cloud/GoogleCloudSave.h"
#include "game/core/ConstKey.h"
#include "game/core/GamePlay.h"
#include "game/core/LanguageController.h"
#include "game/data/Rows.h"
#include "game/data/player/ShopTables.h"
#include "game/http/ServerCall.h"
#include "game/player/CultivateSystem.h"
#include "game/player/HunterPlayer.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/ui/notices/BlackFlyTipSpawner.h"

namespace game {

namespace {

constexpr const char* kCodeUsedError = "4001";
constexpr int64_t kMaxNumber = 10'000'000; // highest ID or count that is accepted

void ShowCodeNotice(const char* textKey) {
    BlackFlyTipSpawner::Show(Words(textKey));
}

// Tells the player why a code isn't accepted.
void OnFailed(const std::string& errorCode) {
    const std::pair<const char*, const char*> kErrorTexts[] = {
        {kCodeUsedError, "hunt_273"}, {"4002", "hunt_274"}, {"4003", "hunt_275"},
        {"4004", "hunt_276"},         {"4005", "hunt_277"}, {"4006", "hunt_278"}};
    for (const auto& [code, textKey] : kErrorTexts)
        if (errorCode == code) return ShowCodeNotice(textKey);
    ShowCodeNotice("hunt_279");
}

bool IsWellFormed(const std::string& code) {
    return code.size() >= 7 && code.size() <= 10 &&
           std::ranges::all_of(code, [](unsigned char c) { return c < 128 && std::isalnum(c); });
}

void GrantAward(const CDKAward& award) {
    const CultivateSystem& systems = CultivateSystem::Instance();
    HunterPlayer& career = *HunterPlayer::hunterPlayer;
    switch (award.Type) {
    case CDKAwardType::Currency:
        if (award.Id == HunterPlayer::Diamond) career.UpdateHunterDiamond(award.Count);
        if (award.Id == HunterPlayer::Gold) career.UpdateHunterCurrency(award.Count);
        break;
    case CDKAwardType::Weapon:
        if (systems.hunterWeaponSystem->GetWeapon(award.Id))
            systems.hunterWeaponSystem->UpdateHunterWeaponDebris(award.Id, award.Count);
        break;
    case CDKAwardType::Bullet:
        if (Row<HunterBullet>(award.Id)) systems.hunterBulletSystem->ChangeBulletNum(award.Id, award.Count);
        break;
    default: Log::Error("Error Type: " + std::to_string(static_cast<int>(award.Type)));
    }
}

} // namespace

void CDKeySystem::ExchangeCDKey(std::string code,
                                std::function<void(const std::vector<CDKAward>&)> onGranted) {
    std::erase(code, ' ');
    if (!IsWellFormed(code)) return ShowCodeNotice("hunt_272");
    auto isCodeUsed = [code] {
        return Table<PlayerUsedCDKeyData>().Where([&](const auto& row) { return row.Key == code; }) !=
               nullptr;
    };
    if (isCodeUsed()) return OnFailed(kCodeUsedError);

    auto onAnswer = [=, this](const ServerAnswer& answer) {
        --pendingRequestCount_;
        if (answer.code == "-1") { // the session has expired; the next try gets a new one
            GamePlay::Instance()->ResetLoginAllInfo();
            GoogleCloudSave::CheckServerAgain();
        }
        if (!answer.ok) return OnFailed(answer.code.empty() ? "" : answer.message);
        if (isCodeUsed()) return OnFailed(kCodeUsedError); // the button was pressed twice
        const bool hasRewardList =
            answer.data.is_object() && answer.data.contains("reward") && answer.data["reward"].is_array();
        if (!hasRewardList) return OnFailed("");
        std::vector<CDKAward> awards;
        for (const auto& reward : answer.data["reward"]) {
            auto readNumber = [&](const char* fieldName) {
                return static_cast<int>(NumberIn(reward, fieldName, kMaxNumber));
            };
            awards.push_back(
                {static_cast<CDKAwardType>(readNumber("type")), readNumber("id"), readNumber("count")});
        }
        InTransaction([&] {
            for (const CDKAward& award : awards) GrantAward(award);
            PlayerUsedCDKeyData usedKey;
            usedKey.Key = code;
            Table<PlayerUsedCDKeyData>().Insert(usedKey);
        });
        if (onGranted) onGranted(awards);
    };
    ++pendingRequestCount_;
    ServerCall::Get(ConstKey::url_Server_CDKey, {{"code", code}, {"playerId", ServerCall::PlayerId()}},
                    onAnswer);
}

} // namespace game
