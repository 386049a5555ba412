#include "engine/audio/Sounds.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/scene/Transform.h"

namespace engine {

namespace {
constexpr double kTimeTolerance = 1e-4;    // seconds; for the rounding of summed frame times
constexpr double kEndedSoundSeconds = 0.4; // how long an ended sound is kept, as the device may lag behind
constexpr float kFullVolumeDistance = 1;   // metres within which a sound has its full volume
constexpr float kTrebleDistance = 45;      // metres after which a third of the treble is left
constexpr float kHushVolume = 0.12f;       // volume of the background during `Hush`
constexpr float kFadeOutSeconds = 0.25f;
constexpr float kFadeInSeconds = 2.5f;
} // namespace

Sounds::Sounds(Runtime& runtime) {
    runtime.Each(Phase::Animation, [this] { AdvanceSounds(); });
}

Sounds& Sounds::Current() {
    return Runtime::Current().Part<Sounds>();
}

void Sounds::Join(SoundSource& source) {
    if (std::ranges::find(activeSources_, Ref(&source)) == activeSources_.end())
        activeSources_.push_back(&source);
}

void Sounds::Listen(SoundListener& listener, bool isActive) {
    std::erase(listeners_, Ref(&listener));
    if (isActive) listeners_.push_back(&listener);
}

void Sounds::AdvanceSounds() {
    const bool isHushed = Time::realTime < hushEndTime_;
    const float volumeStep = Time::realDt / (isHushed ? kFadeOutSeconds : kFadeInSeconds);
    backgroundVolume_ = isHushed ? std::max(backgroundVolume_ - volumeStep, kHushVolume)
                                 : std::min(backgroundVolume_ + volumeStep, 1.0f);
    for (const Ref<SoundSource>& source : activeSources_) {
        if (!source) continue;
        if (source->IsPlaying() && !AdvanceVoice(*source, source->mainVoice_, source->loop)) source->Stop();
        std::erase_if(source->oneShots_,
                      [&](Voice& oneShot) { return !AdvanceVoice(*source, oneShot, false); });
    }
    MuteDuplicates();
    std::erase_if(activeSources_, [](const Ref<SoundSource>& source) {
        return !source || (!source->isStarted_ && source->oneShots_.empty());
    });
    std::erase_if(endedSounds_,
                  [](const EndedSound& endedSound) { return endedSound.removalTime < Time::realTime; });
    if (output_) output_->Update(Heard(), Time::realDt);
}

bool Sounds::AdvanceVoice(SoundSource& source, Voice& voice, bool isLoop) {
    if (!voice.id) {
        voice.id = ++lastVoiceId_;
        voice.startFrame = Time::frame;
        return true;
    }
    double clipLength = voice.clip->length;
    voice.secondsIntoClip += Time::realDt * std::max(source.pitch, 0.0f);
    if (voice.secondsIntoClip < clipLength - kTimeTolerance) return true;
    if (isLoop) {
        voice.secondsIntoClip = clipLength > 0 ? std::fmod(voice.secondsIntoClip, clipLength) : 0;
        return true;
    }
    if (output_) endedSounds_.push_back({MakeHeardSound(source, voice), Time::realTime + kEndedSoundSeconds});
    return false;
}

// If the same clip started several times in one frame, mutes all but the loudest, because together they would
// only be louder. Chooses again in each frame, because the loudest may end first, and another may fade in and
// become the loudest. Placed loops such as waterfalls stay, because the listener may come closer to each of
// them.
void Sounds::MuteDuplicates() {
    std::map<std::pair<const SoundClip*, int64_t>, std::pair<Voice*, float>> loudestVoices;
    auto muteIfQuieter = [&](const SoundSource& source, Voice& voice) {
        voice.isMutedDuplicate = false;
        const float gain = MakeHeardSound(source, voice).gain;
        auto [found, isFirst] = loudestVoices.try_emplace({voice.clip.get(), voice.startFrame}, &voice, gain);
        if (isFirst) return;
        auto& [loudestVoice, maxGain] = found->second;
        Voice* quieterVoice = &voice;
        if (gain > maxGain) {
            std::swap(loudestVoice, quieterVoice);
            maxGain = gain;
        }
        quieterVoice->isMutedDuplicate = true;
    };
    for (const Ref<SoundSource>& source : activeSources_) {
        if (!source) continue;
        if (source->IsPlaying() && !(source->loop && source->placed))
            muteIfQuieter(*source, source->mainVoice_);
        for (Voice& oneShot : source->oneShots_) muteIfQuieter(*source, oneShot);
    }
}

HeardSound Sounds::MakeHeardSound(const SoundSource& source, const Voice& voice) const {
    HeardSound heardSound{
        .id = voice.id, .clip = voice.clip, .secondsIntoClip = voice.secondsIntoClip, .pitch = source.pitch};
    heardSound.gain = source.mute || voice.isMutedDuplicate ? 0 : Clamp01(source.volume) * voice.loudness;
    if (source.background) heardSound.gain *= backgroundVolume_;
    if (source.placed) {
        Vector3 listenerOffset = source.transform->Position();
        if (!listeners_.empty() && listeners_.back())
            listenerOffset = listeners_.back()->transform->InverseTransformPoint(listenerOffset);
        float distance = glm::length(listenerOffset);
        float fadeDistance = std::max(source.greatestDistance - kFullVolumeDistance, 1e-3f);
        heardSound.gain *= 1 - Clamp01((distance - kFullVolumeDistance) / fadeDistance);
        heardSound.direction = Normalized(listenerOffset);
        heardSound.treble = std::exp(-distance / kTrebleDistance);
    }
    return heardSound;
}

std::vector<HeardSound> Sounds::Heard() const {
    std::vector<HeardSound> heardSounds;
    for (const Ref<SoundSource>& source : activeSources_) {
        if (!source) continue;
        if (source->isStarted_ && source->mainVoice_.id) {
            heardSounds.push_back(MakeHeardSound(*source, source->mainVoice_));
            heardSounds.back().loop = source->loop;
            heardSounds.back().paused = source->isPaused_;
        }
        for (const Voice& oneShot : source->oneShots_)
            if (oneShot.id) heardSounds.push_back(MakeHeardSound(*source, oneShot));
    }
    for (const EndedSound& endedSound : endedSounds_) heardSounds.push_back(endedSound.sound);
    return heardSounds;
}

} // namespace engine
