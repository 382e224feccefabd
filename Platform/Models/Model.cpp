/*
 * Evaluates animation tracks at a point in time and builds the box that replaces an unreadable
 * model. A track finds the two times around the wanted one and blends their values in the way it
 * asks for.
 */
#include "Platform/Models/Model.h"

namespace qd {

static Vector4 Blend(const Vector4& from, Vector4 to, float part, bool isRotation) {
    if (!isRotation) return glm::mix(from, to, part);
    // A quaternion and its negative are the same rotation, but mixing across the longer arc would
    // turn the object the long way round.
    if (dot(from, to) < 0) to = -to;  // rotates the shorter way
    return Normalized(glm::mix(from, to, part));
}

Vector4 Model::Track::At(float time) const {
    // A cubic track has three entries for each time with the value in the middle, so `value` is 1
    // there and otherwise 0.
    const size_t parts = Between == Blend::CUBIC ? 3 : 1, value = parts / 2;
    // `next` is the first time after `time`, so the stretch between `last` and `next` is longer
    // than 0 even if times repeat. Before the first time and after the last, the nearest value
    // holds. The track needs at least one time.
    const auto next = static_cast<size_t>(std::ranges::upper_bound(Times, time) - Times.begin());
    if (next == 0) return Values[value];
    const size_t last = next - 1;
    const Vector4& from = Values[last * parts + value];
    if (next == Times.size() || Between == Blend::STEP) return from;
    const float length = Times[next] - Times[last], part = (time - Times[last]) / length;
    const Vector4& to = Values[next * parts + value];
    const bool isRotation = Moves == Kind::ROTATION;
    if (Between == Blend::LINEAR) return qd::Blend(from, to, part, isRotation);
    // Tangents are changes per unit of time, so they are multiplied by the length of the stretch.
    // Halfway, the four weights below are 0.5, 0.125, 0.5 and -0.125.
    const Vector4 leaving = Values[last * 3 + 2] * length, arriving = Values[next * 3] * length;
    const float square = part * part, cube = square * part;
    const Vector4 curve = from * (2 * cube - 3 * square + 1) + leaving * (cube - 2 * square + part)
        + to * (3 * square - 2 * cube) + arriving * (cube - square);
    return isRotation ? Normalized(curve) : curve;
}

Ref<Model> Model::Placeholder() {
    auto model = New<Model>();
    model->Materials.push_back({.Name = "stand-in", .Tint = Color(1, 0, 0.85f)});
    Part& box = model->Shapes.emplace_back("stand-in").Parts.emplace_back();
    box.Material = 0;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f}) {
            Vector3 normal, right, up;
            normal[axis] = side;
            // `side` also turns `right` around, so right x up equals the normal on all six faces
            // and one order of corners suits them all.
            right[(axis + 1) % 3] = side;
            up[(axis + 2) % 3] = 1;
            const auto first = static_cast<uint32_t>(box.Vertices.size());
            for (const auto& [x, y] : {std::pair(-1.0f, -1.0f), {-1.0f, 1.0f}, {1.0f, 1.0f}, {1.0f, -1.0f}})
                box.Vertices.push_back({.Position = (normal + right * x + up * y) * 0.5f,
                    .Normal = normal,
                    .Tangent = Vector4(right, 1),
                    .Uv = {x * 0.5f + 0.5f, y * 0.5f + 0.5f}});
            for (uint32_t corner : {0, 2, 1, 0, 3, 2}) box.Triangles.push_back(first + corner);
        }
    model->Nodes.push_back({.Name = "stand-in", .Shape = 0});
    return model;
}

}  // namespace qd
