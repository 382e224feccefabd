#include "Platform/Graphics/ParticleSystem.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Scene/World.h"

namespace qd {

DESCRIBE(ParticleSystem)

void ParticleSystem::OnEnabled() {
    Renderer::OnEnabled();
    if (m_PlaysAtOnce) Play();
}

void ParticleSystem::OnDisabled() {
    Renderer::OnDisabled();
    Clear();
    mIsPlaying = false;
    mLastPlace.reset();
}

void ParticleSystem::Play() {
    if (std::exchange(mIsPlaying, true)) return;
    mPlayed = mDue = 0;
}

void ParticleSystem::Stop() { mIsPlaying = false; }

void ParticleSystem::Clear() { mParticles.clear(); }

void ParticleSystem::Emit(int count) { Add(count, 0, Object().Position()); }

void ParticleSystem::Add(int count, float time, const Vector3& from) {
    const Vector3 place = Object().Position(), scale = Object().Scale();
    count = std::min(count, m_Limit - static_cast<int>(mParticles.size()));
    for (int i = 0; i < count; ++i) {
        Particle& particle = mParticles.emplace_back();
        particle.Position = Spread(m_Area);
        particle.Velocity = m_Velocity + Spread(m_VelocitySpread);
        particle.Scale = 1;
        particle.Age = 0;
        particle.Lifetime = std::max(m_Lifetime + m_LifetimeSpread * mRandom.Range(-1.0f, 1.0f), 0.001f);
        particle.Size = m_Size + m_SizeSpread * mRandom.Range(-1.0f, 1.0f);
        // If the object has moved since the last frame, the new particles are spread along its way.
        const float part = static_cast<float>(i + 1) / static_cast<float>(count);
        if (m_StaysInWorld) {
            particle.Position = Object().ToWorld(particle.Position) + (from - place) * (1 - part);
            particle.Velocity = Object().DirectionToWorld(particle.Velocity * scale);
            particle.Scale = scale.x;
        }
        if (time > 0) Move(particle, time * (1 - part));
    }
}

void ParticleSystem::Move(Particle& particle, float time) const {
    particle.Age += time;
    particle.Velocity += m_Pull * (particle.Scale * time);
    particle.Position += particle.Velocity * time;
}

void ParticleSystem::OnLateFrame() {
    const float time = static_cast<float>(World::Current().FrameTime()) * mSpeed;
    for (Particle& particle : mParticles) Move(particle, time);
    std::erase_if(mParticles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
    const Vector3 place = Object().Position(), from = std::exchange(mLastPlace, place).value_or(place);
    if (!mIsPlaying) return;
    mPlayed += time;
    if (m_Duration > 0 && mPlayed > m_Duration) return Stop();
    mDue += m_Rate * time;
    const int count = static_cast<int>(std::min(mDue, static_cast<float>(m_Limit)));
    mDue -= std::floor(mDue);
    Add(count, time, from);
}

// Writes the particles in world coordinates, turned towards the camera.
bool ParticleSystem::Prepare(DrawItem& item, const Camera& camera) {
    if (mParticles.empty()) return false;
    const Vector3 right = camera.Object().Right(), up = camera.Object().Up(), scale = Object().Scale();
    {
        SpriteWriter writer(*mMesh);
        for (const Particle& particle : mParticles) {
            const float part = particle.Age / particle.Lifetime;
            const float half = particle.Size / 2 * (m_SizeOverLife.Keys.empty() ? 1 : m_SizeOverLife.Evaluate(part));
            const Vector3 center = m_StaysInWorld ? particle.Position : Object().ToWorld(particle.Position);
            const Vector3 across = right * half * (m_StaysInWorld ? particle.Scale : scale.x),
                          above = up * half * (m_StaysInWorld ? particle.Scale : scale.y);
            const Color32 tint = Mix(m_StartColor, m_EndColor, part);
            writer.Add({{center - across - above, {0, 0}, tint}, {center + across - above, {1, 0}, tint},
                {center - across + above, {0, 1}, tint}, {center + across + above, {1, 1}, tint}});
        }
    }
    item.DrawnMesh = mMesh.Get();
    item.World = nullptr;
    return true;
}

}  // namespace qd
