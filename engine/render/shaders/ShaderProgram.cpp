#include "engine/render/shaders/ShaderProgram.h"

#include <glm/gtc/type_ptr.hpp>

#include <epoxy/gl.h>

#include "engine/base/Log.h"
#include "engine/render/pictures/Texture.h"
#include "engine/render/shaders/ShaderFiles.h"

namespace engine {

ShaderProgram::ShaderProgram(std::string name, std::string vertex, std::string fragment)
    : name_(std::move(name)), vertex_(std::move(vertex)), fragment_(std::move(fragment)) {}

ShaderProgram::~ShaderProgram() {
    if (program_) glDeleteProgram(program_);
}

void ShaderProgram::Build() {
    edition_ = ShaderFiles::Edition();
    unsigned program = glCreateProgram();
    char log[2048] = "";
    auto compile = [&](unsigned kind, const std::string& source) {
        unsigned shader = glCreateShader(kind);
        const std::string whole = ShaderFiles::Include(source);
        // By default, textures are read with half the precision, which is slower in the software renderer.
        const char* parts[] = {"#version 300 es\nprecision highp float;\nprecision highp sampler2D;\n"
                               "precision highp sampler2DShadow;\n",
                               whole.c_str()};
        glShaderSource(shader, 2, parts, nullptr);
        glCompileShader(shader);
        int fine = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &fine);
        if (!fine) {
            glGetShaderInfoLog(shader, sizeof(log), nullptr, log);
            Log::Error("shader " + name_ + (kind == GL_VERTEX_SHADER ? " (vertices): " : " (fragments): ") +
                       log);
        }
        glAttachShader(program, shader);
        glDeleteShader(shader); // deleted together with the program
        return fine != 0;
    };
    bool fine = compile(GL_VERTEX_SHADER, vertex_);
    fine = compile(GL_FRAGMENT_SHADER, fragment_) && fine;
    if (fine) {
        glLinkProgram(program);
        int linked = 0;
        glGetProgramiv(program, GL_LINK_STATUS, &linked);
        if (!linked) {
            glGetProgramInfoLog(program, sizeof(log), nullptr, log);
            Log::Error("shader " + name_ + ": " + log);
        }
        fine = linked;
    }
    if (!fine && program_ && !broken_) return glDeleteProgram(program); // keeps the last one that worked
    if (program_) glDeleteProgram(program_);
    broken_ = !fine;
    program_ = program;
    locations_.clear();
}

void ShaderProgram::Use() {
    if (!program_ || edition_ != ShaderFiles::Edition()) Build();
    glUseProgram(broken_ ? 0 : program_);
}

int ShaderProgram::Location(std::string_view name) {
    if (broken_) return -1;
    for (const auto& [known, location] : locations_)
        if (known == name) return location;
    std::string copy(name);
    int location = glGetUniformLocation(program_, copy.c_str());
    locations_.emplace_back(std::move(copy), location);
    return location;
}

void ShaderProgram::Set(std::string_view name, float value) {
    glUniform1f(Location(name), value);
}
void ShaderProgram::Set(std::string_view name, int value) {
    glUniform1i(Location(name), value);
}
void ShaderProgram::Set(std::string_view name, Vector2 value) {
    glUniform2f(Location(name), value.x, value.y);
}
void ShaderProgram::Set(std::string_view name, Vector3 value) {
    glUniform3f(Location(name), value.x, value.y, value.z);
}
void ShaderProgram::Set(std::string_view name, Vector4 value) {
    glUniform4f(Location(name), value.x, value.y, value.z, value.w);
}
void ShaderProgram::Set(std::string_view name, Color value) {
    glUniform4f(Location(name), value.r, value.g, value.b, value.a);
}
void ShaderProgram::Set(std::string_view name, const Matrix4& value) {
    glUniformMatrix4fv(Location(name), 1, GL_FALSE, glm::value_ptr(value));
}
void ShaderProgram::Set(std::string_view name, const glm::mat3& value) {
    glUniformMatrix3fv(Location(name), 1, GL_FALSE, glm::value_ptr(value));
}
void ShaderProgram::Set(std::string_view name, const Vector4* values, int count) {
    glUniform4fv(Location(name), count, glm::value_ptr(*values));
}
void ShaderProgram::Set(std::string_view name, Texture& texture, int unit) {
    texture.Bind(unit);
    glUniform1i(Location(name), unit);
}

} // namespace engine
