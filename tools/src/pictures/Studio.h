// Takes pictures of models: cards of rifles and animals, and views of the grounds.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Sight.h"
#include "engine/render/pictures/Picture.h"

namespace pictures {

struct Thing {
    std::string model;                 // a file of package/Models, without extension
    std::string clip;                  // for animated models
    float at = 0;                      // the clip's moment, in seconds
    engine::Vector3 place{0}, turn{0}; // position, and rotation in degrees
    float size = 1;                    // scale
    engine::Color tint;                // of the material "tint"
    std::vector<std::string> without;  // nodes to hide
    REFLECT(Thing, void, model, clip, at, place, turn, size, tint, without)
};

struct Shot {
    std::string name;
    std::vector<Thing> things;
    REFLECT(Shot, void, name, things)
};

// Pictures with the same size and camera.
struct Series {
    std::string folder; // below package/
    int width = 256, height = 256;
    engine::Vector2 from{30, 8};    // where the camera is, in degrees: to the right of the front, and up
    float metres = 0;               // what the picture's width shows; 0 = each thing fills its picture
    engine::Color wash{1, 1, 1, 0}; // blended over the things by its alpha, for silhouettes
    // morning, dusk or night: the pictures are views of the ground from the hunter's stand, in the direction
    // `from`. Empty = they are cards.
    std::string light;
    std::string ground = "Hunt"; // the ground in views
    float fieldOfView = 50;      // of views, in degrees
    std::vector<Shot> shots;
    std::string animals; // "prey_{}" adds a shot with such a name for each animal that has none in `shots`
    REFLECT(Series, void, folder, width, height, from, metres, wash, light, ground, fieldOfView, shots,
            animals)
};

struct Album {
    std::vector<Series> series;
    REFLECT(Album, void, series)
};

class Studio {
  public:
    explicit Studio(std::string modelFolder);
    engine::Picture TakePicture(const Series& series, const Shot& shot);

  private:
    engine::Ref<engine::SceneObject> CreateObject(const Thing& thing);
    void SetCardCameraAndLight(const Series& series, const engine::Bounds& bounds);
    void PlaceCameraForView(const Series& series);

    std::string modelFolder_;
    engine::Ref<engine::Camera> camera_;
};

} // namespace pictures
