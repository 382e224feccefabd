/*
 * Builds a small glTF model in memory and checks what the reader, the template maker and the
 * animator make of it. JSON describes the model, Ship appends the numbers its buffer views point
 * to, and ModelFile wraps both as a binary glTF file. The tests hand the result to Model::Read,
 * whole or with one place changed or the end cut off. Expected values are mirrored along X against
 * the file: x changes its sign, and triangles list their corners the other way round.
 */
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Models/ModelAnimator.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Scene/World.h"
#include <gtest/gtest.h>

namespace qd {

// Copies the numbers as they lie in memory, so T decides the layout: {0, 1} gives four bytes as
// uint16_t and two as uint8_t. glTF stores little-endian numbers, so the result fits the format
// only on machines that do the same.
template <class T> static std::string Bytes(std::initializer_list<T> values) {
    return {reinterpret_cast<const char*>(values.begin()), values.size() * sizeof(T)};
}

// Returns the bytes of a model file with this JSON and these numbers.
static std::string ModelFile(std::string json, std::string binary) {
    // Both chunks must end on a multiple of four bytes. The JSON is filled up with spaces, which a
    // parser skips, and the numbers with zeros: 13 bytes become 16, while 16 stay 16.
    json.resize((json.size() + 3) / 4 * 4, ' ');
    binary.resize((binary.size() + 3) / 4 * 4);
    const auto size = [](const std::string& text) { return static_cast<uint32_t>(text.size()); };
    // The total length counts the 12 bytes of the file header and two chunk headers of 8 bytes,
    // hence 28. Padding has to come first, since the sizes include it. The text after the second
    // size needs its explicit length, or its null byte would be lost.
    return "glTF" + Bytes({2u, 28 + size(json) + size(binary), size(json)}) + "JSON" + json + Bytes({size(binary)})
        + std::string("BIN\0", 4) + binary;
}

// A square with two bones. For two seconds, the second bone rises and turns.
static const std::string JSON = R"({
"asset": {"version": "2.0"},
"nodes": [{"name": "bone", "translation": [1, 2, 3], "rotation": [0, 0, 0.70710678, 0.70710678]},
          {"name": "ship", "children": [2, 0]},
          {"name": "hull", "mesh": 0, "skin": 0, "scale": [2, 2, 2]}],
"meshes": [{"name": "square", "primitives": [{"attributes": {"POSITION": 0, "COLOR_0": 0, "TEXCOORD_0": 2, "JOINTS_0": 3, "WEIGHTS_0": 4}, "indices": 1, "material": 0}]}],
"materials": [{"name": "steel", "pbrMetallicRoughness": {"baseColorFactor": [1, 0.5, 0, 1], "baseColorTexture": {"index": 0}}, "doubleSided": true}],
"textures": [{"source": 0}], "images": [{"bufferView": 9, "mimeType": "image/png"}],
"skins": [{"joints": [1, 0], "inverseBindMatrices": 5}],
"animations": [{"name": "rise", "extras": {"Loops": true}, "channels": [{"sampler": 0, "target": {"node": 0, "path": "translation"}}, {"sampler": 1, "target": {"node": 0, "path": "rotation"}}],
                "samplers": [{"input": 6, "output": 7}, {"input": 6, "output": 8, "interpolation": "LINEAR"}]}],
"accessors": [{"bufferView": 0, "componentType": 5126, "count": 4, "type": "VEC3"}, {"bufferView": 1, "componentType": 5123, "count": 6, "type": "SCALAR"},
              {"bufferView": 2, "componentType": 5126, "count": 4, "type": "VEC2"}, {"bufferView": 3, "componentType": 5121, "count": 4, "type": "VEC4"},
              {"bufferView": 4, "componentType": 5121, "normalized": true, "count": 4, "type": "VEC4"}, {"bufferView": 5, "componentType": 5126, "count": 2, "type": "MAT4"},
              {"bufferView": 6, "componentType": 5126, "count": 2, "type": "SCALAR"}, {"bufferView": 7, "componentType": 5126, "count": 2, "type": "VEC3"},
              {"bufferView": 8, "componentType": 5126, "count": 2, "type": "VEC4"}],
"bufferViews": [{"buffer": 0, "byteLength": 48}, {"buffer": 0, "byteOffset": 48, "byteLength": 12}, {"buffer": 0, "byteOffset": 60, "byteLength": 32},
                {"buffer": 0, "byteOffset": 92, "byteLength": 16}, {"buffer": 0, "byteOffset": 108, "byteLength": 16}, {"buffer": 0, "byteOffset": 124, "byteLength": 128},
                {"buffer": 0, "byteOffset": 252, "byteLength": 8}, {"buffer": 0, "byteOffset": 260, "byteLength": 24}, {"buffer": 0, "byteOffset": 284, "byteLength": 32},
                {"buffer": 0, "byteOffset": 316, "byteLength": PICTURE}],
"buffers": [{"byteLength": 400}]})";

