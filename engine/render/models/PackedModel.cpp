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

constexpr double kWhole = 32767; // a stored rotation has whole numbers, and this one means 1

} // namespace

class PackedModel::Writer {
  public:
    std::string bytes{kMark};

    template <Plain T>
    void operator()(const T& value) {
        bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    void operator()(const std::string& text) { List(text); }
    template <class T>
    void operator()(const std::vector<T>& list) {
        if constexpr (Plain<T>) {
            List(list);
        } else {
            (*this)(static_cast<uint32_t>(list.size()));
            for (const T& each : list) (*this)(each);
        }
    }
    template <class A, class B>
    void operator()(const std::pair<A, B>& both) {
        (*this)(both.first);
        (*this)(both.second);
    }
    template <class T, class F>
    void Each(const std::vector<T>& list, F&& pass) {
        (*this)(static_cast<uint32_t>(list.size()));
        for (const T& each : list) pass(const_cast<T&>(each));
    }

    // ---- These take fewer bytes in the file than in memory ----
    void Indices(const std::vector<uint32_t>& indices, size_t count) {
        if (count > 0xFFFF) return (*this)(indices);
        (*this)(std::vector<uint16_t>(indices.begin(), indices.end()));
    }
    void Colors(const std::vector<Color>& colors) {
        Colours small;
        for (const Color& c : colors) small.push_back({ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)});
        (*this)(small);
    }
    void Joints(const std::vector<Mesh::Bones>& bones) {
        std::vector<std::array<uint8_t, 8>> small;
        for (const Mesh::Bones& from : bones) {
            auto& to = small.emplace_back();
            for (size_t i = 0; i < 4; ++i) {
                to[i] = static_cast<uint8_t>(from.joint[i]);
                to[i + 4] = ToByte(from.weight[i]);
            }
        }
        (*this)(small);
    }
    void Rotations(const std::vector<Quaternion>& rotations) {
        std::vector<std::array<int16_t, 4>> small;
        for (const Quaternion& turn : rotations) {
            auto& to = small.emplace_back();
            for (int i = 0; i < 4; ++i)
                to[static_cast<size_t>(i)] =
                    static_cast<int16_t>(std::lround(std::clamp(turn[i], -1.0f, 1.0f) * kWhole));
        }
        (*this)(small);
    }
    // Most channels of a clip have the same key times. A repeated list is stored as one byte.
    void Times(const std::vector<float>& times) {
        const bool again = times == times_;
        (*this)(again);
        if (!again) (*this)(times_ = times);
    }
    void Image(const std::shared_ptr<Texture>& texture) {
        (*this)(texture ? texture->Pixels().Qoi() : std::string());
    }

  private:
    template <class Items>
    void List(const Items& list) {
        (*this)(static_cast<uint32_t>(list.size()));
        bytes.append(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(*list.data()));
    }
    std::vector<float> times_;
};

class PackedModel::Reader {
  public:
    explicit Reader(std::string_view file) : left_(file.substr(kMark.size())) {}

    template <Plain T>
    void operator()(T& value) {
        std::memcpy(&value, Take(sizeof(T)), sizeof(T));
    }
    void operator()(std::string& text) { List(text); }
    template <class T>
    void operator()(std::vector<T>& list) {
        if constexpr (Plain<T>)
            List(list);
        else
            Each(list, [this](T& each) { (*this)(each); });
    }
    template <class A, class B>
    void operator()(std::pair<A, B>& both) {
        (*this)(both.first);
        (*this)(both.second);
    }
    template <class T, class F>
    void Each(std::vector<T>& list, F&& pass) {
        list.resize(Count(1));
        for (T& each : list) pass(each);
    }

