// A single person: what they see and hear, what others do to them, and what is reported of their death.
#include "engine/base/Log.h"
#include "engine/render/models/SkinnedMeshRenderer.h"
#include "game/battle/BattleHuntController.h"
#include "game/campaign/battle/BattlePropsCtrl.h"
#include "game/campaign/people/AIPerception.h"
#include "game/campaign/people/AIWeapon.h"
#include "game/campaign/people/AiDeathData.h"
#include "game/campaign/people/CreatureTools.h"
#include "game/gun/Role.h"
#include "game/player/weapons/WeaponSystem.h"
#include "game/presentation/sound/AudioManager.h"
#include "tests/campaign/People.h"

namespace {

TEST_F(PeopleTest, SeeOnlyPeopleWhoAreCloseInFrontOfThem) {
    auto person = AddPerson(Entry("0_0_4.2")); // in front of the wall, which begins at 4.7
    const std::pair<const char*, bool> places[] = {
        {"0_0_3.5", false}, {"0.2_0_4.6", true}, {"0.8_0_4.2", false}, {"0_0_5.1", false}, {"0_0_1", false}};
    for (const auto& [position, isSeen] : places) {
        auto neighbour = AddPerson(Entry(position));
        EXPECT_EQ(person->IsTargetInView(neighbour.get()), isSeen) << position;
        neighbour->Destroy();
    }
    EXPECT_FALSE(person->IsTargetInView(nullptr));
}

TEST_F(PeopleTest, DontReactToAShotOnceTheyAreBlinded) {
    GameData::AIItem entry = Entry("0_0_-5");
    entry.fleePoint = {"0_0_-20"};
    auto person = AddPerson(entry), blindedPerson = AddPerson(entry);
    blindedPerson->Blind();
    Run(0.2);
    AIPerception::Instance().Add({.soundName = "Shot", .soundRadius = 60, .soundLength = 1});
    Run(0.5);
    EXPECT_EQ(person->state(), AIState::Scare);
    EXPECT_EQ(blindedPerson->state(), AIState::Idle);
}

TEST_F(PeopleTest, AreInOneStateAtATime) {
    struct Busy : IAIState {
        Busy(HumanBase& ai, std::string& callLog) : IAIState(ai), callLog(callLog) { StateName = "Busy"; }
        void StateBegin() override { callLog += "begins "; }
        void StateEnd() override { callLog += "ends "; }
        std::string& callLog;
    };
    std::string callLog;
    auto person = AddPerson(Entry("0_0_0"));
    person->SetState(std::make_unique<Busy>(*person, callLog));
    EXPECT_EQ(person->GetAIState()->ToString(), "当前怪物状态为:Busy");
    person->SetState(std::make_unique<Busy>(*person, callLog));
    person->Destroy();
    EXPECT_EQ(callLog, "begins ends begins ends ");
}

TEST_F(PeopleTest, GetOutOfACarAtThePlaceInTheirEntry) {
    auto person = AddPerson(Entry("0_0_0"));
    person->Info.isInVehicle = person->Info.isDriverGod = true;
    person->Info.unloadPoint = "3_0_-4*0_90_0*1_1_1";
    Shoot(*person, HitMaterial::Head);
    EXPECT_EQ(person->hp, 1) << "nobody can be hurt in a car";
    person->UnLoadSelf();
    EXPECT_LT(glm::distance(PositionOf(*person), {3, 0, -4}), 0.01f);
    EXPECT_LT(Angle(person->humanView()->transform->Forward(), kRight), 1);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Move.Man_xiache");
    Shoot(*person, HitMaterial::Head);
    EXPECT_LT(person->hp, 1);
}

TEST_F(PeopleTest, AreHurtByAnArrowThatHitsOrTouchesThem) {
    const Ref<Collider> arrowCollider = Create("arrow")->Add<BoxCollider>();
    IArrow arrow;
    arrow.velocity = 40.0f * kForward;
    // The arrow hits the person, or only its collider touches them.
    for (const float sideOffset : {0.0f, 0.4f}) {
        auto person = AddPerson(Entry("0_0_-8"));
        Run(0.1);
        const Ref<HumanParticalBase> chest = PartOf(*person, HitMaterial::Body);
        arrowCollider->transform->SetPosition(chest->transform->Position() + Vector3(sideOffset, 0, -1));
        chest->OnLastArrowHit(*arrowCollider, arrow);
        EXPECT_LT(person->hp, 1) << sideOffset;
        person->Destroy();
    }
}

TEST_F(PeopleTest, ADeathFarAwayCountsAsADistantKill) {
    const Ref<Role> hunter = LoadRole(Create("rig"));
    hunter->object->Parent()->transform->SetPosition({0, 1.7f, -25});
    EXPECT_TRUE((AiDeathData{.AI = AddPerson(Entry("0_0_0")).get()}.GetKillName().empty()));
    EXPECT_EQ((AiDeathData{.AI = AddPerson(Entry("0_0_20")).get()}).GetKillName(),
              std::vector{KillWay::Remotekill});
    EXPECT_TRUE(AiDeathData().GetKillName().empty());
    DestroyNow(hunter->object->Parent());
}

TEST_F(PeopleTest, BleedWhereTheyWereHitAndDropTheirWeapon) {
    auto& props = *new BattlePropsCtrl;
    battle.Append(std::unique_ptr<IBattleCtrl>(&props));
    const Ref<Role> hunter = LoadRole(Create("rig"));
    hunter->object->Parent()->transform->SetPosition({0, 1.2f, -8});
    GameData::AIItem entry = Entry("0_0_0", "0_180_0");
    entry.camp = AIType::Neutral; // an enemy survives one shot
    entry.leftHandProp = "1";
    auto person = AddPerson(entry);
    Run(0.2);
    const Ref<Transform> chest = PartOf(*person, HitMaterial::Body)->transform;
    const int initialMeshCount =
        static_cast<int>(person->humanView()->object->AllBelow<SkinnedMeshRenderer>().size());
    Shoot(*person, HitMaterial::Body);
    ASSERT_TRUE(Hunt().HitLockPoint);
    EXPECT_LT(glm::distance(Hunt().HitLockPoint->Position(), chest->Position()), 0.3f);
    EXPECT_GT(static_cast<int>(person->humanView()->object->AllBelow<SkinnedMeshRenderer>().size()),
              initialMeshCount);
    ASSERT_EQ(props.dropProps.size(), 1u);
    const Ref<SceneObject> droppedObject = props.dropProps[0];
    EXPECT_FALSE(droppedObject->IsBelow(*person->humanView()->object));
    props.OnRestart({});
    Run(0.1);
    EXPECT_FALSE(droppedObject);
    DestroyNow(hunter->object->Parent());
}

TEST_F(PeopleTest, PlayAClipAfterADelay) {
    auto person = AddPerson(Entry("0_0_0"));
    StartOnRoot(WaitPlayAnim(person.get(), 1, "Listen"));
    Run(0.8);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Idle.Idle_Stand");
    Run(0.4);
    EXPECT_EQ(PlayingClipOf(*person), "Base.Special.Listen");
    StartOnRoot(WaitPlayAnim(person.get(), 1, "Listen"));
    person->Destroy();
    person = nullptr;
    Run(1.2);
}

TEST(Cloth, IsColouredWhereItsTextureCoordinatesSaySo) {
    Runtime runtime;
    Mesh mesh;
    mesh.positions.resize(4);
    mesh.uvs = {{0.05f, 0}, {0.1f, 0}, {0.7f, 1}, {0.71f, 0}};
    SetColorAndMeshUV(mesh, {1, 0, 0, 0});
    EXPECT_TRUE(mesh.colors.empty()) << "the colour is transparent";
    const Color red{1, 0, 0, 1}, white{1, 1, 1, 1};
    SetColorAndMeshUV(mesh, red);
    EXPECT_EQ(mesh.colors, (std::vector{white, red, red, white}));
}

TEST_F(PeopleTest, PlayClipsThatArentInTheTables) {
    auto person = AddPerson(Entry("0_0_0"));
    AnimController& animController = *person->Ctrl()->AnimCtrl;
    EXPECT_TRUE(animController.PlayAnimByPath("Models/People.glb#Listen", true));
    EXPECT_EQ(animController.IsPlayingAnimFullName(), "Models/People.glb#Listen");
    EXPECT_TRUE(animController.GetRandomAnimName(AIAnimType::Hit).starts_with("Hit"));
    EXPECT_GT(animController.PlayAnimPVP("Walk"), 0.5f);
    person->FreezePVP();
    EXPECT_FALSE(animController.GetRuningAC()->Enabled());
    person->UnFreeze();
    EXPECT_TRUE(animController.GetRuningAC()->Enabled());
    person->Ctrl()->Avoid();
    EXPECT_EQ(person->state(), AIState::Idle);
}

TEST_F(PeopleTest, TurnToOthersAndHideWhatTheyWear) {
    auto person = AddPerson(Entry("0_0_0")), otherPerson = AddPerson(Entry("-9_0_0"));
    HumanView& view = *person->humanView();
    const Ref<SceneObject> hat = Create("hat", view.object), shadow = Create("Npc_shadow", view.object);
    view.needHideObj = {hat};
    view.HideObj();
    view.RotateTarget(otherPerson.get());
    EXPECT_FALSE(hat->ActiveSelf());
    EXPECT_LT(Angle(view.transform->Forward(), -kRight), 1);
    person->BeDead();
    EXPECT_FALSE(shadow->ActiveSelf());
    view.OpenShadow();
    EXPECT_TRUE(shadow->ActiveSelf());
}

TEST_F(PeopleTest, AGatlingIsHeardOnlyWhileItTurns) {
    AudioManager::Instance().Init({});
    const Ref<AIWeapon> gun = Create("gun")->Add<AIWeapon>();
    gun->Type = AIWeaponType::Gatling;
    gun->StartFire();
    EXPECT_FALSE(gun->GatlingAudioPlayer) << "it starts to turn";
    Run(3);
    EXPECT_TRUE(gun->GatlingAudioPlayer);
    gun->EndFire();
    EXPECT_FALSE(gun->GatlingAudioPlayer);
    gun->StartFire();
    gun->EndFire();
    Run(3);
    EXPECT_FALSE(gun->GatlingAudioPlayer);
}

} // namespace