// Returns the model file after replacing the first place in the JSON that reads `from`. That text
// must occur, since std::string::replace throws when find has returned npos. The default leaves
// the JSON whole, because an empty `to` means no change.
static std::string Ship(const std::string& from = "PICTURE", std::string to = "") {
    const std::string picture = WritePng(Image(3, 2, PixelFormat::RGB));
    std::string json = JSON;
    // The length of the picture is known only once it has been written, so the last buffer view
    // gets it here.
    json.replace(json.find("PICTURE"), 7, std::to_string(picture.size()));
    if (!to.empty()) json.replace(json.find(from), from.size(), to);
    // The order and types of these pieces must match the buffer views: positions take bytes 0 to
    // 47, triangles 48 to 59, then texture coordinates from 60, joints from 92, weights from 108,
    // matrices from 124, times from 252, and the bone's positions and rotations from 260 and 284.
    // The picture comes last, at 316, so its length moves nothing else.
    return ModelFile(json,
        Bytes({0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 1.f, 1.f, 0.f, 0.f, 1.f, 0.f}) + Bytes<uint16_t>({0, 1, 2, 0, 2, 3})
            + Bytes({0.f, 1.f, 1.f, 1.f, 1.f, 0.f, 0.f, 0.f})
            + Bytes<uint8_t>({0, 1, 0, 0, 0, 1, 0, 0, 1, 0, 0, 0, 1, 0, 0, 0})
            + Bytes<uint8_t>({255, 0, 0, 0, 55, 200, 0, 0, 255, 0, 0, 0, 100, 155, 0, 0})
            + Bytes({1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 0.f, 0.f, 1.f})
            + Bytes({1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 0.f, 0.f, 1.f, 0.f, 5.f, 6.f, 7.f, 1.f})
            + Bytes({0.f, 2.f}) + Bytes({1.f, 2.f, 3.f, 1.f, 4.f, 3.f})
            + Bytes({0.f, 0.f, 0.f, 1.f, 0.f, 0.f, 1.f, 0.f}) + picture);
}

