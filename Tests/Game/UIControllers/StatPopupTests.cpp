#include "Game/Data/GameState.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/UIControllers/Stats/StatPopups.h"
#include "Game/Utils/Needs/BlueprintLists.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Tests/Support/DialogStage.h"
#include <random>
#include <set>

namespace qd {

struct ClickCounter : Disposable {
    void Tell() { ++Count; }

    int Count = 0;
};

struct StatPopupTest : testing::Test {
    std::string Rows() {  // returns the texts of the front popup, such as "Extra ships hit 3, …"
        std::string text;
        for (StatsListItem* row : Stage.Stage.Root->GetAllInSubtree<StatsListItem>()) {
            if (!row->Object().IsActiveInHierarchy()) continue;
            text += (text.empty() ? "" : ", ")
                + StringUtil::StripHTML(
                    row->m_Name->Object().Get<Label>()->Text() + " " + row->m_Value->Object().Get<Label>()->Text());
            if (row->m_StatsInfoButton->IsActiveInHierarchy()) text += "?";
        }
        return text;
    }

    std::string Changes() {
        std::string text;
        for (StatsListItem* row : Stage.Stage.Root->GetAllInSubtree<StatsListItem>())
            if (const std::string change = row->m_Change->Object().Get<Label>()->Text();
                !change.empty() && row->Object().IsActiveInHierarchy())
                text += change + " ";
        return text;
    }

