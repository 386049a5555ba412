// Where kills are seen again and where the dice fall: a stage far away from the valley, one in each ground.
// What it shows is drawn into pictures, which HUD and match hold.
//
//     if (auto shows = FindFirst<HuntGameShow3D>()) {
//         info.RT = shows->InitShow(info.AiPath, math, copyOfTheAnimal, bullet); // at the kill
//         shows->Show();     // all, when the round is over
//         shows->HitHit3D(); // its panel has closed
//     }
//
// Each kill tells its end by "Event_HunterBattleRoundShowEnd".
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
    Ref<HuntHitShow3D> _HitShow3DModel; // what each kill gets a copy of
    Ref<HuntShowShaiZi> _ShaiZi3D;
    Vector3 _PosOffset{1000, 0, 0};                            // from one kill of a round to the next
    Ref<HuntHitShow3D> Shown(const std::string& aiKey) const { // none before its `InitShow`
        const auto found = _Ai3D.find(aiKey);
        return found == _Ai3D.end() ? nullptr : found->second;
    }

    // `aiKey`: the animal's route. `obj`: a copy of the whole animal as it was at the hit; the show takes it
    // over.
    std::shared_ptr<RenderTexture> InitShow(const std::string& aiKey, const HuntShootMath& info,
                                            Ref<SceneObject> obj, Ref<HuntBullet> bullet, float dis = 0,
                                            bool test = false);
    void Show(const std::string& key = "");
    void HitHit3D();       // closes all kills of the round
    void ClearHitShow3D(); // at the end of the match: pictures and copies are given back

    std::shared_ptr<RenderTexture> ShowShaizi(int ThrowNum); // 1 to 6
    void HideShaizi();

    // Draws once, under the loading screen, what the first kill and the first throw need.
    void WarmUp();

    void OnCreated() override;
    REFLECT(HuntGameShow3D, Component, _HitShow3DModel, _ShaiZi3D, _PosOffset)

  private:
    Ref<HuntHitShow3D> Take();
    void Return(Ref<HuntHitShow3D> show);

    std::map<std::string, Ref<HuntHitShow3D>> _Ai3D; // of this round, by route
    std::vector<Ref<HuntHitShow3D>> unused_;
    int _ShowCount = 0;
};

} // namespace game