    void Indices(std::vector<uint32_t>& indices, size_t count) {
        if (count > 0xFFFF) return (*this)(indices);
        std::vector<uint16_t> small;
        (*this)(small);
        indices.assign(small.begin(), small.end());
    }
    void Colors(std::vector<Color>& colors) {
        Colours small;
        (*this)(small);
        colors.reserve(small.size());
        for (const auto& [r, g, b, a] : small)
            colors.push_back({static_cast<float>(r) / 255, static_cast<float>(g) / 255,
                              static_cast<float>(b) / 255, static_cast<float>(a) / 255});
    }
    void Joints(std::vector<Mesh::Bones>& bones) {
        std::vector<std::array<uint8_t, 8>> small;
        (*this)(small);
        bones.resize(small.size());
        for (size_t i = 0; i < bones.size(); ++i) {
            float sum = 0;
            for (size_t k = 0; k < 4; ++k) {
                bones[i].joint[k] = small[i][k];
                sum += bones[i].weight[k] = static_cast<float>(small[i][k + 4]) / 255;
            }
            for (float& weight : bones[i].weight) weight /= std::max(sum, 1e-6f);
        }
    }
    void Rotations(std::vector<Quaternion>& rotations) {
        std::vector<std::array<int16_t, 4>> small;
        (*this)(small);
        rotations.resize(small.size());
        for (size_t i = 0; i < small.size(); ++i)
            for (int k = 0; k < 4; ++k)
                rotations[i][k] = static_cast<float>(small[i][static_cast<size_t>(k)] / kWhole);
    }
    void Times(std::vector<float>& times) {
        bool again = false;
        (*this)(again);
        if (!again) (*this)(times_);
        times = times_;
    }
    void Image(std::shared_ptr<Texture>& texture) {
        std::string picture;
        (*this)(picture);
        if (!picture.empty())
            texture = std::make_shared<Texture>(Picture::Read(picture), Texture::Filter::Smooth,
                                                Texture::Wrap::Repeat);
    }

  private:
    const char* Take(size_t size) {
        if (size > left_.size()) throw AssetError("the model ends too early");
        const char* at = left_.data();
        left_.remove_prefix(size);
        return at;
    }
    // Reads the length of a list whose entries take at least `size` bytes each.
    size_t Count(size_t size) {
        uint32_t count = 0;
        (*this)(count);
        if (count > left_.size() / size) throw AssetError("the model ends too early");
        return count;
    }
    template <class Items>
    void List(Items& list) {
        list.resize(Count(sizeof(*list.data())));
        const size_t size = list.size() * sizeof(*list.data());
        if (size > 0) std::memcpy(list.data(), Take(size), size);
    }
    std::string_view left_;
    std::vector<float> times_;
};

template <class File>
void PackedModel::Pass(File& file, Model& model) {
    // Nodes refer to their materials by index.
    std::vector<std::shared_ptr<Material>> materials = model.materials_;
    auto pass = [&](std::vector<std::shared_ptr<Material>>& some) {
        std::vector<uint32_t> numbers;
        for (const auto& each : some)
            numbers.push_back(static_cast<uint32_t>(std::ranges::find(materials, each) - materials.begin()));
        file(numbers);
        some.clear();
        for (uint32_t number : numbers) {
            if (number >= materials.size())
                throw AssetError("there is no material " + std::to_string(number));
            some.push_back(materials[number]);
        }
    };
    for (const Model::Node& node : model.nodes_) // adds the materials that only nodes refer to
        for (const auto* some : {&node.materials, &node.instanceMaterials})
            for (const auto& each : *some)
                if (std::ranges::find(materials, each) == materials.end()) materials.push_back(each);
    auto named = static_cast<uint32_t>(model.materials_.size());
    file(named);
    file.Each(materials, [&](std::shared_ptr<Material>& material) {
        std::string shader = material ? material->Shader() : "";
        file(shader);
        if (!material) material = std::make_shared<Material>(shader);
        file(material->name);
        file(material->blended);
        file(material->doubleSided);
        Color tint = material->Tint();
        file(tint);
        if (tint != Color()) material->SetTint(tint);
        std::shared_ptr<Texture> texture = material->TextureOf("_MainTex");
        file.Image(texture);
        if (texture) material->SetTexture("_MainTex", texture);
        material->location = material->name;
    });
    model.materials_.assign(materials.begin(), materials.begin() + std::min<size_t>(named, materials.size()));

    file.Each(model.meshes_, [&](std::shared_ptr<Mesh>& mesh) {
        if (!mesh) mesh = std::make_shared<Mesh>();
        file(mesh->name);
        file(mesh->positions);
        file(mesh->normals);
        file(mesh->uvs);
        file.Colors(mesh->colors);
        file.Joints(mesh->bones);
        file(mesh->wind);
        file.Indices(mesh->indices, mesh->positions.size());
        file.Each(mesh->parts, [&](Mesh::Part& part) {
            file(part.firstIndex);
            file(part.indexCount);
            file(part.material);
        });
        file(mesh->bindPoses);
        file(mesh->boundsMin);
        file(mesh->boundsMax);
        mesh->location = mesh->name;
    });

    file.Each(model.nodes_, [&](Model::Node& node) {
        file(node.name);
        file(node.parent);
        file(node.position);
        file(node.rotation);
        file(node.scale);
        file(node.mesh);
        file(node.joints);
        pass(node.materials);
        file(node.extras);
        file.Each(node.instances, [&](std::pair<int, std::shared_ptr<Instances>>& many) {
            if (!many.second) many.second = std::make_shared<Instances>();
            file(many.first);
            file(many.second->placements);
        });
        pass(node.instanceMaterials);
        file(node.active);
        file(node.hidden);
    });

    file.Each(model.clips_, [&](std::shared_ptr<AnimationClip>& clip) {
        if (!clip) clip = std::make_shared<AnimationClip>();
        file(clip->name);
        file(clip->length);
        file(clip->loops);
        file.Each(clip->channels, [&](AnimationClip::Channel& keys) {
            file(keys.node);
            file.Times(keys.positionTimes);
            file(keys.positions);
            file.Times(keys.rotationTimes);
            file.Rotations(keys.rotations);
            file.Times(keys.scaleTimes);
            file(keys.scales);
        });
        clip->location = clip->name;
    });
}

