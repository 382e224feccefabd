#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Common/TableSort/EventTargetFilters.h"
#include "Game/UIControllers/Common/TableSort/TableSortPopup.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

struct TableSortTest : testing::Test {
    TableSortTest() {
        Stage.Fill(R"({
            "categories": {"Gun": {"name": "Guns", "image": "ui_icons_stat_dps", "sortOrder": 2}, "Shield": {"name": "Shields", "image": "ui_icons_stat_shield", "sortOrder": 1}, "Old": {"name": "Old ones", "image": "icon.time", "sortOrder": 3}},
            "items": {"a": {"name": "Lance", "level": 3, "filters": "Gun"}, "b": {"name": "Ward", "level": 1, "filters": "Shield, Old"}, "c": {"name": "Mortar", "level": 3, "filters": "Gun,Old"},
                      "d": {"name": "Nothing", "level": 9}, "e": {"name": "Mirror", "level": 2, "filters": "", "type": {"filters": "Shield"}}}})");
        SceneObject& bar = Stage.Stage.Load(
            R"({"id": "List", "panel": {"IsLayer": true, "Depth": 1}, "children": [{"id": "Bar", "use": "@Parts/SortBar", "pos": [0, 330], "with": {"sort": [
            {"DisplayName": "Level", "SortRules": [{"DataName": "level", "Comparison": "Int", "Descending": true}], "Selected": true}, {"DisplayName": "Name", "SortRules": [{"DataName": "name", "Comparison": "String"}]}]}}]})");
        Stage.Frames(2);
        Sorting = bar.GetInSubtree<TableSortComponent>();
        Sorting->ScrapeFilters(Items);
    }

    std::string Shown() {
        std::string names;
        for (const std::string& path : Sorting->SortList(Items)) names += path.back();
        return names;
    }

    DialogStage Stage{1280, 800};
    const std::vector<std::string> Items{"/items.a", "/items.b", "/items.c", "/items.d", "/items.e"};
    WeakRef<TableSortComponent> Sorting;
};

TEST_F(TableSortTest, ThePlayerChoosesSortingAndFilters) {
    EXPECT_EQ(Shown(), "aceb") << "items must be sorted by level, and left out if they have no category";
    EXPECT_EQ(Stage.TextOf("Showing"), "Showing: Everything");

    struct Dialog : Disposable {
        void OnChanged(bool) { ++Changes; }

        int Changes = 0;
    };

    const auto dialog = New<Dialog>();
    Sorting->OnFiltersChanged.Add<&Dialog::OnChanged>(dialog.Get());
    Stage.Press("Open");
    Stage.Frames(4);
    ASSERT_TRUE(Stage.Stage.Root->GetInSubtree<TableSortPopup>());
    Stage.ExpectPicture("sorting");
    auto& open = *Stage.Stage.Root->GetInSubtree<TableSortPopup>();
    const auto buttons = open.Object().GetAllInSubtree<RadioButton>();
    ASSERT_EQ(buttons.size(), 2u);
    buttons[1]->OnButtonClick();
    open.Object().GetInSubtree<TableFilterSection>()->OnSelectNoneFilter();
    const auto filters = open.m_TableContainer->GetAllInSubtree<MultiStateButton>();
    for (MultiStateButton* filter : filters)
        if (auto* label = filter->Object().GetInSubtree<Label>(); label && label->Text() == "Old ones")
            filter->OnClick();
    EXPECT_EQ(Shown(), "aceb") << "the list must not change before the popup closes";
    Stage.Stage.Tap({-560, 300});  // beside the popup
    Stage.Frames(2);
    EXPECT_FALSE(Stage.Stage.Root->GetInSubtree<TableSortPopup>());
    EXPECT_EQ(dialog->Changes, 1);
    EXPECT_EQ(Shown(), "cb");
    EXPECT_EQ(Stage.TextOf("SortedBy"), "Sorted: Name");
    Sorting->ScrapeFilters(Items);
    EXPECT_EQ(Shown(), "cb") << "the chosen filters must stay";
    TableSortComponent::Choices none;
    for (const FilterState& filter : Sorting->Filters()) none[filter.Filter] = false;
    Sorting->SetChoices(0, {none});
    EXPECT_EQ(Stage.TextOf("Showing"), "Showing: Nothing");
}

