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

    static std::shared_ptr<SoundClip> Clip(const std::string& name) {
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
        std::vector<float> values((bytes.size() - 44) / sizeof(float));
        std::memcpy(values.data(), bytes.data() + 44, values.size() * sizeof(float));
        return values;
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
    auto ears = Create("ears");
    ears->Add<SoundListener>();
    ears->transform->SetPosition({0, 0, 10});
    ears->transform->SetRotation(FromEuler({0, 90, 0})); // looks to the right
    source->placed = true;
    source->greatestDistance = 101;
    source->Play();
    runtime.Step();

    auto heard = [&] { return Sounds::Current().Heard().at(0); };
    object->transform->SetPosition({51, 0, 10});
    EXPECT_NEAR(heard().gain, 0.5f, 1e-4);
    EXPECT_NEAR(heard().direction.z, 1, 1e-4); // straight ahead
    object->transform->SetPosition({0, 0, 111});
    EXPECT_EQ(heard().gain, 0);
    EXPECT_NEAR(heard().direction.x, -1, 1e-4); // to the left
    source->placed = false;
    EXPECT_EQ(heard().gain, 1);
    source->mute = true;
    EXPECT_EQ(heard().gain, 0);
}

TEST_F(SoundTest, EqualSoundsThatStartTogetherAreAsLoudAsOne) {
    source->PlayOneShot(source->clip);
    source->PlayOneShot(source->clip);
    runtime.Step();
    source->PlayOneShot(source->clip); // a sound that starts later isn't a duplicate
    runtime.Step();
    const auto heard = Sounds::Current().Heard();
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0].gain + heard[1].gain + heard[2].gain, 2);
}

TEST_F(SoundTest, TheNearestOfEqualSoundsIsHeard) {
    Create("ears")->Add<SoundListener>();
    Ref<SoundSource> sources[] = {source, Create("second")->Add<SoundSource>(),
                                  Create("third")->Add<SoundSource>()};
    const float places[] = {90, 10, 60};
    for (int i = 0; i < 3; ++i) {
        sources[i]->clip = source->clip;
        sources[i]->placed = true;
        sources[i]->greatestDistance = 101;
        sources[i]->transform->SetPosition({0, 0, places[i]});
        sources[i]->Play();
    }
    runtime.Step();
    const auto heard = Sounds::Current().Heard();
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0].gain, 0);
    EXPECT_NEAR(heard[1].gain, 0.91f, 1e-3);
    EXPECT_EQ(heard[2].gain, 0);
}

TEST_F(SoundTest, AnEqualSoundIsHeardOnceTheLouderOneEnds) {
    auto second = Create("second")->Add<SoundSource>();
    second->clip = source->clip;
    second->volume = 0.5f;
    source->loop = second->loop = true;
    source->Play();
    second->Play();
    runtime.Step();
    EXPECT_EQ(Sounds::Current().Heard().at(1).gain, 0);
    source->Stop();
    runtime.Step();
    EXPECT_EQ(Sounds::Current().Heard().at(0).gain, 0.5f);
}

TEST_F(SoundTest, DistantSoundsAreDull) {
    Create("ears")->Add<SoundListener>();
    source->clip = Clip("Step_Snow_Heavy_1.ogg");
    source->placed = true;
    auto treble = [&](float metres) { // returns the share of high frequencies
        source->transform->SetPosition({0, 0, metres});
        source->Play();
        double quick = 0, all = 0;
        const std::vector<float> values = Record(0.4);
        for (size_t i = 2; i < values.size(); ++i) {
            quick += std::pow(values[i] - values[i - 2], 2);
            all += std::pow(values[i], 2);
        }
        return quick / all;
    };
    EXPECT_LT(treble(100), 0.4 * treble(5));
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
    source->clip = Clip("matching1.ogg");
    source->loop = true;
    source->Play();
    const std::vector<float> values = Record(9);
    const size_t count = values.size();
    EXPECT_NEAR(static_cast<double>(count) / 2 / 48000, 9, 0.05);
    const size_t period = 2 * static_cast<size_t>(std::lround(source->clip->length * 48000));
    // The clip is resampled, so a repetition may be a few samples longer or shorter.
    float loudest = 0, apart = 1;
    for (size_t late = 0; late < 40; late += 2) {
        float most = 0;
        for (size_t i = period; i + period + late < count; ++i) {
            loudest = std::max(loudest, std::abs(values[i]));
            most = std::max(most, std::abs(values[i] - values[i + period + late]));
        }
        apart = std::min(apart, most);
    }
    EXPECT_GT(loudest, 0.1f);
    EXPECT_LT(apart, 0.1f * loudest);
}

TEST_F(SoundTest, ClipsKnowNameAndLength) {
    AssetSource file{"Assets/Audio/kaijing.ogg", ReadFile("content/package/Audio/kaijing.ogg").value(), {}};
    auto clip = std::static_pointer_cast<SoundClip>(SoundClip::Read(file));
    EXPECT_EQ(clip->name, "kaijing");
    EXPECT_NEAR(clip->length, 0.8, 0.1);
    file.bytes = "no sound";
    EXPECT_THROW(SoundClip::Read(file), AssetError);
}

TEST(SoundDevice, EndsEvenIfTheSoundServerHangs) {
    const auto begun = std::chrono::steady_clock::now();
    SoundDevice().Show({}, 0);
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(20));
}

} // namespace
