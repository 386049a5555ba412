// The guns of campaign battles, on the shooting range: what each does to an animal, to its magazine, and to
// the hunter's buffs.
#include "engine/scene/Layers.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/arms/ArrowFlight.h"
#include "game/campaign/arms/HuntPlayerRoleFunc.h"
#include "game/campaign/arms/OlderScore.h"
#include "game/campaign/arms/RifleGun.h"
#include "game/campaign/battle/MissionBattle.h"
#include "game/core/WinName.h"
#include "game/data/config/WorldTables.h"
#include "game/hud/UIHud_Hunt.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/ui/windows/UIController.h"
#include "tests/gun/Range.h"
#include "tools/src/shared/RealGame.h"

using namespace game;

namespace {

struct FieldGuns : Range {
    std::vector<std::unique_ptr<WeaponInfo>> weapons;
    ~FieldGuns() override { role->gun = nullptr; }

    std::shared_ptr<FieldGun> TakeGun(WeaponType type, int magazineSize, float interval = 0.1f) {
        auto row = std::make_shared<WeaponData>();
        row->ID = 1;
        row->name = "rifle_619901_name";
        row->type = static_cast<int>(type);
        row->maxArrow = magazineSize;
        row->shotInterval = interval;
        row->reloadTime = 0.5f;
        row->damage = 10;
        weapons.push_back(
            std::make_unique<WeaponInfo>(*CultivateSystem::Instance().weaponSystem, std::move(row)));
        role->ChangeToWeapon(*weapons.back());
        return std::dynamic_pointer_cast<FieldGun>(role->gun);
    }
    Vector2 ScreenPositionOf(const Transform& target) const {
        return Vector2(role->camera->environCamera->camera->WorldToScreen(target.Position()));
    }
};

TEST_F(FieldGuns, EachGunHurtsTheAnimalThatItHits) {
    for (WeaponType type :
         {WeaponType::CompositeArch, WeaponType::Rifle, WeaponType::Hidden, WeaponType::HandArch}) {
        SCOPED_TRACE(ToText(type));
        auto gun = TakeGun(type, 3);
        ASSERT_TRUE(gun);
        wolf->hp = wolf->MaxHp;
        gun->Fire(ScreenPositionOf(*Part(E_BodyPort::Heart)->transform));
        gun->StopFire();
        EXPECT_LT(wolf->hp, wolf->MaxHp);
        EXPECT_FALSE(wolf->isDead());
        EXPECT_EQ(gun->currentBulletCount, 2);
    }
}

TEST_F(FieldGuns, ARifleFiresUntilItIsEmptyAndIsReloaded) {
    auto gun = TakeGun(WeaponType::Rifle, 3);
    const Vector2 screenCenter = role->camera->environCamera->camera->Size() / 2.f;
    gun->Fire(screenCenter);
    ASSERT_TRUE(FramesUntil([&] { return gun->currentBulletCount == 0; }, 1));
    ASSERT_TRUE(FramesUntil([&] { return role->ContainBuff(BuffID::GunReload); }, 1));
    EXPECT_EQ(gun->currentBulletCount, 0);
    ASSERT_TRUE(FramesUntil([&] { return gun->currentBulletCount == 3; }, 1));
    Frames(0.5);
    EXPECT_EQ(gun->currentBulletCount, 3); // the gun doesn't fire again by itself

    gun->currentBulletCount = 1;
    gun->Reload(false);
    gun = nullptr;
    gun = TakeGun(WeaponType::CompositeArch, 5); // the new gun doesn't wait for the old one to reload
    gun->Fire(screenCenter);
    EXPECT_EQ(gun->currentBulletCount, 4);
}

TEST_F(FieldGuns, APistolReloadsAfterItsLastShotEvenIfTheTriggerIsReleasedAtOnce) {
    auto gun = TakeGun(WeaponType::HandArch, 1);
    gun->Fire(role->camera->environCamera->camera->Size() / 2.f);
    gun->StopFire();
    EXPECT_EQ(gun->currentBulletCount, 0);
    EXPECT_TRUE(FramesUntil([&] { return gun->currentBulletCount == 1; }, 2));
}

TEST_F(FieldGuns, AGunOnTrialHasItsBestParts) {
    TakeGun(WeaponType::Rifle, 3);
    WeaponInfo& bow = *CultivateSystem::Instance().weaponSystem->GetWeapon(130101);
    bow.InitTempPartData();
    const struct {
        int id;
        OwnState state;
        float damage;
    } cases[] = {{140101, OwnState::NoOwend, 70}, {140101, OwnState::Owend, 10}, {1, OwnState::NoOwend, 10}};
    for (const auto& [id, state, damage] : cases) {
        auto row = std::make_shared<WeaponData>(*weapons.front()->weaponData);
        row->ID = id;
        WeaponInfo& weapon = *weapons.emplace_back(std::make_unique<WeaponInfo>(bow.system, std::move(row)));
        weapon.owenState = state;
        weapon.partInfo = bow.partInfo; // all at the first level
        role->ChangeToWeapon(weapon);
        EXPECT_EQ(std::dynamic_pointer_cast<FieldGun>(role->gun)->GetDamage(), damage) << id;
        EXPECT_EQ(weapon.GetDamage(), 10) << "the arsenal keeps the old parts";
    }
}

TEST_F(FieldGuns, TheScopeIsClosedWhileTheGunReloads) {
    auto gun = TakeGun(WeaponType::Rifle, 3);
    const Camera& camera = *role->camera->environCamera->camera;
    gun->OpenScope(12);
    Frames(0.6);
    EXPECT_TRUE(role->ContainBuff(BuffID::GunAim));
    EXPECT_NEAR(camera.fieldOfView, 12, 0.1f);
    gun->Reload(false);
    Frames(0.3);
    EXPECT_FALSE(role->ContainBuff(BuffID::GunAim));
    EXPECT_NEAR(camera.fieldOfView, 60, 0.1f);
    ASSERT_TRUE(FramesUntil([&] { return role->ContainBuff(BuffID::GunAim); }, 2));
    Frames(0.2);
    EXPECT_NEAR(camera.fieldOfView, 12, 0.1f);
    EXPECT_FLOAT_EQ(gun->GetFov(0), 6);
    EXPECT_FLOAT_EQ(gun->GetFov(0.5f), 33);
}

TEST_F(FieldGuns, AShotShakesTheCameraOnceAndRestoresItsDirection) {
    auto gun = TakeGun(WeaponType::Rifle, 3);
    const Ref<Transform> cameraTransform = role->camera->environCamera->transform;
    const Vector3 initialAngles = cameraTransform->LocalEulerAngles();
    int endCount = 0;
    for (int i = 0; i < 2; ++i) StartOnRoot(gun->CameraShake(cameraTransform, [&endCount] { ++endCount; }));
    float maxAngle = 0;
    for (int i = 0; i < 30; ++i) {
        Frames(0.01);
        maxAngle = std::max(maxAngle, Angle(cameraTransform->LocalRotation(), FromEuler(initialAngles)));
    }
    Frames(0.2);
    EXPECT_GT(maxAngle, 0.5f);
    EXPECT_LT(maxAngle, 6);
    EXPECT_LT(glm::distance(cameraTransform->LocalEulerAngles(), initialAngles), 0.01f);
    EXPECT_EQ(endCount, 1);
}

struct Plates : PlayerTest {
    Ref<SceneObject> AddPlate(const char* layerName, float distance, Ref<SceneObject> creature = nullptr) {
        Ref<SceneObject> plate = Create("plate", creature);
        plate->layer = Layers::Index(layerName);
        plate->transform->SetPosition({0, 0, distance});
        plate->Add<BoxCollider>()->size = {1, 1, 0.01f};
        if (creature) plate->Add<HuntAnimalPart>();
        return plate;
    }
    Ref<SceneObject> AddCreature(NoneAI& ai) {
        auto view = Create("creature")->Add<HuntAITransform>();
        view->parent = &ai;
        return view->object;
    }
};

TEST_F(Plates, ABulletHitsEachCreatureOnceAndStopsAtTheGround) {
    NoneAI nearAnimal(AIInfo(), nullptr), farAnimal(AIInfo(), nullptr), hiddenAnimal(AIInfo(), nullptr);
    const Ref<SceneObject> nearObject = AddCreature(nearAnimal);
    AddPlate("NPC", 12, nearObject);
    AddPlate("NPC", 10, nearObject);
    AddPlate("Water", 15);
    AddPlate("NPC", 20, AddCreature(farAnimal));
    AddPlate("Ground", 30);
    AddPlate("NPC", 40, AddCreature(hiddenAnimal));
    BulletInfo shot = TraceBullet({0, 0, 0}, kForward, nullptr);
    EXPECT_EQ(shot.targets.size(), 3u);
    RemoveRepetHit(shot);
    ASSERT_EQ(shot.targets.size(), 2u);
    EXPECT_NEAR(shot.raycastHits[0].distance, 10, 0.1f);
    EXPECT_TRUE(CreatureOf(shot.raycastHits[1]) == Ref<AIBase>(&farAnimal));
    EXPECT_NEAR(shot.endPoint.z, 30, 0.1f);
}

TEST(Pellets, SpreadAroundTheAimDirection) {
    for (Vector3 aimDirection : {Vector3(0, 0, 1), Vector3(1, 0, 0), Vector3(0.6f, 0, 0.8f)}) {
        const std::vector<Vector3> pellets = ShutGun::GetShrapnelDirs(21, aimDirection);
        ASSERT_EQ(pellets.size(), 21u);
        EXPECT_EQ(pellets[0], aimDirection);
        for (Vector3 pellet : pellets)
            EXPECT_GE(glm::dot(Normalized(pellet), aimDirection), std::cos(glm::radians(4.01f)));
    }
}

TEST(ProvingRange, EachGunShootsDownTheCan) {
    RealGame game({.proving = true});
    for (int weaponID : {130101, 140201, 140301, 140401}) {
        SCOPED_TRACE(weaponID);
        game.Play("battle 1\ngun " + std::to_string(weaponID) + "\nfire 0.3");
        ASSERT_TRUE(game.Until([] { return MissionBattle::Instance().Node()->nodeTitle == "watch"; }, 60));
        MissionBattle::Instance().ExitBattle(OutGameStation::Break);
        ASSERT_TRUE(
            game.Until([] { return !MissionBattle::Instance().Level() && RealGame::IsAtRest(); }, 60));
    }
}

TEST(ProvingRange, AFriendIsntHurtAndTheScopeClosesForReloading) {
    RealGame game({.proving = true});
    game.Play("battle 1\ngun 140201");
    const Ref<Role> role = Player::player->role;
    const auto areRoundsShown = [&] {
        game.program.runtime.Run(0.5);
        const auto hud = UIController::Instance().GetView<UIHud_Hunt>(WinName::HudUI);
        return hud->GamePanel->PlayerBullet->ActiveSelf();
    };
    EXPECT_FALSE(areRoundsShown()) << "only the hunt's rifle shows them";
    game.Play("gun 619901");
    EXPECT_TRUE(areRoundsShown());
    game.Play("gun 140201");
    EventCounter friendHits(ConstKey::Event_PlayerAttackFriend);
    game.Play("fire-at 3");
    EXPECT_EQ(friendHits, 1);
    EXPECT_EQ(role->gun->currentBulletCount, 29);
    role->gun->Reload(false);
    ASSERT_TRUE(game.Until([&] { return role->gun->currentBulletCount == 30; }, 5));
    game.Play("phone\nwait 1");
    EXPECT_FALSE(role->gun->gunView->object->ActiveSelf());
    game.Play("phone");
    EXPECT_TRUE(role->gun->gunView->object->ActiveSelf());
    EXPECT_FALSE(role->viewMode->Child("Rig/root/hand_l/phone")->ActiveSelf());
    role->gun->CloseScope();
    game.Play("last-shot\ndrone");
    EventCounter droneReturns(ConstKey::Event_UAVFlyEnd);
    ASSERT_TRUE(game.Until([&] { return droneReturns == 1; }, 5));
}

TEST(OlderScores, DependOnTheDistanceFromTheHitToTheOrgan) {
    HuntingPrey prey;
    prey.HeartFloor = 0.0625f;
    prey.HeartScore = 0.125f;
    prey.UnitScore = 20;
    prey.KillScore = 100;
    prey.KillScoreK = 0.25f;
    const RingCenter ringCenters[] = {{E_BodyPort::Heart, {0, 0, 0}}, {E_BodyPort::Brain, {0, 9, 0}}};
    EXPECT_FLOAT_EQ(older::CalcRing(prey, ringCenters, {0, 0.3125f, 0}), 8);
    EXPECT_EQ(older::CalcRing(prey, ringCenters, {0, 0, 3}), 0);
    const older::Score score = older::CalcScore(prey, 3, 8, {.ScoreAdd = 0.25f, .KillBonus = 1});
    EXPECT_FLOAT_EQ(score.Kill, 100);
    EXPECT_FLOAT_EQ(score.Precision, 200);
}

TEST_F(Range, APartCanHaveItsRingsAroundAnotherPoint) {
    wolf->aiView->Timeline->Pause();
    const Ref<HuntAnimalPart> lung = Part(E_BodyPort::Lung), heart = Part(E_BodyPort::Heart);
    const Ref<older::ScoredPart> scoredPart = lung->object->Add<older::ScoredPart>();
    EXPECT_EQ(scoredPart->ScorePrcent, 0.8f);
    EXPECT_TRUE(scoredPart->OnPartChange(E_BodyPort::Heart));
    EXPECT_EQ(scoredPart->ScorePrcent, 1);
    EXPECT_EQ(scoredPart->CalcRing(heart->transform->Position()), 10);
    scoredPart->ScoreCenter = Part(E_BodyPort::Brain);
    EXPECT_LT(scoredPart->CalcRing(heart->transform->Position()), 5);
    EXPECT_EQ(scoredPart->CalcRing(scoredPart->ScoreCenter->transform->Position()), 10);
}

TEST_F(Range, AnAnimalWithoutARouteRestsAndDies) {
    wolf->aiView->Timeline->Pause();
    EXPECT_TRUE(older::RandIdleAnim(*wolf->aiView));
    older::PlayDieAnim(*wolf->aiView);
    Frames(0.5);
    EXPECT_EQ(wolf->aiView->Anim->Current()->Clip()->name, "DeathHead");
}

TEST_F(Range, HitPointsChangeByWholeNumbers) {
    HuntPlayerRoleFunc hunter(*role);
    std::vector<std::pair<float, float>> changes;
    role->onHpChanged.Add([&](float newHp, float previousHp) { changes.emplace_back(previousHp, newHp); });
    role->hp = 10;
    hunter.MaxHp = 11;
    hunter.ChangeHp(2.2f);
    EXPECT_EQ(role->hp, 7);
    role->hp = 10;
    hunter.ChangeHp(-1.5f); // heals by 2, but not beyond `MaxHp`
    hunter.AddHp(5);
    EXPECT_EQ(role->hp, 11);
    EXPECT_FALSE(role->isDead());
    hunter.ChangeHp(100);
    EXPECT_EQ(role->hp, 0);
    EXPECT_TRUE(role->isDead());
    EXPECT_EQ(changes, (std::vector<std::pair<float, float>>{{10, 7}, {10, 11}, {11, 11}, {11, 0}}));
}

TEST(Bows, AreDrawnHeldAndReleased) {
    WeaponData bow;
    bow.drawLength_D0 = 0.2f;
    bow.drawMaxLength = 0.8f;
    bow.drawSpeed_V = 0.6f;
    bow.drawLengthPercent = 0.5f;
    bow.abortArcheryTime = 6;
    bow.accumulatingTime = 1;
    EXPECT_FLOAT_EQ(GetDrawFullTime(bow), 1);
    const std::pair<float, DrawStation> moments[] = {{0.25f, DrawStation::TooEarly},
                                                     {0.75f, DrawStation::Drawing},
                                                     {3, DrawStation::Full},
                                                     {6.5f, DrawStation::Tires},
                                                     {7.5f, DrawStation::LetGo}};
    for (const auto& [seconds, station] : moments)
        EXPECT_EQ(GetArrowWeight(bow, seconds).station, station) << seconds;
    EXPECT_EQ(GetDrawFullTime(WeaponData()), 0); // guns have no drawing time
}

} // namespace
