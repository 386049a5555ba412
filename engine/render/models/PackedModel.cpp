#include "engine/render/models/PackedModel.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <type_traits>

#include "engine/render/models/Model.h"

namespace engine {

namespace {

template <class T>
concept Plain = std::is_trivially_copyable_v<T>;

using Colours = std::vector<std::array<uint8_t, 4>>;

constexpr double kRotationUnit = 32767; // a stored rotation has whole numbers, and this one means 1

} // namespace

class PackedModel::Writer {
  public:
    std::string bytes{kMark};

    template <Plain T>
    void operator()(const T& value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    void operator()(const std::string& text) { WritePlainList(text); }
    template <class T>
    void operator()(const std::vector<T>& list) {
        if constexpr (Plain<T>) {
            WritePlainList(list);
        } else {
            (*this)(static_cast<uint32_t>(list.size()));
            for (const T& item : list) (*this)(item);
        }
    }
    template <class A, class B>
    void operator()(const std::pair<A, B>& pair) {
        (*this)(pair.first);
        (*this)(pair.second);
    }
    template <class T, class F>
    void TransferItems(const std::vector<T>& list, F&& writeItem) {
        (*this)(static_cast<uint32_t>(list.size()));
        for (const T& item : list) writeItem(const_cast<T&>(item));
    }

    // ---- These take fewer bytes in the file than in memory ----
    void TransferIndices(const std::vector<uint32_t>& indices, size_t vertexCount) {
        if (vertexCount > 0xFFFF) return (*this)(indices);
        (*this)(std::vector<uint16_t>(indices.begin(), indices.end()));
    }
    void TransferColors(const std::vector<Color>& colors) {
        Colours packedColors;
        for (const Color& c : colors)
            packedColors.push_back({ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)});
        (*this)(packedColors);
    }
    void TransferBones(const std::vector<Mesh::Bones>& bones) {
        std::vector<std::array<uint8_t, 8>> packedBones;
        for (const Mesh::Bones& vertexBones : bones) {
            auto& packedVertex = packedBones.emplace_back();
            for (size_t i = 0; i < 4; ++i) {
                packedVertex[i] = static_cast<uint8_t>(vertexBones.joint[i]);
                packedVertex[i + 4] = ToByte(vertexBones.weight[i]);
            }
        }
        (*this)(packedBones);
    }
    void TransferRotations(const std::vector<Quaternion>& rotations) {
        std::vector<std::array<int16_t, 4>> packedRotations;
        for (const Quaternion& rotation : rotations) {
            auto& packedRotation = packedRotations.emplace_back();
            for (int i = 0; i < 4; ++i)
                packedRotation[static_cast<size_t>(i)] =
                    static_cast<int16_t>(std::lround(std::clamp(rotation[i], -1.0f, 1.0f) * kRotationUnit));
        }
        (*this)(packedRotations);
    }
    // Most channels of a clip have the same key times. A repeated list is stored as one byte.
    void TransferKeyTimes(const std::vector<float>& times) {
        const bool isRepeated = times == lastKeyTimes_;
        (*this)(isRepeated);
        if (!isRepeated) (*this)(lastKeyTimes_ = times);
    }
    void TransferImage(const std::shared_ptr<Texture>& texture) {
        (*this)(texture ? texture->Pixels().Qoi() : std::string());
    }

  private:
    template <class Items>
    void WritePlainList(const Items& list) {
        (*this)(static_cast<uint32_t>(list.size()));
        bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(*list.data()));
    }
    std::vector<float> lastKeyTimes_;
};

class PackedModel::Reader {
  public:
    explicit Reader(std::string_view fileBytes) : unreadBytes_(fileBytes.substr(kMark.size())) {}

    template <Plain T>
    void operator()(T& value) {
        std::memcpy(&value, TakeBytes(sizeof(T)), sizeof(T));
    }
    void operator()(std::string& text) { ReadPlainList(text); }
    template <class T>
    void operator()(std::vector<T>& list) {
        if constexpr (Plain<T>)
            ReadPlainList(list);
        else
            TransferItems(list, [this](T& item) { (*this)(item); });
    }
    template <class A, class B>
    void operator()(std::pair<A, B>& pair) {
        (*this)(pair.first);
        (*this)(pair.second);
    }
    template <class T, class F>
    void TransferItems(std::vector<T>& list, F&& readItem) {
        list.resize(ReadCount(1));
        for (T& item : list) readItem(item);
    }

