#include "engine/render/effects/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/Time.h"
#include "engine/render/DrawList.h"

namespace engine {

REGISTER_COMPONENT(ParticleSystem)

template <class F>
void ParticleSystem::ForEachSystem(F&& action) {
    for (const Ref<ParticleSystem>& system : object->AllBelow<ParticleSystem>())
        if (system) action(*system);
}

void ParticleSystem::Play() {
    ForEachSystem([](ParticleSystem& system) {
        if (system.state_ == State::Stopped) {
            system.elapsedSeconds_ = system.dueParticles_ = 0;
            system.isBurstDone_ = false;
        }
        system.state_ = State::Playing;
    });
}

void ParticleSystem::Stop() {
    ForEachSystem([](ParticleSystem& system) { system.state_ = State::Stopped; });
}

void ParticleSystem::Pause() {
    ForEachSystem([](ParticleSystem& system) {
        if (system.state_ == State::Playing) system.state_ = State::Paused;
    });
}

void ParticleSystem::Clear() {
    ForEachSystem([](ParticleSystem& system) {
        system.state_ = State::Stopped;
        system.particles_.clear();
    });
}

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    static uint32_t systemCount = 0;
    if (!randomState_) randomState_ = ++systemCount * 2654435761u | 1;
    if (!playOnEnabled) return;
    elapsedSeconds_ = dueParticles_ = 0;
    isBurstDone_ = false;
    state_ = State::Playing;
}

void ParticleSystem::OnDisabled() {
    state_ = State::Stopped;
    particles_.clear();
    Renderer::OnDisabled();
}

float ParticleSystem::RandomBetween(float from, float to) {
    randomState_ ^= randomState_ << 13;
    randomState_ ^= randomState_ >> 17;
    randomState_ ^= randomState_ << 5;
    return from + (to - from) * static_cast<float>(randomState_ >> 8) / 16777215.0f;
}

void ParticleSystem::AddParticle() {
    if (Count() >= most) return;
    auto randomPointInBall = [this] {
        for (;;) {
            Vector3 point(RandomBetween(-1, 1), RandomBetween(-1, 1), RandomBetween(-1, 1));
            if (glm::dot(point, point) <= 1) return point;
        }
    };
    Particle particle{};
    Vector3 direction = kForward;
    switch (shape) {
    case ParticleShape::Point: direction = Normalized(randomPointInBall()); break;
    case ParticleShape::Ball:
        particle.position = randomPointInBall();
        direction = Normalized(particle.position);
        particle.position *= extent.x;
        break;
    case ParticleShape::Box:
        particle.position =
            Vector3(RandomBetween(-1, 1), RandomBetween(-1, 1), RandomBetween(-1, 1)) * extent;
        break;
    case ParticleShape::Cone: {
        float azimuth = RandomBetween(0, 2 * 3.14159265f), radiusFraction = std::sqrt(RandomBetween(0, 1));
        Vector3 radialDirection(std::cos(azimuth), std::sin(azimuth), 0);
        particle.position = radialDirection * radiusFraction * extent.x;
        direction =
            kForward + radialDirection * radiusFraction * std::tan(glm::radians(std::min(angle, 89.0f)));
        direction = Normalized(direction);
        break;
    }
    }
    const float worldScale = transform->LossyScale().x;
    particle.velocity = direction * RandomBetween(speed.x, speed.y) * worldScale;
    if (inWorld) {
        particle.position = transform->TransformPoint(particle.position);
        particle.velocity = transform->TransformDirection(particle.velocity);
    }
    particle.lifetime = std::max(RandomBetween(lifetime.x, lifetime.y), 1e-3f);
    particle.size = RandomBetween(size.x, size.y) * worldScale;
    particle.turnSpeed = RandomBetween(turn.x, turn.y);
    particle.angle = turn == Vector2(0) && !mesh ? 0 : RandomBetween(0, 360);
    particle.color = Lerp(color, colorB, RandomBetween(0, 1));
    particles_.push_back(particle);
}

void ParticleSystem::Emit(int count) {
    for (; count > 0; --count) AddParticle();
}

void ParticleSystem::OnLateUpdate() {
    if (state_ != State::Paused && Time::dt > 0) AdvanceParticles(std::max(Time::dt, slowest * Time::realDt));
}

