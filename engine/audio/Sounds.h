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
    void Hush(double seconds) { hushedUntil_ = Time::realTime + seconds; }

    void Join(SoundSource& source); // called when it starts to play
    void Listen(SoundListener& listener, bool on);

    // Returns what the listener hears now, even without an output.
    std::vector<HeardSound> Heard() const;

  private:
    using Voice = SoundSource::Voice;
    void Advance();
    bool Advance(SoundSource& source, Voice& voice, bool loop); // false = it has ended
    void MuteDuplicates();
    HeardSound Hear(const SoundSource& source, const Voice& voice) const;

    struct Tail { // a sound that has ended for the game, but not yet for the device, which lags a little
        HeardSound sound;
        double until;
    };
    std::vector<Ref<SoundSource>> sources_;
    std::vector<Ref<SoundListener>> listeners_;
    std::vector<Tail> tails_;
    std::unique_ptr<SoundOutput> output_;
    int lastId_ = 0;
    double hushedUntil_ = 0;
    float background_ = 1; // current volume of the background sounds
};

} // namespace engine
