// Plays the game's sounds by the names of their clips in "Audio/":
//
//     PlayUISound("getGold");
//     AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, "Rifle_Fire_1");
//
// Each sound belongs to a channel and a layer. The player's switches for music and effects act on channels.
// Layers group similar sounds, so that they can be stopped together.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/Event.h"
#include "game/core/AsyncLoadProcess.h"
#include "game/core/Singleton.h"
#include "game/presentation/sound/AudioPlayer.h"

namespace game {

class AudioManager : public Singleton<AudioManager> {
  public:
    AsyncProcess Init(AsyncProcess process);

    // Returns null if the name is empty, the clip is missing or `Init` hasn't run. `speed` also changes the
    // pitch. With `releaseAsset`, the clip may be unloaded after playing.
    Ref<AudioPlayer> Play(EAudioChannel channel, EAudioLayer layer, const std::string& audioName,
                          bool loop = false, float speed = 1, bool releaseAsset = true);
    // Plays at the current position of `emitter`. With `is3D`, the volume drops with distance, down to 0 at
    // `maxDistance` metres.
    Ref<AudioPlayer> PlayAt(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> emitter,
                            const std::string& audioName, bool loop, bool is3D, float speed,
                            bool releaseAsset, float maxDistance);
    // Moves with `parent`, and ends if `parent` is destroyed.
    Ref<AudioPlayer> PlayFollow(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> parent,
                                const std::string& audioName, bool loop = false, bool is3D = true,
                                float speed = 1);

    void OnPlayEnd(Ref<AudioPlayer> player); // stops the sound and keeps `player` for reuse
    void StopChannel(EAudioChannel channel);
    void StopLayer(EAudioLayer layer);
    void PauseChannel(EAudioChannel channel);
    void ContinueChannel(EAudioChannel channel);

    void Switch(bool isMusicOn, bool areEffectsOn); // the player's settings
    Event<> OnSwitched;                             // the player has turned music or effects on or off

    // All of these are saved on the device, and also apply to sounds that are playing.
    void SetChannelVolume(EAudioChannel channel, float volume);
    void SetLayerVolume(EAudioLayer layer, float volume);
    void MuteChannel(EAudioChannel channel, bool mute);
    void MuteLayer(EAudioLayer layer, bool mute);
    float GetChannelVolume(EAudioChannel channel) const;
    float GetLayerVolume(EAudioLayer layer) const;
    bool GetMute(EAudioChannel channel) const;
    bool GetMute(EAudioLayer layer) const;

    float GetClipVolume(const std::string& clipName) const; // 1 for clips without an entry in the volume list

  private:
    friend class AudioPlayer;
    void RemoveAudio(Ref<AudioPlayer> player); // called when `player` is destroyed
    void ReadClipVolumes();
    Ref<AudioPlayer> Spawn(EAudioChannel channel, EAudioLayer layer); // takes an idle player or creates one
    template <class Value, class Action>
    void ForEachPlaying(Value AudioPlayer::* member, Value value, Action&& action);

    Ref<SceneObject> audioRoot_;
    std::vector<Ref<AudioPlayer>> activePlayers_, idlePlayers_;
    std::unordered_map<std::string, float> clipVolumes_;
    double lastMoneySoundTime_ = -1; // in real time
};

// Plays a sound of buttons, windows or rewards.
void PlayUISound(const std::string& audioName, bool loop = false);

} // namespace game
