/*
 * Checks which widget lies under a point, which notices a gesture causes and in what order, and
 * how often a click is counted. Listeners write what they are told into one shared string, which
 * the tests compare with the expected text, so a missing, extra or misplaced notice fails. A
 * listener can also close its dialog in the middle of a gesture. The notices, the input locks and
 * the pointer outlive a stage, so the tests reset the notices and locks between their rows.
 */
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// Collects entries such as "a down, " in the order of the calls. It is cleared after the setup and
// before the gesture.
static std::string sNotices;
static std::string_view sActsOn;  // when this is recorded, the listener closes its dialog

// Records what its object is told.
class PointerListener : public Component {
    DESCRIBED(PointerListener, Component)
    METHOD(OnPress);
    METHOD(OnClick);
    METHOD(OnDoubleClick);
    METHOD(OnHover);
    METHOD(OnTooltip);
    DESCRIBED_END
public:
    void OnPress(bool isDown) { Note(isDown ? "down" : "up"); }

    void OnClick() { Note("click"); }

    void OnDoubleClick() { Note("double"); }

    void OnHover(bool isOver) { Note(isOver ? "over" : "out"); }

    void OnTooltip(bool isShown) { Note(isShown ? "tip" : "no tip"); }
protected:
    // Writes the notice first, so that the one that closes the dialog is still recorded.
    void Note(std::string_view notice) {
        sNotices += Object().Name() + " " + std::string(notice) + ", ";
        if (std::string_view(notice) != sActsOn) return;
        // Cleared before the dialog goes, so that one setting closes one dialog and later notices
        // of the same kind do nothing.
        sActsOn = {};
        Object().Parent()->Destroy();
    }
};
DESCRIBE(PointerListener)

class DragListener : public PointerListener {
    DESCRIBED(DragListener, PointerListener)
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    METHOD(OnScroll);
    DESCRIBED_END
public:
    void OnStartDrag() { Note("drag"); }

    // Writes the movement since the previous step, not since the press.
    void OnDrag() { Note(ToText(Pointer::Shared().Movement().x)); }

    void OnEndDrag() { Note("drop"); }

    void OnScroll(float notches) { Note("wheel " + ToText(notches)); }
};
DESCRIBE(DragListener)

class CarryListener : public DragListener {
    // Only OnStartDrag is declared anew and listed again. The other handlers come from the base
    // classes, as the expected "c down" and "c 18" show.
    DESCRIBED(CarryListener, DragListener)
    METHOD(OnStartDrag);
    DESCRIBED_END
public:
    // Stays silent until the pointer allows carrying away, so a short slip leaves no notice of a
    // drag.
    void OnStartDrag() {
        if (Pointer::Shared().CanDragAway()) Note("carry");
    }
};
DESCRIBE(CarryListener)

template <class T> static SceneObject& AddListener(InterfaceStage& stage, std::string_view name, const Vector2& place,
    const Vector2& size, SceneObject* parent = nullptr) {
    SceneObject& object = stage.Add(name, place, size, parent);
    // Without a hit area the pointer couldn't find the object. Its size isn't set here, so the
    // area is as large as the widget.
    object.Add<HitArea>();
    object.Add<T>();
    return object;
}

