// Terrain: a height map with different kinds of soil, and plants.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/assets/DataObject.h"
#include "engine/render/models/InstancedMeshRenderer.h"
#include "engine/render/pictures/Picture.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class TerrainData : public DataObject {
  public:
    struct Detail { // one kind of plant
        std::string name;
        std::shared_ptr<Mesh> prototype;
        std::vector<Vector3> places; // x and y: position as fractions of the land's size; z: scale
        bool vertexLit = false;      // uses the shader "Lit" instead of "Grass"
        REFLECT(Detail, void, name, prototype, places, vertexLit)
    };
    Vector3 size{100, 10, 100};
    int points = 2;             // along each side
    std::vector<float> heights; // fractions of `size.y`, row by row from the corner at the origin
    std::vector<Color> kinds;   // colours of the kinds of soil
    std::vector<int> earth;     // index in `kinds` for each point; -1 = a hole
    std::vector<Detail> details;

    // `xFraction` and `zFraction` are fractions of the land's size.
    float Height(float xFraction, float zFraction) const; // in metres
    Color Earth(float xFraction, float zFraction) const;  // transparent in a hole
    bool IsComplete() const;                              // whether the lists have one entry per point

    // Returns a mesh with this number of points in each direction. `hasHoles`: leaves out the triangles in
    // holes.
    std::shared_ptr<Mesh> ToMesh(int columns, int rows, bool hasHoles) const;
    Picture ToPicture(int pixelsPerSide) const; // the soil, seen from above
    Picture ToNormals(int pixelsPerSide) const; // a normal map
    REFLECT(TerrainData, void, size, points, heights, kinds, earth, details)
};

// Draws a `TerrainData`. Without `drawHeightmap`, draws only the plants.
class Terrain : public Component {
  public:
    std::shared_ptr<TerrainData> terrainData;
    bool drawHeightmap = true;
    float detailObjectDistance = 80; // metres up to which plants are drawn

    void Refresh(); // call it after changing any of these
    void OnStarted() override { Refresh(); }

    REFLECT(Terrain, Component, terrainData, drawHeightmap, detailObjectDistance)

  private:
    Ref<SceneObject> heightmapObject_; // shows the land itself; null until `drawHeightmap` is first on
    std::vector<Ref<InstancedMeshRenderer>> plantRenderers_; // one for each kind
};

} // namespace engine
