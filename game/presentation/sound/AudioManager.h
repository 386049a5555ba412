// Plays the game's sounds, by the name of their clip below "Audio/":
//
//     PlayUISound("getGold");
//     AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::Gun, "Rifle_Fire_1");
//
// A sound belongs to a channel, which the player's switches for music and effects turn down, and to a layer
// in it, so that a whole kind of sounds can be ended at once.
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

    // None for an empty name or a missing clip, and before `Init`. `speed` changes the tone, too. With
    // `releaseAsset` the clip may be unloaded when it is silent.
    Ref<AudioPlayer> Play(EAudioChannel channel, EAudioLayer layer, const std::string& audioName,
                          bool loop = false, float speed = 1, bool releaseAsset = true);
    // From where `place` is at that moment; `is3D`: fainter with the way to it, silent from `distance` on.
    Ref<AudioPlayer> PlayAt(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> place,
                            const std::string& audioName, bool loop, bool is3D, float speed,
                            bool releaseAsset, float distance);
    // Goes along with `parent`, and ends with it.
    Ref<AudioPlayer> PlayFollow(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> parent,
                                const std::string& audioName, bool loop = false, bool is3D = true,
                                float speed = 1);

    void OnPlayEnd(Ref<AudioPlayer> player); // ends it; another sound takes it next
    void StopChannel(EAudioChannel channel);
    void StopLayer(EAudioLayer layer);
    void PauseChannel(EAudioChannel channel);
    void ContinueChannel(EAudioChannel channel);

    void Switch(bool music, bool effects); // as the player has them
    engine::Event<> OnSwitched;            // he has turned one on or off

    // All of these are kept from run to run, and reach the sounds that play.
    void SetChannelVolume(EAudioChannel channel, float volume);
    void SetLayerVolume(EAudioLayer layer, float volume);
    void MuteChannel(EAudioChannel channel, bool mute);
    void MuteLayer(EAudioLayer layer, bool mute);
    float GetChannelVolume(EAudioChannel channel) const;
    float GetLayerVolume(EAudioLayer layer) const;
    bool GetMute(EAudioChannel channel) const;
    bool GetMute(EAudioLayer layer) const;

    float GetClipVolume(const std::string& clip) const; // 1 unless the sounds' own list says otherwise

  private:
    friend class AudioPlayer;
    void RemoveAudio(Ref<AudioPlayer> player); // it is being destroyed
    void ReadClipVolumes();
    Ref<AudioPlayer> Spawn(EAudioChannel channel, EAudioLayer layer);
    template <class Kind, class F>
    void EachPlaying(Kind AudioPlayer::* kind, Kind wanted, F&& change);

    Ref<SceneObject> root_;
    std::vector<Ref<AudioPlayer>> playing_, idle_;
    std::unordered_map<std::string, float> clipVolumes_;
    double lastCash_ = -1; // when money was last heard
};

// What buttons, windows and prizes sound like.
void PlayUISound(const std::string& audioName, bool loop = false);

} // namespace game
