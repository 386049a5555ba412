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
    AIInfo entry;
    static_cast<GameData::AIItem&>(entry) = Entry("3_4", "");
    entry.killTime = "soon";
    entry.stopDistance = "1.5";
    entry.attackPoint = {"1_2_3_4", ""};
    HumanInfo info(entry);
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
    auto person = AddPerson(Entry("2_0_3", "0_90_0"));
    EXPECT_LT(glm::distance(PositionOf(*person), {2, 0, 3}), 0.01f);
    EXPECT_LT(Angle(person->humanView()->transform->Forward(), kRight), 1);
    EXPECT_TRUE(person->Ctrl()->MoveCtrl && person->Ctrl()->InteractCtrl && person->Ctrl()->BehavCtrl);
    Run(1);
    EXPECT_LT(glm::distance(PositionOf(*person), {2, 0, 3}), 0.01f);
    person->Destroy();
    EXPECT_TRUE(person->destroyed() && !person->view());

    GameData::AIItem stranger = Entry("0_0_0");
    stranger.ordinaryModel = "977";
    AIInfo info;
    info.ChangeData(stranger);
    EXPECT_FALSE(info.CreatAI(BattleController::Instance().aiTransform())->LoadView());
}

TEST_F(PeopleTest, LoseHitPointsByTheirRoleAndThePartThatWasHit) {
    IArrow doubleArrow;
    doubleArrow.isDouble = true;
    const struct {
        AIType camp;
        bool isKey;
        HitMaterial part;
        const IArrow* arrow;
        float damage;
    } cases[] = {
        {AIType::Friend, false, HitMaterial::Leg, nullptr, 1},
        {AIType::Friend, false, HitMaterial::Leg, &doubleArrow, 2},
        {AIType::Friend, true, HitMaterial::Leg, nullptr, 0.65f},
        {AIType::Enemy, false, HitMaterial::Head, nullptr, 0.65f},
        {AIType::Enemy, false, HitMaterial::Arm, &doubleArrow, 1.3f},
    };
    CultivateSystem::Instance().weaponSystem->currentWeapon = nullptr;
    EventCounter deathsAhead(ConstKey::Event_FireAI);
    for (const auto& [camp, isKey, part, arrow, damage] : cases) {
        GameData::AIItem entry = Entry("0_0_0");
        entry.camp = camp;
        entry.isKey = isKey;
        HumanBase person(static_cast<const AIInfo&>(AIInfo{entry}), nullptr);
        EXPECT_FLOAT_EQ(person.GetHurtDamage(part, arrow), damage);
        const int previousCount = deathsAhead;
        EXPECT_EQ(person.PreChangeHp(part, arrow), damage >= 1);
        EXPECT_EQ(deathsAhead - previousCount, damage >= 1);
        if (damage >= 1) EXPECT_EQ(person.killMaterial, part);
        EXPECT_EQ(person.hp, 1) << "nothing has hit yet";
    }
}

TEST_F(PeopleTest, FallAsRagdollsAndComeToRest) {
    EventCounter deaths(ConstKey::Event_AiDead);
    EventCounter hits(ConstKey::Event_AiHurt);
    EventCounter headShots(ConstKey::Newbie_HeadShot);
    GameData::AIItem entry = Entry("0_0_0");
    entry.camp = AIType::Neutral; // an enemy survives one shot
    auto person = AddPerson(entry);
    Run(0.5);
    Shoot(*person, HitMaterial::Head);
    EXPECT_TRUE(person->isDead() && person->BeHeadShot);
    EXPECT_EQ(person->state(), AIState::Die);
    Shoot(*person, HitMaterial::Body);
    EXPECT_EQ(deaths, 1);
    EXPECT_EQ(hits, 1);
    EXPECT_EQ(headShots, 1);
    Run(12);
    const Ref<HumanView> view = person->humanView();
    const Vector3 chestPosition = view->ChestPoint->Position();
    EXPECT_LT(chestPosition.y, 0.7f);
    EXPECT_GT(chestPosition.y, 0.02f);
    EXPECT_GT(chestPosition.z, -0.3f);
    EXPECT_LT(chestPosition.z, 4);
    EXPECT_TRUE(view->bloodEffect);
    EXPECT_FALSE(person->Ctrl()->MoveCtrl) << "the dead have no controllers";
    Run(1);
    EXPECT_EQ(view->ChestPoint->Position(), chestPosition);
    person->DestroyDelay(1);
    Run(1.5);
    EXPECT_FALSE(person->view());
}