    DialogStage Stage{1280, 800};
};

// For each row, the stat whose info button is pressed, and the text that it must show.
TEST_F(StatPopupTest, InfoButtonsExplainStats) {
    const struct {
        const char* Item;
        const char* Stat;
        const char* Other;
        const char* Title;
        const char* Rows;
    } ROWS[] = {
        {"/objects.WEA_REB_HUL_SPE_20_01", "stats_chaining", "", "Chains",
            "Highest damage per second 45, Extra ships hit 3, Chain range 180, Chain damage 50%"},
        {"/objects.WEA_REB_HUL_SPE_08_01", "stats_carrier_field", "", "Affects other ships",
            "Slows by 30%, Slows for 3.0 s, Slows again after 3.0 s, Works again after 3.0 s"},
        {"/objects.ARM_REB_HUL_MET_20", "stats_restricted", "", "Restricted", "Ship Pike I, Ship Pike II"},
        {"/objects.SHI_REB_HUL_GRA_20_01", "stats_defense_shield", "/objects.SHI_REB_HUL_SPE_01_01", "Shield",
            "Shield recharge 40, Shield recharge delay 5.0 s, Resists energy damage -20%, Resists projectile damage 50%, Resists explosive damage -10%, Resists alien damage 0%, Shield 1,200"},
        {"/objects.TAC_REB_HUL_DRN_01", "stats_player_spawn", "", "Launches ships",
            "Launches Guard drone?, First launch after 15.0 s, Launches every 40.0 s, Attacks within 900, Idle after launch 1.5 s, Ships per launch 1, Ships at once 2"},
        // clang-format off
        {"/spawnShips.DRONE_WASP", "stats_spawn_ship_details", "", "Guard drone", "Hull 360, Damage per second 20, Range 600, Speed 150, Shield 0, Against carriers +20%"},
        {"/objects.TAC_REB_HUL_LST_01", "stats_trigger_last_stand", "", "Last stand", "Resistances ?, Speed +40%"},
        {"/objects.WEA_SUB_STRIKE", "stats_trigger_first_strike", "", "First strike", "Damage per second 90, Range 640, Mass 110"},
        {"/objects.MOD_REB_POP_02", "stats_ablative_suppression", "", "Weakens ablative armour", "Support range 900, Armour recovery of enemies -30%"},
        {"", "stats_defense_shield", "", "Shield", ""},
        {"/objects.HullA", "stats_ship_role_fighter", "", "Fighter", ""},
        // clang-format on
    };

    // the game's content has no such equipment
    Context::Root().SetItem("objects.MOD_REB_POP_02.hiddenEquipment", "MOD_FIELD_SUPPRESSION");
    for (const auto& row : ROWS) {
        Stage.Open(FindStatInfo(row.Item, row.Stat, row.Other));
        Stage.SavePicture(row.Stat);
        EXPECT_EQ(Stage.TextOf("TitleLabel"), row.Title) << row.Stat;
        EXPECT_EQ(Rows(), row.Rows) << row.Stat;
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Stage.Frames();
    }
}

TEST_F(StatPopupTest, APopupCanOpenAnotherInFrontOfIt) {
    Stage.Open(FindStatInfo("/objects.TAC_REB_HUL_DRN_01", "stats_player_spawn", ""));
    Stage.Press("Info");
    Stage.Frames();
    EXPECT_EQ(Stage.TextOf("TitleLabel"), "Guard drone");
    Stage.SavePicture("nested");
    Stage.Press("CloseButton");
    Stage.Frames();
    EXPECT_EQ(Stage.TextOf("TitleLabel"), "Launches ships");
}

TEST_F(StatPopupTest, AnItemIsShownWithWhatItWouldReplace) {
    const auto listener = New<ClickCounter>();
    auto record = New<ItemPopupInitData>("/objects.SHI_REB_HUL_GRA_20_01", "/objects.SHI_REB_HUL_SPE_01_01");
    record->Actions = {{"Fit", Call::Make<&ClickCounter::Tell>(listener.Get()), "button.first"},
        {"Recycle", nullptr, "button.remove"}};
    Stage.Open(record);
    Stage.SavePicture("item-shield");
    EXPECT_EQ(StringUtil::StripHTML(Stage.TextOf("ItemPopup(Clone)/Title")), "Ward I");
    EXPECT_EQ(Rows(),
        "Shield 1,200, Resists projectile damage 50%, Recharges after 5.0 s, Resists energy damage -20%, "
        "Resists explosive damage -10%, Mass 90");
    EXPECT_EQ(StringUtil::StripHTML(Stage.TextOf("Compared/With")), "Compared with Deflector I");
    Stage.Press("Buttons/First");
    EXPECT_EQ(listener->Count, 1);
    EXPECT_FALSE(Stage.Find("ItemPopup(Clone)"));
    for (const char* item :
        {"/objects.HUL_REB_DES_MET_01", "/objects.BLU_TAC_REB_HUL_DRN_01", "/objects.WEA_REB_HUL_SPE_20_01"}) {
        Stage.Open(New<ItemPopupInitData>(item));
        Stage.SavePicture(item + 9);
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Stage.Frames();
    }
}

// For each row, an item, the item that it would replace, and the comparison that the player must read.
TEST_F(StatPopupTest, ShowsWhichStatsImproveOrWorsen) {
    const struct {
        const char* Item;
        const char* Other;
        const char* Changes;
    } ROWS[] = {
        {"WEA_REB_HUL_SPE_20_01", "WEA_REB_HUL_GRA_01_01", "+4 New -80 +20 "},
        {"WEA_REB_HUL_GRA_01_01", "WEA_REB_HUL_SPE_20_01", "+80 -20 -4 Lost "},
        {"TAC_REB_HUL_LST_01", "TAC_REB_HUL_SPD_01", "New -20 Lost "},
        {"ARM_REB_HUL_MET_20", "ARM_REB_HUL_MET_01", "+370 -10 "},
    };

    for (const auto& row : ROWS) {
        Stage.Open(New<ItemPopupInitData>("/objects." + std::string(row.Item), "/objects." + std::string(row.Other)));
        Stage.SavePicture(("compare-" + std::string(row.Item)).c_str());
        EXPECT_EQ(Changes(), row.Changes) << row.Item << ": " << Rows();
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Stage.Frames();
    }
}

TEST_F(StatPopupTest, ComparesTheVersionsOfAHull) {
    Context::Root().SetItem("instances.base.GameFeatures.tech", 9);
    Stage.Open(New<HullVersionsInitData>("/objects.HUL_REB_LBR_MET_01"));
    Stage.SavePicture("marks");
    EXPECT_NE(Rows().find("Light weapon slots"), std::string::npos) << Rows();
    EXPECT_NE(Changes().find("+220 +1 +1 +6s "), std::string::npos) << Changes();
    EXPECT_FALSE(Stage.Find("Mark/OwnShip")) << "a hull must show no shield, since only a ship has one";
    EXPECT_FALSE(UIManager::Inst().QueueDialog(New<HullVersionsInitData>("/objects.HullA")))
        << "a hull with one version has nothing to compare";
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Stage.Fill(
        R"({"instances.base.70": {"Id": "70", "type": ">!/objects.HUL_REB_LBR_MET_01", "shield_health": 200, "shield_category": "specshield"}})");
    Stage.Open(New<HullVersionsInitData>("/instances.base.70"));
    Stage.SavePicture("marks-ship");
    EXPECT_EQ(Stage.TextOf("OwnShip/Bars/Value"), "50");
    const std::string changes = Changes();
    EXPECT_NE(changes, "");
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Stage.Open(New<HullVersionsInitData>("/instances.base.70"));
    EXPECT_EQ(Changes(), changes) << "a popup that follows in the same frame must show the same changes";
}

TEST_F(StatPopupTest, ATokenShowsTheStatsOfItsProduct) {
    const auto rowsOf = [&](const char* item) {
        Stage.Open(New<ItemPopupInitData>(item));
        Stage.SavePicture(item + 9);
        const std::string rows = Rows();
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Stage.Frames();
        return rows;
    };
    EXPECT_EQ(rowsOf("/objects.TOK_SHI_REB_HUL_SPE_01_01"), rowsOf("/objects.SHI_REB_HUL_SPE_01_01"));
    EXPECT_EQ(rowsOf("/objects.TOK_HUL_REB_LBR_MET_02"), rowsOf("/objects.HUL_REB_LBR_MET_02"));
    EXPECT_NE(rowsOf("/objects.TOK_HUL_REB_LBR_MET_02"), "");
    EXPECT_EQ(rowsOf("/objects.PAR_CHIP"), "");
}

TEST_F(StatPopupTest, ABlueprintInFrontDoesNotCoverItsConfirmation) {
    Context::Root().SetItem("instances.base.Coins.cur", 100);
    const auto buyer = New<ClickCounter>();
    Stage.Open(New<ItemPopupInitData>("/objects.TAC_REB_HUL_DRN_01"));
    const auto blueprint = New<ItemPopupInitData>("/objects.BLU_TAC_REB_HUL_DRN_01");
    PutInFront(*blueprint);
    UIManager::Inst().QueueDialog(blueprint);
    Stage.Frames();
    EXPECT_TRUE(Stage.Find("Blueprint/Buy")) << "the blueprint must be in front";
    UIManager::Inst().QueueDialog(
        New<SpendConfirmInitData>(10, Call::Make<&ClickCounter::Tell>(buyer.Get()), nullptr, "blueprint_complete"));
    Stage.Frames();
    Stage.Press("Buttons/Confirm");
    EXPECT_EQ(buyer->Count, 1);
}

TEST_F(StatPopupTest, BlueprintsAreGroupedByTheirProducts) {
    Stage.Open(New<BlueprintsInitData>("objects.BLU_TAC_REB_HUL_DRN_01"));
    Stage.Frames(20);
    Stage.SavePicture("blueprints");
    EXPECT_EQ(StringUtil::StripHTML(Stage.TextOf("Column/Title")), "Drone bay");
    Stage.Press("Tabs/Hulls");
    Stage.Frames(20);
    Stage.SavePicture("blueprints-hulls");
    EXPECT_EQ(StringUtil::StripHTML(Stage.TextOf("Column/Title")), "Trident");
}

TEST_F(StatPopupTest, TheListScrollsToTheRequestedBlueprint) {
    auto& all = GameState::Current()->Lists().BlueprintsList;
    for (int i = 0; i < 30; ++i) {
        all.push_back(fmt::format("BLU_MORE_{}", i));
        Context::Root().SetItem("objects." + all.back(), std::string_view(">!/objects.BLU_TAC_REB_HUL_DRN_01"));
    }
    Stage.Open(New<BlueprintsInitData>("objects.BLU_MORE_20"));
    Stage.Frames(20);
    Stage.SavePicture("blueprints-far");
    auto* list = Stage.Find("Items/List")->Get<DynamicZelTableComponent>();
    const DynamicZelTableItem* row = list->GetVisualWithData(Value("/objects.BLU_MORE_20"));
    ASSERT_TRUE(row);
    const float middle = list->GetPanel()->Object().Get<InterfaceElement>()->WorldRect().Center().y;
    EXPECT_NEAR(row->Object().Get<InterfaceElement>()->WorldRect().Center().y, middle, 80);
    EXPECT_EQ(list->m_ItemAction->CurrentSelectedData(), Value("/objects.BLU_MORE_20"));
}

// The list uses its rows again for other items. So each item is shown after another one, of which nothing may remain.
TEST_F(StatPopupTest, ReusedRowsShowNothingOfTheLastItem) {
    SceneObject& part = Stage.Stage.Load(R"({"id": "Part", "use": "@Parts/ItemStats"})");
    std::vector<std::string> items;
    for (const std::string& item : GameState::Current()->Lists().ShipEquipmentList) items.push_back("/objects." + item);
    for (const std::string& hull : GameState::Current()->Lists().HullList) items.push_back("/objects." + hull);
    std::ranges::shuffle(items, std::mt19937(7));
    part.GetOrAdd<ContextPathComponent>();
    for (const std::string& item : items) {
        part.Get<ContextPathComponent>()->SetPath(item);
        Stage.Frames(3);
        size_t shown = 0;
        std::set<float> places;
        for (StatsListItem* row : part.GetAllInSubtree<StatsListItem>()) {
            if (!row->Object().IsActiveInHierarchy()) continue;
            ++shown;
            places.insert(std::round(row->Object().Get<InterfaceElement>()->WorldRect().y));
        }
        EXPECT_EQ(shown, StatRules::RowsOf(item, StatRules::StatType::keyStats).size()) << item;
        EXPECT_EQ(places.size(), shown) << "two rows share a place: " << item;
    }
}

TEST_F(StatPopupTest, BlueprintsOfALaterVersionAreNotListed) {
    const auto count = [](int version) {
        size_t all = 0;
        for (int tab = 0; tab < BlueprintLists::TAB_COUNT; ++tab)
            all += BlueprintLists::Of(static_cast<BlueprintLists::BlueprintTabs>(tab), version).size();
        return all;
    };
    const size_t all = count(3);
    EXPECT_GE(all, 10u);
    Context::Root().SetItem("objects.BLU_TAC_REB_HUL_DRN_01.blueprintVersion", 3);
    EXPECT_EQ(count(3), all);
    EXPECT_EQ(count(2), all - 1);
    ClientSettingsManager::Inst().SetSetting("dialog.blueprints.tab", -7);
    Stage.Open(New<BlueprintsInitData>());
    Stage.Frames(10);
    EXPECT_EQ(StringUtil::StripHTML(Stage.TextOf("Column/Title")), "Trident")
        << "the first tab must open if the settings name an unknown one";
}

}  // namespace qd
