#include "engine/render/effects/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem)

template <class F>
void ParticleSystem::Each(F&& call) {
    for (const Ref<ParticleSystem>& system : object->AllBelow<ParticleSystem>())
        if (system) call(*system);
}

void ParticleSystem::Play() {
    Each([](ParticleSystem& system) {
        if (system.state_ == State::Stopped) {
            system.time_ = system.due_ = 0;
            system.burstDone_ = false;
        }
        system.state_ = State::Playing;
    });
}

void ParticleSystem::Stop() {
    Each([](ParticleSystem& system) { system.state_ = State::Stopped; });
}

void ParticleSystem::Pause() {
    Each([](ParticleSystem& system) {
        if (system.state_ == State::Playing) system.state_ = State::Paused;
    });
}

void ParticleSystem::Clear() {
    Each([](ParticleSystem& system) {
        system.state_ = State::Stopped;
        system.particles_.clear();
    });
}

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    static uint32_t made = 0;
    if (!randomState_) randomState_ = ++made * 2654435761u | 1;
    if (!playOnEnabled) return;
    time_ = due_ = 0;
    burstDone_ = false;
    state_ = State::Playing;
}

void ParticleSystem::OnDisabled() {
    state_ = State::Stopped;
    particles_.clear();
    Renderer::OnDisabled();
}

float ParticleSystem::Random(float from, float to) {
    randomState_ ^= randomState_ << 13;
    randomState_ ^= randomState_ >> 17;
    randomState_ ^= randomState_ << 5;
    return from + (to - from) * static_cast<float>(randomState_ >> 8) / 16777215.0f;
}

void ParticleSystem::AddParticle() {
    if (Count() >= most) return;
    auto inBall = [this] {
        for (;;) {
            Vector3 at(Random(-1, 1), Random(-1, 1), Random(-1, 1));
            if (glm::dot(at, at) <= 1) return at;
        }
    };
    Particle made{};
    Vector3 direction = kForward;
    switch (shape) {
    case ParticleShape::Point: direction = Normalized(inBall()); break;
    case ParticleShape::Ball:
        made.at = inBall();
        direction = Normalized(made.at);
        made.at *= extent.x;
        break;
    case ParticleShape::Box: made.at = Vector3(Random(-1, 1), Random(-1, 1), Random(-1, 1)) * extent; break;
    case ParticleShape::Cone: {
        float around = Random(0, 2 * 3.14159265f), out = std::sqrt(Random(0, 1));
        Vector3 side(std::cos(around), std::sin(around), 0);
        made.at = side * out * extent.x;
        direction = kForward + side * out * std::tan(glm::radians(std::min(angle, 89.0f)));
        direction = Normalized(direction);
        break;
    }
    }
    const float scale = transform->LossyScale().x;
    made.velocity = direction * Random(speed.x, speed.y) * scale;
    if (inWorld) {
        made.at = transform->TransformPoint(made.at);
        made.velocity = transform->TransformDirection(made.velocity);
    }
    made.life = std::max(Random(lifetime.x, lifetime.y), 1e-3f);
    made.size = Random(size.x, size.y) * scale;
    made.turn = Random(turn.x, turn.y);
    made.angle = turn == Vector2(0) && !mesh ? 0 : Random(0, 360);
    made.color = Lerp(color, colorB, Random(0, 1));
    particles_.push_back(made);
}

void ParticleSystem::Emit(int count) {
    for (; count > 0; --count) AddParticle();
}

void ParticleSystem::OnLateUpdate() {
    if (state_ != State::Paused && Time::dt > 0) Advance(std::max(Time::dt, slowest * Time::realDt));
}

void ParticleSystem::Advance(float dt) {
    if (dt <= 0) return;
    const Vector3 down = inWorld ? Vector3(0, -1, 0) : transform->InverseTransformDirection({0, -1, 0});
    const Vector3 fall = down * gravity * transform->LossyScale().x;
    for (Particle& each : particles_) {
        each.age += dt;
        each.velocity = (each.velocity + fall * dt) * std::max(0.0f, 1 - drag * dt);
        each.at += each.velocity * dt;
        each.angle += each.turn * dt;
    }
    std::erase_if(particles_, [](const Particle& each) { return each.age >= each.life; });
    if (state_ != State::Playing) return;

    time_ += dt;
    if (time_ < startDelay) return;
    if (!burstDone_) Emit(burst);
    burstDone_ = true;
    for (due_ += rate * dt; due_ >= 1; --due_) AddParticle();
    if (time_ < startDelay + seconds) return;
    if (loops) {
        time_ = startDelay + std::fmod(time_ - startDelay, std::max(seconds, 1e-3f));
        burstDone_ = false;
    } else {
        state_ = State::Stopped;
    }
}

