/*
 * Checks the vertices that strokes, rings and lightning bolts turn into, and that their batches
 * stay right while shapes change and allocate nothing in steady frames. Some tests write a single
 * shape into a mesh of its own through Written and look at the corners. Others let the renderer
 * fill the batches and compare vertices or count allocations. To be shown, a shape needs its
 * viewport, then Init with a record, then the stage's content loaded, and then a render.
 */
#include "Lib/Engine/Graphics/GfxLightningGenerator.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/GfxShapeAtlasInstance.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/GfxStage.h"

namespace qd {
namespace {

using ShapeType = ShapeParams::ShapeType;

// The descriptions of strokes are in one set, as in the game.
struct ShapeTest : testing::Test {
    // The record is an element of the set. PartOf ties the returned Ref to the set, which is
    // otherwise held only by the local variable here.
    Ref<const ShapeParams> Record(ShapeType type, std::string_view picture = "red") {
        auto set = New<ShapesParams>();
        set->Shapes.resize(1);
        ShapeParams& params = set->Shapes[0];
        params.Type = type;
        params.Url = picture;
        params.Width = 20;
        params.Color = {255, 255, 255};
        params.NumFrames = 4;
        params.FrameSpeed = 0.1f;
        return PartOf(*set, params);
    }

    Ref<GfxShape> Make(ShapeType type, std::string_view viewport, std::string_view picture = "red") {
        auto shape = New<GfxShape>();
        shape->Init(Record(type, picture), viewport);
        Stage.Content.Load();
        return shape;
    }

    CapturedLog Log;
    World Scene;
    GfxStage Stage;
};

std::vector<SpriteVertex> Written(const GfxShape& shape, float phase = 0) {
    const auto mesh = New<Mesh>();
    {
        // The writer has to end before the mesh is read, hence the inner block. The vertices are
        // then copied, as the mesh ends with this function.
        ShapeWriter writer(*mesh);
        shape.Write(writer, phase);
    }
    const auto vertices = mesh->Vertices<SpriteVertex>();
    return {vertices.begin(), vertices.end()};
}

}  // namespace

TEST_F(ShapeTest, LinesNarrowTowardsTheirEnds) {
    const struct {
        const char* Name;
        GfxShape::Segment Start, End;
        float Length;
        // for each quad its end: the position along the line, half of the width, and z
        std::vector<std::array<float, 3>> Cuts;
    } ROWS[] = {
        {"plain", {}, {}, 100, {{100, 10, 1}}},
        {"pointed start", {10, 2}, {}, 100, {{5, 5, 1}, {10, 10, 3}, {100, 10, 1}}},
        {"pointed end", {}, {20, 1, ShapeInterpolationFunction::CIRCLE}, 100, {{80, 10, 1}, {100, 0, 1}}},
        {"too short for both", {30, 1}, {10, 1}, 20, {{15, 10, 1}, {15, 10, 1}, {20, 0, 1}}},
    };

    // The width of 20 gives a half width of 10. In the second row the start takes 10 units in two
    // quads, so the half width is 5 at 5 and 10 at 10, and one more quad goes on to 100. In the
    // last row start and end ask for 40 on a line of 20, so both shrink by half, to 15 and 5, and
    // the middle quad has no length.
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const auto shape = New<GfxShape>();
        shape->SetWidth(20);
        shape->SetLine(0, 0, row.Length, 0);
        shape->SetStartSegment(row.Start);
        shape->SetEndSegment(row.End);
        const auto vertices = Written(*shape);
        ASSERT_EQ(vertices.size(), row.Cuts.size() * 4);
        for (size_t i = 0; i < row.Cuts.size(); ++i) {
            const Vector3 &below = vertices[i * 4 + 2].Position, &above = vertices[i * 4 + 3].Position;
            EXPECT_NEAR(below.x, row.Cuts[i][0], 0.001);
            EXPECT_NEAR(std::abs(above.y - below.y) / 2, row.Cuts[i][1], 0.001);
            EXPECT_NEAR(below.z, row.Cuts[i][2], 0.001);
        }
    }
    const auto point = New<GfxShape>();
    EXPECT_TRUE(Written(*point).empty()) << "a line of no length has no side";
    point->SetOverrideNormal({0, 1});
    point->SetStartSegment({5, 2});
    // Adding the two numbers tests both at once, as a sum with NaN or infinity is not finite.
    for (const SpriteVertex& vertex : Written(*point)) EXPECT_TRUE(std::isfinite(vertex.Position.x + vertex.Uv.x));
}