TEST_F(PeopleTest, GreetEachOtherAndContinueEvenIfOneDies) {
    for (const bool isKilled : {false, true}) {
        auto greeter = AddPerson(Entry("-8_0_-10", "0_90_0")),
             responder = AddPerson(Entry("-5_0_-10", "0_180_0"));
        Run(0.7);
        EXPECT_EQ(PlayingClipOf(*greeter), "Base.Interact.AIEventSayHello");
        EXPECT_EQ(PlayingClipOf(*responder), "Base.Interact.AIEventSayHello");
        EXPECT_LT(Angle(responder->humanView()->transform->Forward(), -kRight), 2)
            << "the other one turns, too";
        if (isKilled) Shoot(*responder, HitMaterial::Body);
        Run(4);
        EXPECT_FALSE(greeter->Ctrl()->InteractCtrl->pauseInteract);
        EXPECT_EQ(greeter->Ctrl()->InteractCtrl->InteractionList.size(), 1u);
        if (!isKilled)
            EXPECT_LT(Angle(responder->humanView()->transform->Forward(), -kForward), 2) << "and back";
        greeter->Destroy();
        responder->Destroy();
    }
}

TEST_F(PeopleTest, InterruptAGreetingWhileTheyAreFrozen) {
    const auto greeter = AddPerson(Entry("-8_0_-10", "0_90_0")),
               responder = AddPerson(Entry("-5_0_-10", "0_180_0"));
    Run(0.05); // `responder` is still turning to `greeter`
    for (const auto& each : {greeter, responder}) each->Freeze();
    const Vector3 initialDirection = responder->humanView()->transform->Forward();
    Run(1);
    EXPECT_LT(Angle(responder->humanView()->transform->Forward(), initialDirection), 1);
    for (const auto& each : {greeter, responder}) each->UnFreeze();
    Run(0.7);
    EXPECT_LT(Angle(responder->humanView()->transform->Forward(), -kRight), 2);
    EXPECT_EQ(PlayingClipOf(*responder), "Base.Interact.AIEventSayHello");
}

TEST_F(PeopleTest, WalkTheirRouteAndFleeFromAShot) {
    GameData::AIItem entry = Entry("0_0_0");
    entry.patrolPoint = {"0_0_10", "0_0_0"}; // behind the wall
    entry.fleePoint = {"5_0_-5", "-20_0_-20"};
    auto person = AddPerson(entry);
    Run(5);
    EXPECT_EQ(person->state(), AIState::Patrol);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Move.Walk");
    EXPECT_GT(std::abs(PositionOf(*person).x), 3) << "round the wall";
    person->Freeze();
    const Vector3 frozenPosition = PositionOf(*person);
    Run(1);
    EXPECT_EQ(PositionOf(*person), frozenPosition);
    person->UnFreeze();
    Run(1);
    EXPECT_GT(glm::distance(PositionOf(*person), frozenPosition), 0.5f);

    AIPerception::Instance().Add(
        {.soundName = "Shot", .from = {20, 0, 20}, .soundRadius = 60, .soundLength = 1});
    Run(3);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Move.Run_Flee");
    for (int i = 0; i < 40 && person->state() != AIState::Hide; ++i) Run(0.5);
    EXPECT_LT(glm::distance(PositionOf(*person), {-20, 0, -20}), 1);
    EXPECT_TRUE(AIPerception::Instance().soundPool.empty());
}

TEST_F(PeopleTest, FleePastEachOtherWithoutAGreeting) {
    GameData::AIItem entry = Entry("-9_0_-5");
    entry.fleePoint = {"9_0_-5.6"};
    const auto first = AddPerson(entry);
    entry.createPoint = "9_0_-6";
    entry.fleePoint = {"-9_0_-5.4"};
    const auto second = AddPerson(entry);
    AIPerception::Instance().Add({.soundRadius = 60, .soundLength = 0.5f});
    Run(4.5);
    EXPECT_GT(PositionOf(*first).x, PositionOf(*second).x) << "they have passed each other";
    for (const auto& each : {first, second}) EXPECT_TRUE(each->Ctrl()->InteractCtrl->InteractionList.empty());
}

