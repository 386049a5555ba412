// The shooting range, node 1 of the proving mission: the task is to shoot down a can.
#include "tools/src/shared/proving/Range.h"

#include <algorithm>

#include "engine/assets/ObjectTree.h"
#include "game/campaign/levels/GameTaskItem.h"
#include "game/core/Util.h"
#include "game/gun/Role.h"
#include "game/player/Player.h"
#include "game/resources/ResMgr.h"

using namespace game;

namespace proving {

REGISTER_COMPONENT(Can)

void Can::OnHit(Bullet&, const RayHit&) {
    object->SetActive(false);
}

namespace {

// Sets up as many cans as the task says, and is done when all are hit.
class SmashNSceneProp : public GameTaskItem {
  public:
    explicit SmashNSceneProp(const TaskItem& asked) : GameTaskItem(asked) {
        OnBattleStart = [this] { PutUp(); };
    }
    ~SmashNSceneProp() override {
        for (const Ref<Can>& can : cans_)
            if (can) Destroy(can->object);
    }
    bool IsSuccess() override {
        return IsStart && std::ranges::none_of(
                              cans_, [](const Ref<Can>& can) { return can && can->object->ActiveSelf(); });
    }

  private:
    void PutUp() {
        constexpr float kAway = 20, kApart = 0.5f;
        const Transform& eye = *Player::player->role->transform;
        auto can = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Props/Can");
        for (int i = 0; can && i < Util::ToInt(item.param1); ++i) {
            cans_.push_back(Instantiate(can)->Add<Can>());
            cans_.back()->transform->SetPosition(eye.Position() + kAway * eye.Forward() +
                                                 kApart * static_cast<float>(i) * eye.Right());
        }
    }
    std::vector<Ref<Can>> cans_;
};

[[maybe_unused]] const bool knowsRange = TaskKinds::Add<SmashNSceneProp>("SmashNSceneProp");

} // namespace

} // namespace proving
