// Land as a field of heights, with kinds of earth and what grows on it.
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
        std::vector<Vector3> places; // across and ahead as shares of the land, and how large
        bool vertexLit = false;      // lit as things are, not as grass
        REFLECT(Detail, void, name, prototype, places, vertexLit)
    };
    Vector3 size{100, 10, 100};
    int points = 2;             // along each side
    std::vector<float> heights; // shares of its height, row after row from the corner at its origin
    std::vector<Color> kinds;   // of earth
    std::vector<int> earth;     // the kind at each point; -1: a hole
    std::vector<Detail> details;

    float Height(float across, float ahead) const; // metres, at shares of the land
    Color Earth(float across, float ahead) const;  // clear where it has a hole
    bool Fits() const;                             // as many numbers as points

    // With so many points across and ahead; triangles in a hole are left out when `holes`.
    std::shared_ptr<Mesh> ToMesh(int across, int ahead, bool holes) const;
    Picture ToPicture(int pixels) const; // its earth, seen from above
    Picture ToNormals(int pixels) const; // its slopes, as colours
    REFLECT(TerrainData, void, size, points, heights, kinds, earth, details)
};

// Shows it. Others may draw the land itself and leave it the plants.
class Terrain : public Component {
  public:
    std::shared_ptr<TerrainData> terrainData;
    bool drawHeightmap = true;
    float detailObjectDistance = 80; // metres up to which plants are drawn

    void Refresh(); // after a change of any of them
    void OnStarted() override { Refresh(); }

    REFLECT(Terrain, Component, terrainData, drawHeightmap, detailObjectDistance)

  private:
    Ref<SceneObject> land_;
    std::vector<Ref<InstancedMeshRenderer>> plants_; // one for each kind
};

} // namespace engine