TEST_F(PeopleTest, StopAGreetingWhenTheyHearAShot) {
    for (const double secondsBeforeShot : {0.1, 0.7}) { // while they turn to each other; while they greet
        SCOPED_TRACE(secondsBeforeShot);
        GameData::AIItem entry = Entry("-8_0_-10", "0_90_0");
        entry.fleePoint = {"-8_0_-29"};
        const auto greeter = AddPerson(entry);
        entry.createPoint = "-5_0_-10";
        entry.createDir = "0_180_0";
        entry.fleePoint = {"12_0_-10"};
        const auto responder = AddPerson(entry);
        Run(secondsBeforeShot);
        AIPerception::Instance().Add({.soundRadius = 60, .soundLength = 0.5f});
        Run(0.3);
        for (const auto& each : {greeter, responder}) EXPECT_EQ(PlayingClipOf(*each), "Base.Scare.Listen");
        Run(1);
        for (int tenth = 0; tenth < 15; ++tenth) {
            const Vector3 greeterPosition = PositionOf(*greeter), responderPosition = PositionOf(*responder);
            Run(0.1);
            EXPECT_LT(
                Angle(greeter->humanView()->transform->Forward(), PositionOf(*greeter) - greeterPosition), 5);
            EXPECT_LT(Angle(responder->humanView()->transform->Forward(),
                            PositionOf(*responder) - responderPosition),
                      5);
        }
        for (const auto& each : {greeter, responder}) each->Destroy();
    }
}

TEST_F(PeopleTest, FleeWhenSomebodyDiesWithAWarning) {
    GameData::AIItem entry = Entry("0_0_-5");
    auto quietPerson = AddPerson(entry);
    entry.isDieWarning = true;
    auto loudPerson = AddPerson(entry);
    entry = Entry("25_0_-25");
    entry.fleePoint = {"28_0_-28"};
    auto witness = AddPerson(entry);
    Run(0.2);
    quietPerson->BeDead();
    Run(0.5);
    EXPECT_EQ(witness->state(), AIState::Idle);
    loudPerson->BeDead();
    Run(0.5);
    EXPECT_EQ(witness->state(), AIState::Scare);
    Run(10);
    AIPerception::Instance().Add({.soundName = "Shot", .soundRadius = 100, .soundLength = 1});
    int scareCount = 0;
    for (AIState lastState = witness->state(); scareCount < 2 && Time::time < 30;
         lastState = witness->state()) {
        Run(0.1);
        scareCount += witness->state() == AIState::Scare && lastState != AIState::Scare;
    }
    EXPECT_EQ(scareCount, 1) << "the wail goes on, but only startles once";
}

TEST_F(PeopleTest, StandStillWhileTheLastShotFlies) {
    GameData::AIItem entry = Entry("0_0_-5");
    entry.fleePoint = {"9_0_-15"};
    const auto person = AddPerson(entry);
    AIPerception::Instance().Add({.soundRadius = 60, .soundLength = 0.5f});
    Run(0.3); // still listening
    const Vector3 frozenPosition = PositionOf(*person);
    person->FreezeOnLastArrow();
    Run(2);
    EXPECT_LT(glm::distance(PositionOf(*person), frozenPosition), 0.01f);
    person->UnFreezeOnAfterLastArrow();
    for (int i = 0; i < 20 && person->state() != AIState::Hide; ++i) Run(0.5);
    EXPECT_GT(glm::distance(PositionOf(*person), frozenPosition), 8);

    person->FreezeOnLastArrow();
    Run(10);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Hide.IdleMan_SquatAim") << "stays down while the next shot flies";
    person->UnFreezeOnAfterLastArrow();
    Run(std::max(person->Info.scareTime, 1.0f) + 0.2);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Idle.Idle_Stand");
}

TEST_F(PeopleTest, StandStillWhereTheyCantWalk) {
    GameData::AIItem entry = Entry("0_0_0");
    entry.patrolPoint = {"0_0_-10"};
    auto personWithoutLand = AddPerson(entry), personWithoutAgent = AddPerson(entry);
    NavAgent::land = nullptr;
    personWithoutAgent->Ctrl()->MoveCtrl->RemoveNavMesh();
    Run(3);
    for (const auto& person : {personWithoutLand, personWithoutAgent}) {
        EXPECT_LT(glm::length(PositionOf(*person)), 0.01f);
        EXPECT_EQ(PlayingClipOf(*person), "Base.Idle.Idle_Stand");
    }
}

