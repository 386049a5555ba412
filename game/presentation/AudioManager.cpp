#include "game/presentation/AudioManager.h"

#include <algorithm>

#include "engine/audio/SoundClip.h"
#include "game/resources/ResMgr.h"

namespace game {

AsyncProcess AudioManager::Init(AsyncProcess process) {
    process.Reset();
    root_ = Create("[Audio]");
    KeepAcrossScenes(root_);
    process.SetComplete();
    return process;
}

Ref<SoundSource> AudioManager::Play(EAudioChannel channel, EAudioLayer layer, const std::string& clip, bool loop, float speed) {
    if (!root_ || clip.empty()) return nullptr;
    auto sound = AssetKit::ResMgr::Instance().LoadAssets<SoundClip>("Audio/" + clip);
    if (!sound) return nullptr;
    auto free = std::find_if(players_.begin(), players_.end(), [](const Player& player) { return !player.source->IsPlaying(); });
    if (free == players_.end())
        free = players_.insert(players_.end(), {Create("Player", root_)->Add<SoundSource>(), channel, layer});
    free->channel = channel;
    free->layer = layer;
    SoundSource& source = *free->source;
    source.Stop();
    source.clip = sound;
    source.loop = loop;
    source.pitch = speed;
    source.mute = muted_[static_cast<int>(channel)];
    source.Play();
    return free->source;
}

void AudioManager::StopChannel(EAudioChannel channel) {
    for (const Player& player : players_)
        if (player.channel == channel) player.source->Stop();
}

void AudioManager::StopLayer(EAudioLayer layer) {
    for (const Player& player : players_)
        if (player.layer == layer) player.source->Stop();
}

void AudioManager::MuteChannel(EAudioChannel channel, bool mute) {
    muted_[static_cast<int>(channel)] = mute;
    for (const Player& player : players_)
        if (player.channel == channel) player.source->mute = mute;
}

void AudioManager::OnPlayEnd(Ref<SoundSource> player) {
    if (player) player->Stop();
}

} // namespace game
