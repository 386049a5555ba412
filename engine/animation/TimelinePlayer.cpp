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

Vector3 ValueAt(const std::vector<TimelineKey>& keys, float time) {
    TimelinePath straight;
    straight.places = keys;
    return PlaceAt(straight, time);
}

Quaternion TurnAt(const std::vector<TimelineKey>& keys, float time) {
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
    if (mode_ == Mode::Stopped && ended_) SetTime(0);
    ended_ = false;
    mode_ = Mode::Playing;
    begun_ = Time::frame;
}

void TimelinePlayer::Pause() {
    if (mode_ == Mode::Playing) mode_ = Mode::Paused;
}

void TimelinePlayer::Resume() {
    if (mode_ == Mode::Paused) Play();
}

void TimelinePlayer::Stop() {
    bool ran = mode_ != Mode::Stopped;
    mode_ = Mode::Stopped;
    SetTime(0);
    clips_.clear();
    if (ran) onStopped.Raise();
}

void TimelinePlayer::SetTime(double seconds) {
    time_ = due_ = std::max(seconds, 0.0);
    ended_ = false;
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

SceneObject* TimelinePlayer::Node(const std::string& name) {
    Ref<SceneObject>& known = nodes_[name];
    if (!known) known = FindNode(*object, name);
    return known.Get();
}

void TimelinePlayer::Move() {
    auto time = static_cast<float>(time_);
    for (const TimelinePath& path : timeline->paths) {
        SceneObject* node = Node(path.node);
        if (!node) continue;
        if (!path.places.empty()) node->transform->SetLocalPosition(PlaceAt(path, time));
        Vector3 direction = path.face ? DirectionAt(path, time) : Vector3(0);
        if (direction != Vector3(0) || !path.turns.empty())
            node->transform->SetLocalRotation((direction != Vector3(0)
                                                   ? LookRotation(direction * (1 / glm::length(direction)))
                                                   : kIdentity) *
                                              (path.turns.empty() ? kIdentity : TurnAt(path.turns, time)));
        if (!path.scales.empty()) node->transform->SetLocalScale(ValueAt(path.scales, time));
    }
}

void TimelinePlayer::StartClip(const TimelineClip& entry, float fadeSeconds) {
    SceneObject* node = Node(entry.node);
    if (node && entry.clip)
        clips_[entry.node] = {&entry, node->GetOrAdd<ClipPlayer>()->Play(entry.clip, fadeSeconds)};
}

// Sets the clips to the timeline's time, because they don't advance by themselves.
void TimelinePlayer::ShowClips() {
    for (auto& [name, running] : clips_) {
        SceneObject* node = Node(name);
        Ref<ClipPlayer> player = node ? node->Get<ClipPlayer>() : nullptr;
        if (!player || player->Current() != running.state) continue; // the game has started another clip
        float clipTime = static_cast<float>(time_ - running.entry->time) * running.entry->speed;
        float length = running.state->Length();
        if (length > 0)
            clipTime = running.entry->clip->loops ? clipTime - std::floor(clipTime / length) * length
                                                  : std::clamp(clipTime, 0.0f, length);
        running.state->speed = 0;
        running.state->time = clipTime;
        player->Apply();
    }
}

void TimelinePlayer::Evaluate() {
    if (!timeline) return;
    Move();
    // Only the last switch and the last clip of each node matter.
    std::unordered_map<std::string, const TimelineSwitch*> switches;
    std::unordered_map<std::string, const TimelineClip*> clips;
    auto keepLast = [&](const auto& list, auto& lasts) {
        for (const auto& each : list)
            if (auto& last = lasts[each.node];
                each.time <= time_ + kSlack && (!last || each.time >= last->time))
                last = &each;
    };
    keepLast(timeline->switches, switches);
    keepLast(timeline->clips, clips);
    for (const auto& [name, last] : switches)
        if (SceneObject* node = last ? Node(name) : nullptr) node->SetActive(last->on);
    for (const auto& [name, last] : clips)
        if (last) StartClip(*last, 0);
    ShowClips();
}

void TimelinePlayer::RunEventsUntil(double until) {
    struct DueEvent {
        float time;
        size_t order; // decides between events at the same time
        std::function<void()> what;
    };
    std::vector<DueEvent> all;
    std::shared_ptr<Timeline> kept = timeline; // a handler may replace it
    auto gather = [&](const auto& list, auto&& what) {
        for (const auto& each : list)
            if (each.time >= due_ && each.time <= until + kSlack)
                all.push_back({each.time, all.size(), [&each, what] { what(each); }});
    };
    gather(kept->switches, [this](const TimelineSwitch& each) {
        if (SceneObject* node = Node(each.node)) node->SetActive(each.on);
    });
    gather(kept->clips, [this](const TimelineClip& each) { StartClip(each, each.fade); });
    gather(kept->sounds, [this](const TimelineSound& each) {
        SceneObject* node = each.sound ? Node(each.node) : nullptr;
        if (node) node->GetOrAdd<SoundSource>()->PlayOneShot(each.sound, each.volume);
    });
    gather(kept->signals, [this](const TimelineSignal& each) {
        SceneObject* node = Node(each.node);
        if (!node || !World::Current().CallByName(node, each.method, each.text))
            Log::Error(Label() + ": no component handles the signal " + each.method + " at \"" + each.node +
                       "\"");
    });
    due_ = std::nextafter(until + kSlack, std::numeric_limits<double>::infinity());
    std::ranges::sort(all, [](const DueEvent& a, const DueEvent& b) {
        return a.time != b.time ? a.time < b.time : a.order < b.order;
    });
    Ref<TimelinePlayer> life(this);
    for (const DueEvent& each : all) {
        each.what();
        if (!life || mode_ != Mode::Playing || timeline != kept) return; // a handler has stopped it
    }
}

void TimelinePlayer::Advance(float seconds) {
    if (mode_ != Mode::Playing || !timeline) return;
    if (begun_ != Time::frame) time_ += seconds;
    double length = timeline->Length();
    Ref<TimelinePlayer> life(this);
    while (timeline->loops && length > 0 && time_ >= length - kSlack) {
        RunEventsUntil(length);
        if (!life || mode_ != Mode::Playing) return;
        time_ = std::max(time_ - length, 0.0);
        due_ = 0;
    }
    bool last = !timeline->loops && time_ >= length - kSlack;
    if (last) time_ = length;
    Move();
    RunEventsUntil(time_);
    if (!life || mode_ != Mode::Playing) return;
    ShowClips();
    if (!last) return;
    mode_ = Mode::Stopped;
    ended_ = true;
    onStopped.Raise();
}

} // namespace engine
