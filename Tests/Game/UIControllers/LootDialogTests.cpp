#include "Game/Doors/ItemDialogs.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

// A table whose things come in steps says how far the player is; others are plain lists.
TEST(LootDialog, ShowsTheStepThatIsReached) {
    const struct {
        const char *Name, *Needed;
        std::vector<const char*> Read;
    } ROWS[] = {
        {"one of two is enough", "1", {"Step 1, open", "Step 2, open", "Step 3, open"}},
        {"it takes both", "2",
            {"Step 1, open", "Step 2: 1 of 2 complete, then the next one opens", "Step 3, opens later"}},
    };
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        DialogStage stage(1280, 800);
        constexpr const char* THINGS[] = {"PartA", "PartB", "PartC", "PartD", "PartE"};
        constexpr int STEPS[] = {1, 1, 2, 2, 3}, HELD[] = {4, 4, 4, 1, 0};
        for (int i = 0; i < 5; ++i) {
            const std::string thing = "objects." + std::string(THINGS[i]) + ".";
            for (const auto& [key, text] : {std::pair("tag", "Consumable"), {"type", THINGS[i]}, {"name", THINGS[i]}})
                Context::Root().SetItem(thing + key, std::string(text));
            Context::Root().SetItem(thing + "lifeTimeCap", 4);
            Context::Root().SetItem(thing + "consumableInstance.lifeTimeCount", HELD[i]);
        }
        std::string items;
        for (int i = 0; i < 5; ++i)
            items += fmt::format(R"({}{{"type": ">!/objects.{}", "tier": {}, "minVersion": 0, "maxVersion": 99}})",
                i > 0 ? "," : "", THINGS[i], STEPS[i]);
        stage.Fill(fmt::format(
            R"({{"lootTables.STEPS": {{"minimumProgressRequired": {}, "items": [{}]}}}})", row.Needed, items));
        stage.Open(New<LootInitData>(std::vector<std::string>{"STEPS"}));
        for (const char* text : row.Read) EXPECT_TRUE(InterfaceStage::FindText(text)) << text;
    }
}

}  // namespace qd
