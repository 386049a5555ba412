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
    Stamp stamp;
};

// A sprite mask: its picture, and how to map the canvas to it.
struct CanvasPainter::Shape {
    UiAtlas::Place picture;
    Vector3 u, v; // from a canvas point (x, y, 1) to 0..1 of the mask's rectangle
    int above;    // index of the next mask further up, or -1
    bool operator==(const Shape& other) const {
        return picture.page == other.picture.page && picture.uv == other.picture.uv && u == other.u &&
               v == other.v && above == other.above;
    }
};

// What a node passes on to its children.
struct CanvasPainter::Context {
    float alpha = 1;
    Vector2 shift{0}; // pressed buttons move everything below them
    // How far the control above has moved down because it is pressed.
    float sunk = 0, controlHeight = 0;
    int clip = -1, shape = -1; // indices of the masks; -1 = none
    bool off = false;          // within a disabled control
};

struct CanvasPainter::Batch {
    std::shared_ptr<Texture> texture;
    int page = UiMesh::kAnyPage;
    int shape = -1;
    bool effects = false; // some of its vertices have an effect
    bool plain = false;   // large areas of plain colour
    Rect bounds;
    std::vector<uint32_t> indices;
    size_t first = 0;
};

namespace {

constexpr int kMostShapes = 3;
constexpr float kLargePlain = 300 * 300; // square units; smaller areas join other batches, to save draw calls
constexpr size_t kLooksBack = 24;        // a graphic can join one of this many latest batches
constexpr float kSoft = 3;               // scaling a picture can blur its edges by this many pixels
// Colours of disabled controls: their faces, and the signs on them.
constexpr Color kDisabledFace{0x30 / 255.0f, 0x47 / 255.0f, 0x4F / 255.0f, 1};
constexpr Color kDisabledSign{0xB4 / 255.0f, 0xC6 / 255.0f, 0xC8 / 255.0f, 1};

// Returns the simplest shader that does the job: in software rendering, every instruction per pixel counts.
ShaderProgram& Program(bool masked, bool effects, bool plain = false) {
    static auto make = [](const char* name, const char* parts) {
        return std::make_unique<ShaderProgram>(name, "#include \"window.vert.glsl\"\n",
                                               std::string(parts) + "#include \"window.frag.glsl\"\n");
    };
    static const std::unique_ptr<ShaderProgram> programs[] = {
        make("canvas", ""), make("canvas, effects", "#define EFFECTS\n"),
        make("canvas, masked", "#define MASKED\n"),
        make("canvas, masked, effects", "#define MASKED\n#define EFFECTS\n")};
    static const std::unique_ptr<ShaderProgram> withoutPicture = make("canvas, plain", "#define PLAIN\n");
    return plain ? *withoutPicture : *programs[masked * 2 + effects];
}

// Draws something invisible with every shader and every kind of texture. The driver compiles a shader at its
// first use, which takes longer than a frame, and again for textures whose size isn't a power of two, for
// mipmaps and for unfiltered textures.
bool WarmUpShaders(VertexBuffer& buffer, Texture& picture) {
    Texture odd(Picture(3, 3)), smooth(Picture(3, 3), Texture::Filter::Smooth),
        exact(Picture(3, 3), Texture::Filter::Nearest);
    for (const bool masked : {false, true})
        for (const bool effects : {false, true}) {
            ShaderProgram& program = Program(masked, effects);
            program.Use();
            program.Set("half_", Vector2(1e9f)); // makes everything too small to be seen
            program.Set("picture", picture, 0);
            for (int i = 0; masked && i < kMostShapes; ++i)
                program.Set("shape" + std::to_string(i), picture, i + 1);
            buffer.Draw(0, 3);
            for (Texture* texture : {&smooth, &exact, &odd}) {
                if (effects || (masked && texture == &odd)) break;
                program.Set("picture", *texture, 0);
                buffer.Draw(0, 3);
            }
        }
    ShaderProgram& plain = Program(false, false, true);
    plain.Use();
    plain.Set("half_", Vector2(1e9f));
    buffer.Draw(0, 3);
    return true;
}

Rect Around(const std::vector<UiVertex>& vertices) {
    if (vertices.empty()) return {};
    Vector2 min = vertices.front().position, max = min;
    for (const UiVertex& vertex : vertices) {
        min = glm::min(min, vertex.position);
        max = glm::max(max, vertex.position);
    }
    return Rect::Between(min, max);
}

bool Overlap(const Rect& a, const Rect& b) {
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

// Returns a number that changes when a camera has drawn on a picture that the graphic shows.
uint32_t DrawingsOn(const DrawnGraphic& drawn) {
    uint32_t drawings = 0;
    for (const UiMesh::Part& part : drawn.parts)
        if (const auto* picture = dynamic_cast<const RenderTexture*>(part.texture.get()))
            drawings += picture->Drawings();
    return drawings;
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
    Vector2 shown = node.rect->Size(), spriteSize = image->sprite->size;
    float stretched = shown.x * spriteSize.y / std::max(shown.y * spriteSize.x, 0.01f);
    return stretched > 0.8f && stretched < 1.25f ? DisabledLook::Sign : DisabledLook::Gone;
}

Color Dulled(Color color, DisabledLook look) {
    const bool isTinted = color.r + color.g + color.b < 2.99f || look == DisabledLook::Sign;
    if (look == DisabledLook::Plate || !isTinted) return color;
    const Color& dull = look == DisabledLook::Face ? kDisabledFace : kDisabledSign;
    return {dull.r, dull.g, dull.b, look == DisabledLook::Gone ? 0 : color.a};
}

// Colours with one byte per channel, red in the lowest byte.
Color Unpacked(uint32_t color) {
    auto part = [&](int shift) { return static_cast<float>(color >> shift & 0xFF) / 255; };
    return {part(0), part(8), part(16), part(24)};
}
uint32_t Multiplied(Color color, float alpha) {
    float a = color.a * alpha;
    return ToByte(color.r * a) | ToByte(color.g * a) << 8 | ToByte(color.b * a) << 16 | ToByte(a) << 24;
}

// Returns a node's scale, rounded up to one of a few steps, so that glyphs aren't rendered again in each
// frame while a text grows.
float SizeStep(const Matrix4& m) {
    float size = std::max(glm::length(Vector2(m[0])), glm::length(Vector2(m[1])));
    return size < 0.01f ? 0 : std::exp2(std::ceil(std::log2(size) * 4 - 0.05f) / 4);
}

// Returns the bounds of a node's part on the canvas, extended by `farther` on each side.
Rect ReachOnCanvas(const Rect& part, const Matrix4& world, Vector2 shift, float farther) {
    Vector2 low(1e30f), high(-1e30f);
    for (Vector2 corner : part.Corners()) {
        const Vector2 point = Vector2(world * Vector4(corner, 0, 1)) + shift;
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    return Rect::Between(low - farther, high + farther);
}

// Builds the graphic's mesh if it is outdated. Returns false if it wasn't.
bool RebuildIfNeeded(DrawnGraphic& drawn, const CanvasNode& node, float pixelsPerUnit, bool isTurned) {
    Graphic& graphic = *node.graphic;
    const Rect rect = node.rect->LocalRect();
    const uint32_t generation = UiAtlas::Current().Generation();
    const bool fits = drawn.built && drawn.rect == rect && drawn.color == graphic.color &&
                      drawn.generation == generation && drawn.mesh.pixelsPerUnit == pixelsPerUnit &&
                      drawn.mesh.turned == isTurned && !graphic.LooksDifferent();
    if (fits) return false;
    drawn.built = true;
    drawn.rect = rect;
    drawn.color = graphic.color;
    drawn.generation = generation;
    drawn.mesh.Clear();
    drawn.mesh.pixelsPerUnit = pixelsPerUnit;
    drawn.mesh.turned = isTurned;
    if (!Guarded("drawing", &graphic, [&] { graphic.Build(drawn.mesh); })) drawn.mesh.Clear();
    drawn.reach = Around(drawn.mesh.vertices);
    return true;
}

// Returns on which side of a clip's line a point is; negative = outside.
float Side(const Vector3& line, Vector2 point) {
    return line.x * point.x + line.y * point.y + line.z;
}

UiVertex Mixed(const UiVertex& from, const UiVertex& to, float share) {
    UiVertex mixed = from;
    mixed.position += (to.position - from.position) * share;
    mixed.uv += (to.uv - from.uv) * share;
    for (int byte = 0; byte < 32; byte += 8) {
        const auto one = static_cast<float>(from.color >> byte & 0xFF),
                   other = static_cast<float>(to.color >> byte & 0xFF);
        mixed.color = (mixed.color & ~(0xFFu << byte)) |
                      static_cast<uint32_t>(one + (other - one) * share + 0.5f) << byte;
    }
    return mixed;
}

void KeepInside(const Vector3& line, const std::vector<UiVertex>& shape, std::vector<UiVertex>& inside) {
    inside.clear();
    for (size_t i = 0; i < shape.size(); ++i) {
        const UiVertex &from = shape[i], &to = shape[(i + 1) % shape.size()];
        const float before = Side(line, from.position), after = Side(line, to.position);
        if (before >= 0) inside.push_back(from);
        if ((before >= 0) != (after >= 0)) inside.push_back(Mixed(from, to, before / (before - after)));
    }
}

} // namespace

CanvasPainter::CanvasPainter() = default;
CanvasPainter::~CanvasPainter() = default;

void CanvasPainter::Prepare(Canvas& canvas, Vector2 size) {
    Vector2 units = canvas.Size();
    float scale = size.x / units.x;
    if (scale != scale_ || size * 0.5f != middle_) {
        scale_ = scale;
        middle_ = size * 0.5f;
        changed_ = true;
        stale_.push_back({units.x * -0.5f, units.y * -0.5f, units.x, units.y});
    }
    UiAtlas::Current().Tidy();
    Gather(canvas);
    prepared_ = true;
}

bool CanvasPainter::HidesAll() const {
    return !order_.empty() && order_.front().first->Hides() && order_.front().second < 0;
}

Rect CanvasPainter::Open() const {
    const Vector2 whole = middle_ * 2.0f / scale_;
    Rect open{whole.x * -0.5f, whole.y * -0.5f, whole.x, whole.y};
    for (const auto& [drawn, shape] : order_)
        if (shape < 0) open = open.Common(drawn->open);
    return {open.x / whole.x + 0.5f, open.y / whole.y + 0.5f, open.width / whole.x, open.height / whole.y};
}

std::vector<Rect> CanvasPainter::ChangedParts() const {
    std::vector<Rect> parts;
    auto add = [&](const Rect& part) {
        const Vector2 low = glm::max(glm::floor(part.Min() * scale_ + middle_) - 1.0f, Vector2(0)),
                      high = glm::min(glm::ceil(part.Max() * scale_ + middle_) + 1.0f, middle_ * 2.0f);
        if (low.x < high.x && low.y < high.y) parts.push_back(Rect::Between(low, high));
    };
    for (const Rect& part : stale_) add(part);
    for (const auto& [drawn, shape] : order_)
        if (drawn->drawings != DrawingsOn(*drawn)) add(drawn->bounds);
    return parts;
}

void CanvasPainter::Draw(Canvas& canvas, Vector2 size, const std::vector<Rect>& parts) {
    if (!std::exchange(prepared_, false)) Prepare(canvas, size);
    if (changed_) Send();
    changed_ = false;
    stale_.clear();
    for (const auto& [drawn, shape] : order_) drawn->drawings = DrawingsOn(*drawn);
    if (batches_.empty()) return;

    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    [[maybe_unused]] static const bool isReady = WarmUpShaders(*buffer_, UiAtlas::Current().Page(0));
    const ShaderProgram* used = nullptr;
    for (const Rect& part : parts) {
        const Rect open = Rect::Between((part.Min() - middle_) / scale_, (part.Max() - middle_) / scale_);
        glScissor(static_cast<int>(part.x), static_cast<int>(part.y), static_cast<int>(part.width),
                  static_cast<int>(part.height));
        for (const Batch& batch : batches_)
            if (Overlap(batch.bounds, open)) Show(batch, used, canvas.Size() * 0.5f);
    }
    if (parts.empty())
        for (const Batch& batch : batches_) Show(batch, used, canvas.Size() * 0.5f);
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void CanvasPainter::Show(const Batch& batch, const ShaderProgram*& used, Vector2 half) {
    UiAtlas& atlas = UiAtlas::Current();
    ShaderProgram& program = Program(batch.shape >= 0, batch.effects, batch.plain);
    if (&program != used) {
        program.Use();
        program.Set("half_", half);
        used = &program;
    }
    int shapes = 0;
    for (int i = batch.shape; i >= 0 && shapes < kMostShapes; ++shapes) {
        const Shape& shape = shapes_[static_cast<size_t>(i)];
        std::string index = "[" + std::to_string(shapes) + "]";
        const Rect& uv = shape.picture.uv;
        program.Set("shape" + std::to_string(shapes), atlas.Page(shape.picture.page), shapes + 1);
        program.Set("shapeU" + index, shape.u);
        program.Set("shapeV" + index, shape.v);
        program.Set("shapePlace" + index, Vector4(uv.x, uv.y, uv.width, uv.height));
        i = shape.above;
    }
    if (shapes > 0) program.Set("shapes", shapes);
    // A leftover texture of a different kind would make the driver compile the shader again.
    for (int i = shapes; shapes > 0 && i < kMostShapes; ++i)
        program.Set("shape" + std::to_string(i), atlas.Page(0), i + 1);
    if (!batch.plain)
        program.Set("picture", batch.texture ? *batch.texture : atlas.Page(std::max(batch.page, 0)), 0);
    buffer_->Draw(batch.first, batch.indices.size());
}

// Collects the visible graphics of the canvas, and finds out whether they differ from the last frame.
void CanvasPainter::Gather(Canvas& canvas) {
    counts_.graphics = counts_.built = counts_.placed = 0;
    const std::vector<CanvasNode>& nodes = canvas.Nodes();
    std::vector<Shape> before = std::move(shapes_);
    shapes_.clear();
    clips_.clear();
    contexts_.resize(nodes.size());
    order_.clear();
    for (size_t i = 0; i < nodes.size(); ++i) {
        const CanvasNode& node = nodes[i];
        Context& context = contexts_[i];
        context = node.parent < 0 ? Context() : contexts_[static_cast<size_t>(node.parent)];
        if (node.group && node.group->Enabled())
            context.alpha = Clamp01(node.group->alpha) * (node.group->ignoresParents ? 1 : context.alpha);
        if (context.alpha <= 0) { // the whole branch is invisible
            i = static_cast<size_t>(node.end) - 1;
            continue;
        }
        if (!node.rect) continue;
        Enter(node, context);
        Graphic* graphic = node.graphic;
        if (!graphic || !graphic->Enabled() || graphic->color.a <= 0) continue;
        if (!graphic->drawn_) {
            graphic->drawn_ = std::make_unique<DrawnGraphic>();
            // A new `DrawnGraphic` can have the address of a deleted one. `FindChanges` would then take it
            // for the old graphic, whose area must be redrawn.
            for (size_t k = 0; k < lastOrder_.size(); ++k)
                if (lastOrder_[k].first == graphic->drawn_.get()) stale_.push_back(lastBounds_[k]);
        }
        const Rect before = graphic->drawn_->bounds;
        const int placed = counts_.placed;
        Place(*graphic->drawn_, node, context);
        if (counts_.placed != placed) stale_.insert(stale_.end(), {before, graphic->drawn_->bounds});
        if (graphic->drawn_->indices.empty()) continue;
        if (graphic->drawn_->Hides() && context.shape < 0) order_.clear();
        order_.emplace_back(graphic->drawn_.get(), context.shape);
    }
    if (order_ != lastOrder_ || shapes_ != before) FindChanges(before);
    lastOrder_ = order_;
    lastBounds_.clear();
    for (const auto& [drawn, shape] : order_) lastBounds_.push_back(drawn->bounds);
    counts_.graphics = static_cast<int>(order_.size());
}

// Marks the areas of graphics that were added, removed or reordered since the last frame: all in `order_` and
// `lastOrder_`, except those with which both lists begin or end alike. Also marks graphics whose sprite mask
// has changed.
void CanvasPainter::FindChanges(const std::vector<Shape>& shapesBefore) {
    changed_ = true;
    const auto [now, then] = std::ranges::mismatch(order_, lastOrder_);
    const auto first = now - order_.begin();
    const auto [nowEnd, thenEnd] =
        std::ranges::mismatch(std::ranges::subrange(now, order_.end()) | std::views::reverse,
                              std::ranges::subrange(then, lastOrder_.end()) | std::views::reverse);
    for (auto each = now; each != nowEnd.base(); ++each) stale_.push_back(each->first->bounds);
    const auto last = thenEnd.base() - lastOrder_.begin();
    stale_.insert(stale_.end(), lastBounds_.begin() + first, lastBounds_.begin() + last);

    auto isUnchanged = [&](int shape) {
        for (; shape >= 0; shape = shapes_[static_cast<size_t>(shape)].above)
            if (const auto at = static_cast<size_t>(shape);
                at >= shapesBefore.size() || !(shapes_[at] == shapesBefore[at]))
                return false;
        return true;
    };
    for (const auto& [drawn, shape] : order_)
        if (!isUnchanged(shape)) stale_.push_back(drawn->bounds);
}

// Updates the context for a node and everything below it.
void CanvasPainter::Enter(const CanvasNode& node, Context& context) {
    if (node.control) {
        context.off |= !node.control->interactable && node.control->greysOut && node.control->IsOperable();
        context.sunk = node.control->CurrentSink();
        context.controlHeight = node.rect->Height();
        context.shift.y -= context.sunk;
    }
    if (node.rectMask && node.rectMask->Enabled()) AddClip(node, context);
    if (node.spriteMask && node.spriteMask->Enabled()) AddShape(node, context);
}

void CanvasPainter::AddClip(const CanvasNode& node, Context& context) {
    const Matrix4& world = node.rect->transform->LocalToWorld();
    auto onCanvas = [&](Vector2 point) { return Vector2(world * Vector4(point, 0, 1)) + context.shift; };
    const Rect rect = node.rect->LocalRect();
    const Vector4 inset = node.rectMask->inset;
    const Vector2 min = rect.Min() + Vector2(inset.x, inset.w), max = rect.Max() - Vector2(inset.z, inset.y);
    const Vector2 corners[] = {onCanvas(min), onCanvas({max.x, min.y}), onCanvas(max),
                               onCanvas({min.x, max.y})};
    const Vector2 across = corners[1] - corners[0], up = corners[3] - corners[0];
    const bool isMirrored = across.x * up.y - across.y * up.x < 0; // then the corners run clockwise

    Clip clip;
    if (context.clip >= 0) clip = clips_[static_cast<size_t>(context.clip)];
    Vector2 low = corners[0], high = low;
    for (int i = 0; i < 4; ++i) {
        const Vector2 from = corners[i], side = corners[(i + 1) % 4] - from,
                      along = isMirrored ? -side : side;
        clip.lines.emplace_back(-along.y, along.x, along.y * from.x - along.x * from.y);
        low = glm::min(low, from);
        high = glm::max(high, from);
        clip.stamp.Add(from);
    }
    if (context.clip >= 0) {
        low = glm::max(low, clip.bounds.Min());
        high = glm::max(low, glm::min(high, clip.bounds.Max()));
    }
    clip.bounds = Rect::Between(low, high);
    context.clip = static_cast<int>(clips_.size());
    clips_.push_back(std::move(clip));
}

void CanvasPainter::AddShape(const CanvasNode& node, Context& context) {
    const Matrix4& world = node.rect->transform->LocalToWorld();
    const Rect rect = node.rect->LocalRect();
    const auto sprite = node.spriteMask->Shape();
    if (!sprite || !sprite->picture || rect.width <= 0 || rect.height <= 0) return;
    const float size = std::max(UiAtlas::IsOnPixels(world) ? 1 : SizeStep(world), 0.01f) * scale_;
    const Vector2 pixels = glm::clamp(glm::round(rect.Size() * size), Vector2(1), Vector2(600));
    Shape shape;
    shape.picture = UiAtlas::Current().StretchedOf(sprite, static_cast<int>(pixels.x),
                                                   static_cast<int>(pixels.y), pixels.x / rect.width);
    if (shape.picture.page < 0) return; // too large to be a mask
    const Matrix4 toLocal = glm::affineInverse(world);
    auto row = [&](int axis) {
        Vector3 line(toLocal[0][axis], toLocal[1][axis], toLocal[3][axis]);
        line.z -= line.x * context.shift.x + line.y * context.shift.y + rect.Min()[axis];
        return line / rect.Size()[axis];
    };
    shape.u = row(0);
    shape.v = row(1);
    shape.above = context.shape;
    context.shape = static_cast<int>(shapes_.size());
    shapes_.push_back(shape);
}

// Updates the graphic's triangles on the canvas if anything that they depend on has changed.
void CanvasPainter::Place(DrawnGraphic& drawn, const CanvasNode& node, const Context& context) {
    const uint32_t version = node.rect->transform->Version();
    const Matrix4& world = node.rect->transform->LocalToWorld();
    const bool isOnPixels = UiAtlas::IsOnPixels(world);
    const bool isTurned = std::abs(world[0].y) > 0.0005f || std::abs(world[1].x) > 0.0005f;
    const float pixelsPerUnit = scale_ * (isOnPixels ? 1 : SizeStep(world));
    if (pixelsPerUnit <= 0) {
        drawn.indices.clear();
        drawn.built = false;
        return;
    }
    const bool isAnew = RebuildIfNeeded(drawn, node, pixelsPerUnit, isTurned);
    if (isAnew) ++counts_.built;

    const Clip* clip = context.clip < 0 ? nullptr : &clips_[static_cast<size_t>(context.clip)];
    const bool isOff = context.off || node.graphic->greyed;
    Stamp stamp;
    stamp.Add(Vector4(context.alpha, context.sunk, context.shift.x, context.shift.y));
    stamp.Add(middle_);
    stamp.Add(uint64_t{isOff});
    if (clip) stamp.Add(clip->stamp);
    if (!isAnew && drawn.transformVersion == version && drawn.placedIn == stamp) return;
    drawn.transformVersion = version;
    drawn.placedIn = stamp;
    changed_ = true;
    ++counts_.placed;

    const float moved = 2 + context.sunk; // the most that the code below moves a vertex
    if (clip && !Overlap(ReachOnCanvas(drawn.reach, world, context.shift, moved), clip->bounds)) {
        drawn.indices.clear(); // outside the mask, like most items of a long list
        return;
    }

    drawn.vertices = drawn.mesh.vertices;
    drawn.indices = drawn.mesh.indices;
    drawn.parts = drawn.mesh.parts;
    const Vector2 across(world[0]), up(world[1]);
    Vector2 origin = Vector2(world[3]) + context.shift;
    // Rounds a point to whole pixels. `middle_` may be between two pixels.
    auto snapped = [&](Vector2 point) {
        return (glm::floor(point * scale_ + middle_ + 0.501f) - middle_) / scale_;
    };
    const bool snapsCorners = isOnPixels && drawn.mesh.snap == UiMesh::Snap::Corners;
    if (isOnPixels && !snapsCorners) origin = snapped(origin);
    // A pressed control gets flatter, because its lower edge stays in place. So do graphics on it that are
    // about as high as the control.
    const bool flattens = context.sunk > 0 && drawn.rect.height > context.controlHeight * 0.75f &&
                          drawn.mesh.snap != UiMesh::Snap::Whole;

    drawn.effects = isOff;
    const DisabledLook look = isOff ? LookWhenDisabled(node) : DisabledLook::Plate;
    for (UiVertex& vertex : drawn.vertices) {
        const Vector2 local = vertex.position;
        Vector2 point = origin + across * local.x + up * local.y;
        if (flattens && local.y <= drawn.rect.Centre().y) point.y += context.sunk;
        vertex.position = snapsCorners ? snapped(point) : point;
        if (isOff) vertex.effect |= 0xFF; // removes the colours of pictures
        drawn.effects |= vertex.effect != 0;
        vertex.color = Multiplied(Dulled(Unpacked(vertex.color), look), context.alpha);
    }
    drawn.bounds = Around(drawn.vertices);
    if (clip) CutOff(drawn, *clip);

    drawn.open = UiMesh::kEverywhere;
    if (clip || isTurned || flattens || !FillsScreen(drawn)) return;
    if (node.graphic->IsOpaque()) {
        drawn.open = {};
        return;
    }
    const Rect& localOpen = drawn.mesh.open;
    const Vector2 corner = origin + across * localOpen.x + up * localOpen.y,
                  other = corner + across * localOpen.width + up * localOpen.height;
    drawn.open =
        Rect::Between(glm::min(corner, other) - kSoft / scale_, glm::max(corner, other) + kSoft / scale_);
}

bool CanvasPainter::FillsScreen(const DrawnGraphic& drawn) const {
    const Vector2 edge = middle_ / scale_ - 0.01f, low = drawn.bounds.Min(), high = drawn.bounds.Max();
    return low.x <= -edge.x && low.y <= -edge.y && high.x >= edge.x && high.y >= edge.y &&
           std::ranges::all_of(drawn.vertices, [](const UiVertex& each) { return each.color >> 24 == 255; });
}

void CanvasPainter::CutOff(DrawnGraphic& drawn, const Clip& clip) {
    const Rect &all = drawn.bounds, &open = clip.bounds;
    if (!Overlap(all, open) || open.width <= 0 || open.height <= 0) {
        drawn.indices.clear();
        return;
    }
    std::vector<Vector3> cutting; // lines that may cut the graphic
    for (const Vector3& line : clip.lines)
        if (std::ranges::any_of(all.Corners(), [&](Vector2 corner) { return Side(line, corner) < 0; }))
            cutting.push_back(line);
    if (cutting.empty()) return;
    auto isInside = [&](uint32_t corner) {
        return std::ranges::all_of(
            cutting, [&](const Vector3& line) { return Side(line, drawn.vertices[corner].position) >= 0; });
    };

    std::vector<uint32_t> indices;
    std::vector<UiVertex> shape, cut;
    for (UiMesh::Part& part : drawn.parts) {
        auto first = static_cast<uint32_t>(indices.size());
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
            const uint32_t corners[] = {drawn.indices[i], drawn.indices[i + 1], drawn.indices[i + 2]};
            if (std::ranges::all_of(corners, isInside)) {
                indices.insert(indices.end(), corners, corners + 3);
                continue;
            }
            shape.clear();
            for (uint32_t corner : corners) shape.push_back(drawn.vertices[corner]);
            for (const Vector3& line : cutting) {
                KeepInside(line, shape, cut);
                shape.swap(cut);
            }
            if (shape.size() < 3) continue;
            auto base = static_cast<uint32_t>(drawn.vertices.size());
            drawn.vertices.insert(drawn.vertices.end(), shape.begin(), shape.end());
            for (uint32_t k = 2; k < shape.size(); ++k)
                indices.insert(indices.end(), {base, base + k - 1, base + k});
        }
        part.firstIndex = first;
        part.indexCount = static_cast<uint32_t>(indices.size()) - first;
    }
    drawn.indices = std::move(indices);
    drawn.bounds = all.Common(open);
}

// Adds a graphic to the batches. It joins an earlier batch with the same picture, unless it overlaps a later
// batch.
void CanvasPainter::Join(const DrawnGraphic& drawn, int shape) {
    auto base = static_cast<uint32_t>(vertices_.size());
    vertices_.insert(vertices_.end(), drawn.vertices.begin(), drawn.vertices.end());
    size_t earliest = 0; // parts of one graphic keep their order
    for (const UiMesh::Part& part : drawn.parts) {
        if (part.indexCount == 0) continue;
        // In software rendering, reading the texture is most of the work for a pixel.
        const bool plain = part.page == UiMesh::kAnyPage && !part.texture && shape < 0 && !drawn.effects &&
                           drawn.bounds.width * drawn.bounds.height > kLargePlain;
        Batch* fitting = nullptr;
        for (size_t i = batches_.size(); i > earliest && i + kLooksBack > batches_.size(); --i) {
            Batch& batch = batches_[i - 1];
            bool samePage =
                batch.page == part.page || batch.page == UiMesh::kAnyPage || part.page == UiMesh::kAnyPage;
            if (batch.texture == part.texture && samePage && batch.shape == shape && batch.plain == plain) {
                fitting = &batch;
                break;
            }
            if (Overlap(batch.bounds, drawn.bounds)) break;
        }
        if (fitting && drawn.effects && !fitting->effects) fitting = nullptr;
        if (!fitting) {
            fitting = &batches_.emplace_back();
            fitting->texture = part.texture;
            fitting->shape = shape;
            fitting->effects = drawn.effects;
            fitting->plain = plain;
            fitting->bounds = drawn.bounds;
        }
        if (part.page != UiMesh::kAnyPage) fitting->page = part.page;
        fitting->bounds = fitting->bounds.With(drawn.bounds);
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i)
            fitting->indices.push_back(base + drawn.indices[i]);
        earliest = static_cast<size_t>(fitting - batches_.data());
    }
}

void CanvasPainter::Send() {
    batches_.clear();
    vertices_.clear();
    for (const auto& [drawn, shape] : order_) Join(*drawn, shape);
    std::vector<uint32_t> indices;
    for (Batch& batch : batches_) {
        batch.first = indices.size();
        indices.insert(indices.end(), batch.indices.begin(), batch.indices.end());
    }
    if (!buffer_)
        buffer_ = std::make_unique<VertexBuffer>(
            std::vector<VertexBuffer::Attribute>{{0, 2, offsetof(UiVertex, position)},
                                                 {1, 2, offsetof(UiVertex, uv)},
                                                 {2, 4, offsetof(UiVertex, color), VertexBuffer::Bytes},
                                                 {3, 4, offsetof(UiVertex, effect), VertexBuffer::Bytes}},
            sizeof(UiVertex));
    buffer_->SetVertices(vertices_.data(), vertices_.size());
    buffer_->SetIndices(indices.data(), indices.size());
    counts_.draws = static_cast<int>(batches_.size());
}

} // namespace engine
