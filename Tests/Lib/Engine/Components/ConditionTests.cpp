#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Conditions/ConditionalComponents.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Platform/Base/Json.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Templates/TemplateReader.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <map>
#include <sstream>

namespace qd {

struct ConditionTest : testing::Test {
    ConditionTest() {
        Context::Init();
        // called twice, since the first call only notices that the clock has changed
        for (int i = 0; i < 2; ++i) TimeManager::Update();
    }

    static Context& Root() { return Context::Root(); }

    CapturedLog Log;
    InterfaceStage Stage;
};

TEST_F(ConditionTest, ComparesValues) {
    Root().SetItem("cur", 3);
    Root().SetItem("max", 13);
    Root().SetItem("name", "Lance");
    ExpressionManager::RecreateSingleton();
    ExpressionManager::Inst().Register("[cur]<[max]-10",
        [](const Context& c) { return c.GetValueOrElse("cur", 0) < c.GetValueOrElse("max", 0) - 10; });
    using enum ContextConditionType;

    const struct {
        const char* First;
        ContextConditionType Test;
        const char* Second;
        bool Holds;
        const char* Binds;
    } ROWS[] = {
        // clang-format off
        {"[cur]", Equals, "3", true, "[cur]"}, {"cur", GreaterThanOrEquals, "3", true, "[cur]"}, {"[cur]", GreaterThan, "[max]", false, "[cur][max]"},
        {"1", Equals, "1.0000001", false, ""}, {"[gone]", LessThan, "1", true, "[gone]"},
        {"[name]", StringEquals, "Lance", true, "[name]"}, {"name", StringEquals, "Lance", false, ""}, {"[name]", StringContains, "anc", true, "[name]"},
        {"[gone]", StringDoesntContain, "x", false, "[gone]"}, {"[gone]", StringNotEquals, "x", false, "[gone]"},
        {"[cur]<[max]-10", CompiledCondition, "", false, "[cur]<[max]-10"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        ContextCondition condition;
        condition.ContextValue1 = row.First;
        condition.Condition = row.Test;
        condition.ContextValue2 = row.Second;
        EXPECT_EQ(condition.Holds(Root()), row.Holds)
            << row.First << " " << static_cast<int>(row.Test) << " " << row.Second;
        EXPECT_EQ(condition.BindString(), row.Binds);
    }
}

TEST_F(ConditionTest, RulesReadValuesInBrackets) {
    Config::Inst().USER_ID = "me";
    Root().SetItem("n", 3);
    Root().SetItem("half", 0.5f);
    Root().SetItem("none", 0);
    Root().SetItem("owner", "me");
    Root().SetItem("state", "not ready");
    Root().SetItem("empty", "");

    const struct {
        const char* Rule;
        bool Holds;
        const char* Binds;
    } ROWS[] = {
        {"[n] == 3", true, "[n]"},
        {"[half] < 1 & [n] > 3", false, "[half][n]"},
        {"[n] > 3 | [half] == 0.5", true, "[n][half]"},
        {"[none] + 3 >= [n]", true, "[none][n]"},
        {"[owner] == player", true, "[owner]"},
        {"[state] == 'not ready' & [n] != 0", true, "[state][n]"},
        {"[state] has 'ready'", true, "[state]"},
        {"[n]", true, "[n]"},
        {"[none]", false, "[none]"},
        {"[empty]", false, "[empty]"},
        {"[owner]", true, "[owner]"},
        {"[gone] == 0", false, "[gone]"},
        {"[gone] != 1 | [n] == 3", false, "[gone][n]"},
        {"[gone?0] != 1", true, "[gone]"},
        {"[gone?] == ''", true, "[gone]"},
        {"[/n] == 3", true, "[/n]"},
    };

    for (const auto& row : ROWS) {
        const ConditionRule rule(row.Rule);
        EXPECT_EQ(rule.Holds(Root()), row.Holds) << row.Rule;
        EXPECT_EQ(rule.Binds(), row.Binds);
    }
    for (const char* wrong :
        {"n == 3", "[n] = 3", "[n] == x", "[n]==3", "[n] == 3 &", "3", "[a[b]] == 1", "[state] == 'not ready"})
        EXPECT_THROW(ConditionRule{wrong}, Error) << wrong;
}

TEST_F(ConditionTest, RulesShowAndEnableNodes) {
    Root().SetItem("one.kick", 0);
    Root().SetItem("two.kick", 2);
    SceneObject& object = Stage.Load(R"({"components": [{"is": "ContextPathComponent", "Path": "/one"}], "children": [
        {"id": "Kick", "active": false, "shown": "[kick] != 0", "enabled": "[kick] == 1", "size": [9, 9], "components": [{"is": "MultiStateButton"}]}]})");
    SceneObject& kick = *object.Children()[0];
    Stage.Frame();
    EXPECT_FALSE(kick.IsActive());
    Root().SetItem("one.kick", 1);
    Stage.Frame();
    EXPECT_TRUE(kick.IsActive() && kick.Get<MultiStateButton>()->ButtonEnabled());
    object.Get<ContextPathComponent>()->SetPath("/two");  // like a row that now shows another item
    EXPECT_TRUE(kick.IsActive() && !kick.Get<MultiStateButton>()->ButtonEnabled());
    object.Get<ContextPathComponent>()->SetPath("/gone");
    EXPECT_FALSE(kick.IsActive());
}

