/*
 * Gives scripts the commands that open, close and animate dialogs and change parts of the game's
 * interface. Objects come from two places: dialogs that the script has loaded are found by name in
 * `Instance().Dialogs()`, and elements of the game by id in `ScriptIDRegistry`. The script's
 * dialogs can be changed freely, but many changes to the game's elements are first registered with
 * `ScriptOverrides`, which can undo them later. Functions that restore such a change get an id or
 * a weak reference, because the element may be gone by then.
 */
#include "Game/Script/DialogCommands.h"
#include "Game/Script/ScriptedCrafting.h"
#include "Game/Script/ScriptOverrides.h"
#include "Game/UIControllers/Dialogs/DialogLayers.h"
#include "Game/UIControllers/Tutorial/AnimatedOverlays.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/Anchor.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The commands that load a dialog are listed with `Answered`, all others with `Of`.
ScriptCommands DialogCommands::GetCommands() const {
    using D = DialogCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Answered<&D::LoadDialog>("loadDialog"),
        ScriptCommand::Answered<&D::LoadDialogNoContext>("loadDialogNoContext"),
        ScriptCommand::Answered<&D::LoadDialogNoContextAtLayer>("loadDialogNoContextAtLayer"),
        ScriptCommand::Of<&D::CloseDialog>("closeDialog"),
        ScriptCommand::Of<&D::CloseAllOpenDialogs>("closeAllOpenDialogs"),
        ScriptCommand::Answered<&D::LoadAnimatedTemplate>("loadAnimatedTemplate"),
        ScriptCommand::Of<&D::RemoveScriptObject>("removeScriptObject"),
        ScriptCommand::Of<&D::SetCurrentAnimationState>("setCurrentAnimationState"),
        ScriptCommand::Of<&D::SetPauseOnAnimatedDialog>("setPauseOnAnimatedDialog"),
        ScriptCommand::Of<&D::TweenFromToObject>("tweenFromToObject"),
        ScriptCommand::Of<&D::StopTween>("stopTween"),
        ScriptCommand::Of<&D::AlphaFadeUIWidget>("alphaFadeUIWidget"),
        ScriptCommand::Of<&D::SetObjectActive>("setObjectActive"),
        ScriptCommand::Of<&D::SetWidgetLabelText>("setWidgetLabelText"),
        ScriptCommand::Of<&D::SetPosToWidgetObjLocation>("setPosToWidgetObjLocation"),
        ScriptCommand::Of<&D::SetAnchorPixelOffset>("setAnchorPixelOffset"),
        ScriptCommand::Of<&D::SetScriptObjectScale>("setScriptObjectScale"),
        ScriptCommand::Of<&D::ForceClickUI>("forceClickUI"),
        ScriptCommand::Of<&D::SetItemSlotCanClick>("setItemSlotCanClick"),
        ScriptCommand::Of<&D::ScrollZelTableToItem>("scrollZelTableToItem"),
        ScriptCommand::Of<&D::SetTargetDialogTab>("setTargetDialogTab"),
    };
    return COMMANDS;
}

// ---- The script's own dialogs ----

int DialogCommands::FindLayer(Text name) const {
    // The default is set before parsing, so an unknown name still gives a usable layer and the
    // dialog is loaded anyway.
    int layer = TUTORIAL_LAYER;
    if (!TryParseUILayer(name, layer))
        log.Error(this, "Unable to find layer: '", name, "', Defaulting to tutorial layer");
    return layer;
}

void DialogCommands::LoadDialog(Text name, Text path, Text context) {
    // The request gets its own copies of the texts, since the arguments are only views of the
    // caller's strings.
    Instance().Dialogs().Load({.Name = std::string(name),
        .Path = std::string(path),
        .Context = std::string(context),
        .Layer = TUTORIAL_LAYER});
}

void DialogCommands::LoadDialogNoContextAtLayer(Text name, Text path, Text layer) {
    Instance().Dialogs().Load({.Name = std::string(name), .Path = std::string(path), .Layer = FindLayer(layer)});
}

