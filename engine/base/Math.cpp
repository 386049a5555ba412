#include "engine/base/Math.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>

#include <glm/geometric.hpp>

namespace engine {

namespace {
constexpr float kDegreesPerRadian = 57.29577951308232f;
constexpr float kMinLength = 1e-5f;

float WrapAngle(float degrees) {
    float angle = std::fmod(degrees, 360.0f);
    if (angle < 0) angle += 360.0f;
    return angle >= 359.9999f || angle < 0.00001f ? 0.0f : angle;
}
} // namespace

Rect Rect::With(const Rect& other) const {
    return Between(glm::min(Min(), other.Min()), glm::max(Max(), other.Max()));
}

Rect Rect::Common(const Rect& other) const {
    const Vector2 min = glm::max(Min(), other.Min());
    return Between(min, glm::max(min, glm::min(Max(), other.Max())));
}

Vector3 Normalized(Vector3 v) {
    float length = glm::length(v);
    return length > kMinLength ? v / length : Vector3(0);
}

Vector2 Normalized(Vector2 v) {
    float length = glm::length(v);
    return length > kMinLength ? v / length : Vector2(0);
}

Quaternion AngleAxis(float degrees, Vector3 axis) {
    return glm::angleAxis(degrees / kDegreesPerRadian, Normalized(axis));
}

Quaternion FromEuler(Vector3 degrees) {
    return AngleAxis(degrees.y, kUp) * AngleAxis(degrees.x, kRight) * AngleAxis(degrees.z, kForward);
}

Vector3 ToEuler(Quaternion q) {
    q = Normalized(q);
    // Calculated from the matrix of yaw * pitch * roll. When looking straight up or down, roll counts as yaw.
    glm::mat3 m = glm::mat3_cast(q);
    float pitchSine = std::clamp(-m[2][1], -1.0f, 1.0f);
    float pitch = std::asin(pitchSine), yaw, roll;
    if (std::abs(pitchSine) < 0.99999f) {
        yaw = std::atan2(m[2][0], m[2][2]);
        roll = std::atan2(m[0][1], m[1][1]);
    } else {
        yaw = std::atan2(-m[0][2], m[0][0]);
        roll = 0;
    }
    return {WrapAngle(pitch * kDegreesPerRadian), WrapAngle(yaw * kDegreesPerRadian),
            WrapAngle(roll * kDegreesPerRadian)};
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
    Vector3 z = Normalized(forward);
    if (z == Vector3(0)) return kIdentity;
    Vector3 x = Normalized(glm::cross(up, z));
    if (x == Vector3(0)) x = Normalized(glm::cross(std::abs(z.y) > 0.9f ? kForward * -z.y : kUp, z));
    return glm::normalize(glm::quat_cast(glm::mat3(x, glm::cross(z, x), z)));
}

Quaternion Normalized(Quaternion q) {
    float length = glm::length(q);
    return length > 0 ? q / length : kIdentity;
}

Quaternion Slerp(Quaternion from, Quaternion to, float t) {
    return glm::slerp(Normalized(from), Normalized(to), Clamp01(t));
}

Quaternion Nlerp(Quaternion from, Quaternion to, float t) {
    t = Clamp01(t);
    if (glm::dot(from, to) < 0) to = -to;
    return Normalized(from * (1 - t) + to * t);
}

float Angle(Vector3 a, Vector3 b) {
    float lengthProduct = std::sqrt(glm::dot(a, a) * glm::dot(b, b));
    if (lengthProduct < 1e-15f) return 0;
    return std::acos(std::clamp(glm::dot(a, b) / lengthProduct, -1.0f, 1.0f)) * kDegreesPerRadian;
}

float Angle(Quaternion a, Quaternion b) {
    float cosine = std::min(std::abs(glm::dot(Normalized(a), Normalized(b))), 1.0f);
    return cosine > 0.999999f ? 0 : 2 * std::acos(cosine) * kDegreesPerRadian;
}

float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}

uint8_t ToByte(float fraction) {
    return static_cast<uint8_t>(Clamp01(fraction) * 255 + 0.5f);
}
float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}
Vector2 Lerp(Vector2 from, Vector2 to, float t) {
    return from + (to - from) * Clamp01(t);
}
Vector3 Lerp(Vector3 from, Vector3 to, float t) {
    return from + (to - from) * Clamp01(t);
}
Color Lerp(Color from, Color to, float t) {
    return {Lerp(from.r, to.r, t), Lerp(from.g, to.g, t), Lerp(from.b, to.b, t), Lerp(from.a, to.a, t)};
}

long long RoundHalfEven(double value) {
    return static_cast<long long>(std::nearbyint(value));
}

Matrix4 Placement(Vector3 position, Quaternion rotation, Vector3 scale) {
    Matrix4 m = glm::mat4_cast(rotation);
    m[0] *= scale.x;
    m[1] *= scale.y;
    m[2] *= scale.z;
    m[3] = Vector4(position, 1);
    return m;
}

bool ParseColor(const char* text, Color& color) {
    if (*text == '#') ++text;
    size_t digitCount = std::strlen(text);
    if ((digitCount != 6 && digitCount != 8) || std::strspn(text, "0123456789abcdefABCDEF") != digitCount)
        return false;
    unsigned long rgba = std::strtoul(text, nullptr, 16);
    if (digitCount == 6) rgba = rgba << 8 | 0xFF;
    auto channel = [rgba](int shift) { return static_cast<float>(rgba >> shift & 0xFF) / 255.0f; };
    color = {channel(24), channel(16), channel(8), channel(0)};
    return true;
}

} // namespace engine
