// Advances all sounds by the game's clock and tells the output what is heard.
#pragma once

#include <memory>
#include <vector>

#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundOutput.h"
#include "engine/audio/SoundSource.h"
#include "engine/frame/Time.h"

namespace engine {

class Runtime;

class Sounds {
  public:
    explicit Sounds(Runtime& runtime);
    static Sounds& Current();

    // Sets the output. Without one all sounds play silently, as in tests and in runs at other speeds.
    void SetOutput(std::unique_ptr<SoundOutput> output) { output_ = std::move(output); }

    // Fades out music, wind and water for this time, so that more important sounds stand out.
    void Hush(double seconds) { hushEndTime_ = Time::realTime + seconds; }

    void Join(SoundSource& source); // called when it starts to play
    void Listen(SoundListener& listener, bool isActive);

    // Returns what the listener hears now, even without an output.
    std::vector<HeardSound> Heard() const;

  private:
    using Voice = SoundSource::Voice;
    void AdvanceSounds();
    bool AdvanceVoice(SoundSource& source, Voice& voice, bool isLoop); // false = it has ended
    void MuteDuplicates();
    HeardSound MakeHeardSound(const SoundSource& source, const Voice& voice) const;

    // A sound that has ended for the game, but not yet for the device, which lags a little.
    struct EndedSound {
        HeardSound sound;
        double removalTime;
    };
    std::vector<Ref<SoundSource>> activeSources_;
    std::vector<Ref<SoundListener>> listeners_;
    std::vector<EndedSound> endedSounds_;
    std::unique_ptr<SoundOutput> output_;
    int lastVoiceId_ = 0;
    double hushEndTime_ = 0;
    float backgroundVolume_ = 1;
};

} // namespace engine
