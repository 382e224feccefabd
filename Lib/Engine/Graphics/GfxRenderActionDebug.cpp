/*
 * Collects lines, quads and texts until they are drawn, then forgets them, so callers add them
 * again for each frame. Lines and quads go through `Render` into two meshes after the camera's
 * picture, while texts are drawn in the interface phase by `RenderTexts`. The larger shapes are
 * composed of simple lines and quads, and adding them only appends corners to the lists.
 */
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Math/Hermite2d.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Scene/World.h"
#include <numbers>

namespace qd {

GfxRenderActionDebug::GfxRenderActionDebug() : mLineMaterial(New<Material>("VertexColor")) {
    World::Current().During(FramePhase::INTERFACE).Add<&GfxRenderActionDebug::RenderTexts>(this);
}

// ---- Adding lines and texts ----

void GfxRenderActionDebug::AddLine3D(const Vector3& start, const Vector3& end, Color32 color) {
    mLines.push_back({start, {}, color});
    mLines.push_back({end, {}, color});
}

void GfxRenderActionDebug::AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c, Color32 color) {
    // The repeated corner shrinks the quad's second half to nothing, so that only the triangle a,
    // b, c is visible.
    for (const Vector3& corner : {a, b, c, c}) mQuads.push_back({corner, {}, color});
}

void GfxRenderActionDebug::AddQuad(const Vector3& from, const Vector3& to, Color32 color) {
    for (const Vector3& corner : {from, Vector3(to.x, from.y, to.z), Vector3(from.x, to.y, from.z), to})
        mQuads.push_back({corner, {}, color});
}

void GfxRenderActionDebug::AddBox3D(const Vector3& position, float width, float height, Color32 color) {
    const Vector3 across(width, 0, 0), up(0, height, 0);
    AddLine3D(position, position + across, color);
    AddLine3D(position, position + up, color);
    AddLine3D(position + up, position + up + across, color);
    AddLine3D(position + across, position + up + across, color);
}

// Splits a circle with the radius 1 into short lines, and calls `draw(from, to)` for each.
static void ForSegments(int segments, auto draw) {
    // With 4 segments, the points are (0, 1), (1, 0), (0, -1), (-1, 0) and again (0, 1). With 0
    // segments, `draw` isn't called.
    Vector2 from(0, 1);
    for (int i = 1; i <= segments; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(segments);
        const Vector2 to(std::sin(angle), std::cos(angle));
        draw(from, to);
        from = to;
    }
}

void GfxRenderActionDebug::AddEllipse(const Vector2& center, const Vector2& radius, int segments, Color32 color) {
    const Vector2 reach = radius * Vector2(-1, 1);
    ForSegments(segments,
        [&](const Vector2& from, const Vector2& to) { AddLine2D(center + reach * from, center + reach * to, color); });
}

void GfxRenderActionDebug::AddSphere(const Vector3& center, float radius, int segments, Color32 color) {
    ForSegments(segments, [&](const Vector2& from, const Vector2& to) {
        const Vector2 a = from * radius, b = to * radius;
        AddLine3D(center + Vector3(a, 0), center + Vector3(b, 0), color);
        AddLine3D(center + Vector3(a.x, 0, a.y), center + Vector3(b.x, 0, b.y), color);
        AddLine3D(center + Vector3(0, a), center + Vector3(0, b), color);
    });
}

void GfxRenderActionDebug::AddHermite2d(const Hermite2d& curve, Color32 color, Points points, float step) {
    // With a step of 0, the loop below would never end.
    if (step <= 0) return;
    Vector2 from = curve.Evaluate(0);
    for (float at = step; at < 1; at += step) {
        const Vector2 to = curve.Evaluate(at);
        AddLine2D(from, to, color);
        from = to;
    }
    if (points == Points::HIDDEN) return;
    for (const Vector2& point : curve.Points) AddBox2D({point.x - 3, point.y - 3, 6, 6}, color);
}

