#include "engine/animation/SoundTrack.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/TimelinePlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/frame/Time.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_COMPONENT(SoundTrack)

// ---- One sound ----

float TrackSound::Duration() const {
    constexpr float kUnknown = 30;
    if (length > 0) return length;
    return sound && sound->length > 0 ? (sound->length - startTime) / std::max(pitch, 0.01f) : kUnknown;
}

float TrackSound::PlaceIn(float since) const {
    const float place = startTime + since * pitch;
    return loop && sound->length > 0 ? std::fmod(place, sound->length) : std::min(place, sound->length);
}

float TrackSound::LoudnessAt(float since) const {
    float share = 1;
    if (fadeIn > 0) share = std::min(share, since / fadeIn);
    if (fadeOut > 0) share = std::min(share, (Duration() - since) / fadeOut);
    return volume * std::clamp(share, 0.0f, 1.0f);
}

// ---- All of them ----

void SoundTrack::OnStarted() {
    if (Ref<TimelinePlayer> player = Get<TimelinePlayer>()) player->onStopped.Add(this, &SoundTrack::End);
}

void SoundTrack::OnLateUpdate() {
    // If the timeline advances by this many seconds more than the frame lasted, it has jumped.
    constexpr double kJump = 0.1;
    Ref<TimelinePlayer> player = Get<TimelinePlayer>();
    if (player && player->Paused()) return Pause(true);
    if (!player || !player->Playing()) return End();
    Pause(false);
    const double passed = player->Time() - std::exchange(last_, player->Time());
    if (passed < 0 && player->timeline && player->timeline->loops) End();
    const bool hasJumped = passed < 0 || passed > Time::dt + kJump;

    std::erase_if(sounding_, [&](const Sounding& each) {
        if (!each.source || !each.nodeSource) return true;
        if (!IsHeard(*each.entry)) {
            Destroy(each.source->object);
            return true;
        }
        if (hasJumped) each.source->SetSeconds(each.entry->PlaceIn(Since(*each.entry)));
        return false;
    });
    for (const TrackSound& entry : sounds)
        if (IsHeard(entry) && std::ranges::find(started_, &entry) == started_.end()) Start(entry);
    for (const auto& [entry, source, nodeSource] : sounding_) {
        source->volume = nodeSource->volume * entry->LoudnessAt(Since(*entry));
        source->mute = nodeSource->mute || entry->mute;
    }
}

bool SoundTrack::IsHeard(const TrackSound& entry) const {
    return Since(entry) >= 0 && Since(entry) < entry.Duration();
}

// Plays the sound on a new object, so that other sounds of the same node continue.
void SoundTrack::Start(const TrackSound& entry) {
    started_.push_back(&entry);
    Ref<SceneObject> node = entry.sound ? FindNode(*object, entry.node) : nullptr;
    if (!node) return;
    Ref<SoundSource> nodeSource = node->GetOrAdd<SoundSource>();
    Ref<SoundSource> source = Create(entry.sound->name, node)->Add<SoundSource>();
    source->placed = nodeSource->placed;
    source->greatestDistance = nodeSource->greatestDistance;
    source->background = nodeSource->background;
    source->clip = entry.sound;
    source->loop = entry.loop;
    source->pitch = entry.pitch;
    source->SetSeconds(entry.PlaceIn(Since(entry)));
    source->Play();
    sounding_.push_back({&entry, source, nodeSource});
}

void SoundTrack::Pause(bool isPaused) {
    if (std::exchange(isPaused_, isPaused) == isPaused) return;
    for (const Sounding& each : sounding_) {
        if (!each.source) continue;
        if (!isPaused)
            each.source->Play();
        else if (each.source->IsPlaying())
            each.source->Pause();
        else
            Destroy(each.source->object); // its clip has ended; `Play` would restart it
    }
}

void SoundTrack::End() {
    for (const Sounding& each : std::exchange(sounding_, {}))
        if (each.source) Destroy(each.source->object);
    started_.clear();
    isPaused_ = false;
}

} // namespace engine
