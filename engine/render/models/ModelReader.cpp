// Reads .glb files, and converts their nodes, meshes, skins and clips to the game's axes and colours. The
// files come from our own scripts, but may be damaged, so every access to their data is checked.
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <map>

#define TINYGLTF_NO_INCLUDE_STB_IMAGE
#define TINYGLTF_NO_INCLUDE_STB_IMAGE_WRITE
#include <tiny_gltf.h>

#include "engine/base/Files.h"
#include "engine/reflect/Json.h"
#include "engine/render/models/Model.h"
#include "engine/render/models/PackedModel.h"
#include "engine/render/shaders/Shaders.h"

namespace engine {

namespace {

// In the file, x points the other way.
Vector3 ToGameAxes(Vector3 v) {
    return {-v.x, v.y, v.z};
}
Quaternion ToGameAxes(Quaternion q) {
    return Quaternion(q.w, q.x, -q.y, -q.z);
}
Matrix4 ToGameAxes(Matrix4 m) {
    for (int i = 0; i < 4; ++i) m[i].x = -m[i].x;
    m[0] = -m[0];
    return m;
}

float ToSrgb(float linear) {
    linear = std::clamp(linear, 0.0f, 1.0f);
    return linear <= 0.0031308f ? linear * 12.92f : 1.055f * std::pow(linear, 1 / 2.4f) - 0.055f;
}
Color ToSrgb(Vector4 linear) {
    return {ToSrgb(linear.x), ToSrgb(linear.y), ToSrgb(linear.z), linear.w};
}

// Static nodes whose names differ only in their number are merged if there are at least this many of them.
constexpr size_t kMinInstances = 4;

// A clip loops if its name contains one of these words and it ends in the pose in which it began. The pose
// alone isn't enough: the clip of a hit also ends as it began.
constexpr std::string_view kLoopingClipWords[] = {"Idle", "Walk", "Run",  "Trot",   "Eat",
                                                  "Look", "Fly",  "Swim", "scroll", "DaiJi"};

bool EndsWhereItBegan(const AnimationClip::Channel& channel) {
    auto areEndsEqual = [](const auto& values) {
        return values.empty() || glm::distance(values.front(), values.back()) < 0.01f;
    };
    return areEndsEqual(channel.positions) && areEndsEqual(channel.scales) &&
           (channel.rotations.empty() ||
            std::abs(glm::dot(channel.rotations.front(), channel.rotations.back())) > 0.999f);
}

std::string ToText(const tinygltf::Value& value) {
    if (value.IsString()) return value.Get<std::string>();
    if (value.IsBool()) return value.Get<bool>() ? "true" : "false";
    if (value.IsInt()) return std::to_string(value.Get<int>());
    if (value.IsNumber()) {
        char text[32];
        auto end = std::to_chars(text, text + sizeof(text), value.GetNumberAsDouble()).ptr;
        return {text, end};
    }
    std::string listText;
    if (value.IsArray())
        for (size_t i = 0; i < value.ArrayLen(); ++i)
            listText += (i ? " " : "") + ToText(value.Get(static_cast<int>(i)));
    return listText;
}

std::string ToLower(std::string text) {
    for (char& letter : text) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    return text;
}

// Lets the wind move a plant. The top moves the most.
void SetPlantWind(Mesh& mesh, const Mesh::Part& part) {
    mesh.wind.resize(mesh.positions.size());
    for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i) {
        float heightFraction = mesh.positions[mesh.indices[i]].y / std::max(mesh.boundsMax.y, 1e-3f);
        mesh.wind[mesh.indices[i]] = std::pow(std::clamp(heightFraction, 0.0f, 1.0f), 1.5f);
    }
}

// Lets the wind move the clouds. They are the half-transparent parts of a sky; even fainter ones are the glow
// around the sun.
void SetCloudWind(Mesh& mesh, const Mesh::Part& part) {
    mesh.wind.resize(mesh.positions.size());
    for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i) {
        float alpha = mesh.indices[i] < mesh.colors.size() ? mesh.colors[mesh.indices[i]].a : 1;
        mesh.wind[mesh.indices[i]] = alpha > 0.5f && alpha < 0.99f;
    }
}