// The boxes A and B overlap at the tested point. B comes later in the object tree, and has a panel of its own.
TEST(Pointer, HitsTheFrontmostWidgetThatIsOn) {
    // Holds references into the stage of one row, so it must not outlive that row.
    struct Boxes {
        SceneObject &Root, &A, &PanelOfB, &B;
    };

    // Each row changes the same starting scene, in which B wins, and names what is found at (10,
    // 10). For example, a hit area of 4x4 reaches only 2 units from the middle, so the point
    // misses B and falls through to A. In the last two rows the root is the usable object, and the
    // lock applies only below the required parent: with A as that parent B is still hit, with B's
    // panel B is locked and A is hit.
    const struct {
        std::string_view What;
        void (*Prepare)(Boxes& boxes);
        std::string_view Hit;
    } ROWS[] = {
        // clang-format off
        {"the later one", [](Boxes&) {}, "B"},
        {"the panel's depth counts first", [](Boxes& b) { b.PanelOfB.Get<Panel>()->SetDepth(-1); b.B.Get<Widget>()->SetDepth(9); }, "A"},
        {"clipped parts don't count", [](Boxes& b) { b.PanelOfB.Get<Panel>()->SetClipRegion({100, 0}, {50, 50}); b.PanelOfB.Get<Panel>()->SetClipping(true); }, "A"},
        {"nor what is off", [](Boxes& b) { b.B.Get<HitArea>()->SetEnabled(false); }, "A"},
        {"nor what can't be seen", [](Boxes& b) { b.PanelOfB.Get<Panel>()->SetAlpha(0); }, "A"},
        {"nor what was told to go", [](Boxes& b) { b.PanelOfB.Destroy(); }, "A"},
        {"an area of its own size", [](Boxes& b) { b.B.Get<HitArea>()->SetSize({4, 4, 0}); }, "A"},
        {"a lock leaves nothing", [](Boxes&) { InputLock::LockUIInput = true; }, ""},
        {"but what has the tag", [](Boxes& b) { InputLock::LockUIInput = true; b.A.SetTag("IgnoreTutorialLock"); }, "A"},
        {"only the usable one", [](Boxes& b) { InputLock::AddInputLockObject(b.A); }, "A"},
        // clang-format on
        {"one of two scripts lets it go",
            [](Boxes& b) {
                // Two additions and one removal leave A usable and B locked, so the additions are
                // counted for each object.
                for (int i = 0; i < 2; ++i) InputLock::AddInputLockObject(b.A);
                InputLock::RemoveInputLockObject(b.A);
            },
            "A"},
        // clang-format off
        {"both let it go", [](Boxes& b) { InputLock::AddInputLockObject(b.A); InputLock::RemoveInputLockObject(b.A); }, "B"},
        {"usable, but gone: still locked", [](Boxes& b) { SceneObject& c = *New<SceneObject>("C", &b.Root); InputLock::AddInputLockObject(c); c.DestroyNow(); }, ""},
        {"outside of the lock's parents", [](Boxes& b) { InputLock::AddInputLockObject(b.Root); InputLock::AddLockInputRequiredParent(b.A); }, "B"},
        {"inside of one", [](Boxes& b) { InputLock::AddInputLockObject(b.Root); InputLock::AddLockInputRequiredParent(b.PanelOfB); }, "A"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.What);
        InterfaceStage stage;
        SceneObject& a = AddListener<PointerListener>(stage, "A", {0, 0}, {60, 60});
        SceneObject& panel = *New<SceneObject>("Panel", stage.Root.Get());
        panel.Add<Panel>();
        Boxes boxes{*stage.Root, a, panel, AddListener<PointerListener>(stage, "B", {0, 0}, {60, 60}, &panel)};
        row.Prepare(boxes);
        // The point is inside both boxes, which reach 30 units from the middle.
        const HitArea* hit = HitArea::FindAt({10, 10, 0});
        EXPECT_EQ(hit ? hit->Object().Name() : "", row.Hit);
        // The locks are static and would otherwise reach into the next row, including LockUIInput,
        // which some rows set directly.
        InputLock::ClearAllLockData();
    }
}