void GfxRenderActionDebug::AddGraph(
    const CircularBuffer<float>& values, const Rect& area, float range, float tick, float target) {
    constexpr Color32 BACKGROUND(30, 30, 30, 150), AXIS(0, 155, 0, 180), RANGE(255, 0, 0, 130), TICK(0, 200, 0, 70),
        LINE(0, 255, 255);
    constexpr float PART_OF_AREA = 0.9f;
    AddQuad({area.Min(), 0}, {area.Max(), 0}, BACKGROUND);
    // The levels below divide by `range`, so without a positive one only the background appears.
    if (range <= 0) return;
    const Vector2 size = area.Size() * PART_OF_AREA, corner = area.Center() - size * 0.5f;
    const auto addLevel = [&](float value, Color32 color) {
        // Maps 0 to the lower axis and `range` to the upper end: with a range of 50, the value 25
        // lies halfway up. Larger values aren't cut off and leave the graph.
        const float y = corner.y + size.y * value / range;
        AddLine2D({corner.x, y}, {corner.x + size.x, y}, color);
    };
    addLevel(0, AXIS);
    AddLine2D(corner, corner + Vector2(0, size.y), AXIS);
    // A tick of 0 would keep the loop from ending, so it means that there are no tick lines.
    if (tick > 0)
        for (float value = tick; value < range; value += tick) addLevel(value, TICK);
    const float step = size.x / static_cast<float>(values.Size());
    const auto placeOf = [&](size_t age) {
        // Age 0 is the newest value. With room for 100 values on a width of 200, a step is 2, so
        // age 0 lies at 198 and age 99 at the left edge. A buffer that isn't full yet leaves the
        // left part empty.
        return corner + Vector2(size.x - static_cast<float>(age + 1) * step, size.y * values[age] / range);
    };
    for (size_t age = 1; age < values.Count(); ++age) AddLine2D(placeOf(age - 1), placeOf(age), LINE);
    addLevel(target, RANGE);
}

void GfxRenderActionDebug::AddText(std::string_view text, const Vector2& position, In units) {
    const Vector2 screen(Screen::Width(), Screen::Height());
    const float aspect = screen.x / screen.y;
    // Both axes of a view use half the screen's height as their unit. On 1920 x 1080 pixels, (0,
    // 0) becomes (960, 540), (0, 1) becomes (960, 0), and (1, 0) becomes (1500, 540).
    mTexts.push_back({std::string(text),
        units == In::PIXELS ? position : Vector2(aspect + position.x, 1 - position.y) * screen.y * 0.5f});
}

// ---- Drawing ----

void GfxRenderActionDebug::Render() {
    // Quads come first, so that lines such as those of a graph are drawn over their background.
    const struct {
        std::vector<SpriteVertex>& Corners;
        Mesh& Shape;
        MeshShape Kind;
    } PARTS[] = {{mQuads, *mQuadMesh, MeshShape::QUADS}, {mLines, *mLineMesh, MeshShape::LINES}};

    for (const auto& part : PARTS) {
        if (part.Corners.empty()) continue;
        part.Shape.SetShape(part.Kind);
        part.Shape.SetVertices(std::span<const SpriteVertex>(part.Corners));
        part.Corners.clear();
        Graphics::DrawNow(part.Shape, *mLineMaterial);
    }
}

void GfxRenderActionDebug::RenderTexts() {
    Framebuffer* screen = Screen::Target();
    // Without a screen, the texts stay in the list until there is one.
    if (mTexts.empty() || !screen) return;
    constexpr Color32 YELLOW(255, 235, 4);
    const int size = static_cast<int>(11 / GfxQualitySettings::Inst().ExtaMinZoomMultiplier);
    Painter::Begin({screen});
    for (const Text& text : mTexts) Graphics::DrawLabel(text.Line, text.Position, size, YELLOW, FontWeight::BOLD);
    Painter::End();
    mTexts.clear();
}

}  // namespace qd
