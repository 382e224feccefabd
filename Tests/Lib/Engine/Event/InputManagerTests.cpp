/*
 * Checks how raw touches, keys and wheel steps become named actions, and which listener gets them.
 * A manual clock, the shared input and a newly made input manager run in step, and listeners write
 * each action they are offered into one text, which the tests compare with the expected order. The
 * first part replays timed gestures at three frame rates; the others cover listeners that take,
 * lock, fail or disappear, presses on interface objects, and the schemes for a mouse. Listeners
 * have to be created after the input manager they belong to.
 */
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/KeyCode.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <cmath>
#include <gtest/gtest.h>

namespace qd {
namespace {

bool HasMouse() { return true; }

// Begins with fingers as the pointing device; a test that needs a mouse calls Begin again before
// it creates its listeners.
struct InputManagerTest : testing::Test {
    // Records all actions, but only takes one if the test says so.
    struct Listener : Disposable, IEvent {
        explicit Listener(std::string& log, std::string_view name = {}) : Told(log), Name(name) {
            InputManager::Inst().Register(this);
        }

        // Takes is compared after Does has run, because Does may change it during the call. An
        // empty Takes equals no action, so by default each action is passed on to the next
        // listener.
        bool OnInputChanged(ACTION_TYPE action) override {
            if (!Name.empty()) Told += Name + ":";
            (Told += ToText(action)) += ' ';
            if (Does) Does(action);
            return Takes == action;
        }

        void OnLockedUpdate() override { ++LockedFrames; }

        bool OnLockRemoved() override { return GivesLock; }

        // Refers to a text outside the listener, so that several of them write into the same one
        // and the order in which they are asked becomes visible.
        std::string& Told;
        std::string Name;
        std::optional<ACTION_TYPE> Takes;
        std::function<void(ACTION_TYPE)> Does;
        bool GivesLock = true;
        int LockedFrames = 0;
    };

    InputManagerTest() { Begin(Pointing::FINGERS); }

    // Lets go of what the test still holds and gives the old input manager two frames to handle
    // it, because the input is shared with later tests and would carry fingers or keys into them.
    ~InputManagerTest() override {
        UserInput.LoseFocus();
        Frames(2);
        InputManager::IsAnyDesktopPlatform.Clear();
        InputManager::RecreateSingleton();
        EndFrame();
    }

    // The answer about the platform and the kind of pointing are set before the new input manager
    // is initialised. Whatever was registered with the former one doesn't carry over.
    void Begin(Pointing pointing) {
        if (pointing == Pointing::MOUSE) InputManager::IsAnyDesktopPlatform.SetFunction<&HasMouse>();
        GameInputMap::Init(pointing);
        InputManager::RecreateSingleton();
        InputManager::Inst().Init();
    }

    void Frame(double seconds = 1.0 / 60) {
        Time.Advance(seconds);
        TimeManager::Update();
        UserInput.NextFrame();
        InputManager::Inst().Update();
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) Frame();
    }

    std::string TakeTold() { return std::exchange(Told, {}); }

    Clock::Manual Time;
    Input& UserInput = Input::Shared();
    std::string Told;
};

}  // namespace

// ---- Gestures ----

