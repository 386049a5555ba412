#include "engine/render/VertexBuffer.h"

#include <epoxy/gl.h>

#include "engine/render/Display.h"

namespace engine {

VertexBuffer::VertexBuffer(std::vector<Attribute> attributes, size_t vertexSize)
    : attributes_(std::move(attributes)), vertexSize_(vertexSize) {}

VertexBuffer::~VertexBuffer() {
    if (!array_) return;
    glDeleteVertexArrays(1, array_.Address());
    glDeleteBuffers(1, vertices_.Address());
    glDeleteBuffers(1, indices_.Address());
}

void VertexBuffer::Create() {
    if (array_) {
        glBindVertexArray(array_);
        return;
    }
    vertexRoom_ = indexRoom_ = 0;
    unsigned name = 0, buffers[2];
    glGenVertexArrays(1, &name);
    array_ = name;
    glGenBuffers(2, buffers);
    vertices_ = buffers[0];
    indices_ = buffers[1];
    glBindVertexArray(array_);
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_);
    for (const Attribute& each : attributes_) {
        auto place = static_cast<unsigned>(each.location);
        auto stride = static_cast<int>(vertexSize_);
        const void* offset = reinterpret_cast<const void*>(each.offset);
        glEnableVertexAttribArray(place);
        switch (each.numbers) {
        case Floats: glVertexAttribPointer(place, each.count, GL_FLOAT, GL_FALSE, stride, offset); break;
        case Bytes:
            glVertexAttribPointer(place, each.count, GL_UNSIGNED_BYTE, GL_TRUE, stride, offset);
            break;
        case SignedBytes: glVertexAttribPointer(place, each.count, GL_BYTE, GL_TRUE, stride, offset); break;
        case WholeBytes: glVertexAttribIPointer(place, each.count, GL_UNSIGNED_BYTE, stride, offset); break;
        }
    }
}

namespace {
// Writes the data into the bound buffer. If the buffer has to grow, reserves 1.5 times the size.
void Fill(unsigned target, const void* data, size_t bytes, size_t& room) {
    if (bytes > room) {
        bool first = room == 0;
        room = first ? bytes : bytes + bytes / 2;
        glBufferData(target, static_cast<GLsizeiptr>(room), first ? data : nullptr,
                     first ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW);
        if (first) return;
    } else {
        glBufferData(target, static_cast<GLsizeiptr>(room), nullptr, GL_DYNAMIC_DRAW);
    }
    glBufferSubData(target, 0, static_cast<GLsizeiptr>(bytes), data);
}
} // namespace

void VertexBuffer::SetVertices(const void* vertices, size_t count) {
    if (!Display::Current()) return;
    Create();
    if (!count) return;
    glBindBuffer(GL_ARRAY_BUFFER, vertices_);
    Fill(GL_ARRAY_BUFFER, vertices, count * vertexSize_, vertexRoom_);
}

void VertexBuffer::SetIndices(const uint32_t* indices, size_t count) {
    if (!Display::Current()) return;
    Create();
    if (!count) return;
    Fill(GL_ELEMENT_ARRAY_BUFFER, indices, count * sizeof(uint32_t), indexRoom_);
}

void VertexBuffer::Draw(size_t firstIndex, size_t indexCount) {
    if (!array_ || !indexCount) return;
    glBindVertexArray(array_);
    glDrawElements(GL_TRIANGLES, static_cast<int>(indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(firstIndex * sizeof(uint32_t)));
}

void VertexBuffer::Draw(const std::vector<std::pair<uint32_t, uint32_t>>& ranges) {
    for (auto [first, count] : ranges) Draw(first, count);
}

} // namespace engine