TEST_F(PeopleTest, KillTheHunterUnlessTheyAreStopped) {
    CultivateSystem::Instance().hunterGuideSystam->IsHunterGuideEnd = true;
    EventCounter hunterDeaths(ConstKey::Event_PlayerDie);
    for (const bool isStopped : {true, false}) {
        Ref<Role> hunter = LoadRole(Create("rig"));
        ASSERT_TRUE(hunter);
        hunter->object->Parent()->transform->SetPosition({0, 1.7f, -20});
        GameData::AIItem entry = Entry("0_0_0");
        entry.camp = AIType::Enemy;
        entry.attackPoint = {"4_0_-2"};
        entry.killTime = "3";
        auto enemy = AddPerson(entry);
        AIPerception::Instance().Add({.from = {0, 0, -20}, .soundRadius = 60, .soundLength = 0.5f});
        Run(3);
        EXPECT_EQ(enemy->state(), AIState::Attack);
        EXPECT_LT(glm::distance(PositionOf(*enemy), {4, 0, -2}), 0.6f);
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
        EXPECT_EQ(hunterDeaths, isStopped ? 0 : 1);
        enemy->Destroy();
        DestroyNow(hunter->object->Parent());
    }
}

TEST_F(PeopleTest, DontTurnToTheirTargetOnceTheyAreDead) {
    auto entry = Entry("0_0_-5");
    entry.attackPoint = {"0_0_-5"};
    const auto armedPerson = AddPerson(entry), target = AddPerson(Entry("0_0_-2"));
    armedPerson->Ctrl()->FightingCtrl->SetTarget({.ai = target.get()});
    armedPerson->Ctrl()->FightingCtrl->RegistRotation();
    Run(0.2);
    armedPerson->BeDead(); // as from a grenade
    target->humanView()->transform->SetPosition({3, 0, -5});
    Run(1);
    EXPECT_NEAR(armedPerson->humanView()->transform->Forward().z, 1, 0.01f);
}

TEST_F(PeopleTest, ContinueTheirRouteAfterAWound) {
    CultivateSystem::Instance().weaponSystem->currentWeapon = nullptr;
    GameData::AIItem entry = Entry("0_0_0");
    entry.isKey = true; // survives one shot
    entry.patrolPoint = {"0_0_-12"};
    auto person = AddPerson(entry);
    Run(1.5);
    Shoot(*person, HitMaterial::LegL);
    EXPECT_EQ(person->state(), AIState::Hurt);
    const Vector3 woundPosition = PositionOf(*person);
    Run(0.3);
    EXPECT_LT(glm::distance(PositionOf(*person), woundPosition), 0.2f);
    Run(2);
    EXPECT_EQ(person->state(), AIState::Patrol);
    EXPECT_GT(glm::distance(PositionOf(*person), woundPosition), 1);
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
        auto person = AddPerson(entry);
        Run(0.1);
        person->PlayDieAnim(part);
        EXPECT_EQ(PlayingClipOf(*person), std::string("Base.Die.") + clip);
        person->BeDead();
        Run(2);
        EXPECT_LT(person->humanView()->ChestPoint->Position().y, 0.6f) << clip;
        person->Destroy();
    }
}

TEST_F(PeopleTest, FallFromARoofAndKillThePersonBelow) {
    AddBlock({-1.3f, 2, 0.5f}, {1.2f, 4, 1.2f});
    for (const auto& [angles, landingPosition] :
         {std::pair("0_112_0", "0.8_0_0"), {"0_-90_0", "-3.4_0_0.5"}}) {
        EventCounter hiddenKills(ConstKey::Event_AI_HideKill), chainKills(ConstKey::Event_AI_ChainKill);
        auto fallingPerson = AddPerson(Entry("-1.3_4_0.5", angles)),
             personBelow = AddPerson(Entry(landingPosition)), bystander = AddPerson(Entry("8_0_0"));
        fallingPerson->humanView()->aiDieWay = "AIFallDie";
        Run(0.2);
        fallingPerson->BeDead();
        Run(3);
        EXPECT_LT(PositionOf(*fallingPerson).y, 0.1f);
        EXPECT_TRUE(personBelow->isDead());
        EXPECT_FALSE(bystander->isDead());
        EXPECT_EQ(hiddenKills, 1);
        EXPECT_EQ(chainKills, 1);
        for (const auto& each : {fallingPerson, personBelow, bystander}) each->Destroy();
    }
}

