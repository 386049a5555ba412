// A value in the preferences, with the name under which it is stored and its default:
//
//     inline const Kept<bool> kRivalMaySpeak{"IsShieldChat", true};
//     if (kRivalMaySpeak) …;   kRivalMaySpeak = false;
//
// Each module lists its own in a file `Kept.h`. Never change the names, because players' files contain them.
#pragma once

#include <string>
#include <type_traits>

#include "engine/services/Preferences.h"

namespace engine {

template <class T>
class Kept {
  public:
    explicit Kept(std::string name, T fallback = {})
        : name_(std::move(name)), fallback_(std::move(fallback)) {}

    T Get() const {
        const PreferenceStore& store = Preferences();
        if constexpr (std::is_same_v<T, std::string>)
            return store.Text(name_, fallback_);
        else if constexpr (std::is_same_v<T, float>)
            return store.Float(name_, fallback_);
        else if constexpr (std::is_same_v<T, bool>)
            return store.Int(name_, fallback_) == 1;
        else
            return static_cast<T>(store.Int(name_, static_cast<int>(fallback_)));
    }
    operator T() const { return Get(); }

    const Kept& operator=(const T& value) const {
        PreferenceStore& store = Preferences();
        if constexpr (std::is_same_v<T, std::string>)
            store.SetText(name_, value);
        else if constexpr (std::is_same_v<T, float>)
            store.SetFloat(name_, value);
        else
            store.SetInt(name_, static_cast<int>(value));
        return *this;
    }
    Kept(const Kept&) = default;
    Kept& operator=(const Kept&) = delete;

    bool IsThere() const { return Preferences().Has(name_); }
    void Forget() const { Preferences().Delete(name_); }
    const std::string& Name() const { return name_; }

  private:
    std::string name_;
    T fallback_;
};

} // namespace engine
