/*
 * Drives the context menu on a stage with loaded menu data and checks which buttons appear, what
 * pressing them reports and what the information panel shows. The fixture loads the data and the
 * dialog, waits for both callbacks, and prepares a target whose tag, state and values the tests
 * change. A test changes the target, lets some frames pass and then compares what is visible,
 * often as a text. Further tests check that the content's names are known to the code, and that
 * the layout stays on the screen for a grid of positions.
 */
#include "Game/Controllers/ObjectController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/ContextMenu/RoomForMenu.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/TypeInfo.h"
#include "Tests/Support/DialogStage.h"
#include <random>

namespace qd {
namespace {

// Stands for an object in the world. The menu asks it for a tag and a state, which together select
// the buttons, and tests just assign the two fields. The returned state is a view into State, so
// it's valid only until State is assigned again.
struct MenuTarget : ObjectController {
    explicit MenuTarget(std::string_view path) { SetContext(path); }

    std::string GetContextMenuTag() const override { return Tag; }

    std::string_view GetCurrentContextMenuState() const override { return State; }

    std::string Tag = "Outpost", State = "normal";
};

int FlagIsOn(int) { return 1; }

struct ContextMenuTest : testing::Test {
    ContextMenuTest() {
        RegisterExpressions();
        doors::RootView::FeatureState.SetFunction<&FlagIsOn>();
        DataManager::Inst().Load<&Holder::OnLoaded>("UIAssets/ContextMenu/ContextMenuData.asset", Descriptor.Get());
        EXPECT_TRUE(UIManager::Inst().QueueDialog("ContextMenu", "UIAssets/ContextMenu/ContextMenu.template",
            DialogLoadCall::Make<&Holder::OnDialog>(Descriptor.Get()), 110, 1));
        // Both requests above answer through callbacks on Descriptor. The frames let them finish,
        // and the check below stops the test before a missing menu or record is used.
        Stage.Frames();
        Menu = Descriptor->Menu;
        if (!Menu || !Descriptor->Record) throw std::runtime_error("There is no menu. " + Stage.Log.Lines());
        Menu->Init(*Descriptor->Record);
        ContextMenuController::OnContextMenuClick.Add<&Holder::OnClick>(Descriptor.Get());
        Target->Node().SetItem("type.name", "Bridge");
        Target->Node().SetItem("currentState", 1);  // an outpost that belongs to others, outside of a battle
        Target->Node().SetItem("currentAllianceInfo.id", "7");
        Target->Node().SetItem("battle.state", "none");
        Context::Root().SetItem("instances.base.BaseAlliance.allianceId", "0");
    }

    // FeatureState is static and would keep FlagIsOn for later tests.
    ~ContextMenuTest() override {
        doors::RootView::FeatureState.Clear();
        Target->Dispose();
    }

    void Open() {
        Menu->Show();
        Menu->SetController(*Target);
        Stage.Frames(3);
    }

    // Returns the visible buttons as a text such as "0 Info, 2 Build off".
    std::string Buttons() const {
        std::string text;
        for (const ContextMenuButton* button : Menu->ShownButtons()) {
            if (!button->Object().IsActiveInHierarchy()) continue;
            // The number in the text is the button's order from the menu's table, not its position
            // in the list, so a gap stays visible when a button is hidden. Each shown type needs
            // an entry there, since the result is used at once.
            const auto look = std::ranges::find(
                Menu->m_ButtonLooks, button->ButtonType(), &ContextMenuButton::Look::ButtonType);
            text += (text.empty() ? "" : ", ") + std::to_string(look->Order) + " "
                + std::string(EnumName(button->ButtonType())) + (button->IsEnabled() ? "" : " off");
        }
        return text;
    }

    // Counts the buttons that wait in the pool. While the menu is hidden, all of them must be
    // there.
    size_t Idle() const { return Menu->ContextButtonPool->Children().size(); }