TEST_F(TableSortTest, NewItemsDoNotChangeTheChosenFilters) {
    Sorting->ScrapeFilters({"/items.a", "/items.c"});  // the items are guns and old things
    Stage.Press("Open");
    Stage.Frames(4);
    Stage.Stage.Root->GetInSubtree<TableFilterSection>()->OnSelectNoneFilter();
    Sorting->ScrapeFilters(Items);  // now there is a shield before them
    Stage.Stage.Tap({-560, 300});
    Stage.Frames(2);
    EXPECT_EQ(Shown(), "eb");
}

TEST_F(TableSortTest, DialogsCanAddTheirOwnFilters) {
    Sorting->AddCustomFilter({.Filter = "high", .DisplayName = "High levels", .Matches = [](const Context& item) {
                                  return item.GetValueOrElse("level", 0) > 2;
                              }});
    Sorting->AddCustomFilter({.Filter = "M",
        .DisplayName = "Without M",
        .Selected = false,
        .Matches = [](const Context& item) { return item.GetValueOrElse("name", "")[0] == 'M'; },
        .ShowCustomFilter = false});
    EXPECT_EQ(Shown(), "aceb");
    Sorting->SetChoices(1, {{{"high", true}, {"M", true}}});
    EXPECT_EQ(Stage.TextOf("Showing"), "Showing: Without M");
    Sorting->SetChoices(1, {{{"high", true}, {"M", false}}});
    EXPECT_EQ(Stage.TextOf("Showing"), "Showing: Everything");
    Sorting->SetChoices(1, {{{"high", false}, {"M", true}}});
    EXPECT_EQ(Shown(), "b");
    Sorting->SetChoices(1, {{{"high", false}, {"M", false}}});
    EXPECT_EQ(Shown(), "eb");
    Sorting->Reveal("/items.c");
    EXPECT_EQ(Shown(), "aecb") << "a revealed item must be listed, whatever the filters say";
    Sorting->SetChoices(1, {{{"high", false}}});
    SortCategory reversed;
    reversed.Selected = true;
    reversed.CustomSort = [](std::vector<ListedItem>& things) { std::ranges::reverse(things); };
    Sorting->AddCustomSort(reversed);
    EXPECT_EQ(Shown(), "eb");
}

TEST_F(TableSortTest, SavedFiltersAreRestored) {
    struct NoServer : IClientSettingsComms {
        void ChangeClientSetting(std::string_view, std::string_view) override {}
    } server;
    ClientSettingsManager::RecreateSingleton();
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    settings.Init(
        server, "config/load/SavedSettingsCfg.txt", MultiStageCallback::Create("settings", Call::EmptyCall()));
    Stage.Frames(5);
    settings.LoadServerSettingsFromJSON("{}");
    Sorting->m_ClientSettingsIdentifier = "dialog.blueprints";
    const struct {
        std::string Variant, Kept, Shown;
    } rows[] = {{"hulls", "3:+Gun", "ac"}, {"weapons", "4:+Gun", "aceb"}, {"armor", "-Gun", "ceb"},
        {"shields", "!", "aceb"}, {"specials", "3:/", ""}, {"hulls", "3:+Lance", "aceb"}};
    for (const auto& row : rows) Sorting->m_MultipleSavedFilterSettings.push_back(row.Variant);
    for (const auto& row : rows) {
        settings.SetSetting("dialog.blueprints." + row.Variant + ".filter", row.Kept);
        Sorting->SetCurrentSelectedFilters(row.Variant);
        Sorting->ScrapeFilters({});  // the server may send the items later
        Sorting->ScrapeFilters(Items);
        EXPECT_EQ(Shown(), row.Shown) << row.Kept;
        EXPECT_EQ(Sorting->m_HidesSome->IsActive(), row.Shown != "aceb") << "hidden items must be marked: " << row.Kept;
    }
    ClientSettingsManager::RecreateSingleton();
}

TEST_F(TableSortTest, SortsNamesRegardlessOfCase) {
    Stage.Fill(
        R"({"captains": {"1": {"name": "Zoe"}, "2": {"name": "cy"}, "3": {"name": "Bo"}, "4": {"name": "ada"}}})");
    SceneObject& page = Stage.Stage.Load(
        R"({"id": "Page", "panel": {"IsLayer": true, "Depth": 1}, "children": [{"id": "People", "use": "@Parts/LongList", "with": {"row": "@UIAssets/Bookmarks/TrustedRow"},
            "components": [{"is": "SortedRows", "List": "#People/List", "Place": "/captains", "By": ["name"]}]}]})");
    Stage.Frames(4);
    std::string order;
    for (const auto& row : page.GetInSubtree<DynamicZelTableComponent>()->GetAllVisualItems())
        order += row->Path().back();
    EXPECT_EQ(order, "4321");
}

