// Serializes records, and makes deep copies of them.
#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "engine/base/Log.h"
#include "engine/reflect/Json.h"
#include "game/core/Common.h"

namespace game::Copies {

template <class T>
std::string ToBuffer(const T& record) {
    return ToJsonText(record, -1, EnumsAs::Numbers);
}
template <class T>
std::string ToBuffer(const std::shared_ptr<T>& record) {
    return record ? ToBuffer(*record) : "";
}

// Returns nothing if `bytes` is empty. Throws if they don't fit a `T`.
template <class T>
std::optional<T> ToObject(std::string_view bytes) {
    if (bytes.empty()) return {};
    T record;
    if (auto errors = FromJson(bytes, record); !errors.empty()) throw std::runtime_error(errors[0]);
    return record;
}

template <class T>
T DeepCopy(const T& record) {
    return *ToObject<T>(ToBuffer(record));
}

// Copies the reflected fields of a record. Other values are copied as a whole.
template <class T>
T DeepCopyByReflection(const T& value) {
    if constexpr (!Reflected<T>) {
        return value;
    } else {
        T copy;
        for (const Field& field : RecordOf<T>().fields) {
            Log::Info(field.name);
            field.type->copy(field.In(&copy), field.In(&value));
        }
        return copy;
    }
}

} // namespace game::Copies
