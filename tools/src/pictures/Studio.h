// A small stage on which models sit for their pictures: cards of rifles and animals, views of the grounds.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Sight.h"
#include "engine/render/pictures/Picture.h"

namespace pictures {

struct Thing {
    std::string model; // of package/Models
    std::string clip;  // and its moment in seconds, for what has joints
    float at = 0;
    engine::Vector3 place{0}, turn{0};
    float size = 1;
    engine::Color tint;               // of the material "tint"
    std::vector<std::string> without; // nodes left out
    REFLECT(Thing, void, model, clip, at, place, turn, size, tint, without)
};

struct Shot {
    std::string name;
    std::vector<Thing> things;
    REFLECT(Shot, void, name, things)
};

// Pictures that belong together: of one size, from one side.
struct Series {
    std::string folder; // below package/
    int width = 256, height = 256;
    engine::Vector2 from{30, 8};    // where the camera stands: degrees to the right of front and above
    float metres = 0;               // how much the width shows; 0: each thing fills its picture
    engine::Color wash{1, 1, 1, 0}; // covers the things by its alpha: silhouettes
    // Morning, dusk, night: a view of the ground from its stand, `from` being the direction.
    std::string light;
    std::string ground = "Hunt"; // which one
    float fieldOfView = 50;      // of such a view
    std::vector<Shot> shots;
    std::string animals; // "prey_{}": a shot so named of each animal that has none above, walking
    REFLECT(Series, void, folder, width, height, from, metres, wash, light, ground, fieldOfView, shots,
            animals)
};

struct Album {
    std::vector<Series> series;
    REFLECT(Album, void, series)
};

class Studio {
  public:
    explicit Studio(std::string models); // the folder of the models
    engine::Picture Take(const Series& series, const Shot& shot);

  private:
    engine::Ref<engine::SceneObject> SetUp(const Thing& thing);
    void PlaceCard(const Series& series, const engine::Bounds& bounds);
    void PlaceView(const Series& series);

    std::string models_;
    engine::Ref<engine::Camera> camera_;
};

} // namespace pictures
