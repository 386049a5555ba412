// The format of models in asset packages: the contents of a .glb file, already converted. It is much like the
// layout in memory, so that models load quickly.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Model;

class PackedModel {
  public:
    // The first bytes of each file. Change them whenever the format changes.
    static constexpr std::string_view kMark = "PVM1";

    static std::string Write(const Model& model);
    static std::shared_ptr<Model> Read(std::string_view fileBytes); // throws AssetError

  private:
    class Writer;
    class Reader;
    // Reads or writes all parts of a model in the order of the file. `Archive` is `Reader` or `Writer`.
    template <class Archive>
    static void Serialize(Archive& archive, Model& model);
    static void CheckIndices(const Model& model);
};

} // namespace engine
