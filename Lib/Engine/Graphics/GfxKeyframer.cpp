/*
 * Turns the keys of each target into one result and hands it to whoever owns the targets. Update
 * writes the game time into its own copy of the inputs, then evaluates the targets in list order.
 * Evaluate begins with a fresh default result and lets each key overwrite one part of it, so
 * nothing carries over from the frame before.
 */
#include "Lib/Engine/Graphics/GfxKeyframer.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(GfxKeyframeData)
DESCRIBE_RECORD(GfxKeyframeTarget)
DESCRIBE(GfxKeyframeSet)

static void Apply(const GfxKeyframeData& key, const KeyframeInterpolators& inputs, KeyframeResult& result) {
    // Read only by the curve cases, so a key with a plain value ignores its interpolator.
    const auto curve = [&] { return key.Curve.Evaluate(inputs[static_cast<size_t>(key.Interpolator)]); };
    const auto color = [&](auto... parts) {
        // The first colour key swaps the white start for black, so channels without a key stay 0:
        // a lone ColorValueR of 0.5 gives (0.5, 0, 0, 0).
        if (!std::exchange(result.ColorDirty, true)) result.Color = KeyframeResult::ADDITIVE_BLACK;
        // Depends on the order of ComponentType: from ColorCurveR (8) on, curves are even and
        // values odd. RotValue (4) and RotCurve (5) are the other way round, so this test holds
        // for colours only.
        const bool isCurve = static_cast<int>(key.Component) % 2 == 0;
        const float value = isCurve ? curve() : key.Value;
        ((result.Color.*parts = value), ...);
    };
    using enum GfxKeyframeData::ComponentType;
    switch (key.Component) {
        case PosCurveX:
            result.Pos.x = curve();
            result.PosDirty = true;
            break;
        case PosValueX:
            result.Pos.x = key.Value;
            result.PosDirty = true;
            break;
        case PosCurveY:
            result.Pos.y = curve();
            result.PosDirty = true;
            break;
        case PosValueY:
            result.Pos.y = key.Value;
            result.PosDirty = true;
            break;
        case RotValue:
            result.Rot = key.Value;
            result.RotDirty = true;
            break;
        case RotCurve:
            // A curve value of 0.25 becomes 90 degrees.
            result.Rot = curve() * 360;
            result.RotDirty = true;
            break;
        case ScaleValue:
            result.Scale = key.Value;
            result.ScaleDirty = true;
            break;
        case ScaleCurve:
            result.Scale = curve();
            result.ScaleDirty = true;
            break;
        case ColorCurveR:
        case ColorValueR: color(&Color::r); break;
        case ColorCurveG:
        case ColorValueG: color(&Color::g); break;
        case ColorCurveB:
        case ColorValueB: color(&Color::b); break;
        case ColorCurveA:
        case ColorValueA: color(&Color::a); break;
        case ColorCurveIntensity:
        case ColorValueIntensity: color(&Color::r, &Color::g, &Color::b); break;
    }
}

KeyframeResult Evaluate(const GfxKeyframeTarget& target, const KeyframeInterpolators& inputs) {
    KeyframeResult result;
    for (const GfxKeyframeData& key : target.Data) Apply(key, inputs, result);
    return result;
}

void GfxKeyframer::Update(IKeyframeTarget& target, KeyframeInterpolators inputs) const {
    const GfxKeyframeSet* set = mKeyframeSet.Data();
    if (!set) return;
    inputs[static_cast<size_t>(GfxKeyframeData::InterpolatorType::GameTime)] = static_cast<float>(
        TimeManager::GetGameTimeSeconds());
    for (const GfxKeyframeTarget& entry : set->Targets) target.ApplyKeyframerResult(entry, Evaluate(entry, inputs));
}

}  // namespace qd