// Returns the name without its number: "pine" for "pine_012" and for "pine.012".
std::string NameWithoutNumber(const std::string& name) {
    size_t separator = name.find_last_not_of("0123456789");
    if (separator == std::string::npos || separator + 1 == name.size() ||
        (name[separator] != '_' && name[separator] != '.'))
        return name;
    return name.substr(0, separator);
}

} // namespace

class ModelReader {
  public:
    explicit ModelReader(const AssetSource& source) : source_(source), model_(std::make_shared<Model>()) {}

    std::shared_ptr<Model> Read() {
        ParseFile();
        ReadTextures();
        for (size_t i = 0; i < file_.materials.size(); ++i) model_->materials_.push_back(ReadMaterial(i));
        for (size_t i = 0; i < file_.meshes.size(); ++i) ReadMesh(i);
        ReadNodes();
        for (const tinygltf::Animation& animation : file_.animations) ReadClip(animation);
        return std::move(model_);
    }

  private:
    [[noreturn]] static void Fail(const std::string& problem) { throw AssetError(problem); }

    template <class List>
    static const typename List::value_type& ItemAt(const List& list, int index, const char* itemName) {
        if (index < 0 || static_cast<size_t>(index) >= list.size())
            Fail(std::string("there is no ") + itemName + " " + std::to_string(index));
        return list[static_cast<size_t>(index)];
    }

    uint32_t ChunkLengthAt(size_t offset) const {
        uint32_t length;
        std::memcpy(&length, source_.bytes.data() + offset, sizeof(length));
        return length;
    }

    void ParseFile() {
        tinygltf::TinyGLTF reader;
        // The library doesn't decode pictures; `ReadTextures` does. It reads other files through `sibling`,
        // so only those beside the model.
        reader.SetImageLoader(
            [](tinygltf::Image* image, int, std::string*, std::string*, int, int, const unsigned char* bytes,
               int size, void*) {
                // Skips pictures within the model's file: the library hasn't checked their position, so
                // `bytes` may be invalid. `ReadTextures` checks and reads them.
                if (image->bufferView < 0) image->image.assign(bytes, bytes + size);
                image->as_is = true;
                return true;
            },
            nullptr);
        tinygltf::FsCallbacks fileCallbacks{};
        fileCallbacks.FileExists = [](const std::string&, void*) { return true; };
        fileCallbacks.ExpandFilePath = [](const std::string& path, void*) { return path; };
        fileCallbacks.ReadWholeFile = [](std::vector<unsigned char>* contents, std::string* error,
                                         const std::string& path, void* userData) {
            auto* source = static_cast<const AssetSource*>(userData);
            std::string bytes = source->sibling ? source->sibling(path) : "";
            contents->assign(bytes.begin(), bytes.end());
            if (bytes.empty()) *error += "no file " + path + " beside it";
            return !bytes.empty();
        };
        fileCallbacks.WriteWholeFile = [](std::string*, const std::string&, const std::vector<unsigned char>&,
                                          void*) { return false; };
        fileCallbacks.user_data = const_cast<AssetSource*>(&source_);
        reader.SetFsCallbacks(fileCallbacks);

        std::string error, warning;
        bool isRead = false;
        try {
            constexpr size_t kHeaderSize = 20; // of the file and of its first part, the JSON
            if (source_.bytes.size() > kHeaderSize)
                RefuseDeepJson(
                    std::string_view(source_.bytes).substr(kHeaderSize, ChunkLengthAt(kHeaderSize - 8)));
            isRead = reader.LoadBinaryFromMemory(&file_, &error, &warning,
                                                 reinterpret_cast<const unsigned char*>(source_.bytes.data()),
                                                 static_cast<unsigned>(source_.bytes.size()), "");
        } catch (const std::exception& exception) {
            error = exception.what();
        }
        if (isRead) return;
        std::ranges::replace(error, '\n', ' ');
        while (!error.empty() && error.back() == ' ') error.pop_back();
        Fail(error.empty() ? "damaged model" : error);
    }

    // ---- Numbers ----

    struct Numbers {
        const unsigned char* data;
        size_t count, stride;
        int componentCount, componentType;
        bool isNormalized; // whole numbers stand for fractions: 0..255 for 0..1

