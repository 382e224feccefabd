// Tests the paints of ships: which ones can be chosen, and which one the ship has in the end.
#include "Game/Data/GameState.h"
#include "Game/UIControllers/Outfit/SkinPreviewDialog.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct SkinPreviewTest : testing::Test {
    SkinPreviewDialog& Dialog() { return *Stage.Stage.Root->GetInSubtree<SkinPreviewDialog>(); }

    static void AddMark(const std::string& type, int level, const char* model) {
        Context& root = Context::Root();
        root.SetItem("objects." + type + ".type", type);
        root.SetItem("objects." + type + ".coreHullRef", "SAMPLE_01");
        root.SetItem("objects." + type + ".markLevel", level);
        root.SetItem("objects." + type + ".skins.SKN_SAMPLE_01.template", model);
        root.SetItem("objects." + type + ".skins.SKN_SAMPLE_01.skin", "red");
        root.SetItem("objects.SKN_SAMPLE_01.hulls." + type, ">!/objects." + type + ".skins.SKN_SAMPLE_01");
    }

    struct Diary : ZelObject {
        void OnWear(std::string_view skin) { Worn += skin; }

        std::string Worn;
    };

    DialogStage Stage{1280, 800};
};

}  // namespace

TEST_F(SkinPreviewTest, VersionsThatLookAlikeShareOneTab) {
    Context::Root().SetItem("objects.SKN_SAMPLE_01.type", "SKN_SAMPLE_01");
    for (const auto& [type, level, model] : {std::tuple("SAMPLE_01", 1, "Ship/rebel_cutter"),
             {"SAMPLE_02", 2, "Ship/rebel_cutter"}, {"SAMPLE_03", 3, "Ship/rebel_cruiser"}})
        AddMark(type, level, model);
    Stage.Open(New<SkinPreviewInitData>("/objects.SKN_SAMPLE_01"));
    EXPECT_EQ(Dialog().m_Rows->GetNumItems(), 1) << "all versions of a hull must share one row";
    ASSERT_TRUE(Dialog().ShownVersions());
    EXPECT_EQ(Dialog().ShownVersions()->Name(), "Versions I to II");
    EXPECT_EQ(Dialog().m_Preview->Ship(), "Ship/rebel_cutter");
    Dialog().m_VersionTabs->SelectTab(1);
    EXPECT_EQ(Dialog().ShownVersions()->Name(), "Version III");
    EXPECT_EQ(Dialog().m_Preview->Ship(), "Ship/rebel_cruiser");
}

TEST_F(SkinPreviewTest, ShowsTheSkinOnTheShipsOwnVersion) {
    Context::Root().SetItem("objects.SKN_SAMPLE_01.type", "SKN_SAMPLE_01");
    AddMark("SAMPLE_01", 1, "Ship/rebel_cutter");
    AddMark("SAMPLE_02", 2, "Ship/rebel_cruiser");
    Context::Root().SetItem("objects.SAMPLE_01.upgradeInfo.0.upgradesTo.type", "SAMPLE_02");
    GameState::Current()->Lists().HullMarkLookupDictionary["SAMPLE_01"] = {"SAMPLE_01"};
    Stage.Open(New<SkinPickerInitData>("/objects.SAMPLE_02", "", nullptr));
    ASSERT_TRUE(Dialog().ShownVersions());
    EXPECT_EQ(Dialog().ShownVersions()->Name(), "Version II");
    EXPECT_EQ(Dialog().m_Preview->Ship(), "Ship/rebel_cruiser");
    Dialog().m_VersionTabs->SelectTab(0);
    EXPECT_EQ(Dialog().ShownVersions()->Name(), "Version I") << "the other versions must be selectable";
}

TEST_F(SkinPreviewTest, OnlyAnOwnedSkinCanBeChosen) {
    const auto heard = New<Diary>();
    const std::string skin = "SKN_REB_HUL_RED_01";
    Stage.Open(
        New<SkinPickerInitData>("/objects.HullA", "", CallWith<std::string_view>::Make<&Diary::OnWear>(heard.Get())));
    EXPECT_EQ(Dialog().m_Rows->GetNumItems(), 1);
    EXPECT_EQ(Dialog().m_Preview->Ship(), "Ship/rebel_frigate");
    EXPECT_EQ(Dialog().ShownVersions()->Name(), "Version I") << "a hull with only one version must have its tab, too";
    EXPECT_FALSE(Stage.Find("Skin/Wear")->Get<MultiStateButton>()->ButtonEnabled())
        << "a skin that the player lacks must not be selectable";
    Stage.SavePicture("skins");
    Dialog().Close();
    Stage.Frames(3);
    Context::Root().SetItem("objects." + skin + ".cb", 1);
    Stage.Open(
        New<SkinPickerInitData>("/objects.HullA", "", CallWith<std::string_view>::Make<&Diary::OnWear>(heard.Get())));
    Stage.Press("Wear");
    EXPECT_EQ(heard->Worn, skin);
    Stage.Open(New<SkinPickerInitData>("/objects.HullA", skin, nullptr));
    EXPECT_FALSE(Stage.Find("Skin/Wear")->Get<MultiStateButton>()->ButtonEnabled())
        << "a skin that the ship already has must not be selectable";
}

}  // namespace qd
