#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

TEST(SmallControls, ASwitchShowsAndReportsEachChange) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    stage.Show("Samples/Choices");
    auto& music = *stage.Find("Music")->Get<ToggleSwitch>();

    struct Settings : Disposable {
        void OnChanged(ToggleSwitch& changed) { Told += changed.Key() + (changed.State() ? "+ " : "- "); }

        std::string Told;
    };

    const auto settings = New<Settings>();
    music.Init("Loud music", "music", CallWith<ToggleSwitch&>::Make<&Settings::OnChanged>(settings.Get()));
    EXPECT_EQ(stage.TextOf("Music/Label"), "Loud music");
    stage.Press("Music");
    EXPECT_FALSE(stage.Find("Music/On"));
    music.Set(true);
    music.Set(true);
    EXPECT_TRUE(stage.Find("Music/On"));
    EXPECT_EQ(settings->Told, "music- music+ music+ ");
    stage.Press("Mail");
    EXPECT_FALSE(stage.Find("Mail")->Get<ToggleSwitch>()->State()) << "a disabled switch must not change";
}

// A single press changes the amount by one. While a button is held down, the steps become larger. If it is held down
// again, they begin with two, for the other button with one.
TEST(SmallControls, AQuantityGrowsFasterWhileAButtonIsHeld) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    stage.Show("Samples/Choices");
    auto& picker = *stage.Find("Boxes")->Get<QuantityPicker>();

    // "+" and "-" press the buttons, ">" and "<" are steps while they are held down, and "." lets them go
    const struct {
        const char* Presses;
        int Quantity;
    } ROWS[] = {
        {"-", 1},
        {"++", 3},
        {"-", 2},
        {">>>", 8},
        {".>", 10},
        {"<", 9},
        {"<<<<", 1},
        {">>>>>>>>>>>", 60},
        {"+", 60},
        {".<", 59},
    };

    for (const auto& [presses, quantity] : ROWS) {
        for (const char press : std::string_view(presses)) {
            if (press == '+') stage.Press("Boxes/More");
            if (press == '-') stage.Press("Boxes/Less");
            if (press == '>') picker.OnMoreHeld(true);
            if (press == '<') picker.OnLessHeld(true);
            if (press == '.') picker.OnMoreHeld(false);
        }
        EXPECT_EQ(picker.Quantity(), quantity) << presses;
        EXPECT_EQ(stage.Find("Boxes/More/Icon")->Get<Sprite>()->Alpha() < 1, quantity == picker.Most())
            << presses << ": a button must look disabled if it can't be pressed";
        EXPECT_EQ(Context::Root().GetValueOrElse("sample.boxes", 0), quantity) << presses;
    }
    picker.SetMost(12);
    EXPECT_EQ(stage.TextOf("Boxes/Number"), "12 / 12");
    picker.SetMost(0);
    EXPECT_EQ(picker.Quantity(), 1) << "the quantity must not fall below the least one";
}

TEST(Cards, OnlyVisibleCardsAreCreated) {
    DialogStage stage(1280, 800);
    SceneObject& shown = stage.Show("Samples/Cards");
    auto& dialog = *shown.Get<ScrollingCardDialogController>();
    auto& table = *dialog.mCardTable;
    dialog.DestroyCardList();
    std::vector<std::string> paths;
    for (int i = 0; i < 40; ++i) paths.push_back("/objects.Weapons/" + std::to_string(100 + i));
    paths[30] = "/objects.Shields/130";
    dialog.InitialiseCardsFromStrings(paths, 20);
    stage.Frames(2);
    EXPECT_EQ(dialog.NumCards(), 40);
    EXPECT_TRUE(table.GetVisualWithId(20));
    EXPECT_LT(table.GetAllVisualItems().size(), 12u);
    EXPECT_TRUE(dialog.SnapToCategory("Shields"));
    EXPECT_TRUE(table.GetVisualWithId(30));
    EXPECT_FALSE(table.GetVisualWithId(20));
    EXPECT_FALSE(dialog.SnapToCategory("Engines"));
}

}  // namespace qd
