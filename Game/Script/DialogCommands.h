#pragma once
#include "Lib/Engine/Script/ScriptFunctionLibrary.h"

namespace qd {

class AnimatedDialogController;

// Opens dialogs that belong to a script, and changes dialogs of the game.
class DialogCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
public:
    ScriptCommands GetCommands() const override;
    static constexpr int TUTORIAL_LAYER = 201;
    int FindLayer(Text name) const;  // returns the layer of tutorials if no layer has this name
private:
    static constexpr Logger log = Log::GetLoggerForClass<DialogCommands>();
    void LoadDialog(Text name, Text path, Text context);
    void LoadDialogNoContext(Text name, Text path) { LoadDialog(name, path, {}); }
    void LoadDialogNoContextAtLayer(Text name, Text path, Text layer);
    void CloseDialog(Text name);
    void CloseAllOpenDialogs();
    void LoadAnimatedTemplate(Text name, Text path);
    void RemoveScriptObject(Text name);
    void SetCurrentAnimationState(Text name, Text state);
    void SetPauseOnAnimatedDialog(Text name, Text paused);
    void TweenFromToObject(Text name, Text start, Text end, float seconds);
    void StopTween(Text name);
    void AlphaFadeUIWidget(Text object, float seconds, float alpha);
    void SetObjectActive(Text object, bool isActive);
    void SetWidgetLabelText(Text object, Text text);
    void SetPosToWidgetObjLocation(Text object, Text target, float x, float y);
    void SetAnchorPixelOffset(Text object, Vector2 offset);
    void SetScriptObjectScale(Text object, Vector2 scale);
    void ForceClickUI(Text object);
    void SetItemSlotCanClick(Text slot, bool canClick);
    void ScrollZelTableToItem(Text dialog, Text item);
    void SetTargetDialogTab(Text dialog, int index);

    AnimatedDialogController* FindAnimated(Text name) const;
    // looks in the script's own dialogs first, then among the objects with a script id
    SceneObject* FindDialogObject(Text name) const;
};

}  // namespace qd
