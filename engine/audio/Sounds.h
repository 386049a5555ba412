// Keeps the time of everything that sounds in this run, and tells the device what is to be heard.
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

    // Without it everything plays silently, which is what tests and runs at other speeds want.
    void HearWith(std::unique_ptr<SoundOutput> output) { output_ = std::move(output); }

    // Music, wind and water sink away for that long and then come back: what matters now is heard alone.
    void Hush(double seconds) { hushedUntil_ = Time::realTime + seconds; }

    void Join(SoundSource& source); // once it plays something
    void Listen(SoundListener& listener, bool on);

    // What would reach the ears now.
    std::vector<HeardSound> Heard() const;

  private:
    using Voice = SoundSource::Voice;
    void Advance();
    bool Advance(SoundSource& source, Voice& voice, bool loop); // false at its end
    void KeepLoudest(int before);                               // of equal ones that have begun since that id
    HeardSound Hear(const SoundSource& source, const Voice& voice) const;

    struct Tail { // the device is a little behind the game's clock
        HeardSound sound;
        double until;
    };
    std::vector<Ref<SoundSource>> sources_;
    std::vector<Ref<SoundListener>> listeners_;
    std::vector<Tail> tails_;
    std::unique_ptr<SoundOutput> output_;
    int lastId_ = 0;
    double hushedUntil_ = 0;
    float background_ = 1; // how loud it is
};

} // namespace engine
