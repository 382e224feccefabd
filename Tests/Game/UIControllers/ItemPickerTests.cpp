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
        const Rect place = object.Get<InterfaceElement>()->WorldRect();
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
    EXPECT_EQ(Picker().m_Tabs->GetTabs().size(), 4u) << "there must be a tab for each kind of slot";
    EXPECT_EQ(Doll().SelectedSlot(), "LB_04") << "the free slot must be selected";
    EXPECT_EQ(Listed(), "Twin+ Sun Heavy Siege Rapid Light ");
    Tap(Doll().FindSlot("LB_01")->Object());
    EXPECT_EQ(Listed(), "Twin Sun Heavy Siege Rapid Light+ ") << "the part in the selected slot must be marked";
    EXPECT_EQ(RemarkOf("SampleLight"), "Fitted");
    EXPECT_NE(RemarkOf("SampleTwin").find("+100"), std::string::npos) << RemarkOf("SampleTwin");
    TapRow(3);
    EXPECT_EQ(Doll().SelectedSlot(), "HB_04") << "a mortar must select a slot for mortars, not one for lances";

    Tap(Picker().m_Tabs->GetTabByString("Armor")->Object());
    EXPECT_TRUE(Doll().IsInternalActive());
    EXPECT_EQ(Doll().SelectedSlot(), "AM_02") << "the free slot must be selected";
    EXPECT_EQ(Listed(), "Plate_03+ ") << "all levels of a part must share one row";
    TapRow(0);
    EXPECT_EQ(Listed(), "Plate_03+ ") << "the part must go into the free slot, and the list must stay the same";
    Doll().SelectSlot("AM_01");  // the slot has a part, so a tap opens the list, and the next one closes it
    TapRow(0);
    EXPECT_EQ(Listed(), "Plate_03+ Plate_01 Plate_02 ");
    TapRow(0);
    EXPECT_EQ(Listed(), "Plate_03+ ");
    Tap(Doll().FindSlot("AM_01")->Object());
    EXPECT_EQ(Listed(), "Plate_03 Plate_01+ Plate_02 ")
        << "the list must show all levels, and mark the part in the slot";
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
        {"a part of the newest technology", R"({"objects.RES_GUN_01.techVersion": 5})", true},
        {"a part of a later technology", R"({"objects.RES_GUN_01.techVersion": 6})", false},
        {"a weapon that fires by itself", R"({"objects.GUN_01.tag": "Weapon", "objects.GUN_01.conditionalTrigger": "OnDeath"})", false},
        {"a part that players can't get", R"({"objects.GUN_01.dependsOn": "RES_Unobtainium"})", false},
        {"a part that needs a blueprint, of which the player has no piece", R"({"objects.GUN_01.creatorType.tag": "Blueprint"})", false},
        {"a part that needs a blueprint, of which the player has a piece", R"({"objects.GUN_01.creatorType.tag": "Blueprint", "objects.BLU_GUN_01.instance.curPieces": 1})", true},
        {"a part for which the player has a token", R"({"objects.GUN_01.creatorType.tag": "Blueprint", "objects.GUN_01.consumableContext.displayCount": 1})", true},
        {"a permanent part that the player lacks", R"({"objects.GUN_01.tag": "PersistentWeapon"})", false},
        {"a permanent part that the player has", R"({"objects.GUN_01.tag": "PersistentWeapon", "objects.GUN_01.cur": 1})", true},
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
