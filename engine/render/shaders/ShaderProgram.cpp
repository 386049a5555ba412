#include "engine/render/shaders/ShaderProgram.h"

#include <glm/gtc/type_ptr.hpp>

#include <epoxy/gl.h>

#include "engine/base/Log.h"
#include "engine/render/pictures/Texture.h"
#include "engine/render/shaders/ShaderFiles.h"

namespace engine {

ShaderProgram::ShaderProgram(std::string name, std::string vertexSource, std::string fragmentSource)
    : name_(std::move(name)), vertexSource_(std::move(vertexSource)),
      fragmentSource_(std::move(fragmentSource)) {}

ShaderProgram::~ShaderProgram() {
    if (program_) glDeleteProgram(program_);
}

void ShaderProgram::Compile() {
    sourceEdition_ = ShaderFiles::Edition();
    unsigned newProgram = glCreateProgram();
    char errorText[2048] = "";
    auto compileShader = [&](unsigned shaderType, const std::string& source) {
        unsigned shader = glCreateShader(shaderType);
        const std::string fullSource = ShaderFiles::Include(source);
        // By default, textures are read with half the precision, which is slower in the software renderer.
        const char* sources[] = {"#version 300 es\nprecision highp float;\nprecision highp sampler2D;\n"
                                 "precision highp sampler2DShadow;\n",
                                 fullSource.c_str()};
        glShaderSource(shader, 2, sources, nullptr);
        glCompileShader(shader);
        int isCompiled = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &isCompiled);
        if (!isCompiled) {
            glGetShaderInfoLog(shader, sizeof(errorText), nullptr, errorText);
            Log::Error("shader " + name_ +
                       (shaderType == GL_VERTEX_SHADER ? " (vertices): " : " (fragments): ") + errorText);
        }
        glAttachShader(newProgram, shader);
        glDeleteShader(shader); // deleted together with the program
        return isCompiled != 0;
    };
    bool isWorking = compileShader(GL_VERTEX_SHADER, vertexSource_);
    isWorking = compileShader(GL_FRAGMENT_SHADER, fragmentSource_) && isWorking;
    if (isWorking) {
        glLinkProgram(newProgram);
        int isLinked = 0;
        glGetProgramiv(newProgram, GL_LINK_STATUS, &isLinked);
        if (!isLinked) {
            glGetProgramInfoLog(newProgram, sizeof(errorText), nullptr, errorText);
            Log::Error("shader " + name_ + ": " + errorText);
        }
        isWorking = isLinked;
    }
    // Keeps the last program that worked.
    if (!isWorking && program_ && !isBroken_) return glDeleteProgram(newProgram);
    if (program_) glDeleteProgram(program_);
    isBroken_ = !isWorking;
    program_ = newProgram;
    uniformLocations_.clear();
}

void ShaderProgram::Use() {
    if (!program_ || sourceEdition_ != ShaderFiles::Edition()) Compile();
    glUseProgram(isBroken_ ? 0 : program_);
}

int ShaderProgram::UniformLocation(std::string_view name) {
    if (isBroken_) return -1;
    for (const auto& [cachedName, location] : uniformLocations_)
        if (cachedName == name) return location;
    std::string nameCopy(name);
    int location = glGetUniformLocation(program_, nameCopy.c_str());
    uniformLocations_.emplace_back(std::move(nameCopy), location);
    return location;
}

void ShaderProgram::Set(std::string_view name, float value) {
    glUniform1f(UniformLocation(name), value);
}
void ShaderProgram::Set(std::string_view name, int value) {
    glUniform1i(UniformLocation(name), value);
}
void ShaderProgram::Set(std::string_view name, Vector2 value) {
    glUniform2f(UniformLocation(name), value.x, value.y);
}
void ShaderProgram::Set(std::string_view name, Vector3 value) {
    glUniform3f(UniformLocation(name), value.x, value.y, value.z);
}
void ShaderProgram::Set(std::string_view name, Vector4 value) {
    glUniform4f(UniformLocation(name), value.x, value.y, value.z, value.w);
}
void ShaderProgram::Set(std::string_view name, Color value) {
    glUniform4f(UniformLocation(name), value.r, value.g, value.b, value.a);
}
void ShaderProgram::Set(std::string_view name, const Matrix4& value) {
    glUniformMatrix4fv(UniformLocation(name), 1, GL_FALSE, glm::value_ptr(value));
}
void ShaderProgram::Set(std::string_view name, const glm::mat3& value) {
    glUniformMatrix3fv(UniformLocation(name), 1, GL_FALSE, glm::value_ptr(value));
}
void ShaderProgram::Set(std::string_view name, const Vector4* values, int count) {
    glUniform4fv(UniformLocation(name), count, glm::value_ptr(*values));
}
void ShaderProgram::Set(std::string_view name, Texture& texture, int textureUnit) {
    texture.Bind(textureUnit);
    glUniform1i(UniformLocation(name), textureUnit);
}

} // namespace engine
