// Calls the SDK of a phone: accounts, ads, purchases, analytics.
//
//     PhoneSdk::Class("some.account.Manager").Call("login", "google");
//
// Results that take time arrive through `Send`, as a text for a handler on a scene object. Without a phone or
// a stand-in for it (`Use`), a recorder stores the calls and returns prepared answers.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// The interface that each platform implements.
class PhoneSdkDevice {
  public:
    virtual ~PhoneSdkDevice() = default;
    // Calls a method of the class's only instance. Returns the result as text, or an empty string.
    virtual std::string Call(const std::string& className, const std::string& method,
                             const std::vector<std::string>& arguments) = 0;
};

class PhoneSdkRecorder : public PhoneSdkDevice {
  public:
    struct Record {
        std::string className, method;
        std::vector<std::string> arguments;
        bool operator==(const Record&) const = default;
    };
    using Answer = std::function<std::string(const std::vector<std::string>& arguments)>;

    std::string Call(const std::string& className, const std::string& method,
                     const std::vector<std::string>& arguments) override;

    std::vector<Record> calls;
    std::map<std::string, Answer> answers; // by method name
};

class PhoneSdk {
  public:
    class ClassHandle {
      public:
        explicit ClassHandle(std::string className) : className_(std::move(className)) {}
        template <class... Texts>
        std::string Call(const std::string& method, const Texts&... arguments) const {
            return Device().Call(className_, method, {std::string(arguments)...});
        }
        // For methods that return a boolean.
        template <class... Texts>
        bool Asks(const std::string& method, const Texts&... arguments) const {
            return Call(method, arguments...) == "true";
        }

      private:
        std::string className_;
    };
    static ClassHandle Class(std::string className) { return ClassHandle(std::move(className)); }

    // Calls the handler `method` with `text` on the components of the named scene object, in a later frame.
    // Callable from any thread.
    static void Send(std::string objectName, std::string method, std::string text);

    // Returns the recorder, unless `Use` has set another device.
    static PhoneSdkDevice& Device();
    static PhoneSdkRecorder& Recorder();
    static void Use(std::shared_ptr<PhoneSdkDevice> device);
};

} // namespace engine
