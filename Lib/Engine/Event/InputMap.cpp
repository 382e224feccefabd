/*
 * Holds the tables that pair player actions with mouse, touch and key gestures, and selects the
 * table in force. Each table is combined with hint texts and an id into a `ControlScheme`, and the
 * schemes are grouped into a desktop list and a touch list. `GameInputMap::Init` must run first:
 * it picks one of the lists and its default scheme. Later changes by id go through
 * `SetSchemeFromId` to `SetCurrentSchemeIndex`, which stores the index and raises
 * `OnSchemeChanged`. Two more functions translate between scheme ids and the text used in
 * settings.
 */
#include "Lib/Engine/Event/InputMap.h"
#include "Lib/Core/Logger.h"
#include "Platform/Input/KeyCode.h"

namespace qd {

namespace keymaps {

using enum ACTION_TYPE;
using enum INPUT_TYPE;

// Marks a key entry as a one-off input. Entries such as `{ZoomMin, '-'}` use the plain key code
// instead, so adding or dropping this wrapper changes which input the entry stands for.
static constexpr InputCode Press(InputCode key) { return InputCode::OneOff(key); }

// The counterpart of `Press` for letting go of a key. The context buttons need both: 'q' gives
// `SelectContextButton1` through `Press` and `SelectContextButton1Up` through `Release`.
static constexpr InputCode Release(InputCode key) { return InputCode::OneOffUp(key); }

// One gesture may serve many actions, and one action may have several entries: `LassoSelectStart`
// accepts a double press or Shift with a single press. An entry with three values has its modifier
// key in the middle. Here the right button both rotates, by dragging, and picks the primary
// target, on release. Unlike the other two desktop tables, this one has no entries for numbered
// groups, so a digit is bound to `SelectFleetTab` alone.
static constexpr KeyMap WEB_MOBILE[] = {
    // clang-format off
    {StartAbilityCharge, LeftMouseDown}, {EndAbilityCharge, LeftMouseUp}, {SelectAllCombatCards, LeftDoubleClick},
    {SelectCombatCard, LeftMouseUp}, {PickUpCombatCard, LeftMouseDrag}, {DragCombatCard, LeftMouseDrag},
    {DragRotateStartFromNode, RightMouseDrag}, {DragRotateStart, RightMouseDrag}, {DragRotateUpdate, RightMouseDrag},
    {DragRotateUpdateSecondary, LeftMouseDrag}, {DragRotateEnd, RightMouseUp}, {Activate, LeftMouseDown},
    {SelectAllOfType, LeftDoubleClick}, {SelectShipAdd, KeyCode::LEFT_SHIFT, LeftMouseUp}, {SelectShipIndividual, LeftMouseUp},
    {SetAttackTarget, LeftMouseUp}, {ClearPrimaryTarget, RightMouseUp}, {SetPrimaryTarget, RightMouseUp}, {SelectAll, Press('a')},
    {DefaultActionSelect, RightMouseUp}, {LassoSelectStart, LeftDoubleDown},
    {LassoSelectStart, KeyCode::LEFT_SHIFT, LeftMouseDown}, {LassoSelectUpdate, LeftMouseDrag}, {LassoSelectEnd, LeftMouseUp},
    {SelectMultiMetaObjects, LeftMouseLongDown}, {MetaBookmarkOpen, LeftDoubleClick}, {GoBackDialog, Press(KeyCode::BACKSPACE)},
    {QuitGame, Press(KeyCode::ESCAPE)}, {SelectFleetTab, Press(NUM_KEY)}, {SelectContextButton1, Press('q')},
    {SelectContextButton2, Press('w')}, {SelectContextButton3, Press('e')}, {SelectContextButton4, Press('r')},
    {SelectContextButton5, Press('t')}, {SelectContextButton6, Press('y')}, {SelectContextButton1Up, Release('q')},
    {SelectContextButton2Up, Release('w')}, {SelectContextButton3Up, Release('e')}, {SelectContextButton4Up, Release('r')},
    {SelectContextButton5Up, Release('t')}, {SelectContextButton6Up, Release('y')}, {ScanResourceContextButton, Press('s')},
    {OpenDeepSpaceUI, Press('m')}, {TBarSelectItem, LeftMouseDown}, {TBarDragItem, LeftMouseDrag},
    {OpenSpaceMoveSelectedShipsToPosition, LeftMouseUp}, {OpenSpaceStrafeSelectedShipsToPosition, RightMouseUp},
    {ActivateCombatNode, LeftMouseDrag}, {ActivateMetaNode, LeftMouseDrag}, {ModulePickup, KeyCode::LEFT_SHIFT, LeftMouseDown},
    {ModulePickupSecondary, LeftMouseLongDown}, {ModuleDrag, LeftMouseDrag}, {ModuleRotate, Press(KeyCode::LEFT)},
    {ModuleRotateSecondary, Press(KeyCode::RIGHT)}, {ModuleDrop, LeftMouseUp}, {Select, LeftMouseUp},
    {CombatObjectDrag, LeftMouseDrag}, {MetaObjectDrag, LeftMouseDrag}, {Toggle, LeftMouseUp}, {UpdateHover, MouseMove},
    {Deactivate, LeftMouseUp}, {Pan, LeftMouseDrag}, {Zoom, MouseWheel}, {Exit, KeyCode::ESCAPE}, {ZoomMin, '-'}, {ZoomMax, '='},
    {ZoomMinSecondary, KeyCode::KEYPAD_MINUS}, {ZoomMaxSecondary, KeyCode::KEYPAD_PLUS},
    // clang-format on
};
// The left button both selects and gives the move order on release, while the right button strafes
// and sets the primary target. `NUM_KEY` stands for any digit, so the modifier separates the group
// actions: Ctrl+3 is `SetSelectionAsGroup`, Shift+3 is `AddSelectionToGroup`, and 3 alone is both
// `SelectGroupFromNumber` and `SelectFleetTab`. The entry doesn't contain the digit itself;
// `InputManager::LastNumKey` reports it.
static constexpr KeyMap WEB_FB[] = {
    // clang-format off
    {StartAbilityCharge, LeftMouseDown}, {EndAbilityCharge, LeftMouseUp}, {SelectAllCombatCards, LeftDoubleClick},
    {SelectCombatCard, LeftMouseUp}, {PickUpCombatCard, LeftMouseDrag}, {DragCombatCard, LeftMouseDrag},
    {Activate, LeftMouseDown}, {SelectAllOfType, LeftDoubleClick}, {SelectShipIndividual, LeftMouseUp},
    {SelectShipToggle, RightMouseUp}, {SetAttackTarget, LeftMouseUp}, {SetPrimaryTarget, RightMouseUp}, {SelectAll, Press('a')},
    {DefaultActionSelect, RightMouseUp}, {OpenSpaceMoveSelectedShipsToPosition, LeftMouseUp},
    {OpenSpaceStrafeSelectedShipsToPosition, RightMouseUp}, {MoveAndSetEndRotation, RightMouseDrag}, {CancelAction, Press('s')},
    {DragRectSelectionStart, ' ', LeftMouseDown}, {DragRectSelectionUpdate, LeftMouseDrag}, {DragRectSelectionEnd, LeftMouseUp},
    {SelectMultiMetaObjects, ' ', LeftMouseUp}, {SetSelectionAsGroup, KeyCode::LEFT_CONTROL, Press(NUM_KEY)},
    {AddSelectionToGroup, KeyCode::LEFT_SHIFT, Press(NUM_KEY)}, {SelectGroupFromNumber, Press(NUM_KEY)},
    {ShiftGroupSelectionLeft, KeyCode::LEFT}, {ShiftGroupSelectionRight, KeyCode::RIGHT}, {MetaBookmarkOpen, LeftDoubleClick},
    {GoBackDialog, Press(KeyCode::BACKSPACE)}, {QuitGame, Press(KeyCode::ESCAPE)}, {SelectFleetTab, Press(NUM_KEY)},
    {SelectContextButton1, Press('q')}, {SelectContextButton2, Press('w')}, {SelectContextButton3, Press('e')},
    {SelectContextButton4, Press('r')}, {SelectContextButton5, Press('t')}, {SelectContextButton6, Press('y')},
    {SelectContextButton1Up, Release('q')}, {SelectContextButton2Up, Release('w')}, {SelectContextButton3Up, Release('e')},
    {SelectContextButton4Up, Release('r')}, {SelectContextButton5Up, Release('t')}, {SelectContextButton6Up, Release('y')},
    {ScanResourceContextButton, Press('s')}, {OpenDeepSpaceUI, Press('m')}, {TBarSelectItem, LeftMouseDown},
    {TBarDragItem, LeftMouseDrag}, {ActivateMetaNode, LeftMouseDrag}, {ModulePickupSecondary, LeftMouseLongDown},
    {ModulePickup, KeyCode::LEFT_SHIFT, LeftMouseDown}, {ModuleDrag, LeftMouseDrag}, {ModuleRotate, Press(KeyCode::LEFT)},
    {ModuleRotateSecondary, Press(KeyCode::RIGHT)}, {ModuleDrop, LeftMouseUp}, {Select, LeftMouseUp},
    {MetaObjectDrag, LeftMouseDrag}, {Deactivate, LeftMouseUp}, {Pan, LeftMouseDrag}, {Zoom, MouseWheel}, {Exit, KeyCode::ESCAPE},
    {ZoomMin, '-'}, {ZoomMax, '='}, {ZoomMinSecondary, KeyCode::KEYPAD_MINUS}, {ZoomMaxSecondary, KeyCode::KEYPAD_PLUS},
    // clang-format on
};
// Moves the orders to the right button: its release attacks or moves, with Shift it sets the
// primary target, and with Ctrl it strafes. The left button is thus left for selecting. The
// selection rectangle starts with Shift here, not with the space bar as in `WEB_FB`, but
// `SelectMultiMetaObjects` still uses the space bar. For these ship and target actions the entry
// with a modifier stands before the plain one, as `SelectShipToggle` does before
// `SelectShipIndividual`.
static constexpr KeyMap WEB_RTS[] = {
    // clang-format off
    {StartAbilityCharge, LeftMouseDown}, {EndAbilityCharge, LeftMouseUp}, {SelectAllCombatCards, LeftDoubleClick},
    {SelectCombatCard, LeftMouseUp}, {PickUpCombatCard, LeftMouseDrag}, {DragCombatCard, LeftMouseDrag},
    {DragRectSelectionStart, KeyCode::LEFT_SHIFT, LeftMouseDown}, {DragRectSelectionUpdate, LeftMouseDrag},
    {DragRectSelectionEnd, LeftMouseUp}, {Activate, LeftMouseDown}, {SelectAllOfType, LeftDoubleClick},
    {SelectShipToggle, KeyCode::LEFT_SHIFT, LeftMouseUp}, {SelectShipIndividual, LeftMouseUp},
    {SetPrimaryTarget, KeyCode::LEFT_SHIFT, RightMouseUp}, {SetAttackTarget, RightMouseUp}, {SelectAll, Press('a')},
    {DefaultActionSelect, RightMouseUp}, {OpenSpaceStrafeSelectedShipsToPosition, KeyCode::LEFT_CONTROL, RightMouseUp},
    {OpenSpaceMoveSelectedShipsToPosition, RightMouseUp}, {MoveAndSetEndRotation, RightMouseDrag}, {CancelAction, Press('s')},
    {SelectMultiMetaObjects, ' ', LeftMouseUp}, {SetSelectionAsGroup, KeyCode::LEFT_CONTROL, Press(NUM_KEY)},
    {AddSelectionToGroup, KeyCode::LEFT_SHIFT, Press(NUM_KEY)}, {SelectGroupFromNumber, Press(NUM_KEY)},
    {ShiftGroupSelectionLeft, KeyCode::LEFT}, {ShiftGroupSelectionRight, KeyCode::RIGHT}, {MetaBookmarkOpen, LeftDoubleClick},
    {GoBackDialog, Press(KeyCode::BACKSPACE)}, {QuitGame, Press(KeyCode::ESCAPE)}, {SelectFleetTab, Press(NUM_KEY)},
    {SelectContextButton1, Press('q')}, {SelectContextButton2, Press('w')}, {SelectContextButton3, Press('e')},
    {SelectContextButton4, Press('r')}, {SelectContextButton5, Press('t')}, {SelectContextButton6, Press('y')},
    {SelectContextButton1Up, Release('q')}, {SelectContextButton2Up, Release('w')}, {SelectContextButton3Up, Release('e')},
    {SelectContextButton4Up, Release('r')}, {SelectContextButton5Up, Release('t')}, {SelectContextButton6Up, Release('y')},
    {ScanResourceContextButton, Press('s')}, {OpenDeepSpaceUI, Press('m')}, {TBarSelectItem, LeftMouseDown},
    {TBarDragItem, LeftMouseDrag}, {ActivateMetaNode, LeftMouseDrag}, {ModulePickup, KeyCode::LEFT_SHIFT, LeftMouseDown},
    {ModulePickupSecondary, LeftMouseLongDown}, {ModuleDrag, LeftMouseDrag}, {ModuleRotate, Press(KeyCode::LEFT)},
    {ModuleRotateSecondary, Press(KeyCode::RIGHT)}, {ModuleDrop, LeftMouseUp}, {Select, LeftMouseUp},
    {MetaObjectDrag, LeftMouseDrag}, {Deactivate, LeftMouseUp}, {Pan, LeftMouseDrag}, {Zoom, MouseWheel}, {Exit, KeyCode::ESCAPE},
    {ZoomMin, '-'}, {ZoomMax, '='}, {ZoomMinSecondary, KeyCode::KEYPAD_MINUS}, {ZoomMaxSecondary, KeyCode::KEYPAD_PLUS},
    // clang-format on
};
// All schemes for touch screens end with these entries.
static constexpr KeyMap MOBILE_ENDING[] = {
    // clang-format off
    {SelectMultiMetaObjects, TouchLongHold}, {DefaultActionSelect, TouchDoubleTap}, {DefaultActionSelect, RightMouseUp},
    {GoBackDialog, Press(KeyCode::ESCAPE)}, {AcceptDialog, Press(KeyCode::RETURN)}, {AcceptDialog, Press(KeyCode::KEYPAD_ENTER)}, {TBarSelectItem, TouchUp},
    {TBarDragItem, TouchDrag}, {ModulePickup, TouchLongHold}, {ModuleRotate, TouchTwoFingerDown}, {ModuleDrag, TouchDrag},
    {ModuleDrop, TouchUp}, {MetaBookmarkOpen, TouchDoubleTap}, {Activate, TouchDown}, {Select, TouchUp},
    {CombatObjectDrag, TouchDrag}, {MetaObjectDrag, TouchDrag}, {Toggle, TouchUp}, {Deactivate, TouchUp}, {Pan, TouchDrag},
    {Exit, KeyCode::ESCAPE},
    // For touch screens with a keyboard.
    {ModuleRotate, Press(KeyCode::LEFT)}, {ModuleRotateSecondary, Press(KeyCode::RIGHT)},
    {ZoomMin, '-'}, {ZoomMax, '='}, {ZoomMinSecondary, KeyCode::KEYPAD_MINUS}, {ZoomMaxSecondary, KeyCode::KEYPAD_PLUS}, {ZoomMaxSecondary, '+'}, {CancelAction, Press('s')},
    {SelectAll, Press('a')}, {SetSelectionAsGroup, KeyCode::LEFT_CONTROL, Press(NUM_KEY)}, {AddSelectionToGroup, KeyCode::LEFT_SHIFT, Press(NUM_KEY)},
    {SelectGroupFromNumber, Press(NUM_KEY)}, {ShiftGroupSelectionLeft, Press(KeyCode::LEFT)}, {ShiftGroupSelectionRight, Press(KeyCode::RIGHT)}, {SelectFleetTab, Press(NUM_KEY)}, {SelectContextButton1, Press('q')}, {SelectContextButton2, Press('w')},
    {SelectContextButton3, Press('e')}, {SelectContextButton4, Press('r')}, {SelectContextButton5, Press('t')}, {SelectContextButton6, Press('y')},
    {SelectContextButton1Up, Release('q')}, {SelectContextButton2Up, Release('w')}, {SelectContextButton3Up, Release('e')}, {SelectContextButton4Up, Release('r')},
    {SelectContextButton5Up, Release('t')}, {SelectContextButton6Up, Release('y')}, {ScanResourceContextButton, Press('s')}, {OpenDeepSpaceUI, Press('m')},
    // clang-format on
};

// Joins a scheme's own entries and the shared ending at compile time. `N` is deduced from the
// braced list at the call, so adding an entry there needs no change to a size.
template <size_t N> static constexpr auto WithEnding(const KeyMap (&own)[N]) {
    // The braces give each element a value before the copies overwrite it. With the 20 entries of
    // `MOBILE_DRAG` and the 50 shared ones, the array has 70 elements.
    std::array<KeyMap, N + std::size(MOBILE_ENDING)> all{};
    // The inner copy runs first and returns the position after the last own entry, where the outer
    // copy continues. For `MOBILE_DRAG` the own entries fill indices 0 to 19 and the ending fills
    // 20 to 69.
    std::ranges::copy(MOBILE_ENDING, std::ranges::copy(own, all.begin()).out);
    return all;
}

// Dragging a finger from a node activates it, a double press starts the lasso, and a long hold
// starts a rotation. `DragRotateUpdate` and `LassoSelectUpdate` share `TouchDrag`, so the gesture
// alone doesn't tell them apart; what differs is the gesture that started them.
static constexpr auto MOBILE_DRAG = WithEnding({
    // clang-format off
    {Zoom, TouchPinch}, {StartAbilityCharge, TouchDown}, {EndAbilityCharge, TouchUp}, {SelectAllCombatCards, TouchDoubleTap},
    {SelectCombatCard, TouchUp}, {PickUpCombatCard, TouchDrag}, {DragCombatCard, TouchDrag}, {SelectAllOfType, TouchDoubleTap},
    {SelectShipIndividual, TouchUp}, {ActivateCombatNode, TouchDrag}, {ActivateMetaNode, TouchDrag},
    {LassoSelectStart, TouchDoubleDown}, {LassoSelectUpdate, TouchDrag}, {LassoSelectEnd, TouchUp},
    {ClearPrimaryTarget, TouchUp}, {SetPrimaryTarget, TouchUp}, {DragRotateStartFromNode, TouchLongHold},
    {DragRotateStart, TouchLongHold}, {DragRotateUpdate, TouchDrag}, {DragRotateEnd, TouchUp},
    // clang-format on
});
// Swaps two gestures compared with `MOBILE_DRAG`: a long hold starts the lasso, and a plain drag
// starts a rotation. It also adds a double tap for attacking and a tap for sending ships to a
// position, and has no entry for `ActivateCombatNode`.
static constexpr auto MOBILE_TAP = WithEnding({
    // clang-format off
    {Zoom, TouchPinch}, {StartAbilityCharge, TouchDown}, {EndAbilityCharge, TouchUp}, {SelectAllCombatCards, TouchDoubleTap},
    {SelectCombatCard, TouchUp}, {PickUpCombatCard, TouchDrag}, {DragCombatCard, TouchDrag}, {SetAttackTarget, TouchDoubleTap},
    {SelectAllOfType, TouchDoubleTap}, {ActivateMetaNode, TouchDrag}, {SelectShipIndividual, TouchUp},
    {LassoSelectStart, TouchLongHold}, {LassoSelectUpdate, TouchDrag}, {LassoSelectEnd, TouchUp}, {ClearPrimaryTarget, TouchUp},
    {SetPrimaryTarget, TouchUp}, {OpenSpaceSelectedShipsToPosition, TouchUp}, {DragRotateStart, TouchDrag},
    {DragRotateUpdate, TouchDrag}, {DragRotateEnd, TouchUp},
    // clang-format on
});
// Combines the other two: lasso, rotation and node dragging work as in `MOBILE_DRAG`, attacking
// and moving by tap as in `MOBILE_TAP`. Of the touch tables, only this one has
// `MoveAndSetEndRotation`, which shares the long hold with both rotation starts.
static constexpr auto MOBILE_HYRBID = WithEnding({
    // clang-format off
    {Zoom, TouchPinch}, {StartAbilityCharge, TouchDown}, {EndAbilityCharge, TouchUp}, {SelectAllCombatCards, TouchDoubleTap},
    {SelectCombatCard, TouchUp}, {PickUpCombatCard, TouchDrag}, {DragCombatCard, TouchDrag}, {SetAttackTarget, TouchDoubleTap},
    {ClearPrimaryTarget, TouchUp}, {SetPrimaryTarget, TouchUp}, {SelectAllOfType, TouchDoubleTap},
    {SelectShipIndividual, TouchUp}, {ActivateCombatNode, TouchDrag}, {ActivateMetaNode, TouchDrag},
    {OpenSpaceSelectedShipsToPosition, TouchUp}, {DragRotateStart, TouchLongHold}, {DragRotateUpdate, TouchDrag},
    {DragRotateEnd, TouchUp}, {DragRotateStartFromNode, TouchLongHold}, {MoveAndSetEndRotation, TouchLongHold},
    {LassoSelectStart, TouchDoubleDown}, {LassoSelectUpdate, TouchDrag}, {LassoSelectEnd, TouchUp},
    // clang-format on
});

}  // namespace keymaps

// The touch schemes share these texts, so a change here alters the hints of all three. The values
// are assigned by position and must keep the order of the fields in `ContextData`.
static constexpr ControlScheme::ContextData MOBILE_TEXTS{"[/s.ctrl_mobile_strafe]", "[/s.ctrl_mobile_move]",
    "[/s.ctrl_mobile_to_strafe]", "[/input.attackConfigText]", "[/s.input_tap]"};
// The order sets the index that `SetCurrentSchemeIndex` takes: `Web_FB` is 1. In each of these
// schemes the second and fourth texts are the same, unlike in `MOBILE_TEXTS`. `Web_Mobile` uses
// the `ctrl_mHyb` texts, although "mHyb" as a setting name means `Mobile_Hyrbid`.
static constexpr ControlScheme DESKTOP_SCHEMES[] = {
    {Scheme::Web_Mobile,
        {"[/s.ctrl_mHyb_strafe]", "[/s.ctrl_mHyb_move]", "[/s.ctrl_mHyb_to_strafe]", "[/s.ctrl_mHyb_move]",
            "[/s.input_click]"},
        keymaps::WEB_MOBILE},
    {Scheme::Web_FB,
        {"[/s.ctrl_fb_strafe]", "[/s.ctrl_fb_move]", "[/s.ctrl_fb_to_strafe]", "[/s.ctrl_fb_move]", "[/s.input_click]"},
        keymaps::WEB_FB},
    {Scheme::Web_RTS,
        {"[/s.ctrl_rts_strafe]", "[/s.ctrl_rts_move]", "[/s.ctrl_rts_to_strafe]", "[/s.ctrl_rts_move]",
            "[/s.input_click]"},
        keymaps::WEB_RTS},
};
// Must have as many elements as `DESKTOP_SCHEMES`, because `GameInputMap::Init` chooses between
// fixed-size spans of the two arrays in one conditional expression. With different lengths the
// spans would be different types and the expression wouldn't compile.
static constexpr ControlScheme MOBILE_SCHEMES[] = {
    {Scheme::Mobile_Drag, MOBILE_TEXTS, keymaps::MOBILE_DRAG},
    {Scheme::Mobile_Tap, MOBILE_TEXTS, keymaps::MOBILE_TAP},
    {Scheme::Mobile_Hyrbid, MOBILE_TEXTS, keymaps::MOBILE_HYRBID},
};
// Covers the schemes of both platforms and is read in both directions, so ids and names must each
// be unique. If a name changes, a setting that still has the old text is no longer recognized and
// gives `Scheme::None`.
static constexpr std::pair<Scheme, std::string_view> SETTING_NAMES[] = {{Scheme::Web_FB, "fb"},
    {Scheme::Web_RTS, "trueRTS"}, {Scheme::Web_Mobile, "webMob"}, {Scheme::Mobile_Hyrbid, "mHyb"},
    {Scheme::Mobile_Tap, "mTap"}, {Scheme::Mobile_Drag, "mDrag"}};

// Returned by reference when there is no matching scheme, so it needs static lifetime; a local
// object would leave the caller with a dangling reference.
static constexpr ControlScheme NO_SCHEME;

const ControlScheme& InputMap::GetCurrentScheme() {
    // The empty case covers calls before `GameInputMap::Init`, when index 0 would already be out
    // of range.
    return mSchemes.empty() ? NO_SCHEME : mSchemes[static_cast<size_t>(mCurrentSchemeIndex)];
}

void InputMap::SetCurrentSchemeIndex(int index) {
    // With three schemes, 0 to 2 pass, while -1 and 3 are refused. While the list is empty, every
    // index is refused.
    const bool isThere = index >= 0 && index < static_cast<int>(mSchemes.size());
    DebugUtils::Assert(isThere, "Control scheme must be between 0 and ", mSchemes.size());
    // Keeps the previous scheme and raises no event, even if execution continues after the
    // assertion.
    if (!isThere) return;
    mCurrentSchemeIndex = index;
    // Raised after the index is stored, so a listener that calls `GetCurrentScheme` already gets
    // the new scheme. It is raised even when the index is the same as before.
    OnSchemeChanged.Raise(GetCurrentScheme());
}

// Searches only the list chosen for this device: with a mouse, asking for `Mobile_Tap` gives
// `NO_SCHEME`.
const ControlScheme& InputMap::GetSchemeFromId(Scheme id) {
    auto found = std::ranges::find(mSchemes, id, &ControlScheme::Id);
    return found == mSchemes.end() ? NO_SCHEME : *found;
}

// An id that isn't in the current list is ignored without an assertion, and the scheme in force
// stays. This lets a setting from the other kind of device, or `Scheme::None`, pass through
// harmlessly.
void InputMap::SetSchemeFromId(Scheme id) {
    auto found = std::ranges::find(mSchemes, id, &ControlScheme::Id);
    // The distance from the start is the index: `Mobile_Hyrbid` is third in the touch list, which
    // gives 2.
    if (found != mSchemes.end()) SetCurrentSchemeIndex(static_cast<int>(found - mSchemes.begin()));
}

void GameInputMap::Init(Pointing pointing) {
    // The list must be set before the default is chosen, as `SetSchemeFromId` searches `mSchemes`
    // and would otherwise look through the previous list.
    mSchemes = pointing == Pointing::MOUSE ? std::span(DESKTOP_SCHEMES) : std::span(MOBILE_SCHEMES);
    // Goes through the normal setter, so listeners that are already attached to `OnSchemeChanged`
    // hear about the default scheme too.
    SetSchemeFromId(pointing == Pointing::MOUSE ? Scheme::Web_FB : Scheme::Mobile_Hyrbid);
}

std::string_view GameInputMap::SchemeToSettingName(Scheme scheme) {
    for (const auto& [id, name] : SETTING_NAMES)
        if (id == scheme) return name;
    // An empty name means that the scheme has no setting text, as with `Scheme::None`.
    return {};
}

// Compares the whole text and its case: "trueRTS" gives `Web_RTS`, but "truerts" gives
// `Scheme::None`. The result may belong to the other kind of device, as the lookup doesn't consult
// `mSchemes`.
Scheme GameInputMap::SettingStringToScheme(std::string_view setting) {
    for (const auto& [id, name] : SETTING_NAMES)
        if (name == setting) return id;
    return Scheme::None;
}

}  // namespace qd
