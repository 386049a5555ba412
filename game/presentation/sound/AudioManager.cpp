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

Kept<float> KeptVolume(EAudioChannel channel) {
    return Kept<float>("AudioChannelVolume_" + ToText(channel), 1);
}
Kept<float> KeptVolume(EAudioLayer layer) {
    return Kept<float>("AudioLayerVolume_" + ToText(layer), 1);
}
Kept<bool> KeptMute(EAudioChannel channel) {
    return Kept<bool>("AudioChannelMute_" + ToText(channel));
}
Kept<bool> KeptMute(EAudioLayer layer) {
    return Kept<bool>("AudioLayerMute_" + ToText(layer));
}

} // namespace

AsyncProcess AudioManager::Init(AsyncProcess process) {
    process.Reset();
    ReadClipVolumes();
    root_ = Create("[Audio]");
    KeepAcrossScenes(root_);
    process.SetComplete();
    return process;
}

// ---- Playing ----

Ref<AudioPlayer> AudioManager::Play(EAudioChannel channel, EAudioLayer layer, const std::string& audioName,
                                    bool loop, float speed, bool releaseAsset) {
    GameDebug::Log("音频" + audioName);
    if (audioName == "huodechaopiao") { // the sound of money: once, even if several amounts arrive together
        constexpr double kApart = 0.5;
        if (lastMoneySound_ >= 0 && Time::realTime - lastMoneySound_ < kApart) return nullptr;
        lastMoneySound_ = Time::realTime;
    }
    return PlayAt(channel, layer, root_, audioName, loop, false, speed, releaseAsset, 500);
}

Ref<AudioPlayer> AudioManager::PlayAt(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> place,
                                      const std::string& audioName, bool loop, bool is3D, float speed,
                                      bool releaseAsset, float distance) {
    if (audioName.empty() || !root_) return nullptr;
    auto& assets = AssetKit::ResMgr::Instance();
    const std::string path = "Audio/" + audioName;
    auto clip =
        releaseAsset ? assets.LoadAssets<SoundClip>(path) : assets.LoadAssetsIgnoreRelease<SoundClip>(path);
    if (!clip) return nullptr;
    Ref<AudioPlayer> player = Spawn(channel, layer);
    player->transform->SetPosition(place->transform->Position());
    player->audioSource->placed = is3D;
    player->audioSource->greatestDistance = distance;
    player->Play(clip, loop, speed);
    return player;
}

Ref<AudioPlayer> AudioManager::PlayFollow(EAudioChannel channel, EAudioLayer layer, Ref<SceneObject> parent,
                                          const std::string& audioName, bool loop, bool is3D, float speed) {
    constexpr float kReach = 500;
    Ref<AudioPlayer> player = PlayAt(channel, layer, parent, audioName, loop, is3D, speed, true, kReach);
    if (player) player->object->SetParent(parent);
    return player;
}

// Returns the `AudioPlayer` that became idle last, or a new one.
Ref<AudioPlayer> AudioManager::Spawn(EAudioChannel channel, EAudioLayer layer) {
    auto fits = [=](const Ref<AudioPlayer>& each) {
        return each && each->Channel == channel && each->Layer == layer;
    };
    Ref<AudioPlayer> player;
    if (auto found = std::find_if(idle_.rbegin(), idle_.rend(), fits); found != idle_.rend()) {
        player = *found;
        idle_.erase(std::next(found).base());
        // It may still be a child of the object that it followed.
        if (player->object->Parent() != root_.Get()) player->object->SetParent(root_);
    } else {
        player = Create(FormatText("AudioSource_{0}_{1}", channel, layer), root_)->Add<AudioPlayer>();
        player->audioSource = player->object->Add<SoundSource>();
        player->Channel = channel;
        player->Layer = layer;
    }
    player->audioSource->background = channel == EAudioChannel::Music;
    player->mule = 1;
    player->object->SetActive(true);
    playing_.push_back(player);
    return player;
}

