/*
 * Calculates the nine weights with which a lamp of strength 1 lights a point, and packs
 * coefficients for shaders. ProjectLight chooses a function by the type of the lamp. Lines and
 * spheres share their strength over their whole length or surface and become point lights when
 * they are tiny. For them, the sum over all directions and the falloff are calculated separately
 * for the part within range, then multiplied. The weights keep one order throughout: one constant,
 * three linear and five quadratic terms, with the signs of ProjectDirection, which SHPacking takes
 * back.
 */
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include <cmath>
#include <numbers>

namespace qd {
namespace {

constexpr double PI = std::numbers::pi, ROOT_PI = 1.7724538509055159, ROOT_3 = std::numbers::sqrt3,
                 ROOT_5 = 2.2360679774997898;
// Factors of the spherical harmonics: F0 for the constant, F1 for the linear terms, F2 for
// products of two different axes, F3 for 3 * z * z - 1 and F4 for x * x - y * y.
constexpr double F0 = 0.28209479177387814, F1 = 0.4886025119029199, F2 = 1.0925484305920792, F3 = 0.31539156525252005,
                 F4 = 0.5462742152960396;
// Mostly compared with squared lengths, where it stands for a distance of about 0.0003.
constexpr double TINY = 1e-7;

double Square(double value) { return value * value; }

double Cube(double value) { return value * value * value; }

SHWeights Scaled(SHWeights weights, double factor) {
    for (double& weight : weights) weight *= factor;
    return weights;
}

// Returns the weights of light whose strength only depends on the angle to the direction `d`. `order0` to `order2` say
// how strong each order of the spherical harmonics is.
SHWeights Around(const Vector3d& d, double order0, double order1, double order2) {
    // An `order2` of 2 * F3 makes this F2, so the result has the same scale as ProjectDirection.
    const double side = ROOT_3 * order2;
    return {order0, -d.y * order1, d.z * order1, -d.x * order1, side * d.x * d.y, -side * d.y * d.z,
        (3 * d.z * d.z - 1) / 2 * order2, -side * d.x * d.z, side / 2 * (d.x * d.x - d.y * d.y)};
}

SHWeights ProjectPoint(const LightSource& light, const Vector3d& point) {
    const Vector3d way = light.Position - point;
    const double square = dot(way, way);
    // At the lamp itself there is no direction to normalise. Only the constant term PI * F0
    // remains, and each falloff is 1 at distance 0.
    if (square < TINY) return {ROOT_PI / 2};
    if (square >= Square(light.Range)) return {};
    const double distance = std::sqrt(square);
    return Scaled(ProjectDirection(way / distance), PointFalloff(light.Falloff, distance, light.Range));
}

// ---- Lights that are lines. `d` is the distance from the point to the line; `a` and `b` are the ends of the line ----

double LineFalloff(FxLightFalloffType falloff, double d, double a, double b, double k) {
    // `a` and `b` are signed distances along the line, measured from the point nearest to the lit
    // point. The result is the falloff averaged from `a` to `b`. Example for LINEAR: d = 0, a = 0,
    // b = 5 and k = 10 give 1 - 25 / 100 = 0.75, the falloff in the middle.
    const double square = d * d, size = b - a, far = std::hypot(d, b), near = std::hypot(d, a);
    const bool isOnLine = square < TINY;
    // On the line, b / d would divide by zero. The term it belongs to in LINEAR vanishes there
    // anyway.
    const double stretch = isOnLine ? 0 : std::asinh(b / d) - std::asinh(a / d);
    const double x = std::sqrt(25 * square + k * k), turn = std::atan2(5 * b, x) - std::atan2(5 * a, x);
    switch (falloff) {
        case FxLightFalloffType::NONE: return 1;
        case FxLightFalloffType::LINEAR: return 1 - (far * b - near * a + square * stretch) / (2 * k * size);
        case FxLightFalloffType::QUADRATIC: return 1 - square / (k * k) - (Cube(b) - Cube(a)) / (3 * size * k * k);
        case FxLightFalloffType::INVERSE_SQUARED_WINDOWED: {
            const double c = std::pow(k, 4), n = std::sqrt(square + 1);
            return ((std::pow(b, 7) - std::pow(a, 7)) / 7 + (3 * square - 1) * (std::pow(b, 5) - std::pow(a, 5)) / 5
                       + (square - 1) * size * (square * square + 1 - 2 * c)
                       + (Cube(b) - Cube(a)) * (1 - 2 * square + 3 * square * square - 2 * c) / 3
                       + Square(c - 1) * (std::atan2(b, n) - std::atan2(a, n)) / n)
                / (size * c * c);
        }
        case FxLightFalloffType::INVERSE_SQUARED_ENGINE: {
            const auto atSide = [&](double s) { return std::copysign(std::log(25 * s * s / (k * k) + 1), s); };
            // With d = 0 the arguments of atanh below would reach 1 or -1, where it is infinite,
            // so this case has its own formula.
            if (isOnLine) return k / (5 * size) * ((atSide(a) - atSide(b)) / 10 + turn);
            return k / (5 * size)
                * (k / x * ((std::atanh(b * k / (far * x)) - std::atanh(a * k / (near * x))) / 5 + turn) - stretch / 5);
        }
        case FxLightFalloffType::INVERSE_SQUARED_ENGINE_NO_RANGE: return k * k * turn / (5 * size * x);
    }
    return 0;
}

SHWeights ProjectLine(const LightSource& light, const Vector3d& point) {
    const Vector3d way = light.Position2 - light.Position;
    const double whole = length(way);
    if (Square(whole) < TINY) return ProjectPoint(light, point);
    const Vector3d u = way / whole;
    // Signed position of the first end along the line; 0 is the point nearest to `point`.
    double from = dot(light.Position - point, u);
    // from `point` to the nearest point on the straight line through both ends of the light
    const Vector3d n = light.Position - u * from - point;
    const double square = dot(n, n), x = std::sqrt(square);
    if (square >= Square(light.Range)) return {};
    // Cuts the line to the part within range. With a range of 5 and a distance of 3, the reach is
    // 4, so a line from -1 to 9 keeps -1 to 4. `to` has to be calculated before `from` is cut,
    // since it needs the true first end.
    const double reach = std::sqrt(Square(light.Range) - square), to = std::min(from + whole, reach);
    from = std::max(from, -reach);
    const double size = to - from;
    // Also catches lines that lie wholly beyond the reach on one side, for which the size is
    // negative.
    if (size < TINY) return {};
    // Divides by the whole length, not by the part in range, so a line of which half is out of
    // range loses that half of its light.
    const double strength = PI / whole * LineFalloff(light.Falloff, x, from, to, light.Range);
    // Here light comes only along `u` or against it. Opposite parts cancel in the linear terms:
    // from -2 to 3 leaves 3 - 2 = 1. The quadratic terms are the same for both directions. The
    // formulas below would divide by x, which is almost 0.
    if (square < TINY)
        return Around(
            u, strength * size * F0, strength * (std::abs(to) - std::abs(from)) * F1, strength * size * 2 * F3);

    // Adds up the light from all points of the line. The formulas for these sums have the following four values in
    // common.
    const double stretch = std::asinh(to / x) - std::asinh(from / x), rise = std::hypot(x, to) - std::hypot(x, from);
    const double growth = std::log(std::hypot(x, to) / std::hypot(x, from)),
                 turn = std::atan2(to, x) - std::atan2(from, x);
    // `one` sums component i of the unit directions to the points of the line, `two` the product
    // of components i and j. Each direction is (n + u * s) divided by its length, with s running
    // from `from` to `to`.
    const auto one = [&](int i) { return n[i] * stretch + u[i] * rise; };
    const auto two = [&](int i, int j) {
        return u[i] * u[j] * (size - x * turn) + (u[i] * n[j] + u[j] * n[i]) * growth + n[i] * n[j] * turn / x;
    };
    // Same order and signs as in ProjectDirection. The sum of 1 over the line is its size, hence 3
    // * two(2, 2) - size.
    return Scaled({size * F0, -one(1) * F1, one(2) * F1, -one(0) * F1, two(0, 1) * F2, -two(1, 2) * F2,
                      (3 * two(2, 2) - size) * F3, -two(0, 2) * F2, (two(0, 0) - two(1, 1)) * F4},
        strength);
}

// ---- Lights that are spheres. `d` is the distance from the point to the centre ----

double SphereFalloff(FxLightFalloffType falloff, double d, double r, double k) {
    // `edge` is the cosine, seen from the centre, at which the surface leaves the range. If it is
    // not above -1, the whole sphere is in range and the farthest point is at d + r. Callers must
    // rule out d = 0, r = 0 and spheres entirely out of range, which would make a divisor zero or
    // the part in range empty.
    const double edge = (d * d + r * r - k * k) / (2 * d * r), far = edge > -1 ? k : d + r, near = std::abs(d - r);
    // Equals half of far2 - near2, because the surface between two distances grows with the
    // difference of their squares.
    const double far2 = far * far, near2 = near * near, area = (1 - std::max(edge, -1.0)) * d * r;
    switch (falloff) {
        case FxLightFalloffType::NONE: return 1;
        // Physically, the average would be darker. Keep this formula, since all lights were designed with it.
        case FxLightFalloffType::LINEAR:
            return (far2 - near2 - 2 * (Cube(far) - Cube(near)) / (3 * k * k)) / (2 * area);
        // Example: d = 3, r = 1 and k = 10 give near = 2, far = 4 and area = 6, so (12 - 240 /
        // 200) / 12 = 0.9.
        case FxLightFalloffType::QUADRATIC:
            return (far2 - near2 - (far2 * far2 - near2 * near2) / (2 * k * k)) / (2 * area);
        case FxLightFalloffType::INVERSE_SQUARED_WINDOWED: {
            const double c = std::pow(k, 4);
            const auto upTo = [&](double s2) {
                return 12 * Square(c - 1) * std::log(s2 + 1)
                    + s2 * (6 * (1 - 2 * c) * (s2 - 2) + s2 * s2 * (3 * s2 - 4));
            };
            return (upTo(far2) - upTo(near2)) / (c * c * 24 * area);
        }
        case FxLightFalloffType::INVERSE_SQUARED_ENGINE:
            return (2 * (near - far)
                       + (std::log((k * k + 25 * far2) / (k * k + 25 * near2))
                             + 0.4 * (std::atan2(5 * far, k) - std::atan2(5 * near, k)))
                           * k)
                * k / (50 * area);
        case FxLightFalloffType::INVERSE_SQUARED_ENGINE_NO_RANGE:
            return k * k * std::log((k * k + 25 * far2) / (k * k + 25 * near2)) / (50 * area);
    }
    return 0;
}

SHWeights ProjectSphere(const LightSource& light, const Vector3d& point) {
    const double r = light.Radius, r2 = r * r, k = light.Range;
    if (r2 < TINY) return ProjectPoint(light, point);
    const Vector3d way = light.Position - point;
    const double square = dot(way, way), m = std::sqrt(square);
    // Seen from the centre, the whole surface is equally far away and shines equally from all
    // sides, so only the constant term is left.
    if (square < TINY) return r >= k ? SHWeights{} : SHWeights{PointFalloff(light.Falloff, r, k) * ROOT_PI / 2};
    // m - r is the distance to the nearest part of the surface, from outside or, when negative,
    // from inside.
    if (k * k < Square(m - r) + TINY) return {};
    // how much light arrives from one unit of the sphere's surface
    const double strength = SphereFalloff(light.Falloff, m, r, k) / (4 * r2);
    // `t` is 2 if the whole sphere is in range. With m = 3, r = 1 and k = 3, `edge` is 1/6 and `t`
    // 5/6, so about 42% of the surface counts.
    const double edge = (r2 + square - k * k) / (2 * m * r), o = std::max(edge, -1.0), t = 1 - o;
    const double order0 = r2 * t * ROOT_PI;
    // On the surface, the logarithm below would get a division by zero, although its product with
    // the factor before it tends to 0. These are the limits of the general formulas.
    if (std::abs(m - r) < TINY * r)
        return Around(way / m, strength * order0, strength * std::sqrt(2 * t) * t * r2 * ROOT_PI / ROOT_3,
            strength * (3 * o * o - 2 * o - 1) * r2 * ROOT_5 * ROOT_PI / 8);
    const double far = edge > -1 ? k : m + r, a = far * (2 - o * r / m - r2 / square),
                 side = 2 * m + Cube(r) / square - 3 * r;
    // The nearest distance is m - r outside the sphere but r - m inside, which turns the sign of
    // this part.
    const double order1 = ((r2 >= square ? side : -side) + a) * ROOT_PI / ROOT_3 * r;
    const double order2 = (3 * Square(square - r2) / (square * m) * std::log(far / std::abs(m - r))
                              + t * r * (5 - 3 * (o + 1) * r / m - 3 * r2 / square))
        * ROOT_5 * ROOT_PI * r / 8;
    return Around(way / m, strength * order0, strength * order1, strength * order2);
}

}  // namespace

// Does not cut anything off: beyond the range LINEAR turns negative, and NONE stays 1. Callers
// therefore check the range first. At half the range INVERSE_SQUARED_ENGINE gives 0.5 / 7.25 =
// 0.069.
double PointFalloff(FxLightFalloffType falloff, double d, double k) {
    const double part = d / k;
    switch (falloff) {
        case FxLightFalloffType::NONE: return 1;
        case FxLightFalloffType::LINEAR: return 1 - part;
        case FxLightFalloffType::QUADRATIC: return 1 - part * part;
        case FxLightFalloffType::INVERSE_SQUARED_WINDOWED: return Square(1 - std::pow(part, 4)) / (d * d + 1);
        case FxLightFalloffType::INVERSE_SQUARED_ENGINE: return (1 - part) / (1 + 25 * part * part);
        case FxLightFalloffType::INVERSE_SQUARED_ENGINE_NO_RANGE: return 1 / (1 + 25 * part * part);
    }
    return 0;
}

// `d` must have length 1, since the formulas don't normalise it.
SHWeights ProjectDirection(const Vector3d& d) {
    return Scaled({F0, -F1 * d.y, F1 * d.z, -F1 * d.x, F2 * d.x * d.y, -F2 * d.y * d.z, F3 * (3 * d.z * d.z - 1),
                      -F2 * d.x * d.z, F4 * (d.x * d.x - d.y * d.y)},
        PI);
}

// The constant weight of one direction, PI * F0, summed over the 4 * PI of all directions. The
// other weights cancel out.
SHWeights ProjectAmbient() { return {2 * PI * ROOT_PI}; }

SHWeights ProjectLight(const LightSource& light, const Vector3d& point) {
    switch (light.Type) {
        case FxLightType::UNKNOWN: break;
        // `Position` is used as a unit vector here, and `point` plays no role.
        case FxLightType::DIRECTIONAL: return ProjectDirection(light.Position);
        case FxLightType::POINT: return ProjectPoint(light, point);
        case FxLightType::LINE: return ProjectLine(light, point);
        case FxLightType::SPHERE: return ProjectSphere(light, point);
    }
    return {};
}

float GammaToLinear(float value) {
    if (value <= 0.04045f) return value / 12.92f;
    // Above 1 a plain power takes over for very bright colours. Both curves give 1 at 1, so there
    // is no jump; 0.5 becomes about 0.214.
    return value < 1 ? std::pow((value + 0.055f) / 1.055f, 2.4f) : std::pow(value, 2.2f);
}

float LinearToGamma(float value) {
    // Negative light has no gamma value and would make the power below undefined.
    if (value <= 0) return 0;
    if (value <= 0.0031308f) return value * 12.92f;
    return value < 1 ? 1.055f * std::pow(value, 0.4166667f) - 0.055f : std::pow(value, 0.45454544f);
}

Vector3 GammaToLinear(const Color& color) {
    return {GammaToLinear(color.r), GammaToLinear(color.g), GammaToLinear(color.b)};
}

void SHPacking::Lower(const SHCoefficients& light, std::span<Vector4, 3> vectors) {
    // x, y and z belong to the axes of the same name and w to the constant. The minus signs undo
    // those of the weights. White light of strength 1 from +z gives z = 0.5 and w = 0.25.
    for (int c = 0; c < 3; ++c)
        vectors[static_cast<size_t>(c)] = Vector4(
            -C1 * light[3][c], -C1 * light[1][c], C1 * light[2][c], C0 * light[0][c]);
}

void SHPacking::Higher(const SHCoefficients& light, std::span<Vector4, 4> vectors) {
    // Products x * y, y * z, z * z and x * z, in this order. The third still stands for 3 * z * z
    // - 1, which the caller has to split up.
    for (int c = 0; c < 3; ++c)
        vectors[static_cast<size_t>(c)] = Vector4(
            C2 * light[4][c], -C2 * light[5][c], C3 * light[6][c], -C2 * light[7][c]);
    // The term for x * x - y * y needs one number per colour, so all three colours share this
    // vector.
    vectors[3] = Vector4(light[8] * static_cast<float>(C4), 1);
}

}  // namespace qd