// A path that begins with "/" must also work if the object's own data has gone, such as that of finished work.
TEST_F(ConditionTest, AbsolutePathsWorkWithoutTheContainer) {
    Root().SetItem("foot", "busy");
    Root().SetItem("queue.time", 3);
    SceneObject& object = Stage.Load(R"({"children": [
        {"id": "Busy", "shown": "[/foot] == 'busy'", "components": [{"is": "ContextPathComponent", "Path": "/queue"}]}]})");
    SceneObject& busy = *object.Children()[0];
    Stage.Frame();
    EXPECT_TRUE(busy.IsActive());
    busy.Get<ContextPathComponent>()->SetPath("/gone");
    EXPECT_TRUE(busy.IsActive());
    Root().SetItem("foot", "buy");
    EXPECT_FALSE(busy.IsActive());
}

TEST_F(ConditionTest, InvalidRulesAreReportedWithTheirLine) {
    const std::string text = "{\"children\": [\n{\"shown\": \"[kick] = 1\"},\n{\"enabled\": \"[kick] == 1\"}]}";
    Json json;
    ASSERT_TRUE(ParseJson(text, json));
    std::vector<std::string> problems;
    (void)TemplateReader::BuildFile(json, text, problems);
    ASSERT_EQ(problems.size(), 2u);
    EXPECT_TRUE(problems[0].starts_with("3: ") && problems[1].starts_with("2: Item ShownRule.Rule: "))
        << problems[0] << "\n"
        << problems[1];
}

TEST_F(ConditionTest, TheFirstTrueGroupDeterminesTheResult) {
    for (const char* key : {"a", "b", "c"}) Root().SetItem(key, 0);
    Root().SetItem("ship", "Lance");
    SceneObject& object = Stage.Load(
        R"({"size": [200, 30], "label": {}, "components": [{"is": "ContextConditionalStringComponent", "Default": "none", "Conditions": [
        {"ContextValue1": "[a]", "ContextValue2": "1", "AndNext": true, "Value": "unseen"},
        {"ContextValue1": "[b]", "ContextValue2": "1", "Value": "both"},
        {"ContextValue1": "[c]", "ContextValue2": "1", "Value": "the [ship]", "AndNext": true}]}]})");
    const auto& label = *object.Get<Label>();
    Stage.Frame();

    const struct {
        int A, B, C;
        const char* Text;
    } ROWS[] = {{0, 0, 0, "none"}, {1, 0, 0, "none"}, {1, 1, 0, "both"}, {1, 1, 1, "both"}, {1, 0, 1, "the Lance"},
        {0, 1, 1, "the Lance"}};

    for (const auto& row : ROWS) {
        Root().SetItem("a", row.A);
        Root().SetItem("b", row.B);
        Root().SetItem("c", row.C);
        EXPECT_EQ(label.Text(), row.Text) << row.A << row.B << row.C;
    }
    Root().SetItem("ship", "Spear");
    EXPECT_EQ(label.Text(), "the Spear");
}