// Checks all indices and lengths, because a damaged file can contain any.
void PackedModel::Check(const Model& model) {
    auto hold = [](bool sound, const std::string& what) {
        if (!sound) throw AssetError("damaged model: " + what);
    };
    auto within = [](int number, size_t count) { return number >= 0 && static_cast<size_t>(number) < count; };
    for (const auto& mesh : model.meshes_) {
        const size_t count = mesh->positions.size();
        for (size_t others :
             {mesh->normals.size(), mesh->uvs.size(), mesh->colors.size(), mesh->bones.size()})
            hold(others == 0 || others == count, mesh->name);
        for (uint32_t corner : mesh->indices) hold(corner < count, mesh->name);
        for (const Mesh::Part& part : mesh->parts)
            hold(uint64_t{part.firstIndex} + part.indexCount <= mesh->indices.size(), mesh->name);
    }
    for (size_t i = 0; i < model.nodes_.size(); ++i) {
        const Model::Node& node = model.nodes_[i];
        hold(node.parent >= -1 && node.parent < static_cast<int>(i), node.name);
        hold(node.mesh == -1 || within(node.mesh, model.meshes_.size()), node.name);
        hold(node.instances.size() == node.instanceMaterials.size(), node.name);
        for (const auto& [mesh, placements] : node.instances)
            hold(within(mesh, model.meshes_.size()), node.name);
        for (int joint : node.joints) hold(within(joint, model.nodes_.size()), node.name);
        if (node.joints.empty()) continue;
        const Mesh& mesh = *model.meshes_[static_cast<size_t>(std::max(node.mesh, 0))];
        hold(node.mesh >= 0 && mesh.bindPoses.size() == node.joints.size(), node.name);
        for (const Mesh::Bones& bones : mesh.bones)
            for (int k = 0; k < 4; ++k)
                hold(bones.weight[k] <= 0 || bones.joint[k] < node.joints.size(), node.name);
    }
    for (const auto& clip : model.clips_)
        for (const AnimationClip::Channel& keys : clip->channels)
            hold(keys.positions.size() == keys.positionTimes.size() &&
                     keys.rotations.size() == keys.rotationTimes.size() &&
                     keys.scales.size() == keys.scaleTimes.size(),
                 clip->name);
}

std::string PackedModel::Write(const Model& model) {
    Writer file;
    Pass(file, const_cast<Model&>(model)); // only a `Reader` changes the model
    return std::move(file.bytes);
}

std::shared_ptr<Model> PackedModel::Read(std::string_view file) {
    auto model = std::make_shared<Model>();
    Reader reader(file);
    Pass(reader, *model);
    Check(*model);
    return model;
}

} // namespace engine
