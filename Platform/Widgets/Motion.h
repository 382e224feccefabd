// Animations that only change how parts of the interface are drawn, for example when they appear or are pressed.
// Layout, touches and all other code use the real positions, which don't change.
#pragma once
#include "Platform/Math/Curve.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// How an object is drawn differently from its real position and look.
struct VisualOverride {
    Vector2 Offset{0};  // units of the interface
    float Scale = 1;    // around the object's middle
    float Alpha = 1;
    float Light = 1;  // the brightness of its pictures
    bool operator==(const VisualOverride&) const = default;
};

// Animates an object and everything below it, each time that they are shown. Templates write:
//     "enter": "left"                  slides in by 40 units; also "right", "top", "bottom", "grow" and "fade"
//     "enter": {"Scale": 0.6, "Delay": 0.03, "Duration": 0.18, "Curve": "back"}
// If animations are off, everything is at its real position at once. Main thread only.
class Motion : public Component {
    DESCRIBED(Motion, Component)
    FIELD(Vector2, m_From);  // where the animation begins, relative to the object's real position
    FIELD(float, m_Scale) = 1;
    FIELD(float, m_Alpha) = 0;
    FIELD(float, m_Delay) = 0;
    FIELD(float, m_Duration) = 0.22f;
    FIELD(Curve, m_Curve) = Curve::Named("out");
    FIELD(bool, m_Enters) = true;
    DESCRIBED_END
public:
    static constexpr float SLIDE = 40;  // units of the interface by which parts slide in
    static bool AreOn() { return sAreOn; }
    // Off by default. The client switches animations on, while tests and saved pictures show everything at its real
    // position.
    static void SetOn(bool value) { sAreOn = value; }

    void SetStart(const VisualOverride& from) { m_From = from.Offset, m_Scale = from.Scale, m_Alpha = from.Alpha; }
    // Animates the object now, and each time that it is shown again.
    static void Enter(SceneObject& object, const VisualOverride& from);
    // Draws the object larger for a moment, for example a ship that has just been upgraded.
    static void Pulse(SceneObject& object);
    // Changes the object's look from the present one to `to`. It keeps the new look until the next call.
    static void Play(SceneObject& object, const VisualOverride& to, float seconds, const Curve& curve);

    // How the animations of an object and of its ancestors change its matrix, opacity and brightness.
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
    static Motion* Of(SceneObject& object);  // null if the object isn't active or animations are off
    void Begin(const VisualOverride& from, const VisualOverride& to, float delay, float seconds, const Curve& curve);
    void MarkSeen() const;

    static inline bool sAreOn = false;
    static std::vector<Motion*> sMoved;  // the animations that change how an object looks now
    VisualOverride mFrom, mTo, mNow;
    Curve mWay;
    float mTime = 0, mSeconds = 0;  // `mTime` is negative during the delay
    bool mIsMoving = false;
};

// Lets an object fade out. What fades is only its picture, so the object itself can be destroyed at once.
void FadeAway(SceneObject& object, float seconds = 0.14f);

}  // namespace qd