TEST_F(ConditionTest, ActivatesTargetsAndDeactivatesOpposites) {
    Root().SetItem("cur", 0);
    SceneObject& object = Stage.Load(
        R"({"components": [{"is": "ContextConditionalEnabledComponent", "Default": false, "Targets": ["#Busy", "#Icon"], "TargetsOpposite": ["#Idle"],
            "Conditions": [{"ContextValue1": "[cur]", "Condition": "GreaterThan", "ContextValue2": "0", "Value": true}]}],
        "children": [{"id": "Busy"}, {"id": "Idle"}, {"id": "Icon", "sprite": {}}]})");
    Stage.Frame();
    const auto state = [&] {
        return std::tuple(object.FindChild("Busy")->IsActive(), object.FindChild("Idle")->IsActive(),
            object.FindChild("Icon")->IsActive());
    };
    EXPECT_EQ(state(), std::tuple(false, true, false));
    Root().SetItem("cur", 1);
    EXPECT_EQ(state(), std::tuple(true, false, true));
    object.Get<ContextConditionalEnabledComponent>()->ToggleTargets();
    EXPECT_EQ(state(), std::tuple(false, true, false));
}

struct ButtonTest : ConditionTest {
    ButtonTest() { Wait(1); }  // so that taps in other tests don't count

    MultiStateButton& Load(const std::string& fields, const std::string& tapFilter = "ANY") {
        SceneObject& object = Stage.Load(
            R"({"size": [100, 40], "sprite": {"Name": "x"}, "components": [{"is": "HitArea", "TapFilter": ")"
            + tapFilter + R"("}, {"is": "MultiStateButton", )" + fields + R"(
            "StateObjects": [{"State": "Normal", "Normal": [{"SpriteName": "normal", "SpriteObject": "#root"}], "Down": [{"SpriteName": "down", "SpriteObject": "#root"}],
                "Disabled": [{"SpriteName": "BLANK", "SpriteObject": "#root"}], "Selected": [{"SpriteName": "selected", "SpriteObject": "#root"}]},
                {"State": "Full", "Normal": [{"SpriteName": "full", "SpriteObject": "#root"}]}]}]})");
        auto& button = *object.Get<MultiStateButton>();
        Heard = New<Listener>();
        button.OnClicked.Add<&Listener::OnClick>(Heard.Get());
        button.OnSelectedChanged.Add<&Listener::OnSelect>(Heard.Get());
        Stage.Frame();
        return button;
    }

    void Wait(double seconds) {
        for (int i = 0; i < 10; ++i) {
            Stage.Time.Advance(seconds / 10);
            TimeManager::Update();
            Stage.Scene.RunFrame();
        }
    }

    static std::string Shown(const MultiStateButton& button) {
        const auto* sprite = button.Object().Get<Sprite>();
        return sprite->IsEnabled() ? sprite->Name() : "hidden";
    }

    struct Listener : ZelObject {
        void OnClick() { ++Clicks; }

        void OnSelect() { ++Selections; }

        int Clicks = 0, Selections = 0;
    };

    Ref<Listener> Heard;
};

TEST_F(ButtonTest, ShowsPicturesForItsStates) {
    MultiStateButton& button = Load("");
    EXPECT_EQ(Shown(button), "normal");
    Stage.Press({0, 0});
    EXPECT_EQ(Shown(button), "down");
    Stage.Release({0, 0});
    EXPECT_EQ(Shown(button), "normal");
    EXPECT_EQ(Heard->Clicks, 1);
    button.SetState("FULL");
    Stage.Press({0, 0});
    EXPECT_EQ(Shown(button), "full");  // there is no special picture for a press in this state
    Stage.Release({0, 0});
    button.SetState("gone");
    EXPECT_EQ(button.GetState(), "full");
    EXPECT_NE(Log.Reports().find("ERROR.MultiStateButton.SetState"), std::string::npos);
    button.SetState("normal");
    button.SetButtonEnabled(false);
    EXPECT_EQ(Shown(button), "hidden");
    Stage.Tap({0, 0});
    EXPECT_EQ(Heard->Clicks, 2);
}

