#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Lib/Engine/Graphics/GfxParametricCurves.h"
#include "Platform/Math/Curve.h"

namespace qd {

// How a line widens from a point at either end to its full width.
enum class ShapeInterpolationFunction { LINEAR, SQUARED, INV_SQUARED, SINE, INV_SINE, CIRCLE, INV_CIRCLE, SMOOTH_STEP };
float Interpolate(ShapeInterpolationFunction function, float part);

// A picture that is stretched along a line, an arc or a bolt of lightning.
struct ShapeParams : AtlasParams {
    DESCRIBED_PART(ShapeParams, AtlasParams)
    // `Round` is a complete ring. Its picture must look the same along the whole ring.
    enum class ShapeType { None, Line, Arc, ArcIso, Lightning, Round };
    enum class ShapeTriggerState { NONE, BURST };
    FIELD(ShapeType, Type) = ShapeType::None;
    FIELD(ShapeTriggerState, TriggerState) = ShapeTriggerState::NONE;  // `BURST`: only visible while the beam fires
    FIELD(float, Width) = 1;
    FIELD(int, NumFrames) = 1;     // the picture contains the frames one below another
    FIELD(float, FrameSpeed) = 1;  // seconds per frame
    FIELD(float, YOffset) = 0;
    FIELD(float, FramesPerSecond) = -1;  // if this isn't negative, it replaces `FrameSpeed`
    FIELD(float, ScrollSpeedU) = 0;  // how fast the picture moves along the line, in widths of the texture per second
    FIELD(float, ScaleU) = 0;        // how often the texture is repeated on 100 units of the line
    FIELD(AlphaBlend, AlphaBlendMode) = AlphaBlend::None;
    FIELD(Color32, Color);
    DESCRIBED_END
    int FrameAt(float seconds) const;
};

class ShapesParams : public ParamsBase {
    DESCRIBED(ShapesParams, ParamsBase)
public:
    FIELD(std::vector<ShapeParams>, Shapes);
    DESCRIBED_END
};

// The shapes, effects, lights and times of a beam weapon.
struct BeamWeaponParams {
    DESCRIBED_RECORD(BeamWeaponParams)
    FIELD(std::string, Name);
    FIELD(std::string, Viewport);
    FIELD(std::string, TargetFx);
    FIELD(std::string, TargetMissFx);
    FIELD(std::string, SourceFx);
    FIELD(std::string, TriggerFx);
    FIELD(std::string, ChargeFx);  // shown before the weapon fires; if empty, the default effect is shown
    FIELD(std::string, BurstActiveFx);
    FIELD(float, ChargeUpDuration) = 0;  // how long `ChargeFx` is shown, in seconds
    FIELD(float, SourceOffset) = 0;      // how far in front of the weapon the beam begins
    FIELD(float, SourceOffsetY) = 0;     // on buildings: how far below the weapon the beam begins
    FIELD(float, SpeedStart) = 1000;     // the speed at which the beam becomes longer, in units per second
    FIELD(float, SpeedEnd) = 1000;       // after the shot, the beam becomes shorter at this speed
    FIELD(float, CutSpeed) = 1;
    // How slowly the end of the beam follows its target: the fraction of the distance that is left after 1/60 second.
    FIELD(float, Smooth) = 0.7f;
    FIELD(float, TargetLinePos) = 0.5f;  // how deep the beam ends in the target's hull, from 0 to 1
    // The end of the beam moves along a line of this length across the target's hull.
    FIELD(float, TargetLineLen) = 50;
    FIELD(std::vector<ShapeParams>, Shapes);
    FIELD(std::vector<FxLightParams>, Lights);
    // For beams that burn a strip of the ground. In a strip of this width, the shapes have their normal width. In a
    // wider strip, the shapes are wider, too. 0: the shapes always have their normal width.
    FIELD(int, BaseWidth) = 0;
    FIELD(float, StartSegmentLength) = 0;
    FIELD(int, StartSegmentCount) = 0;
    FIELD(ShapeInterpolationFunction, StartSegmentFunc) = ShapeInterpolationFunction::INV_SQUARED;
    FIELD(float, EndSegmentLength) = 0;
    FIELD(int, EndSegmentCount) = 0;
    FIELD(ShapeInterpolationFunction, EndSegmentFunc) = ShapeInterpolationFunction::INV_CIRCLE;
    // While the weapon charges, a mark on the ground shows the strip that it will burn.
    // - `ShapeUIFadeoutSpeed`: how fast the mark fades out afterwards, per second
    // - `ShapeUIParams`: the look of the mark, as "AREA:EDGE:PART". AREA and EDGE are names of shapes.
    //   PART says how much of the edge is drawn at each corner.
    FIELD(float, ShapeUIFadeoutSpeed) = 0;
    FIELD(std::string, ShapeUIParams);
    DESCRIBED_END
};
class BeamWeaponsParams : public ParamsBase {
    DESCRIBED(BeamWeaponsParams, ParamsBase)
public:
    FIELD(std::vector<BeamWeaponParams>, Beams);
    DESCRIBED_END
};

// How bolts of lightning look. All lengths are fractions of a bolt's length.
struct LightningGeneratorParams {
    std::string Url = "fx/shapes/textures/lightning";
    int SubdivideLevel = 7;  // how many times each piece is divided in two
    int Variations = 13;
    float Width = 0.005f;
    float MinSegmentLength = 0.06f;  // shorter pieces aren't divided
    float SplitProbability = 0.3f;   // the probability of a branch, each time a piece is divided
    float MidSpread = 0.1f;          // how far points are moved sideways in the middle of the bolt
    float EndSpread = 0.05f;
};

// Parameters for values that depend on the zoom, such as the opacity of texts.
struct ParametricCurvesParams {
    DESCRIBED_RECORD(ParametricCurvesParams)
    enum class CurveParameter { Zoom };
    struct ParametricCurveParams {
        DESCRIBED_RECORD(ParametricCurveParams)
        FIELD(CurveName, Name) = CurveName::None;
        FIELD(CurveParameter, Parameter) = CurveParameter::Zoom;
        FIELD(qd::Curve, Curve);
        DESCRIBED_END
    };
    FIELD(std::vector<ParametricCurveParams>, Curves);
    DESCRIBED_END
};

}  // namespace qd
