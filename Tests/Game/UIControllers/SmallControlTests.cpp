#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"
#include "Platform/Widgets/Slider.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

TEST(SmallControls, ASwitchTellsEachTimeAndShowsIt) {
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
    EXPECT_FALSE(stage.Find("Mail")->Get<ToggleSwitch>()->State()) << "it is disabled";
}

// A press is one step. While a button is held the steps grow; the next hold begins with two, that of the other button with one.
TEST(SmallControls, AQuantityGrowsFasterWhileAButtonIsHeld) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    stage.Show("Samples/Choices");
    auto& picker = *stage.Find("Boxes")->Get<QuantityPicker>();
    const struct { const char* Presses; int Quantity; } ROWS[] = {      // "+-": presses, "><": steps while held, ".": let go
        {"-", 1}, {"++", 3}, {"-", 2}, {">>>", 8}, {".>", 10}, {"<", 9}, {"<<<<", 1}, {">>>>>>>>>>>", 60}, {"+", 60}, {".<", 59},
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
        EXPECT_EQ(Context::Root().GetValueOrElse("sample.boxes", 0), quantity) << presses;
    }
    picker.SetMost(12);
    EXPECT_EQ(stage.TextOf("Boxes/Number"), "12 / 12");
    picker.SetMost(0);
    EXPECT_EQ(picker.Quantity(), 1) << "never below the least";
}

TEST(SmallControls, ASliderColoursAWidget) {
    Context::Init();
    InterfaceStage stage;
    SceneObject& row = stage.Load(R"({"id": "Row", "size": [200, 20], "components": [{"is": "Slider"}, {"is": "ColorFromSliderComponent", "Slider": "#root", "TargetWidget": "#Lamp",
        "Keyframes": [{"Value": 1, "Colour": "#00FF00"}, {"Value": 0.2, "Colour": "#FF0000"}, {"Value": 0.6, "Colour": "#FFFF00"}]}], "children": [{"id": "Lamp", "size": [20, 20]}]})");
    const struct { float Value; Color Smooth, Stepped; } ROWS[] = {
        {0, {1, 0, 0}, {1, 0, 0}}, {0.2f, {1, 0, 0}, {1, 0, 0}}, {0.4f, {1, 0.5f, 0}, {1, 0, 0}}, {0.6f, {1, 1, 0}, {1, 1, 0}}, {0.8f, {0.5f, 1, 0}, {1, 1, 0}}, {1, {0, 1, 0}, {0, 1, 0}},
    };
    stage.Frame();
    auto& colours = *row.Get<ColorFromSliderComponent>();
    for (const bool isSmooth : {true, false})
        for (const auto& [value, smooth, stepped] : ROWS) {
            colours.m_TweenColours = isSmooth;
            row.Get<Slider>()->SetValue(value == 0.5f ? 0 : 0.5f);
            row.Get<Slider>()->SetValue(value);
            const Color& shown = row.FindChild("Lamp")->Get<Widget>()->GetColor(), wanted = isSmooth ? smooth : stepped;
            EXPECT_NEAR(shown.r, wanted.r, 0.01f) << value;
            EXPECT_NEAR(shown.g, wanted.g, 0.01f) << value;
        }
}

TEST(SmallControls, ALateButtonLeadsOut) {
    Context::Init();
    InterfaceStage stage;
    for (int i = 0; i < 2; ++i) TimeManager::Update();
    SceneObject& dialog = stage.Load(R"({"id": "Dialog", "size": [200, 200], "components": [{"is": "DialogController"}, {"is": "TapOnBGClose"},
        {"is": "CloseButtonTimerComponent", "CloseTime": 2, "AutoStart": true, "ButtonContainer": "#Out", "PopupString": ""}], "children": [{"id": "Out", "size": [20, 20]}]})");
    const auto pass = [&](int frames) {
        for (int i = 0; i < frames; ++i) TimeManager::Update(), stage.Frame(0.1);
    };
    pass(15);
    EXPECT_FALSE(dialog.FindChild("Out")->IsActive());
    pass(10);
    EXPECT_TRUE(dialog.FindChild("Out")->IsActive());
    auto& controller = *dialog.Get<DialogController>();
    controller.CanCloseOnBackgroundClick = false;
    dialog.CallByName("OnPress", true);
    EXPECT_FALSE(controller.IsDisposed());
    dialog.Get<CloseButtonTimerComponent>()->OnCloseButtonPressed();
    EXPECT_TRUE(controller.IsDisposed());
}

TEST(Cards, AreMadeWhereTheyAreSeen) {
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
