// Tests which parts a player finds in the list, and how the list changes with the chosen slot.
#include "Game/UIControllers/Common/Outfitting/DoubleiController.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct ItemPickerTest : testing::Test {
    ItemPickerTest() { Stage.Show("Samples/Factory"); }

    DoubleiController& Picker() { return *Stage.Stage.Root->GetInSubtree<DoubleiController>(); }

    HullSlotGroup& Doll() { return *Stage.Stage.Root->GetInSubtree<HullSlotGroup>(); }

    std::string Listed() {  // returns a text such as "Plate_02+ Plate_01"; "+" marks the chosen part
        std::string text;
        for (const auto& row : Picker().m_Items->GetAllVisualItems())
            text += row->Path().substr(row->Path().rfind('.') + 7)
                + (row->Object().Get<MultiStateButton>()->Selected() ? "+ " : " ");
        return text;
    }

    void Tap(const SceneObject& object) {
        const Rect place = object.Get<InterfaceArea>()->WorldRect();
        Stage.Stage.Tap(place.Min() + place.Size() * 0.5f);
        Stage.Frames(40);  // otherwise, both taps would count as one series of quick taps
    }

    void TapRow(int index) { Tap(Picker().m_Items->GetVisualWithId(index)->Object()); }

    std::string RemarkOf(const char* type) {
        return Context::Root().GetValueOrElse("dialog.outfit.parts." + std::string(type) + ".remark", "?");
    }

    DialogStage Stage{1280, 800};
};

}  // namespace

TEST_F(ItemPickerTest, ListAndSelectedSlotFollowEachOther) {
    EXPECT_EQ(Picker().m_Tabs->GetTabs().size(), 4u) << "one for each kind of slot";
    EXPECT_EQ(Doll().SelectedSlot(), "LB_04") << "the free one";
    EXPECT_EQ(Listed(), "Twin+ Sun Heavy Siege Rapid Light ");
    Tap(Doll().FindSlot("LB_01")->Object());
    EXPECT_EQ(Listed(), "Twin Sun Heavy Siege Rapid Light+ ") << "what stands there";
    EXPECT_EQ(RemarkOf("SampleLight"), "Fitted");
    EXPECT_NE(RemarkOf("SampleTwin").find("+100"), std::string::npos) << RemarkOf("SampleTwin");
    TapRow(3);
    EXPECT_EQ(Doll().SelectedSlot(), "HB_04") << "mortars don't fit into the slot of a lance";

    Tap(Picker().m_Tabs->GetTabByString("Armor")->Object());
    EXPECT_TRUE(Doll().IsInternalActive());
    EXPECT_EQ(Doll().SelectedSlot(), "AM_02") << "the free one";
    EXPECT_EQ(Listed(), "Plate_03+ ") << "one row for all levels";
    TapRow(0);
    EXPECT_EQ(Listed(), "Plate_03+ ") << "it goes into the free slot";
    Doll().SelectSlot("AM_01");  // the slot has a part, so a tap opens the list, and the next one closes it
    TapRow(0);
    EXPECT_EQ(Listed(), "Plate_03+ Plate_01 Plate_02 ");
    TapRow(0);
    EXPECT_EQ(Listed(), "Plate_03+ ");
    Tap(Doll().FindSlot("AM_01")->Object());
    EXPECT_EQ(Listed(), "Plate_03 Plate_01+ Plate_02 ") << "it opens for the one that stands there";
    Tap(Doll().FindSlot("HI_01")->Object());
    EXPECT_EQ(Listed(), "");
    EXPECT_EQ(Picker().ChosenItem(), "");
    EXPECT_TRUE(Picker().SelectItem("SampleRapid"));
    EXPECT_EQ(Listed(), "Twin Sun Heavy Siege Rapid+ Light ");
    EXPECT_FALSE(Picker().SelectItem("SampleNothing"));
}

// For each combination of a part and a player, tests whether the part is listed.
TEST(PartCatalogue, ListsOnlyPartsThatThePlayerMaySee) {
    struct Row {
        const char* Name;
        const char* Values;
        bool IsSeen;
    };

    const Row rows[] = {
        // clang-format off
        {"a plain part", R"({"objects.GUN_01.tag": "Weapon"})", true},
        {"of the newest technology", R"({"objects.RES_GUN_01.techVersion": 5})", true},
        {"of the next one", R"({"objects.RES_GUN_01.techVersion": 6})", false},
        {"a weapon that fires by itself", R"({"objects.GUN_01.tag": "Weapon", "objects.GUN_01.conditionalTrigger": "OnDeath"})", false},
        {"one that nobody gets", R"({"objects.GUN_01.dependsOn": "RES_Unobtainium"})", false},
        {"a blueprint makes it, and there is no piece", R"({"objects.GUN_01.creatorType.tag": "Blueprint"})", false},
        {"a piece", R"({"objects.GUN_01.creatorType.tag": "Blueprint", "objects.BLU_GUN_01.instance.curPieces": 1})", true},
        {"a token", R"({"objects.GUN_01.creatorType.tag": "Blueprint", "objects.GUN_01.consumableContext.displayCount": 1})", true},
        {"one that lasts, which the player lacks", R"({"objects.GUN_01.tag": "PersistentWeapon"})", false},
        {"one that lasts", R"({"objects.GUN_01.tag": "PersistentWeapon", "objects.GUN_01.cur": 1})", true},
        // clang-format on
    };
    for (const Row& row : rows) {
        Context::Init();
        Json values;
        ASSERT_TRUE(ParseJson(row.Values, values));
        Context::Root().SetItem("instances.base.GameFeatures.tech", 5);
        Context::Root().SetItem("objects.GUN_01.type", "GUN_01");
        SampleData::Fill(Context::Root(), values);
        EXPECT_EQ(PartCatalogue::IsSeen("GUN_01"), row.IsSeen) << row.Name;
    }
    EXPECT_EQ(PartCatalogue::CategoryOf("RPL_GUN_05"), PartCatalogue::CategoryOf("GUN_07"));
    Context::Init();
}

}  // namespace qd