        double Value(size_t itemIndex, int component) const {
            const unsigned char* item = data + itemIndex * stride;
            auto readAs = [&]<class T>(T) {
                T value;
                std::memcpy(&value, item + sizeof(T) * static_cast<size_t>(component), sizeof(T));
                double maxValue = std::is_floating_point_v<T> || !isNormalized
                                      ? 1
                                      : static_cast<double>(std::numeric_limits<T>::max());
                return static_cast<double>(value) / maxValue;
            };
            switch (componentType) {
            case TINYGLTF_COMPONENT_TYPE_BYTE: return readAs(int8_t{});
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE: return readAs(uint8_t{});
            case TINYGLTF_COMPONENT_TYPE_SHORT: return readAs(int16_t{});
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT: return readAs(uint16_t{});
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT: return readAs(uint32_t{});
            default: return readAs(float{});
            }
        }
        float Float(size_t itemIndex, int component) const {
            auto value = static_cast<float>(Value(itemIndex, component));
            return std::isfinite(value) ? value : 0;
        }
        Vector3 ThreeFloats(size_t itemIndex) const {
            return {Float(itemIndex, 0), Float(itemIndex, 1), Float(itemIndex, 2)};
        }
        Vector4 FourFloats(size_t itemIndex, float defaultFourth) const {
            return {Float(itemIndex, 0), Float(itemIndex, 1), Float(itemIndex, 2),
                    componentCount > 3 ? Float(itemIndex, 3) : defaultFourth};
        }
    };

