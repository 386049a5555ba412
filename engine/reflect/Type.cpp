#include "engine/reflect/Type.h"

#include <charconv>
#include <cstdlib>
#include <cstring>
#include <stdexcept>

#include <cxxabi.h>

namespace engine {

namespace {
std::string_view TrimSpace(std::string_view text) {
    size_t start = text.find_first_not_of(" \t\n");
    if (start == std::string_view::npos) return {};
    return text.substr(start, text.find_last_not_of(" \t\n") - start + 1);
}
} // namespace

EnumType::EnumType(std::string_view name, std::string_view members) : name_(name) {
    long long nextValue = 0;
    while (!members.empty()) {
        size_t comma = members.find(',');
        std::string_view member = members.substr(0, comma);
        members = comma == std::string_view::npos ? std::string_view() : members.substr(comma + 1);
        size_t equalsSign = member.find('=');
        std::string_view memberName = TrimSpace(member.substr(0, equalsSign));
        if (memberName.empty()) continue;
        if (equalsSign != std::string_view::npos) {
            std::string valueText(TrimSpace(member.substr(equalsSign + 1)));
            char* parsedEnd = nullptr;
            nextValue = std::strtoll(valueText.c_str(), &parsedEnd, 0);
            if (*parsedEnd != 0 && !Find(valueText, nextValue))
                throw std::logic_error("enumeration " + name_ + ": cannot read the value of " +
                                       std::string(member));
        }
        members_.emplace_back(memberName, nextValue++);
    }
}

std::string EnumType::NameOf(long long value) const {
    for (const auto& [name, number] : members_)
        if (number == value) return name;
    return std::to_string(value);
}

void EnumType::Add(std::string name, long long value) {
    for (const auto& [existingName, number] : members_)
        if (number == value)
            throw std::logic_error(name_ + ": " + name + " has the number of " + existingName + ", " +
                                   std::to_string(value));
    members_.emplace_back(std::move(name), value);
}

bool EnumType::Find(std::string_view name, long long& value) const {
    for (const auto& [memberName, number] : members_)
        if (memberName == name) {
            value = number;
            return true;
        }
    return false;
}

RecordType::RecordType(void (*describe)(RecordBuilder&)) {
    RecordBuilder builder(*this);
    describe(builder);
}

RecordType::~RecordType() = default;

const Field* RecordType::FindField(std::string_view name) const {
    for (const Field& field : fields)
        if (field.name == name) return &field;
    return nullptr;
}

const Method* RecordType::FindMethod(std::string_view name) const {
    for (const Method& method : methods)
        if (method.name == name) return &method;
    return nullptr;
}

static std::string NameWithoutUnderscore(std::string_view name) {
    if (name.back() == '_') name.remove_suffix(1);
    return std::string(name);
}

void RecordBuilder::AppendField(const char* name, const Type& type, void* (*getAddress)(void*)) {
    record_.fields.push_back({NameWithoutUnderscore(name), &type, getAddress});
}

void RecordBuilder::AppendMethod(const char* name, std::initializer_list<const Type*> arguments,
                                 void (*invoke)(void*, const void* const*)) {
    record_.methods.push_back({NameWithoutUnderscore(name), arguments, invoke});
}

void RecordBuilder::Inherit(const RecordType& base, std::ptrdiff_t offset) {
    for (Field field : base.fields) {
        field.baseOffset += offset;
        record_.fields.push_back(std::move(field));
    }
    for (Method method : base.methods) {
        method.baseOffset += offset;
        record_.methods.push_back(std::move(method));
    }
}

long long Type::Integer(const void* value) const {
    switch (kind) {
    case Kind::Int32: return *static_cast<const int32_t*>(value);
    case Kind::Enum: {
        int32_t number;
        std::memcpy(&number, value, sizeof(number));
        return number;
    }
    case Kind::UInt32: return *static_cast<const uint32_t*>(value);
    case Kind::Int64: return *static_cast<const int64_t*>(value);
    case Kind::UInt64: return static_cast<long long>(*static_cast<const uint64_t*>(value));
    default: throw std::logic_error(name + " is no whole number");
    }
}

void Type::SetInteger(void* value, long long number) const {
    switch (kind) {
    case Kind::Int32: *static_cast<int32_t*>(value) = static_cast<int32_t>(number); return;
    case Kind::Enum: {
        auto number32 = static_cast<int32_t>(number);
        std::memcpy(value, &number32, sizeof(number32));
        return;
    }
    case Kind::UInt32: *static_cast<uint32_t*>(value) = static_cast<uint32_t>(number); return;
    case Kind::Int64: *static_cast<int64_t*>(value) = number; return;
    case Kind::UInt64: *static_cast<uint64_t*>(value) = static_cast<uint64_t>(number); return;
    default: throw std::logic_error(name + " is no whole number");
    }
}

std::shared_ptr<void> Shared(void* value, void (*destroy)(void*)) {
    return {value, destroy};
}

#define ENGINE_DEFINE_TYPE(T, KIND)                                                                          \
    template <>                                                                                              \
    const Type& TypeOf<T>() {                                                                                \
        static const Type type = BasicType<T>(Type::Kind::KIND, #T);                                         \
        return type;                                                                                         \
    }
ENGINE_PLAIN_TYPES(ENGINE_DEFINE_TYPE)

std::string ReadableName(const char* mangledName) {
    int status = 0;
    char* demangledName = abi::__cxa_demangle(mangledName, nullptr, nullptr, &status);
    std::string fullName = status == 0 ? demangledName : mangledName;
    std::free(demangledName);
    size_t scopeSeparator = fullName.rfind("::", fullName.find('<')); // ignores those in template arguments
    return scopeSeparator == std::string::npos ? fullName : fullName.substr(scopeSeparator + 2);
}

} // namespace engine
