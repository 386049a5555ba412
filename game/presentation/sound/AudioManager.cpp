#include "game/presentation/sound/AudioManager.h"

#include <algorithm>

#include "engine/audio/SoundClip.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"
#include "engine/services/Preferences.h"
#include "game/core/GameDebug.h"
#include "game/core/Kept.h"
#include "game/core/Util.h"
#include "game/resources/ResMgr.h"

namespace game {

namespace {

// The built-in list of clip volumes, which makes some clips louder or quieter than recorded.
struct AudioEditorJsonItemInfo {
    std::string AudioName, AudioVolume;
    REFLECT(AudioEditorJsonItemInfo, void, AudioName, AudioVolume)
};
struct AudioEditorJsonInfo {
    std::vector<AudioEditorJsonItemInfo> info;
    REFLECT(AudioEditorJsonInfo, void, info)
};

Kept<float> VolumeSetting(EAudioChannel channel) {
    return Kept<float>("AudioChannelVolume_" + ToText(channel), 1);
}
Kept<float> VolumeSetting(EAudioLayer layer) {
    return Kept<float>("AudioLayerVolume_" + ToText(layer), 1);
}
Kept<bool> MuteSetting(EAudioChannel channel) {
    return Kept<bool>("AudioChannelMute_" + ToText(channel));
}
Kept<bool> MuteSetting(EAudioLayer layer) {
    return Kept<bool>("AudioLayerMute_" + ToText(layer));
}

} // namespace

AsyncProcess AudioManager::Init(AsyncProcess process) {
    process.Reset();
    ReadClipVolumes();
    audioRoot_ = Create("[Audio]");
    KeepAcrossScenes(audioRoot_);
    process.SetComplete();
    return process;
}

// ---- Playing ----

Ref<AudioPlayer> AudioManager::Play(EAudioChannel channel, EAudioLayer layer, const std::string& audioName,
                                    bool loop, float speed, bool releaseAsset) {
    GameDebug::Log("音频" + audioName);
    if (audioName == "huodechaopiao") { // the sound of money: once, even if several amounts arrive together
        constexpr double kMinInterval = 0.5;
        if (lastMoneySoundTime_ >= 0 && Time::realTime - lastMoneySoundTime_ < kMinInterval) return nullptr;
        lastMoneySoundTime_ = Time::realTime;
    }
    return PlayAt(channel, layer, audioRoot_, audioName, loop, false, speed, releaseAsset, 500);
}

Ref<AudioPlayer> AudioManager::PlayAt(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> emitter,
                                      const std::string& audioName, bool loop, bool is3D, float speed,
                                      bool releaseAsset, float maxDistance) {
    if (audioName.empty() || !audioRoot_) return nullptr;
    auto& assets = AssetKit::ResMgr::Instance();
    const std::string path = "Audio/" + audioName;
    auto clip =
        releaseAsset ? assets.LoadAssets<SoundClip>(path) : assets.LoadAssetsIgnoreRelease<SoundClip>(path);
    if (!clip) return nullptr;
    Ref<AudioPlayer> player = Spawn(channel, layer);
    player->transform->SetPosition(emitter->transform->Position());
    player->audioSource->placed = is3D;
    player->audioSource->greatestDistance = maxDistance;
    player->Play(clip, loop, speed);
    return player;
}

Ref<AudioPlayer> AudioManager::PlayFollow(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> parent,
                                          const std::string& audioName, bool loop, bool is3D, float speed) {
    constexpr float kAudibleDistance = 500;
    Ref<AudioPlayer> player =
        PlayAt(channel, layer, parent, audioName, loop, is3D, speed, true, kAudibleDistance);
    if (player) player->object->SetParent(parent);
    return player;
}

// Returns the `AudioPlayer` that became idle last, or a new one.
Ref<AudioPlayer> AudioManager::Spawn(EAudioChannel channel, EAudioLayer layer) {
    auto isMatching = [=](const Ref<AudioPlayer>& each) {
        return each && each->Channel == channel && each->Layer == layer;
    };
    Ref<AudioPlayer> player;
    if (auto found = std::find_if(idlePlayers_.rbegin(), idlePlayers_.rend(), isMatching);
        found != idlePlayers_.rend()) {
        player = *found;
        idlePlayers_.erase(std::next(found).base());
        // It may still be a child of the object that it followed.
        if (player->object->Parent() != audioRoot_.Get()) player->object->SetParent(audioRoot_);
    } else {
        player = Create(FormatText("AudioSource_{0}_{1}", channel, layer), audioRoot_)->Add<AudioPlayer>();
        player->audioSource = player->object->Add<SoundSource>();
        player->Channel = channel;
        player->Layer = layer;
    }
    player->audioSource->background = channel == EAudioChannel::Music;
    player->mule = 1;
    player->object->SetActive(true);
    activePlayers_.push_back(player);
    return player;
}

void AudioManager::OnPlayEnd(Ref<AudioPlayer> player) {
    if (!player || std::erase(activePlayers_, player) == 0) return;
    player->endTimer_.Cancel();
    player->object->SetActive(false); // this also stops its sound
    idlePlayers_.push_back(player);
}

void AudioManager::RemoveAudio(Ref<AudioPlayer> player) {
    for (auto* list : {&activePlayers_, &idlePlayers_})
        std::erase_if(*list, [&player](const auto& each) { return !each || each == player; });
}

// ---- Many at once ----

// Iterates over a copy, because `action` may remove the sound from the list.
template <class Value, class Action>
void AudioManager::ForEachPlaying(Value AudioPlayer::* member, Value value, Action&& action) {
    for (const Ref<AudioPlayer>& player : std::vector(activePlayers_))
        if (player && (*player).*member == value) action(*player);
}

void AudioManager::StopChannel(EAudioChannel channel) {
    GameDebug::Log("关闭音乐", channel);
    ForEachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.Stop(); });
}
void AudioManager::StopLayer(EAudioLayer layer) {
    GameDebug::Log("关闭音乐", layer);
    ForEachPlaying(&AudioPlayer::Layer, layer, [](AudioPlayer& player) { player.Stop(); });
}