void DialogCommands::CloseDialog(Text name) { Instance().Dialogs().CloseDialog(name); }

// Closes the game's dialogs too, not just those of the script. The HUD stays.
void DialogCommands::CloseAllOpenDialogs() { UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO); }

// Asks for a dialog that is already loaded under this name to be replaced, so a script can use one
// name repeatedly.
void DialogCommands::LoadAnimatedTemplate(Text name, Text path) {
    Instance().Dialogs().Load({.Name = std::string(name), .Path = std::string(path), .Layer = TUTORIAL_LAYER},
        ScriptDialogs::Double::REPLACES);
}

// Returns null both for an unknown name and for a dialog of another type, so the callers' errors
// cover both cases.
AnimatedDialogController* DialogCommands::FindAnimated(Text name) const {
    return Instance().Dialogs().HasDialog(name)
        ? dynamic_cast<AnimatedDialogController*>(Instance().Dialogs().GetDialog(name))
        : nullptr;
}

void DialogCommands::RemoveScriptObject(Text name) {
    // The `Ref` keeps the dialog alive until `Close` has returned, even if closing removes it from
    // the script's dialogs.
    if (const Ref<AnimatedDialogController> dialog = FindAnimated(name)) dialog->Close();
}

void DialogCommands::SetCurrentAnimationState(Text name, Text state) {
    const AnimatedDialogController* dialog = FindAnimated(name);
    // A dialog without a root animator is no error; the call then has no effect.
    if (!dialog) log.Error(this, "Can't find dialog with ID [", name, "] to set state with name [", state, "]");
    else if (dialog->RootAnimator()) dialog->RootAnimator()->Play(state);
}

// Scripts may call this function, but it only checks whether the dialog exists.
void DialogCommands::SetPauseOnAnimatedDialog(Text name, Text) {
    if (!FindAnimated(name)) log.Error(this, "Can't find specified animated dialog with KEY: [", name, "]");
}

// The middle of `target`, in the coordinates of the parent of `moved`.
static Vector3 MiddleInParentOf(const SceneObject& target, const SceneObject& moved, const Vector2& offset = {}) {
    const auto* area = target.Get<InterfaceElement>();
    // The position of an interface element need not be its middle, so the middle comes from its
    // rectangle. `offset` is added in world coordinates, before the conversion, so the parent's
    // scale applies to it as well.
    const Vector3 middle = (area ? Vector3(area->WorldRect().Center(), 0) : target.Position()) + Vector3(offset, 0);
    return moved.Parent() ? moved.Parent()->ToLocal(middle) : middle;
}

void DialogCommands::TweenFromToObject(Text name, Text start, Text end, float seconds) {
    const AnimatedDialogController* dialog = FindAnimated(name);
    if (!dialog) return log.Error(this, "TweenFromToObject: Error, specified target script object was not found.");
    const SceneObject *first = ScriptIDRegistry::Inst().GetObject(start),
                      *last = ScriptIDRegistry::Inst().GetObject(end);
    // If either end is missing, the dialog stays where it is and nothing is logged.
    if (!first || !last) return;
    SceneObject& moved = dialog->Object();
    // The dialog jumps to the start first, so that the tween begins there. The end is calculated
    // once, so the dialog does not follow an element that moves during the tween.
    moved.SetLocalPosition(MiddleInParentOf(*first, moved));
    moved.GetOrAdd<PositionTween>().PlayTo(MiddleInParentOf(*last, moved), seconds);
}

void DialogCommands::StopTween(Text name) {
    const AnimatedDialogController* dialog = FindAnimated(name);
    auto* tween = dialog ? dialog->Object().Get<Tween>() : nullptr;
    // The tween is only disabled and stays attached to the dialog.
    if (!dialog) log.Error(this, "Could not find AnimatedDialogController [", name, "]");
    else if (!tween) log.Error(this, "Nothing moves the dialog ", name);
    else tween->SetEnabled(false);
}

// ---- Dialogs of the game ----