TEST_F(InputManagerTest, RecognizesTheSameGesturesAtEveryFrameRate) {
    // Touches as a device reports them, 100 times a second. Positions are in pixels. A drag begins after 32 pixels.
    struct Player {
        Input& UserInput;
        double Now;

        static Vector2 At(float x) { return {300 + x, 200}; }

        // Now is a multiple of 0.01 computed in floating point, so it is compared with a margin
        // far smaller than one report.
        bool Is(double time) const { return std::abs(Now - time) < 0.001; }

        bool IsIn(double from, double to) const { return Now > from + 0.001 && Now < to - 0.001; }

        // The press is checked before the release, so equal times give both within one report, as
        // in the tap within one frame.
        void Tap(int finger, double from, double to, float x = 0) {
            if (Is(from)) UserInput.PressFinger(finger, At(x));
            if (Is(to)) UserInput.ReleaseFinger(finger, At(x));
        }

        // Moves evenly between the two places. The first and last moments are left to the press
        // and the release, so no report contains a second event for the same finger.
        void Slide(int finger, double from, double to, float x, float toX) {
            if (Is(from)) UserInput.PressFinger(finger, At(x));
            if (IsIn(from, to))
                UserInput.MoveFinger(finger, At(x + (toX - x) * static_cast<float>((Now - from) / (to - from))));
            if (Is(to)) UserInput.ReleaseFinger(finger, At(toX));
        }
    };

    // Each input causes many actions. The test only records one for each input.
    static constexpr ACTION_TYPE HEARD[] = {ACTION_TYPE::Activate, ACTION_TYPE::Deactivate, ACTION_TYPE::Pan,
        ACTION_TYPE::Zoom, ACTION_TYPE::DefaultActionSelect, ACTION_TYPE::LassoSelectStart,
        ACTION_TYPE::SelectMultiMetaObjects, ACTION_TYPE::ModuleRotate};

    // An earlier test may have opened a window, on whose height the step depends.
    const float notch = Screen::Height() > 0 ? static_cast<float>(Screen::Height()) / 10 : 80;
    const struct {
        std::string_view Name;
        void (*Play)(Player p);
        std::string_view Actions;
        float Zoomed = 0;
    } ROWS[] = {
        {"a tap", [](Player p) { p.Tap(0, 0.1, 0.2); }, "Activate Deactivate "},
        {"a tap within one frame", [](Player p) { p.Tap(0, 0.1, 0.1); }, "Activate Deactivate "},
        {"a double tap",
            [](Player p) {
                // The second press comes 0.12 seconds after the first release and 5 pixels beside
                // it, which counts as a double tap. The next two rows show when it doesn't: 60
                // pixels away, or 0.4 seconds later.
                p.Tap(0, 0.1, 0.2);
                p.Tap(0, 0.32, 0.4, 5);
            },
            "Activate Deactivate LassoSelectStart Activate DefaultActionSelect Deactivate "},
        // clang-format off
        {"two taps at two places", [](Player p) { p.Tap(0, 0.1, 0.2); p.Tap(0, 0.32, 0.4, 60); }, "Activate Deactivate Activate Deactivate "},
        {"two slow taps", [](Player p) { p.Tap(0, 0.1, 0.2); p.Tap(0, 0.6, 0.72); }, "Activate Deactivate Activate Deactivate "},
        {"a hold", [](Player p) { p.Tap(0, 0.1, 0.8); }, "Activate SelectMultiMetaObjects Deactivate "},
        {"a trembling hold", [](Player p) { p.Tap(0, 0.1, 0.8); if (p.IsIn(0.1, 0.8)) p.UserInput.MoveFinger(0, p.At(std::sin(static_cast<float>(p.Now) * 200) * 4)); },
            // clang-format on
            "Activate Pan SelectMultiMetaObjects Pan Deactivate "},
        // clang-format off
        {"a drag", [](Player p) { p.Slide(0, 0.1, 0.8, 0, 200); }, "Activate Pan Deactivate "},
        {"a fling", [](Player p) { p.Slide(0, 0.1, 0.2, 0, 300); }, "Activate Pan Deactivate "},
        {"two quick drags", [](Player p) { p.Slide(0, 0.1, 0.2, 0, 200); p.Slide(0, 0.35, 0.45, 0, 200); }, "Activate Pan Deactivate Activate Pan Deactivate "},
        {"a pinch", [](Player p) { p.Slide(0, 0.1, 0.8, 0, -100); p.Slide(1, 0.1, 0.8, 100, 200); }, "ModuleRotate Activate Zoom Deactivate ", 200},
        {"a slow pinch", [](Player p) { p.Slide(0, 0.1, 0.9, 0, -3); p.Slide(1, 0.1, 0.9, 100, 103); }, "ModuleRotate Activate Zoom Deactivate ", 6},
        {"a second finger taps", [](Player p) { p.Tap(0, 0.1, 1); p.Tap(1, 0.24, 0.32, 90); }, "Activate ModuleRotate Activate Deactivate "},
        {"the second finger is exchanged for a far one", [](Player p) { p.Tap(0, 0.1, 1); p.Tap(1, 0.24, 0.4, 90); p.Tap(2, 0.48, 0.64, 600); },
            // clang-format on
            "Activate ModuleRotate Activate ModuleRotate Activate Deactivate "},
        {"the first finger is exchanged while the other moves",
            [](Player p) {
                // Finger 1 moves 100 pixels a second. It zooms while a second finger is down: 10
                // pixels from 0.2 to 0.3 with finger 0 and 30 pixels from 0.6 to 0.9 with finger
                // 2, 40 together. The jump from one partner to the other must not count as
                // zooming.
                p.Tap(0, 0.1, 0.3);
                p.Slide(1, 0.2, 0.9, 100, 170);
                p.Tap(2, 0.6, 1, -300);
            },
            "Activate ModuleRotate Activate Zoom Deactivate ModuleRotate Activate Zoom Deactivate ", 40},
        {"the focus is lost in a drag",
            [](Player p) {
                // Slide goes on moving and finally releases the finger after the focus is lost,
                // but the finger is forgotten by then, so neither another Pan nor a Deactivate may
                // follow.
                p.Slide(0, 0.1, 0.8, 0, 200);
                if (p.Is(0.4)) p.UserInput.LoseFocus();
            },
            "Activate Pan "},
        {"the focus is lost in a press, and a tap follows",
            [](Player p) {
                // The interrupted press ends without a Deactivate before the tap begins. A second
                // Activate directly after the first would not show, because repeated names are
                // merged.
                p.Tap(0, 0.1, 0.8);
                if (p.Is(0.2)) p.UserInput.LoseFocus();
                p.Tap(1, 0.3, 0.4);
            },
            "Activate Deactivate "},
        {"the wheel",
            [](Player p) {
                // The steps add up to 1 - 3 = -2 notches. In a window 800 pixels high a notch is
                // 80, which makes -160.
                if (p.Is(0.2)) p.UserInput.TurnWheel(1);
                if (p.Is(0.4)) p.UserInput.TurnWheel(-3);
            },
            "Zoom ", -2 * notch},
    };

    for (const int rate : {30, 60, 144})
        for (const auto& row : ROWS) {
            SCOPED_TRACE(testing::Message() << row.Name << " at " << rate);
            // Each row gets a new input manager, so no finger, lock or time of a former tap from
            // the row before can change its result.
            Begin(Pointing::FINGERS);
            std::string last;
            float zoomed = 0;
            auto listener = New<Listener>(Told);
            // Sums up the zoom before the filter. The shared text is emptied each time because
            // this test keeps its own shorter record in "last".
            listener->Does = [&](ACTION_TYPE action) {
                if (action == ACTION_TYPE::Zoom) zoomed += InputManager::Inst().ScaleDelta();
                Told.clear();
                if (std::ranges::find(HEARD, action) == std::end(HEARD)) return;
                // An action that is repeated in each frame is recorded only once.
                const std::string name = ToText(action) + " ";
                // The comparison respects capital letters, so "Deactivate " doesn't end with
                // "Activate ", and the press of a second tap is recorded as a new one.
                if (!last.ends_with(name)) last += name;
            };
            int told = 0;
            for (int frame = 1; frame < rate * 3 / 2; ++frame) {
                // Plays the reports that have become due, up to four before a frame at 30 frames a
                // second and sometimes none at 144. The 1.5 seconds of a row outlast its latest
                // event, at 1 second.
                for (; told * 0.01 <= static_cast<double>(frame) / rate; ++told) row.Play({UserInput, told * 0.01});
                Frame(1.0 / rate);
            }
            EXPECT_EQ(last, row.Actions);
            EXPECT_NEAR(zoomed, row.Zoomed, 5);
            // The listener's function refers to variables that end with this row, so it is
            // disposed before they are gone.
            listener->Dispose();
            Frame(1);
        }
}

