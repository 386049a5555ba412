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

constexpr size_t kMaxListedRings = 5; // rings of the last shots; those of earlier ones aren't listed

std::string FormatOneDecimal(float value) {
    return fmt::format("{:.1f}", std::floor(static_cast<double>(value) * 10 + 0.5) / 10);
}

void ShowBonus(const Ref<Text>& label, float bonus) {
    label->object->SetActive(bonus != 0);
    label->text = "+" + WholePercent(bonus);
}

} // namespace

void BattleRoundEndCell::Show(const AiHitShootInfo& animalRecord) {
    const bool isKill = IsKill(animalRecord.Evaluate);
    const int totalScore = ScoreOf(animalRecord);
    auto prey = Row<HuntingPrey>(animalRecord.AIID);
    PreyName->text = prey ? Words(prey->Name) : "";
    KillScore->text = std::to_string(animalRecord.ScoreKill);
    PrecisionScore->text = std::to_string(animalRecord.ScorePrecision);
    TotalScore->text = std::to_string(totalScore);
    if (TotalColors.size() == 3) TotalScore->color = TotalColors[totalScore == 0 ? 2 : !Hunt().IsPlayerRound];
    Scores->SetActive(totalScore != 0);
    Rings->SetActive(totalScore != 0);
    NoPoints->SetActive(totalScore == 0);
    ShowRings(animalRecord.Scores);
    ShowVerdict(animalRecord.Evaluate);

    if (prey) ShowPrecision(animalRecord, *prey);
    const HunterBulletInfo* bullet = Hunt().IsPlayerRound ? Hunt().GetCurrentBullet() : nullptr;
    ShowBonus(KillScoreAdd, isKill && bullet ? bullet->hunterBullet->killBonus : 0);
    KillScoreAdd->object->Parent()->SetActive(KillScoreAdd->object->ActiveSelf());

    const int shotCount = static_cast<int>(animalRecord.Scores.size());
    const float killScoreDeduction =
        prey && isKill && shotCount > 1 ? 1 - KillShare(*prey, shotCount - 1) : 0;
    KillScoreLess->object->SetActive(killScoreDeduction > 0);
    KillScoreLess->text = FormatText(Words("hud_shots_less"), shotCount, WholePercent(killScoreDeduction));

    RawImage->texture = animalRecord.RT;
    RawImage->object->SetActive(isKill && animalRecord.RT);
    const std::string pictureName = !prey ? "" : isKill ? prey->Pic : prey->EscapePic;
    ShowPicture(FailIamge, isKill && animalRecord.RT ? "" : kPreyPictures.Of(pictureName));

    LeftForm->SetActive(false);
    StartRoutine(this, ShowTotalAfterDelay());
}

void BattleRoundEndCell::ShowRings(const std::vector<HuntShootScore>& shots) {
    std::string ringText;
    float ringSum = 0;
    for (size_t i = 0; i < shots.size(); ++i) {
        float ring = shots[i].Ring;
        ringSum += ring;
        if (i + kMaxListedRings < shots.size()) continue;
        if (!ringText.empty()) ringText += "/";
        ringText += ring < 1 ? std::to_string(std::lround(ring)) : FormatOneDecimal(ring);
    }
    RoundRing->text = ringText;
    AverageRing->text = ringSum == 0 ? "0" : FormatOneDecimal(ringSum / static_cast<float>(shots.size()));
}

// Explains the points for precision. Each shot has a ring, from 1 to 10, which tells how close it came to the
// brain or the heart. Shows how many points one ring gives. This is more at the brain than at the heart, and
// the average if the shots hit both.
void BattleRoundEndCell::ShowPrecision(const AiHitShootInfo& animalRecord, const HuntingPrey& prey) {
    float ringSum = 0, expectedPoints = 0, precisionPoints = 0;
    bool areAllShotsAtBrain = true;
    for (const HuntShootScore& shot : animalRecord.Scores) {
        const bool isAtBrain = shot.MinDis == prey.BrainScore;
        ringSum += shot.Ring;
        expectedPoints += shot.Ring * static_cast<float>(isAtBrain ? prey.UnitScoreBrain : prey.UnitScore);
        precisionPoints += static_cast<float>(shot.ScorePrecision);
        areAllShotsAtBrain &= isAtBrain;
    }
    RingWorth->text = FormatText(Words(areAllShotsAtBrain ? "hud_ring_head" : "hud_ring_worth"),
                                 ToText(std::round(10 * expectedPoints / std::max(ringSum, 1.0f)) / 10));

    // The rifle's bonus is only shown as a number for the player's kills, because the level of the rival's
    // rifle isn't known. For the rival, the panel only tells whether there was a bonus: whether the points
    // exceed those for the rings by more than the rounding error, which is at most half a point for each
    // shot.
    const HunterWeaponInfo* rifle = Hunt().IsPlayerRound ? Hunt().GetCurrentWeapon() : nullptr;
    ShowBonus(PrecisionScoreAdd, IsKill(animalRecord.Evaluate) && rifle && rifle->HunterWeaponUpgrade
                                     ? rifle->HunterWeaponUpgrade->scoreAdd
                                     : 0);
    const bool isBonusShown = PrecisionScoreAdd->object->ActiveSelf();
    const float maxRoundingError = 0.5f * static_cast<float>(animalRecord.Scores.size());
    RifleShare->text = (isBonusShown ? "" : "+ ") + Words("hud_rifle");
    RifleShare->object->Parent()->SetActive(isBonusShown ||
                                            precisionPoints - expectedPoints > maxRoundingError);
}

void BattleRoundEndCell::ShowVerdict(E_ShootEvaluate verdict) {
    const struct {
        const std::shared_ptr<Sprite>& icon;
        const char* textKey;
    } verdicts[] = {
        {PerfectKill, "hunt_026"}, {OneShootKill, "hunt_027"}, {Kill, "hunt_032"}, {NotKill, "hunt_033"}};
    size_t verdictIndex = verdict == E_ShootEvaluate::OnRedKill      ? 0
                          : verdict == E_ShootEvaluate::OnYellowKill ? 1
                          : verdict == E_ShootEvaluate::Kill         ? 2
                                                                     : 3;
    KillImage->sprite = verdicts[verdictIndex].icon;
    KillText->text = Words(verdicts[verdictIndex].textKey);
    if (verdictIndex < PlateColors.size()) KillPlate->color = PlateColors[verdictIndex];
    if (PaperColors.size() == 2) Paper->color = PaperColors[verdictIndex == 3];
    PlayUISound(verdictIndex == 3 ? "guanqshibai" : "guanqshengli");
}

Routine BattleRoundEndCell::ShowTotalAfterDelay() {
    co_await RealSeconds(1.5f);
    Appear(LeftForm, true);
    PlayUISound("JS_bigwin");
}

} // namespace game
