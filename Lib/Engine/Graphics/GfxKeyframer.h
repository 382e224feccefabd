#pragma once
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Curve.h"
#include <array>

namespace qd {

// One value of a target: a number, or a curve over one of the inputs.
struct GfxKeyframeData {
    DESCRIBED_RECORD(GfxKeyframeData)
    enum class ComponentType {
        PosCurveX,
        PosValueX,
        PosCurveY,
        PosValueY,
        RotValue,
        RotCurve,
        ScaleValue,
        ScaleCurve,
        ColorCurveR,
        ColorValueR,
        ColorCurveG,
        ColorValueG,
        ColorCurveB,
        ColorValueB,
        ColorCurveA,
        ColorValueA,
        ColorCurveIntensity,
        ColorValueIntensity,
    };
    enum class InterpolatorType {
        GameTime,
        Zoom,
        CameraMovement,
        CameraMovementAndZoom,
        CameraMovementHold,
        CameraMovementAndZoomHold
    };
    FIELD(ComponentType, Component) = ComponentType::PosValueX;
    FIELD(InterpolatorType, Interpolator) = InterpolatorType::GameTime;
    FIELD(float, Value) = 0;
    FIELD(qd::Curve, Curve);  // of a rotation: in turns
    DESCRIBED_END
};
struct GfxKeyframeTarget {
    DESCRIBED_RECORD(GfxKeyframeTarget)
    FIELD(std::string, TargetName);
    FIELD(int, BoneIndex) = 0;
    FIELD(bool, EdgeDock) = false;              // its x follows the screen's edge
    FIELD(std::vector<GfxKeyframeData>, Data);  // a later one wins
    DESCRIBED_END
};
class GfxKeyframeSet : public ParamsBase {
    DESCRIBED(GfxKeyframeSet, ParamsBase)
public:
    FIELD(std::vector<GfxKeyframeTarget>, Targets);
    DESCRIBED_END
};

// What the curves are read at, by `InterpolatorType`. The view fills all but the time once a frame.
using KeyframeInterpolators = std::array<float, 6>;

// What a target's keys say now. Values without a key aren't "dirty".
struct KeyframeResult {
    static constexpr qd::Color ADDITIVE_BLACK{0, 0, 0, 0}, ADDITIVE_WHITE{1, 1, 1, 0};
    Vector2 Pos{};
    float Rot = 0;  // degrees
    float Scale = 1;
    qd::Color Color = ADDITIVE_WHITE;  // begins black once there is a key for it
    bool PosDirty = false, RotDirty = false, ScaleDirty = false, ColorDirty = false;
};
KeyframeResult Evaluate(const GfxKeyframeTarget& target, const KeyframeInterpolators& inputs);

class IKeyframeTarget {
public:
    virtual void ApplyKeyframerResult(const GfxKeyframeTarget& target, const KeyframeResult& result) = 0;
protected:
    ~IKeyframeTarget() = default;
};

// Plays a set of keys, by its name. Interface parts slide and fade with the camera that way.
class GfxKeyframer {
public:
    explicit GfxKeyframer(std::string_view animation) : mKeyframeSet(animation) {}
    void Update(IKeyframeTarget& target, KeyframeInterpolators inputs = {}) const;  // once a frame
private:
    RealtimeParameters<GfxKeyframeSet> mKeyframeSet;
};

}  // namespace qd