SceneObject* DialogCommands::FindDialogObject(Text name) const {
    const DialogController* dialog = Instance().Dialogs().GetDialog(name);
    // A dialog of the script hides an element of the game that has the same name.
    return dialog ? &dialog->Object() : ScriptIDRegistry::Inst().GetObject(name);
}

// Shows or hides an element of the interface. If the player skips the script, an element that it has hidden is shown
// again.
static void SwitchPart(std::string_view id, bool isOn) {
    if (SceneObject* part = ScriptIDRegistry::Inst().GetObject(id)) part->SetActive(isOn);
}

// Does nothing for `isOn` = false, because the caller starts its own fade. To restore, it sets the
// alpha to 1 in 0 seconds.
static void SwitchLight(std::string_view id, bool isOn) {
    SceneObject* part = isOn ? ScriptIDRegistry::Inst().GetObject(id) : nullptr;
    if (part) part->GetOrAdd<AlphaTween>().PlayTo(1, 0);
}

// Works like `SwitchLight`: only the way back is done here, and it leads to a scale of 1, whatever
// the scale was before.
static void ResetScale(std::string_view id, bool isOn) {
    SceneObject* part = isOn ? ScriptIDRegistry::Inst().GetObject(id) : nullptr;
    if (part) part->SetLocalScale({1, 1, 1});
}

void DialogCommands::AlphaFadeUIWidget(Text object, float seconds, float alpha) {
    // The registry is asked first, because only the game's elements need to be restored. Any alpha
    // below 1, such as 0.5, counts as switched off.
    SceneObject* found = ScriptIDRegistry::Inst().GetObject(object);
    if (found) ScriptOverrides::Switch(&SwitchLight, alpha >= 1, object);
    else found = FindDialogObject(object);
    if (found) found->GetOrAdd<AlphaTween>().PlayTo(alpha, seconds);
    else log.Warn(this, "Could not find object [", object, "] to set alpha fade on.");
}

void DialogCommands::SetObjectActive(Text object, bool isActive) {
    const AnimatedDialogController* animated = FindAnimated(object);
    SceneObject* found = animated ? &animated->Object() : ScriptIDRegistry::Inst().GetObject(object);
    if (!found) return log.Warn(this, "Could not find object [", object, "] to set active on.");
    if (object == "navigation.Fullscreen") return;  // the window's state decides whether this button is shown
    // Hiding an element that is already hidden is not registered. Otherwise it would appear at the
    // end of the script, although the script had not hidden it. The script's own dialogs are left
    // out too.
    if (!animated && (isActive || found->IsActive())) ScriptOverrides::Switch(&SwitchPart, isActive, object);
    found->SetActive(isActive);
}

void DialogCommands::SetWidgetLabelText(Text object, Text text) {
    const SceneObject* found = ScriptIDRegistry::Inst().GetObject(object);
    auto* label = found ? found->Get<Label>() : nullptr;
    if (!label) return;
    // Must come before `SetText`, because the lambda stores the text that the label has now. The
    // weak reference covers a label that is destroyed before the text is restored.
    ScriptOverrides::RestoreLater("text " + found->Path(), [label = WeakRef(label), before = label->Text()] {
        if (label) label->SetText(before);
    });
    label->SetText(text);
}

static void UpdateAnchor(const SceneObject& object) {
    if (auto* anchor = object.Get<Anchor>()) anchor->UpdateNow();
}

void DialogCommands::SetPosToWidgetObjLocation(Text object, Text target, float x, float y) {
    SceneObject* moved = ScriptIDRegistry::Inst().GetObject(object);
    const SceneObject* place = ScriptIDRegistry::Inst().GetObject(target);
    if (!moved || !place) return;
    // Stores the position before the move below; in the other order, the element would be put back
    // to its new place.
    ScriptOverrides::RestoreLater("place " + moved->Path(), [moved = WeakRef(moved), before = moved->LocalPosition()] {
        if (!moved) return;
        moved->SetLocalPosition(before);
        UpdateAnchor(*moved);  // the screen's size may have changed meanwhile
    });
    // `x` and `y` shift the element from the middle of the target.
    moved->SetLocalPosition(MiddleInParentOf(*place, *moved, {x, y}));
}

