#include "engine/animation/TimelinePlayer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_COMPONENT(TimelinePlayer)

namespace {
constexpr double kSlack = Time::kSlack; // within the class, `Time` is a function

Vector3 LinearValueAt(const std::vector<TimelineKey>& keys, float time) {
    TimelinePath straightPath;
    straightPath.places = keys;
    return PlaceAt(straightPath, time);
}

Quaternion RotationAt(const std::vector<TimelineKey>& keys, float time) {
    size_t i = 0;
    while (i + 1 < keys.size() && keys[i + 1].time <= time) ++i;
    if (i + 1 == keys.size() || time <= keys[i].time) return FromEuler(keys[i].to);
    return Slerp(FromEuler(keys[i].to), FromEuler(keys[i + 1].to),
                 (time - keys[i].time) / (keys[i + 1].time - keys[i].time));
}
} // namespace

// ---- Control ----

void TimelinePlayer::Play() {
    if (mode_ == Mode::Playing) return;
    if (mode_ == Mode::Stopped && hasReachedEnd_) SetTime(0);
    hasReachedEnd_ = false;
    mode_ = Mode::Playing;
    startFrame_ = Time::frame;
}

void TimelinePlayer::Pause() {
    if (mode_ == Mode::Playing) mode_ = Mode::Paused;
}

void TimelinePlayer::Resume() {
    if (mode_ == Mode::Paused) Play();
}

void TimelinePlayer::Stop() {
    bool wasRunning = mode_ != Mode::Stopped;
    mode_ = Mode::Stopped;
    SetTime(0);
    runningClips_.clear();
    if (wasRunning) onStopped.Raise();
}

void TimelinePlayer::SetTime(double seconds) {
    time_ = nextEventTime_ = std::max(seconds, 0.0);
    hasReachedEnd_ = false;
}

void TimelinePlayer::OnEnabled() {
    Animator::Current().Join(*this);
    if (playOnEnabled) Play();
}

void TimelinePlayer::OnDisabled() {
    Animator::Current().Leave(*this);
    // A player that is being destroyed is still active here. It doesn't stop, so `onStopped` isn't raised.
    if (!ActiveAndEnabled()) Stop();
}

// ---- What it does to the nodes ----

SceneObject* TimelinePlayer::TimelineNode(const std::string& nodePath) {
    Ref<SceneObject>& node = nodesByPath_[nodePath];
    if (!node) node = FindNode(*object, nodePath);
    return node.Get();
}

void TimelinePlayer::MoveNodes() {
    auto time = static_cast<float>(time_);
    for (const TimelinePath& path : timeline->paths) {
        SceneObject* node = TimelineNode(path.node);
        if (!node) continue;
        if (!path.places.empty()) node->transform->SetLocalPosition(PlaceAt(path, time));
        Vector3 direction = path.face ? DirectionAt(path, time) : Vector3(0);
        if (direction != Vector3(0) || !path.turns.empty())
            node->transform->SetLocalRotation(
                (direction != Vector3(0) ? LookRotation(direction * (1 / glm::length(direction)))
                                         : kIdentity) *
                (path.turns.empty() ? kIdentity : RotationAt(path.turns, time)));
        if (!path.scales.empty()) node->transform->SetLocalScale(LinearValueAt(path.scales, time));
    }
}

void TimelinePlayer::StartClip(const TimelineClip& timelineClip, float fadeSeconds) {
    SceneObject* node = TimelineNode(timelineClip.node);
    if (node && timelineClip.clip)
        runningClips_[timelineClip.node] = {
            &timelineClip, node->GetOrAdd<ClipPlayer>()->Play(timelineClip.clip, fadeSeconds)};
}

// Sets the clips to the timeline's time, because they don't advance by themselves.
void TimelinePlayer::UpdateClips() {
    for (auto& [nodePath, runningClip] : runningClips_) {
        SceneObject* node = TimelineNode(nodePath);
        Ref<ClipPlayer> player = node ? node->Get<ClipPlayer>() : nullptr;
        if (!player || player->Current() != runningClip.state) continue; // the game has started another clip
        float clipTime =
            static_cast<float>(time_ - runningClip.timelineClip->time) * runningClip.timelineClip->speed;
        float clipLength = runningClip.state->Length();
        if (clipLength > 0)
            clipTime = runningClip.timelineClip->clip->loops
                           ? clipTime - std::floor(clipTime / clipLength) * clipLength
                           : std::clamp(clipTime, 0.0f, clipLength);
        runningClip.state->speed = 0;
        runningClip.state->time = clipTime;
        player->Apply();
    }
}