// ---- Who gets an action ----

TEST_F(InputManagerTest, DragsWorkAfterAPinchWithAMissedEnd) {
    const auto listener = New<Listener>(Told);
    UserInput.PressFinger(1, {300, 200});
    UserInput.PressFinger(2, {400, 200});
    Frames(2);
    for (const float apart : {20.f, 40.f}) {
        UserInput.MoveFinger(1, {300 - apart, 200});
        UserInput.MoveFinger(2, {400 + apart, 200});
        Frame();
    }
    // Between two sessions, the frames don't handle any input.
    UserInput.ReleaseFinger(1, {260, 200});
    UserInput.ReleaseFinger(2, {440, 200});
    // The input forgets the released fingers while the input manager isn't updated, so it still
    // believes in a pinch. It has to notice this by itself when the next finger arrives.
    for (int i = 0; i < 4; ++i) UserInput.NextFrame();

    UserInput.PressFinger(1, {300, 200});
    Frames(2);
    TakeTold();
    // Moves 100 pixels, well beyond the 32 that begin a drag.
    UserInput.MoveFinger(1, {400, 200});
    Frame();
    EXPECT_NE(TakeTold().find("Pan"), std::string::npos);
}

TEST_F(InputManagerTest, KeysWorkAgainAfterAMissedRelease) {
    const auto listener = New<Listener>(Told);
    for (const int key : {int(KeyCode::RETURN), int('-')}) UserInput.AddKeyEvent({.Key = key});
    Frame();
    EXPECT_EQ(TakeTold(), "AcceptDialog ZoomMin ");
    // The release is swallowed by the frame below, so the input manager never sees it. It must
    // find out from the state of the keys, or Return would count as held and the zoom would go on.
    for (const int key : {int(KeyCode::RETURN), int('-')}) UserInput.AddKeyEvent({.IsDown = false, .Key = key});
    UserInput.NextFrame();  // between two sessions, the frames don't handle any input
    Frame();
    UserInput.AddKeyEvent({.Key = KeyCode::RETURN});
    Frame();
    EXPECT_EQ(TakeTold(), "AcceptDialog ") << "and nothing zooms any more";
}

