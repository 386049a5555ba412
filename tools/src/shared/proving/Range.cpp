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
    explicit SmashNSceneProp(const TaskItem& task) : GameTaskItem(task) {
        OnBattleStart = [this] { SetUpCans(); };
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
    void SetUpCans() {
        constexpr float kCanDistance = 20, kCanSpacing = 0.5f;
        const Transform& hunterTransform = *Player::player->role->transform;
        auto canTemplate = AssetKit::ResMgr::Instance().LoadAssets<ObjectTree>("Props/Can");
        for (int i = 0; canTemplate && i < Util::ToInt(item.param1); ++i) {
            cans_.push_back(Instantiate(canTemplate)->Add<Can>());
            cans_.back()->transform->SetPosition(
                hunterTransform.Position() + kCanDistance * hunterTransform.Forward() +
                kCanSpacing * static_cast<float>(i) * hunterTransform.Right());
        }
    }
    std::vector<Ref<Can>> cans_;
};

[[maybe_unused]] const bool isCanTaskRegistered = TaskKinds::Add<SmashNSceneProp>("SmashNSceneProp");

} // namespace

} // namespace proving
