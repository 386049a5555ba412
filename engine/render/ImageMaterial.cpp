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
const char* const kVertexShader = R"(
out vec2 at;
void main() {
    at = vec2(float((gl_VertexID << 1) & 2), float(gl_VertexID & 2));
    gl_Position = vec4(at * 2.0 - 1.0, 0.0, 1.0);
}
)";
const char* const kFragmentDeclarations = R"(
in vec2 at;
out vec4 seen;
uniform sampler2D picture;
uniform vec2 pixel;
uniform float time;
)";
constexpr std::string_view kPassMarker = "#pass";

unsigned EmptyVertexArray() {
    static GraphicsName vertexArray;
    if (!vertexArray) {
        unsigned vertexArrayName = 0;
        glGenVertexArrays(1, &vertexArrayName);
        vertexArray = vertexArrayName;
    }
    return vertexArray;
}

} // namespace

std::shared_ptr<ImageMaterial> ImageMaterial::Load(const std::string& location) {
    const auto file = Assets::Exists(location) ? Assets::Load<TextAsset>(location) : nullptr;
    return file ? std::make_shared<ImageMaterial>(location, file->text) : nullptr;
}

ImageMaterial::ImageMaterial(const std::string& nameInLog, std::string_view shaderCode) {
    // The text before the first "#pass" is shared by all passes.
    size_t nextPassMarker = shaderCode.find(kPassMarker);
    const std::string sharedCode(shaderCode.substr(0, nextPassMarker));
    auto addPass = [&](std::string_view passCode) {
        passes_.push_back(std::make_unique<ShaderProgram>(
            nameInLog, kVertexShader, kFragmentDeclarations + sharedCode + std::string(passCode)));
    };
    if (nextPassMarker == std::string_view::npos) addPass("");
    while (nextPassMarker != std::string_view::npos) {
        const size_t passStart = nextPassMarker + kPassMarker.size();
        nextPassMarker = shaderCode.find(kPassMarker, passStart);
        addPass(shaderCode.substr(passStart, nextPassMarker - passStart));
    }
}

bool ImageMaterial::Draw(Texture& picture, int pass) {
    ShaderProgram& program = *passes_.at(static_cast<size_t>(pass));
    program.Use();
    int currentProgram = 0;
    glGetIntegerv(GL_CURRENT_PROGRAM, &currentProgram);
    if (!currentProgram) return false;
    program.Set("picture", picture, 0);
    program.Set("pixel", 1.0f / picture.Size());
    program.Set("time", static_cast<float>(Time::time));
    for (const auto& [name, parameter] : parameters_)
        if (parameter.kind == Kind::Float)
            program.Set(name, parameter.value.x);
        else
            program.Set(name, parameter.value);
    int textureUnit = 1;
    for (const auto& [name, texture] : textures_)
        if (texture) program.Set(name, *texture, textureUnit++);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glDisable(GL_CULL_FACE);
    glBindVertexArray(EmptyVertexArray());
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glEnable(GL_BLEND); // handlers of `Camera::onDrawn` expect it to be on
    return true;
}

bool ImageMaterial::DrawInto(RenderTexture& target, Texture& picture, int pass) {
    std::array<int, 4> previousViewport{};
    int previousFramebuffer = 0;
    glGetIntegerv(GL_VIEWPORT, previousViewport.data());
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &previousFramebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, target.Framebuffer());
    glViewport(0, 0, target.Width(), target.Height());
    glDisable(GL_SCISSOR_TEST);
    const bool isDrawn = Draw(picture, pass);
    glEnable(GL_SCISSOR_TEST);
    glViewport(previousViewport[0], previousViewport[1], previousViewport[2], previousViewport[3]);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<unsigned>(previousFramebuffer));
    return isDrawn;
}

} // namespace engine
