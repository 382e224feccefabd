/*
 * Feeds random touches, mouse moves, wheel turns, keys and losses of focus into dialogs whose
 * parts damage the object tree while they are handling that input. The test has no expectations of
 * its own: it passes if nothing crashes or hangs. Input reaches a Vandal through its handlers or
 * through events named in the JSON, and ends in Act, which picks a victim and a deed. The test
 * loop and Act draw from the same generator, so one more or one fewer draw changes everything that
 * follows.
 */
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Tween.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// Belongs to the running test. Act uses it without a check, so it must be set as long as a Vandal
// can receive input.
static Random* sMonkey;

// Each time that its object receives input, it does something destructive to another object.
class Vandal : public Component {
    DESCRIBED(Vandal, Component)
    METHOD(OnPress);
    METHOD(OnClick);
    METHOD(OnHover);
    METHOD(OnSelect);
    METHOD(OnEndDrag);
    // Act is listed too because the JSON names it as a target, as in "#a.Act".
    METHOD(Act);
    DESCRIBED_END
public:
    void OnPress(bool) { Act(); }

    void OnClick() { Act(); }

    void OnHover(bool) { Act(); }

    void OnSelect(bool) { Act(); }

    void OnEndDrag() { Act(); }

    // Walks up a random number of parents to choose the victim: from row "a", two steps lead over
    // "Rows" to "View". The victim may be this object or one that contains it, so the component
    // itself may be gone after the switch, and nothing may be used there.
    void Act() {
        SceneObject* victim = &Object();
        for (int up = sMonkey->Range(0, 3); up > 0 && victim->Parent(); --up) victim = victim->Parent();
        if (!victim->Parent()) return;  // the whole interface, or an object that was moved out of it
        switch (sMonkey->Range(0, 14)) {
            case 0: victim->Destroy(); break;
            case 1: victim->DestroyNow(); break;
            case 2: victim->SetActive(false); break;
            case 3: victim->Instantiate(victim->Parent()); break;
            case 4: Pointer::Shared().SetFocus(victim); break;
            // For a victim directly below the root, the new parent is null, which takes it out of
            // the interface. The check above then skips it if it is chosen again.
            case 5: victim->SetParent(victim->Parent()->Parent()); break;
            case 6:
                if (auto* view = Object().GetInAncestors<ScrollView>()) view->SetEnabled(!view->IsEnabled());
                break;
            case 7:
                if (auto* table = Object().GetInAncestors<LayoutTable>()) table->Reposition();
                break;
            case 8: victim->GetOrAdd<PositionTween>().PlayTo({0, 10, 0}, 0.1f); break;
            case 9: Pointer::Shared().CancelClick(*victim); break;
            default: break;
        }
    }
};
DESCRIBE(Vandal)

// Taps and types at random, while lists, fields and buttons destroy, copy and move each other.
TEST(Interface, SurvivesRandomInput) {
    // One tap on "a" can cause several deeds: its own handlers, the button's m_OnClick and the
    // trigger's m_OnPress, which makes "b" act while "a" is being pressed.
    constexpr std::string_view DIALOG =
        R"({"id": "Dialog", "size": [400, 400], "children": [
        {"id": "Bar", "pos": [190, 0], "size": [20, 300], "components": [{"is": "ScrollBar", "Direction": "DOWNWARDS"}], "children": [{"id": "Thumb", "size": [20, 20]}]},
        {"id": "View", "size": [300, 300], "panel": {"IsClipping": true}, "scroll": {"VerticalBar": "#Bar"}, "children": [
          {"id": "Rows", "table": {"Columns": 1}, "components": [{"is": "CenterOnChild"}], "children": [
            {"id": "a", "size": [300, 60], "components": [{"is": "Vandal"}, {"is": "Button", "m_OnClick": "#a.Act"}, {"is": "EventTrigger", "m_OnPress": "#b.Act"}]},
            {"id": "b", "size": [300, 90], "components": [{"is": "Vandal"}, {"is": "Slider"}], "children": [{"id": "Fill", "anchor": "fill"}]},
            {"id": "c", "size": [300, 70], "input": {"m_OnChange": "#c.Act"}, "components": [{"is": "Vandal"}], "children": [{"id": "Label", "anchor": [5, 5, 5, 5], "label": {"Overflow": "CLAMP"}}, {"id": "Caret", "size": [2, 9]}]},
            {"id": "d", "size": [300, 80], "components": [{"is": "Vandal"}, {"is": "DragScroll"}], "children": [{"id": "Side", "anchor": [5, 5, 5, 5], "components": [{"is": "Vandal"}]}]}]}]}]})";
    // The fixed seed makes a failure repeatable. The generator isn't seeded again for each round,
    // so the rounds differ.
    Random random(7337);
    sMonkey = &random;
    for (int round = 0; round < 20; ++round) {
        InterfaceStage stage;
        for (int frame = 0; frame < 300; ++frame) {
            // Replaces what the Vandals have destroyed. Copies and parts that were moved up to the
            // root count as well.
            if (stage.Root->Children().size() < 4) stage.Load(DIALOG);
            const Vector2 place = stage.Pixel({random.Range(-210.0f, 210.0f), random.Range(-160.0f, 160.0f)});
            const int finger = random.Range(0, 2);
            // Presses and moves are more frequent than releases, and nothing pairs them, so a
            // finger may be pressed twice or released without a press.
            switch (random.Range(0, 10)) {
                case 0:
                case 1: stage.UserInput.PressFinger(finger, place); break;
                case 2:
                case 3:
                case 4: stage.UserInput.MoveFinger(finger, place); break;
                case 5: stage.UserInput.ReleaseFinger(finger, place); break;
                case 6: stage.UserInput.MoveMouse(place); break;
                case 7: stage.UserInput.TurnWheel(random.Range(-3.0f, 3.0f)); break;
                case 8:
                    // The letter takes two bytes in UTF-8, so deleting must not cut it in half.
                    stage.UserInput.AddKeyEvent({.Key = random.Range(0, 5) ? 0 : KeyCode::BACKSPACE, .Text = "ä"});
                    break;
                default:
                    if (random.Range(0, 20) == 0) stage.UserInput.LoseFocus();
                    break;
            }
            stage.Frame(random.Range(0.0f, 0.1f));
        }
    }
    sMonkey = nullptr;
}

}  // namespace qd
