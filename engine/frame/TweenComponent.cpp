#include "engine/frame/TweenComponent.h"

#include <algorithm>
#include <map>

#include "engine/base/Log.h"
#include "engine/scene/SceneObject.h"

namespace engine {

namespace {
std::map<std::string, TweenProperty, std::less<>>& TweenProperties() {
    static std::map<std::string, TweenProperty, std::less<>> properties;
    return properties;
}

// Converts the numbers of a template to a vector. A single number fills it; missing ones are 0.
Vector4 ToVector(const std::vector<float>& numbers) {
    if (numbers.size() == 1) return Vector4(numbers[0]);
    Vector4 vector(0);
    for (size_t i = 0; i < std::min(numbers.size(), size_t{4}); ++i) vector[static_cast<int>(i)] = numbers[i];
    return vector;
}

template <int Axis>
TweenProperty PositionAxisProperty(const char* name) {
    return {name, [](SceneObject& object) { return Vector4(object.transform->LocalPosition()[Axis]); },
            [](SceneObject& object, Vector4 value) {
                Vector3 position = object.transform->LocalPosition();
                position[Axis] = value.x;
                object.transform->SetLocalPosition(position);
            }};
}

[[maybe_unused]] const bool arePropertiesRegistered =
    TweenProperty::Register(
        {"position", [](SceneObject& object) { return Vector4(object.transform->LocalPosition(), 0); },
         [](SceneObject& object, Vector4 value) { object.transform->SetLocalPosition(Vector3(value)); }}) &&
    TweenProperty::Register(
        {"rotation", [](SceneObject& object) { return Vector4(object.transform->LocalEulerAngles(), 0); },
         [](SceneObject& object, Vector4 value) {
             object.transform->SetLocalEulerAngles(Vector3(value));
         }}) &&
    TweenProperty::Register(
        {"scale", [](SceneObject& object) { return Vector4(object.transform->LocalScale(), 0); },
         [](SceneObject& object, Vector4 value) { object.transform->SetLocalScale(Vector3(value)); }}) &&
    TweenProperty::Register(PositionAxisProperty<0>("x")) &&
    TweenProperty::Register(PositionAxisProperty<1>("y")) &&
    TweenProperty::Register(PositionAxisProperty<2>("z"));
} // namespace

REGISTER_COMPONENT(TweenComponent)

bool TweenProperty::Register(TweenProperty property) {
    std::string name = property.name;
    TweenProperties()[name] = std::move(property);
    return true;
}

const TweenProperty* TweenProperty::Find(std::string_view name) {
    auto found = TweenProperties().find(name);
    return found == TweenProperties().end() ? nullptr : &found->second;
}

bool TweenComponent::StartTween() {
    const TweenProperty* tweenProperty = TweenProperty::Find(property);
    if (!tweenProperty) {
        Log::Error(Label() + ": there is no property \"" + property + "\" to move");
        return false;
    }
    if (!from.empty()) startValue_ = ToVector(from);
    if (startValue_) tweenProperty->write(*object, *startValue_);

    tween_ = TweenTo(
        this,
        [this, tweenProperty] {
            if (!startValue_) startValue_ = tweenProperty->read(*object);
            return *startValue_;
        },
        [this, tweenProperty](Vector4 value) { tweenProperty->write(*object, value); }, ToVector(to),
        seconds);
    tween_.Delay(delay).Eased(ease).Loops(loops, thereAndBack);
    if (!curve.Empty()) tween_.Eased(curve);
    if (realTime) tween_.RealTime();
    tween_.OnStart([this] { onStart.Raise(); }).OnUpdate([this] { onStep.Raise(); }).OnComplete([this] {
        onEnd.Raise();
    });
    hasTween_ = true;
    return true;
}

void TweenComponent::Restart() {
    tween_.Kill();
    StartTween();
}

void TweenComponent::PlayForward() {
    if (hasTween_)
        tween_.Play();
    else
        StartTween();
}

void TweenComponent::PlayBackwards() {
    tween_.PlayBackwards();
}

void TweenComponent::Pause() {
    tween_.Pause();
}

void TweenComponent::Complete() {
    tween_.Complete();
}

void TweenComponent::Stop() {
    tween_.Kill();
    hasTween_ = false;
}

void TweenComponent::OnStarted() {
    if (autoPlay && !hasTween_) StartTween();
}

} // namespace engine
