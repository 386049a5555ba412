#include "engine/render/land/Terrain.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/render/models/MeshRenderer.h"
#include "engine/scene/World.h"

namespace engine {

REGISTER_DATA(TerrainData)
REGISTER_COMPONENT(Terrain)

bool TerrainData::IsComplete() const {
    const size_t pointCount =
        static_cast<size_t>(std::max(points, 0)) * static_cast<size_t>(std::max(points, 0));
    return points >= 2 && heights.size() == pointCount && (earth.empty() || earth.size() == pointCount);
}

float TerrainData::Height(float xFraction, float zFraction) const {
    const auto lastPointIndex = static_cast<float>(points - 1);
    const float x = std::clamp(xFraction, 0.0f, 1.0f) * lastPointIndex,
                z = std::clamp(zFraction, 0.0f, 1.0f) * lastPointIndex;
    const int leftColumn = std::min(static_cast<int>(x), points - 2),
              nearRow = std::min(static_cast<int>(z), points - 2);
    auto heightAt = [&](int column, int row) { return heights[static_cast<size_t>(row * points + column)]; };
    const float xInCell = x - static_cast<float>(leftColumn), zInCell = z - static_cast<float>(nearRow);
    return size.y *
           std::lerp(
               std::lerp(heightAt(leftColumn, nearRow), heightAt(leftColumn + 1, nearRow), xInCell),
               std::lerp(heightAt(leftColumn, nearRow + 1), heightAt(leftColumn + 1, nearRow + 1), xInCell),
               zInCell);
}

Color TerrainData::Earth(float xFraction, float zFraction) const {
    if (earth.empty() || kinds.empty()) return {};
    const auto lastPointIndex = static_cast<float>(points - 1);
    const auto column = std::lround(std::clamp(xFraction, 0.0f, 1.0f) * lastPointIndex),
               row = std::lround(std::clamp(zFraction, 0.0f, 1.0f) * lastPointIndex);
    const int soilKind = earth[static_cast<size_t>(row * points + column)];
    return soilKind < 0 ? Color{0, 0, 0, 0}
                        : kinds[std::min(static_cast<size_t>(soilKind), kinds.size() - 1)];
}

static Vector3 NormalAt(const TerrainData& land, float xFraction, float zFraction) {
    const float step = 0.5f / static_cast<float>(land.points - 1);
    const float heightDropX =
        land.Height(xFraction - step, zFraction) - land.Height(xFraction + step, zFraction);
    const float heightDropZ =
        land.Height(xFraction, zFraction - step) - land.Height(xFraction, zFraction + step);
    return Normalized({heightDropX / (2 * step * land.size.x), 1, heightDropZ / (2 * step * land.size.z)});
}

std::shared_ptr<Mesh> TerrainData::ToMesh(int columns, int rows, bool hasHoles) const {
    auto mesh = std::make_shared<Mesh>();
    if (!IsComplete() || columns < 2 || rows < 2) return mesh;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const Vector2 uv(static_cast<float>(column) / static_cast<float>(columns - 1),
                             static_cast<float>(row) / static_cast<float>(rows - 1));
            mesh->positions.emplace_back(uv.x * size.x, Height(uv.x, uv.y), uv.y * size.z);
            mesh->normals.push_back(NormalAt(*this, uv.x, uv.y));
            mesh->uvs.push_back(uv);
            if (row + 1 == rows || column + 1 == columns) continue;
            if (hasHoles && Earth(uv.x, uv.y).a == 0) continue;
            const auto a = static_cast<uint32_t>(row * columns + column), b = a + 1,
                       c = a + static_cast<uint32_t>(columns), d = c + 1;
            for (uint32_t corner : {a, c, b, b, c, d}) mesh->indices.push_back(corner);
        }
    mesh->UpdateBounds();
    return mesh;
}

Picture TerrainData::ToPicture(int pixelsPerSide) const {
    Picture picture(pixelsPerSide, pixelsPerSide);
    for (int y = 0; y < pixelsPerSide; ++y)
        for (int x = 0; x < pixelsPerSide; ++x) {
            const Color color = Earth((static_cast<float>(x) + 0.5f) / static_cast<float>(pixelsPerSide),
                                      (static_cast<float>(y) + 0.5f) / static_cast<float>(pixelsPerSide));
            const float channels[] = {color.r, color.g, color.b, color.a};
            for (int i = 0; i < 4; ++i) picture.At(x, y)[i] = static_cast<uint8_t>(channels[i] * 255 + 0.5f);
        }
    return picture;
}

Picture TerrainData::ToNormals(int pixelsPerSide) const {
    Picture picture(pixelsPerSide, pixelsPerSide, {0, 0, 0, 1});
    for (int y = 0; y < pixelsPerSide; ++y)
        for (int x = 0; x < pixelsPerSide; ++x) {
            const Vector3 normal =
                NormalAt(*this, (static_cast<float>(x) + 0.5f) / static_cast<float>(pixelsPerSide),
                         (static_cast<float>(y) + 0.5f) / static_cast<float>(pixelsPerSide));
            const float channels[] = {normal.x, normal.z, normal.y};
            for (int i = 0; i < 3; ++i)
                picture.At(x, y)[i] = static_cast<uint8_t>((channels[i] * 0.5f + 0.5f) * 255 + 0.5f);
        }
    return picture;
}

void Terrain::Refresh() {
    if (!terrainData || !terrainData->IsComplete()) {
        if (terrainData) Log::Error(object->Path() + ": its land has too few or too many numbers");
        return;
    }
    if (drawHeightmap && !heightmapObject_) {
        heightmapObject_ = Create("Heightmap", object);
        auto renderer = heightmapObject_->Add<MeshRenderer>();
        renderer->mesh = terrainData->ToMesh(terrainData->points, terrainData->points, true);
        auto material = std::make_shared<Material>();
        material->SetTexture("_MainTex", std::make_shared<Texture>(terrainData->ToPicture(256)));
        renderer->SetMaterial(material);
    }
    if (heightmapObject_) heightmapObject_->SetActive(drawHeightmap);
    for (size_t plantKind = 0; plantKind < terrainData->details.size(); ++plantKind) {
        const TerrainData::Detail& plantDetail = terrainData->details[plantKind];
        if (plantKind == plantRenderers_.size()) {
            plantRenderers_.push_back(Create(plantDetail.name, object)->Add<InstancedMeshRenderer>());
            plantRenderers_[plantKind]->throwsShadow = false;
            plantRenderers_[plantKind]->instances = std::make_shared<Instances>();
            for (Vector3 placeAndScale : plantDetail.places)
                plantRenderers_[plantKind]->instances->placements.push_back(
                    Placement({placeAndScale.x * terrainData->size.x,
                               terrainData->Height(placeAndScale.x, placeAndScale.y),
                               placeAndScale.y * terrainData->size.z},
                              kIdentity, Vector3(placeAndScale.z)));
        }
        plantRenderers_[plantKind]->mesh = plantDetail.prototype;
        const char* shaderName = plantDetail.vertexLit ? "Lit" : "Grass";
        if (!plantRenderers_[plantKind]->SharedMaterial() ||
            plantRenderers_[plantKind]->SharedMaterial()->Shader() != shaderName)
            plantRenderers_[plantKind]->SetMaterial(std::make_shared<Material>(shaderName));
        plantRenderers_[plantKind]->seenUpTo = detailObjectDistance;
    }
}

} // namespace engine