TEST_F(ShapeTest, RingsAreClosedAndArcsBeginAtTheirAngle) {
    Stage.Action->CreateViewport({.Name = "layer"});
    for (ShapeType type : {ShapeType::Arc, ShapeType::ArcIso}) {
        SCOPED_TRACE(EnumName(type));
        const Ref<GfxShape> ring = Make(type, "layer");
        ring->SetArcPosition(50, 20);
        ring->SetArcRadiuses(10, 5, 20, 10);
        auto vertices = Written(*ring);
        // The second vertex from the end is on the same edge as the first one, so a closed ring
        // has both at one place.
        EXPECT_NEAR(distance(vertices.front().Position, vertices[vertices.size() - 2].Position), 0, 0.001);
        // The arc starts at a quarter turn. From the centre (50, 20) the plain arc goes up by 20,
        // its first outer radius, and the iso arc by 10, its second.
        ring->SetArcAngles(1.5707963f, 3.1415927f);
        vertices = Written(*ring);
        // An arc begins on the outer edge. An iso arc begins at another point of the same ellipse.
        const Vector2 first(vertices[1].Position);
        EXPECT_NEAR(distance(first, type == ShapeType::Arc ? Vector2(50, 40) : Vector2(50, 30)), 0, 0.001);
        // The new range differs by about 0.0004, so the old value is kept.
        ring->SetArcAngles(0, 3.142f);
        EXPECT_EQ(ring->AngleRange(), 3.1415927f) << "not worth new quads";
    }
}

TEST_F(ShapeTest, RoundShapesAreASingleQuad) {
    Stage.Action->CreateViewport({.Name = "layer"});
    const Ref<GfxShape> ring = Make(ShapeType::Round, "layer");
    ring->SetArcPosition(50, 20);
    ring->SetArcRadiuses(15, 15, 20, 20);
    const auto vertices = Written(*ring);
    ASSERT_EQ(vertices.size(), 4u);
    // Uv is the offset from the centre divided by the outer radius 20, so it lies between -1 and
    // 1. z is the inner radius divided by the outer one, 15 / 20.
    for (const SpriteVertex& corner : vertices) {
        EXPECT_EQ(corner.Uv * 20.f, Vector2(corner.Position) - Vector2(50, 20));
        EXPECT_FLOAT_EQ(corner.Position.z, 0.75f) << "where its picture begins";
    }
    ring->SetArcRadiuses(-5, -5, 0, 0);
    EXPECT_TRUE(Written(*ring).empty());
}

TEST_F(ShapeTest, ShowsTheAnimationFrameForItsTime) {
    Stage.Action->CreateViewport({.Name = "layer"});
    const Ref<GfxShape> shape = Make(ShapeType::Line, "layer");
    shape->SetPicture({.Umin = 0.25f, .Umax = 0.75f, .Vmax = 1}, {1024, 512});
    // At 0.1 seconds a frame, 0.25 seconds is in the third of four frames. These are stacked along
    // v, so it covers 0.5 to 0.75, less one texel at each edge.
    shape->SetTimeAccum(0.25f);
    const Rect area = shape->TextureArea();
    EXPECT_FLOAT_EQ(area.x, 0.25f + 1.0f / 1024);
    EXPECT_FLOAT_EQ(area.y, 0.5f + 1.0f / 512);
    EXPECT_FLOAT_EQ(area.Max().x, 0.75f - 1.0f / 1024);
    EXPECT_FLOAT_EQ(area.Max().y, 0.75f - 1.0f / 512);
    // Update tells of a restart and not of each new frame. 0.35 seconds is in the last frame, 0.41
    // is past the 0.4 that four frames take.
    EXPECT_FALSE(shape->Update(0.1f));
    EXPECT_TRUE(shape->Update(0.06f)) << "begins anew";
    EXPECT_EQ(shape->TextureArea().y, 1.0f / 512);

    ShapeParams params;

    // A rate of -1 falls back on FrameSpeed: 0.5 / 0.1 is 5, and 5 modulo 4 is 1. A rate of 4
    // gives frame 2 instead. A rate of zero, a speed of zero without a rate, or no frames at all
    // gives frame 0. The last row would reach 1e12, more than an int holds, so only the upper
    // bound is checked for it.
    const struct {
        float Seconds, FramesPerSecond, FrameSpeed;
        int Frames, Shown;
    } ROWS[] = {{0.5f, -1, 0.1f, 4, 1}, {0.5f, 4, 0.1f, 4, 2}, {9, 0, 0.1f, 4, 0}, {9, -1, 0, 4, 0},
        {9, -1, 0.1f, 0, 0}, {1e9f, 1000, 0, 7, 0}};

    for (const auto& row : ROWS) {
        params.FramesPerSecond = row.FramesPerSecond;
        params.FrameSpeed = row.FrameSpeed;
        params.NumFrames = row.Frames;
        const int shown = params.FrameAt(row.Seconds);
        const bool isExact = row.Seconds < 100;
        EXPECT_TRUE(isExact ? shown == row.Shown : shown < row.Frames) << row.Seconds << " " << row.FramesPerSecond;
    }
}

