#include "engine/render/land/Terrain.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_DATA(TerrainData)
REGISTER_COMPONENT(Terrain)

bool TerrainData::Fits() const {
    const size_t all = static_cast<size_t>(std::max(points, 0)) * static_cast<size_t>(std::max(points, 0));
    return points >= 2 && heights.size() == all && (earth.empty() || earth.size() == all);
}

float TerrainData::Height(float across, float ahead) const {
    const auto last = static_cast<float>(points - 1);
    const float x = std::clamp(across, 0.0f, 1.0f) * last, z = std::clamp(ahead, 0.0f, 1.0f) * last;
    const int left = std::min(static_cast<int>(x), points - 2),
              near = std::min(static_cast<int>(z), points - 2);
    auto at = [&](int column, int row) { return heights[static_cast<size_t>(row * points + column)]; };
    const float u = x - static_cast<float>(left), v = z - static_cast<float>(near);
    return size.y * std::lerp(std::lerp(at(left, near), at(left + 1, near), u),
                              std::lerp(at(left, near + 1), at(left + 1, near + 1), u), v);
}

Color TerrainData::Earth(float across, float ahead) const {
    if (earth.empty() || kinds.empty()) return {};
    const auto last = static_cast<float>(points - 1);
    const auto column = std::lround(std::clamp(across, 0.0f, 1.0f) * last),
               row = std::lround(std::clamp(ahead, 0.0f, 1.0f) * last);
    const int kind = earth[static_cast<size_t>(row * points + column)];
    return kind < 0 ? Color{0, 0, 0, 0} : kinds[std::min(static_cast<size_t>(kind), kinds.size() - 1)];
}

static Vector3 NormalAt(const TerrainData& land, float across, float ahead) {
    const float step = 0.5f / static_cast<float>(land.points - 1);
    const float x = land.Height(across - step, ahead) - land.Height(across + step, ahead);
    const float z = land.Height(across, ahead - step) - land.Height(across, ahead + step);
    return Normalized({x / (2 * step * land.size.x), 1, z / (2 * step * land.size.z)});
}

std::shared_ptr<Mesh> TerrainData::ToMesh(int across, int ahead, bool holes) const {
    auto mesh = std::make_shared<Mesh>();
    if (!Fits() || across < 2 || ahead < 2) return mesh;
    for (int row = 0; row < ahead; ++row)
        for (int column = 0; column < across; ++column) {
            const Vector2 at(static_cast<float>(column) / static_cast<float>(across - 1),
                             static_cast<float>(row) / static_cast<float>(ahead - 1));
            mesh->positions.emplace_back(at.x * size.x, Height(at.x, at.y), at.y * size.z);
            mesh->normals.push_back(NormalAt(*this, at.x, at.y));
            mesh->uvs.push_back(at);
            if (row + 1 == ahead || column + 1 == across) continue;
            if (holes && Earth(at.x, at.y).a == 0) continue;
            const auto a = static_cast<uint32_t>(row * across + column), b = a + 1,
                       c = a + static_cast<uint32_t>(across), d = c + 1;
            for (uint32_t corner : {a, c, b, b, c, d}) mesh->indices.push_back(corner);
        }
    mesh->UpdateBounds();
    return mesh;
}

Picture TerrainData::ToPicture(int pixels) const {
    Picture picture(pixels, pixels);
    for (int y = 0; y < pixels; ++y)
        for (int x = 0; x < pixels; ++x) {
            const Color color = Earth((static_cast<float>(x) + 0.5f) / static_cast<float>(pixels),
                                      (static_cast<float>(y) + 0.5f) / static_cast<float>(pixels));
            const float parts[] = {color.r, color.g, color.b, color.a};
            for (int i = 0; i < 4; ++i) picture.At(x, y)[i] = static_cast<uint8_t>(parts[i] * 255 + 0.5f);
        }
    return picture;
}

Picture TerrainData::ToNormals(int pixels) const {
    Picture picture(pixels, pixels, {0, 0, 0, 1});
    for (int y = 0; y < pixels; ++y)
        for (int x = 0; x < pixels; ++x) {
            const Vector3 up = NormalAt(*this, (static_cast<float>(x) + 0.5f) / static_cast<float>(pixels),
                                        (static_cast<float>(y) + 0.5f) / static_cast<float>(pixels));
            const float parts[] = {up.x, up.z, up.y};
            for (int i = 0; i < 3; ++i)
                picture.At(x, y)[i] = static_cast<uint8_t>((parts[i] * 0.5f + 0.5f) * 255 + 0.5f);
        }
    return picture;
}

void Terrain::Refresh() {
    if (!terrainData || !terrainData->Fits()) {
        if (terrainData) Log::Error(object->Path() + ": its land has too few or too many numbers");
        return;
    }
    if (drawHeightmap && !land_) {
        land_ = Create("Heightmap", object);
        auto renderer = land_->Add<MeshRenderer>();
        renderer->mesh = terrainData->ToMesh(terrainData->points, terrainData->points, true);
        auto look = std::make_shared<Material>();
        look->SetTexture("_MainTex", std::make_shared<Texture>(terrainData->ToPicture(256)));
        renderer->SetMaterial(look);
    }
    if (land_) land_->SetActive(drawHeightmap);
    for (size_t kind = 0; kind < terrainData->details.size(); ++kind) {
        const TerrainData::Detail& detail = terrainData->details[kind];
        if (kind == plants_.size()) {
            plants_.push_back(Create(detail.name, object)->Add<InstancedMeshRenderer>());
            plants_[kind]->throwsShadow = false;
            plants_[kind]->instances = std::make_shared<Instances>();
            for (Vector3 place : detail.places)
                plants_[kind]->instances->placements.push_back(
                    Placement({place.x * terrainData->size.x, terrainData->Height(place.x, place.y),
                               place.y * terrainData->size.z},
                              kIdentity, Vector3(place.z)));
        }
        plants_[kind]->mesh = detail.prototype;
        const char* look = detail.vertexLit ? "Lit" : "Grass";
        if (!plants_[kind]->SharedMaterial() || plants_[kind]->SharedMaterial()->Shader() != look)
            plants_[kind]->SetMaterial(std::make_shared<Material>(look));
        plants_[kind]->seenUpTo = detailObjectDistance;
    }
}

} // namespace engine
