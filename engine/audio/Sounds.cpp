#include "engine/audio/Sounds.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/scene/Transform.h"

namespace engine {

namespace {
constexpr double kSlack = 1e-4;       // seconds; tolerance for the rounding of summed frame times
constexpr double kTail = 0.4;         // seconds to keep a sound that has ended, as the device may lag behind
constexpr float kNearestDistance = 1; // metres within which a sound has its full volume
constexpr float kTrebleReach = 45;    // metres after which a third of the treble is left
constexpr float kHushVolume = 0.12f;  // volume of the background during `Hush`
constexpr float kFadeOut = 0.25f;     // seconds to fade out
constexpr float kFadeIn = 2.5f;       // seconds to fade in again
} // namespace

Sounds::Sounds(Runtime& runtime) {
    runtime.Each(Phase::Animation, [this] { Advance(); });
}

Sounds& Sounds::Current() {
    return Runtime::Current().Part<Sounds>();
}

void Sounds::Join(SoundSource& source) {
    if (std::ranges::find(sources_, Ref(&source)) == sources_.end()) sources_.push_back(&source);
}

void Sounds::Listen(SoundListener& listener, bool on) {
    std::erase(listeners_, Ref(&listener));
    if (on) listeners_.push_back(&listener);
}

void Sounds::Advance() {
    const bool hushed = Time::realTime < hushedUntil_;
    const float change = Time::realDt / (hushed ? kFadeOut : kFadeIn);
    background_ = hushed ? std::max(background_ - change, kHushVolume) : std::min(background_ + change, 1.0f);
    for (const Ref<SoundSource>& source : sources_) {
        if (!source) continue;
        if (source->IsPlaying() && !Advance(*source, source->main_, source->loop)) source->Stop();
        std::erase_if(source->shots_, [&](Voice& shot) { return !Advance(*source, shot, false); });
    }
    MuteDuplicates();
    std::erase_if(sources_, [](const Ref<SoundSource>& source) {
        return !source || (!source->playing_ && source->shots_.empty());
    });
    std::erase_if(tails_, [](const Tail& tail) { return tail.until < Time::realTime; });
    if (output_) output_->Show(Heard(), Time::realDt);
}

bool Sounds::Advance(SoundSource& source, Voice& voice, bool loop) {
    if (!voice.id) {
        voice.id = ++lastId_;
        voice.begun = Time::frame;
        return true;
    }
    double length = voice.clip->length;
    voice.seconds += Time::realDt * std::max(source.pitch, 0.0f);
    if (voice.seconds < length - kSlack) return true;
    if (loop) {
        voice.seconds = length > 0 ? std::fmod(voice.seconds, length) : 0;
        return true;
    }
    if (output_) tails_.push_back({Hear(source, voice), Time::realTime + kTail});
    return false;
}

// If the same clip started several times in one frame, mutes all but the loudest, because together they would
// only be louder. Chooses again in each frame, because the loudest may end first, and another may fade in and
// become the loudest. Placed loops such as waterfalls stay, because the listener may come closer to each of
// them.
void Sounds::MuteDuplicates() {
    std::map<std::pair<const SoundClip*, int64_t>, std::pair<Voice*, float>> loudest;
    auto compare = [&](const SoundSource& source, Voice& voice) {
        voice.isCovered = false;
        const float gain = Hear(source, voice).gain;
        auto [found, isFirst] = loudest.try_emplace({voice.clip.get(), voice.begun}, &voice, gain);
        if (isFirst) return;
        auto& [kept, most] = found->second;
        Voice* quieter = &voice;
        if (gain > most) {
            std::swap(kept, quieter);
            most = gain;
        }
        quieter->isCovered = true;
    };
    for (const Ref<SoundSource>& source : sources_) {
        if (!source) continue;
        if (source->IsPlaying() && !(source->loop && source->placed)) compare(*source, source->main_);
        for (Voice& shot : source->shots_) compare(*source, shot);
    }
}

HeardSound Sounds::Hear(const SoundSource& source, const Voice& voice) const {
    HeardSound heard{.id = voice.id, .clip = voice.clip, .from = voice.seconds, .pitch = source.pitch};
    heard.gain = source.mute || voice.isCovered ? 0 : Clamp01(source.volume) * voice.loudness;
    if (source.background) heard.gain *= background_;
    if (source.placed) {
        Vector3 offset = source.transform->Position();
        if (!listeners_.empty() && listeners_.back())
            offset = listeners_.back()->transform->InverseTransformPoint(offset);
        float distance = glm::length(offset);
        float reach = std::max(source.greatestDistance - kNearestDistance, 1e-3f);
        heard.gain *= 1 - Clamp01((distance - kNearestDistance) / reach);
        heard.direction = Normalized(offset);
        heard.treble = std::exp(-distance / kTrebleReach);
    }
    return heard;
}

std::vector<HeardSound> Sounds::Heard() const {
    std::vector<HeardSound> heard;
    for (const Ref<SoundSource>& source : sources_) {
        if (!source) continue;
        if (source->playing_ && source->main_.id) {
            heard.push_back(Hear(*source, source->main_));
            heard.back().loop = source->loop;
            heard.back().paused = source->paused_;
        }
        for (const Voice& shot : source->shots_)
            if (shot.id) heard.push_back(Hear(*source, shot));
    }
    for (const Tail& tail : tails_) heard.push_back(tail.sound);
    return heard;
}

} // namespace engine
