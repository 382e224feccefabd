#include "Game/Test/ResearchSample.h"
#include "Game/UIControllers/Common/CostLine.h"
#include "Game/UIControllers/Common/RequirementLink.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Slider.h"
#include "Platform/Widgets/Theme.h"
#include "Tests/Support/DialogStage.h"
#include "Tests/Support/LongTexts.h"
#include "Tests/Support/UnreadableTexts.h"
#include <filesystem>

namespace qd {

// Tests the widgets that many dialogs share, in a sample dialog.
struct SharedPartsTest : testing::Test {
    static Ref<DialogInitProperties> Record() {
        auto record = New<ResearchSampleInitData>();
        record->DialogTemplateOverride = "Samples/Research.template";
        return record;
    }

    void OpenResearch() {
        Json sample;
        std::string problem;
        const Ref<ZelObject> file = Assets::LoadNow("Samples/Research.sample.json", BYTES_KIND);
        ASSERT_TRUE(file && ParseJson(static_cast<const BytesAsset&>(*file).Bytes, sample, &problem)) << problem;
        SampleData::Fill(Context::Root(), sample["data"]);
        const auto registration = New<DialogRegistration>();
        registration->Register<ResearchSample, ResearchSampleInitData>(
            "Samples/Research.template", "ResearchSample", 50, 9);
        UIManager::Inst().Init(Stage.Stage.Root, registration);
        Stage.Open(Record());
    }

    std::vector<std::string> Shown() {
        std::vector<std::string> names;
        for (const auto& row : Stage.Stage.Root->GetInSubtree<DynamicZelTableComponent>()->GetAllVisualItems())
            names.push_back(Context::Root().GetValueOrElse(row->Path() + ".name", ""));
        return names;
    }

