// Plays post-processing effects on cameras, one at a time:
//
//     CameraController::Instance().Register(std::make_unique<Bloom>());
//     CameraController::Instance().Play(PostProcessID::Bloom, {0.4f, 3.0f}, camera);
//
// The game itself plays none of them, only `tools/proving` does.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/ObjectTree.h"
#include "engine/render/Camera.h"
#include "engine/render/pictures/CameraPicture.h"
#include "engine/scene/World.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/presentation/camera/PostProcessing.h"

namespace game {

class CameraController : public Singleton<CameraController> {
  public:
    AsyncLoadProcess Init(AsyncLoadProcess process) {
        process.SetComplete();
        return process;
    }

    std::map<PostProcessID, std::unique_ptr<PostProcessingBase>> m_effDic;
    std::map<std::string, std::shared_ptr<ObjectTree>> m_prefab; // camera templates by name
    std::map<std::string, Ref<GameCamera>> cameraList;           // by the names of their objects
    PostProcessingBase* currentEffect = nullptr;
    bool isPlaying = false;

    void Register(std::unique_ptr<PostProcessingBase> effect) { m_effDic[effect->name] = std::move(effect); }

    // Ignored while another effect plays.
    void Play(PostProcessID effect, const EffectArgs& args, const std::vector<Ref<GameCamera>>& cameras);
    void Play(PostProcessID effect, const EffectArgs& args, const Ref<GameCamera>& camera);
    void Play(PostProcessID effect, const EffectArgs& args, const std::vector<std::string>& cameraNames);
    void Play(PostProcessID effect, const EffectArgs& args, const std::string& cameraName);
    void Stop();
    void Stop(const PostProcessingBase& effect); // does nothing if another effect is playing
    void ClearEffect();
    void OnRenderImage(RenderTexture& source);

    template <class T>
    Ref<T> GetCameraPrefab(const std::string& name, const Ref<SceneObject>& parent) {
        const auto found = m_prefab.find(name);
        return found == m_prefab.end() ? nullptr : Instantiate(found->second, parent)->template Get<T>();
    }
    template <class T>
    Ref<T> GetCameraPrefab(const std::string& name, Vector3 position) {
        const Ref<T> newCamera = GetCameraPrefab<T>(name, nullptr);
        if (newCamera)
            newCamera->transform->SetPosition(position), newCamera->transform->SetRotation(kIdentity);
        return newCamera;
    }
    template <class T>
    T* GetPostProcessing(PostProcessID effect) const {
        const auto found = m_effDic.find(effect);
        return found == m_effDic.end() ? nullptr : dynamic_cast<T*>(found->second.get());
    }
};

// Sits on a camera on which effects can play. Enabled only while one plays; otherwise, it costs nothing.
class GameCamera : public Component {
  public:
    MaybeRef<Camera> camera; // null: the camera of the same object

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    REFLECT(GameCamera, Component, camera)

  private:
    void OnDrawn(Camera& drawnCamera);
    CameraPicture cameraPicture_;
};

} // namespace game
