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
    constexpr float kUnknownDuration = 30;
    if (length > 0) return length;
    return sound && sound->length > 0 ? (sound->length - startTime) / std::max(pitch, 0.01f)
                                      : kUnknownDuration;
}

float TrackSound::ClipPositionAt(float elapsedSeconds) const {
    const float position = startTime + elapsedSeconds * pitch;
    return loop && sound->length > 0 ? std::fmod(position, sound->length) : std::min(position, sound->length);
}

float TrackSound::LoudnessAt(float elapsedSeconds) const {
    float fadeFactor = 1;
    if (fadeIn > 0) fadeFactor = std::min(fadeFactor, elapsedSeconds / fadeIn);
    if (fadeOut > 0) fadeFactor = std::min(fadeFactor, (Duration() - elapsedSeconds) / fadeOut);
    return volume * std::clamp(fadeFactor, 0.0f, 1.0f);
}

// ---- All of them ----

void SoundTrack::OnStarted() {
    if (Ref<TimelinePlayer> player = Get<TimelinePlayer>())
        player->onStopped.Add(this, &SoundTrack::StopSounds);
}

void SoundTrack::OnLateUpdate() {
    // If the timeline advances by this many seconds more than the frame lasted, it has jumped.
    constexpr double kMinJumpSeconds = 0.1;
    Ref<TimelinePlayer> player = Get<TimelinePlayer>();
    if (player && player->Paused()) return SetPaused(true);
    if (!player || !player->Playing()) return StopSounds();
    SetPaused(false);
    const double timeDelta = player->Time() - std::exchange(timelineTime_, player->Time());
    if (timeDelta < 0 && player->timeline && player->timeline->loops) StopSounds();
    const bool hasJumped = timeDelta < 0 || timeDelta > Time::dt + kMinJumpSeconds;

    std::erase_if(playingSounds_, [&](const PlayingSound& playingSound) {
        if (!playingSound.source || !playingSound.nodeSource) return true;
        if (!IsInProgress(*playingSound.trackSound)) {
            Destroy(playingSound.source->object);
            return true;
        }
        if (hasJumped)
            playingSound.source->SetSeconds(
                playingSound.trackSound->ClipPositionAt(ElapsedSeconds(*playingSound.trackSound)));
        return false;
    });
    for (const TrackSound& trackSound : sounds)
        if (IsInProgress(trackSound) &&
            std::ranges::find(startedSounds_, &trackSound) == startedSounds_.end())
            StartSound(trackSound);
    for (const auto& [trackSound, source, nodeSource] : playingSounds_) {
        source->volume = nodeSource->volume * trackSound->LoudnessAt(ElapsedSeconds(*trackSound));
        source->mute = nodeSource->mute || trackSound->mute;
    }
}

bool SoundTrack::IsInProgress(const TrackSound& trackSound) const {
    return ElapsedSeconds(trackSound) >= 0 && ElapsedSeconds(trackSound) < trackSound.Duration();
}

// Plays the sound on a new object, so that other sounds of the same node continue.
void SoundTrack::StartSound(const TrackSound& trackSound) {
    startedSounds_.push_back(&trackSound);
    Ref<SceneObject> node = trackSound.sound ? FindNode(*object, trackSound.node) : nullptr;
    if (!node) return;
    Ref<SoundSource> nodeSource = node->GetOrAdd<SoundSource>();
    Ref<SoundSource> source = Create(trackSound.sound->name, node)->Add<SoundSource>();
    source->placed = nodeSource->placed;
    source->greatestDistance = nodeSource->greatestDistance;
    source->background = nodeSource->background;
    source->clip = trackSound.sound;
    source->loop = trackSound.loop;
    source->pitch = trackSound.pitch;
    source->SetSeconds(trackSound.ClipPositionAt(ElapsedSeconds(trackSound)));
    source->Play();
    playingSounds_.push_back({&trackSound, source, nodeSource});
}

void SoundTrack::SetPaused(bool isPaused) {
    if (std::exchange(isPaused_, isPaused) == isPaused) return;
    for (const PlayingSound& playingSound : playingSounds_) {
        if (!playingSound.source) continue;
        if (!isPaused)
            playingSound.source->Play();
        else if (playingSound.source->IsPlaying())
            playingSound.source->Pause();
        else
            Destroy(playingSound.source->object); // its clip has ended; `Play` would restart it
    }
}

void SoundTrack::StopSounds() {
    for (const PlayingSound& playingSound : std::exchange(playingSounds_, {}))
        if (playingSound.source) Destroy(playingSound.source->object);
    startedSounds_.clear();
    isPaused_ = false;
}

} // namespace engine
