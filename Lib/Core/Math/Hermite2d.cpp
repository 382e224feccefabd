/*
 * Evaluates a cubic Hermite curve section by section. An inner point's tangent comes from its two
 * neighbours, scaled by `Tightness`, while the ends use the tangents that were set.
 */
#include "Lib/Core/Math/Hermite2d.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Math/MathUtils.h"

namespace qd {

static constexpr Logger splineLog = Log::GetLoggerForClass<Hermite2d>();

float Hermite2d::GetLength(float precision) const {
    float length = 0;
    if (precision >= 0.999f)
        for (size_t i = 1; i < Points.size(); ++i) length += glm::distance(Points[i - 1], Points[i]);
    return length;
}

Vector2 Hermite2d::Evaluate(float s) const {
    const size_t count = Points.size();
    if (count < 2 || std::isnan(s)) {
        splineLog.Error("Hermite2D.Evaluate failed, originalS = ", s, "  index = ", static_cast<int>(count) - 2,
            "  numPoints = ", count);
        splineLog.RemoteGameError("GAME.FXSystem.Hermite2D.Evaluate", "Failed to evaluate");
        return {};
    }
    const float place = MathUtils::Saturate(s) * static_cast<float>(count - 1);
    // Keeps s = 1 in the last section. With 4 points `place` is 3, but `i` becomes 2 and `f`
    // becomes 1, which gives the last point; otherwise `to` would lie beyond the end.
    const size_t i = std::min(static_cast<size_t>(place), count - 2);
    const Vector2 &from = Points[i], &to = Points[i + 1];
    const Vector2 out = i == 0 ? StartTangent : (to - Points[i - 1]) * Tightness;
    const Vector2 in = i + 2 < count ? (Points[i + 2] - from) * Tightness : EndTangent;
    const float f = place - static_cast<float>(i), f2 = f * f, f3 = f2 * f;
    return from * (2 * f3 - 3 * f2 + 1) + to * (3 * f2 - 2 * f3) + out * (f3 - 2 * f2 + f) + in * (f3 - f2);
}

}  // namespace qd