    DialogStage Stage{1280, 800};
};

TEST_F(SharedPartsTest, TheDetailsShowTheSelectedRow) {
    OpenResearch();
    EXPECT_EQ(Stage.TextOf("Details/Title"), "Light Lance") << "the first row must be selected at the start";
    ASSERT_GT(Shown().size(), 8u);
    const auto cards = Stage.Stage.Root->GetAllInSubtree<DynamicZelTableContextButton>();
    ASSERT_GT(cards.size(), 3u);
    const Rect third = cards[2]->Object().Get<InterfaceElement>()->WorldRect();
    Stage.Stage.Tap(third.Min() + third.Size() * 0.5f);
    Stage.Frames(2);
    EXPECT_EQ(Stage.TextOf("Details/Title"), "Twin Lance");
    EXPECT_EQ(Stage.TextOf("Details/Word"), "Epic");
    EXPECT_TRUE(cards[2]->Object().Get<MultiStateButton>()->Selected());
    EXPECT_FALSE(cards[0]->Object().Get<MultiStateButton>()->Selected());

    Stage.Press("Available");
    EXPECT_EQ(Stage.TextOf("Details/Title"), "Twin Lance") << "the selected row must stay selected while it is listed";
    EXPECT_EQ(Shown(), (std::vector<std::string>{"Twin Lance", "Heavy Lance", "Siege Lance", "Rapid Lance"}));
    Stage.Press("First");
    EXPECT_EQ(Context::Root().GetValueOrElse("sample.lab.groups.0.items.2.state", ""), "running");
}

TEST_F(SharedPartsTest, TabsListTheirItemsOrSayThatThereAreNone) {
    OpenResearch();
    const auto tabs = Stage.Stage.Root->GetAllInSubtree<Tab>();
    ASSERT_EQ(tabs.size(), 4u);
    tabs[3]->OnTabClicked();
    Stage.Frames();
    EXPECT_TRUE(Shown().empty());
    EXPECT_EQ(Stage.TextOf("Empty"), "There is nothing to research here.");
    EXPECT_FALSE(Stage.Find("Nothing")) << "only one text must say that the list is empty";
    EXPECT_FALSE(Stage.Find("Details/Title")) << "the details must be empty, too";
    tabs[1]->OnTabClicked();
    Stage.Frames();
    EXPECT_EQ(Stage.TextOf("Details/Title"), "Light Mortar");
    EXPECT_FALSE(Stage.Find("Empty"));
}

TEST_F(SharedPartsTest, CostsAreRedWhileTheyCannotBePaid) {
    OpenResearch();
    const auto costs = [&] {
        std::string text;
        for (const CostAmount* amount : Stage.Find("Details/Cost")->GetAllInSubtree<CostAmount>())
            text += amount->Object().Get<Label>()->Text() + (amount->CanBePaid() ? " " : "! ");
        return text;
    };
    EXPECT_EQ(costs(), "4,160 480 240 ");
    Context::Root().SetItem("sample.lab.groups.0.items.0.cost.Zyn", 5000);
    Context::Root().SetItem("instances.base.Ore.cur", 10);
    EXPECT_EQ(costs(), "4,160! 480 5,000! ");
    Context::Root().SetItem("instances.base.Zyn.cur", 5000);
    EXPECT_EQ(costs(), "4,160! 480 5,000 ");
    Context::Root().SetItem("sample.lab.groups.0.items.0.cost.Void", 70000);
    Stage.Frames(2);
    EXPECT_EQ(costs(), "4,160! 480 5,000 70,000! ") << "a price that is added later must be red, too";
    EXPECT_GT(Stage.Find("Details/Cost/Items")->LocalPosition().y, 0)
        << "four prices must stand above the time, since there is no room beside it";
}

// The name of each mission must fit on its card in the head-up display.
TEST(SharedParts, TheNameOfEachMissionFits) {
    DialogStage stage;
    Label& title = *stage.Show("GameAssets/UI/Shared/HUD/Mission").FindChild("Title")->Get<Label>();
    const Context& texts = *Context::Root().Exists("s");
    int count = 0;
    for (const std::string_view key : texts.Keys()) {
        if (!key.starts_with("missions_") || !key.ends_with("_name")) continue;
        title.SetText(texts.GetValueOrElse(std::string(key), ""));
        EXPECT_FALSE(title.IsCut()) << title.Text();
        ++count;
    }
    EXPECT_GT(count, 50);
}

TEST(SharedParts, RespondToTypingTapsAndDrags) {
    DialogStage stage;
    SceneObject& yard = stage.Show("Samples/Shipyard");
    InterfaceStage& interface = stage.Stage;
    auto& field = *yard.GetInSubtree<InputField>();
    interface.Tap(field.Object().Get<Widget>()->WorldRect().Center());
    interface.Type(0, "Lance");
    EXPECT_EQ(field.GetValue(), "Lance");

    auto& list = *yard.GetInSubtree<ScrollView>();
    const Vector2 middle = list.Object().Get<Panel>()->WorldRect().Center();
    const float start = list.Object().LocalPosition().y;
    interface.Drag(middle, middle + Vector2(0, 60), 12);
    EXPECT_NEAR(list.Object().LocalPosition().y, start + 55, 6);  // the list only moves after the first few units
    EXPECT_EQ(list.VerticalBar()->GetValue(), list.Position().y);
    interface.Release(middle + Vector2(0, 60));

    for (Slider* slider : yard.GetAllInSubtree<Slider>()) {
        if (dynamic_cast<ScrollBar*>(slider)) continue;
        const Rect rect = slider->Object().Get<Widget>()->WorldRect();
        interface.Drag({rect.x + 4, rect.Center().y}, {rect.Max().x, rect.Center().y});
        EXPECT_EQ(slider->GetValue(), 1);
        interface.Release({rect.Max().x, rect.Center().y});
    }
    stage.Press("Repair");
    EXPECT_EQ(Context::Root().GetValueOrElse("sample.yard.repairs", 1), 0);
    EXPECT_FALSE(stage.Find("Tick"));
}

// Shows the stats of an item beside those of the items that it would replace, and what it requires.
TEST(SharedPartsPictures, ItemsShowWhichStatsImprove) {
    DialogStage stage(1280, 800);
    stage.Show("Samples/Items");
    const auto colorOf = [&](const char* place) { return stage.Find(place)->GetInSubtree<Label>()->GetColor(); };
    EXPECT_EQ(stage.TextOf("Weapon/Stats/Name"), "Damage per second");
    EXPECT_EQ(stage.TextOf("Weapon/Stats/Value") + stage.TextOf("Weapon/Stats/Change"), "196+38");
    EXPECT_EQ(colorOf("Weapon/Stats/Change"), *Theme::Current().FindColor("good"));
    EXPECT_EQ(stage.TextOf("Hull/Stats/Change"), "+1,300") << "an improvement must be shown before the longer repair";
    EXPECT_EQ(colorOf("Hull/Stats/Change"), *Theme::Current().FindColor("good"));
    EXPECT_EQ(stage.TextOf("Weapon/Needs"), "Focused Lance");
    stage.ExpectPicture("items");
}

// Makes everything expensive, with a short time, so that each price has many numbers.
void RaiseCosts(SceneObject& shown) {
    for (CostLine* line : shown.GetAllInSubtree<CostLine>()) {
        Context* place = line->BoundContext();
        if (!place || line->m_IsGain || !place->Exists(line->m_Cost)) continue;
        if (line->m_Time) place->SetItem("baseCost." + line->m_Cost + ".Time", 19980);
        for (const auto& [currency, amount] :
            {std::pair("Ore", 880000), {"Rads", 240000}, {"Zyn", 160000}, {"Void", 45000}, {"Time", 14940}}) {
            if (!line->m_Time && currency == std::string_view("Time")) continue;
            const std::string path = line->m_Cost + "." + currency;
            place->SetItem(place->Exists(path) ? path + ".cost" : path, amount);
        }
    }
}

// Returns the scroll bars of lists that reach into the margin of the screen, one on each line.
static std::string BarsOutside(SceneObject& shown, const InterfaceElement& screen) {
    constexpr float MARGIN = 16;
    std::string all;
    for (const ScrollBar* bar : shown.GetAllInSubtree<ScrollBar>(Inactive::INCLUDE))
        if (const auto* element = bar->Object().Get<InterfaceElement>(); element
            && bar->Object().Parent()->GetInSubtree<DynamicZelTableComponent>(Inactive::INCLUDE)
            && element->WorldRect().Max().x > screen.WorldRect().Max().x - MARGIN + 1)
            all += bar->Object().Path() + "\n";
    return all;
}

TEST(SampleDialogs, AllTextsFitAndCanBeRead) {
    const std::string content = Paths::Program() + "/Content/";
    for (const auto& [width, height] : {std::pair(1024, 768), std::pair(1280, 800)}) {
        DialogStage stage(width, height);
        stage.Stage.Drawing = nullptr;  // without drawing, the test is faster
        for (const auto& file : std::filesystem::recursive_directory_iterator(content)) {
            std::string path = file.path().lexically_relative(content).generic_string();
            if (!path.ends_with(".sample.json")) continue;
            path.resize(path.size() - std::string_view(".sample.json").size());
            SceneObject& shown = stage.Show(path);
            EXPECT_EQ(UnreadableTexts(shown), "") << path << " at " << width;
            EXPECT_EQ(BarsOutside(shown, *stage.Stage.Root->Get<InterfaceElement>()), "") << path << " at " << width;
            RaiseCosts(shown);
            stage.Frames(3);
            EXPECT_EQ(UnreadableTexts(shown), "") << path << " at " << width << " with its highest costs";
            for (DynamicZelTableComponent* list : shown.GetAllInSubtree<DynamicZelTableComponent>())
                for (int i = 1; list->m_ItemAction && i < std::min(list->GetNumItems(), 6); ++i) {
                    list->Choose(list->Data()->GetItem(i));
                    stage.Frames(3);
                    EXPECT_EQ(UnreadableTexts(shown), "") << path << " at " << width << ", item " << i;
                }
            shown.DestroyNow();
        }
    }
}

// Between an item's description and its price, there must be room for many requirements.
TEST(SampleDialogs, ManyRequirementsFit) {
    DialogStage stage;
    for (const char* type : {"OreMineB", "RES_HUL_REB_DES_JAV_01", "HUL_REB_DES_MET_01", "HUL_REB_DES_JAV_01"})
        Context::Root().SetItem(fmt::format("objects.{}.dependsOn", type),
            "MOD_REB_POP_02,MOD_REB_POP_03,MOD_REB_NAL_02,MOD_REB_WEL_01,MOD_REB_WEL_02,ShipFactoryB,RepairYardB");
    for (const char* path : {"UIAssets/Construct/UpgradeModuleDialog", "GameAssets/UI/Desktop/Research/ResearchDialog",
             "GameAssets/UI/Desktop/ShipFactoryDialog/HullSelector"}) {
        SceneObject& shown = stage.Show(path);
        Context::Root().SetItem("dialog.upgradeModule.foot", "needs");
        RaiseCosts(shown);
        for (DynamicZelTableComponent* list : shown.GetAllInSubtree<DynamicZelTableComponent>())
            if (list->m_ItemAction) list->Choose(list->Data()->GetItem(list->GetNumItems() - 1));
        stage.Frames(5);
        EXPECT_EQ(shown.GetAllInSubtree<RequirementLink>().size(), 7u) << path;
        EXPECT_EQ(UnreadableTexts(shown) + TextsOutOfScreen(shown), "") << path;
        shown.DestroyNow();
    }
}

// Only the first prizes fit. A button must show the others.
TEST(SampleDialogs, TenPrizesOfACampaignFit) {
    DialogStage stage;
    for (int i = 0; i < 10; ++i) Context::Root().SetItem(fmt::format("dialog.campaign.prizes.{}.amount", i), 123456);
    Context::Root().SetItem("dialog.missionHub.tlc.campaign", 1);
    Context::Root().SetItem("dialog.campaign.isCompleted", 0);
    stage.Show("UIAssets/Campaigns/CampaignsDialog");
    stage.Frames(5);
    const SceneObject* all = stage.Find("Brings/AllPrizes");
    ASSERT_TRUE(all);
    const Rect button = all->Get<Widget>()->WorldRect();
    const auto& prizes = stage.Find("Brings/Prizes")->Children();
    EXPECT_FALSE(prizes.empty());
    for (const auto& prize : prizes)
        EXPECT_LE(prize->Get<Widget>()->WorldRect().Max().x, button.x) << "a prize must not lie under the button";
}

// Texts in other languages are longer than in English, and must fit.
TEST(SampleDialogs, LongerTextsOfOtherLanguagesFit) {
    DialogStage stage;
    stage.Stage.Drawing = nullptr;  // without drawing, the test is faster
    LengthenTexts();
    const std::string content = Paths::Program() + "/Content/";
    for (const auto& file : std::filesystem::recursive_directory_iterator(content)) {
        std::string path = file.path().lexically_relative(content).generic_string();
        if (!path.ends_with(".sample.json")) continue;
        path.resize(path.size() - std::string_view(".sample.json").size());
        SceneObject& shown = stage.Show(path);
        EXPECT_EQ(UnreadableTexts(shown), "") << path;
        shown.DestroyNow();
    }
}

// If a battle brings nothing for a war, the reason is shown below a small picture, where it must fit.
TEST(SampleDialogs, ReasonsForNoWarPointsFitBelowTheirPicture) {
    DialogStage stage;
    stage.Stage.Drawing = nullptr;  // without drawing, the test is faster
    LengthenTexts();
    SceneObject& tile = stage.Show("UIAssets/Toasts/RewardTile");
    for (const std::string_view reason : {"no_points", "invalid_sector", "invalid_alliance", "pvp_battle_cap",
             "pvp_points_cap", "pvb_battle_cap", "pvb_points_cap"}) {
        tile.GetInSubtree<Label>()->SetText(Context::Root().Process(fmt::format("[/s.civil_war_{}]", reason)));
        stage.Frames(3);
        EXPECT_EQ(UnreadableTexts(tile), "") << reason;
    }
}

// Compares pictures of a small, a usual and a very wide screen with saved ones.
TEST(SharedPartsPictures, MatchTheirReferencePictures) {
    const struct {
        const char* Template;
        const char* Picture;
        int Width, Height;
    } ROWS[] = {
        {"Samples/Shipyard", "shipyard", 1024, 768},
        {"Samples/Shipyard", "shipyard-large", 1920, 1080},
        {"Samples/Shipyard", "shipyard-wide", 2560, 1080},
        {"Samples/Research", "research", 1280, 800},
        {"Samples/Research", "research-small", 1024, 768},
        {"Samples/Gallery", "gallery", 1280, 800},
        {"Samples/Gallery", "gallery-small", 1024, 768},
        {"Samples/Gallery", "gallery-wide", 2560, 1080},
        {"Samples/Hangar", "hangar", 1280, 800},
        {"Samples/Cards", "cards", 1280, 800},
        {"Samples/Missions", "missions", 1280, 800},
        {"Samples/Choices", "choices", 1280, 800},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Picture);
        DialogStage stage(row.Width, row.Height);
        stage.Show(row.Template);
        stage.Frames(30);
        stage.ExpectPicture(row.Picture);
    }
}

}  // namespace qd
