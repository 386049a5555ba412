// Records the game's sound to a WAV file, no matter how fast the run is:
//
//     Sounds::Current().SetOutput(std::make_unique<SoundRecorder>("hunt.wav"));
//
// Also writes FILE.txt, which lists when each clip played and how loud it was. Sound editors can import it as
// labels. Samples are floating-point numbers, so that clipping is visible as values above 1.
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
    explicit SoundRecorder(const std::string& fileName); // throws std::runtime_error when it can't be written
    ~SoundRecorder() override;
    void Update(std::vector<HeardSound> sounds, double seconds) override;

  private:
    void WriteHeader();

    void WriteLabels(const std::vector<HeardSound>& sounds);

    std::ofstream wavFile_, labelFile_;
    ALCdevice* device_ = nullptr;
    ALCcontext* context_ = nullptr;
    std::unique_ptr<Voices> voices_;
    std::vector<float> samples_;
    double recordedSeconds_ = 0;
    uint32_t writtenSampleFrames_ = 0;
    int lastLabelledId_ = 0; // the last sound that `labelFile_` lists
};

} // namespace engine
