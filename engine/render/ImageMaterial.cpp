#include "engine/render/ImageMaterial.h"

#include <array>

#include <epoxy/gl.h>

#include "engine/assets/Assets.h"
#include "engine/frame/Time.h"
#include "engine/render/GraphicsName.h"
#include "engine/render/pictures/RenderTexture.h"

namespace engine {

namespace {

// One triangle that covers the whole picture. The shader computes its corners, so it needs no vertex buffer.
const char* const kVertex = R"(
out vec2 at;
void main() {
    at = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}
)";
const char* const kHead = R"(
in vec2 at;
out vec4 seen;
uniform sampler2D picture;
uniform vec2 pixel;
uniform float time;
)";
constexpr std::string_view kPass = "#pass";

unsigned Corners() {
    static GraphicsName array;
    if (!array) {
        unsigned name = 0;
        glGenVertexArrays(1, &name);
        array = name;
    }
    return array;
}

} // namespace

std::shared_ptr<ImageMaterial> ImageMaterial::Load(const std::string& location) {
    const auto text = Assets::Exists(location) ? Assets::Load<TextAsset>(location) : nullptr;
    return text ? std::make_shared<ImageMaterial>(location, text->text) : nullptr;
}

ImageMaterial::ImageMaterial(const std::string& name, std::string_view text) {
    // The text before the first "#pass" is shared by all passes.
    size_t next = text.find(kPass);
    const std::string common(text.substr(0, next));
    auto add = [&](std::string_view pass) {
        passes_.push_back(std::make_unique<ShaderProgram>(name, kVertex, kHead + common + std::string(pass)));
    };
    if (next == std::string_view::npos) add("");
    while (next != std::string_view::npos) {
        const size_t begin = next + kPass.size();
        next = text.find(kPass, begin);
        add(text.substr(begin, next - begin));
    }
}

bool ImageMaterial::Draw(Texture& picture, int pass) {
    ShaderProgram& program = *passes_.at(static_cast<size_t>(pass));
    program.Use();
    int isFine = 0;
    glGetIntegerv(GL_CURRENT_PROGRAM, &isFine);
    if (!isFine) return false;
    program.Set("picture", picture, 0);
    program.Set("pixel", 1.0f / picture.Size());
    program.Set("time", static_cast<float>(Time::time));
    for (const auto& [name, number] : numbers_)
        if (number.kind == Kind::One)
            program.Set(name, number.value.x);
        else
            program.Set(name, number.value);
    int unit = 1;
    for (const auto& [name, texture] : textures_)
        if (texture) program.Set(name, *texture, unit++);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(Corners());
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glEnable(GL_BLEND); // handlers of `Camera::onDrawn` expect it to be on
    return true;
}

bool ImageMaterial::DrawInto(RenderTexture& target, Texture& picture, int pass) {
    std::array<int, 4> view{};
    int bound = 0;
    glGetIntegerv(GL_VIEWPORT, view.data());
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &bound);
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer());
    glViewport(0, 0, target.Width(), target.Height());
    glDisable(GL_SCISSOR_TEST);
    const bool isDrawn = Draw(picture, pass);
    glEnable(GL_SCISSOR_TEST);
    glViewport(view[0], view[1], view[2], view[3]);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(bound));
    return isDrawn;
}

} // namespace engine
