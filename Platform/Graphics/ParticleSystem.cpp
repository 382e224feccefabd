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

void ParticleSystem::Play() {
    if (std::exchange(mIsPlaying, true)) return;
    mPlayed = mDue = 0;
}

void ParticleSystem::Stop() { mIsPlaying = false; }
void ParticleSystem::Clear() { mParticles.clear(); }

void ParticleSystem::Emit(int count) {
    const int room = m_Limit - static_cast<int>(mParticles.size());
    for (int i = std::min(count, room); i > 0; --i) {
        Particle& particle = mParticles.emplace_back();
        particle.Position = Spread(m_Area);
        particle.Velocity = m_Velocity + Spread(m_VelocitySpread);
        if (m_StaysInWorld) {
            particle.Position = Object().ToWorld(particle.Position);
            particle.Velocity = Object().DirectionToWorld(particle.Velocity);
        }
        particle.Age = 0;
        particle.Lifetime = std::max(m_Lifetime + m_LifetimeSpread * mRandom.Range(-1.0f, 1.0f), 0.001f);
        particle.Size = m_Size + m_SizeSpread * mRandom.Range(-1.0f, 1.0f);
    }
}

void ParticleSystem::OnLateFrame() {
    const float time = static_cast<float>(World::Current().FrameTime()) * mSpeed;
    for (Particle& particle : mParticles) {
        particle.Age += time;
        particle.Velocity += m_Pull * time;
        particle.Position += particle.Velocity * time;
    }
    std::erase_if(mParticles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });
    if (!mIsPlaying) return;
    mPlayed += time;
    if (m_Duration > 0 && mPlayed > m_Duration) return Stop();
    mDue += m_Rate * time;
    const int count = static_cast<int>(std::min(mDue, static_cast<float>(m_Limit)));
    mDue -= std::floor(mDue);
    Emit(count);
}

// In the world's own coordinates, each turned to the camera.
bool ParticleSystem::Prepare(DrawItem& item, const Camera& camera) {
    if (mParticles.empty()) return false;
    const Vector3 right = camera.Object().Right(), up = camera.Object().Up(), scale = m_StaysInWorld ? Vector3(1) : Object().Scale();
    {
        SpriteWriter writer(*mMesh);
        for (const Particle& particle : mParticles) {
            const float part = particle.Age / particle.Lifetime;
            const float half = particle.Size / 2 * (m_SizeOverLife.Keys.empty() ? 1 : m_SizeOverLife.Evaluate(part));
            const Vector3 center = m_StaysInWorld ? particle.Position : Object().ToWorld(particle.Position);
            const Vector3 across = right * half * scale.x, above = up * half * scale.y;
            const Color32 tint = Mix(m_StartColor, m_EndColor, part);
            writer.Add({{center - across - above, {0, 0}, tint}, {center + across - above, {1, 0}, tint},
                        {center - across + above, {0, 1}, tint}, {center + across + above, {1, 1}, tint}});
        }
    }
    item.Shape = mMesh.Get();
    item.World = nullptr;
    return true;
}

}  // namespace qd
