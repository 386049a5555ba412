// More functions for scene objects than `Util` has: children, layers, pictures, and motion towards a target.
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "engine/frame/Routine.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/layout/SizeFitter.h"
#include "game/core/Util.h"

namespace game {

namespace SceneTools {

inline constexpr Color FrameImageColor{144 / 255.0f, 144 / 255.0f, 144 / 255.0f, 1};
inline constexpr Color EnergyFrameImageRedColor{205 / 255.0f, 47 / 255.0f, 47 / 255.0f, 1};
inline constexpr Color EnergyFrameImageYellowColor{190 / 255.0f, 135 / 255.0f, 70 / 255.0f, 1};
// Sprites by name. Nothing fills these maps.
inline std::map<std::string, std::shared_ptr<Sprite>> Equipmenticon_dir, PVPActivity_dir;

// ---- Children and components ----
Ref<Transform> AddEmptyChild(Ref<Transform> parent, const std::string& name);
// Finds the child at a path such as "A/B". If there is none, creates a single child with the path as its
// name.
Ref<Transform> FindOrNew(Ref<Transform> parent, const std::string& path);
void ClearChild(Ref<Transform> parent); // takes effect at the end of the frame
void SetLayer(Ref<SceneObject> object, std::string_view layerName,
              bool includeChild); // ignores unknown layers
Ref<Component> AddOrGetComponent(Ref<SceneObject> object, const ComponentType& type);
template <class T>
Ref<T> GetOrAddComponent(Ref<SceneObject> object) {
    return object->GetOrAdd<T>();
}
inline void StopCoroutined(Ref<Component>, RoutineHandle routine) {
    routine.Stop();
}
void SetForceRebuildLayoutImmediate(Ref<SizeFitter> fitter); // also rebuilds all fitters below it

// ---- Pictures ----
// Decodes a PNG or JPEG file. Returns null if it is neither. The sprite has the picture's size; `width` and
// `height` are ignored.
std::shared_ptr<Sprite> GetSprite(std::string_view fileBytes, int width = 0, int height = 0);
std::string GetByte(const Sprite& sprite); // the whole picture that the sprite is a part of, as PNG

// ---- Motion towards a target ----
// Turns the object to look along `direction`, and moves it until `toward` is `distance` ahead of it.
// Takes `duation` seconds.
void DOLookAt(Ref<Transform> transform, Vector3 toward, Vector3 direction, float distance, float duation);

// Returns true if `mover` is within half a metre of `target`. Otherwise, moves it towards `target` for one
// frame; if less than half a metre would be left, moves it all the way.
bool StepTowards(Transform& mover, Vector3 target, float speed, bool isTimeScaled);
// Moves `self` to the target, frame by frame. Calls `onComplete(true)` once it is there, or
// `onComplete(false)` if either object is destroyed. With `timeScale`, slow motion also slows `self` down.
void DoTarget(Ref<Transform> self, Ref<Transform> target, float speed, bool timeScale,
              std::function<void(bool)> onComplete, Vector3 targetOffset = Vector3(0));

} // namespace SceneTools

namespace SceneTools {

std::shared_ptr<Material> GenerateMaterial(const std::string& shader); // null if there is no such shader
// Returns the corners of the camera's view at that distance: upper left, upper right, lower left, lower
// right.
std::array<Vector3, 4> GetCorners(const Camera& camera, float distance);

} // namespace SceneTools

} // namespace game
