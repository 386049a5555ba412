// An asset whose fields are read from a JSON file in content/: window settings, lighting, a focus curve.
//
//     class WindowSettings : public DataObject {
//       public:
//         std::vector<WindowEntry> windows;
//         REFLECT(WindowSettings, void, windows)
//     };
//     REGISTER_DATA(WindowSettings)                        // in its .cpp file
//
//     { "type": "WindowSettings", "windows": [ … ] }
#pragma once

#include "engine/assets/Assets.h"

namespace engine {

class DataObject : public Asset {};

void ReadDataObject(const AssetSource& source, const std::string& className, const RecordType& recordType,
                    void* object, std::vector<std::string>& faults);

template <class T>
std::shared_ptr<Asset> MakeDataObject(const AssetSource& source) {
    auto object = std::make_shared<T>();
    ReadDataObject(source, ReadableName(typeid(T).name()), RecordOf<T>(), object.get(), object->faults);
    return object;
}

#define REGISTER_DATA(TYPE)                                                                                  \
    [[maybe_unused]] static const bool registeredData##TYPE =                                                \
        (engine::AssetKind::Register(                                                                        \
             {#TYPE, {".json"}, typeid(TYPE), &engine::MakeDataObject<TYPE>, nullptr}),                      \
         true);

} // namespace engine
