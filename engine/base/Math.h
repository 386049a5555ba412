// Vectors, rotations and colours as the whole game uses them: metres and degrees; x right, y up, z forward.
#pragma once

#include <array>
#include <cstdint>

#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat; // written (w, x, y, z) in constructors
using Matrix4 = glm::mat4;

struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0; // from the lower left corner
    static Rect Between(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }
    Vector2 Min() const { return {x, y}; }
    Vector2 Max() const { return {x + width, y + height}; }
    Vector2 Size() const { return {width, height}; }
    Vector2 Centre() const { return {x + width * 0.5f, y + height * 0.5f}; }
    std::array<Vector2, 4> Corners() const { return {Min(), {x + width, y}, Max(), {x, y + height}}; }
    bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
    Rect With(const Rect& other) const;   // the smallest one that contains both
    Rect Common(const Rect& other) const; // their overlap; its width or height is 0 if there is none
    bool operator==(const Rect&) const = default;
};

struct Ray {
    Vector3 origin{0}, direction{0, 0, 1};
    Vector3 At(float distance) const { return origin + direction * distance; }
};

constexpr Vector3 kForward{0, 0, 1};
constexpr Vector3 kUp{0, 1, 0};
constexpr Vector3 kRight{1, 0, 0};
constexpr Quaternion kIdentity{1, 0, 0, 0};

// Returns zero for vectors of length <= 1e-5.
Vector3 Normalized(Vector3 v);
Vector2 Normalized(Vector2 v);

// Euler angles are (pitch, yaw, roll), applied roll, then pitch, then yaw. Positive pitch looks down,
// positive yaw turns right.
Quaternion FromEuler(Vector3 degrees);
Vector3 ToEuler(Quaternion rotation); // each angle from 0 up to 360
Quaternion AngleAxis(float degrees, Vector3 axis);
// Looks along `forward`; the identity for a zero direction.
Quaternion LookRotation(Vector3 forward, Vector3 up = kUp);
// A rotation whose four parts are all 0 counts as the identity.
Quaternion Normalized(Quaternion rotation);
Quaternion Slerp(Quaternion from, Quaternion to, float t);
Quaternion Nlerp(Quaternion from, Quaternion to, float t);
float Angle(Vector3 a, Vector3 b);       // degrees, 0 to 180
float Angle(Quaternion a, Quaternion b); // degrees, 0 to 180

float Lerp(float from, float to, float t); // t is clamped to 0..1, as in those below
Vector2 Lerp(Vector2 from, Vector2 to, float t);
Vector3 Lerp(Vector3 from, Vector3 to, float t);
Color Lerp(Color from, Color to, float t);
float Clamp01(float value);
uint8_t ToByte(float fraction); // 0..1 becomes 0..255
// Half to even: 2.5 gives 2, 3.5 gives 4.
long long RoundHalfEven(double value);

Matrix4 Placement(Vector3 position, Quaternion rotation, Vector3 scale);

// Reads "#RRGGBB" or "#RRGGBBAA"; the "#" is optional. Returns false and keeps `color` for any other text.
bool ParseColor(const char* text, Color& color);

} // namespace engine
