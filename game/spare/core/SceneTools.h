// What Util lacks on scene objects: children, layers, pictures, and motion towards a target.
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
inline std::map<std::string, std::shared_ptr<Sprite>> Equipmenticon_dir, PVPActivity_dir;

// ---- Children and components ----
Ref<Transform> AddEmptyChild(Ref<Transform> parent, const std::string& name);
// "A/B" finds; a new one is called so.
Ref<Transform> FindOrNew(Ref<Transform> parent, const std::string& path);
void ClearChild(Ref<Transform> parent);                                            // at the end of the frame
void SetLayer(Ref<SceneObject> object, std::string_view layer, bool includeChild); // an unknown name: none
Ref<Component> AddOrGetComponent(Ref<SceneObject> object, const ComponentType& type);
template <class T>
Ref<T> GetOrAddComponent(Ref<SceneObject> object) {
    return object->GetOrAdd<T>();
}
inline void StopCoroutined(Ref<Component>, RoutineHandle routine) {
    routine.Stop();
}
void SetForceRebuildLayoutImmediate(Ref<SizeFitter> fitter); // and all below it

// ---- Pictures ----
// A PNG or JPEG; none when it is neither. It has the size of its file, whatever is asked for.
std::shared_ptr<Sprite> GetSprite(std::string_view file, int width = 0, int height = 0);
std::string GetByte(const Sprite& sprite); // the whole picture it was cut from, as PNG

// ---- On the way to a target ----
void DOLookAt(Ref<Transform> transform, Vector3 toward, Vector3 direction, float distance, float duation);

// This frame's part of a way; the last half metre is a leap. True, and nothing moves, once it is there.
bool StepTowards(Transform& self, Vector3 aim, float speed, bool timeScale);
// `complete` hears whether the target was reached: it or the traveller may be gone before.
void DoTarget(Ref<Transform> self, Ref<Transform> target, float speed, bool timeScale,
              std::function<void(bool)> complete, Vector3 offset = Vector3(0));

} // namespace SceneTools

namespace SceneTools {

std::shared_ptr<Material> GenerateMaterial(const std::string& shader); // none without such a shader
// Of what the camera sees at that distance: upper left, upper right, lower left, lower right.
std::array<Vector3, 4> GetCorners(const Camera& camera, float distance);

} // namespace SceneTools

} // namespace game
