// Motion that affects only drawing: parts of the interface appear, are pressed and fade away. For layout, touches and
// code, they are at their final place from the start.
#pragma once
#include "Platform/Math/Curve.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// The difference between how an object is drawn and its real place and look.
struct VisualOverride {
    Vector2 Offset{0};  // in units
    float Scale = 1;    // around its middle
    float Alpha = 1;
    float Light = 1;  // how bright its pictures are
    bool operator==(const VisualOverride&) const = default;
};

// Animates its object and the whole subtree each time that they are shown. Templates write
//     "enter": "left"                  from there by 40 units; also "right", "top", "bottom", "grow" and "fade"
//     "enter": {"Scale": 0.6, "Delay": 0.03, "Duration": 0.18, "Curve": "back"}
// Main thread. While motion is off, everything is at its final place at once.
class Motion : public Component {
    DESCRIBED(Motion, Component)
    FIELD(Vector2, m_From);  // the distance from its real place at which it starts
    FIELD(float, m_Scale) = 1;
    FIELD(float, m_Alpha) = 0;
    FIELD(float, m_Delay) = 0;
    FIELD(float, m_Duration) = 0.22f;
    FIELD(Curve, m_Curve) = Curve::Named("out");
    FIELD(bool, m_Enters) = true;
    DESCRIBED_END
public:
    static constexpr float SLIDE = 40;  // units by which a part slides in
    static bool AreOn() { return sAreOn; }
    // Off until the client switches it on, so that tests and saved pictures show everything at its final place.
    static void SetOn(bool value) { sAreOn = value; }

    void SetStart(const VisualOverride& from) { m_From = from.Offset, m_Scale = from.Scale, m_Alpha = from.Alpha; }
    // Animates the object now, and each time that it is shown again.
    static void Enter(SceneObject& object, const VisualOverride& from);
    // Draws the object larger for a moment, such as a ship that has just been upgraded.
    static void Pulse(SceneObject& object);
    // Animates the object from its present look to `to`. It keeps that look until the next call.
    static void Play(SceneObject& object, const VisualOverride& to, float seconds, const Curve& curve);

    // For drawing: how the motions of the object and its ancestors change its place in the world and its look.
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
    static Motion* Of(SceneObject& object);  // null while the object isn't seen, or nothing moves
    void Begin(const VisualOverride& from, const VisualOverride& to, float delay, float seconds, const Curve& curve);
    void MarkSeen() const;

    static inline bool sAreOn = false;
    static std::vector<Motion*> sMoved;  // motions that have an effect at present
    VisualOverride mFrom, mTo, mNow;
    Curve mWay;
    float mTime = 0, mSeconds = 0;  // `mTime` is below 0 during the delay
    bool mIsMoving = false;
};

// Shows a picture of the object that fades out in its place. The object itself can be destroyed at once.
void FadeAway(SceneObject& object, float seconds = 0.14f);

}  // namespace qd
