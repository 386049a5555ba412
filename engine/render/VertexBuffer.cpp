#include "engine/render/VertexBuffer.h"

#include <epoxy/gl.h>

#include "engine/render/Display.h"

namespace engine {

VertexBuffer::VertexBuffer(std::vector<Attribute> attributes, size_t vertexSize)
    : attributes_(std::move(attributes)), vertexSize_(vertexSize) {}

VertexBuffer::~VertexBuffer() {
    if (!vertexArray_) return;
    glDeleteVertexArrays(1, vertexArray_.Address());
    glDeleteBuffers(1, vertexBuffer_.Address());
    glDeleteBuffers(1, indexBuffer_.Address());
}

void VertexBuffer::CreateOrBindVertexArray() {
    if (vertexArray_) {
        glBindVertexArray(vertexArray_);
        return;
    }
    vertexCapacityBytes_ = indexCapacityBytes_ = 0;
    unsigned vertexArrayName = 0, bufferNames[2];
    glGenVertexArrays(1, &vertexArrayName);
    vertexArray_ = vertexArrayName;
    glGenBuffers(2, bufferNames);
    vertexBuffer_ = bufferNames[0];
    indexBuffer_ = bufferNames[1];
    glBindVertexArray(vertexArray_);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer_);
    for (const Attribute& attribute : attributes_) {
        auto location = static_cast<unsigned>(attribute.location);
        auto stride = static_cast<int>(vertexSize_);
        const void* offset = reinterpret_cast<const void*>(attribute.offset);
        glEnableVertexAttribArray(location);
        switch (attribute.numbers) {
        case Floats:
            glVertexAttribPointer(location, attribute.count, GL_FLOAT, GL_FALSE, stride, offset);
            break;
        case Bytes:
            glVertexAttribPointer(location, attribute.count, GL_UNSIGNED_BYTE, GL_TRUE, stride, offset);
            break;
        case SignedBytes:
            glVertexAttribPointer(location, attribute.count, GL_BYTE, GL_TRUE, stride, offset);
            break;
        case WholeBytes:
            glVertexAttribIPointer(location, attribute.count, GL_UNSIGNED_BYTE, stride, offset);
            break;
        }
    }
}

namespace {
// Writes the data into the bound buffer. If the buffer has to grow, reserves 1.5 times the size.
void FillBuffer(unsigned bufferTarget, const void* data, size_t byteCount, size_t& capacityBytes) {
    if (byteCount > capacityBytes) {
        bool isFirstUse = capacityBytes == 0;
        capacityBytes = isFirstUse ? byteCount : byteCount + byteCount / 2;
        glBufferData(bufferTarget, static_cast<GLsizeiptr>(capacityBytes), isFirstUse ? data : nullptr,
                     isFirstUse ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW);
        if (isFirstUse) return;
    } else {
        glBufferData(bufferTarget, static_cast<GLsizeiptr>(capacityBytes), nullptr, GL_DYNAMIC_DRAW);
    }
    glBufferSubData(bufferTarget, 0, static_cast<GLsizeiptr>(byteCount), data);
}
} // namespace

void VertexBuffer::SetVertices(const void* vertices, size_t count) {
    if (!Display::Current()) return;
    CreateOrBindVertexArray();
    if (!count) return;
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer_);
    FillBuffer(GL_ARRAY_BUFFER, vertices, count * vertexSize_, vertexCapacityBytes_);
}

void VertexBuffer::SetIndices(const uint32_t* indices, size_t count) {
    if (!Display::Current()) return;
    CreateOrBindVertexArray();
    if (!count) return;
    FillBuffer(GL_ELEMENT_ARRAY_BUFFER, indices, count * sizeof(uint32_t), indexCapacityBytes_);
}

void VertexBuffer::Draw(size_t firstIndex, size_t indexCount) {
    if (!vertexArray_ || !indexCount) return;
    glBindVertexArray(vertexArray_);
    glDrawElements(GL_TRIANGLES, static_cast<int>(indexCount), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(firstIndex * sizeof(uint32_t)));
}

void VertexBuffer::Draw(const std::vector<std::pair<uint32_t, uint32_t>>& ranges) {
    for (auto [first, count] : ranges) Draw(first, count);
}

} // namespace engine