// Changes strokes at random. A batch that has existed all the time must show the same as a new one.
TEST_F(ShapeTest, UpdatedBatchesEqualNewOnes) {
    Stage.Action->CreateViewport({.Name = "old"});
    for (ShapeType type : {ShapeType::Line, ShapeType::Arc, ShapeType::ArcIso}) {
        const Ref<const ShapeParams> record = Record(type);
        // The stage finds the batch by this key, so it has to match the one formed for the record.
        // All shapes share that record and go into the same batch.
        const std::string key = "red_" + std::string(EnumName(type)) + "_None_0";
        std::vector<Told<GfxShape>> told;
        Random random(5);
        for (int frame = 0; frame < 200; ++frame) {
            for (int change = random.Range(0, 5); change > 0; --change) {
                const auto which = static_cast<size_t>(random.Range(0, static_cast<int>(told.size())));
                const float x = random.Range(-90.f, 90.f), y = random.Range(-90.f, 90.f);
                const int kind = told.empty() ? 0 : random.Range(0, 9);
                if (kind == 0) {
                    told.push_back({New<GfxShape>()});
                    told.back().Shown->Init(record, "old");
                } else if (kind == 1) {
                    told[which].Shown->Dispose();
                    told.erase(told.begin() + static_cast<ptrdiff_t>(which));
                } else if (kind == 2) told[which].Tell([isOn = x > 0](GfxShape& shape) { shape.SetVisible(isOn); });
                else if (kind == 3) told[which].Tell([=](GfxShape& shape) { shape.SetArcPosition(x, y); });
                else if (kind == 4) told[which].Tell([=](GfxShape& shape) { shape.SetLine(0, 0, x, y); });
                else if (kind == 5) told[which].Tell([=](GfxShape& shape) { shape.SetArcAngles(x, y / 20); });
                else if (kind == 6)
                    told[which].Tell([=](GfxShape& shape) { shape.SetNumQuads(static_cast<int>(x / 6)); });
                else if (kind == 7)
                    told[which].Tell([=](GfxShape& shape) { shape.SetAlpha(static_cast<uint8_t>(y + 90)); });
                else told[which].Tell([](GfxShape& shape) { shape.Update(0.07f); });
            }
            Stage.Content.Load();
            Gfx::Inst().Render(0.01f);

            GfxViewport& fresh = Stage.Action->CreateViewport({.Name = "fresh"});
            std::vector<Ref<GfxShape>> shapes;
            for (const Told<GfxShape>& one : told) {
                shapes.push_back(New<GfxShape>());
                shapes.back()->Init(record, "fresh");
                one.TellTheSame(*shapes.back());
            }
            Gfx::Inst().Render(0);
            Stage.ExpectSame("old # " + key, "fresh # " + key);
            Stage.Action->RemoveViewport(fresh);
            Ref(&fresh)->Dispose();
            if (HasFatalFailure()) FAIL() << "in frame " << frame;
            Scene.RunFrame();
        }
    }
}

TEST_F(ShapeTest, SteadyFramesAllocateNothing) {
    GfxViewport& viewport = Stage.Action->CreateViewport({.Name = "layer"});
    std::vector<Ref<GfxShape>> shapes;
    for (int i = 0; i < 100; ++i) {
        shapes.push_back(Make(i % 2 ? ShapeType::Line : ShapeType::Lightning, "layer"));
        shapes.back()->SetLine(0, 0, 100, static_cast<float>(i));
    }
    // These frames let buffers and lightning bolts reach their final size, so that the measured
    // frames need no growth.
    for (int i = 0; i < 200; ++i) Gfx::Inst().Render(0.01f);
    const size_t before = CountAllocations();
    for (int i = 0; i < 20; ++i) {
        for (const Ref<GfxShape>& shape : shapes) shape->SetAlpha(255);
        Gfx::Inst().Render(0.01f);
    }
    EXPECT_EQ(CountAllocations(), before);
    viewport.RenderAction().Reset();  // batches can end before their strokes
    shapes[0]->SetAlpha(3);
    shapes.clear();
}

TEST(GfxLightningGenerator, BoltsLeadFromStartToEnd) {
    Random random(3);
    for (int i = 0; i < 50; ++i) {
        const auto bolt = GfxLightningGenerator::Generate({}, random);
        // The check is fatal, so front and back are not read from an empty string. Only the first
        // string has to lead from start to end; the others just keep within the same bounds.
        ASSERT_GT(bolt[0].size(), 20u);
        EXPECT_EQ(bolt[0].front().Position, Vector2(0, 0));
        EXPECT_EQ(bolt[0].back().Position, Vector2(0, 1));
        for (const auto& string : bolt)
            for (const auto& point : string) {
                ASSERT_LT(std::abs(point.Position.x), 0.3f);
                ASSERT_LE(length(point.Side), 0.0051f);
            }
    }
    // Without subdivision only the start and end points are left.
    EXPECT_EQ(GfxLightningGenerator::Generate({.SubdivideLevel = 0}, random)[0].size(), 2u);
}

}  // namespace qd