TEST_F(InputManagerTest, OffersActionsUntilAListenerHandlesThem) {
    auto first = New<Listener>(Told, "1"), second = New<Listener>(Told, "2"), third = New<Listener>(Told, "3");
    Ref<Listener> late;
    second->Takes = ACTION_TYPE::GoBackDialog;
    // The new listener is added behind the third one while the list is being walked. It isn't
    // asked in this round, since the second listener takes the action before its turn.
    first->Does = [&](ACTION_TYPE) {  // adds another listener during the call
        if (!late) late = New<Listener>(Told, "late");
    };
    const auto press = [&](int key) {
        UserInput.AddKeyEvent({.Key = key});
        UserInput.AddKeyEvent({.IsDown = false, .Key = key});
        Frame();
        return TakeTold();
    };
    EXPECT_EQ(press(KeyCode::ESCAPE), "1:GoBackDialog 2:GoBackDialog ");
    // Removes the next listener in the middle of the round and no longer takes the action. The
    // round must skip the disposed one and go on to the late one.
    second->Does = [&](ACTION_TYPE) {
        third->Dispose();
        second->Takes.reset();
    };
    EXPECT_EQ(press(KeyCode::ESCAPE), "1:GoBackDialog 2:GoBackDialog late:GoBackDialog ");
    // A failing handler ends the round, so nobody behind it is asked. The next press shows that
    // the failed action was dropped, and the log has the error once.
    second->Does = [&](ACTION_TYPE) { throw Error("a handler fails"); };
    CapturedLog log;
    EXPECT_EQ(press(KeyCode::ESCAPE), "1:GoBackDialog 2:GoBackDialog ") << "what fails isn't done twice";
    EXPECT_EQ(press('x'), "");
    EXPECT_EQ(log.Lines(), "[ERROR] [InputManager] Input was not handled: a handler fails\n");
}

