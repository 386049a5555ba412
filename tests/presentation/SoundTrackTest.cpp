// Sounds of a timeline: what is played, and when.
#include <gtest/gtest.h>

#include "engine/animation/SoundTrack.h"
#include "engine/animation/TimelinePlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/frame/Runtime.h"

using namespace engine;

namespace {

struct SoundTracks : testing::Test {
    Runtime runtime;
    Ref<TimelinePlayer> scene = Create("scene")->Add<TimelinePlayer>();
    Ref<SoundSource> cart = Create("cart", scene->object)->Add<SoundSource>();
    Ref<SoundTrack> track = scene->object->Add<SoundTrack>();
    SoundTracks() {
        scene->timeline = std::make_shared<Timeline>();
        scene->timeline->length = 10;
        track->sounds = {{.time = 2,
                          .node = "cart",
                          .sound = SoundClip::Silence("creak", 6),
                          .volume = 0.8f,
                          .length = 4,
                          .fadeIn = 1,
                          .fadeOut = 2}};
    }
    Ref<SoundSource> Heard() { // null while it is silent
        Ref<SceneObject> own = cart->object->Child("creak");
        return own ? own->Get<SoundSource>() : nullptr;
    }
};

TEST_F(SoundTracks, FadePauseAndStopWithTheTimeline) {
    scene->Play();
    runtime.Run(1.9);
    EXPECT_FALSE(Heard());
    runtime.Run(0.6);
    ASSERT_TRUE(Heard());
    EXPECT_NEAR(Heard()->volume, 0.4f, 0.04f);
    scene->Pause();
    runtime.Run(1);
    EXPECT_FALSE(Heard()->IsPlaying());
    EXPECT_NEAR(Heard()->Seconds(), 0.5f, 0.06f);
    scene->Resume();
    runtime.Run(2.5); // one second before the end of the sound
    EXPECT_TRUE(Heard()->IsPlaying());
    EXPECT_NEAR(Heard()->volume, 0.4f, 0.04f);
    runtime.Run(1.1);
    EXPECT_FALSE(Heard());
    scene->SetTime(3); // back into a sound that has already played
    runtime.Run(0.1);
    EXPECT_FALSE(Heard());
    scene->Stop();
    scene->Play();
    runtime.Run(3);
    EXPECT_TRUE(Heard());
    scene->Stop();
    runtime.Step();
    EXPECT_FALSE(Heard());
}

TEST_F(SoundTracks, DontRestartAfterAPauseOnceTheirClipHasEnded) {
    track->sounds[0].sound = SoundClip::Silence("creak", 1);
    scene->Play();
    runtime.Run(3.5);
    scene->Pause();
    runtime.Run(0.5);
    scene->Resume();
    runtime.Run(0.1);
    EXPECT_FALSE(Heard());
}

TEST_F(SoundTracks, ContinueAtTheRightPlaceAfterAJump) {
    track->sounds[0].pitch = 2;
    track->sounds[0].startTime = 1;
    track->sounds[0].fadeIn = 0;
    cart->volume = 0.5f;
    cart->placed = true;
    scene->SetTime(4);
    scene->Play();
    runtime.Run(0.1);
    ASSERT_TRUE(Heard());
    EXPECT_NEAR(Heard()->Seconds(), 5.1f, 0.15f);
    EXPECT_NEAR(Heard()->volume, 0.4f, 0.04f);
    EXPECT_TRUE(Heard()->placed);
    scene->SetTime(2.5);
    runtime.Step();
    EXPECT_NEAR(Heard()->Seconds(), 2, 0.1f);
}

} // namespace
