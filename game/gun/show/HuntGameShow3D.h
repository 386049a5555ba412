// The stage for kill replays and for the dice, far away from the land. Each ground has one. It renders to
// textures, which the match keeps and the HUD shows.
//
//     if (auto shows = FindFirst<HuntGameShow3D>()) {
//         info.RT = shows->InitShow(info.AiPath, math, copyOfTheAnimal, bullet); // at the kill
//         shows->Show();     // plays all, at the end of the turn
//         shows->HitHit3D(); // once the result panel has closed
//     }
//
// Each replay raises "Event_HunterBattleRoundShowEnd" at its end.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "game/battle/HuntRecords.h"

namespace game {

class HuntBullet;
class HuntHitShow3D;
class HuntShowShaiZi;

class HuntGameShow3D : public Component {
  public:
    Ref<HuntHitShow3D> _HitShow3DModel; // copied for each kill
    Ref<HuntShowShaiZi> _ShaiZi3D;
    Vector3 _PosOffset{1000, 0, 0};                               // from the place of one replay to the next
    Ref<HuntHitShow3D> ReplayOf(const std::string& aiKey) const { // null before its `InitShow`
        const auto found = _Ai3D.find(aiKey);
        return found == _Ai3D.end() ? nullptr : found->second;
    }

    // Prepares the replay of a kill and returns its texture. `aiKey` is the animal's route, `info` the shot.
    // `obj` is a copy of the animal as it was at the hit; the replay takes ownership of it. `dis` has no
    // effect.
    std::shared_ptr<RenderTexture> InitShow(const std::string& aiKey, const HuntShootMath& info,
                                            Ref<SceneObject> obj, Ref<HuntBullet> bullet, float dis = 0,
                                            bool test = false);
    void Show(const std::string& key = ""); // plays the replay of this route's animal; empty = all
    void HitHit3D();                        // closes all replays
    void ClearHitShow3D();                  // at the end of the match: also frees the textures and copies

    std::shared_ptr<RenderTexture> ShowShaizi(int ThrowNum); // 1 to 6
    void HideShaizi();

    // Prepares the graphics for the first kill replay and the dice, so that neither stutters. Call it behind
    // the loading screen.
    void WarmUp();

    void OnCreated() override;
    REFLECT(HuntGameShow3D, Component, _HitShow3DModel, _ShaiZi3D, _PosOffset)

  private:
    Ref<HuntHitShow3D> TakeReplay();
    void RecycleReplay(Ref<HuntHitShow3D> replay);

    std::map<std::string, Ref<HuntHitShow3D>> _Ai3D; // kill replays by route
    std::vector<Ref<HuntHitShow3D>> unusedReplays_;
    int _ShowCount = 0; // replays of this turn
};

} // namespace game