void AudioManager::PauseChannel(EAudioChannel channel) {
    GameDebug::Log("关闭音乐", channel);
    ForEachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.Puase(); });
}
void AudioManager::ContinueChannel(EAudioChannel channel) {
    GameDebug::Log("关闭音乐", channel);
    ForEachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.ContinuePlay(); });
}

void AudioManager::SetChannelVolume(EAudioChannel channel, float volume) {
    VolumeSetting(channel) = volume;
    ForEachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.ApplyVolume(); });
}
void AudioManager::SetLayerVolume(EAudioLayer layer, float volume) {
    VolumeSetting(layer) = volume;
    ForEachPlaying(&AudioPlayer::Layer, layer, [](AudioPlayer& player) { player.ApplyVolume(); });
}

void AudioManager::MuteChannel(EAudioChannel channel, bool mute) {
    MuteSetting(channel) = mute;
    ForEachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.ApplyMute(); });
    Preferences().FlushInBackground();
}
void AudioManager::MuteLayer(EAudioLayer layer, bool mute) {
    MuteSetting(layer) = mute;
    ForEachPlaying(&AudioPlayer::Layer, layer, [](AudioPlayer& player) { player.ApplyMute(); });
    Preferences().FlushInBackground();
}

float AudioManager::GetChannelVolume(EAudioChannel channel) const {
    return VolumeSetting(channel);
}
float AudioManager::GetLayerVolume(EAudioLayer layer) const {
    return VolumeSetting(layer);
}
bool AudioManager::GetMute(EAudioChannel channel) const {
    return MuteSetting(channel);
}
bool AudioManager::GetMute(EAudioLayer layer) const {
    return MuteSetting(layer);
}

void AudioManager::Switch(bool isMusicOn, bool areEffectsOn) {
    GameDebug::Log("音效0");
    SetChannelVolume(EAudioChannel::Music, isMusicOn);
    SetChannelVolume(EAudioChannel::Voice, isMusicOn);
    SetChannelVolume(EAudioChannel::Effect, areEffectsOn);
    OnSwitched.Raise();
}

// ---- Single clips ----

void AudioManager::ReadClipVolumes() {
    const char* path = "GameAudioVolumeEditorData";
    auto file = Assets::LoadBuiltIn<TextAsset>(path);
    if (!file) return;
    AudioEditorJsonInfo volumeList;
    for (const std::string& error : FromJson(file->text, volumeList))
        Log::Error(std::string(path) + ":" + error);
    for (const auto& [name, volume] : volumeList.info) clipVolumes_.try_emplace(name, Util::ToFloat(volume));
}

float AudioManager::GetClipVolume(const std::string& clipName) const {
    auto found = clipVolumes_.find(clipName);
    return found == clipVolumes_.end() ? 1 : found->second;
}

void PlayUISound(const std::string& audioName, bool loop) {
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, audioName, loop);
}

} // namespace game