// On the left there is a button "a". On the right there is "d", which handles drags, and below it in the tree "e",
// which doesn't.
TEST(Pointer, ReportsTapsDragsAndOtherGestures) {
    using Act = void (*)(InterfaceStage& stage);

    const struct {
        std::string_view What;
        Act Do;
        std::string_view Notices;
    } ROWS[] = {
        // clang-format off
        {"a tap", [](InterfaceStage& s) { s.Tap({-200, 0}); }, "a down, a up, a click, "},
        {"two taps", [](InterfaceStage& s) { s.Tap({-200, 0}); s.Tap({-200, 0}); }, "a down, a up, a click, a down, a up, a click, a double, "},
        {"two slow taps", [](InterfaceStage& s) { s.Tap({-200, 0}); s.Frame(0.5); s.Tap({-200, 0}); }, "a down, a up, a click, a down, a up, a click, "},
        {"it slips, but stays on the button", [](InterfaceStage& s) { s.Press({-200, 0}); s.Release({-180, 0}); }, "a down, a up, a click, "},
        {"it leaves the button", [](InterfaceStage& s) { s.Press({-200, 0}); s.Release({0, 0}); }, "a down, a up, "},
        // clang-format on
        {"a drag is no click",
            [](InterfaceStage& s) {
                // The first 3 units cause no notice. At 210 the drag starts and reports 210 - 203
                // = 7, and the release reports 205 - 210 = -5. The drag takes the place of the
                // click.
                s.Press({200, 0});
                s.Move({203, 0});
                s.Move({210, 0});
                s.Release({205, 0});
            },
            "d down, d drag, d 7, d -5, d up, d drop, "},
        {"from what lies on it",
            [](InterfaceStage& s) {
                // The press hits "e", which has no drag handlers, so its parent "d" gets the drag
                // of 245 - 230 = 15 units, while "e" still gets the release.
                s.Press({230, 0});
                s.Release({245, 0});
            },
            "e down, d drag, d 15, e up, d drop, "},
        {"a slip on what can be carried away",
            [](InterfaceStage& s) {
                // 12 and then 15 units are too few to carry "c" away, so this still counts as a
                // click, although 10 units were enough to drag "d".
                s.Press({0, -200});
                s.Move({12, -200});
                s.Release({15, -200});
            },
            "c down, c up, c click, "},
        {"it is carried away, and nothing else meanwhile",
            [](InterfaceStage& s) {
                // The step from 12 to 30 carries "c" away and reports 18.
                s.Press({0, -200});
                s.Move({12, -200});
                s.Move({30, -200});
                // A second finger moves "f" by 40 units, more than "c" needed, but "f" isn't
                // carried because "c" already is. It is released at 90, outside of "f", which ends
                // at 50, so there is no click either.
                s.UserInput.PressFinger(7, s.Pixel({0, -260}));
                s.Frame();
                s.UserInput.MoveFinger(7, s.Pixel({40, -260}));
                s.Frame();
                s.UserInput.ReleaseFinger(7, s.Pixel({90, -260}));
                s.Frame();
                s.Frame();
                s.Release({30, -200});
            },
            "c down, c carry, c 18, f down, f up, c up, c drop, "},
        {"a lost window",
            [](InterfaceStage& s) {
                // The lost focus ends the press with "up", but without a click.
                s.Press({-200, 0});
                s.UserInput.LoseFocus();
                s.Frame();
                s.Frame();
            },
            "a down, a up, "},
        {"the interface is off meanwhile",
            [](InterfaceStage& s) {
                // "d" doesn't hear of a release while the interface is off. The tap afterwards
                // shows that the old press doesn't disturb a new one.
                s.Press({200, 0});
                s.Root->SetActive(false);
                s.Release({240, 0});
                s.Root->SetActive(true);
                s.Tap({-200, 0});
            },
            "d down, a down, a up, a click, "},
        {"two fingers",
            [](InterfaceStage& s) {
                // Each finger has its own press: "d" is clicked while the first finger still holds
                // "a".
                s.Press({-200, 0});
                s.UserInput.PressFinger(7, s.Pixel({200, 0}));
                s.Frame();
                s.UserInput.ReleaseFinger(7, s.Pixel({200, 0}));
                s.Frame();
                s.Release({-200, 0});
            },
            "a down, d down, d up, d click, a up, a click, "},
        {"a mouse",
            [](InterfaceStage& s) {
                // The second of waiting brings the tooltip, and leaving "a" hides it before "out"
                // is told. The wheel turns over "e", which has no OnScroll, so its parent "d" gets
                // it.
                s.UserInput.MoveMouse(s.Pixel({-200, 0}));
                s.Frame();
                s.Frame(1);
                s.UserInput.MoveMouse(s.Pixel({230, 0}));
                s.Frame();
                s.UserInput.TurnWheel(-2);
                s.Frame();
            },
            "a over, a tip, a no tip, a out, e over, d wheel -2, "},
        {"beside everything", [](InterfaceStage& s) { s.Tap({0, 300}); }, ""},
        {"the dialog closes as it is pressed",
            [](InterfaceStage& s) {
                sActsOn = "down";
                s.Tap({-200, 0});
            },
            "a down, "},
        {"as it is released",
            [](InterfaceStage& s) {
                sActsOn = "up";
                s.Tap({-200, 0});
            },
            "a down, a up, "},
        {"in its own click",
            [](InterfaceStage& s) {
                // The second tap would be a double tap, but its click closes the dialog first, so
                // "double" is missing. The third tap finds nothing.
                s.Tap({-200, 0});
                sActsOn = "click";
                s.Tap({-200, 0});
                s.Tap({-200, 0});
            },
            "a down, a up, a click, a down, a up, a click, "},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.What);
        InterfaceStage stage;
        // The listeners hang below this object and not below the root, because Note destroys the
        // parent of its object.
        SceneObject& dialog = *New<SceneObject>("Dialog", stage.Root.Get());
        AddListener<PointerListener>(stage, "a", {-200, 0}, {100, 100}, &dialog);
        SceneObject& d = AddListener<DragListener>(stage, "d", {200, 0}, {100, 100}, &dialog);
        // The place is relative to "d", so "e" is at 200 + 30 = 230.
        AddListener<PointerListener>(stage, "e", {30, 0}, {20, 20}, &d);
        AddListener<CarryListener>(stage, "c", {0, -200}, {100, 50}, &dialog);
        AddListener<CarryListener>(stage, "f", {0, -260}, {100, 50}, &dialog);
        sNotices.clear();
        row.Do(stage);
        EXPECT_EQ(sNotices, row.Notices);
        // If the awaited notice never came, it would otherwise close the dialog of the next row.
        sActsOn = {};
    }
}