void AudioManager::OnPlayEnd(Ref<AudioPlayer> player) {
    if (!player || std::erase(playing_, player) == 0) return;
    player->end_.Cancel();
    player->object->SetActive(false); // this also stops its sound
    idle_.push_back(player);
}

void AudioManager::RemoveAudio(Ref<AudioPlayer> player) {
    for (auto* list : {&playing_, &idle_})
        std::erase_if(*list, [&player](const auto& each) { return !each || each == player; });
}

// ---- Many at once ----

// Iterates over a copy, because `change` may remove the sound from the list.
template <class Kind, class F>
void AudioManager::EachPlaying(Kind AudioPlayer::* kind, Kind wanted, F&& change) {
    for (const Ref<AudioPlayer>& player : std::vector(playing_))
        if (player && (*player).*kind == wanted) change(*player);
}

void AudioManager::StopChannel(EAudioChannel channel) {
    GameDebug::Log("关闭音乐", channel);
    EachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.Stop(); });
}
void AudioManager::StopLayer(EAudioLayer layer) {
    GameDebug::Log("关闭音乐", layer);
    EachPlaying(&AudioPlayer::Layer, layer, [](AudioPlayer& player) { player.Stop(); });
}

void AudioManager::PauseChannel(EAudioChannel channel) {
    GameDebug::Log("关闭音乐", channel);
    EachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.Puase(); });
}
void AudioManager::ContinueChannel(EAudioChannel channel) {
    GameDebug::Log("关闭音乐", channel);
    EachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.ContinuePlay(); });
}

void AudioManager::SetChannelVolume(EAudioChannel channel, float volume) {
    KeptVolume(channel) = volume;
    EachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.ApplyVolume(); });
}
void AudioManager::SetLayerVolume(EAudioLayer layer, float volume) {
    KeptVolume(layer) = volume;
    EachPlaying(&AudioPlayer::Layer, layer, [](AudioPlayer& player) { player.ApplyVolume(); });
}

void AudioManager::MuteChannel(EAudioChannel channel, bool mute) {
    KeptMute(channel) = mute;
    EachPlaying(&AudioPlayer::Channel, channel, [](AudioPlayer& player) { player.ApplyMute(); });
    Preferences().FlushInBackground();
}
void AudioManager::MuteLayer(EAudioLayer layer, bool mute) {
    KeptMute(layer) = mute;
    EachPlaying(&AudioPlayer::Layer, layer, [](AudioPlayer& player) { player.ApplyMute(); });
    Preferences().FlushInBackground();
}

float AudioManager::GetChannelVolume(EAudioChannel channel) const {
    return KeptVolume(channel);
}
float AudioManager::GetLayerVolume(EAudioLayer layer) const {
    return KeptVolume(layer);
}
bool AudioManager::GetMute(EAudioChannel channel) const {
    return KeptMute(channel);
}
bool AudioManager::GetMute(EAudioLayer layer) const {
    return KeptMute(layer);
}

void AudioManager::Switch(bool music, bool effects) {
    GameDebug::Log("音效0");
    SetChannelVolume(EAudioChannel::Music, music);
    SetChannelVolume(EAudioChannel::Voice, music);
    SetChannelVolume(EAudioChannel::Effect, effects);
    OnSwitched.Raise();
}

// ---- Single clips ----

void AudioManager::ReadClipVolumes() {
    const char* place = "GameAudioVolumeEditorData";
    auto file = Assets::LoadBuiltIn<TextAsset>(place);
    if (!file) return;
    AudioEditorJsonInfo list;
    for (const std::string& fault : FromJson(file->text, list)) Log::Error(std::string(place) + ":" + fault);
    for (const auto& [name, volume] : list.info) clipVolumes_.try_emplace(name, Util::ToFloat(volume));
}

float AudioManager::GetClipVolume(const std::string& clip) const {
    auto found = clipVolumes_.find(clip);
    return found == clipVolumes_.end() ? 1 : found->second;
}

void PlayUISound(const std::string& audioName, bool loop) {
    AudioManager::Instance().Play(EAudioChannel::Effect, EAudioLayer::UI_Effect, audioName, loop);
}

} // namespace game
