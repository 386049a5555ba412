#include "engine/audio/SoundClip.h"

#include "engine/audio/VorbisReader.h"
#include "engine/base/Files.h"

namespace engine {

namespace {

std::shared_ptr<Asset> MakeSilence() {
    return SoundClip::Silence("", 0);
}

} // namespace

std::shared_ptr<SoundClip> SoundClip::Silence(std::string name, float length) {
    auto clip = std::make_shared<SoundClip>();
    clip->name = std::move(name);
    clip->length = length;
    return clip;
}

std::shared_ptr<Asset> SoundClip::Read(const AssetSource& source) {
    auto clip = std::make_shared<SoundClip>();
    clip->name = PlainName(source.location);
    clip->bytes = source.bytes;
    try {
        clip->length = static_cast<float>(VorbisReader(clip->bytes).Length());
    } catch (const std::runtime_error& error) {
        throw AssetError(error.what());
    }
    return clip;
}

REGISTER_ASSET(SoundClip, "sound", (".ogg"), &SoundClip::Read, &MakeSilence)

} // namespace engine