TEST_F(TableSortTest, SortsRecipesAndFiltersTargets) {
    Stage.Fill(R"({"recipes": {
        "a": {"productType": {"invCategory": "Upgrade", "invCategoryData": {"sortOrder": 2}}, "finalItemType": {"rarity": 1, "faction": "Ivra"}},
        "b": {"productType": {"invCategory": "Upgrade", "invCategoryData": {"sortOrder": 2}}, "finalItemType": {"rarity": 1, "faction": "Marauder"}},
        "c": {"productType": {"invCategory": "Gun", "invCategoryData": {"sortOrder": 2}}, "finalItemType": {"rarity": 3, "faction": "Marauder"}},
        "d": {"productType": {"invCategory": "Gun", "invCategoryData": {"sortOrder": 2}}, "finalItemType": {"rarity": 5}},
        "e": {"productType": {"invCategory": "Gun", "invCategoryData": {"sortOrder": 1}}}},
      "factions": {"one": {"overrideId": 7, "type": "Umbra", "name": "The Umbra", "icon": "u"}, "two": {"overrideId": 8, "type": "IVRA", "name": "IVRA"}}, "things": {"gun": {"type": {"invCategoryData": {"name": "Guns", "image": "g"}}}, "box": {"type": {"invCategoryData": {"name": "Boxes"}}}},
      "lootTables": {"one": {"max": 2, "gun": {"type": {"invCategoryData": {"name": "Guns"}}}}, "two": {"max": 2, "items": [{"type": {"invCategoryData": {"name": "Guns"}}}, {"type": {"invCategoryData": {"name": "Boxes"}}}, {"type": {"invCategoryData": {"name": "Guns"}}}]}},
      "targets": {"x": {"playerIdOverride": 7, "loot": "one"}, "y": {"playerIdOverride": 8, "generalLoot": "two"}, "z": {"loot": "gone"}}})");
    std::vector<std::string> recipes{"/recipes.a", "/recipes.b", "/recipes.c", "/recipes.d", "/recipes.e"};
    std::vector<ListedItem> sorted = ListedItem::At(recipes);
    RecipeTabSort().Sort(sorted);
    EXPECT_EQ(ListedItem::PathsOf(sorted),
        (std::vector<std::string>{"/recipes.e", "/recipes.d", "/recipes.c", "/recipes.b", "/recipes.a"}));

    const std::vector<std::string> targets{"/targets.x", "/targets.y", "/targets.z"};
    Sorting->ignoreDefaultFilterContextLookups = true;
    const auto offered = [&](const std::vector<std::string>& listed) {
        Sorting->ClearCustomFilters();
        EventTargetFilters::AddFor(listed, *Sorting, *Sorting);
        Sorting->ScrapeFilters(listed);
        std::string names;
        for (const FilterState& filter : Sorting->Filters()) names += filter.DisplayName + " ";
        return names;
    };
    EXPECT_EQ(offered({"/targets.x", "/targets.z"}), "") << "a single filter must not be offered";
    EXPECT_EQ(offered(targets), "The Umbra IVRA Guns Boxes ");
    const auto shown = [&](const TableSortComponent::Choices& choices) {
        Sorting->SetChoices(0, {choices});
        std::string places;
        for (const std::string& path : Sorting->SortList(targets)) places += path.back();
        return places;
    };
    EXPECT_EQ(shown({{"Guns", false}}), "yz") << "a target with guns and boxes must stay while boxes are chosen";
    EXPECT_EQ(shown({{"Boxes", false}}), "xyz") << "targets with guns must stay while guns are chosen";
    EXPECT_EQ(shown({{"Umbra", false}}), "yz");
    EXPECT_EQ(shown({{"IVRA", false}}), "z");
    EXPECT_EQ(shown({{"Guns", true}}), "xyz") << "filters that aren't switched off must hide nothing";
    Context::Root().SetItem("/targets.x.generalLoot", "two");
    EXPECT_EQ(shown({{"Guns", false}, {"Boxes", true}, {"Umbra", true}, {"IVRA", true}}), "xyz")
        << "a target must be listed if one of its two loot tables has boxes";
}

}  // namespace qd
