#include <string>

#include "engine/frame/Runtime.h"
#include "tools/src/bench/Figure.h"

using namespace engine;

namespace {

class Spinner : public Component {
  public:
    float degrees = 0;
    void OnUpdate() override { transform->SetLocalEulerAngles({0, degrees += 1, 0}); }
    REFLECT(Spinner, Component)
};

} // namespace

FIGURE("a frame with 5,000 objects, 200 of them with callbacks", 0.5) {
    Runtime runtime;
    for (int group = 0; group < 50; ++group) {
        auto parent = Create("group " + std::to_string(group));
        for (int i = 0; i < 99; ++i) {
            auto object = Create("object", parent);
            if (i < 4) object->Add<Spinner>();
        }
    }
    runtime.Step();
    for (auto _ : state) runtime.Step();
}
