// Models as packages hold them: what a .glb file means, written down as it lies in memory. Nothing is worked
// out while a player waits.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class Model;

class PackedModel {
  public:
    static constexpr std::string_view kMark = "PVM1"; // begins each file; another layout gets another number

    static std::string Write(const Model& model);
    static std::shared_ptr<Model> Read(std::string_view file); // throws AssetError

  private:
    class Writer;
    class Reader;
    // All that a model consists of, in the order of the file: the same for both ways.
    template <class File>
    static void Pass(File& file, Model& model);
    static void Check(const Model& model);
};

} // namespace engine