TEST_F(ButtonTest, SpamProtectionLocksForASecond) {
    MultiStateButton& button = Load(R"("SpamProtection": true, "isSwitch": true, "isToggle": true,)");
    Stage.Tap({0, 0});
    Stage.Tap({0, 0});
    EXPECT_EQ(std::tuple(Heard->Clicks, Heard->Selections, Shown(button), button.IsInteractable()),
        std::tuple(1, 1, "hidden", false));
    Wait(0.8);
    EXPECT_FALSE(button.IsInteractable());
    Wait(0.3);
    EXPECT_EQ(Shown(button), "selected");
    Stage.Tap({0, 0});
    Wait(1.1);
    EXPECT_EQ(std::tuple(Heard->Clicks, Heard->Selections, Shown(button)), std::tuple(2, 2, "normal"));
}

// The button "Launch fleet" appears in the place of "Assign" while the player is still tapping. It must ignore these
// taps. In a real window, `MisclickGuard` already stops the first one.
TEST_F(ButtonTest, IgnoresTapsThatWereMeantForThePreviousButton) {
    for (const bool isWindow : {false, true}) {
        MisclickGuard::SetOn(isWindow);
        MultiStateButton& before = Load("");
        before.Object().SetName("Assign");
        Wait(0.4);
        Stage.Tap({0, 0});
        EXPECT_EQ(Heard->Clicks, 1);
        Wait(0.2);
        before.Object().SetActive(false);
        Load("");
        for (int tap = 0; tap < 4; ++tap) {
            Wait(tap == 0 ? 0.1 : 0.3);
            Stage.Tap({0, 0});
        }
        EXPECT_EQ(Heard->Clicks, 0) << isWindow;
        Wait(0.6);
        Stage.Tap({0, 0});
        EXPECT_EQ(Heard->Clicks, 1);
        Wait(1);
    }
    MisclickGuard::SetOn(false);
}

TEST_F(ButtonTest, DeliberateButtonsIgnoreTapsWithoutAPause) {
    const struct {
        const char *Name, *TapFilter;
        double Pause;
        bool HasKey;
        int Clicks;
    } ROWS[] = {
        {"slow taps", "ANY", 0.55, false, 3},
        {"the same on a button that does much", "DELIBERATE", 0.6, false, 0},
        {"and after a pause", "DELIBERATE", 1.05, false, 3},
        {"and taps without a pause on a button that has long been visible", "DELIBERATE", 0.75, false, 1},
        {"back by a key, and opened anew", "ANY", 0.2, true, 3},
    };

    for (const auto& row : ROWS) {
        MultiStateButton& before = Load("");
        Stage.Tap({0, 0});
        Wait(0.1);
        before.Object().SetActive(false);
        Load("", row.TapFilter);
        if (row.HasKey) Stage.Type(KeyCode::ESCAPE);
        for (int tap = 0; tap < 3; ++tap) Wait(row.Pause), Stage.Tap({0, 0});
        EXPECT_EQ(Heard->Clicks, row.Clicks) << row.Name;
        Wait(1.1);
    }
}

// With a slow connection, the player taps "Add friend" again. Meanwhile the answer has arrived, and the button says
// "Remove friend". It must ignore the tap.
TEST_F(ButtonTest, DeliberateButtonsIgnoreTapsJustAfterAppearing) {
    MultiStateButton& before = Load("");
    MultiStateButton& answer = Load("", "DELIBERATE");
    for (const bool wasOff : {false, true}) {
        answer.SetButtonEnabled(!wasOff);
        answer.Object().SetActive(false);
        before.Object().SetActive(true);
        Wait(1.2);
        Stage.Tap({0, 0});
        Wait(1.2);
        before.Object().SetActive(false);
        answer.Object().SetActive(true);
        answer.SetButtonEnabled(true);
        Heard->Clicks = 0;
        for (const int clicks : {0, 1}) {
            Wait(0.6);
            Stage.Tap({0, 0});
            EXPECT_EQ(Heard->Clicks, clicks) << (wasOff ? "it was off as it went" : "");
        }
    }
}

