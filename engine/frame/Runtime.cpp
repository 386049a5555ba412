#include "engine/frame/Runtime.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"

namespace engine {

namespace {
Runtime* currentRuntime = nullptr;
// In scaled time, longer frames count as this long. Otherwise, a hundred physics steps would follow a stall.
constexpr double kMaxFrameSeconds = 1.0 / 3;
} // namespace

Runtime::Runtime() {
    currentRuntime = this;
    Time::dt = Time::realDt = 0;
    Time::time = Time::realTime = Time::missed = 0;
    Time::frame = 0;
    Time::scale = 1;
    Time::fixedStep = 0.02f;
    Time::simulated = true;
}

Runtime::~Runtime() {
    // Destroys the scene's objects first, because their callbacks use the parts of the runtime (see `Part`).
    for (const auto& scene : world_.Scenes())
        while (!scene->Roots().empty()) world_.DestroyNow(scene->Roots().back());
    world_.RunDestroyQueue();
    while (!partsInOrder_.empty()) partsInOrder_.pop_back();
    currentRuntime = nullptr;
}

Runtime& Runtime::Current() {
    if (!currentRuntime) throw std::logic_error("there is no runtime");
    return *currentRuntime;
}

bool Runtime::Exists() {
    return currentRuntime != nullptr;
}

void* Runtime::FindPart(std::type_index type) const {
    auto found = partsByType_.find(type);
    return found == partsByType_.end() ? nullptr : found->second;
}

void Runtime::AddPart(std::type_index type, std::shared_ptr<void> part) {
    partsByType_[type] = part.get();
    partsInOrder_.push_back(std::move(part));
}

void Runtime::Post(std::function<void()> message) {
    std::lock_guard lock(postMutex_);
    postedMessages_.push_back(std::move(message));
}

void Runtime::Each(Phase phase, std::function<void()> callback) {
    phaseCallbacks_[static_cast<size_t>(phase)].push_back(std::move(callback));
}

void Runtime::RunPhase(Phase phase) {
    auto& callbacks = phaseCallbacks_[static_cast<size_t>(phase)];
    for (size_t i = 0; i < callbacks.size(); ++i) {
        std::function<void()> callback = callbacks[i]; // a copy, because the call may add to the list
        Guarded("the frame", nullptr, callback);
    }
}

void Runtime::Step(double realSeconds) {
    ++Time::frame;
    Time::realDt = static_cast<float>(realSeconds);
    Time::realTime += realSeconds;
    double scaledSeconds = std::min(realSeconds, kMaxFrameSeconds) * std::max(Time::scale, 0.0f);
    Time::dt = static_cast<float>(scaledSeconds);
    Time::time += scaledSeconds;

    std::vector<std::function<void()>> messages;
    {
        std::lock_guard lock(postMutex_);
        messages.swap(postedMessages_);
    }
    for (const auto& message : messages) Guarded("a message", nullptr, message);
    RunPhase(Phase::Input);

    world_.RunStarted();
    for (physicsSecondsDue_ += scaledSeconds; Time::fixedStep > 0 && physicsSecondsDue_ >= Time::fixedStep;
         physicsSecondsDue_ -= Time::fixedStep) {
        world_.RunPhysicsStep();
        RunPhase(Phase::Physics);
    }
    world_.RunUpdate();
    routines_.RunDue();
    timers_.Run();
    RunPhase(Phase::Tweens);
    RunPhase(Phase::Animation);
    world_.RunLateUpdate();
    RunPhase(Phase::Layout);
    RunPhase(Phase::Render);
    routines_.RunEndOfFrame();
    world_.RunDestroyQueue();
}

void Runtime::Run(double realSeconds) {
    for (int framesLeft = static_cast<int>(realSeconds * 60 + 0.5); framesLeft > 0; --framesLeft) Step();
}

} // namespace engine