void TimelinePlayer::Evaluate() {
    if (!timeline) return;
    MoveNodes();
    // Only the last switch and the last clip of each node matter.
    std::unordered_map<std::string, const TimelineSwitch*> lastSwitches;
    std::unordered_map<std::string, const TimelineClip*> lastClips;
    auto findLast = [&](const auto& timedItems, auto& lastByNode) {
        for (const auto& timedItem : timedItems)
            if (auto& lastItem = lastByNode[timedItem.node];
                timedItem.time <= time_ + kSlack && (!lastItem || timedItem.time >= lastItem->time))
                lastItem = &timedItem;
    };
    findLast(timeline->switches, lastSwitches);
    findLast(timeline->clips, lastClips);
    for (const auto& [nodePath, lastSwitch] : lastSwitches)
        if (SceneObject* node = lastSwitch ? TimelineNode(nodePath) : nullptr)
            node->SetActive(lastSwitch->on);
    for (const auto& [nodePath, lastClip] : lastClips)
        if (lastClip) StartClip(*lastClip, 0);
    UpdateClips();
}

void TimelinePlayer::RunEventsUntil(double endTime) {
    struct DueEvent {
        float time;
        size_t order; // decides between events at the same time
        std::function<void()> handle;
    };
    std::vector<DueEvent> dueEvents;
    std::shared_ptr<Timeline> playedTimeline = timeline; // a handler may replace it
    auto addDueEvents = [&](const auto& timedItems, auto&& handleEvent) {
        for (const auto& timedItem : timedItems)
            if (timedItem.time >= nextEventTime_ && timedItem.time <= endTime + kSlack)
                dueEvents.push_back({timedItem.time, dueEvents.size(),
                                     [&timedItem, handleEvent] { handleEvent(timedItem); }});
    };
    addDueEvents(playedTimeline->switches, [this](const TimelineSwitch& event) {
        if (SceneObject* node = TimelineNode(event.node)) node->SetActive(event.on);
    });
    addDueEvents(playedTimeline->clips, [this](const TimelineClip& event) { StartClip(event, event.fade); });
    addDueEvents(playedTimeline->sounds, [this](const TimelineSound& event) {
        SceneObject* node = event.sound ? TimelineNode(event.node) : nullptr;
        if (node) node->GetOrAdd<SoundSource>()->PlayOneShot(event.sound, event.volume);
    });
    addDueEvents(playedTimeline->signals, [this](const TimelineSignal& event) {
        SceneObject* node = TimelineNode(event.node);
        if (!node || !World::Current().CallByName(node, event.method, event.text))
            Log::Error(Label() + ": no component handles the signal " + event.method + " at \"" + event.node +
                       "\"");
    });
    nextEventTime_ = std::nextafter(endTime + kSlack, std::numeric_limits<double>::infinity());
    std::ranges::sort(dueEvents, [](const DueEvent& a, const DueEvent& b) {
        return a.time != b.time ? a.time < b.time : a.order < b.order;
    });
    Ref<TimelinePlayer> self(this);
    for (const DueEvent& event : dueEvents) {
        event.handle();
        if (!self || mode_ != Mode::Playing || timeline != playedTimeline) return; // a handler has stopped it
    }
}

void TimelinePlayer::Advance(float seconds) {
    if (mode_ != Mode::Playing || !timeline) return;
    if (startFrame_ != Time::frame) time_ += seconds;
    double length = timeline->Length();
    Ref<TimelinePlayer> self(this);
    while (timeline->loops && length > 0 && time_ >= length - kSlack) {
        RunEventsUntil(length);
        if (!self || mode_ != Mode::Playing) return;
        time_ = std::max(time_ - length, 0.0);
        nextEventTime_ = 0;
    }
    bool isAtEnd = !timeline->loops && time_ >= length - kSlack;
    if (isAtEnd) time_ = length;
    MoveNodes();
    RunEventsUntil(time_);
    if (!self || mode_ != Mode::Playing) return;
    UpdateClips();
    if (!isAtEnd) return;
    mode_ = Mode::Stopped;
    hasReachedEnd_ = true;
    onStopped.Raise();
}

} // namespace engine