void DialogCommands::SetAnchorPixelOffset(Text object, Vector2 offset) {
    const SceneObject* found = FindDialogObject(object);
    auto* anchor = found ? found->Get<Anchor>() : nullptr;
    if (!anchor) return log.Error(this, "Unable to find anchor: ", object);
    // Applies an offset at once and returns the position that results from it. It is used both to
    // measure and to place.
    const auto placeWith = [anchor](const Vector2& value) {
        anchor->SetOffset(value);
        anchor->UpdateNow();
        return Vector2(anchor->Object().LocalPosition());
    };
    // The position may be out of date, so the anchor is updated before it is read.
    anchor->UpdateNow();
    // Works out the current offset as the distance between the present position and the one
    // without offset: 130, 40 and 100, 50 give 30, -10. `place` must be read first, because
    // measuring moves the object.
    const Vector2 place = found->LocalPosition(), before = place - placeWith({});
    ScriptOverrides::RestoreLater("offset " + found->Path(), [anchor = WeakRef(anchor), before] {
        if (!anchor) return;
        anchor->SetOffset(before);
        anchor->UpdateNow();
    });
    // Measuring has left the anchor without an offset, so this call is needed even if the new
    // offset equals the old one.
    placeWith(offset);
}

void DialogCommands::SetScriptObjectScale(Text object, Vector2 scale) {
    SceneObject* found = FindDialogObject(object);
    if (!found) return log.Error(this, "Unable to find object: ", object);
    // The name may belong to a dialog of the script, which needs no reset. Only if the registry
    // gives the same object is the scale registered, and a scale of 1, 1 counts as the normal
    // state.
    if (ScriptIDRegistry::Inst().GetObject(object) == found)
        ScriptOverrides::Switch(&ResetScale, scale == Vector2(1, 1), object);
    found->SetLocalScale({scale, 1});
}

void DialogCommands::ForceClickUI(Text object) {
    SceneObject* found = ScriptIDRegistry::Inst().GetObject(object);
    // `CallByName` tells whether the object itself has handled the click. Only if it has not is a
    // button searched for below it.
    if (!found || found->CallByName("OnClick")) return;
    // the object is a menu or a row that contains the button
    if (const auto* button = found->GetInSubtree<Button>()) button->Object().CallByName("OnClick");
}

static HitArea* FindSlotArea(std::string_view slot) {
    const SceneObject* found = ScriptIDRegistry::Inst().GetObject(slot);
    // Inactive children are included, so a slot can also be switched while it is hidden.
    return found ? found->GetInSubtree<HitArea>(Inactive::INCLUDE) : nullptr;
}

static void SwitchSlot(std::string_view slot, bool isOn) {
    // The slot is looked up anew each time, because its dialog may have been closed or opened
    // again since the last call.
    if (HitArea* area = FindSlotArea(slot)) area->SetEnabled(isOn);
}

void DialogCommands::SetItemSlotCanClick(Text slot, bool canClick) {
    // Checked before `Switch`, so that nothing is registered for a slot that does not exist.
    if (!FindSlotArea(slot)) return log.Warn(this, "Could not find ItemSlot: ", slot);
    ScriptOverrides::Switch(&SwitchSlot, canClick, slot);
    // `Switch` does nothing if `canClick` is the same as in the last call. But a dialog that was opened anew has new
    // slots.
    SwitchSlot(slot, canClick);
}

// The result is dropped on purpose: a script continues even if the item cannot be scrolled to.
void DialogCommands::ScrollZelTableToItem(Text dialog, Text item) {
    (void)ScriptedCrafting::ScrollToItem(dialog, item);
}

void DialogCommands::SetTargetDialogTab(Text dialog, int index) {
    // Without such a crafting dialog, the call has no effect and logs nothing here.
    if (const CraftingDialog* found = ScriptedCrafting::Find(dialog)) found->m_TabController->SelectTab(index);
}

}  // namespace qd