// Switches `MisclickGuard` on, as in a real window: a press only counts for something that the player has seen.
struct MisclickGuardTest : ButtonTest {
    MisclickGuardTest() {
        MisclickGuard::SetOn(true);
        Wait(1);
    }

    ~MisclickGuardTest() override { MisclickGuard::SetOn(false); }

    // Plays steps and returns which buttons were pressed by its taps, "-" for none:
    //
    //     Card 0 60 20   shows a button at this position with this height, in front of earlier ones; or moves it there
    //     -Card          hides it
    //     tap 0 10       taps this position
    //     0.3            waits for this many seconds
    std::string WhoHears(std::string_view steps) {
        std::string heard;
        for (const std::string_view step : Split(steps, ';')) {
            std::istringstream words{std::string(step)};
            std::string what;
            Vector2 place{};
            float height = 40;
            words >> what >> place.x >> place.y >> height;
            if (double seconds = 0; FromText(what, seconds)) Wait(seconds);
            else if (what == "tap") heard += (heard.empty() ? "" : " ") + Tap(place);
            else if (what.starts_with('-')) Button(what.substr(1)).SetActive(false);
            else {
                SceneObject& button = Button(what);
                button.SetLocalPosition({place, 0});
                button.Get<Widget>()->SetHeight(height);
                button.SetActive(true);
            }
        }
        return heard;
    }

    SceneObject& Button(const std::string& name) {
        const auto [found, isNew] = mButtons.try_emplace(name);
        if (isNew) {
            SceneObject& made = Load("").Object();
            made.SetName(name);
            made.Get<Widget>()->SetDepth(static_cast<int>(mButtons.size()));
            made.SetActive(false);  // until it has its position
            found->second = {&made, Heard};
        }
        return *found->second.first;
    }
private:
    std::string Tap(const Vector2& place) {
        for (const auto& [name, button] : mButtons) button.second->Clicks = 0;
        Stage.Tap(place);
        std::string heard;
        for (const auto& [name, button] : mButtons)
            if (button.second->Clicks > 0) heard += name;
        return heard.empty() ? "-" : heard;
    }

    std::map<std::string, std::pair<SceneObject*, Ref<Listener>>> mButtons;
};

struct PressRow {
    const char *Name, *Steps, *Heard;
};
struct PressTest : MisclickGuardTest, testing::WithParamInterface<PressRow> {};

TEST_P(PressTest, ReachesTheIntendedButton) { EXPECT_EQ(WhoHears(GetParam().Steps), GetParam().Heard); }

