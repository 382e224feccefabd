// Motion that only the eye sees: parts of the interface come into view, are pressed and fade away, while layout,
// touches and code find them at their place at once.
#pragma once
#include "Platform/Math/Curve.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// How something is drawn, compared with its real place and look.
struct SeenAs {
    Vector2 Offset{0};  // in units
    float Scale = 1;    // around its middle
    float Alpha = 1;
    float Light = 1;  // how bright its pictures are
    bool operator==(const SeenAs&) const = default;
};

// Lets its object and all below it come into view each time that they are shown. Templates write
//     "enter": "left"                  from there by 40 units; also "right", "top", "bottom", "grow" and "fade"
//     "enter": {"Scale": 0.6, "Delay": 0.03, "Duration": 0.18, "Curve": "back"}
// Main thread. While motion is off, everything is at rest at once.
class Motion : public Component {
    DESCRIBED(Motion, Component)
    FIELD(Vector2, m_From);  // how far from its place it begins
    FIELD(float, m_Scale) = 1;
    FIELD(float, m_Alpha) = 0;
    FIELD(float, m_Delay) = 0;
    FIELD(float, m_Duration) = 0.22f;
    FIELD(Curve, m_Curve) = Curve::Named("out");
    FIELD(bool, m_Enters) = true;
    DESCRIBED_END
public:
    static constexpr float SLIDE = 40;  // units that a part slides in
    static bool AreOn() { return sAreOn; }
    // Off until the client switches it on: tests and saved pictures see everything at rest.
    static void SetOn(bool value) { sAreOn = value; }

    void SetStart(const SeenAs& from) { m_From = from.Offset, m_Scale = from.Scale, m_Alpha = from.Alpha; }
    // Lets the object come into view now, and each time that it is shown again.
    static void Enter(SceneObject& object, const SeenAs& from);
    // Moves the object from how it is drawn now to how `to` says. It stays so until the next call.
    static void Play(SceneObject& object, const SeenAs& to, float seconds, const Curve& curve);

    // For drawing: how the motions on and above an object change its place in the world and its look.
    struct Look {
        Matrix4 Place{1};
        float Alpha = 1, Light = 1;
        bool IsMoved = false;
    };
    static Look LookOf(const SceneObject& object);

protected:
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override;
private:
    void Begin(const SeenAs& from, const SeenAs& to, float delay, float seconds, const Curve& curve);
    void MarkSeen() const;

    static inline bool sAreOn = false;
    static std::vector<Motion*> sMoved;  // motions that aren't at rest
    SeenAs mFrom, mTo, mNow;
    Curve mWay;
    float mTime = 0, mSeconds = 0;  // `mTime` below 0: it still waits
    bool mIsMoving = false;
};

// Lets a picture of the object fade where it stood. The object itself may end at once.
void FadeAway(SceneObject& object, float seconds = 0.14f);

}  // namespace qd
