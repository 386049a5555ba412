#include "engine/frame/Tween.h"

#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/frame/TweenComponent.h"

using namespace engine;

namespace {

struct TweenTest : testing::Test {
    Runtime runtime;
    Ref<SceneObject> object = Create("sign");
    float value = 0;
    int endCount = 0;

    Tween TweenValueTo(float to, float seconds) {
        return TweenTo(
            object, [this] { return value; }, [this](float newValue) { value = newValue; }, to, seconds);
    }
};

TEST_F(TweenTest, TheStartValueIsReadAfterTheDelay) {
    TweenValueTo(10, 1).Delay(0.5f).Eased(Ease::Linear).OnComplete([&] { ++endCount; });
    value = 4;
    runtime.Run(0.25);
    value = 8;
    runtime.Run(0.75);
    EXPECT_NEAR(value, 9, 0.04);
    EXPECT_EQ(endCount, 0);
    runtime.Run(0.5);
    EXPECT_EQ(value, 10);
    EXPECT_EQ(endCount, 1);
}

TEST_F(TweenTest, LengthZeroCompletesInTheNextStep) {
    TweenValueTo(1, 0).OnComplete([&] { ++endCount; });
    EXPECT_EQ(value, 0);
    EXPECT_EQ(endCount, 0);
    runtime.Step();
    EXPECT_EQ(value, 1);
    EXPECT_EQ(endCount, 1);
}

TEST_F(TweenTest, LargeNumbersEndExactly) {
    int64_t gold = 3, targetGold = 9007199254740993;
    TweenTo(object, [&] { return gold; }, [&](int64_t newGold) { gold = newGold; }, targetGold, 0.3f);
    runtime.Run(0.2);
    EXPECT_GT(gold, 3);
    EXPECT_LT(gold, targetGold);
    runtime.Run(0.2);
    EXPECT_EQ(gold, targetGold);
}

TEST_F(TweenTest, ContinuesWhileItsTargetIsHiddenUntilItIsDestroyed) {
    LogCapture log;
    Ref<Transform> transform = object->transform;
    auto tween = TweenScale(transform, 2, 1).OnComplete([&] { ++endCount; });
    object->SetActive(false);
    runtime.Run(0.5);
    EXPECT_GT(transform->LocalScale().x, 1.5f);
    DestroyNow(object);
    runtime.Run(1);
    EXPECT_FALSE(tween.Playing());
    EXPECT_EQ(endCount, 0);
    EXPECT_EQ(log.Errors(), 0) << log.Text();
}

TEST_F(TweenTest, LoopsGoBackAndForthAndStopWithTheTime) {
    TweenValueTo(1, 0.5f).Eased(Ease::Linear).Loops(2, true).OnComplete([&] { ++endCount; });
    runtime.Run(0.5);
    EXPECT_NEAR(value, 1, 0.01);
    runtime.Run(0.25);
    EXPECT_NEAR(value, 0.5, 0.01);
    Time::scale = 0;
    runtime.Run(1);
    EXPECT_NEAR(value, 0.5, 0.02);
    float realTimeValue = 0;
    TweenBetween(nullptr, 5.0f, 6.0f, 0.5f, [&](float newValue) { realTimeValue = newValue; }).RealTime();
    runtime.Run(0.5);
    EXPECT_EQ(realTimeValue, 6);
    Time::scale = 1;
    runtime.Run(0.3);
    EXPECT_EQ(value, 0);
    EXPECT_EQ(endCount, 1);
}

TEST_F(TweenTest, TargetsControlTheirTweens) {
    TweenValueTo(1, 1).Eased(Ease::Linear).Keep().OnComplete([&] { ++endCount; });
    runtime.Run(0.5);
    Tweens::Pause(object);
    runtime.Run(1);
    EXPECT_NEAR(value, 0.5, 0.02);
    Tweens::Restart(object);
    EXPECT_EQ(value, 0);
    runtime.Run(1.1);
    EXPECT_EQ(value, 1);
    Tweens::PlayBackwards(object);
    runtime.Run(0.5);
    EXPECT_NEAR(value, 0.5, 0.02);
    Tweens::Kill(object);
    runtime.Run(1);
    EXPECT_NEAR(value, 0.5, 0.02);
    EXPECT_EQ(endCount, 1);
}

// Checks in which frames the parts of a sequence begin and end.
TEST_F(TweenTest, SequencesKeepTheirTimes) {
    std::string notes;
    auto tweenPart = [&](const char* name, float seconds) {
        return TweenValueTo(1, seconds)
            .OnStart(
                [&notes, name] { notes += name + std::string(" ") + std::to_string(Time::frame) + "; "; })
            .OnComplete([&notes, name] {
                notes += std::string("/") + name + " " + std::to_string(Time::frame) + "; ";
            });
    };
    Sequence innerSequence;
    innerSequence.Append(tweenPart("inner", 0.5f));
    Sequence sequence;
    sequence.Append(tweenPart("a", 1))
        .Join(tweenPart("b", 0.5f))
        .AppendInterval(1)
        .Join(tweenPart("with interval", 0.5f));
    sequence.Append(innerSequence)
        .AppendCall([&] { notes += "call " + std::to_string(Time::frame) + "; "; })
        .PrependInterval(0.5f);
    sequence.OnComplete([&] { notes += "end"; });
    EXPECT_FLOAT_EQ(sequence.Length(), 3);
    for (int frame = 0; frame < 40; ++frame) runtime.Step(0.1);
    // The sequence is created before the first frame, so 0.5 s is the fifth frame.
    EXPECT_EQ(
        notes,
        "a 5; b 5; /b 10; /a 15; with interval 15; /with interval 20; inner 25; /inner 30; call 30; end");
}

TEST_F(TweenTest, ASequenceStartsOverFromItsFirstValues) {
    Sequence sequence;
    sequence.AppendCall([&] { ++endCount; })
        .Append(TweenValueTo(1, 1).Eased(Ease::Linear))
        .Append(TweenValueTo(3, 1).Eased(Ease::Linear));
    sequence.Loops(-1);
    runtime.Run(1.5);
    EXPECT_NEAR(value, 2, 0.05);
    runtime.Run(1);
    EXPECT_NEAR(value, 0.5, 0.05);
    EXPECT_EQ(endCount, 2);
}

TEST_F(TweenTest, AuthoredTweensSetTheirStartValueAtOnce) {
    auto authored = object->Add<TweenComponent>();
    authored->property = "scale";
    authored->from = {0.5f};
    authored->to = {2};
    authored->delay = 0.2f;
    authored->autoPlay = false;
    authored->onEnd.Add([&] { ++endCount; });
    runtime.Step();
    EXPECT_EQ(object->transform->LocalScale(), Vector3(1));
    authored->Restart();
    EXPECT_EQ(object->transform->LocalScale(), Vector3(0.5f));
    runtime.Run(1.3);
    EXPECT_EQ(object->transform->LocalScale(), Vector3(2));
    EXPECT_EQ(endCount, 1);
    authored->PlayBackwards();
    runtime.Run(1.1);
    EXPECT_EQ(object->transform->LocalScale(), Vector3(0.5f));
}

TEST(EaseTest, EveryCurveRisesFromZeroToOneWithoutAJump) {
    for (const auto& [name, number] : DescribeEnum(Ease{}).Members()) {
        auto ease = static_cast<Ease>(number);
        double previousValue = 0;
        for (int i = 1; i <= 1000; ++i) {
            double currentValue = Eased(ease, i / 1000.0);
            EXPECT_LT(std::abs(currentValue - previousValue), 0.05) << name << " at " << i;
            previousValue = currentValue;
        }
        EXPECT_EQ(previousValue, 1) << name;
    }
    EXPECT_EQ(DescribeEnum(Ease{}).Members().size(), 31u);
    EXPECT_DOUBLE_EQ(Eased(Ease::OutQuad, 0.5), 0.75);
}

TEST(CurveTest, IsReadFromTextAndStaysBetweenItsKeys) {
    Curve curve;
    ASSERT_TRUE(Curve::Parse("0 0, 0.5 1, 1 1, 2 0", curve));
    EXPECT_EQ(curve.At(-1), 0);
    EXPECT_EQ(curve.At(0.5f), 1);
    EXPECT_FLOAT_EQ(curve.At(0.75f), 1);
    EXPECT_EQ(curve.At(9), 0);
    Curve reparsed;
    ASSERT_TRUE(Curve::Parse(curve.Text(), reparsed));
    EXPECT_FLOAT_EQ(reparsed.At(0.2f), curve.At(0.2f));
    EXPECT_FALSE(Curve::Parse("0 0, 1", curve));
    EXPECT_FALSE(Curve::Parse("0 much", curve));
}

} // namespace