// The game asks during a press whether the interface has used it. The first handler may close the dialog.
class GameBehind : public ZelObject {
public:
    // Reads the last hit at the moment of the press, before a widget's handler can close what was
    // hit.
    void OnPressed(bool isDown) {
        if (!isDown) sNotices += "released, ";
        else sNotices += Pointer::Shared().LastHit().Object ? "taken, " : "for the game, ";
    }
};

TEST(Pointer, ReportsPressesToTheGameBeforeWidgets) {
    InterfaceStage stage;
    SceneObject& dialog = *New<SceneObject>("Dialog", stage.Root.Get());
    AddListener<PointerListener>(stage, "a", {0, 0}, {100, 100}, &dialog);
    const auto game = New<GameBehind>();
    Pointer::Shared().OnPressed.Add<&GameBehind::OnPressed>(game.Get());
    sNotices.clear();
    sActsOn = "down";
    stage.Tap({0, 0});
    // "taken" comes before "a down", so the game can ask before the dialog closes. The release is
    // still reported to the game, but no longer to "a".
    EXPECT_EQ(sNotices, "taken, a down, released, ");
    // These rows run one after another on the same stage, after the dialog has closed, so their
    // order and pauses matter. A quick tap near the old place still counts as taken, though
    // nothing is there any more. A tap 200 units away, or one after a pause of 0.6, goes to the
    // game.
    const struct {
        const char* Name;
        Vector2 Place;
        double Pause;
        const char* Notices;
    } ROWS[] = {{"a double tap on what has closed", {5, 0}, 0.1, "taken, released, "},
        {"elsewhere", {200, 0}, 0.1, "for the game, released, "}, {"later", {5, 0}, 0.6, "for the game, released, "}};

    for (const auto& row : ROWS) {
        stage.Frame(row.Pause);
        sNotices.clear();
        stage.Tap(row.Place);
        EXPECT_EQ(sNotices, row.Notices) << row.Name;
    }
}

TEST(Pointer, ReportsEachClickOnce) {
    struct Counter : ZelObject {
        void CountAny() { ++Any; }

        void CountOwn() { ++Own; }

        int Any = 0, Own = 0;
    };

    InterfaceStage stage;
    SceneObject& object = stage.Load(
        R"({"id": "Close", "size": [80, 40], "components": [{"is": "Button"}, {"is": "EventTrigger"}]})");
    const auto counter = New<Counter>();
    Button::OnAnyClicked.Add<&Counter::CountAny>(counter.Get());
    object.Get<EventTrigger>()->OnClicked.Add<&Counter::CountOwn>(counter.Get());
    stage.Press({0, 0});
    stage.UserInput.ReleaseFinger(0, stage.Pixel({0, 0}));
    stage.Frame();
    // Follows the handled click without another frame in between, and must not raise the count for
    // any button again.
    Button::ReportClick(object);  // another kind of button reports the same click
    stage.Tap({0, 0});
    // Without its button, the object still reports the click through its EventTrigger, but no
    // longer as a click on any button.
    object.Get<Button>()->SetEnabled(false);
    stage.Tap({0, 0});
    // The first click and the tap after it count in both. The tap with the button off counts only
    // for the trigger, which gives 2 and 3.
    EXPECT_EQ(counter->Any, 2);
    EXPECT_EQ(counter->Own, 3);
}

}  // namespace qd