TEST_F(PeopleTest, DropTheirParagliderWhenTheyDie) {
    GameData::AIItem entry = Entry("0_12_-10");
    entry.camp = AIType::Neutral;
    entry.backProp = "3"; // a paraglider
    entry.fleePoint = {"0_8_-25"};
    auto pilot = AddPerson(entry);
    entry.backProp = "2"; // a pack with rotors
    auto rotorPilot = AddPerson(entry);
    entry.createPoint = "9_12_-10";
    auto grenadeVictim = AddPerson(entry);
    const Ref<HuaXiangSan> wing = pilot->humanView()->object->FirstBelow<HuaXiangSan>();
    const Ref<FeiXingQi> pack = rotorPilot->humanView()->object->FirstBelow<FeiXingQi>();
    ASSERT_TRUE(wing && pack);
    Run(1);
    EXPECT_GT(PositionOf(*pilot).y, 11);
    Shoot(*pilot, HitMaterial::Body);
    Shoot(*rotorPilot, HitMaterial::Body);
    grenadeVictim->BeDead(); // as from a grenade
    Run(4);
    for (const auto& each : {pilot, grenadeVictim}) EXPECT_LT(each->humanView()->ChestPoint->Position().y, 1);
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
    auto thrower = AddPerson(entry), victim = AddPerson(Entry("1_0_-15")),
         farPerson = AddPerson(Entry("12_0_-15"));
    farPerson->canHear = victim->canHear = false;
    EXPECT_EQ(thrower->Weapon()->Type, AIWeaponType::AK47);
    EXPECT_FALSE(thrower->Weapon()->object->ActiveSelf()) << "hidden until the fight";
    AIPerception::Instance().Add({.from = {0, 0, -20}, .soundRadius = 60, .soundLength = 0.5f});
    for (int i = 0; i < 60 && PlayingClipOf(*thrower) != "Base.Attack.Throw"; ++i) Run(0.05);
    thrower->Freeze();
    Run(6);
    EXPECT_EQ(thrower->humanView()->LeftHandPoint->object->ChildCount(), 1) << "the grenade is still there";
    thrower->UnFreeze();
    Run(6);
    EXPECT_TRUE(thrower->Weapon()->object->ActiveSelf());
    EXPECT_TRUE(victim->isDead());
    EXPECT_FALSE(thrower->isDead() || farPerson->isDead() || hunter->ContainBuff(BuffID::Death));
    DestroyNow(hunter->object->Parent());
}

TEST_F(PeopleTest, AppearWithoutUnknownThingsAndLogThem) {
    LogCapture log;
    GameData::AIItem entry = Entry("0_0_0");
    entry.headProp = "977";
    entry.rightHandProp = "hammer";
    auto person = AddPerson(entry);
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
    auto helicopter = Instantiate(Assets::Load<ObjectTree>("Assets/HotRes/Vehicle/Helicopter"));
    helicopter->transform->SetPosition({15, 6, -10});
    const Ref<HelicopterCrash> crash = helicopter->Get<HelicopterCrash>();
    Run(1);
    EXPECT_EQ(helicopter->transform->Position().y, 6);
    crash->DropCrash();
    Run(1.5);
    EXPECT_TRUE(crash->intact->ActiveSelf());
    Run(2);
    EXPECT_FALSE(crash->intact->ActiveSelf());
    EXPECT_TRUE(crash->debris->ActiveSelf());
    EXPECT_LT(helicopter->transform->Position().y, 1.5f);
}

TEST_F(PeopleTest, ADeerFallsAccordingToThePartThatWasHit) {
    for (const char* boneName : {"neck_1", "pelvis"}) {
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
        for (const Ref<HuntHitPart>& hitPart : deer->aiView->object->AllBelow<HuntHitPart>())
            if (hitPart->object->Parent()->name == boneName) Hunt().HitLockPoint = hitPart->transform;
        deer->Hurt(1000, nullptr, Vector3(0));
        EXPECT_EQ(deer->aiView->Anim->Current()->Clip()->name,
                  std::string(boneName) == "pelvis" ? "DeathTail" : "DeathHead");
        deer->UnloadView();
    }
}

} // namespace
