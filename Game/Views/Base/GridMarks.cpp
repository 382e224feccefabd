#include "Game/Views/Base/GridMarks.h"
#include "Game/Entity/BaseObject.h"
#include "Game/Entity/Footprint.h"
#include "Game/Visual/SceneMesh.h"
#include <numbers>

namespace qd {

static constexpr Color32 ACCENT(79, 210, 255), BRACKET(221, 247, 255), ROOM(95, 224, 138), NO_POWER(255, 192, 138),
    NO_ROOM(255, 107, 87), GROUND(50, 66, 92), EDGE(96, 130, 166);

GridMarks::GridMarks(const IsoCartXForms& iso, SceneObject& scene)
    : mIso(iso), mRoot(New<SceneObject>("GridMarks", &scene)) {
    for (const auto& [layer, mesh] : {std::pair("buildingsbot-1", mGround), {"buildingstop0", mFront}})
        AddSceneMesh(*mRoot, layer, New<Material>("VertexColor"), mesh);
}

void GridMarks::Dispose() {
    if (mRoot) mRoot->Destroy();
    Disposable::Dispose();
}

void GridMarks::Show(std::vector<Mark> marks) {
    mMarks = std::move(marks);
    mHasChosen = std::ranges::any_of(mMarks, [](const Mark& mark) { return mark.Is == CHOSEN; });
    Draw();
}

void GridMarks::Update(float dt) {
    constexpr float BREATH = 1.6f;  // seconds
    if (!mHasChosen) return;
    mTime = std::fmod(mTime + dt, BREATH);
    Draw();
}

// ---- Drawing ----

static Color32 ColorWithAlpha(Color32 color, uint8_t alpha) { return {color.r, color.g, color.b, alpha}; }

static void AddQuad(SpriteWriter& writer, const std::array<Vector2, 4>& corners, Color32 color) {
    SpriteVertex* corner = writer.Add();
    for (size_t i = 0; i < corners.size(); ++i) corner[i] = {{corners[i], 0}, {0, 0}, color};
}

// Draws a line with a glow on both sides, which is `glow` wide.
static void AddStroke(
    SpriteWriter& writer, const Vector2& from, const Vector2& to, float width, Color32 color, float glow = 0) {
    const Vector2 along = Normalized(to - from), aside(-along.y, along.x), half = aside * (width / 2);
    AddQuad(writer, {from - half, to - half, from + half, to + half}, color);
    for (const float side : {-1.f, 1.f}) {
        if (glow <= 0) break;
        const Vector2 inner = half * side, outer = inner + aside * (glow * side);
        SpriteVertex* corner = writer.Add();
        const Color32 near = ColorWithAlpha(color, color.a / 3), far = ColorWithAlpha(color, 0);
        corner[0] = {{from + inner, 0}, {0, 0}, near};
        corner[1] = {{to + inner, 0}, {0, 0}, near};
        corner[2] = {{from + outer, 0}, {0, 0}, far};
        corner[3] = {{to + outer, 0}, {0, 0}, far};
    }
}

static constexpr std::pair<size_t, size_t> SIDES[] = {{0, 1}, {1, 3}, {3, 2}, {2, 0}};

void GridMarks::DrawGrid(SpriteWriter& writer) const {
    constexpr float CELLS = Footprint::GRID_SIZE;
    const auto at = [&](float x, float y) { return mIso.cartToIso(Vector2(x, y) * mIso.TileSize()); };
    for (float line = 0; line <= CELLS; ++line) {
        const bool isBorder = line == 0 || line == CELLS;
        const Color32 color = ColorWithAlpha(ACCENT, isBorder ? 255 : 45);
        AddStroke(writer, at(line, 0), at(line, CELLS), isBorder ? 8 : 4, color);
        AddStroke(writer, at(0, line), at(CELLS, line), isBorder ? 8 : 4, color);
    }
}

void GridMarks::Draw() {
    SpriteWriter ground(*mGround), front(*mFront);
    const auto isHeld = [](Kind kind) { return kind == FREE || kind == UNPOWERED || kind == TAKEN; };
    if (std::ranges::any_of(mMarks, isHeld, &Mark::Is)) DrawGrid(ground);
    for (const Mark& mark : mMarks) {
        std::array<Vector2, 4> corners = mark.Corners;
        const Vector2 middle = (corners[0] + corners[3]) / 2.f;
        const auto grow = [&](float part) {
            for (Vector2& corner : corners) corner = middle + (corner - middle) * part;
        };
        if (mark.Is == POWERED_CELL) AddQuad(ground, corners, ColorWithAlpha(ACCENT, 72));
        else if (isHeld(mark.Is) || mark.Is == HINT) {
            Color32 color = NO_ROOM;
            if (mark.Is == HINT) color = mark.Color;
            else if (mark.Is == FREE) color = ROOM;
            else if (mark.Is == UNPOWERED) color = NO_POWER;
            AddQuad(front, corners, ColorWithAlpha(color, 80));
            for (const auto& [from, to] : SIDES) AddStroke(front, corners[from], corners[to], 8, color, 24);
        } else if (mark.Is == PLACE) {
            grow(1.06f);
            AddQuad(ground, corners, GROUND);
            for (const auto& [from, to] : SIDES) AddStroke(ground, corners[from], corners[to], 7, EDGE);
        } else {
            grow(1.1f + 0.015f * (1 - std::cos(mTime / 1.6f * 2 * std::numbers::pi_v<float>)));
            AddQuad(ground, corners, ColorWithAlpha(ACCENT, 56));
            for (const auto& [from, to] : SIDES) {
                constexpr float SHARE = 0.2f;  // the part of a side that is marked at each of its corners
                AddStroke(ground, corners[from], corners[to], 4, ColorWithAlpha(ACCENT, 140));
                AddStroke(ground, corners[from], mix(corners[from], corners[to], SHARE), 9, BRACKET, 34);
                AddStroke(ground, corners[to], mix(corners[to], corners[from], SHARE), 9, BRACKET, 34);
            }
        }
    }
}

}  // namespace qd
