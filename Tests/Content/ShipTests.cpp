#include "Content/Tool/Ships/Ships.h"
#include "Platform/Base/Json.h"
#include "Platform/Models/Model.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

const std::string FACTION =
    R"({"style": "plates", "glow": [1, 0.5, 0.2], "window": [1, 0.8, 0.5], "accent": [1, 0.5, 0.1],
    "paints": {"hull": [0.6, 0.6, 0.5], "light": [0.8, 0.7, 0.7], "dark": [0.3, 0.3, 0.3], "accent": [1, 0.5, 0.1]}})";
const std::string RECIPE = R"({"length": 10, "triangles": 900, "parts": [
    {"loft": [[-4, 3, 1], [4, 3, 1]], "paint": "accent"}, {"turret": 0.6, "at": [1, 2], "mirror": true, "slot": "HB"}, {"engine": [0.5, 1], "at": [0, -4, 0]}]})";

std::string Make(
    std::string_view output, const std::string& recipe, std::string& problem, const std::string& pieces = {}) {
    ContentJob::Sources sources{{"Ships/rebel.faction", FACTION}, {"Ships/rebel_barge.json", recipe}};
    if (!pieces.empty()) sources["Ships/rebel_barge.pieces"] = pieces;
    std::vector<std::string> paths;
    for (const auto& [path, text] : sources) paths.push_back(path);
    for (const ContentJob& job : FindShips(paths))
        if (job.Output == output) return job.Make(sources, problem);
    return problem = "no such output", std::string();
}

}  // namespace

// In the client's coordinates, the bow points to -y and starboard to -x. Each weapon must lie at the centre of its
// turret, and the parts in the owner's colour must be marked.
TEST(Ships, TurretsTurnAroundThePositionsOfTheirSlots) {
    std::string problem;
    const Ref<Model> model = Model::Read(Make("GameAssets/Ship/rebel_barge/hull.glb", RECIPE, problem), &problem);
    ASSERT_TRUE(model) << problem;
    EXPECT_EQ(model->Materials.at(0).File, "GameAssets/Ship/rebel.mat");
    ASSERT_EQ(model->Skins.at(0).Bones.size(), 3u);  // the hull and two turrets
    const Json record = Json::parse(Make("GameAssets/Ship/rebel_barge/params.template", RECIPE, problem));
    int slots = 0;
    for (const Json& dummy : record["components"][0]["Dummies"])
        for (const Model::Node& node : model->Nodes)
            if (dummy["Name"] == node.Name) {
                ++slots;
                EXPECT_NEAR(dummy["Position"][0].get<float>(), node.Position.x, 0.001f);
                EXPECT_NEAR(dummy["Position"][1].get<float>(), node.Position.y, 0.001f);
                EXPECT_NEAR(node.Position.y, -2, 0.001f);
            }
    EXPECT_EQ(slots, 2);
    size_t owned = 0, turning = 0;
    for (const ModelVertex& vertex : model->Shapes.at(0).Parts.at(0).Vertices) {
        owned += std::abs(vertex.Tangent.w) < 0.75f;
        turning += vertex.Bone > 0;
    }
    EXPECT_GT(owned, 8u);
    EXPECT_GT(turning, 30u);
}

TEST(Ships, CanBeSplitIntoPieces) {
    std::string problem;
    const auto count = [&](const std::string& name, const std::string& pieces) {
        const Ref<Model> model = Model::Read(
            Make("GameAssets/Ship/rebel_barge/" + name + ".glb", RECIPE, problem, pieces), &problem);
        return model ? model->Shapes.at(0).Parts.at(0).Triangles.size() : 0;
    };
    constexpr const char* PIECES = R"({"back": -2, "front": 1})";
    const size_t back = count("back", PIECES), body = count("body", PIECES), front = count("front", PIECES);
    EXPECT_TRUE(back && body && front) << problem;
    EXPECT_EQ(back + body + front, count("hull", "")) << problem;
}

TEST(Ships, MistakesAreReportedWithTheNumberOfThePart) {
    const struct {
        const char *Wrong, *By, *Problem;
    } CASES[] = {{"\"engine\"", "\"enigne\"", "part 2"},
        {"\"triangles\": 900", "\"triangles\": 9", "its recipe allows 9"}, {"\"accent\"", "\"pink\"", "part 0"}};

    for (const auto& row : CASES) {
        std::string recipe = RECIPE, problem;
        recipe.replace(recipe.find(row.Wrong), std::string_view(row.Wrong).size(), row.By);
        try {
            (void)Make("GameAssets/Ship/rebel_barge/hull.glb", recipe, problem);
        } catch (const std::exception& error) {
            problem = error.what();
        }
        EXPECT_NE(problem.find(row.Problem), std::string::npos) << problem;
    }
}

}  // namespace qd