TEST(Models, ReadsMeshesBonesAndAnimations) {
    std::string problem;
    const Ref<Model> model = Model::Read(Ship(), &problem);
    ASSERT_TRUE(model) << problem;
    ASSERT_EQ(model->Nodes.size(), 3u);  // ship, hull and bone, since parents come first
    EXPECT_EQ(model->Nodes[0].Name + model->Nodes[1].Name + model->Nodes[2].Name, "shiphullbone");
    // The file lists bone, ship and hull as 0, 1 and 2. After sorting, the ship is 0, so indices
    // from the file can't be used for the nodes of the model.
    EXPECT_EQ(model->Nodes[2].Parent, 0);
    EXPECT_EQ(model->Nodes[2].Position, Vector3(-1, 2, 3));
    // In the file, the bone turns by 90 degrees about Z, which takes X to Y. Mirrored along X, the
    // same turn takes X to -Y.
    EXPECT_LT(glm::distance(model->Nodes[2].Rotation * AXIS_X, -AXIS_Y), 0.001f);
    EXPECT_EQ(model->Nodes[1].Skin, 0);

    const Model::Part& part = model->Shapes.at(0).Parts.at(0);
    ASSERT_EQ(part.Vertices.size(), 4u);
    EXPECT_EQ(part.Vertices[1].Position, Vector3(-1, 0, 0));
    EXPECT_EQ(part.Vertices[1].Uv, Vector2(1, 0));
    EXPECT_EQ(part.Vertices[2].Tint, Color32(255, 255, 0));  // colours have three numbers here
    // The file has no normals, so this one has to come from the triangles. It points to +Z only if
    // mirrored positions and swapped corners go together.
    EXPECT_EQ(part.Vertices[1].Normal, AXIS_Z);
    EXPECT_EQ(part.Triangles, (std::vector<uint32_t>{0, 2, 1, 0, 3, 2}));
    std::vector<float> bones;
    for (const ModelVertex& vertex : part.Vertices) bones.push_back(vertex.Bone);
    EXPECT_EQ(bones, (std::vector<float>{0, 1, 1, 0}));  // the bone with the greater weight for each vertex
    // The joints 1 and 0 of the file are the ship and the bone, which are now nodes 0 and 2.
    EXPECT_EQ(model->Skins.at(0).Bones, (std::vector<int>{0, 2}));
    EXPECT_EQ(model->Skins[0].BindPoses[1][3], Vector4(-5, 6, 7, 1));

    const Model::Material& steel = model->Materials.at(static_cast<size_t>(part.Material));
    EXPECT_EQ(steel.Tint, Color(1, 0.5f, 0));
    EXPECT_EQ(model->Images.at(static_cast<size_t>(steel.MainImage)).Width, 3);

    const Model::Clip& rise = model->Clips.at(0);
    EXPECT_EQ(rise.Length, 2);
    EXPECT_TRUE(rise.Loops);
    // Times outside the keys give the nearest key. Between them the height goes from 2 to 4 in two
    // seconds, so at 0.5 it is 2 + 2 * 0.25 = 2.5.
    for (const auto& [time, height] : {std::pair(-1.f, 2.f), {0.f, 2.f}, {0.5f, 2.5f}, {2.f, 4.f}, {9.f, 4.f}})
        EXPECT_EQ(rise.Tracks.at(0).At(time), Vector4(-1, height, 3, 0)) << time;
    // Halfway between no turn and 180 degrees lies a turn of 90 degrees. Plain mixing would give
    // 0.5 and 0.5, so the result must also have length one.
    EXPECT_LT(glm::distance(rise.Tracks.at(1).At(1), Vector4(0, 0, -0.7071f, 0.7071f)), 0.001f);
}

TEST(Models, CubicTracksFollowTheirTangents) {
    // Each time has three values: the tangent before it, the value itself and the tangent after
    // it. Here x goes from 0 to 2 in two seconds with a slope of 1 at both ends, which is a
    // straight line. The tangents must be multiplied by the two seconds between the keys:
    // otherwise x would be about 0.41 at 0.5. At time 1 alone such a mistake wouldn't show, as
    // equal tangents cancel out there.
    const Model::Track track{.Between = Model::Track::Blend::CUBIC,
        .Times = {0, 2},
        .Values = {{}, {}, {1, 0, 0, 0}, {1, 0, 0, 0}, {2, 0, 0, 0}, {}}};
    for (float time : {0.f, 0.5f, 1.f, 1.75f, 2.f}) EXPECT_NEAR(track.At(time).x, time, 0.0001f);
}