    Numbers NumbersAt(int accessorIndex, int minComponents, const char* numbersName) const {
        const tinygltf::Accessor& accessor = ItemAt(file_.accessors, accessorIndex, "accessor");
        if (accessor.sparse.isSparse) Fail(std::string("sparse numbers are not understood: ") + numbersName);
        const tinygltf::BufferView& view = ItemAt(file_.bufferViews, accessor.bufferView, "view of the data");
        const std::vector<unsigned char>& data = ItemAt(file_.buffers, view.buffer, "buffer").data;
        int componentCount = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type));
        int componentSize = tinygltf::GetComponentSizeInBytes(static_cast<uint32_t>(accessor.componentType));
        int stride = accessor.ByteStride(view);
        if (componentCount < minComponents || componentSize <= 0 || stride < componentCount * componentSize)
            Fail(std::string("numbers of a wrong kind: ") + numbersName);
        size_t firstByte = view.byteOffset + accessor.byteOffset,
               itemSize = static_cast<size_t>(componentCount) * static_cast<size_t>(componentSize);
        if (accessor.count > data.size() || firstByte > data.size() ||
            (accessor.count &&
             firstByte + (accessor.count - 1) * static_cast<size_t>(stride) + itemSize > data.size()))
            Fail(std::string("the data ends too early: ") + numbersName);
        return {data.data() + firstByte, accessor.count,         static_cast<size_t>(stride),
                componentCount,          accessor.componentType, accessor.normalized};
    }

    // ---- Textures and materials ----

    void ReadTextures() {
        for (const tinygltf::Image& image : file_.images) {
            std::string bytes(image.image.begin(), image.image.end());
            if (image.bufferView >= 0) {
                const tinygltf::BufferView& view =
                    ItemAt(file_.bufferViews, image.bufferView, "view of the data");
                const std::vector<unsigned char>& data = ItemAt(file_.buffers, view.buffer, "buffer").data;
                if (view.byteOffset > data.size() || view.byteLength > data.size() - view.byteOffset)
                    Fail("the data ends too early: picture " + image.name);
                bytes.assign(reinterpret_cast<const char*>(data.data()) + view.byteOffset, view.byteLength);
            }
            textures_.push_back(std::make_shared<Texture>(Picture::Read(bytes), Texture::Filter::Smooth,
                                                          Texture::Wrap::Repeat));
        }
    }

    // Returns whether a mesh with this material has vertex colours. The material's own colour is ignored
    // then, because it is usually a grey that the modelling tool has left there.
    bool HasVertexColors(size_t materialIndex) const {
        for (const tinygltf::Mesh& mesh : file_.meshes)
            for (const tinygltf::Primitive& primitive : mesh.primitives)
                if (primitive.material == static_cast<int>(materialIndex) &&
                    primitive.attributes.count("COLOR_0"))
                    return true;
        return false;
    }

    std::shared_ptr<Material> ReadMaterial(size_t materialIndex) const {
        const tinygltf::Material& fileMaterial = file_.materials[materialIndex];
        std::string lowercaseName = ToLower(fileMaterial.name);
        auto material = std::make_shared<Material>(lowercaseName.starts_with("grass")   ? "Grass"
                                                   : lowercaseName.starts_with("water") ? "Water"
                                                   : lowercaseName.starts_with("image") ? "Mirrored"
                                                   : lowercaseName.starts_with("sky")   ? "Sky"
                                                   : lowercaseName.starts_with("organ") ? "Ghost"
                                                                                        : "Lit");
        if (fileMaterial.extras.IsObject() && fileMaterial.extras.Has("shader"))
            material->SetShader(ToText(fileMaterial.extras.Get("shader")));
        material->location = material->name = fileMaterial.name;
        material->doubleSided = fileMaterial.doubleSided;
        material->blended = fileMaterial.alphaMode == "BLEND";
        const auto& pbr = fileMaterial.pbrMetallicRoughness;
        if (pbr.baseColorFactor.size() == 4 && !HasVertexColors(materialIndex)) {
            Vector4 tint;
            for (int i = 0; i < 4; ++i)
                tint[i] = static_cast<float>(pbr.baseColorFactor[static_cast<size_t>(i)]);
            if (tint != Vector4(1)) material->SetTint(ToSrgb(tint));
        }
        if (pbr.baseColorTexture.index >= 0) {
            int imageIndex = ItemAt(file_.textures, pbr.baseColorTexture.index, "texture").source;
            material->SetTexture("_MainTex", ItemAt(textures_, imageIndex, "picture"));
        }
        return material;
    }

    // ---- Meshes ----

    void ReadMesh(size_t meshIndex) {
        const tinygltf::Mesh& fileMesh = file_.meshes[meshIndex];
        auto mesh = std::make_shared<Mesh>();
        mesh->location = mesh->name = fileMesh.name;
        std::vector<std::shared_ptr<Material>> materials;
        for (const tinygltf::Primitive& primitive : fileMesh.primitives) {
            // Lines and points aren't drawn.
            if (primitive.mode != TINYGLTF_MODE_TRIANGLES && primitive.mode != -1) continue;
            ReadPart(primitive, *mesh);
            auto material = primitive.material >= 0
                                ? ItemAt(model_->materials_, primitive.material, "material")
                                : DefaultMaterial();
            mesh->parts.back().material = material->name;
            materials.push_back(material);
        }
        // If only some parts have bones, colours or texture coordinates, the others get default values.
        if (!mesh->bones.empty()) mesh->bones.resize(mesh->positions.size());
        if (!mesh->colors.empty()) mesh->colors.resize(mesh->positions.size());
        if (!mesh->uvs.empty()) mesh->uvs.resize(mesh->positions.size());
        mesh->UpdateBounds();
        for (const Mesh::Part& part : mesh->parts) {
            std::string materialName = ToLower(part.material);
            if (materialName.starts_with("grass") || materialName.starts_with("leaves"))
                SetPlantWind(*mesh, part);
            if (materialName.starts_with("sky")) SetCloudWind(*mesh, part);
        }
        model_->meshes_.push_back(mesh);
        meshMaterials_.push_back(std::move(materials));
    }

    std::shared_ptr<Material> DefaultMaterial() {
        if (!defaultMaterial_) defaultMaterial_ = std::make_shared<Material>();
        return defaultMaterial_;
    }

    void ReadPart(const tinygltf::Primitive& primitive, Mesh& mesh) {
        auto hasAttribute = [&](const char* name) { return primitive.attributes.count(name) > 0; };
        auto readAttribute = [&](const char* name, int minComponents) {
            return NumbersAt(primitive.attributes.at(name), minComponents, name);
        };
        if (!hasAttribute("POSITION")) Fail("mesh " + mesh.name + " has no positions");
        size_t firstVertex = mesh.positions.size();
        Numbers positions = readAttribute("POSITION", 3);
        size_t vertexCount = positions.count;
        auto checkCount = [&](const Numbers& attributeNumbers, const char* attributeName) {
            if (attributeNumbers.count != vertexCount)
                Fail("mesh " + mesh.name + " has too few or too many " + attributeName);
        };
        for (size_t i = 0; i < vertexCount; ++i)
            mesh.positions.push_back(ToGameAxes(positions.ThreeFloats(i)));

        auto firstIndex = static_cast<uint32_t>(mesh.indices.size());
        auto addCorner = [&](double vertexIndex) {
            if (!(vertexIndex >= 0 && vertexIndex < static_cast<double>(vertexCount)))
                Fail("a triangle of mesh " + mesh.name + " has a corner that isn't there");
            mesh.indices.push_back(static_cast<uint32_t>(firstVertex + static_cast<size_t>(vertexIndex)));
        };
        if (primitive.indices >= 0) {
            Numbers indices = NumbersAt(primitive.indices, 1, "corners");
            for (size_t i = 0; i < indices.count; ++i) addCorner(indices.Value(i, 0));
        } else {
            for (size_t i = 0; i < vertexCount; ++i) addCorner(static_cast<double>(i));
        }
        mesh.indices.resize(firstIndex + (mesh.indices.size() - firstIndex) / 3 * 3);
        // Mirroring has reversed the order of the corners.
        for (size_t i = firstIndex; i < mesh.indices.size(); i += 3)
            std::swap(mesh.indices[i + 1], mesh.indices[i + 2]);
        mesh.parts.push_back({firstIndex, static_cast<uint32_t>(mesh.indices.size() - firstIndex), ""});

        if (hasAttribute("NORMAL")) {
            Numbers normals = readAttribute("NORMAL", 3);
            checkCount(normals, "normals");
            for (size_t i = 0; i < vertexCount; ++i)
                mesh.normals.push_back(ToGameAxes(normals.ThreeFloats(i)));
        } else {
            mesh.normals.resize(mesh.positions.size(), Vector3(0));
            for (size_t i = firstIndex; i < mesh.indices.size(); i += 3) {
                uint32_t a = mesh.indices[i], b = mesh.indices[i + 1], c = mesh.indices[i + 2];
                Vector3 normal =
                    glm::cross(mesh.positions[b] - mesh.positions[a], mesh.positions[c] - mesh.positions[a]);
                for (uint32_t corner : {a, b, c}) mesh.normals[corner] += normal;
            }
            for (size_t i = firstVertex; i < mesh.normals.size(); ++i)
                mesh.normals[i] = Normalized(mesh.normals[i]);
        }
        if (hasAttribute("COLOR_0")) {
            Numbers colors = readAttribute("COLOR_0", 3);
            checkCount(colors, "colours");
            mesh.colors.resize(firstVertex);
            for (size_t i = 0; i < vertexCount; ++i) mesh.colors.push_back(ToSrgb(colors.FourFloats(i, 1)));
        }
        if (hasAttribute("TEXCOORD_0")) {
            Numbers uvs = readAttribute("TEXCOORD_0", 2);
            checkCount(uvs, "texture points");
            mesh.uvs.resize(firstVertex);
            for (size_t i = 0; i < vertexCount; ++i)
                mesh.uvs.emplace_back(uvs.Float(i, 0), 1 - uvs.Float(i, 1));
        }
        if (hasAttribute("JOINTS_0") && hasAttribute("WEIGHTS_0")) {
            Numbers joints = readAttribute("JOINTS_0", 4), weights = readAttribute("WEIGHTS_0", 4);
            checkCount(joints, "joints");
            checkCount(weights, "weights");
            mesh.bones.resize(firstVertex);
            for (size_t i = 0; i < vertexCount; ++i) {
                Mesh::Bones vertexBones;
                float weightSum = 0;
                for (int k = 0; k < 4; ++k) {
                    vertexBones.joint[k] = static_cast<uint16_t>(joints.Value(i, k));
                    weightSum += vertexBones.weight[k] = std::max(weights.Float(i, k), 0.0f);
                }
                for (int k = 0; k < 4; ++k) {
                    vertexBones.weight[k] = weightSum > 0 ? vertexBones.weight[k] / weightSum : k == 0;
                    if (vertexBones.weight[k] <= 0)
                        vertexBones.joint[k] = 0; // files may have any value there
                }
                mesh.bones.push_back(vertexBones);
            }
        }
    }

    // ---- Nodes ----

    void ReadNodes() {
        modelNodeIndices_.assign(file_.nodes.size(), -1);
        for (const tinygltf::Animation& animation : file_.animations)
            for (const tinygltf::AnimationChannel& channel : animation.channels)
                animatedNodes_.insert({channel.target_node, true});
        if (file_.scenes.empty()) return;
        const tinygltf::Scene& scene = ItemAt(file_.scenes, std::max(file_.defaultScene, 0), "scene");
        AddNodes(scene.nodes, -1, 0);

        // Reads the skins last, because their joints can come after the nodes that use the skins.
        for (size_t i = 0; i < file_.nodes.size(); ++i) {
            if (file_.nodes[i].skin < 0 || modelNodeIndices_[i] < 0) continue;
            const tinygltf::Skin& skin = ItemAt(file_.skins, file_.nodes[i].skin, "skin");
            Model::Node& node = model_->nodes_[static_cast<size_t>(modelNodeIndices_[i])];
            if (node.mesh < 0) continue;
            Mesh& mesh = *model_->meshes_[static_cast<size_t>(node.mesh)];
            if (mesh.bones.empty()) continue;
            if (skin.joints.size() > kMostJoints)
                Fail("skin " + skin.name + " has more than " + std::to_string(kMostJoints) + " joints");
            for (int fileNodeIndex : skin.joints) {
                int modelNodeIndex = ItemAt(modelNodeIndices_, fileNodeIndex, "node");
                if (modelNodeIndex < 0) Fail("a joint of skin " + skin.name + " is not in the scene");
                node.joints.push_back(modelNodeIndex);
            }
            for (const Mesh::Bones& vertexBones : mesh.bones)
                for (int k = 0; k < 4; ++k)
                    if (vertexBones.weight[k] > 0 && vertexBones.joint[k] >= skin.joints.size())
                        Fail("mesh " + mesh.name + " follows a joint that isn't there");
            mesh.bindPoses.assign(skin.joints.size(), Matrix4(1));
            if (skin.inverseBindMatrices < 0) continue;
            Numbers bindPoses = NumbersAt(skin.inverseBindMatrices, 16, "bind poses");
            if (bindPoses.count < skin.joints.size()) Fail("skin " + skin.name + " has too few bind poses");
            for (size_t joint = 0; joint < skin.joints.size(); ++joint) {
                Matrix4 bindPose;
                for (int k = 0; k < 16; ++k) bindPose[k / 4][k % 4] = bindPoses.Float(joint, k);
                mesh.bindPoses[joint] = ToGameAxes(bindPose);
            }
        }
    }

    static void SetTransform(Model::Node& node, const tinygltf::Node& fileNode) {
        auto numberAt = [](const std::vector<double>& list, size_t i) { return static_cast<float>(list[i]); };
        if (fileNode.matrix.size() == 16) {
            Matrix4 matrix;
            for (size_t k = 0; k < 16; ++k)
                matrix[static_cast<int>(k / 4)][static_cast<int>(k % 4)] = numberAt(fileNode.matrix, k);
            matrix = ToGameAxes(matrix);
            glm::mat3 rotation(matrix);
            for (int i = 0; i < 3; ++i) {
                node.scale[i] = glm::length(rotation[i]);
                if (node.scale[i] > 0) rotation[i] /= node.scale[i];
            }
            if (glm::determinant(rotation) < 0) {
                node.scale.x = -node.scale.x;
                rotation[0] = -rotation[0];
            }
            node.position = Vector3(matrix[3]);
            node.rotation = glm::normalize(glm::quat_cast(rotation));
        }
        if (fileNode.translation.size() == 3)
            node.position =
                ToGameAxes(Vector3(numberAt(fileNode.translation, 0), numberAt(fileNode.translation, 1),
                                   numberAt(fileNode.translation, 2)));
        if (fileNode.rotation.size() == 4)
            node.rotation = Normalized(
                ToGameAxes(Quaternion(numberAt(fileNode.rotation, 3), numberAt(fileNode.rotation, 0),
                                      numberAt(fileNode.rotation, 1), numberAt(fileNode.rotation, 2))));
        if (fileNode.scale.size() == 3)
            node.scale = {numberAt(fileNode.scale, 0), numberAt(fileNode.scale, 1),
                          numberAt(fileNode.scale, 2)};
    }

    // Returns whether the node is only a static mesh, so that it can be merged with others.
    bool IsStaticMeshNode(int fileNodeIndex) const {
        const tinygltf::Node& node = file_.nodes[static_cast<size_t>(fileNodeIndex)];
        return node.mesh >= 0 && node.children.empty() && node.skin < 0 &&
               node.extras.Type() == tinygltf::NULL_TYPE && !animatedNodes_.count(fileNodeIndex) &&
               ItemAt(meshMaterials_, node.mesh, "mesh").size() == 1;
    }

    void AddNodes(const std::vector<int>& fileNodeIndices, int parentIndex, int depth) {
        if (depth > 200) Fail("nodes are nested too deeply");
        std::map<std::string, std::map<int, std::vector<int>>> nodeGroups; // by name, by mesh
        for (int fileNodeIndex : fileNodeIndices) {
            ItemAt(file_.nodes, fileNodeIndex, "node");
            if (IsStaticMeshNode(fileNodeIndex)) {
                const tinygltf::Node& node = file_.nodes[static_cast<size_t>(fileNodeIndex)];
                nodeGroups[NameWithoutNumber(node.name)][node.mesh].push_back(fileNodeIndex);
            }
        }
        for (int fileNodeIndex : fileNodeIndices) {
            const std::string& name = file_.nodes[static_cast<size_t>(fileNodeIndex)].name;
            auto group =
                IsStaticMeshNode(fileNodeIndex) ? nodeGroups.find(NameWithoutNumber(name)) : nodeGroups.end();
            size_t groupSize = 0;
            if (group != nodeGroups.end())
                for (const auto& [meshIndex, nodes] : group->second) groupSize += nodes.size();
            if (group != nodeGroups.end() && groupSize == 0) continue; // merged with an earlier node
            if (groupSize >= kMinInstances) {
                AddInstances(group->first, group->second, parentIndex);
                group->second.clear();
            } else {
                AddNode(fileNodeIndex, parentIndex, depth);
            }
        }
    }

    void AddInstances(const std::string& name, const std::map<int, std::vector<int>>& nodesByMesh,
                      int parentIndex) {
        Model::Node groupNode;
        groupNode.name = name;
        groupNode.parent = parentIndex;
        for (const auto& [meshIndex, fileNodeIndices] : nodesByMesh) {
            auto instances = std::make_shared<Instances>();
            for (int fileNodeIndex : fileNodeIndices) {
                Model::Node instanceNode;
                SetTransform(instanceNode, file_.nodes[static_cast<size_t>(fileNodeIndex)]);
                instances->placements.push_back(
                    Placement(instanceNode.position, instanceNode.rotation, instanceNode.scale));
            }
            groupNode.instances.emplace_back(meshIndex, instances);
            groupNode.instanceMaterials.push_back(meshMaterials_[static_cast<size_t>(meshIndex)][0]);
        }
        model_->nodes_.push_back(std::move(groupNode));
    }

    void AddNode(int fileNodeIndex, int parentIndex, int depth) {
        const tinygltf::Node& fileNode = file_.nodes[static_cast<size_t>(fileNodeIndex)];
        if (modelNodeIndices_[static_cast<size_t>(fileNodeIndex)] >= 0)
            Fail("node " + fileNode.name + " has two parents");
        modelNodeIndices_[static_cast<size_t>(fileNodeIndex)] = static_cast<int>(model_->nodes_.size());
        Model::Node node;
        node.name = fileNode.name;
        node.parent = parentIndex;
        SetTransform(node, fileNode);
        if (fileNode.mesh >= 0) {
            node.materials = ItemAt(meshMaterials_, fileNode.mesh, "mesh");
            if (!node.materials.empty()) node.mesh = fileNode.mesh;
            // Hit zones are never visible.
            node.hidden = !node.materials.empty() && ToLower(node.materials[0]->name) == "zone";
        }
        if (fileNode.extras.IsObject())
            for (const std::string& key : fileNode.extras.Keys())
                node.extras.emplace_back(key, ToText(fileNode.extras.Get(key)));
        // Of several skies, one for each time of day, the first is shown until another is chosen.
        if (node.name.starts_with("sky_")) {
            node.active = !hasActiveSky_;
            hasActiveSky_ = true;
        }
        model_->nodes_.push_back(std::move(node));
        AddNodes(fileNode.children, modelNodeIndices_[static_cast<size_t>(fileNodeIndex)], depth + 1);
    }

    std::string NodePath(int modelNodeIndex) const {
        const Model::Node& node = model_->nodes_[static_cast<size_t>(modelNodeIndex)];
        return node.parent < 0 ? node.name : NodePath(node.parent) + "/" + node.name;
    }

    // ---- Clips ----

    template <class T, class Get>
    void ReadKeys(const tinygltf::AnimationSampler& sampler, int minComponents, std::vector<float>& times,
                  std::vector<T>& values, Get&& readValue) {
        Numbers fileTimes = NumbersAt(sampler.input, 1, "moments of a clip"),
                fileValues = NumbersAt(sampler.output, minComponents, "keys of a clip");
        bool isCurved = sampler.interpolation == "CUBICSPLINE", isStepped = sampler.interpolation == "STEP";
        if (fileValues.count < fileTimes.count * (isCurved ? 3 : 1))
            Fail("a clip has fewer keys than moments");
        for (size_t i = 0; i < fileTimes.count; ++i) {
            float keyTime = std::max(fileTimes.Float(i, 0), times.empty() ? 0 : times.back());
            if (isStepped && i > 0) { // the value stays the same until just before the next key
                times.push_back(std::max(keyTime - 1e-4f, times.back()));
                values.push_back(values.back());
            }
            times.push_back(keyTime);
            values.push_back(readValue(fileValues, isCurved ? i * 3 + 1 : i));
        }
    }

    void ReadClip(const tinygltf::Animation& animation) {
        auto clip = std::make_shared<AnimationClip>();
        clip->location = clip->name = animation.name;
        std::map<int, size_t> channelIndexByNode;
        for (const tinygltf::AnimationChannel& channel : animation.channels) {
            int modelNodeIndex =
                channel.target_node < 0 ? -1 : ItemAt(modelNodeIndices_, channel.target_node, "node");
            if (modelNodeIndex < 0) continue;
            const tinygltf::AnimationSampler& sampler =
                ItemAt(animation.samplers, channel.sampler, "sampler");
            auto [nodeAndChannel, isNew] = channelIndexByNode.emplace(modelNodeIndex, clip->channels.size());
            if (isNew) clip->channels.emplace_back().node = NodePath(modelNodeIndex);
            AnimationClip::Channel& clipChannel = clip->channels[nodeAndChannel->second];
            if (channel.target_path == "translation")
                ReadKeys(sampler, 3, clipChannel.positionTimes, clipChannel.positions,
                         [](const Numbers& values, size_t i) { return ToGameAxes(values.ThreeFloats(i)); });
            else if (channel.target_path == "rotation")
                ReadKeys(sampler, 4, clipChannel.rotationTimes, clipChannel.rotations,
                         [](const Numbers& values, size_t i) {
                             return Normalized(
                                 ToGameAxes(Quaternion(values.Float(i, 3), values.Float(i, 0),
                                                       values.Float(i, 1), values.Float(i, 2))));
                         });
            else if (channel.target_path == "scale")
                ReadKeys(sampler, 3, clipChannel.scaleTimes, clipChannel.scales,
                         [](const Numbers& values, size_t i) { return values.ThreeFloats(i); });
            for (const auto* keyTimes :
                 {&clipChannel.positionTimes, &clipChannel.rotationTimes, &clipChannel.scaleTimes})
                if (!keyTimes->empty()) clip->length = std::max(clip->length, keyTimes->back());
        }
        for (std::string_view word : kLoopingClipWords)
            clip->loops |= clip->name.find(word) != std::string::npos;
        clip->loops = clip->loops && std::ranges::all_of(clip->channels, EndsWhereItBegan);
        model_->clips_.push_back(std::move(clip));
    }

    const AssetSource& source_;
    std::shared_ptr<Model> model_;
    tinygltf::Model file_;
    std::vector<std::shared_ptr<Texture>> textures_;
    std::vector<std::vector<std::shared_ptr<Material>>> meshMaterials_; // of each mesh, one per part
    std::shared_ptr<Material> defaultMaterial_;
    std::vector<int> modelNodeIndices_; // the model's index of each node of the file; -1 = not in the scene
    std::map<int, bool> animatedNodes_; // by their index in the file; all are true
    bool hasActiveSky_ = false;
};

std::shared_ptr<Model> Model::Read(const AssetSource& source) {
    if (source.bytes.starts_with(PackedModel::kMark)) return PackedModel::Read(source.bytes);
    return ModelReader(source).Read();
}

std::shared_ptr<Model> Model::ReadFile(const std::string& path) {
    std::optional<std::string> bytes = engine::ReadFile(path);
    if (!bytes) throw AssetError("can't read " + path);
    AssetSource source{path, std::move(*bytes), nullptr};
    std::shared_ptr<Model> model = Read(source);
    model->location = path;
    return model;
}

} // namespace engine
