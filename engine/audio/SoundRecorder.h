// Writes what the player would have heard to a WAV file, however fast the run is:
//
//     Sounds::Current().HearWith(std::make_unique<SoundRecorder>("hunt.wav"));
//
// Beside it, in FILE.txt, stands when which clip began and how loud it was: sound editors show such a list as
// labels. The values are floating-point ones, so that what is too loud shows as more than 1.
#pragma once

#include <cstdint>
#include <fstream>
#include <string>

#include <AL/alc.h>

#include "engine/audio/SoundOutput.h"
#include "engine/audio/Voices.h"

namespace engine {

class SoundRecorder : public SoundOutput {
  public:
    explicit SoundRecorder(const std::string& file); // throws std::runtime_error when it can't be written
    ~SoundRecorder() override;
    void Show(std::vector<HeardSound> sounds, double seconds) override;

  private:
    void WriteHead();

    void Label(const std::vector<HeardSound>& sounds);

    std::ofstream file_, labels_;
    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    std::unique_ptr<Voices> voices_;
    std::vector<float> values_;
    double seconds_ = 0;
    uint32_t frames_ = 0;
    int labelled_ = 0; // the last sound that was
};

} // namespace engine