    struct Holder : ZelObject {
        void OnLoaded(Ref<ZelObject> record) { Record = dynamic_cast<MobileContextMenuParams*>(record.Get()); }

        void OnDialog(SceneObject* dialog) { Menu = dialog ? dialog->Get<ContextMenuController>() : nullptr; }

        void OnClick(ObjectController*, ContextButton button) { Clicked += std::string(EnumName(button)) + " "; }

        Ref<MobileContextMenuParams> Record;
        ContextMenuController* Menu = nullptr;
        std::string Clicked;
    };

    // Members are destroyed in reverse order, so the stage is declared first and outlives the
    // target and the receiver of the callbacks.
    DialogStage Stage{512, 384};
    const Ref<Holder> Descriptor = New<Holder>();
    const Ref<MenuTarget> Target = New<MenuTarget>("thing");
    ContextMenuController* Menu = nullptr;
};

}  // namespace

// Walks at random through the states of each kind of target. What an open menu shows after a
// change must equal what a newly opened menu shows for the same state, so nothing may remain from
// the state before.
TEST_F(ContextMenuTest, ButtonsDoNotDependOnThePreviousMenu) {
    const size_t all = Idle();
    // The fixed seed gives the same walk on each run, so a failure can be repeated.
    std::mt19937 random(5);
    for (const auto& entry : Descriptor->Record->BaseData)
        for (const std::string_view tag : Split(entry.Name, ' ')) {
            std::vector<std::string> states;
            // A state may come from another entry than that of the tag, so all entries are
            // searched. A name counts only if the lookup for this tag ends at exactly this state.
            for (const auto& other : Descriptor->Record->BaseData)
                for (const auto& state : other.States)
                    for (const std::string_view name : Split(state.State, ' '))
                        if (Descriptor->Record->GetDataForState(tag, name) == &state) states.emplace_back(name);
            Target->Tag = tag;
            Target->State = states[0];
            Open();
            for (size_t step = 0; step < 2 * states.size(); ++step) {
                Target->State = states[random() % states.size()];
                Target->TriggerContextMenuStateChange();
                Stage.Frames(1);
                const std::string shown = Buttons();
                std::set<int> places;
                // The insertion reports false for a place that is already taken. Inactive buttons
                // are passed over before they are inserted.
                for (const ContextMenuButton* button : Menu->ShownButtons())
                    EXPECT_TRUE(!button->Object().IsActiveInHierarchy()
                        || places.insert(static_cast<int>(button->Object().LocalPosition().x)).second)
                        << tag << " " << Target->State << ": two buttons share a place: " << shown;
                Menu->Hide();
                ASSERT_EQ(Idle(), all) << "a hidden menu must give back all its buttons";
                Open();
                ASSERT_EQ(shown, Buttons()) << tag << " " << Target->State;
            }
            Menu->Hide();
        }
    EXPECT_EQ(Stage.Log.Lines().find("context button"), std::string::npos) << Stage.Log.Lines();
}

TEST_F(ContextMenuTest, ConditionsHideAndDisableButtons) {
    // Changes the loaded record in place, because the fixture has already initialised the menu
    // with it.
    auto& state = const_cast<MobileContextMenuParams::ModuleStateStruct&>(
        *Descriptor->Record->GetDataForState("Outpost", "normal"));
    state.DynamicButtons = {{.Type = "Upgrade",
        .UpdateStates = {{.Action = "hide", .Cause = NamedCondition("[health]<=['0.1']"), .Reason = ""},
            {.Action = "disable", .Cause = NamedCondition("[health]<=['0.5']"), .Reason = "It is damaged."}}}};
    Target->Node().SetItem("health", 1.0f);
    Open();
    EXPECT_EQ(Buttons(), "0 Info, 1 Upgrade, 2 Construct");
    EXPECT_FALSE(Menu->InfoPanel->IsOpen());

    // Upgrade is hidden up to 0.1 and disabled up to 0.5. At 0.05 both conditions hold, and hiding
    // wins. The health falls and rises again, so the button must also come back, and the panel
    // must be open just while the button is disabled.
    const struct {
        float Health;
        const char* Buttons;
        bool IsOpen;
    } ROWS[] = {{0.4f, "0 Info, 1 Upgrade off, 2 Construct", true}, {0.05f, "0 Info, 2 Construct", false},
        {0.3f, "0 Info, 1 Upgrade off, 2 Construct", true}, {1, "0 Info, 1 Upgrade, 2 Construct", false}};

    for (const auto& row : ROWS) {
        Target->Node().SetItem("health", row.Health);
        Stage.Frames(3);
        EXPECT_EQ(Buttons(), row.Buttons) << row.Health;
        EXPECT_EQ(Menu->InfoPanel->IsOpen(), row.IsOpen) << row.Health;
    }
}

TEST_F(ContextMenuTest, ReportsPressedButtonsAndClosesAfterSome) {
    Target->State = "accel";
    Open();
    // Returns right after the first tap, since the tap may change the list that the loop goes
    // through.
    const auto press = [&](ContextButton type) {
        for (ContextMenuButton* button : Menu->ShownButtons())
            if (button->ButtonType() == type)
                return Stage.Stage.Tap(button->mButton->Object().Get<Widget>()->WorldRect().Center()), Stage.Frames(3);
        ADD_FAILURE() << "there is no button " << EnumName(type);
    };
    press(ContextButton::Instant);
    press(ContextButton::Cancel);
    EXPECT_EQ(std::exchange(Descriptor->Clicked, {}), "Instant Cancel ");
    EXPECT_EQ(Menu->CurrentContextTarget(), Target.Get()) << "the menu must stay open until the work has ended";

    // If the player closes the information, it stays closed for all targets.
    press(ContextButton::Info);
    EXPECT_FALSE(Menu->InfoPanel->IsOpen());
    Target->State = "normal";
    Target->TriggerContextMenuStateChange();
    Stage.Frames(20);
    press(ContextButton::Info);
    Menu->Hide();
    Open();
    EXPECT_TRUE(Menu->InfoPanel->IsOpen());

    // Requests to ignore a button are counted: two were made and one was withdrawn, so the press
    // is still ignored. Only the second withdrawal lets it through, and this press then closes the
    // menu.
    for (const bool isIgnored : {true, true, false}) Menu->SetButtonActionIgnored(ContextButton::Upgrade, isIgnored);
    press(ContextButton::Upgrade);
    EXPECT_EQ(Descriptor->Clicked, "");
    Menu->SetButtonActionIgnored(ContextButton::Upgrade, false);
    press(ContextButton::Upgrade);
    EXPECT_EQ(Descriptor->Clicked, "Upgrade ");
    EXPECT_EQ(Menu->CurrentContextTarget(), nullptr);
}

TEST_F(ContextMenuTest, ShowsUpToFourItemsOfAFleetsLoot) {
    Target->Tag = "Ivra";
    // Collects the paths of the item types on the panel. The first 12 characters, "/lootTables.",
    // are cut off.
    const auto shown = [&] {
        std::string items;
        for (const auto* item : Menu->InfoPanel->Object().GetAllInSubtree<ContextPathComponent>())
            if (item->Path().starts_with("/lootTables") && item->Path().ends_with(".type"))
                items += item->Path().substr(12) + " ";
        return items;
    };
    Open();
    EXPECT_FALSE(Menu->InfoPanel->IsPanelVisible(*Menu->m_PanelLoot)) << "the panel must be hidden if there is no loot";
    const auto list = Context::Root().Get<ContextList>("lootTables.Patrol.items");
    const auto add = [&](const char* type, int from, int to) {
        const auto entry = New<ContextMap>();
        entry->SetItem("type.type", type);
        entry->SetItem("type.tag", "Weapon");
        entry->SetItem("minVersion", from);
        entry->SetItem("maxVersion", to);
        list->SetItem("NEW", entry);
    };
    // This entry at index 0 ends at version 0 and is left out. Of the five guns at 1 to 5, only
    // four are shown, so the result is 1 to 4.
    add("Old", 0, 0);
    for (int i = 0; i < 5; ++i) add("Gun", 0, 9);  // the server requires the version 1
    Target->Node().SetItem("fleetTemplate.generalLoot", "Patrol");
    Menu->Hide();
    Open();
    ASSERT_TRUE(Menu->InfoPanel->IsPanelVisible(*Menu->m_PanelLoot));
    Menu->InfoPanel->Toggle();
    Stage.Frames(40);
    EXPECT_EQ(shown(), "Patrol.items.1.type Patrol.items.2.type Patrol.items.3.type Patrol.items.4.type ");
}

TEST_F(ContextMenuTest, TappingLootOpensItsDetails) {
    Target->Tag = "Ivra";
    const auto entry = New<ContextMap>();
    for (const auto& [key, value] : {std::pair{"type.type", "CMD_X"}, {"type.tag", "FleetCommander"}})
        entry->SetItem(key, value);
    Context::Root().Get<ContextList>("lootTables.Patrol.items")->SetItem("NEW", entry);
    Target->Node().SetItem("fleetTemplate.generalLoot", "Patrol");
    Open();
    // The panel must be open and at rest before the tap, because the tap goes to the place where
    // the item is at that moment.
    Menu->InfoPanel->Toggle();
    Stage.Frames(40);
    Stage.Stage.Tap(Menu->m_PanelLoot->Object().FindChild("Item1")->Get<Widget>()->WorldRect().Center());
    EXPECT_TRUE(UIManager::Inst().DialogPackageWithTagExists("InFront_0")) << Stage.Log.Lines();
}

TEST_F(ContextMenuTest, MarksRecommendedButtons) {
    const auto marked = [&] {
        std::string kinds;
        for (const ContextMenuButton* button : Menu->ShownButtons())
            if (button->ScriptTriggerBreadcrumb->IsActive()) kinds += EnumName(button->ButtonType());
        return kinds;
    };
    Context& root = Context::Root();
    for (const auto& [item, kind] : {std::pair{"Tower", "Module"}, {"Gun", "Weapon"}})
        root.SetItem(std::string("objects.") + item + ".tag", kind);
    Target->Node().SetItem("type.tag", "Outpost");
    Target->Node().SetItem("type.upgradesTo.type", "BridgeB");

    // A mission target goes before the recommendation of the queue: Tower leads to Construct
    // although the queue says upgrade, and BridgeB, to which the target upgrades, leads to Upgrade
    // although the queue says build.
    static constexpr struct {
        const char *Mission, *Queue, *Marked;
    } ROWS[] = {{"", "", ""}, {"", "upgrade", "Upgrade"}, {"Tower", "upgrade", "Construct"},
        {"BridgeB", "build", "Upgrade"}, {"Gun", "build", "Construct"}};

    for (const auto& row : ROWS) {
        root.SetItem("hud.missionTarget", row.Mission);
        Target->Node().SetItem("queueRecommendation", row.Queue);
        Open();
        EXPECT_EQ(marked(), row.Marked) << row.Mission << " " << row.Queue;
        Menu->Hide();
    }
}

// The keys 60 to 63 press the four buttons of the menu. None of them may spend coins.
TEST_F(ContextMenuTest, KeysNeverSpendCoins) {
    Target->State = "accel";
    Open();
    for (const int cost : {5, 0}) {
        Target->Node().SetItem("activeProcess.instCost", cost);
        Stage.Frames(2);
        // The key 61 belongs to Instant in this state. It's refused at a cost of 5 and accepted at
        // 0, so exactly one click is reported. The key 64 lies past the fourth button.
        EXPECT_EQ(Menu->TriggerContextMenuFromKey(61), cost == 0);
        EXPECT_FALSE(Menu->TriggerContextMenuFromKey(64));
    }
    EXPECT_EQ(Descriptor->Clicked, "Instant ");
}

// A button that isn't in the content, or whose condition is unknown, could never appear.
TEST_F(ContextMenuTest, ContentNamesOnlyKnownButtonsAndConditions) {
    using enum ContextButton;
    // buttons that the menu itself handles, that send a message to the server, or that are only there at times
    constexpr ContextButton ELSEWHERE[] = {Info, Instant, Upgrade, Cancel, Dispose, Bank, Bank_All, Bank_Ore,
        Bank_Helium3, Repair_All, Repair, Alliance, Alliance_Help, Craft, Warp, Jump};
    // An empty name means that there is no condition. Any other name must equal that of a row in
    // one of the two tables.
    const auto isKnown = [](const std::string& condition) {
        const auto isIt = [&](const auto& row) { return row.Name == condition; };
        return condition.empty() || std::ranges::any_of(CONDITION_TABLE, isIt)
            || std::ranges::any_of(CONDITION_FUNCTIONS, isIt);
    };
    for (const auto& menu : Descriptor->Record->BaseData)
        for (const auto& state : menu.States) {
            for (const std::string& name : state.Buttons) {
                ContextButton button{};
                ASSERT_TRUE(EnumValue(name, button)) << menu.Name << " has an unknown button: " << name;
                // Two lists of actions can be asked directly. Buttons that are handled in other
                // places are named in ELSEWHERE, so a new one of this sort must be added there.
                const bool isDone = MenuActionList::HasRow(button) || EmptySpaceActions::Find(button)
                    || std::ranges::find(ELSEWHERE, button) != std::end(ELSEWHERE);
                EXPECT_TRUE(isDone) << "no code handles the button " << name << " of " << menu.Name;
            }
            for (const auto& button : state.DynamicButtons)
                for (const auto& cause : button.UpdateStates)
                    EXPECT_TRUE(isKnown(cause.Cause.Name()))
                        << menu.Name << " has an unknown condition: " << cause.Cause.Name();
        }
    for (const auto& button : Descriptor->Record->ButtonStates)
        for (const auto& reason : button.DisabledStates)
            EXPECT_TRUE(isKnown(reason.State.Name()))
                << button.ButtonType << " has an unknown condition: " << reason.State.Name();
}

// A menu with a long name and much information must fit on the screen, even if its object is at the edge.
TEST(RoomForMenu, KeepsTheMenuOnTheScreen) {
    constexpr float STEP = 40;
    const Vector2 half(512, 384), thing(80, 50);
    const Rect screen = Rect::Between(-half, half);
    const RoomForMenu room{.Menu = {.HalfName = 150, .Reach = {140, 240}, .Information = 170, .HalfScreen = half},
        .Obstacles = {},
        .Routes = {}};
    std::string beside;
    // Tries five directions, with the object's centre on a grid over the screen. Steps of 40 give
    // 26 by 20 positions, and the first one is in a corner, where the object itself is partly
    // outside.
    for (const auto& [right, up] :
        {std::pair(0, 0), std::pair(1, 0), std::pair(-1, 0), std::pair(0, 1), std::pair(0, -1)})
        for (float x = -half.x; x <= half.x; x += STEP)
            for (float y = -half.y; y <= half.y; y += STEP) {
                const Rect target = Rect::Between(Vector2(x, y) - thing, Vector2(x, y) + thing);
                // An area lies on the screen if two opposite corners do. Failures are collected as
                // a text, so that one run lists all positions that don't fit.
                for (const Rect& area : room.AreasOf(room.NameAndButtonsAt({right, up, 0}, target)))
                    if (!screen.Contains(area.Min()) || !screen.Contains(area.Max()))
                        beside += fmt::format("{} {}: {:.0f} {:.0f}\n", right, up, x, y);
            }
    EXPECT_EQ(beside, "");
}

}  // namespace qd
