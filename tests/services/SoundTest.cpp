#include "engine/audio/SoundDevice.h"
#include "engine/audio/SoundRecorder.h"
#include "engine/audio/Sounds.h"

#include <chrono>
#include <cmath>
#include <cstring>
#include <thread>

#include <AL/alc.h>
#include <gtest/gtest.h>

#include "engine/base/Files.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "tools/src/shared/TemporaryFolder.h"

using namespace engine;

// Replaces the library's function. Acts like a sound server that doesn't respond.
extern "C" ALCdevice* alcOpenDevice(const ALCchar*) {
    std::this_thread::sleep_for(std::chrono::seconds(30));
    return nullptr;
}

namespace {

struct SoundTest : testing::Test {
    Runtime runtime;
    Ref<SceneObject> object = Create("wolf");
    Ref<SoundSource> source = object->Add<SoundSource>();
    SoundTest() { source->clip = SoundClip::Silence("howl", 2); }

    static std::shared_ptr<SoundClip> LoadClip(const std::string& name) {
        return std::static_pointer_cast<SoundClip>(
            SoundClip::Read({"Assets/Audio/" + name, ReadFile("content/package/Audio/" + name).value(), {}}));
    }
    std::vector<float> Record(double seconds) {
        const TemporaryFolder folder; // other tests may record at the same time
        const std::string file = folder.path + "/recorded.wav";
        Sounds::Current().SetOutput(std::make_unique<SoundRecorder>(file));
        runtime.Run(seconds);
        Sounds::Current().SetOutput(nullptr);
        const std::string bytes = ReadFile(file).value();
        std::vector<float> samples((bytes.size() - 44) / sizeof(float));
        std::memcpy(samples.data(), bytes.data() + 44, samples.size() * sizeof(float));
        return samples;
    }
};

TEST_F(SoundTest, EndsByTheGamesClock) {
    Time::scale = 0.2f; // slow motion doesn't change how long a sound lasts
    source->Play();
    runtime.Run(1.9);
    EXPECT_TRUE(source->IsPlaying());
    runtime.Run(0.2);
    EXPECT_FALSE(source->IsPlaying());

    source->pitch = 2;
    source->Play();
    runtime.Run(0.9);
    EXPECT_TRUE(source->IsPlaying());
    runtime.Run(0.2);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(SoundTest, PlayContinuesAfterAPauseAndStartsOverOtherwise) {
    source->Play();
    runtime.Run(1);
    source->Pause();
    runtime.Run(5);
    source->Play();
    EXPECT_NEAR(source->Seconds(), 1, 0.05);
    source->Play();
    EXPECT_EQ(source->Seconds(), 0);

    source->Stop();
    source->SetSeconds(1.5f);
    source->Play();
    runtime.Run(0.6);
    EXPECT_FALSE(source->IsPlaying());

    source->loop = true;
    source->Play();
    runtime.Run(5);
    EXPECT_NEAR(source->Seconds(), 1, 0.05);
}

TEST_F(SoundTest, ShotsOverlapAndEndWithTheirObject) {
    source->PlayOneShot(source->clip);
    runtime.Run(0.5);
    source->PlayOneShot(source->clip, 0.5f);
    source->Play();
    runtime.Step();
    EXPECT_EQ(Sounds::Current().Heard().size(), 3u);
    object->SetActive(false);
    runtime.Step();
    EXPECT_TRUE(Sounds::Current().Heard().empty());
}

TEST_F(SoundTest, DistanceFadesToSilence) {
    auto listener = Create("ears");
    listener->Add<SoundListener>();
    listener->transform->SetPosition({0, 0, 10});
    listener->transform->SetRotation(FromEuler({0, 90, 0})); // looks to the right
    source->placed = true;
    source->greatestDistance = 101;
    source->Play();
    runtime.Step();

    auto heardSound = [&] { return Sounds::Current().Heard().at(0); };
    object->transform->SetPosition({51, 0, 10});
    EXPECT_NEAR(heardSound().gain, 0.5f, 1e-4);
    EXPECT_NEAR(heardSound().direction.z, 1, 1e-4); // straight ahead
    object->transform->SetPosition({0, 0, 111});
    EXPECT_EQ(heardSound().gain, 0);
    EXPECT_NEAR(heardSound().direction.x, -1, 1e-4); // to the left
    source->placed = false;
    EXPECT_EQ(heardSound().gain, 1);
    source->mute = true;
    EXPECT_EQ(heardSound().gain, 0);
}

TEST_F(SoundTest, EqualSoundsThatStartTogetherAreAsLoudAsOne) {
    source->PlayOneShot(source->clip);
    source->PlayOneShot(source->clip);
    runtime.Step();
    source->PlayOneShot(source->clip); // a sound that starts later isn't a duplicate
    runtime.Step();
    const auto heardSounds = Sounds::Current().Heard();
    ASSERT_EQ(heardSounds.size(), 3u);
    EXPECT_EQ(heardSounds[0].gain + heardSounds[1].gain + heardSounds[2].gain, 2);
}

TEST_F(SoundTest, TheNearestOfEqualSoundsIsHeard) {
    Create("ears")->Add<SoundListener>();
    Ref<SoundSource> sources[] = {source, Create("second")->Add<SoundSource>(),
                                  Create("third")->Add<SoundSource>()};
    const float distances[] = {90, 10, 60};
    for (int i = 0; i < 3; ++i) {
        sources[i]->clip = source->clip;
        sources[i]->placed = true;
        sources[i]->greatestDistance = 101;
        sources[i]->transform->SetPosition({0, 0, distances[i]});
        sources[i]->Play();
    }
    runtime.Step();
    const auto heardSounds = Sounds::Current().Heard();
    ASSERT_EQ(heardSounds.size(), 3u);
    EXPECT_EQ(heardSounds[0].gain, 0);
    EXPECT_NEAR(heardSounds[1].gain, 0.91f, 1e-3);
    EXPECT_EQ(heardSounds[2].gain, 0);
}

TEST_F(SoundTest, AnEqualSoundIsHeardOnceTheLouderOneEnds) {
    auto secondSource = Create("second")->Add<SoundSource>();
    secondSource->clip = source->clip;
    secondSource->volume = 0.5f;
    source->loop = secondSource->loop = true;
    source->Play();
    secondSource->Play();
    runtime.Step();
    EXPECT_EQ(Sounds::Current().Heard().at(1).gain, 0);
    source->Stop();
    runtime.Step();
    EXPECT_EQ(Sounds::Current().Heard().at(0).gain, 0.5f);
}

TEST_F(SoundTest, DistantSoundsAreDull) {
    Create("ears")->Add<SoundListener>();
    source->clip = LoadClip("Step_Snow_Heavy_1.ogg");
    source->placed = true;
    auto trebleShare = [&](float metres) { // returns the share of high frequencies
        source->transform->SetPosition({0, 0, metres});
        source->Play();
        double trebleEnergy = 0, totalEnergy = 0;
        const std::vector<float> samples = Record(0.4);
        for (size_t i = 2; i < samples.size(); ++i) {
            trebleEnergy += std::pow(samples[i] - samples[i - 2], 2);
            totalEnergy += std::pow(samples[i], 2);
        }
        return trebleEnergy / totalEnergy;
    };
    EXPECT_LT(trebleShare(100), 0.4 * trebleShare(5));
}

TEST_F(SoundTest, HushFadesTheBackgroundOutAndIn) {
    source->background = source->loop = true;
    source->Play();
    auto loudness = [&] { return Sounds::Current().Heard().at(0).gain; };
    runtime.Step();
    Sounds::Current().Hush(1);
    runtime.Run(0.9);
    EXPECT_LT(loudness(), 0.2f);
    runtime.Run(1);
    EXPECT_LT(loudness(), 0.7f);
    runtime.Run(2);
    EXPECT_EQ(loudness(), 1);
}

// All repetitions of a loop must sound the same, even where one ends and the next one starts.
TEST_F(SoundTest, ARecordingContainsWhatWasPlayed) {
    source->clip = LoadClip("matching1.ogg");
    source->loop = true;
    source->Play();
    const std::vector<float> samples = Record(9);
    const size_t sampleCount = samples.size();
    EXPECT_NEAR(static_cast<double>(sampleCount) / 2 / 48000, 9, 0.05);
    const size_t periodSamples = 2 * static_cast<size_t>(std::lround(source->clip->length * 48000));
    // The clip is resampled, so a repetition may be a few samples longer or shorter.
    float loudest = 0, leastDifference = 1;
    for (size_t shift = 0; shift < 40; shift += 2) {
        float maxDifference = 0;
        for (size_t i = periodSamples; i + periodSamples + shift < sampleCount; ++i) {
            loudest = std::max(loudest, std::abs(samples[i]));
            maxDifference =
                std::max(maxDifference, std::abs(samples[i] - samples[i + periodSamples + shift]));
        }
        leastDifference = std::min(leastDifference, maxDifference);
    }
    EXPECT_GT(loudest, 0.1f);
    EXPECT_LT(leastDifference, 0.1f * loudest);
}

TEST_F(SoundTest, ClipsKnowNameAndLength) {
    AssetSource assetSource{
        "Assets/Audio/kaijing.ogg", ReadFile("content/package/Audio/kaijing.ogg").value(), {}};
    auto clip = std::static_pointer_cast<SoundClip>(SoundClip::Read(assetSource));
    EXPECT_EQ(clip->name, "kaijing");
    EXPECT_NEAR(clip->length, 0.8, 0.1);
    assetSource.bytes = "no sound";
    EXPECT_THROW(SoundClip::Read(assetSource), AssetError);
}

TEST(SoundDevice, EndsEvenIfTheSoundServerHangs) {
    const auto startTime = std::chrono::steady_clock::now();
    SoundDevice().Update({}, 0);
    EXPECT_LT(std::chrono::steady_clock::now() - startTime, std::chrono::seconds(20));
}

} // namespace