TEST_F(InputManagerTest, LocksInputToOneListener) {
    auto other = New<Listener>(Told, "other"), holder = New<Listener>(Told, "holder");
    holder->Takes = ACTION_TYPE::Activate;
    // Takes the lock while the first action is being offered. That round still reaches the other
    // listener, but the next action, Activate, goes to the owner of the lock alone, even though
    // the holder would take it.
    other->Does = [&](ACTION_TYPE action) {
        EXPECT_TRUE(action != ACTION_TYPE::StartAbilityCharge || InputManager::Inst().LockCurrent() == other.Get());
    };
    UserInput.PressFinger(0, {100, 100});
    Frame();
    EXPECT_EQ(TakeTold(), "other:StartAbilityCharge holder:StartAbilityCharge other:Activate ")
        << "locked while it was asked";
    // Succeeds because the present owner agrees to give the lock away. Once the holder refuses,
    // the same request from the other one fails and the lock stays where it is.
    EXPECT_TRUE(InputManager::Inst().SetLocked(holder.Get()));
    holder->GivesLock = false;
    EXPECT_FALSE(InputManager::Inst().SetLocked(other.Get()));
    Frames(3);
    EXPECT_EQ(holder->LockedFrames, 3);

    // If the listener that has the lock releases it during a press, nobody gets the rest of that press.
    InputManager::Inst().UnlockMe(holder.Get());
    UserInput.MoveFinger(0, {200, 100});
    Frame();
    EXPECT_EQ(TakeTold(), "");
    UserInput.ReleaseFinger(0, {200, 100});
    Frames(3);
    EXPECT_NE(TakeTold(), "");

    // Only the listener that has the lock is told that the window has lost the focus. When it is disposed, the others
    // get input again.
    EXPECT_TRUE(InputManager::Inst().SetLocked(holder.Get()));
    UserInput.PressFinger(0, {100, 100});
    Frames(2);
    TakeTold();
    UserInput.LoseFocus();
    Frames(2);
    EXPECT_EQ(TakeTold().find("other"), std::string::npos);
    holder->Dispose();
    // Without this, the listener would lock the input again at its next StartAbilityCharge.
    other->Does = nullptr;
    UserInput.PressFinger(0, {500, 100});
    Frame();
    EXPECT_EQ(TakeTold(), "other:StartAbilityCharge other:Activate ");
}

// Handles actions for its object, and closes its dialog when it is pressed.
class DialogItem : public Component, public IEvent {
    DESCRIBED(DialogItem, Component)
    METHOD(OnPress);
    DESCRIBED_END
public:
    // Destroys the dialog, and this item with it, while the press is still being handled. It has
    // to stay the last step, since the members are gone afterwards.
    void OnPress(bool isDown) {
        if (isDown && Closes) Object().Parent()->DestroyNow();
    }

    // Writes the action first and then returns whether it is the one that this item takes.
    bool OnInputChanged(ACTION_TYPE action) override {
        return (*Log += "item:") += ToText(action) + " ", action == ACTION_TYPE::EndAbilityCharge;
    }

    std::string* Log = nullptr;
    bool Closes = false;
};
DESCRIBE(DialogItem)

