#include "engine/services/PhoneSdk.h"

#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"

namespace engine {

namespace {
struct Devices {
    std::shared_ptr<PhoneSdkRecorder> recorder = std::make_shared<PhoneSdkRecorder>();
    std::shared_ptr<PhoneSdkDevice> activeDevice = recorder;
};
Devices& CurrentDevices() {
    return Runtime::Current().Part<Devices>();
}
} // namespace

std::string PhoneSdkRecorder::Call(const std::string& className, const std::string& method,
                                   const std::vector<std::string>& arguments) {
    calls.push_back({className, method, arguments});
    auto preparedAnswer = answers.find(method);
    return preparedAnswer == answers.end() ? std::string() : preparedAnswer->second(arguments);
}

void PhoneSdk::Send(std::string objectName, std::string method, std::string text) {
    Runtime::Current().Post(
        [objectName = std::move(objectName), method = std::move(method), text = std::move(text)] {
            // The text may contain a token, so it isn't logged.
            if (!World::Current().CallByName(Find(objectName), method, text))
                Log::Error("the phone's message " + method + " has no handler on the object " + objectName);
        });
}

PhoneSdkDevice& PhoneSdk::Device() {
    return *CurrentDevices().activeDevice;
}
PhoneSdkRecorder& PhoneSdk::Recorder() {
    return *CurrentDevices().recorder;
}
void PhoneSdk::Use(std::shared_ptr<PhoneSdkDevice> device) {
    CurrentDevices().activeDevice = std::move(device);
}

} // namespace engine
