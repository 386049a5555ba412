// The way to the SDK that a phone brings along: accounts, ads, purchases, analytics.
//
//     PhoneSdk::Class("some.account.Manager").Call("login", "google");
//
// Answers that take time come back as text messages to a scene object, which its components take as a handler
// of that name. A desktop has no SDK: there a recorder stands in, notes the calls and answers what it was
// told to.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// What a platform must offer.
class PhoneSdkDevice {
  public:
    virtual ~PhoneSdkDevice() = default;
    // Calls the method of the class's one instance. The result as text; empty for none.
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
    std::map<std::string, Answer> answers; // by method
};

class PhoneSdk {
  public:
    class ClassHandle {
      public:
        explicit ClassHandle(std::string name) : name_(std::move(name)) {}
        template <class... Texts>
        std::string Call(const std::string& method, const Texts&... arguments) const {
            return Device().Call(name_, method, {std::string(arguments)...});
        }
        template <class... Texts>
        // For methods that answer yes or no.
        bool Asks(const std::string& method, const Texts&... arguments) const {
            return Call(method, arguments...) == "true";
        }

      private:
        std::string name_;
    };
    static ClassHandle Class(std::string name) { return ClassHandle(std::move(name)); }

    // From any thread: in a later frame the components of the named scene object get `text` in their handler
    // `method`.
    static void Send(std::string object, std::string method, std::string text);

    // The recorder of this run, unless another device was put in its place.
    static PhoneSdkDevice& Device();
    static PhoneSdkRecorder& Recorder();
    static void Use(std::shared_ptr<PhoneSdkDevice> device);
};

} // namespace engine
