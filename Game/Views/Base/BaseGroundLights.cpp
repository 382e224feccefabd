#include "Game/Views/Base/BaseGroundLights.h"
#include "Game/Entity/Footprint.h"
#include "Game/Visual/SceneMesh.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxBlend.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Platform/Graphics/QuadWriter.h"
#include <numbers>

namespace qd {

static constexpr Color32 WARM(255, 190, 110), COLD(110, 205, 255), RED(255, 70, 50), WELDING(190, 225, 255);

// Draws round lights, each as one triangle around the light, which is faster than quads.
class SpotWriter {
public:
    explicit SpotWriter(Mesh& mesh) : mMesh(mesh) { mMesh.SetVertexCount(0); }
    SpotWriter(const SpotWriter&) = delete;
    ~SpotWriter() {
        mMesh.SetShape(MeshShape::TRIANGLES);
        mMesh.SetVertexCount(mCount);
    }
    void Add(const Vector2& middle, const Vector2& half, Color32 color) {
        if (mCount + 3 > mMemory.size()) {
            mMesh.SetVertexCount(mCount);
            mMemory = mMesh.Reserve<SpriteVertex>(std::max<size_t>(mCount * 2, 192));
        }
        for (const Vector2& corner : {Vector2(0, -2), Vector2(-SIDE, 1), Vector2(SIDE, 1)})
            mMemory[mCount++] = {{middle + corner * half, 0}, 0.5f + corner / 4.f, color};
    }
private:
    static constexpr float SIDE = std::numbers::sqrt3_v<float>;
    Mesh& mMesh;
    std::span<SpriteVertex> mMemory;
    size_t mCount = 0;
};

static Ref<Material> MakeSpotLook() {
    constexpr int SIDE = 256;
    Image image(SIDE, SIDE, PixelFormat::COVERAGE);
    for (int y = 0; y < SIDE; ++y)
        for (int x = 0; x < SIDE; ++x) {
            const float away = length(Vector2(x, y) + 0.5f - SIDE / 2.f) / (SIDE / 4.f);
            *image.At(x, y) = static_cast<uint8_t>(std::lround(255 * std::max(1 - away, 0.f)));
        }
    const Ref<Material> look = New<Material>("TexturedColorSprite");
    look->Set("_MainTex", New<PixelTexture>(image, MipMaps::MADE));
    SetMaterialAlphaBlendMode(*look, AlphaBlend::Add);
    return look;
}

BaseGroundLights::BaseGroundLights(const IsoCartXForms& iso, SceneObject& scene)
    : mIso(iso), mRoot(New<SceneObject>("BaseGroundLights", &scene)) {
    const Ref<Material> look = MakeSpotLook(), ground = look->Clone();
    ground->Set("_MainTex", Ref<Texture>(mPoolLight));
    AddSceneMesh(*mRoot, "decklight", ground, mGround);
    AddSceneMesh(*mRoot, "buildingsbot", look->Clone(), mBelow);
    AddSceneMesh(*mRoot, "buildingstop1", look, mAbove);
}

void BaseGroundLights::Dispose() {
    if (mRoot) mRoot->Destroy();
    Disposable::Dispose();
}

void BaseGroundLights::SetBuildings(std::vector<Building> buildings) {
    mBuildings = std::move(buildings);
    PlaceLamps();
    std::vector<Pool> pools;
    for (const Building& building : mBuildings) {
        if (building.Does == Activity::IS_DARK || clamp(building.Cell, 0.f, Footprint::GRID_SIZE) != building.Cell)
            continue;
        const Vector2 middle = mIso.cartToIso((building.Cell + building.Size / 2.f) * mIso.TileSize());
        const Vector2 reach = Vector2(1, mIso.ViewAngleSin())
            * (mIso.TileSize() * (building.Size.x + building.Size.y) * 1.15f);
        const Vector3 light(building.Lamps.r, building.Lamps.g, building.Lamps.b);
        pools.push_back({middle, reach, light * 0.2f});
        pools.push_back({middle, reach * 0.62f, light * 0.16f});
    }
    if (pools == mPools) return;
    mPools = std::move(pools);
    DrawPools(mPools);
    Gfx::Inst().GetViewport("decklight")->RenderAction().MarkChanged();
}

// ---- Drawing ----

static Color32 WithOpacity(Color32 color, float part) {
    return {color.r, color.g, color.b, static_cast<uint8_t>(std::clamp(part, 0.f, 1.f) * 255)};
}

// A random number from 0 to 1, always the same for the same arguments.
static float StableRandom(float a, float b) {
    const float value = std::sin(a * 12.9898f + b * 78.233f) * 43758.547f;
    return value - std::floor(value);
}

void BaseGroundLights::DrawPools(const std::vector<Pool>& pools) {
    SpriteWriter writer(*mGround);
    if (pools.empty()) return;
    // display units for each pixel of the texture; a few pixels are enough for soft light
    constexpr float PIXEL = 16;
    Vector2 from = pools[0].Middle, to = from;
    for (const Pool& pool : pools) {
        from = min(from, pool.Middle - pool.Half);
        to = max(to, pool.Middle + pool.Half);
    }
    Image image(
        static_cast<int>((to.x - from.x) / PIXEL) + 1, static_cast<int>((to.y - from.y) / PIXEL) + 1, PixelFormat::RGB);
    std::vector<Vector3> sums(image.Pixels.size() / 3);
    for (const Pool& pool : pools) {
        const Vector2 middle = (pool.Middle - from) / PIXEL - 0.5f, half = pool.Half / PIXEL;
        const int left = std::max(static_cast<int>(middle.x - half.x), 0),
                  right = std::min(static_cast<int>(middle.x + half.x) + 1, image.Width - 1);
        const int top = std::max(static_cast<int>(middle.y - half.y), 0),
                  bottom = std::min(static_cast<int>(middle.y + half.y) + 1, image.Height - 1);
        for (int y = top; y <= bottom; ++y) {
            Vector3* row = &sums[static_cast<size_t>(y) * static_cast<size_t>(image.Width)];
            for (int x = left; x <= right; ++x) {
                const float away = length((Vector2(x, y) - middle) / half);
                if (away < 1) row[x] += pool.Light * (1 - away);
            }
        }
    }
    for (size_t i = 0; i < sums.size(); ++i)
        for (int part = 0; part < 3; ++part)
            image.Pixels[i * 3 + static_cast<size_t>(part)] = static_cast<uint8_t>(
                std::min(sums[i][part] + 0.5f, 255.f));
    mPoolLight->SetImage(image);
    writer.Add({from.x, from.y, static_cast<float>(image.Width) * PIXEL, static_cast<float>(image.Height) * PIXEL},
        {0, 1, 1, -1}, {255, 255, 255});
}

// Puts four lamps at the corners of each building, which blink one after another while it works.
void BaseGroundLights::PlaceLamps() {
    constexpr float INSET = 0.1f, RAISED = 0.15f;
    mLamps.clear();
    for (const Building& building : mBuildings) {
        if (building.Does == Activity::IS_DARK) continue;
        const bool works = building.Does == Activity::WORKS;
        const float phase = StableRandom(building.Cell.x, building.Cell.y) * 6.28f;
        for (int i = 0; i < 4; ++i) {
            const Vector2 corner = building.Cell
                + Vector2(i & 1 ? building.Size.x - INSET : INSET, i & 2 ? building.Size.y - INSET : INSET);
            mLamps.push_back({.Place = mIso.cartToIso(corner * mIso.TileSize()) - Vector2(0, RAISED * mIso.TileSize()),
                .Color = building.Lamps,
                .Phase = phase + (works ? static_cast<float>(i) * 1.57f : 0),
                .Speed = works ? 3.2f : 1.1f});
        }
    }
}

void BaseGroundLights::DrawLamps(SpotWriter& writer, const Rect& seen) const {
    for (const Lamp& lamp : mLamps) {
        if (!seen.Contains(lamp.Place)) continue;
        const float beat = 0.5f + 0.5f * std::sin(mTime * lamp.Speed + lamp.Phase);
        writer.Add(lamp.Place, Vector2(15 + 9 * beat), WithOpacity(lamp.Color, 0.45f + 0.5f * beat));
    }
}

void BaseGroundLights::DrawSparks(SpotWriter& writer) const {
    constexpr float FLASHES = 9;  // per second
    for (const Building& building : mBuildings) {
        if (building.Does != Activity::IS_BUILT) continue;
        const float step = std::floor(mTime * FLASHES), seed = building.Cell.x * 31 + building.Cell.y;
        for (float hand = 0; hand < 2; ++hand) {
            const float spell = std::floor(step / 11 + hand / 2);  // sparks stay at one place for 11 flashes
            if (StableRandom(spell, seed + hand) < 0.3f || StableRandom(step, seed + hand) < 0.35f) continue;
            const Vector2 cell = building.Cell
                + building.Size
                    * Vector2(0.25f + 0.5f * StableRandom(spell, seed + hand + 3),
                        0.25f + 0.5f * StableRandom(spell, seed + hand + 5));
            const Vector2 place = mIso.cartToIso(cell * mIso.TileSize())
                - Vector2(0, mIso.TileSize() * (0.4f + StableRandom(spell, seed + hand + 7)));
            const float strength = 0.4f + 0.6f * StableRandom(step, seed + hand + 9);
            writer.Add(place, Vector2(90 * strength), WithOpacity(WELDING, 0.5f * strength));
            writer.Add(place, Vector2(16), WithOpacity(WELDING, 1));
            for (float spark = 0; spark < 5; ++spark) {
                const float age = mTime * FLASHES - step, way = (StableRandom(step, seed + spark) - 0.5f) * 90;
                writer.Add(place + Vector2(way * age, 60 * age * age - 25 * age), Vector2(5),
                    WithOpacity(WARM, 1 - age * 0.6f));
            }
        }
    }
}

// Carts drive on the right and never turn. Buildings on a road hide them.
void BaseGroundLights::DrawCarts(SpotWriter& writer) const {
    constexpr float ROADS[] = {3.5f, 7.5f, 11.5f, 15.5f}, ROAD_LENGTH = 20;
    constexpr int CARTS = 24;
    for (int i = 0; i < CARTS; ++i) {
        const auto number = static_cast<float>(i);
        const bool isAlongX = i & 1, isBack = i & 2;
        const float speed = 0.5f + 0.35f * StableRandom(number, 1),
                    way = std::fmod(mTime * speed + ROAD_LENGTH * StableRandom(number, 2), ROAD_LENGTH),
                    at = isBack ? ROAD_LENGTH - way : way;
        const float side = ROADS[i / 4 % 4] + (isBack == isAlongX ? 0.18f : -0.18f),
                    end = std::min(way, ROAD_LENGTH - way), seen = std::min(end, 1.f);
        const auto place = [&](float ahead) {
            const float along = at + (isBack ? -ahead : ahead);
            return mIso.cartToIso((isAlongX ? Vector2(along, side) : Vector2(side, along)) * mIso.TileSize())
                - Vector2(0, 8);
        };
        writer.Add(place(0.35f), {34, 24}, WithOpacity(WARM, 0.3f * seen));
        writer.Add(place(0.09f), Vector2(8), WithOpacity(WARM, seen));
        writer.Add(place(-0.09f), Vector2(7), WithOpacity(i % 3 ? RED : COLD, seen));
    }
}

void BaseGroundLights::Update(float dt, const Rect& seen) {
    mTime = std::fmod(mTime + dt, 3600.f);
    SpotWriter below(*mBelow), above(*mAbove);
    DrawCarts(below);
    DrawLamps(above, seen);
    DrawSparks(above);
}

}  // namespace qd
