// People in campaign battles: how they walk, greet, flee, fight and die.

#include "tests/campaign/People.h"
#include "engine/assets/ObjectTree.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/navigation/NavAgent.h"
#include "engine/reflect/Json.h"
#include "game/battle/BattleHuntController.h"
#include "game/campaign/CampaignEvents.h"
#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/AIWeapon.h"
#include "game/campaign/people/HelicopterCrash.h"
#include "game/campaign/people/Throwable.h"
#include "game/gun/Role.h"
#include "game/player/HunterGuideSystam.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/world/WorldEvents.h"
#include "game/world/animals/HuntAITransform.h"
#include "game/world/animals/HuntHitPart.h"

namespace {

TEST_F(PeopleTest, ReadTheirValuesFromTheirEntry) {
    AIInfo item;
    static_cast<GameData::AIItem&>(item) = Entry("3_4", "");
    item.killTime = "soon";
    item.stopDistance = "1.5";
    item.attackPoint = {"1_2_3_4", ""};
    HumanInfo info(item);
    EXPECT_EQ(info.createPoint, Vector3(3, 4, 0));
    EXPECT_EQ(info.killTime, 0);
    EXPECT_EQ(info.stopDistance, 1.5f);
    EXPECT_TRUE(info.patrolPoints.empty());
    ASSERT_EQ(info.attackPoints.size(), 2u);
    EXPECT_EQ(info.attackPoints[0].pos, Vector3(1, 2, 3));
    EXPECT_EQ(info.runSpeed, 4.2f); // from the tables
    EXPECT_EQ(info.fieldOfViewAngle, 120);
    info.attackPoints[1].positionState = PositionState::Used;
    info.Reset();
    EXPECT_EQ(info.attackPoints[1].positionState, PositionState::UnUsed);
    EXPECT_EQ(HumanInfo::GetType(AISubType::NoneAI), "Game.Monster.AI.NoneAI");
    EXPECT_EQ(info.modelID, AIModelID::Civilian_Man01);
}

TEST_F(PeopleTest, StandAtTheirPlaceAndNeedAKnownModel) {
    auto person = Send(Entry("2_0_3", "0_90_0"));
    EXPECT_LT(glm::distance(Place(*person), {2, 0, 3}), 0.01f);
    EXPECT_LT(Angle(person->humanView()->transform->Forward(), kRight), 1);
    EXPECT_TRUE(person->Ctrl()->MoveCtrl && person->Ctrl()->InteractCtrl && person->Ctrl()->BehavCtrl);
    Run(1);
    EXPECT_LT(glm::distance(Place(*person), {2, 0, 3}), 0.01f);
    person->Destroy();
    EXPECT_TRUE(person->destroyed() && !person->view());

    GameData::AIItem stranger = Entry("0_0_0");
    stranger.ordinaryModel = "977";
    AIInfo info;
    info.ChangeData(stranger);
    EXPECT_FALSE(info.CreatAI(BattleController::Instance().aiTransform())->LoadView());
}

TEST_F(PeopleTest, LoseHitPointsByTheirRoleAndThePartThatWasHit) {
    IArrow twice;
    twice.isDouble = true;
    const struct {
        AIType camp;
        bool isKey;
        HitMaterial part;
        const IArrow* arrow;
        float damage;
    } cases[] = {
        {AIType::Friend, false, HitMaterial::Leg, nullptr, 1},
        {AIType::Friend, false, HitMaterial::Leg, &twice, 2},
        {AIType::Friend, true, HitMaterial::Leg, nullptr, 0.65f},
        {AIType::Enemy, false, HitMaterial::Head, nullptr, 0.65f},
        {AIType::Enemy, false, HitMaterial::Arm, &twice, 1.3f},
    };
    CultivateSystem::Instance().weaponSystem->currentWeapon = nullptr;
    EventCounter fire(ConstKey::Event_FireAI);
    for (const auto& [camp, isKey, part, arrow, damage] : cases) {
        GameData::AIItem entry = Entry("0_0_0");
        entry.camp = camp;
        entry.isKey = isKey;
        HumanBase person(static_cast<const AIInfo&>(AIInfo{entry}), nullptr);
        EXPECT_FLOAT_EQ(person.GetHurtDamage(part, arrow), damage);
        const int before = fire;
        EXPECT_EQ(person.PreChangeHp(part, arrow), damage >= 1);
        EXPECT_EQ(fire - before, damage >= 1);
        if (damage >= 1) EXPECT_EQ(person.killMaterial, part);
        EXPECT_EQ(person.hp, 1) << "nothing has hit yet";
    }
}

TEST_F(PeopleTest, FallAsRagdollsAndComeToRest) {
    EventCounter dead(ConstKey::Event_AiDead);
    EventCounter hurt(ConstKey::Event_AiHurt);
    EventCounter heads(ConstKey::Newbie_HeadShot);
    GameData::AIItem entry = Entry("0_0_0");
    entry.camp = AIType::Neutral; // an enemy survives one shot
    auto person = Send(entry);
    Run(0.5);
    Shoot(*person, HitMaterial::Head);
    EXPECT_TRUE(person->isDead() && person->BeHeadShot);
    EXPECT_EQ(person->state(), AIState::Die);
    Shoot(*person, HitMaterial::Body);
    EXPECT_EQ(dead, 1);
    EXPECT_EQ(hurt, 1);
    EXPECT_EQ(heads, 1);
    Run(12);
    const Ref<HumanView> view = person->humanView();
    const Vector3 chest = view->ChestPoint->Position();
    EXPECT_LT(chest.y, 0.7f);
    EXPECT_GT(chest.y, 0.02f);
    EXPECT_GT(chest.z, -0.3f);
    EXPECT_LT(chest.z, 4);
    EXPECT_TRUE(view->bloodEffect);
    EXPECT_FALSE(person->Ctrl()->MoveCtrl) << "the dead have no controllers";
    Run(1);
    EXPECT_EQ(view->ChestPoint->Position(), chest);
    person->DestroyDelay(1);
    Run(1.5);
    EXPECT_FALSE(person->view());
}

TEST_F(PeopleTest, GreetEachOtherAndContinueEvenIfOneDies) {
    for (const bool dies : {false, true}) {
        auto one = Send(Entry("-8_0_-10", "0_90_0")), other = Send(Entry("-5_0_-10", "0_180_0"));
        Run(0.7);
        EXPECT_EQ(Doing(*one), "Base.Interact.AIEventSayHello");
        EXPECT_EQ(Doing(*other), "Base.Interact.AIEventSayHello");
        EXPECT_LT(Angle(other->humanView()->transform->Forward(), -kRight), 2) << "the other one turns, too";
        if (dies) Shoot(*other, HitMaterial::Body);
        Run(4);
        EXPECT_FALSE(one->Ctrl()->InteractCtrl->pauseInteract);
        EXPECT_EQ(one->Ctrl()->InteractCtrl->InteractionList.size(), 1u);
        if (!dies) EXPECT_LT(Angle(other->humanView()->transform->Forward(), -kForward), 2) << "and back";
        one->Destroy();
        other->Destroy();
    }
}

TEST_F(PeopleTest, InterruptAGreetingWhileTheyAreFrozen) {
    const auto one = Send(Entry("-8_0_-10", "0_90_0")), other = Send(Entry("-5_0_-10", "0_180_0"));
    Run(0.05); // `other` is still turning to `one`
    for (const auto& each : {one, other}) each->Freeze();
    const Vector3 way = other->humanView()->transform->Forward();
    Run(1);
    EXPECT_LT(Angle(other->humanView()->transform->Forward(), way), 1);
    for (const auto& each : {one, other}) each->UnFreeze();
    Run(0.7);
    EXPECT_LT(Angle(other->humanView()->transform->Forward(), -kRight), 2);
    EXPECT_EQ(Doing(*other), "Base.Interact.AIEventSayHello");
}

TEST_F(PeopleTest, WalkTheirRouteAndFleeFromAShot) {
    GameData::AIItem entry = Entry("0_0_0");
    entry.patrolPoint = {"0_0_10", "0_0_0"}; // behind the wall
    entry.fleePoint = {"5_0_-5", "-20_0_-20"};
    auto person = Send(entry);
    Run(5);
    EXPECT_EQ(person->state(), AIState::Patrol);
    EXPECT_EQ(Doing(*person), "Base.Move.Walk");
    EXPECT_GT(std::abs(Place(*person).x), 3) << "round the wall";
    person->Freeze();
    const Vector3 held = Place(*person);
    Run(1);
    EXPECT_EQ(Place(*person), held);
    person->UnFreeze();
    Run(1);
    EXPECT_GT(glm::distance(Place(*person), held), 0.5f);

    AIPerception::Instance().Add(
        {.soundName = "Shot", .from = {20, 0, 20}, .soundRadius = 60, .soundLength = 1});
    Run(3);
    EXPECT_EQ(Doing(*person), "Base.Move.Run_Flee");
    for (int i = 0; i < 40 && person->state() != AIState::Hide; ++i) Run(0.5);
    EXPECT_LT(glm::distance(Place(*person), {-20, 0, -20}), 1);
    EXPECT_TRUE(AIPerception::Instance().soundPool.empty());
}

TEST_F(PeopleTest, FleePastEachOtherWithoutAGreeting) {
    GameData::AIItem entry = Entry("-9_0_-5");
    entry.fleePoint = {"9_0_-5.6"};
    const auto one = Send(entry);
    entry.createPoint = "9_0_-6";
    entry.fleePoint = {"-9_0_-5.4"};
    const auto other = Send(entry);
    AIPerception::Instance().Add({.soundRadius = 60, .soundLength = 0.5f});
    Run(4.5);
    EXPECT_GT(Place(*one).x, Place(*other).x) << "they have passed each other";
    for (const auto& each : {one, other}) EXPECT_TRUE(each->Ctrl()->InteractCtrl->InteractionList.empty());
}

TEST_F(PeopleTest, StopAGreetingWhenTheyHearAShot) {
    for (const double greets : {0.1, 0.7}) { // while they turn to each other; while they greet
        SCOPED_TRACE(greets);
        GameData::AIItem entry = Entry("-8_0_-10", "0_90_0");
        entry.fleePoint = {"-8_0_-29"};
        const auto one = Send(entry);
        entry.createPoint = "-5_0_-10";
        entry.createDir = "0_180_0";
        entry.fleePoint = {"12_0_-10"};
        const auto other = Send(entry);
        Run(greets);
        AIPerception::Instance().Add({.soundRadius = 60, .soundLength = 0.5f});
        Run(0.3);
        for (const auto& each : {one, other}) EXPECT_EQ(Doing(*each), "Base.Scare.Listen");
        Run(1);
        for (int tenth = 0; tenth < 15; ++tenth) {
            const Vector3 from = Place(*one), fromOther = Place(*other);
            Run(0.1);
            EXPECT_LT(Angle(one->humanView()->transform->Forward(), Place(*one) - from), 5);
            EXPECT_LT(Angle(other->humanView()->transform->Forward(), Place(*other) - fromOther), 5);
        }
        for (const auto& each : {one, other}) each->Destroy();
    }
}

TEST_F(PeopleTest, FleeWhenSomebodyDiesWithAWarning) {
    GameData::AIItem entry = Entry("0_0_-5");
    auto quiet = Send(entry);
    entry.isDieWarning = true;
    auto loud = Send(entry);
    entry = Entry("25_0_-25");
    entry.fleePoint = {"28_0_-28"};
    auto witness = Send(entry);
    Run(0.2);
    quiet->BeDead();
    Run(0.5);
    EXPECT_EQ(witness->state(), AIState::Idle);
    loud->BeDead();
    Run(0.5);
    EXPECT_EQ(witness->state(), AIState::Scare);
    Run(10);
    AIPerception::Instance().Add({.soundName = "Shot", .soundRadius = 100, .soundLength = 1});
    int scares = 0;
    for (AIState last = witness->state(); scares < 2 && Time::time < 30; last = witness->state()) {
        Run(0.1);
        scares += witness->state() == AIState::Scare && last != AIState::Scare;
    }
    EXPECT_EQ(scares, 1) << "the wail goes on, but only startles once";
}

TEST_F(PeopleTest, StandStillWhileTheLastShotFlies) {
    GameData::AIItem entry = Entry("0_0_-5");
    entry.fleePoint = {"9_0_-15"};
    const auto person = Send(entry);
    AIPerception::Instance().Add({.soundRadius = 60, .soundLength = 0.5f});
    Run(0.3); // still listening
    const Vector3 held = Place(*person);
    person->FreezeOnLastArrow();
    Run(2);
    EXPECT_LT(glm::distance(Place(*person), held), 0.01f);
    person->UnFreezeOnAfterLastArrow();
    for (int i = 0; i < 20 && person->state() != AIState::Hide; ++i) Run(0.5);
    EXPECT_GT(glm::distance(Place(*person), held), 8);

    person->FreezeOnLastArrow();
    Run(10);
    EXPECT_EQ(Doing(*person), "Base.Hide.IdleMan_SquatAim") << "stays down while the next shot flies";
    person->UnFreezeOnAfterLastArrow();
    Run(std::max(person->Info.scareTime, 1.0f) + 0.2);
    EXPECT_EQ(Doing(*person), "Base.Idle.Idle_Stand");
}

TEST_F(PeopleTest, StandStillWhereTheyCantWalk) {
    GameData::AIItem entry = Entry("0_0_0");
    entry.patrolPoint = {"0_0_-10"};
    auto withoutLand = Send(entry), withoutAgent = Send(entry);
    NavAgent::land = nullptr;
    withoutAgent->Ctrl()->MoveCtrl->RemoveNavMesh();
    Run(3);
    for (const auto& person : {withoutLand, withoutAgent}) {
        EXPECT_LT(glm::length(Place(*person)), 0.01f);
        EXPECT_EQ(Doing(*person), "Base.Idle.Idle_Stand");
    }
}

TEST_F(PeopleTest, KillTheHunterUnlessTheyAreStopped) {
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
    EventCounter defeated(ConstKey::Event_PlayerDie);
    for (const bool isStopped : {true, false}) {
        Ref<Role> hunter = LoadRole(Create("rig"));
        ASSERT_TRUE(hunter);
        hunter->object->Parent()->transform->SetPosition({0, 1.7f, -20});
        GameData::AIItem entry = Entry("0_0_0");
        entry.camp = AIType::Enemy;
        entry.attackPoint = {"4_0_-2"};
        entry.killTime = "3";
        auto enemy = Send(entry);
        AIPerception::Instance().Add({.from = {0, 0, -20}, .soundRadius = 60, .soundLength = 0.5f});
        Run(3);
        EXPECT_EQ(enemy->state(), AIState::Attack);
        EXPECT_LT(glm::distance(Place(*enemy), {4, 0, -2}), 0.6f);
        EXPECT_LT(Angle(enemy->humanView()->transform->Forward(), Vector3(-4, 0, -18)), 6);
        EXPECT_TRUE(enemy->Ctrl()->FightingCtrl->IsKilling());
        if (isStopped) {
            Shoot(*enemy, HitMaterial::Body);
            if (!enemy->isDead()) Shoot(*enemy, HitMaterial::Body);
        }
        Run(4);
        EXPECT_EQ(hunter->ContainBuff(BuffID::Death), !isStopped);
        EXPECT_EQ(hunter->isDead(), !isStopped);
        EXPECT_EQ(hunter->_AIowner == Ref<AIBase>(enemy.get()), !isStopped);
        EXPECT_EQ(defeated, isStopped ? 0 : 1);
        enemy->Destroy();
        DestroyNow(hunter->object->Parent());
    }
}

TEST_F(PeopleTest, DontTurnToTheirTargetOnceTheyAreDead) {
    auto entry = Entry("0_0_-5");
    entry.attackPoint = {"0_0_-5"};
    const auto armed = Send(entry), other = Send(Entry("0_0_-2"));
    armed->Ctrl()->FightingCtrl->SetTarget({.ai = other.get()});
    armed->Ctrl()->FightingCtrl->RegistRotation();
    Run(0.2);
    armed->BeDead(); // as from a grenade
    other->humanView()->transform->SetPosition({3, 0, -5});
    Run(1);
    EXPECT_NEAR(armed->humanView()->transform->Forward().z, 1, 0.01f);
}

TEST_F(PeopleTest, ContinueTheirRouteAfterAWound) {
    CultivateSystem::Instance().weaponSystem->currentWeapon = nullptr;
    GameData::AIItem entry = Entry("0_0_0");
    entry.isKey = true; // survives one shot
    entry.patrolPoint = {"0_0_-12"};
    auto person = Send(entry);
    Run(1.5);
    Shoot(*person, HitMaterial::LegL);
    EXPECT_EQ(person->state(), AIState::Hurt);
    const Vector3 there = Place(*person);
    Run(0.3);
    EXPECT_LT(glm::distance(Place(*person), there), 0.2f);
    Run(2);
    EXPECT_EQ(person->state(), AIState::Patrol);
    EXPECT_GT(glm::distance(Place(*person), there), 1);
}

// ---- Death ----

TEST_F(PeopleTest, FallWithAClipIfTheyHaveNoRagdoll) {
    const struct {
        const char *model, *clip;
        HitMaterial part;
    } cases[] = {{"1", "Death_Leg_Man", HitMaterial::Leg},
                 {"1", "Death_Head_Man", HitMaterial::Body},
                 {"2", "Death_Chest_Women", HitMaterial::Body}};
    for (const auto& [model, clip, part] : cases) {
        GameData::AIItem entry = Entry("0_0_0");
        entry.ordinaryModel = model;
        entry.ignorePuppet = true;
        auto person = Send(entry);
        Run(0.1);
        person->PlayDieAnim(part);
        EXPECT_EQ(Doing(*person), std::string("Base.Die.") + clip);
        person->BeDead();
        Run(2);
        EXPECT_LT(person->humanView()->ChestPoint->Position().y, 0.6f) << clip;
        person->Destroy();
    }
}

TEST_F(PeopleTest, FallFromARoofAndKillThePersonBelow) {
    Block({-1.3f, 2, 0.5f}, {1.2f, 4, 1.2f});
    for (const auto& [facing, ahead] : {std::pair("0_112_0", "0.8_0_0"), {"0_-90_0", "-3.4_0_0.5"}}) {
        EventCounter hidden(ConstKey::Event_AI_HideKill), chain(ConstKey::Event_AI_ChainKill);
        auto above = Send(Entry("-1.3_4_0.5", facing)), below = Send(Entry(ahead)),
             aside = Send(Entry("8_0_0"));
        above->humanView()->aiDieWay = "AIFallDie";
        Run(0.2);
        above->BeDead();
        Run(3);
        EXPECT_LT(Place(*above).y, 0.1f);
        EXPECT_TRUE(below->isDead());
        EXPECT_FALSE(aside->isDead());
        EXPECT_EQ(hidden, 1);
        EXPECT_EQ(chain, 1);
        for (const auto& each : {above, below, aside}) each->Destroy();
    }
}

TEST_F(PeopleTest, DropTheirParagliderWhenTheyDie) {
    GameData::AIItem entry = Entry("0_12_-10");
    entry.camp = AIType::Neutral;
    entry.backProp = "3"; // a paraglider
    entry.fleePoint = {"0_8_-25"};
    auto pilot = Send(entry);
    entry.backProp = "2"; // a pack with rotors
    auto other = Send(entry);
    entry.createPoint = "9_12_-10";
    auto burst = Send(entry);
    const Ref<HuaXiangSan> wing = pilot->humanView()->object->FirstBelow<HuaXiangSan>();
    const Ref<FeiXingQi> pack = other->humanView()->object->FirstBelow<FeiXingQi>();
    ASSERT_TRUE(wing && pack);
    Run(1);
    EXPECT_GT(Place(*pilot).y, 11);
    Shoot(*pilot, HitMaterial::Body);
    Shoot(*other, HitMaterial::Body);
    burst->BeDead(); // as from a grenade
    Run(4);
    for (const auto& each : {pilot, burst}) EXPECT_LT(each->humanView()->ChestPoint->Position().y, 1);
    EXPECT_TRUE(wing->StayItem->IsBelow(*pilot->humanView()->object));
    EXPECT_LT(wing->transform->Position().z, -13);
    EXPECT_GT(wing->transform->Position().y, 5);
    EXPECT_LT(Angle(wing->transform->Up(), -kForward), 15) << "it flies along its own y axis";
    EXPECT_FALSE(pack->object->ActiveSelf());
}

// ---- What they carry ----

TEST_F(PeopleTest, ThrowAGrenadeToItsTargetEvenAfterTheyWereFrozen) {
    Ref<Role> hunter = LoadRole(Create("rig"));
    hunter->object->Parent()->transform->SetPosition({0, 1.7f, -25});
    GameData::AIItem entry = Entry("0_0_-5", "0_180_0");
    entry.ID = 202;
    entry.leftHandProp = "1";
    entry.throwGrenade = true;
    entry.throwTargetPoint = "0_0_-15";
    auto thrower = Send(entry), victim = Send(Entry("1_0_-15")), far = Send(Entry("12_0_-15"));
    far->canHear = victim->canHear = false;
    EXPECT_EQ(thrower->Weapon()->Type, AIWeaponType::AK47);
    EXPECT_FALSE(thrower->Weapon()->object->ActiveSelf()) << "hidden until the fight";
    AIPerception::Instance().Add({.from = {0, 0, -20}, .soundRadius = 60, .soundLength = 0.5f});
    for (int i = 0; i < 60 && Doing(*thrower) != "Base.Attack.Throw"; ++i) Run(0.05);
    thrower->Freeze();
    Run(6);
    EXPECT_EQ(thrower->humanView()->LeftHandPoint->object->ChildCount(), 1) << "the grenade is still there";
    thrower->UnFreeze();
    Run(6);
    EXPECT_TRUE(thrower->Weapon()->object->ActiveSelf());
    EXPECT_TRUE(victim->isDead());
    EXPECT_FALSE(thrower->isDead() || far->isDead() || hunter->ContainBuff(BuffID::Death));
    DestroyNow(hunter->object->Parent());
}

TEST_F(PeopleTest, AppearWithoutUnknownThingsAndLogThem) {
    LogCapture log;
    GameData::AIItem entry = Entry("0_0_0");
    entry.headProp = "977";
    entry.rightHandProp = "hammer";
    auto person = Send(entry);
    EXPECT_TRUE(log.Has("977") && log.Has("hammer"));
    EXPECT_FALSE(person->Ctrl()->AnimCtrl->PlayAnim(AIAnimType::Special, "Somersault"));
    entry.type = AISubType::Shark;
    AIInfo info;
    EXPECT_TRUE(info.ChangeData(entry));
    EXPECT_FALSE(info.CreatAI(BattleController::Instance().aiTransform()));
}

TEST_F(PeopleTest, LimitHowManyShotsSoundAtOnce) {
    Run(1);
    for (int shots = 0; shots < 5; ++shots) AIWeaponAK47FireAudio::AddFireAudioCount();
    EXPECT_EQ(AIWeaponAK47FireAudio::readFireAudioCount(), 5);
    Run(0.25);
    EXPECT_EQ(AIWeaponAK47FireAudio::readFireAudioCount(), 3);
    Run(1);
    EXPECT_EQ(AIWeaponAK47FireAudio::readFireAudioCount(), 0);
}

// ---- Helicopters and animals ----

TEST_F(PeopleTest, AHelicopterFallsAndLeavesAWreck) {
    auto machine = Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Vehicle/Helicopter"));
    machine->transform->SetPosition({15, 6, -10});
    const Ref<HelicopterCrash> crash = machine->Get<HelicopterCrash>();
    Run(1);
    EXPECT_EQ(machine->transform->Position().y, 6);
    crash->DropCrash();
    Run(1.5);
    EXPECT_TRUE(crash->intact->ActiveSelf());
    Run(2);
    EXPECT_FALSE(crash->intact->ActiveSelf());
    EXPECT_TRUE(crash->debris->ActiveSelf());
    EXPECT_LT(machine->transform->Position().y, 1.5f);
}

TEST_F(PeopleTest, ADeerFallsAccordingToThePartThatWasHit) {
    for (const char* where : {"neck_1", "pelvis"}) {
        GameData::AIItem entry;
        entry.ID = 123;
        entry.isSpecialModel = true;
        entry.specialModel = "101";
        AIInfo info;
        ASSERT_TRUE(info.ChangeData(entry));
        auto deer = info.CreatAI(BattleController::Instance().aiTransform());
        ASSERT_TRUE(deer && deer->LoadView());
        deer->aiView->PlayState("Run", 1, 0);
        Run(0.1);
        for (const Ref<HuntHitPart>& mark : deer->aiView->object->AllBelow<HuntHitPart>())
            if (mark->object->Parent()->name == where) Hunt().HitLockPoint = mark->transform;
        deer->Hurt(1000, nullptr, Vector3(0));
        EXPECT_EQ(deer->aiView->Anim->Current()->Clip()->name,
                  std::string(where) == "pelvis" ? "DeathTail" : "DeathHead");
        deer->UnloadView();
    }
}

} // namespace