    void TransferIndices(std::vector<uint32_t>& indices, size_t vertexCount) {
        if (vertexCount > 0xFFFF) return (*this)(indices);
        std::vector<uint16_t> shortIndices;
        (*this)(shortIndices);
        indices.assign(shortIndices.begin(), shortIndices.end());
    }
    void TransferColors(std::vector<Color>& colors) {
        Colours packedColors;
        (*this)(packedColors);
        colors.reserve(packedColors.size());
        for (const auto& [r, g, b, a] : packedColors)
            colors.push_back({static_cast<float>(r) / 255, static_cast<float>(g) / 255,
                              static_cast<float>(b) / 255, static_cast<float>(a) / 255});
    }
    void TransferBones(std::vector<Mesh::Bones>& bones) {
        std::vector<std::array<uint8_t, 8>> packedBones;
        (*this)(packedBones);
        bones.resize(packedBones.size());
        for (size_t i = 0; i < bones.size(); ++i) {
            float weightSum = 0;
            for (size_t k = 0; k < 4; ++k) {
                bones[i].joint[k] = packedBones[i][k];
                weightSum += bones[i].weight[k] = static_cast<float>(packedBones[i][k + 4]) / 255;
            }
            for (float& weight : bones[i].weight) weight /= std::max(weightSum, 1e-6f);
        }
    }
    void TransferRotations(std::vector<Quaternion>& rotations) {
        std::vector<std::array<int16_t, 4>> packedRotations;
        (*this)(packedRotations);
        rotations.resize(packedRotations.size());
        for (size_t i = 0; i < packedRotations.size(); ++i)
            for (int k = 0; k < 4; ++k)
                rotations[i][k] =
                    static_cast<float>(packedRotations[i][static_cast<size_t>(k)] / kRotationUnit);
    }
    void TransferKeyTimes(std::vector<float>& times) {
        bool isRepeated = false;
        (*this)(isRepeated);
        if (!isRepeated) (*this)(lastKeyTimes_);
        times = lastKeyTimes_;
    }
    void TransferImage(std::shared_ptr<Texture>& texture) {
        std::string pictureFile;
        (*this)(pictureFile);
        if (!pictureFile.empty())
            texture = std::make_shared<Texture>(Picture::Read(pictureFile), Texture::Filter::Smooth,
                                                Texture::Wrap::Repeat);
    }

  private:
    const char* TakeBytes(size_t byteCount) {
        if (byteCount > unreadBytes_.size()) throw AssetError("the model ends too early");
        const char* bytes = unreadBytes_.data();
        unreadBytes_.remove_prefix(byteCount);
        return bytes;
    }
    // Reads the length of a list whose entries take at least `minEntrySize` bytes each.
    size_t ReadCount(size_t minEntrySize) {
        uint32_t count = 0;
        (*this)(count);
        if (count > unreadBytes_.size() / minEntrySize) throw AssetError("the model ends too early");
        return count;
    }
    template <class Items>
    void ReadPlainList(Items& list) {
        list.resize(ReadCount(sizeof(*list.data())));
        const size_t byteCount = list.size() * sizeof(*list.data());
        if (byteCount > 0) std::memcpy(list.data(), TakeBytes(byteCount), byteCount);
    }
    std::string_view unreadBytes_;
    std::vector<float> lastKeyTimes_;
};

template <class Archive>
void PackedModel::Serialize(Archive& archive, Model& model) {
    // Nodes refer to their materials by index.
    std::vector<std::shared_ptr<Material>> materials = model.materials_;
    auto serializeMaterials = [&](std::vector<std::shared_ptr<Material>>& nodeMaterials) {
        std::vector<uint32_t> materialIndices;
        for (const auto& material : nodeMaterials)
            materialIndices.push_back(
                static_cast<uint32_t>(std::ranges::find(materials, material) - materials.begin()));
        archive(materialIndices);
        nodeMaterials.clear();
        for (uint32_t materialIndex : materialIndices) {
            if (materialIndex >= materials.size())
                throw AssetError("there is no material " + std::to_string(materialIndex));
            nodeMaterials.push_back(materials[materialIndex]);
        }
    };
    for (const Model::Node& node : model.nodes_) // adds the materials that only nodes refer to
        for (const auto* nodeMaterials : {&node.materials, &node.instanceMaterials})
            for (const auto& material : *nodeMaterials)
                if (std::ranges::find(materials, material) == materials.end()) materials.push_back(material);
    auto modelMaterialCount = static_cast<uint32_t>(model.materials_.size());
    archive(modelMaterialCount);
    archive.TransferItems(materials, [&](std::shared_ptr<Material>& material) {
        std::string shaderName = material ? material->Shader() : "";
        archive(shaderName);
        if (!material) material = std::make_shared<Material>(shaderName);
        archive(material->name);
        archive(material->blended);
        archive(material->doubleSided);
        Color tint = material->Tint();
        archive(tint);
        if (tint != Color()) material->SetTint(tint);
        std::shared_ptr<Texture> texture = material->TextureOf("_MainTex");
        archive.TransferImage(texture);
        if (texture) material->SetTexture("_MainTex", texture);
        material->location = material->name;
    });
    model.materials_.assign(materials.begin(),
                            materials.begin() + std::min<size_t>(modelMaterialCount, materials.size()));

    archive.TransferItems(model.meshes_, [&](std::shared_ptr<Mesh>& mesh) {
        if (!mesh) mesh = std::make_shared<Mesh>();
        archive(mesh->name);
        archive(mesh->positions);
        archive(mesh->normals);
        archive(mesh->uvs);
        archive.TransferColors(mesh->colors);
        archive.TransferBones(mesh->bones);
        archive(mesh->wind);
        archive.TransferIndices(mesh->indices, mesh->positions.size());
        archive.TransferItems(mesh->parts, [&](Mesh::Part& part) {
            archive(part.firstIndex);
            archive(part.indexCount);
            archive(part.material);
        });
        archive(mesh->bindPoses);
        archive(mesh->boundsMin);
        archive(mesh->boundsMax);
        mesh->location = mesh->name;
    });

    archive.TransferItems(model.nodes_, [&](Model::Node& node) {
        archive(node.name);
        archive(node.parent);
        archive(node.position);
        archive(node.rotation);
        archive(node.scale);
        archive(node.mesh);
        archive(node.joints);
        serializeMaterials(node.materials);
        archive(node.extras);
        archive.TransferItems(node.instances,
                              [&](std::pair<int, std::shared_ptr<Instances>>& meshAndInstances) {
                                  if (!meshAndInstances.second)
                                      meshAndInstances.second = std::make_shared<Instances>();
                                  archive(meshAndInstances.first);
                                  archive(meshAndInstances.second->placements);
                              });
        serializeMaterials(node.instanceMaterials);
        archive(node.active);
        archive(node.hidden);
    });

    archive.TransferItems(model.clips_, [&](std::shared_ptr<AnimationClip>& clip) {
        if (!clip) clip = std::make_shared<AnimationClip>();
        archive(clip->name);
        archive(clip->length);
        archive(clip->loops);
        archive.TransferItems(clip->channels, [&](AnimationClip::Channel& channel) {
            archive(channel.node);
            archive.TransferKeyTimes(channel.positionTimes);
            archive(channel.positions);
            archive.TransferKeyTimes(channel.rotationTimes);
            archive.TransferRotations(channel.rotations);
            archive.TransferKeyTimes(channel.scaleTimes);
            archive(channel.scales);
        });
        clip->location = clip->name;
    });
}