INSTANTIATE_TEST_SUITE_P(MisclickGuard, PressTest,
    testing::ValuesIn<PressRow>({
        {"IgnoresTheSecondTapOfADoubleTapOnBack", "Behind; Back; 0.4; tap; -Back; 0.15; tap; 0.4; tap; 0.6; tap",
            "Back - - Behind"},
        {"IgnoresPressesOnWhatHasJustAppeared", "Behind; Front; 0.2; tap; 1.1; tap", "- Front"},
        {"AcceptsPressesThoughAButtonBehindHasDisappeared", "Behind; Front; 1.3; Behind 0 60; 0.05; -Behind; 0.2; tap",
            "Front"},
        // A menu closes behind a box that the player has just won.
        {"AcceptsPressesThoughAMenuBehindHasClosed", "Menu 0 -20; Box 0 0 120; 1; -Menu; 0.1; tap", "Box"},
        // A speaker appears, and disappears for the next press.
        {"AcceptsPressesThoughASpeakerAppearedForAMoment", "Card; 1; Speaker; 0.05; -Speaker; 0.32; tap", "Card"},
        {"AcceptsPressesWhileAPanelUnfoldsBesideTheButton", "Button; Panel 0 45 20; 1; Panel 0 85 100; 0.1; tap 0 10",
            "Button"},
        // A menu moves into view, and then further to make room for its text.
        {"AcceptsPressesOnAMenuThatMovesUnderTheFinger",
            "Menu 0 -200; 1; Menu 0 -15; 0.08; Menu 0 -4; 0.08; Menu 0 7; 0.08; Menu 0 18; 0.28; tap", "Menu"},
        // A box covers a new mission before the player could read it, and disappears for the next press.
        {"IgnoresPressesOnWhatWasCovered", "Before; 1; -Before; Next; 0.1; -Next; 0.1; Next; tap; 1.1; tap", "- Next"},
        // The player wants to press a button of a menu. The menu moves away, and its next button is at that place for a
        // moment.
        {"IgnoresPressesWhileAMenuMovesAway",
            "Behind; Attack; Loot 100; 1.1; Attack -100; Loot; 0.04; Attack -200; Loot -100; 0.04; Attack -300; "
            "Loot -200; 0.14; tap; 1.1; tap",
            "- Behind"},
        // For one frame, a new button of the menu is at the place of the one that the player wants to press.
        {"IgnoresPressesWhileAMenuIsRearranged",
            "Behind; Info; 1.1; Upgrade; 0.02; Info 200; Upgrade -200; 0.1; tap; 1.1; tap", "- Behind"},
    }),
    [](const auto& row) { return row.param.Name; });

// A lesson highlights a button, and ends when that is pressed. The press must count.
TEST_F(MisclickGuardTest, AcceptsPressesInTheGapOfWhatHasDisappeared) {
    WhoHears("Button; Speaker");
    Button("Speaker").Get<HitArea>()->SetGap(Rect{-20, -20, 40, 40});
    EXPECT_EQ(WhoHears("1; -Speaker; 0.1; tap"), "Button");
}

// When work begins, a list creates its cards anew, without the button "Craft". A press that was meant for this button
// mustn't open the card.
TEST_F(MisclickGuardTest, IgnoresPressesThatWereMeantForAMissingPart) {
    WhoHears("Card; Craft");
    Button("Craft").SetParent(&Button("Card"));
    EXPECT_EQ(WhoHears("1; -Craft; -Card; Card; 0.1; tap"), "-");
    EXPECT_EQ(WhoHears("1; -Card; Card; 0.1; tap"), "Card") << "it had none";
}

// What moves because of the player's own tap or swipe can be pressed at once, such as a panel that the tap has opened.
TEST_F(MisclickGuardTest, AcceptsPressesOnWhatThePlayersTapHasMoved) {
    std::string arrival;
    for (int x = -200; x <= 0; x += 20) arrival += "Panel " + std::to_string(x) + "; 0.04; ";
    arrival += "0.06; tap";
    EXPECT_EQ(WhoHears("tap 300; " + arrival), "- Panel");
    EXPECT_EQ(WhoHears("-Panel; 1; " + arrival), "-") << "it comes by itself";
}

// Another finger rests on the screen when the button "Attack" disappears. That isn't the player's input, so a press
// there may have been meant for "Attack".
TEST_F(MisclickGuardTest, RestingFingersDoNotAllowMisclicks) {
    WhoHears("Behind; Attack");
    Stage.UserInput.PressFinger(1, Stage.Pixel({300, 0}));
    EXPECT_EQ(WhoHears("1; -Attack; 0.2; tap; 1.1; tap"), "- Behind");
    Stage.UserInput.ReleaseFinger(1, Stage.Pixel({300, 0}));
    Stage.Frame();
}

// A speaker covers a card and disappears when a press begins. The press must count for the card, if the player has seen
// the card just before.
TEST_F(MisclickGuardTest, AcceptsPressesOnRecentlyVisibleButtons) {
    struct Speaker : ZelObject {
        void StepAside() { Hidden->SetActive(true); }
        SceneObject* Hidden = nullptr;
    };
    const auto speaker = New<Speaker>();
    speaker->Hidden = &Button("Card");
    for (const auto& [steps, heard] : {std::pair{"Card; 1; -Card; 0.2", "Card"}, {"Card; 1; -Card; 0.6", "-"}}) {
        WhoHears(steps);
        Pointer::Shared().OnBeforePress.Add<&Speaker::StepAside>(speaker.Get());
        EXPECT_EQ(WhoHears("tap"), heard) << steps;
        Pointer::Shared().OnBeforePress.Remove<&Speaker::StepAside>(speaker.Get());
    }
}

