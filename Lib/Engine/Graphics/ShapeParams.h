#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/DisplayParams.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Lib/Engine/Graphics/GfxParametricCurves.h"
#include "Platform/Math/Curve.h"

namespace qd {

// How the width of a line grows to its full value over its first piece, and in the same way back from its end over its
// last piece.
enum class ShapeInterpolationFunction { LINEAR, SQUARED, INV_SQUARED, SINE, INV_SINE, CIRCLE, INV_CIRCLE, SMOOTH_STEP };
float Interpolate(ShapeInterpolationFunction function, float part);

// A stroke: a picture that is laid along a line, an arc or a bolt.
struct ShapeParams : AtlasParams {
    DESCRIBED_PART(ShapeParams, AtlasParams)
    // `Round` is a whole ring in a single quad, for pictures that look the same along their whole length.
    enum class ShapeType { None, Line, Arc, ArcIso, Lightning, Round };
    enum class ShapeTriggerState { NONE, BURST };
    FIELD(ShapeType, Type) = ShapeType::None;
    FIELD(ShapeTriggerState, TriggerState) = ShapeTriggerState::NONE;  // BURST: only shown while the beam fires
    FIELD(float, Width) = 1;
    FIELD(int, NumFrames) = 1;     // the frames are one below the other in the picture
    FIELD(float, FrameSpeed) = 1;  // seconds per frame
    FIELD(float, YOffset) = 0;
    FIELD(float, FramesPerSecond) = -1;  // replaces `FrameSpeed` unless it is negative
    FIELD(float, ScrollSpeedU) = 0;      // in widths of the texture per second
    FIELD(float, ScaleU) = 0;            // how many widths of the texture fit on a hundred units of the line
    FIELD(AlphaBlend, AlphaBlendMode) = AlphaBlend::None;
    FIELD(Color32, Color);
    DESCRIBED_END
    int FrameAt(float seconds) const;
};

// All strokes of the game.
class ShapesParams : public ParamsBase {
    DESCRIBED(ShapesParams, ParamsBase)
public:
    FIELD(std::vector<ShapeParams>, Shapes);
    DESCRIBED_END
};

// A beam weapon's strokes, effects, lights and timing.
struct BeamWeaponParams {
    DESCRIBED_RECORD(BeamWeaponParams)
    FIELD(std::string, Name);
    FIELD(std::string, Viewport);
    FIELD(std::string, TargetFx);
    FIELD(std::string, TargetMissFx);  // the effect at the end of a beam that misses
    FIELD(std::string, SourceFx);
    FIELD(std::string, TriggerFx);
    FIELD(std::string, ChargeFx);  // the effect before it fires; empty: that of all weapons
    FIELD(std::string, BurstActiveFx);
    FIELD(float, ChargeUpDuration) = 0;  // seconds for which `ChargeFx` is shown
    FIELD(float, SourceOffset) = 0;      // where the beam begins: so far in front of the weapon
    FIELD(float, SourceOffsetY) = 0;     // and on buildings, so far below it
    FIELD(float, SpeedStart) = 1000;     // the speed of the beam's front, in units per second
    FIELD(float, SpeedEnd) = 1000;       // the speed of the beam's back
    FIELD(float, CutSpeed) = 1;
    // the end of the beam moves to a new place smoothly: this part of the way is left after a 60th of a second
    FIELD(float, Smooth) = 0.7f;
    FIELD(float, TargetLinePos) = 0.5f;  // how deep in the target's hull the beam ends, from 0 to 1
    FIELD(float, TargetLineLen) = 50;    // the length of the line across the hull along which the end of the beam moves
    FIELD(std::vector<ShapeParams>, Shapes);
    FIELD(std::vector<FxLightParams>, Lights);
    // the width of a burnt strip at which the strokes have their normal width; 0: the strip doesn't change them
    FIELD(int, BaseWidth) = 0;
    FIELD(float, StartSegmentLength) = 0;
    FIELD(int, StartSegmentCount) = 0;
    FIELD(ShapeInterpolationFunction, StartSegmentFunc) = ShapeInterpolationFunction::INV_SQUARED;
    FIELD(float, EndSegmentLength) = 0;
    FIELD(int, EndSegmentCount) = 0;
    FIELD(ShapeInterpolationFunction, EndSegmentFunc) = ShapeInterpolationFunction::INV_CIRCLE;
    // While the weapon charges, the strip that it will burn is shown. `ShapeUIFadeoutSpeed` says how fast the strip
    // fades afterwards: 1 takes a second. `ShapeUIParams` names the strokes of its fill and edge, and how far the edge
    // runs from each corner, such as "strip:line:40". Empty: the usual look.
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

// The look of the bolts of lightning, which are made in advance. Lengths are in units of a bolt's length.
struct LightningGeneratorParams {
    std::string Url = "fx/shapes/textures/lightning";
    int SubdivideLevel = 7;  // how many times all pieces are halved
    int Variations = 13;     // how many different bolts are made
    float Width = 0.005f;
    float MinSegmentLength = 0.06f;  // shorter pieces aren't halved
    float SplitProbability = 0.3f;   // the chance of a branch each time a piece is halved
    float MidSpread = 0.1f;          // how far points jump sideways, halfway up
    float EndSpread = 0.05f;
};

// Values that depend on the camera, such as the opacity of texts.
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