Bounds ParticleSystem::WorldBounds() const {
    Bounds bounds{transform->Position(), transform->Position()};
    float widest = 0;
    for (const Particle& each : particles_) {
        bounds.Add(inWorld ? each.at : transform->TransformPoint(each.at));
        widest = std::max(widest, each.size + stretch * glm::length(each.velocity));
    }
    return {bounds.min - widest, bounds.max + widest};
}

void ParticleSystem::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || particles_.empty() || list.sight.ofSun) return;

    bool pictured = material->CurrentLook().texture.texture != nullptr;
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<std::pair<float, const Particle*>> order; // far ones first
    for (const Particle& each : particles_) {
        Vector3 at = inWorld ? each.at : transform->TransformPoint(each.at);
        order.emplace_back(-glm::distance(at, list.sight.eye), &each);
    }
    std::ranges::sort(order);

    for (const auto& [distance, each] : order) {
        float part = each->age / each->life;
        float wide = each->size * (sizeOverLife.Empty() ? 1 : sizeOverLife.At(part));
        Color tint = each->color;
        tint.a *= alphaOverLife.Empty() ? std::min(1.0f, (1 - part) * 3) : alphaOverLife.At(part);
        Vector3 at = inWorld ? each->at : transform->TransformPoint(each->at);
        auto first = static_cast<uint32_t>(vertices.size());
        if (mesh) {
            Quaternion turned = AngleAxis(each->angle, Normalized(Vector3(0.4f, 1, 0.3f)));
            for (size_t i = 0; i < mesh->positions.size(); ++i) {
                Color vertexColor = i < mesh->colors.size() ? mesh->colors[i] : Color();
                vertices.emplace_back(at + turned * mesh->positions[i] * wide,
                                      turned * (i < mesh->normals.size() ? mesh->normals[i] : kUp),
                                      Color{vertexColor.r * tint.r, vertexColor.g * tint.g,
                                            vertexColor.b * tint.b, vertexColor.a * tint.a},
                                      i < mesh->uvs.size() ? mesh->uvs[i] : Vector2(0));
            }
            for (uint32_t index : mesh->indices) indices.push_back(first + index);
            continue;
        }
        Vector3 right = list.sight.right, up = list.sight.up;
        if (stretch > 0 && glm::length(each->velocity) > 1e-3f) {
            up = inWorld ? each->velocity : transform->TransformDirection(each->velocity);
            right = Normalized(glm::cross(up, at - list.sight.eye));
            up = Normalized(up) * (1 + stretch * glm::length(up) / std::max(wide, 1e-4f));
        } else if (each->angle != 0) {
            float a = glm::radians(each->angle);
            Vector3 turned = right * std::cos(a) + up * std::sin(a);
            up = up * std::cos(a) - right * std::sin(a);
            right = turned;
        }
        right *= wide / 2;
        up *= wide / 2;
        Vector3 facing = Normalized(list.sight.eye - at);
        if (!pictured) { // a hexagon
            for (int corner = 0; corner < 6; ++corner) {
                float a = static_cast<float>(corner) * 1.0471976f;
                vertices.emplace_back(at + right * std::cos(a) + up * std::sin(a), facing, tint, Vector2(0));
            }
            for (uint32_t corner : {0, 2, 1, 0, 3, 2, 0, 4, 3, 0, 5, 4}) indices.push_back(first + corner);
            continue;
        }
        vertices.emplace_back(at - right - up, facing, tint, Vector2(0, 0));
        vertices.emplace_back(at - right + up, facing, tint, Vector2(0, 1));
        vertices.emplace_back(at + right + up, facing, tint, Vector2(1, 1));
        vertices.emplace_back(at + right - up, facing, tint, Vector2(1, 0));
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *material, Matrix4(1),
             glm::distance(WorldBounds().Centre(), list.sight.eye));
}

} // namespace engine
