// The arguments that a caller passes to a window: single values of any type, or a struct of that window.
//
//     windows.OpenWin(WinName::HunterRankUI, OpenFlag::Ignore, {season});
//     windows.OpenWin(WinName::HunterWeaponCompare, OpenFlag::Ignore, ComparedRifles{.other = rifle});
//     if (const auto* rifles = args.Get<ComparedRifles>()) …
#pragma once

#include <any>
#include <functional>
#include <string>
#include <type_traits>
#include <typeinfo>
#include <utility>
#include <vector>

#include "game/core/FormatText.h"

namespace game {

using Action = std::function<void()>;

class WinArg {
  public:
    WinArg(std::nullptr_t) {}
    WinArg(const char* text) : WinArg(std::string(text)) {}
    template <class T>
        requires(!std::is_same_v<std::decay_t<T>, WinArg> && !std::is_same_v<std::decay_t<T>, const char*> &&
                 !std::is_same_v<std::decay_t<T>, char*> && !std::is_null_pointer_v<std::decay_t<T>>)
    WinArg(T&& value) {
        using V = std::decay_t<T>;
        if constexpr (std::is_invocable_r_v<void, V>) {
            // Windows ask for an `Action`, whatever the callback's own type.
            value_ = Action(std::forward<T>(value));
        } else {
            value_ = V(std::forward<T>(value));
            if constexpr (requires(const V& v) { ToText(v); })
                toText_ = [](const std::any& any) { return ToText(*std::any_cast<V>(&any)); };
        }
    }

    template <class T>
    const T* As() const {
        return std::any_cast<T>(&value_);
    }
    // Returns an empty text if there is no value.
    std::string Text() const { return toText_ ? toText_(value_) : std::string(); }
    explicit operator bool() const { return value_.has_value(); }
    const std::type_info& Type() const { return value_.type(); }

  private:
    std::any value_;
    std::string (*toText_)(const std::any&) = nullptr;
};

class WinArgs : public std::vector<WinArg> {
  public:
    using std::vector<WinArg>::vector;
    template <class Record>
        requires std::is_aggregate_v<Record>
    WinArgs(Record record) : WinArgs{WinArg(std::move(record))} {}

    // Returns null if there is no such argument, or if it has another type. The latter is logged as an error.
    // For an argument of several possible types, use `args[0].As<T>()`.
    template <class T>
    const T* Get(size_t index = 0) const {
        if (index >= size() || !(*this)[index]) return nullptr;
        const T* value = (*this)[index].template As<T>();
        if (!value) LogWrongType(index, typeid(T));
        return value;
    }
    template <class Record>
    Record As() const { // a default `Record` if there is none
        const Record* record = Get<Record>();
        return record ? *record : Record();
    }
    std::string Text(size_t index) const { return index < size() ? (*this)[index].Text() : std::string(); }
    // Returns an empty `Action` if there is no callback at that index.
    Action Callback(size_t index) const {
        const Action* action = Get<Action>(index);
        return action ? *action : Action();
    }

  private:
    void LogWrongType(size_t index, const std::type_info& expectedType) const;
};

} // namespace game
