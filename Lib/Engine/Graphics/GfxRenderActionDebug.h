#pragma once
#include "Lib/Core/Utils/CircularBuffer.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/QuadWriter.h"

namespace qd {

class Hermite2d;
class Material;

// Draws lines, triangles and texts in front of everything else, for developers. They are visible for one frame.
// Positions are in units of the game's world.
class GfxRenderActionDebug : public Disposable {
public:
    GfxRenderActionDebug();

    void AddLine3D(const Vector3& start, const Vector3& end, Color32 color);
    void AddLine2D(const Vector2& start, const Vector2& end, Color32 color) { AddLine3D({start, 0}, {end, 0}, color); }
    void AddRay2D(const Vector2& start, const Vector2& direction, float length, Color32 color) {
        AddLine2D(start, start + direction * length, color);
    }
    void AddTriangle(const Vector3& a, const Vector3& b, const Vector3& c, Color32 color);
    void AddQuad(const Vector3& from, const Vector3& to, Color32 color);  // `from` and `to` are opposite corners
    void AddBox3D(const Vector3& position, float width, float height, Color32 color);
    void AddBox2D(const Rect& area, Color32 color) { AddBox3D({area.Min(), 0}, area.width, area.height, color); }
    void AddEllipse(const Vector2& center, const Vector2& radius, int segments, Color32 color);
    void AddCircle(const Vector2& center, float radius, int segments, Color32 color) {
        AddEllipse(center, Vector2(radius), segments, color);
    }
    void AddSphere(const Vector3& center, float radius, int segments, Color32 color);  // drawn as three circles
    enum class Points { HIDDEN, SHOWN };
    void AddHermite2d(const Hermite2d& curve, Color32 color, Points points, float step);
    // Draws the last values as a line, with the newest one on the right. `range` is the value at the top. Horizontal
    // lines show `target` and the multiples of `tick`.
    void AddGraph(const CircularBuffer<float>& values, const Rect& area, float range, float tick, float target);

    // `PIXELS`: from the upper left corner of the screen. `VIEW`: from the middle of the screen, whose upper edge is at
    // 1 and whose lower edge is at -1.
    enum class In { PIXELS, VIEW };
    void AddText(std::string_view text, const Vector2& position, In units);

    void Render();  // called after the camera has drawn its picture

private:
    struct Text {
        std::string Line;
        Vector2 Position;  // in pixels of the screen
    };
    void RenderTexts();

    // Lines have two corners each. Triangles are drawn as quads whose last two corners are the same.
    std::vector<SpriteVertex> mLines, mQuads;
    std::vector<Text> mTexts;
    const Ref<Material> mLineMaterial;
    const Ref<Mesh> mLineMesh = New<Mesh>(), mQuadMesh = New<Mesh>();
};

}  // namespace qd
