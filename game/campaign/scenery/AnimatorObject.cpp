#include "game/campaign/scenery/AnimatorObject.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "game/campaign/CampaignEvents.h"
#include "game/core/EventCenter.h"
#include "game/presentation/sound/AudioController.h"
#include "game/presentation/sound/SoundEvents.h"

namespace game {

REGISTER_COMPONENT(AnimatorObject)

namespace {

constexpr const char* kSceneWithOwnSounds = "Timeline_Boss6";

constexpr std::pair<const char*, AudioName> kSceneSounds[] = {
    {"JX_Enter_0000", AudioName::Teach_enter},
    {"teaching_000_Exit", AudioName::Teach_leave},
    {"BOSS_Enter", AudioName::BOSS_enter},
    {"BOSS_02_Enter", AudioName::BOSS2_enter},
    {"BOSS3_GC", AudioName::boss03_enter},
    {"BOSS_4", AudioName::boss04_enter},
    {"BOSS_execute_timeline", AudioName::BOSS_Execution},
    {"BOSS_guo_chang", AudioName::BOSS_pull},
    {"BOSS_02_Enter_3", AudioName::BOSS2_pull},
    {"BOSS_5_1", AudioName::chapter05_01},
    {"BOO5_CG_2", AudioName::chapter05_02},
    {kSceneWithOwnSounds, AudioName::Timeline_Boss6},
    {"Timeline_Boss7", AudioName::Timeline_Boss7},
    {"Satan_timeline", AudioName::Satan_timeline},
    {"BOSS_chujue_AXiLuo", AudioName::BOSS_chujue_AXiLuo},
    {"Timeline_AXLCJ_TaiDao", AudioName::Timeline_AXLCJ_TaiDao},
    {"Timeline_YBJJ7", AudioName::Timeline_YBJJ7},
    {"CC_DaiHao9_1", AudioName::codename9},
    {"TaiDao_CJ_BOSS8", AudioName::boss8kill},
    {"CJHR_8", AudioName::CJHR_8},
    {"TaiDao_CJ_BOSS9", AudioName::chujuehaidaotoutou},
    {"RCDH_9", AudioName::RCDH9},
    {"HYBZ_RCDH", AudioName::Boss9RCDH},
    {"HDTM_RC", AudioName::haidaotoutou},
    {"BOSS10_RCDH", AudioName::C10_BOSS_Enter},
    {"TaiDao_CJ_BOSS10", AudioName::BOSS_Execution},
    {"TaiDao_CJ_BOSS11", AudioName::BOSS_Execution},
    {"TaiDao_CJ_BOSS13", AudioName::BOSS_Execution},
    {"BOSS11_RCDH", AudioName::C11_BOSS_Enter},
    {"BOSS_rock_chuchang", AudioName::C12_BossEntrance},
    {"Timeline_Boss12_TaiDao", AudioName::C12_ExecuteBOSS},
    {"BOSS13_RC", AudioName::C13BOSSEntrance},
};

bool HasTrackFor(const Timeline& timeline, const std::string& nodeName) {
    auto hasNode = [&nodeName](const auto& tracks) {
        return std::ranges::any_of(tracks, [&nodeName](const auto& track) { return track.node == nodeName; });
    };
    return hasNode(timeline.paths) || hasNode(timeline.switches) || hasNode(timeline.clips) ||
           hasNode(timeline.sounds) || hasNode(timeline.signals);
}

} // namespace

void AnimatorObject::OnCreated() {
    timeline = Get<TimelinePlayer>();
    if (!timeline) return Log::Error(Label() + ": there is no timeline to play");
    isPlaying = timeline->playOnEnabled;
    EventCenter::GetEvent(ConstKey::Event_CGSkip)->Register(this, &AnimatorObject::OnSkip);
}

void AnimatorObject::Play() {
    if (!timeline) return;
    mustReportEnd_ = true;
    EventCenter::Dispatch(ConstKey::Event_NodeAnimator, animatorKey);
    const auto* sceneSound = std::ranges::find(kSceneSounds, animatorKey,
                                               [](const auto& each) { return std::string(each.first); });
    if (sceneSound != std::end(kSceneSounds)) AudioController::Instance().PlayOneShot(sceneSound->second);
    if (animatorKey == kSceneWithOwnSounds) SetGroundMuted(true);
    timeline->Play();
    isPlaying = true;
    isPuase = false;
}

void AnimatorObject::Pause() {
    isPuase = true;
    if (timeline) timeline->Pause();
}

void AnimatorObject::Resume() {
    isPuase = false;
    if (timeline) timeline->Resume();
}

void AnimatorObject::Jump(double seconds) {
    if (!timeline) return;
    timeline->Stop();
    timeline->SetTime(seconds);
    timeline->Evaluate(); // brings all objects to their state at `seconds`
    timeline->Play();
    isPuase = false;
}

void AnimatorObject::OnUpdate() {
    const bool isTimelineRunning = timeline && timeline->timeline && timeline->Playing();
    if (isDone || !isPlaying || isPuase || isTimelineRunning) return;
    Complete();
    if (autoKill) Stop();
}

void AnimatorObject::OnSkip() {
    if (isPlaying && !isDone) JumpToEnd();
}

void AnimatorObject::JumpToEnd() {
    // Brings objects outside the scene to their final places, too.
    if (!isDone && timeline && timeline->timeline) {
        timeline->SetTime(timeline->timeline->Length());
        timeline->Evaluate();
    }
    Complete();
    Stop();
}

void AnimatorObject::Complete() {
    if (std::exchange(isDone, true)) return;
    SetGroundMuted(false);
    onComplete_.Raise();
}

void AnimatorObject::Stop() {
    if (std::exchange(isStopped_, true)) return;
    isDone = true;
    mustReportEnd_ = true; // also reports the end of a scene that started by itself
    ReportEnd();
    Destroy(object);
}

void AnimatorObject::OnDestroyed() {
    isDone = true;
    SetGroundMuted(false);
    ReportEnd();
}

void AnimatorObject::ReportEnd() {
    if (std::exchange(mustReportEnd_, false))
        EventCenter::Dispatch(ConstKey::Event_NodeAnimatorFinish, animatorKey);
}

void AnimatorObject::SetGroundMuted(bool isMuted) {
    if (std::exchange(isGroundMuted_, isMuted) != isMuted)
        EventCenter::Dispatch(ConstKey::Event_BGMuteAudio, isMuted);
}

void AnimatorObject::SetTrackDynamic(const std::string& trackName, Ref<SceneObject> boundObject) {
    if (timeline && timeline->timeline && HasTrackFor(*timeline->timeline, trackName))
        timeline->Bind(trackName, boundObject);
}

} // namespace game