TEST(Models, BrokenFilesAreReportedWithPlaceAndReason) {
    // Each row spoils one place, and the message must contain the given text. Moving the triangles
    // to byte 92, for instance, makes them read the joints: the bytes 0 and 1 become the number
    // 256, though there are only four vertices.
    const struct {
        const char* From;
        const char* To;
        const char* Problem;
    } CASES[] = {
        // clang-format off
        {"\"asset\"", "asset", "file: "},
        {"\"indices\": 1", "\"indices\": 77", "there is no accessors 77"},
        {"\"count\": 6", "\"count\": 600000000", "accessors 1: 600000000 times 2 bytes from 0 on aren't within the view's 12"},
        {"\"count\": 6", "\"count\": 5", "meshes 0: its triangles don't have three corners each"},
        {"\"byteLength\": 48", "\"byteLength\": 4800000", "bufferViews 0: "},
        {"\"byteOffset\": 48", "\"byteOffset\": 92", "a triangle names a vertex that doesn't exist"},
        {"\"count\": 4, \"type\": \"VEC2\"", "\"count\": 3, \"type\": \"VEC2\"", "meshes 0: TEXCOORD_0 and POSITION differ in number"},
        {"\"children\": [2, 0]", "\"children\": [2, 1]", "nodes: some are their own parents"},
        {"\"joints\": [1, 0]", "\"joints\": [1, 9]", "skins 0: a joint of it doesn't exist"},
        {"\"mesh\": 0", "\"mesh\": \"0\"", "nodes 2: mesh is no whole number"},
        {"\"bufferView\": 9", "\"bufferView\": 8", "images 0: "},
        // clang-format on
    };

    for (const auto& row : CASES) {
        std::string problem;
        EXPECT_FALSE(Model::Read(Ship(row.From, row.To), &problem)) << row.To;
        EXPECT_NE(problem.find(row.Problem), std::string::npos) << row.To << ": " << problem;
    }
    std::string problem;
    // The headers still give the full sizes, but only 2000 bytes are left.
    EXPECT_FALSE(Model::Read(Ship().substr(0, 2000), &problem));
    EXPECT_EQ(problem.substr(0, 15), "file: a part of") << problem;
}

TEST(Models, CopiesOfATemplateAreAnimatedSeparately) {
    Clock::Manual clock;
    World world;
    std::string problem;
    const Ref<Model> model = Model::Read(Ship(), &problem);
    ASSERT_TRUE(model) << problem;
    const Ref<SceneObject> made = MakeTemplate(*model);
    SceneObject& first = made->Instantiate();
    SceneObject& second = made->Instantiate();
    // Only the second copy stands still. If the copies shared their playing state, the first one's
    // bone would stay at height 2 as well.
    second.Get<ModelAnimator>()->SetSpeed(0);
    world.RunFrame();
    clock.Advance(0.5);
    world.RunFrame();
    EXPECT_EQ(first.FindChild("bone")->LocalPosition(), Vector3(-1, 2.5f, 3));
    EXPECT_EQ(second.FindChild("bone")->LocalPosition(), Vector3(-1, 2, 3));
    const auto* renderer = first.FindChild("hull")->Get<SkinnedMeshRenderer>();
    ASSERT_TRUE(renderer);
    // Meshes are shared between the copies, unlike the state of their animators.
    EXPECT_EQ(renderer->GetMesh(), second.FindChild("hull")->Get<MeshRenderer>()->GetMesh());

    auto& animator = *first.Get<ModelAnimator>();
    // An unknown name is refused, and the running clip goes on: 0.5 + 2 seconds in a loop of 2
    // seconds is 0.5 again, so the height is 2.5.
    EXPECT_FALSE(animator.Play("fall"));
    clock.Advance(2);  // the clip begins again
    world.RunFrame();
    EXPECT_EQ(first.FindChild("bone")->LocalPosition(), Vector3(-1, 2.5f, 3));
    // The clip still has tracks for this bone, so the next frame must get along without it.
    first.FindChild("bone")->DestroyNow();
    world.RunFrame();
    EXPECT_TRUE(animator.IsPlaying());
    EXPECT_TRUE(MakeTemplate(*Model::Placeholder())->Get<MeshRenderer>());
}

}  // namespace qd
