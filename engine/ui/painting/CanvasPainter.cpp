#include "engine/ui/painting/CanvasPainter.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <utility>

#include <epoxy/gl.h>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_inverse.hpp>

#include "engine/base/Guard.h"
#include "engine/render/VertexBuffer.h"
#include "engine/render/pictures/RenderTexture.h"
#include "engine/render/shaders/ShaderProgram.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/SpriteMask.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Control.h"
#include "engine/ui/painting/UiAtlas.h"

namespace engine {

// The visible area of a rectangle mask, including the masks above it.
struct CanvasPainter::Clip {
    std::vector<Vector3> lines; // a, b, c; a point is inside if a x + b y + c >= 0
    Rect bounds;
    ChangeHash hash;
};

// A sprite mask: its picture, and how to map the canvas to it.
struct CanvasPainter::Mask {
    UiAtlas::Region region;
    Vector3 uMapping, vMapping; // from a canvas point (x, y, 1) to 0..1 of the mask's rectangle
    int parentMaskIndex;        // index of the next mask further up, or -1
    bool operator==(const Mask& other) const {
        return region.page == other.region.page && region.uv == other.region.uv &&
               uMapping == other.uMapping && vMapping == other.vMapping &&
               parentMaskIndex == other.parentMaskIndex;
    }
};

// What a node passes on to its children.
struct CanvasPainter::Context {
    float alpha = 1;
    Vector2 shift{0}; // pressed buttons move everything below them
    // How far the control above has moved down because it is pressed, and the control's height.
    float controlSink = 0, controlHeight = 0;
    int clipIndex = -1, maskIndex = -1; // -1 = none
    bool isDisabled = false;            // within a disabled control
};

struct CanvasPainter::Batch {
    std::shared_ptr<Texture> texture;
    int page = UiMesh::kAnyPage;
    int maskIndex = -1;
    bool hasEffects = false; // some of its vertices have an effect
    bool isPlain = false;    // large areas of plain colour
    Rect bounds;
    std::vector<uint32_t> indices;
    size_t firstIndex = 0;
};

namespace {

constexpr int kMaxMasks = 3;
// In square units. Smaller areas of plain colour join other batches, to save draw calls.
constexpr float kMinPlainArea = 300 * 300;
constexpr size_t kMaxJoinableBatches = 24; // a graphic can join one of this many latest batches
constexpr float kMaxBlur = 3;              // scaling a picture can blur its edges by this many pixels
// Colours of disabled controls: their faces, and the signs on them.
constexpr Color kDisabledFace{0x30 / 255.0f, 0x47 / 255.0f, 0x4F / 255.0f, 1};
constexpr Color kDisabledSign{0xB4 / 255.0f, 0xC6 / 255.0f, 0xC8 / 255.0f, 1};

// Returns the simplest shader that does the job: in software rendering, every instruction per pixel counts.
ShaderProgram& ShaderFor(bool isMasked, bool hasEffects, bool isPlain = false) {
    static auto makeProgram = [](const char* name, const char* defines) {
        return std::make_unique<ShaderProgram>(name, "#include \"window.vert.glsl\"\n",
                                               std::string(defines) + "#include \"window.frag.glsl\"\n");
    };
    static const std::unique_ptr<ShaderProgram> programs[] = {
        makeProgram("canvas", ""), makeProgram("canvas, effects", "#define EFFECTS\n"),
        makeProgram("canvas, masked", "#define MASKED\n"),
        makeProgram("canvas, masked, effects", "#define MASKED\n#define EFFECTS\n")};
    static const std::unique_ptr<ShaderProgram> plainProgram =
        makeProgram("canvas, plain", "#define PLAIN\n");
    return isPlain ? *plainProgram : *programs[isMasked * 2 + hasEffects];
}

// Draws something invisible with every shader and every kind of texture. The driver compiles a shader at its
// first use, which takes longer than a frame, and again for textures whose size isn't a power of two, for
// mipmaps and for unfiltered textures.
bool WarmUpShaders(VertexBuffer& buffer, Texture& atlasPage) {
    Texture oddSizedTexture(Picture(3, 3)), smoothTexture(Picture(3, 3), Texture::Filter::Smooth),
        unfilteredTexture(Picture(3, 3), Texture::Filter::Nearest);
    for (const bool isMasked : {false, true})
        for (const bool hasEffects : {false, true}) {
            ShaderProgram& program = ShaderFor(isMasked, hasEffects);
            program.Use();
            program.Set("half_", Vector2(1e9f)); // makes everything too small to be seen
            program.Set("picture", atlasPage, 0);
            for (int i = 0; isMasked && i < kMaxMasks; ++i)
                program.Set("shape" + std::to_string(i), atlasPage, i + 1);
            buffer.Draw(0, 3);
            for (Texture* texture : {&smoothTexture, &unfilteredTexture, &oddSizedTexture}) {
                if (hasEffects || (isMasked && texture == &oddSizedTexture)) break;
                program.Set("picture", *texture, 0);
                buffer.Draw(0, 3);
            }
        }
    ShaderProgram& plainProgram = ShaderFor(false, false, true);
    plainProgram.Use();
    plainProgram.Set("half_", Vector2(1e9f));
    buffer.Draw(0, 3);
    return true;
}

Rect VertexBounds(const std::vector<UiVertex>& vertices) {
    if (vertices.empty()) return {};
    Vector2 min = vertices.front().position, max = min;
    for (const UiVertex& vertex : vertices) {
        min = glm::min(min, vertex.position);
        max = glm::max(max, vertex.position);
    }
    return Rect::Between(min, max);
}

bool DoOverlap(const Rect& a, const Rect& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

// Returns a number that changes when a camera has drawn on a picture that the graphic shows.
uint32_t DrawingCount(const GraphicCache& cache) {
    uint32_t count = 0;
    for (const UiMesh::Part& part : cache.parts)
        if (const auto* picture = dynamic_cast<const RenderTexture*>(part.texture.get()))
            count += picture->Drawings();
    return count;
}

// How a graphic of a disabled control looks. The control's own graphic (its face) and the texts and icons on
// it (signs) get dull colours. Backgrounds of icons (plates) keep their colour. Tinted pictures that are
// stretched disappear.
enum class DisabledLook { Face, Sign, Plate, Gone };
DisabledLook LookWhenDisabled(const CanvasNode& node) {
    if (dynamic_cast<Text*>(node.graphic)) return DisabledLook::Sign;
    auto* image = dynamic_cast<Image*>(node.graphic);
    if (node.control || node.graphic->greyed || !image) return DisabledLook::Face;
    if (!image->sprite || image->sprite->IsSliced()) return DisabledLook::Plate;
    Vector2 shownSize = node.rect->Size(), spriteSize = image->sprite->size;
    float distortion = shownSize.x * spriteSize.y / std::max(shownSize.y * spriteSize.x, 0.01f);
    return distortion > 0.8f && distortion < 1.25f ? DisabledLook::Sign : DisabledLook::Gone;
}

Color DisabledColor(Color color, DisabledLook disabledLook) {
    const bool isTinted = color.r + color.g + color.b < 2.99f || disabledLook == DisabledLook::Sign;
    if (disabledLook == DisabledLook::Plate || !isTinted) return color;
    const Color& dullColor = disabledLook == DisabledLook::Face ? kDisabledFace : kDisabledSign;
    return {dullColor.r, dullColor.g, dullColor.b, disabledLook == DisabledLook::Gone ? 0 : color.a};
}

// Colours with one byte per channel, red in the lowest byte.
Color UnpackedColor(uint32_t packedColor) {
    auto channel = [&](int shift) { return static_cast<float>(packedColor >> shift & 0xFF) / 255; };
    return {channel(0), channel(8), channel(16), channel(24)};
}
uint32_t PackedPremultipliedColor(Color color, float alpha) {
    float opacity = color.a * alpha;
    return ToByte(color.r * opacity) | ToByte(color.g * opacity) << 8 | ToByte(color.b * opacity) << 16 |
           ToByte(opacity) << 24;
}

// Returns a node's scale, rounded up to one of a few steps, so that glyphs aren't rendered again in each
// frame while a text grows.
float SteppedScale(const Matrix4& localToWorld) {
    float scale = std::max(glm::length(Vector2(localToWorld[0])), glm::length(Vector2(localToWorld[1])));
    return scale < 0.01f ? 0 : std::exp2(std::ceil(std::log2(scale) * 4 - 0.05f) / 4);
}

// Returns the bounds of a node's part on the canvas, extended by `margin` on each side.
Rect CanvasBounds(const Rect& localRect, const Matrix4& localToWorld, Vector2 shift, float margin) {
    Vector2 min(1e30f), max(-1e30f);
    for (Vector2 corner : localRect.Corners()) {
        const Vector2 point = Vector2(localToWorld * Vector4(corner, 0, 1)) + shift;
        min = glm::min(min, point);
        max = glm::max(max, point);
    }
    return Rect::Between(min - margin, max + margin);
}

// Builds the graphic's mesh if it is outdated. Returns false if it wasn't.
bool RebuildMeshIfNeeded(GraphicCache& cache, const CanvasNode& node, float pixelsPerUnit, bool isRotated) {
    Graphic& graphic = *node.graphic;
    const Rect rect = node.rect->LocalRect();
    const uint32_t atlasGeneration = UiAtlas::Current().Generation();
    const bool isUpToDate = cache.isBuilt && cache.rect == rect && cache.color == graphic.color &&
                            cache.atlasGeneration == atlasGeneration &&
                            cache.mesh.pixelsPerUnit == pixelsPerUnit && cache.mesh.isRotated == isRotated &&
                            !graphic.LooksDifferent();
    if (isUpToDate) return false;
    cache.isBuilt = true;
    cache.rect = rect;
    cache.color = graphic.color;
    cache.atlasGeneration = atlasGeneration;
    cache.mesh.Clear();
    cache.mesh.pixelsPerUnit = pixelsPerUnit;
    cache.mesh.isRotated = isRotated;
    if (!Guarded("drawing", &graphic, [&] { graphic.Build(cache.mesh); })) cache.mesh.Clear();
    cache.meshBounds = VertexBounds(cache.mesh.vertices);
    return true;
}

// Returns on which side of a clip's line a point is; negative = outside.
float SideOfLine(const Vector3& line, Vector2 point) {
    return line.x * point.x + line.y * point.y + line.z;
}

UiVertex InterpolatedVertex(const UiVertex& from, const UiVertex& to, float fraction) {
    UiVertex vertex = from;
    vertex.position += (to.position - from.position) * fraction;
    vertex.uv += (to.uv - from.uv) * fraction;
    for (int shift = 0; shift < 32; shift += 8) {
        const auto fromChannel = static_cast<float>(from.color >> shift & 0xFF),
                   toChannel = static_cast<float>(to.color >> shift & 0xFF);
        vertex.color = (vertex.color & ~(0xFFu << shift)) |
                       static_cast<uint32_t>(fromChannel + (toChannel - fromChannel) * fraction + 0.5f)
                           << shift;
    }
    return vertex;
}

void ClipPolygon(const Vector3& line, const std::vector<UiVertex>& polygon,
                 std::vector<UiVertex>& clippedPolygon) {
    clippedPolygon.clear();
    for (size_t i = 0; i < polygon.size(); ++i) {
        const UiVertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        const float fromSide = SideOfLine(line, from.position), toSide = SideOfLine(line, to.position);
        if (fromSide >= 0) clippedPolygon.push_back(from);
        if ((fromSide >= 0) != (toSide >= 0))
            clippedPolygon.push_back(InterpolatedVertex(from, to, fromSide / (fromSide - toSide)));
    }
}

} // namespace

CanvasPainter::CanvasPainter() = default;
CanvasPainter::~CanvasPainter() = default;

void CanvasPainter::Prepare(Canvas& canvas, Vector2 pictureSize) {
    Vector2 canvasSize = canvas.Size();
    float pixelsPerUnit = pictureSize.x / canvasSize.x;
    if (pixelsPerUnit != pixelsPerUnit_ || pictureSize * 0.5f != pictureCentre_) {
        pixelsPerUnit_ = pixelsPerUnit;
        pictureCentre_ = pictureSize * 0.5f;
        hasChanged_ = true;
        changedAreas_.push_back({canvasSize.x * -0.5f, canvasSize.y * -0.5f, canvasSize.x, canvasSize.y});
    }
    UiAtlas::Current().Tidy();
    GatherGraphics(canvas);
    isPrepared_ = true;
}

bool CanvasPainter::HidesAll() const {
    return !visibleGraphics_.empty() && visibleGraphics_.front().first->HidesEverythingBehind() &&
           visibleGraphics_.front().second < 0;
}

Rect CanvasPainter::SeeThroughArea() const {
    const Vector2 canvasSize = pictureCentre_ * 2.0f / pixelsPerUnit_;
    Rect area{canvasSize.x * -0.5f, canvasSize.y * -0.5f, canvasSize.x, canvasSize.y};
    for (const auto& [cache, maskIndex] : visibleGraphics_)
        if (maskIndex < 0) area = area.Common(cache->seeThroughArea);
    return {area.x / canvasSize.x + 0.5f, area.y / canvasSize.y + 0.5f, area.width / canvasSize.x,
            area.height / canvasSize.y};
}

std::vector<Rect> CanvasPainter::ChangedAreas() const {
    std::vector<Rect> areas;
    auto addArea = [&](const Rect& canvasArea) {
        const Vector2 min = glm::max(glm::floor(canvasArea.Min() * pixelsPerUnit_ + pictureCentre_) - 1.0f,
                                     Vector2(0)),
                      max = glm::min(glm::ceil(canvasArea.Max() * pixelsPerUnit_ + pictureCentre_) + 1.0f,
                                     pictureCentre_ * 2.0f);
        if (min.x < max.x && min.y < max.y) areas.push_back(Rect::Between(min, max));
    };
    for (const Rect& area : changedAreas_) addArea(area);
    for (const auto& [cache, maskIndex] : visibleGraphics_)
        if (cache->drawingCount != DrawingCount(*cache)) addArea(cache->bounds);
    return areas;
}

void CanvasPainter::Draw(Canvas& canvas, Vector2 pictureSize, const std::vector<Rect>& areasToDraw) {
    if (!std::exchange(isPrepared_, false)) Prepare(canvas, pictureSize);
    if (hasChanged_) UploadBatches();
    hasChanged_ = false;
    changedAreas_.clear();
    for (const auto& [cache, maskIndex] : visibleGraphics_) cache->drawingCount = DrawingCount(*cache);
    if (batches_.empty()) return;

    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    [[maybe_unused]] static const bool areShadersReady =
        WarmUpShaders(*vertexBuffer_, UiAtlas::Current().Page(0));
    const ShaderProgram* currentProgram = nullptr;
    for (const Rect& area : areasToDraw) {
        const Rect canvasArea = Rect::Between((area.Min() - pictureCentre_) / pixelsPerUnit_,
                                              (area.Max() - pictureCentre_) / pixelsPerUnit_);
        glScissor(static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
                  static_cast<int>(area.height));
        for (const Batch& batch : batches_)
            if (DoOverlap(batch.bounds, canvasArea)) DrawBatch(batch, currentProgram, canvas.Size() * 0.5f);
    }
    if (areasToDraw.empty())
        for (const Batch& batch : batches_) DrawBatch(batch, currentProgram, canvas.Size() * 0.5f);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void CanvasPainter::DrawBatch(const Batch& batch, const ShaderProgram*& currentProgram,
                              Vector2 halfCanvasSize) {
    UiAtlas& atlas = UiAtlas::Current();
    ShaderProgram& program = ShaderFor(batch.maskIndex >= 0, batch.hasEffects, batch.isPlain);
    if (&program != currentProgram) {
        program.Use();
        program.Set("half_", halfCanvasSize);
        currentProgram = &program;
    }
    int maskCount = 0;
    for (int i = batch.maskIndex; i >= 0 && maskCount < kMaxMasks; ++maskCount) {
        const Mask& mask = masks_[static_cast<size_t>(i)];
        std::string subscript = "[" + std::to_string(maskCount) + "]";
        const Rect& uv = mask.region.uv;
        program.Set("shape" + std::to_string(maskCount), atlas.Page(mask.region.page), maskCount + 1);
        program.Set("shapeU" + subscript, mask.uMapping);
        program.Set("shapeV" + subscript, mask.vMapping);
        program.Set("shapePlace" + subscript, Vector4(uv.x, uv.y, uv.width, uv.height));
        i = mask.parentMaskIndex;
    }
    if (maskCount > 0) program.Set("shapes", maskCount);
    // A leftover texture of a different kind would make the driver compile the shader again.
    for (int i = maskCount; maskCount > 0 && i < kMaxMasks; ++i)
        program.Set("shape" + std::to_string(i), atlas.Page(0), i + 1);
    if (!batch.isPlain)
        program.Set("picture", batch.texture ? *batch.texture : atlas.Page(std::max(batch.page, 0)), 0);
    vertexBuffer_->Draw(batch.firstIndex, batch.indices.size());
}

// Collects the visible graphics of the canvas, and finds out whether they differ from the last frame.
void CanvasPainter::GatherGraphics(Canvas& canvas) {
    paintCounts_.graphics = paintCounts_.built = paintCounts_.placed = 0;
    const std::vector<CanvasNode>& nodes = canvas.Nodes();
    std::vector<Mask> oldMasks = std::move(masks_);
    masks_.clear();
    clips_.clear();
    nodeContexts_.resize(nodes.size());
    visibleGraphics_.clear();
    for (size_t i = 0; i < nodes.size(); ++i) {
        const CanvasNode& node = nodes[i];
        Context& context = nodeContexts_[i];
        context = node.parentIndex < 0 ? Context() : nodeContexts_[static_cast<size_t>(node.parentIndex)];
        if (node.group && node.group->Enabled())
            context.alpha = Clamp01(node.group->alpha) * (node.group->ignoresParents ? 1 : context.alpha);
        if (context.alpha <= 0) { // the whole branch is invisible
            i = static_cast<size_t>(node.branchEnd) - 1;
            continue;
        }
        if (!node.rect) continue;
        UpdateContext(node, context);
        Graphic* graphic = node.graphic;
        if (!graphic || !graphic->Enabled() || graphic->color.a <= 0) continue;
        if (!graphic->cache_) {
            graphic->cache_ = std::make_unique<GraphicCache>();
            // A new `GraphicCache` can have the address of a deleted one. `MarkChangedAreas` would then take
            // it for the old graphic, whose area must be redrawn.
            for (size_t k = 0; k < lastVisibleGraphics_.size(); ++k)
                if (lastVisibleGraphics_[k].first == graphic->cache_.get())
                    changedAreas_.push_back(lastGraphicBounds_[k]);
        }
        const Rect oldBounds = graphic->cache_->bounds;
        const int oldPlacedCount = paintCounts_.placed;
        PlaceGraphic(*graphic->cache_, node, context);
        if (paintCounts_.placed != oldPlacedCount)
            changedAreas_.insert(changedAreas_.end(), {oldBounds, graphic->cache_->bounds});
        if (graphic->cache_->indices.empty()) continue;
        if (graphic->cache_->HidesEverythingBehind() && context.maskIndex < 0) visibleGraphics_.clear();
        visibleGraphics_.emplace_back(graphic->cache_.get(), context.maskIndex);
    }
    if (visibleGraphics_ != lastVisibleGraphics_ || masks_ != oldMasks) MarkChangedAreas(oldMasks);
    lastVisibleGraphics_ = visibleGraphics_;
    lastGraphicBounds_.clear();
    for (const auto& [cache, maskIndex] : visibleGraphics_) lastGraphicBounds_.push_back(cache->bounds);
    paintCounts_.graphics = static_cast<int>(visibleGraphics_.size());
}

// Marks the areas of graphics that were added, removed or reordered since the last frame: all in
// `visibleGraphics_` and `lastVisibleGraphics_`, except those with which both lists begin or end alike. Also
// marks graphics whose sprite mask has changed.
void CanvasPainter::MarkChangedAreas(const std::vector<Mask>& oldMasks) {
    hasChanged_ = true;
    const auto [newChangeStart, oldChangeStart] =
        std::ranges::mismatch(visibleGraphics_, lastVisibleGraphics_);
    const auto changeStartIndex = newChangeStart - visibleGraphics_.begin();
    const auto [newChangeEnd, oldChangeEnd] = std::ranges::mismatch(
        std::ranges::subrange(newChangeStart, visibleGraphics_.end()) | std::views::reverse,
        std::ranges::subrange(oldChangeStart, lastVisibleGraphics_.end()) | std::views::reverse);
    for (auto each = newChangeStart; each != newChangeEnd.base(); ++each)
        changedAreas_.push_back(each->first->bounds);
    const auto oldChangeEndIndex = oldChangeEnd.base() - lastVisibleGraphics_.begin();
    changedAreas_.insert(changedAreas_.end(), lastGraphicBounds_.begin() + changeStartIndex,
                         lastGraphicBounds_.begin() + oldChangeEndIndex);

    auto isMaskUnchanged = [&](int maskIndex) {
        for (; maskIndex >= 0; maskIndex = masks_[static_cast<size_t>(maskIndex)].parentMaskIndex)
            if (const auto index = static_cast<size_t>(maskIndex);
                index >= oldMasks.size() || !(masks_[index] == oldMasks[index]))
                return false;
        return true;
    };
    for (const auto& [cache, maskIndex] : visibleGraphics_)
        if (!isMaskUnchanged(maskIndex)) changedAreas_.push_back(cache->bounds);
}

// Updates the context for a node and everything below it.
void CanvasPainter::UpdateContext(const CanvasNode& node, Context& context) {
    if (node.control) {
        context.isDisabled |=
            !node.control->interactable && node.control->greysOut && node.control->IsOperable();
        context.controlSink = node.control->CurrentSink();
        context.controlHeight = node.rect->Height();
        context.shift.y -= context.controlSink;
    }
    if (node.rectMask && node.rectMask->Enabled()) AddClip(node, context);
    if (node.spriteMask && node.spriteMask->Enabled()) AddMask(node, context);
}

void CanvasPainter::AddClip(const CanvasNode& node, Context& context) {
    const Matrix4& localToWorld = node.rect->transform->LocalToWorld();
    auto toCanvas = [&](Vector2 point) {
        return Vector2(localToWorld * Vector4(point, 0, 1)) + context.shift;
    };
    const Rect rect = node.rect->LocalRect();
    const Vector4 inset = node.rectMask->inset;
    const Vector2 clipMin = rect.Min() + Vector2(inset.x, inset.w),
                  clipMax = rect.Max() - Vector2(inset.z, inset.y);
    const Vector2 corners[] = {toCanvas(clipMin), toCanvas({clipMax.x, clipMin.y}), toCanvas(clipMax),
                               toCanvas({clipMin.x, clipMax.y})};
    const Vector2 bottomEdge = corners[1] - corners[0], leftEdge = corners[3] - corners[0];
    const bool isMirrored =
        bottomEdge.x * leftEdge.y - bottomEdge.y * leftEdge.x < 0; // then the corners run clockwise

    Clip clip;
    if (context.clipIndex >= 0) clip = clips_[static_cast<size_t>(context.clipIndex)];
    Vector2 boundsMin = corners[0], boundsMax = boundsMin;
    for (int i = 0; i < 4; ++i) {
        const Vector2 corner = corners[i], edge = corners[(i + 1) % 4] - corner,
                      direction = isMirrored ? -edge : edge;
        clip.lines.emplace_back(-direction.y, direction.x, direction.y * corner.x - direction.x * corner.y);
        boundsMin = glm::min(boundsMin, corner);
        boundsMax = glm::max(boundsMax, corner);
        clip.hash.Add(corner);
    }
    if (context.clipIndex >= 0) {
        boundsMin = glm::max(boundsMin, clip.bounds.Min());
        boundsMax = glm::max(boundsMin, glm::min(boundsMax, clip.bounds.Max()));
    }
    clip.bounds = Rect::Between(boundsMin, boundsMax);
    context.clipIndex = static_cast<int>(clips_.size());
    clips_.push_back(std::move(clip));
}

void CanvasPainter::AddMask(const CanvasNode& node, Context& context) {
    const Matrix4& localToWorld = node.rect->transform->LocalToWorld();
    const Rect rect = node.rect->LocalRect();
    const auto sprite = node.spriteMask->Shape();
    if (!sprite || !sprite->picture || rect.width <= 0 || rect.height <= 0) return;
    const float pixelsPerUnit =
        std::max(UiAtlas::CanSnapToPixels(localToWorld) ? 1 : SteppedScale(localToWorld), 0.01f) *
        pixelsPerUnit_;
    const Vector2 sizeInPixels =
        glm::clamp(glm::round(rect.Size() * pixelsPerUnit), Vector2(1), Vector2(600));
    Mask mask;
    mask.region =
        UiAtlas::Current().StretchedOf(sprite, static_cast<int>(sizeInPixels.x),
                                       static_cast<int>(sizeInPixels.y), sizeInPixels.x / rect.width);
    if (mask.region.page < 0) return; // too large to be a mask
    const Matrix4 toLocal = glm::affineInverse(localToWorld);
    auto mappingOf = [&](int axis) {
        Vector3 mapping(toLocal[0][axis], toLocal[1][axis], toLocal[3][axis]);
        mapping.z -= mapping.x * context.shift.x + mapping.y * context.shift.y + rect.Min()[axis];
        return mapping / rect.Size()[axis];
    };
    mask.uMapping = mappingOf(0);
    mask.vMapping = mappingOf(1);
    mask.parentMaskIndex = context.maskIndex;
    context.maskIndex = static_cast<int>(masks_.size());
    masks_.push_back(mask);
}

// Updates the graphic's triangles on the canvas if anything that they depend on has changed.
void CanvasPainter::PlaceGraphic(GraphicCache& cache, const CanvasNode& node, const Context& context) {
    const uint32_t transformVersion = node.rect->transform->Version();
    const Matrix4& localToWorld = node.rect->transform->LocalToWorld();
    const bool canSnapToPixels = UiAtlas::CanSnapToPixels(localToWorld);
    const bool isRotated = std::abs(localToWorld[0].y) > 0.0005f || std::abs(localToWorld[1].x) > 0.0005f;
    const float pixelsPerUnit = pixelsPerUnit_ * (canSnapToPixels ? 1 : SteppedScale(localToWorld));
    if (pixelsPerUnit <= 0) {
        cache.indices.clear();
        cache.isBuilt = false;
        return;
    }
    const bool isRebuilt = RebuildMeshIfNeeded(cache, node, pixelsPerUnit, isRotated);
    if (isRebuilt) ++paintCounts_.built;

    const Clip* clip = context.clipIndex < 0 ? nullptr : &clips_[static_cast<size_t>(context.clipIndex)];
    const bool isDisabled = context.isDisabled || node.graphic->greyed;
    ChangeHash placementHash;
    placementHash.Add(Vector4(context.alpha, context.controlSink, context.shift.x, context.shift.y));
    placementHash.Add(pictureCentre_);
    placementHash.Add(uint64_t{isDisabled});
    if (clip) placementHash.Add(clip->hash);
    if (!isRebuilt && cache.transformVersion == transformVersion && cache.placementHash == placementHash)
        return;
    cache.transformVersion = transformVersion;
    cache.placementHash = placementHash;
    hasChanged_ = true;
    ++paintCounts_.placed;

    const float maxShift = 2 + context.controlSink; // the most that the code below moves a vertex
    if (clip &&
        !DoOverlap(CanvasBounds(cache.meshBounds, localToWorld, context.shift, maxShift), clip->bounds)) {
        cache.indices.clear(); // outside the mask, like most items of a long list
        return;
    }

    cache.vertices = cache.mesh.vertices;
    cache.indices = cache.mesh.indices;
    cache.parts = cache.mesh.parts;
    const Vector2 xAxis(localToWorld[0]), yAxis(localToWorld[1]);
    Vector2 origin = Vector2(localToWorld[3]) + context.shift;
    // Rounds a point to whole pixels. `pictureCentre_` may be between two pixels.
    auto snapToPixels = [&](Vector2 point) {
        return (glm::floor(point * pixelsPerUnit_ + pictureCentre_ + 0.501f) - pictureCentre_) /
               pixelsPerUnit_;
    };
    const bool snapsCorners = canSnapToPixels && cache.mesh.snap == UiMesh::Snap::Corners;
    if (canSnapToPixels && !snapsCorners) origin = snapToPixels(origin);
    // A pressed control gets flatter, because its lower edge stays in place. So do graphics on it that are
    // about as high as the control.
    const bool isFlattened = context.controlSink > 0 && cache.rect.height > context.controlHeight * 0.75f &&
                             cache.mesh.snap != UiMesh::Snap::Whole;

    cache.hasEffects = isDisabled;
    const DisabledLook disabledLook = isDisabled ? LookWhenDisabled(node) : DisabledLook::Plate;
    for (UiVertex& vertex : cache.vertices) {
        const Vector2 localPoint = vertex.position;
        Vector2 point = origin + xAxis * localPoint.x + yAxis * localPoint.y;
        if (isFlattened && localPoint.y <= cache.rect.Centre().y) point.y += context.controlSink;
        vertex.position = snapsCorners ? snapToPixels(point) : point;
        if (isDisabled) vertex.effect |= 0xFF; // removes the colours of pictures
        cache.hasEffects |= vertex.effect != 0;
        vertex.color =
            PackedPremultipliedColor(DisabledColor(UnpackedColor(vertex.color), disabledLook), context.alpha);
    }
    cache.bounds = VertexBounds(cache.vertices);
    if (clip) ClipGraphic(cache, *clip);

    cache.seeThroughArea = UiMesh::kEverywhere;
    if (clip || isRotated || isFlattened || !FillsScreen(cache)) return;
    if (node.graphic->IsOpaque()) {
        cache.seeThroughArea = {};
        return;
    }
    const Rect& localSeeThroughArea = cache.mesh.seeThroughArea;
    const Vector2 corner = origin + xAxis * localSeeThroughArea.x + yAxis * localSeeThroughArea.y,
                  oppositeCorner =
                      corner + xAxis * localSeeThroughArea.width + yAxis * localSeeThroughArea.height;
    cache.seeThroughArea = Rect::Between(glm::min(corner, oppositeCorner) - kMaxBlur / pixelsPerUnit_,
                                         glm::max(corner, oppositeCorner) + kMaxBlur / pixelsPerUnit_);
}

bool CanvasPainter::FillsScreen(const GraphicCache& cache) const {
    const Vector2 screenCorner = pictureCentre_ / pixelsPerUnit_ - 0.01f, min = cache.bounds.Min(),
                  max = cache.bounds.Max();
    return min.x <= -screenCorner.x && min.y <= -screenCorner.y && max.x >= screenCorner.x &&
           max.y >= screenCorner.y && std::ranges::all_of(cache.vertices, [](const UiVertex& vertex) {
               return vertex.color >> 24 == 255;
           });
}

void CanvasPainter::ClipGraphic(GraphicCache& cache, const Clip& clip) {
    const Rect &bounds = cache.bounds, &visibleArea = clip.bounds;
    if (!DoOverlap(bounds, visibleArea) || visibleArea.width <= 0 || visibleArea.height <= 0) {
        cache.indices.clear();
        return;
    }
    std::vector<Vector3> cuttingLines; // lines that may cut the graphic
    for (const Vector3& line : clip.lines)
        if (std::ranges::any_of(bounds.Corners(),
                                [&](Vector2 corner) { return SideOfLine(line, corner) < 0; }))
            cuttingLines.push_back(line);
    if (cuttingLines.empty()) return;
    auto isInside = [&](uint32_t vertexIndex) {
        return std::ranges::all_of(cuttingLines, [&](const Vector3& line) {
            return SideOfLine(line, cache.vertices[vertexIndex].position) >= 0;
        });
    };

    std::vector<uint32_t> clippedIndices;
    std::vector<UiVertex> polygon, clippedPolygon;
    for (UiMesh::Part& part : cache.parts) {
        auto firstIndex = static_cast<uint32_t>(clippedIndices.size());
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
            const uint32_t cornerIndices[] = {cache.indices[i], cache.indices[i + 1], cache.indices[i + 2]};
            if (std::ranges::all_of(cornerIndices, isInside)) {
                clippedIndices.insert(clippedIndices.end(), cornerIndices, cornerIndices + 3);
                continue;
            }
            polygon.clear();
            for (uint32_t cornerIndex : cornerIndices) polygon.push_back(cache.vertices[cornerIndex]);
            for (const Vector3& line : cuttingLines) {
                ClipPolygon(line, polygon, clippedPolygon);
                polygon.swap(clippedPolygon);
            }
            if (polygon.size() < 3) continue;
            auto firstVertex = static_cast<uint32_t>(cache.vertices.size());
            cache.vertices.insert(cache.vertices.end(), polygon.begin(), polygon.end());
            for (uint32_t k = 2; k < polygon.size(); ++k)
                clippedIndices.insert(clippedIndices.end(),
                                      {firstVertex, firstVertex + k - 1, firstVertex + k});
        }
        part.firstIndex = firstIndex;
        part.indexCount = static_cast<uint32_t>(clippedIndices.size()) - firstIndex;
    }
    cache.indices = std::move(clippedIndices);
    cache.bounds = bounds.Common(visibleArea);
}

// Adds a graphic to the batches. It joins an earlier batch with the same picture, unless it overlaps a later
// batch.
void CanvasPainter::AddToBatches(const GraphicCache& cache, int maskIndex) {
    auto firstVertex = static_cast<uint32_t>(vertices_.size());
    vertices_.insert(vertices_.end(), cache.vertices.begin(), cache.vertices.end());
    size_t earliestBatchIndex = 0; // parts of one graphic keep their order
    for (const UiMesh::Part& part : cache.parts) {
        if (part.indexCount == 0) continue;
        // In software rendering, reading the texture is most of the work for a pixel.
        const bool isPlainColor = part.page == UiMesh::kAnyPage && !part.texture && maskIndex < 0 &&
                                  !cache.hasEffects &&
                                  cache.bounds.width * cache.bounds.height > kMinPlainArea;
        Batch* matchingBatch = nullptr;
        for (size_t i = batches_.size(); i > earliestBatchIndex && i + kMaxJoinableBatches > batches_.size();
             --i) {
            Batch& batch = batches_[i - 1];
            bool isSamePage =
                batch.page == part.page || batch.page == UiMesh::kAnyPage || part.page == UiMesh::kAnyPage;
            if (batch.texture == part.texture && isSamePage && batch.maskIndex == maskIndex &&
                batch.isPlain == isPlainColor) {
                matchingBatch = &batch;
                break;
            }
            if (DoOverlap(batch.bounds, cache.bounds)) break;
        }
        if (matchingBatch && cache.hasEffects && !matchingBatch->hasEffects) matchingBatch = nullptr;
        if (!matchingBatch) {
            matchingBatch = &batches_.emplace_back();
            matchingBatch->texture = part.texture;
            matchingBatch->maskIndex = maskIndex;
            matchingBatch->hasEffects = cache.hasEffects;
            matchingBatch->isPlain = isPlainColor;
            matchingBatch->bounds = cache.bounds;
        }
        if (part.page != UiMesh::kAnyPage) matchingBatch->page = part.page;
        matchingBatch->bounds = matchingBatch->bounds.With(cache.bounds);
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i)
            matchingBatch->indices.push_back(firstVertex + cache.indices[i]);
        earliestBatchIndex = static_cast<size_t>(matchingBatch - batches_.data());
    }
}

void CanvasPainter::UploadBatches() {
    batches_.clear();
    vertices_.clear();
    for (const auto& [cache, maskIndex] : visibleGraphics_) AddToBatches(*cache, maskIndex);
    std::vector<uint32_t> allIndices;
    for (Batch& batch : batches_) {
        batch.firstIndex = allIndices.size();
        allIndices.insert(allIndices.end(), batch.indices.begin(), batch.indices.end());
    }
    if (!vertexBuffer_)
        vertexBuffer_ = std::make_unique<VertexBuffer>(
            std::vector<VertexBuffer::Attribute>{{0, 2, offsetof(UiVertex, position)},
                                                 {1, 2, offsetof(UiVertex, uv)},
                                                 {2, 4, offsetof(UiVertex, color), VertexBuffer::Bytes},
                                                 {3, 4, offsetof(UiVertex, effect), VertexBuffer::Bytes}},
            sizeof(UiVertex));
    vertexBuffer_->SetVertices(vertices_.data(), vertices_.size());
    vertexBuffer_->SetIndices(allIndices.data(), allIndices.size());
    paintCounts_.draws = static_cast<int>(batches_.size());
}

} // namespace engine
