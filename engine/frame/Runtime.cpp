#include "engine/frame/Runtime.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/Guard.h"
#include "engine/frame/Time.h"

namespace engine {

namespace {
Runtime* currentRuntime = nullptr;
// In seconds. In scaled time, longer frames count as this long. Otherwise, a hundred physics steps would
// follow a stall.
constexpr double kLongestFrame = 1.0 / 3;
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
    while (!partOrder_.empty()) partOrder_.pop_back();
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
    auto found = parts_.find(type);
    return found == parts_.end() ? nullptr : found->second;
}

void Runtime::KeepPart(std::type_index type, std::shared_ptr<void> part) {
    parts_[type] = part.get();
    partOrder_.push_back(std::move(part));
}

void Runtime::Post(std::function<void()> message) {
    std::lock_guard lock(postMutex_);
    posted_.push_back(std::move(message));
}

void Runtime::Each(Phase phase, std::function<void()> work) {
    phases_[static_cast<size_t>(phase)].push_back(std::move(work));
}

void Runtime::Take(Phase phase) {
    auto& works = phases_[static_cast<size_t>(phase)];
    for (size_t i = 0; i < works.size(); ++i) {
        std::function<void()> work = works[i]; // a copy, because the call may add to the list
        Guarded("the frame", nullptr, work);
    }
}

void Runtime::Step(double realSeconds) {
    ++Time::frame;
    Time::realDt = static_cast<float>(realSeconds);
    Time::realTime += realSeconds;
    double scaled = std::min(realSeconds, kLongestFrame) * std::max(Time::scale, 0.0f);
    Time::dt = static_cast<float>(scaled);
    Time::time += scaled;

    std::vector<std::function<void()>> arrived;
    {
        std::lock_guard lock(postMutex_);
        arrived.swap(posted_);
    }
    for (const auto& message : arrived) Guarded("a message", nullptr, message);
    Take(Phase::Input);

    world_.RunStarted();
    for (physicsDue_ += scaled; Time::fixedStep > 0 && physicsDue_ >= Time::fixedStep;
         physicsDue_ -= Time::fixedStep) {
        world_.RunPhysicsStep();
        Take(Phase::Physics);
    }
    world_.RunUpdate();
    routines_.RunDue();
    timers_.Run();
    Take(Phase::Tweens);
    Take(Phase::Animation);
    world_.RunLateUpdate();
    Take(Phase::Layout);
    Take(Phase::Render);
    routines_.RunEndOfFrame();
    world_.RunDestroyQueue();
}

void Runtime::Run(double realSeconds) {
    for (int frames = static_cast<int>(realSeconds * 60 + 0.5); frames > 0; --frames) Step();
}

} // namespace engine
