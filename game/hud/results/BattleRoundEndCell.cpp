#include "game/hud/results/BattleRoundEndCell.h"

#include <algorithm>
#include <cmath>

#include <fmt/core.h>

#include "engine/render/pictures/RenderTexture.h"
#include "game/battle/BattleHuntController.h"
#include "game/battle/Settlement.h"
#include "game/core/FormatText.h"
#include "game/core/LanguageController.h"
#include "game/core/Percent.h"
#include "game/data/Rows.h"
#include "game/data/config/WorldTables.h"
#include "game/gun/hit/ShotScore.h"
#include "game/player/weapons/HunterBulletSystem.h"
#include "game/player/weapons/HunterWeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "game/ui/widgets/Appear.h"
#include "game/ui/widgets/Pictures.h"

namespace game {

REGISTER_COMPONENT(BattleRoundEndCell)

namespace {

constexpr size_t kRingsShown = 5; // rings of the last shots; those of earlier ones aren't listed

std::string OneDecimal(float value) {
    return fmt::format("{:.1f}", std::floor(static_cast<double>(value) * 10 + 0.5) / 10);
}

void ShowBonus(const Ref<Text>& label, float share) {
    label->object->SetActive(share != 0);
    label->text = "+" + WholePercent(share);
}

} // namespace

void BattleRoundEndCell::Show(const AiHitShootInfo& info) {
    const bool isKill = IsKill(info.Evaluate);
    const int total = ScoreOf(info);
    auto prey = Row<HuntingPrey>(info.AIID);
    PreyName->text = prey ? Words(prey->Name) : "";
    KillScore->text = std::to_string(info.ScoreKill);
    PrecisionScore->text = std::to_string(info.ScorePrecision);
    TotalScore->text = std::to_string(total);
    if (TotalColors.size() == 3) TotalScore->color = TotalColors[total == 0 ? 2 : !Hunt().IsPlayerRound];
    Scores->SetActive(total != 0);
    Rings->SetActive(total != 0);
    NoPoints->SetActive(total == 0);
    ShowRings(info.Scores);
    ShowVerdict(info.Evaluate);

    if (prey) ShowPrecision(info, *prey);
    const HunterBulletInfo* bullet = Hunt().IsPlayerRound ? Hunt().GetCurrentBullet() : nullptr;
    ShowBonus(KillScoreAdd, isKill && bullet ? bullet->hunterBullet->killBonus : 0);
    KillScoreAdd->object->Parent()->SetActive(KillScoreAdd->object->ActiveSelf());

    const int shots = static_cast<int>(info.Scores.size());
    const float less = prey && isKill && shots > 1 ? 1 - KillShare(*prey, shots - 1) : 0;
    KillScoreLess->object->SetActive(less > 0);
    KillScoreLess->text = FormatText(Words("hud_shots_less"), shots, WholePercent(less));

    RawImage->texture = info.RT;
    RawImage->object->SetActive(isKill && info.RT);
    const std::string portrait = !prey ? "" : isKill ? prey->Pic : prey->EscapePic;
    ShowPicture(FailIamge, isKill && info.RT ? "" : kPreyPictures.Of(portrait));

    LeftForm->SetActive(false);
    StartRoutine(this, Stamp());
}

void BattleRoundEndCell::ShowRings(const std::vector<HuntShootScore>& shots) {
    std::string rings;
    float sum = 0;
    for (size_t i = 0; i < shots.size(); ++i) {
        float ring = shots[i].Ring;
        sum += ring;
        if (i + kRingsShown < shots.size()) continue;
        if (!rings.empty()) rings += "/";
        rings += ring < 1 ? std::to_string(std::lround(ring)) : OneDecimal(ring);
    }
    RoundRing->text = rings;
    AverageRing->text = sum == 0 ? "0" : OneDecimal(sum / static_cast<float>(shots.size()));
}

// Explains the points for precision. Each shot has a ring, from 1 to 10, which tells how close it came to the
// brain or the heart. Shows how many points one ring gives. This is more at the brain than at the heart, and
// the average if the shots hit both.
void BattleRoundEndCell::ShowPrecision(const AiHitShootInfo& info, const HuntingPrey& prey) {
    float rings = 0, worth = 0, points = 0;
    bool isHead = true;
    for (const HuntShootScore& shot : info.Scores) {
        const bool isBrain = shot.MinDis == prey.BrainScore;
        rings += shot.Ring;
        worth += shot.Ring * static_cast<float>(isBrain ? prey.UnitScoreBrain : prey.UnitScore);
        points += static_cast<float>(shot.ScorePrecision);
        isHead &= isBrain;
    }
    RingWorth->text = FormatText(Words(isHead ? "hud_ring_head" : "hud_ring_worth"),
                                 ToText(std::round(10 * worth / std::max(rings, 1.0f)) / 10));

    // The rifle's bonus is only shown as a number for the player's kills, because the level of the rival's
    // rifle isn't known. For the rival, the panel only tells whether there was a bonus: whether the points
    // exceed the worth of the rings by more than the rounding error, which is at most half a point for each
    // shot.
    const HunterWeaponInfo* rifle = Hunt().IsPlayerRound ? Hunt().GetCurrentWeapon() : nullptr;
    ShowBonus(PrecisionScoreAdd, IsKill(info.Evaluate) && rifle && rifle->HunterWeaponUpgrade
                                     ? rifle->HunterWeaponUpgrade->scoreAdd
                                     : 0);
    const bool isTold = PrecisionScoreAdd->object->ActiveSelf();
    const float rounding = 0.5f * static_cast<float>(info.Scores.size());
    RifleShare->text = (isTold ? "" : "+ ") + Words("hud_rifle");
    RifleShare->object->Parent()->SetActive(isTold || points - worth > rounding);
}

void BattleRoundEndCell::ShowVerdict(E_ShootEvaluate evaluate) {
    const struct {
        const std::shared_ptr<Sprite>& sign;
        const char* words;
    } verdicts[] = {
        {PerfectKill, "hunt_026"}, {OneShootKill, "hunt_027"}, {Kill, "hunt_032"}, {NotKill, "hunt_033"}};
    size_t which = evaluate == E_ShootEvaluate::OnRedKill      ? 0
                   : evaluate == E_ShootEvaluate::OnYellowKill ? 1
                   : evaluate == E_ShootEvaluate::Kill         ? 2
                                                               : 3;
    KillImage->sprite = verdicts[which].sign;
    KillText->text = Words(verdicts[which].words);
    if (which < PlateColors.size()) KillPlate->color = PlateColors[which];
    if (PaperColors.size() == 2) Paper->color = PaperColors[which == 3];
    PlayUISound(which == 3 ? "guanqshibai" : "guanqshengli");
}

Routine BattleRoundEndCell::Stamp() {
    co_await RealSeconds(1.5f);
    Appear(LeftForm, true);
    PlayUISound("JS_bigwin");
}

} // namespace game
