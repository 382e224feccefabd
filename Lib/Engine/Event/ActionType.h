/*
 * Lists the values that `InputManager` reads from the key maps of the current control scheme and
 * passes to `IEvent::OnInputChanged`, one at a time. A value carries no position or key with it.
 * The numbers follow from the order of the names, so a name inserted in the middle shifts all
 * later ones.
 */
#pragma once

namespace qd {

// What the player wants. A control scheme says by which touches and keys; whoever is asked first and knows what to do takes it.
enum class ACTION_TYPE {
    Activate, Deactivate, CombatObjectDrag, MetaObjectDrag, UpdateHover, Toggle, Select, CloseAllDialogs,
    // `InputManager` treats `GoBackDialog` specially: if no widget takes it, the other subscribers
    // are offered it in the same frame.
    GoBackDialog, DefaultActionSelect, SelectCombatCard, SelectAllCombatCards, PickUpCombatCard, DragCombatCard,
    StartAbilityCharge, EndAbilityCharge, TBarDragItem, TBarSelectItem, SelectShipIndividual, SelectShipAdd,
    SelectAllOfType, SelectAll, SelectShipToggle, OpenSpaceMoveSelectedShipsToPosition,
    OpenSpaceStrafeSelectedShipsToPosition, OpenSpaceSelectedShipsToPosition, SetAttackTarget, SetPrimaryTarget,
    ClearPrimaryTarget, ActivateCombatNode, ActivateMetaNode, DragRotateStartFromNode,
    DragRotateStartFromNodeSecondary, DragRotateStart, DragRotateStartSecondary, DragRotateUpdate,
    DragRotateUpdateSecondary, DragRotateEnd, CancelAction, MoveAndSetEndRotation, ModulePickup,
    ModulePickupSecondary, ModuleDrag, ModuleRotate, ModuleRotateSecondary, ModuleDrop, LassoSelectStart,
    LassoSelectStartSecondary, LassoSelectUpdate, LassoSelectEnd, DragRectSelectionStart, DragRectSelectionUpdate,
    DragRectSelectionEnd, SetSelectionAsGroup, AddSelectionToGroup, ShiftGroupSelectionLeft,
    // The six values for pressing a context button are followed by the six for its release in the
    // same order, so `SelectContextButton3Up` is 6 more than `SelectContextButton3`.
    ShiftGroupSelectionRight, SelectGroupFromNumber, SelectMultiMetaObjects, SelectFleetTab, SelectContextButton1,
    SelectContextButton2, SelectContextButton3, SelectContextButton4, SelectContextButton5, SelectContextButton6,
    SelectContextButton1Up, SelectContextButton2Up, SelectContextButton3Up, SelectContextButton4Up,
    SelectContextButton5Up, SelectContextButton6Up, Pan, Zoom, ZoomMin, ZoomMax, ZoomMinSecondary, ZoomMaxSecondary,
    Exit, MetaBookmarkOpen, ScanResourceContextButton, OpenDeepSpaceUI, QuitGame,
    AcceptDialog,
};

}  // namespace qd