// Checks all indices and lengths, because a damaged file can contain any.
void PackedModel::CheckIndices(const Model& model) {
    auto require = [](bool isValid, const std::string& itemName) {
        if (!isValid) throw AssetError("damaged model: " + itemName);
    };
    auto isValidIndex = [](int number, size_t count) {
        return number >= 0 && static_cast<size_t>(number) < count;
    };
    for (const auto& mesh : model.meshes_) {
        const size_t vertexCount = mesh->positions.size();
        for (size_t attributeCount :
             {mesh->normals.size(), mesh->uvs.size(), mesh->colors.size(), mesh->bones.size()})
            require(attributeCount == 0 || attributeCount == vertexCount, mesh->name);
        for (uint32_t index : mesh->indices) require(index < vertexCount, mesh->name);
        for (const Mesh::Part& part : mesh->parts)
            require(uint64_t{part.firstIndex} + part.indexCount <= mesh->indices.size(), mesh->name);
    }
    for (size_t i = 0; i < model.nodes_.size(); ++i) {
        const Model::Node& node = model.nodes_[i];
        require(node.parent >= -1 && node.parent < static_cast<int>(i), node.name);
        require(node.mesh == -1 || isValidIndex(node.mesh, model.meshes_.size()), node.name);
        require(node.instances.size() == node.instanceMaterials.size(), node.name);
        for (const auto& [meshIndex, instances] : node.instances)
            require(isValidIndex(meshIndex, model.meshes_.size()), node.name);
        for (int joint : node.joints) require(isValidIndex(joint, model.nodes_.size()), node.name);
        if (node.joints.empty()) continue;
        const Mesh& mesh = *model.meshes_[static_cast<size_t>(std::max(node.mesh, 0))];
        require(node.mesh >= 0 && mesh.bindPoses.size() == node.joints.size(), node.name);
        for (const Mesh::Bones& vertexBones : mesh.bones)
            for (int k = 0; k < 4; ++k)
                require(vertexBones.weight[k] <= 0 || vertexBones.joint[k] < node.joints.size(), node.name);
    }
    for (const auto& clip : model.clips_)
        for (const AnimationClip::Channel& channel : clip->channels)
            require(channel.positions.size() == channel.positionTimes.size() &&
                        channel.rotations.size() == channel.rotationTimes.size() &&
                        channel.scales.size() == channel.scaleTimes.size(),
                    clip->name);
}

std::string PackedModel::Write(const Model& model) {
    Writer writer;
    Serialize(writer, const_cast<Model&>(model)); // only a `Reader` changes the model
    return std::move(writer.bytes);
}

std::shared_ptr<Model> PackedModel::Read(std::string_view fileBytes) {
    auto model = std::make_shared<Model>();
    Reader reader(fileBytes);
    Serialize(reader, *model);
    CheckIndices(*model);
    return model;
}

} // namespace engine
