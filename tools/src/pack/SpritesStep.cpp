// Renders the .svg files of content/package into one picture, the sprite atlas, so that windows with many
// sprites need few draw calls. Each sprite keeps its own location. Drawings larger than an icon become
// separate pictures.
//
// A "sprites.json" beside them sets the borders that aren't stretched, in units:
// {"slab": {"slice": [left, top, right, bottom]}}

#include <algorithm>
#include <cmath>
#include <regex>

#include <fmt/core.h>

#include "engine/reflect/Json.h"
#include "engine/render/pictures/Picture.h"
#include "tools/src/pack/Packer.h"

#include <nlohmann/json.hpp>

namespace pack {

namespace {

using engine::Json;
using engine::Picture;

const std::string kAtlasLocation = "Assets/HotRes/UI/NewHuntUI/SpriteAtlas-"; // followed by a name
constexpr float kPixelsPerUnit = 1.5f; // most screens have fewer, large ones a few more
constexpr int kMaxSpriteSize = 256;    // the longest side of a sprite in the atlas, in units
constexpr int kAtlasWidth = 2048;
// Pixels repeated around a sprite, so that it doesn't blend with its neighbours in mipmaps.
constexpr int kPadding = 4;

struct Drawing {
    std::string location, name; // `name` is the file's; texts refer to the sprite by it
    float width = 0, height = 0;
    Json sliceBorders;
    std::string png;
    Picture picture;  // only if it goes into the atlas
    int x = 0, y = 0; // in the atlas, from its upper left corner
};

Drawing ReadDrawing(PackJob& job, const std::string& path, size_t rootLength) {
    Drawing drawing;
    drawing.location = std::string(kPackagePrefix) + path.substr(rootLength);
    drawing.location.resize(drawing.location.size() - 4);
    drawing.name = drawing.location.substr(drawing.location.rfind('/') + 1);
    std::string svgText = job.Read(path);
    std::smatch sizeMatch;
    static const std::regex sizePattern(R"/(<svg[^>]* width="([0-9.]+)" height="([0-9.]+)")/");
    if (!std::regex_search(svgText, sizeMatch, sizePattern))
        throw std::runtime_error(path + ":1: the <svg> needs width and height, in units");
    drawing.width = std::stof(sizeMatch[1]);
    drawing.height = std::stof(sizeMatch[2]);
    return drawing;
}

// Gives transparent pixels the colour of their neighbours, so that scaled sprites have no dark rim.
void BleedColours(Picture& picture) {
    for (int pass = 0; pass < 3; ++pass) {
        Picture pictureBeforePass = picture;
        for (int y = 0; y < picture.height; ++y)
            for (int x = 0; x < picture.width; ++x) {
                uint8_t* pixel = picture.At(x, y);
                if (pixel[3] || pixel[0] || pixel[1] || pixel[2]) continue;
                int colourSums[3] = {0, 0, 0}, neighbourCount = 0;
                for (int neighbourY = std::max(y - 1, 0); neighbourY <= std::min(y + 1, picture.height - 1);
                     ++neighbourY)
                    for (int neighbourX = std::max(x - 1, 0);
                         neighbourX <= std::min(x + 1, picture.width - 1); ++neighbourX) {
                        const uint8_t* neighbour = pictureBeforePass.At(neighbourX, neighbourY);
                        if (!neighbour[3] && !neighbour[0] && !neighbour[1] && !neighbour[2]) continue;
                        for (int i = 0; i < 3; ++i) colourSums[i] += neighbour[i];
                        ++neighbourCount;
                    }
                for (int i = 0; i < 3 && neighbourCount; ++i)
                    pixel[i] = static_cast<uint8_t>(colourSums[i] / neighbourCount);
            }
    }
}

bool FitsInAtlas(const Drawing& drawing) {
    return std::max(drawing.width, drawing.height) <= kMaxSpriteSize;
}

void RenderDrawing(Drawing& drawing, const std::string& path) {
    float scale = FitsInAtlas(drawing) ? kPixelsPerUnit : 1;
    drawing.png = RunProgram({"rsvg-convert", "--zoom", fmt::format("{}", scale), path});
    if (!FitsInAtlas(drawing)) return;
    drawing.picture = Picture::Read(drawing.png);
    BleedColours(drawing.picture);
}

// Arranges the sprites in rows of similar heights. Returns the height of the atlas.
int ArrangeSprites(std::vector<Drawing>& drawings) {
    std::ranges::sort(drawings, [](const Drawing& a, const Drawing& b) {
        return std::tie(b.picture.height, a.name) < std::tie(a.picture.height, b.name);
    });
    int x = 0, y = 0, rowHeight = 0;
    for (Drawing& drawing : drawings) {
        int width = drawing.picture.width + 2 * kPadding, height = drawing.picture.height + 2 * kPadding;
        if (x + width > kAtlasWidth) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        drawing.x = x + kPadding;
        drawing.y = y + kPadding;
        x += width;
        rowHeight = std::max(rowHeight, height);
    }
    return y + rowHeight;
}

void AddAtlas(PackJob& job, std::vector<Drawing> drawings, const std::string& atlasLocation) {
    Picture atlas(kAtlasWidth, ArrangeSprites(drawings));
    Json sprites = Json::array();
    for (Drawing& drawing : drawings) {
        const Picture& picture = drawing.picture;
        for (int y = -kPadding; y < picture.height + kPadding; ++y)
            for (int x = -kPadding; x < picture.width + kPadding; ++x) {
                const uint8_t* pixel =
                    picture.At(std::clamp(x, 0, picture.width - 1), std::clamp(y, 0, picture.height - 1));
                int atlasRow = atlas.height - drawing.y - picture.height + y; // rows count from the bottom
                std::copy(pixel, pixel + 4, atlas.At(drawing.x + x, atlasRow));
            }
        Json sprite{{"name", drawing.name},
                    {"at", {drawing.x, drawing.y, picture.width, picture.height}},
                    {"size", {drawing.width, drawing.height}}};
        if (!drawing.sliceBorders.is_null()) sprite["slice"] = drawing.sliceBorders;
        sprites.push_back(sprite);
        job.AddPart(drawing.location + ".svg", "sprite", atlasLocation + ".spriteatlas#" + drawing.name);
    }
    std::string pictureFile = atlasLocation.substr(atlasLocation.rfind('/') + 1) + ".png";
    job.Add(atlasLocation + ".png", atlas.Qoi());
    job.Add(atlasLocation + ".spriteatlas", Json{{"picture", pictureFile}, {"sprites", sprites}}.dump());
}

void ReadSliceBorders(PackJob& job, std::map<std::string, Drawing>& drawings, const std::string& path) {
    std::string text = job.Read(path), folder = path.substr(0, path.rfind('/') + 1);
    const Json settings = engine::ParseJson(text);
    for (const auto& [name, setting] : settings.items()) {
        auto drawing = drawings.find(folder + name + ".svg");
        if (drawing == drawings.end())
            job.AddFault(path, engine::LineOf(text, settings, setting), "there is no " + name + ".svg");
        else
            drawing->second.sliceBorders = setting.at("slice");
    }
}

void PackDrawings(PackJob& job, const std::string& rootFolder, const std::string& atlasLocation) {
    std::map<std::string, Drawing> drawings; // by path
    std::map<std::string, std::string> pathsByName;
    for (const std::string& path : job.inputs)
        if (path.ends_with(".svg")) {
            auto drawing = drawings.emplace(path, ReadDrawing(job, path, rootFolder.size())).first;
            auto [existingPath, isNew] = pathsByName.emplace(drawing->second.name, path);
            if (!isNew) job.AddFault(path, 0, "has the same name as " + existingPath->second);
        }
    for (const std::string& path : job.inputs)
        if (!path.ends_with(".svg")) ReadSliceBorders(job, drawings, path);
    std::vector<std::pair<const std::string, Drawing>*> drawingsToRender;
    for (auto& pathAndDrawing : drawings) drawingsToRender.push_back(&pathAndDrawing);
    ParallelFor(drawingsToRender.size(),
                [&](size_t i) { RenderDrawing(drawingsToRender[i]->second, drawingsToRender[i]->first); });

    std::vector<Drawing> sprites;
    for (auto& [path, drawing] : drawings) {
        if (FitsInAtlas(drawing))
            sprites.push_back(std::move(drawing));
        else
            job.Add(drawing.location + ".png", drawing.png);
    }
    AddAtlas(job, std::move(sprites), atlasLocation);
}

void PackSprites(Packer& packer) {
    std::vector<std::string> inputs = packer.Files("package", ".svg");
    for (const std::string& settingsFile : packer.Files("package", "/sprites.json"))
        inputs.push_back(settingsFile);
    if (inputs.empty()) return;
    for (const std::string& path : inputs) packer.ExcludeFromCopies(path);
    packer.PlanJob({"sprites", inputs,
                    [rootFolder = packer.ContentPath("package/"),
                     atlasLocation = kAtlasLocation + (packer.IsShipped() ? "Common" : "Proving")](
                        PackJob& job) { PackDrawings(job, rootFolder, atlasLocation); }});
}
REGISTER_PACK_STEP(PackSprites)

} // namespace

} // namespace pack