// A menu uses its buttons again for other orders. A card shows one mission after another, and may return to a mission
// that the player hasn't seen yet.
TEST_F(MisclickGuardTest, IgnoresPressesMeantForAButtonsFormerContent) {
    static const struct {
        std::vector<const char*> Names;  // what the button shows after "Recall"
        int Clicks;
    } ROWS[] = {{{"Recall"}, 1}, {{"Leave"}, 0}, {{"Leave", "Recall"}, 1}, {{"Leave", "Stop", "Leave"}, 0},
        {std::vector<const char*>(9, "Recall"), 1}};

    SceneObject& button = Load("").Object();
    for (const bool isCard : {false, true})
        for (const auto& [names, clicks] : ROWS) {
            button.SetName("Recall");
            Wait(1.1);
            Heard->Clicks = 0;
            for (const char* name : names) {
                if (isCard) HitArea::NoteItemChange(button);
                else button.SetActive(false);
                button.SetName(name);
                button.SetActive(true);
                Wait(0.05);
            }
            Stage.Tap({0, 0});
            EXPECT_EQ(Heard->Clicks, clicks) << isCard << names.size() << names.front();
        }
}

// On a slow machine, a frame takes a second, and both taps are handled after it. They must count as one.
TEST_F(ButtonTest, DoubleTapsCountOnceEvenInSlowFrames) {
    struct Opener : ZelObject {
        void Open() { Dialog->SetActive(true); }
        SceneObject* Dialog = nullptr;
    };
    const auto tapTwice = [&] {
        Wait(2);
        for (int tap = 0; tap < 2; ++tap) {
            Stage.UserInput.PressFinger(0, Stage.Pixel({0, 0}));
            Stage.UserInput.ReleaseFinger(0, Stage.Pixel({0, 0}));
        }
        for (int frame = 0; frame < 6; ++frame) Stage.Frame(1);
    };
    for (const bool isWindow : {false, true}) {
        MisclickGuard::SetOn(isWindow);
        MultiStateButton& buy = Load("", "FIRST_TAP");
        tapTwice();
        EXPECT_EQ(Heard->Clicks, 1) << "it would be paid twice";

        SceneObject& dialog = Load("").Object();
        const Ref<Listener> answer = Heard;
        dialog.SetName("Answer");
        dialog.Get<Widget>()->SetDepth(5);
        dialog.SetActive(false);
        const auto opener = New<Opener>();
        opener->Dialog = &dialog;
        buy.OnClicked.Add<&Opener::Open>(opener.Get());
        tapTwice();
        EXPECT_EQ(answer->Clicks, 0) << "nobody has seen it";
        dialog.SetActive(false);
        buy.Object().SetActive(false);
    }
    MisclickGuard::SetOn(false);
}

class HeldCounter : public Component {
    DESCRIBED(HeldCounter, Component)
    METHOD(OnHeld);
    DESCRIBED_END
public:
    void OnHeld(bool isHeld) { ++(isHeld ? Held : Released); }

    int Held = 0, Released = 0;
};
DESCRIBE(HeldCounter)

TEST_F(ButtonTest, RepeatsWhileHeldAndThenDoesNotClick) {
    MultiStateButton& button = Load(R"("PressedUpdateInterval": 0.25,)");
    auto& counter = button.Object().Add<HeldCounter>();
    button.m_ButtonPressedEvent.Add(counter, "OnHeld");
    Stage.Press({0, 0});
    Wait(1.05);
    Stage.Release({0, 0});
    EXPECT_EQ(std::tuple(counter.Held, counter.Released, Heard->Clicks), std::tuple(3, 1, 0))
        << "0.25 s are three steps of 0.105";
}

}  // namespace qd