TEST_F(InputManagerTest, PressesOnTheInterfaceDoNotReachTheMap) {
    InterfaceStage stage;
    SceneObject& dialog = stage.Add("Dialog", {0, 0}, {10, 10});
    DialogItem* items[2];
    for (int i = 0; i < 2; ++i) {
        SceneObject& object = stage.Add("Item", {i * 200, 0}, {100, 100}, &dialog);
        object.Add<HitArea>();
        items[i] = &object.Add<DialogItem>();
        items[i]->Log = &Told;
        InputManager::Inst().RegisterWidgetForActions(items[i]);
    }
    auto map = New<Listener>(Told, "map");
    // Replaces the fixture's own Frame, because the stage has an input of its own. The stage comes
    // first, so that the interface has handled a press before the input manager decides who gets
    // its actions.
    const auto frames = [&](int count) {
        for (int i = 0; i < count; ++i) {
            stage.Frame();
            TimeManager::Update();
            InputManager::Inst().Update(stage.UserInput);
        }
        return TakeTold();
    };
    stage.UserInput.PressFinger(1, stage.Pixel({0, 0}));
    // A press on the first item is told to that item alone; neither the second one nor the map
    // hears of it.
    EXPECT_EQ(frames(1), "item:StartAbilityCharge item:Activate ");
    stage.UserInput.AddKeyEvent({.Key = KeyCode::ESCAPE});
    // A key isn't part of the press: the item under the finger is asked first for both actions,
    // and as it takes neither, the map gets them too.
    EXPECT_EQ(frames(1), "item:GoBackDialog item:Exit map:GoBackDialog map:Exit ");
    stage.UserInput.AddKeyEvent({.IsDown = false, .Key = KeyCode::ESCAPE});
    frames(1);

    // A second finger on the map has no effect, even if it is lifted first.
    stage.UserInput.PressFinger(2, stage.Pixel({-400, 0}));
    EXPECT_EQ(frames(1).find("map"), std::string::npos);
    stage.UserInput.ReleaseFinger(2, stage.Pixel({-400, 0}));
    frames(3);
    stage.UserInput.MoveFinger(1, stage.Pixel({20, 0}));
    EXPECT_EQ(frames(1).find("map"), std::string::npos);
    stage.UserInput.ReleaseFinger(1, stage.Pixel({20, 0}));
    // The item takes this action, so nothing else of the release is offered to anyone.
    EXPECT_EQ(frames(3), "item:EndAbilityCharge ");

    // The dialog closes itself while it handles a press. The map mustn't get the rest of that press.
    items[1]->Closes = true;
    stage.UserInput.PressFinger(1, stage.Pixel({200, 0}));
    frames(2);
    stage.UserInput.ReleaseFinger(1, stage.Pixel({200, 0}));
    EXPECT_EQ(frames(3), "");
    // The map gets input again with the first new press after the dialog has closed.
    stage.UserInput.PressFinger(1, stage.Pixel({-400, 0}));
    EXPECT_EQ(frames(1), "map:StartAbilityCharge map:Activate ");
}

// ---- Schemes ----