void ParticleSystem::AdvanceParticles(float dt) {
    if (dt <= 0) return;
    const Vector3 down = inWorld ? Vector3(0, -1, 0) : transform->InverseTransformDirection({0, -1, 0});
    const Vector3 acceleration = down * gravity * transform->LossyScale().x;
    for (Particle& particle : particles_) {
        particle.age += dt;
        particle.velocity = (particle.velocity + acceleration * dt) * std::max(0.0f, 1 - drag * dt);
        particle.position += particle.velocity * dt;
        particle.angle += particle.turnSpeed * dt;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (state_ != State::Playing) return;

    elapsedSeconds_ += dt;
    if (elapsedSeconds_ < startDelay) return;
    if (!isBurstDone_) Emit(burst);
    isBurstDone_ = true;
    for (dueParticles_ += rate * dt; dueParticles_ >= 1; --dueParticles_) AddParticle();
    if (elapsedSeconds_ < startDelay + seconds) return;
    if (loops) {
        elapsedSeconds_ = startDelay + std::fmod(elapsedSeconds_ - startDelay, std::max(seconds, 1e-3f));
        isBurstDone_ = false;
    } else {
        state_ = State::Stopped;
    }
}

Bounds ParticleSystem::WorldBounds() const {
    Bounds bounds{transform->Position(), transform->Position()};
    float maxSize = 0;
    for (const Particle& particle : particles_) {
        bounds.Add(inWorld ? particle.position : transform->TransformPoint(particle.position));
        maxSize = std::max(maxSize, particle.size + stretch * glm::length(particle.velocity));
    }
    return {bounds.min - maxSize, bounds.max + maxSize};
}

void ParticleSystem::Draw(DrawList& list) {
    std::shared_ptr<Material> material = SharedMaterial();
    if (!material || particles_.empty() || list.sight.ofSun) return;

    bool hasTexture = material->CurrentLook().texture.texture != nullptr;
    std::vector<MeshBuffers::Vertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<std::pair<float, const Particle*>> sortedParticles; // far ones first
    for (const Particle& particle : particles_) {
        Vector3 position = inWorld ? particle.position : transform->TransformPoint(particle.position);
        sortedParticles.emplace_back(-glm::distance(position, list.sight.eye), &particle);
    }
    std::ranges::sort(sortedParticles);

    for (const auto& [negativeDistance, particle] : sortedParticles) {
        float lifeFraction = particle->age / particle->lifetime;
        float currentSize = particle->size * (sizeOverLife.Empty() ? 1 : sizeOverLife.At(lifeFraction));
        Color tint = particle->color;
        tint.a *=
            alphaOverLife.Empty() ? std::min(1.0f, (1 - lifeFraction) * 3) : alphaOverLife.At(lifeFraction);
        Vector3 position = inWorld ? particle->position : transform->TransformPoint(particle->position);
        auto firstVertex = static_cast<uint32_t>(vertices.size());
        if (mesh) {
            Quaternion rotation = AngleAxis(particle->angle, Normalized(Vector3(0.4f, 1, 0.3f)));
            for (size_t i = 0; i < mesh->positions.size(); ++i) {
                Color vertexColor = i < mesh->colors.size() ? mesh->colors[i] : Color();
                vertices.emplace_back(position + rotation * mesh->positions[i] * currentSize,
                                      rotation * (i < mesh->normals.size() ? mesh->normals[i] : kUp),
                                      Color{vertexColor.r * tint.r, vertexColor.g * tint.g,
                                            vertexColor.b * tint.b, vertexColor.a * tint.a},
                                      i < mesh->uvs.size() ? mesh->uvs[i] : Vector2(0));
            }
            for (uint32_t index : mesh->indices) indices.push_back(firstVertex + index);
            continue;
        }
        Vector3 right = list.sight.right, up = list.sight.up;
        if (stretch > 0 && glm::length(particle->velocity) > 1e-3f) {
            up = inWorld ? particle->velocity : transform->TransformDirection(particle->velocity);
            right = Normalized(glm::cross(up, position - list.sight.eye));
            up = Normalized(up) * (1 + stretch * glm::length(up) / std::max(currentSize, 1e-4f));
        } else if (particle->angle != 0) {
            float radians = glm::radians(particle->angle);
            Vector3 rotatedRight = right * std::cos(radians) + up * std::sin(radians);
            up = up * std::cos(radians) - right * std::sin(radians);
            right = rotatedRight;
        }
        right *= currentSize / 2;
        up *= currentSize / 2;
        Vector3 toEye = Normalized(list.sight.eye - position);
        if (!hasTexture) { // a hexagon
            for (int corner = 0; corner < 6; ++corner) {
                float cornerAngle = static_cast<float>(corner) * 1.0471976f;
                vertices.emplace_back(position + right * std::cos(cornerAngle) + up * std::sin(cornerAngle),
                                      toEye, tint, Vector2(0));
            }
            for (uint32_t corner : {0, 2, 1, 0, 3, 2, 0, 4, 3, 0, 5, 4})
                indices.push_back(firstVertex + corner);
            continue;
        }
        vertices.emplace_back(position - right - up, toEye, tint, Vector2(0, 0));
        vertices.emplace_back(position - right + up, toEye, tint, Vector2(0, 1));
        vertices.emplace_back(position + right + up, toEye, tint, Vector2(1, 1));
        vertices.emplace_back(position + right - up, toEye, tint, Vector2(1, 0));
        for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(firstVertex + corner);
    }
    buffers_.buffer.SetVertices(vertices.data(), vertices.size());
    buffers_.buffer.SetIndices(indices.data(), indices.size());
    list.Add(buffers_.buffer, 0, static_cast<uint32_t>(indices.size()), *material, Matrix4(1),
             glm::distance(WorldBounds().Centre(), list.sight.eye));
}

} // namespace engine
