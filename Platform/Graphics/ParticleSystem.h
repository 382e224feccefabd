#pragma once
#include "Platform/Base/Random.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Math/Curve.h"
#include <optional>

namespace qd {

// Small pictures that appear, move and fade. If `m_Size` is 10 and `m_SizeSpread` is 2, their sizes are from 8 to 12.
// The other fields with "Spread" work in the same way.
class ParticleSystem : public Renderer {
    DESCRIBED(ParticleSystem, Renderer)
    FIELD(bool, m_PlaysAtOnce) = true;
    FIELD(float, m_Rate) = 10;     // new particles a second
    FIELD(float, m_Duration) = 0;  // for how many seconds particles appear; 0: until `Stop`
    FIELD(int, m_Limit) = 500;     // the largest number of particles at the same time
    FIELD(Vector3, m_Area);        // half the size of the box in which particles start
    FIELD(Vector3, m_Velocity);    // units per second
    FIELD(Vector3, m_VelocitySpread);
    FIELD(Vector3, m_Pull);        // units per second that are added to the velocity in each second
    FIELD(float, m_Lifetime) = 1;  // seconds
    FIELD(float, m_LifetimeSpread) = 0;
    FIELD(float, m_Size) = 10;
    FIELD(float, m_SizeSpread) = 0;
    // multiplies the size during a particle's life, which goes from 0 to 1; empty: always 1
    FIELD(Curve, m_SizeOverLife);
    FIELD(Color, m_StartColor) = Color::WHITE;
    FIELD(Color, m_EndColor) = { 1, 1, 1, 0 };
    FIELD(bool, m_StaysInWorld) = false;  // whether particles stay where they are when the object moves
    DESCRIBED_END
public:
    void Play();
    void Stop();  // existing particles stay until their lifetime ends
    void Clear();
    void Emit(int count);  // adds this many particles at once, also after `Stop`
    bool IsPlaying() const { return mIsPlaying; }
    size_t Count() const { return mParticles.size(); }
    void SetSimulationSpeed(float factor) { mSpeed = factor; }

    void OnEnabled() override;
    void OnDisabled() override;  // removes all particles
    void OnLateFrame() override;
    bool Prepare(DrawItem& item, const Camera& camera) override;

private:
    struct Particle {
        Vector3 Position, Velocity;
        float Age, Lifetime, Size;
        float Scale;  // the object's scale when the particle appeared; used if `m_StaysInWorld`
    };
    // Adds particles as if they had appeared one by one during the last `time` seconds, while the object moved here
    // from `from`.
    void Add(int count, float time, const Vector3& from);
    void Move(Particle& particle, float time) const;
    Vector3 Spread(const Vector3& most) {
        return {most.x * mRandom.Range(-1.0f, 1.0f), most.y * mRandom.Range(-1.0f, 1.0f),
            most.z * mRandom.Range(-1.0f, 1.0f)};
    }

    std::vector<Particle> mParticles;
    Ref<Mesh> mMesh = New<Mesh>();
    Random mRandom{++sSeed};  // each system looks different, but the same in every run
    static inline uint64_t sSeed = 0;
    float mSpeed = 1;
    float mPlayed = 0;  // seconds since `Play`
    // Particles appear at the rate `m_Rate`. This is the fraction of a particle that is left over after a frame.
    float mDue = 0;
    std::optional<Vector3> mLastPlace;
    bool mIsPlaying = false;
};

}  // namespace qd