TEST_F(InputManagerTest, AppliesTheControlSchemesForAMouse) {
    Begin(Pointing::MOUSE);
    auto listener = New<Listener>(Told);

    // Rows without a key compare what the release of the left button causes. The order of the rows
    // matters: the last one asks for a scheme that is refused, so it depends on Web_Mobile from
    // the row before it.
    const struct {
        Scheme Id;
        int Held;
        int Key;
        std::string_view Actions;
    } ROWS[] = {
        {Scheme::Web_FB, 0, 0,
            "EndAbilityCharge SelectCombatCard SelectShipIndividual SetAttackTarget OpenSpaceMoveSelectedShipsToPosition "
            "DragRectSelectionEnd ModuleDrop Select Deactivate "},
        {Scheme::Web_RTS, KeyCode::LEFT_SHIFT, 0,
            "EndAbilityCharge SelectCombatCard DragRectSelectionEnd SelectShipToggle SelectShipIndividual ModuleDrop Select Deactivate "},
        {Scheme::Web_FB, 0, '3', "SelectGroupFromNumber SelectFleetTab "},
        {Scheme::Web_FB, KeyCode::LEFT_CONTROL, '3', "SetSelectionAsGroup SelectGroupFromNumber SelectFleetTab "},
        {Scheme::Web_Mobile, KeyCode::LEFT_CONTROL, '3', "SelectFleetTab "},
        {Scheme::Mobile_Tap, 0, '3', "SelectFleetTab "},  // this device doesn't have that scheme, so nothing changes
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Actions);
        InputMap::SetSchemeFromId(row.Id);
        const bool hasShift = row.Held == KeyCode::LEFT_SHIFT, hasControl = row.Held == KeyCode::LEFT_CONTROL;
        if (row.Held) UserInput.AddKeyEvent({.Key = row.Held, .HasShift = hasShift, .HasControl = hasControl});
        if (!row.Key) UserInput.PressButton(MouseButton::LEFT, {10, 10});
        Frames(2);
        // Drops what the held key and the press of the button have caused, so that only the
        // following step is compared.
        TakeTold();
        if (!row.Key) UserInput.ReleaseButton(MouseButton::LEFT, {10, 10});
        // Sends the key three times without a release, as a held key repeats itself. The actions
        // must still be told once.
        for (int i = 0; i < 3 && row.Key; ++i)
            UserInput.AddKeyEvent({.Key = row.Key, .HasShift = hasShift, .HasControl = hasControl});
        Frames(2);
        EXPECT_EQ(TakeTold(), row.Actions);
        EXPECT_TRUE(!row.Key || InputManager::Inst().LastNumKey() == 3);
        // Lets go of the held keys, which would otherwise change the actions of the next row, and
        // waits a second.
        UserInput.LoseFocus();
        Frames(60);
    }
    // A key pressed together with the command key belongs to the system, so its release must stay
    // without an action even though the command key is no longer reported then.
    for (const bool isForSystem : {false, true}) {
        UserInput.AddKeyEvent({.Key = 'q', .HasCommand = isForSystem});
        Frames(2);
        TakeTold();
        UserInput.AddKeyEvent({.IsDown = false, .Key = 'q'});
        Frames(2);
        EXPECT_EQ(TakeTold(), isForSystem ? "" : "SelectContextButton1Up ");
    }
}

TEST_F(InputManagerTest, ReportsInputHintsAndIdleTime) {
    Context::Init();
    InputManager::Inst().WriteControlSchemeContext();
    // The raw values are references to other entries, so the text for an attack leads through the
    // configured one to the text for a move. Reading them raw checks the links and not what they
    // lead to.
    EXPECT_EQ(Context::Root().GetRawValue("input.attackText").Text(), "[/input.attackConfigText]");
    EXPECT_EQ(Context::Root().GetRawValue("input.attackConfigText").Text(), "[/input.moveText]");
    UserInput.AddKeyEvent({.Key = 'a'});
    Frame();
    const int64_t then = Clock::UnixMilliseconds();
    Time.Advance(90);
    UserInput.MoveMouse({5, 5});
    Frame();
    // Moving the mouse alone doesn't count as input: the idle time goes on from the key and the
    // time of the last input stays the same. The frame adds 1/60 second to the 90, which the
    // margin allows.
    EXPECT_NEAR(InputManager::Inst().IdleTime(), 90, 0.1);
    EXPECT_EQ(InputManager::Inst().LastInputTimeUTC(), then);
    // The plus signs turn both lambdas into pointers to functions, so they have one type and fit
    // into one list. Typed text and the wheel do count as input and set the idle time back to 0.
    for (const auto& act :
        {+[](Input& input) { input.Type("a tablet's word"); }, +[](Input& input) { input.TurnWheel(1); }}) {
        Time.Advance(90);
        act(UserInput);
        Frame();
        EXPECT_NEAR(InputManager::Inst().IdleTime(), 0, 0.1);
    }
}

}  // namespace qd
