#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/ActionType.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Anchor.h"

namespace qd {

class UIManager;

// Base of the component on the root of every dialog template. Popups, parts of the heads-up display and overlays are
// dialogs, too. The `UIManager` makes, hides and closes them. Any event or virtual function may close the dialog. Main
// thread.
class DialogController : public DisposeRootZelBehaviour {
    DESCRIBED(DialogController, DisposeRootZelBehaviour)
public:
    FIELD(bool, IsDismissable) = false;  // whether the Back key may close the dialog
    FIELD(bool, IsFullscreen) = false;   // whether the dialog covers the screen
    // whether the dialog is so small that the dialog behind it, or the game, stays visible
    FIELD(bool, ShowsScene) = false;
    FIELD(bool, CanCloseOnBackgroundClick) = true;
    // turned off if `IsFullscreen` is set, since such dialogs have a fixed size
    FIELD(WeakRef<Stretch>, FullScreenStretch);
    METHOD(OnAcceptClick);
    METHOD(OnCloseClick);
    METHOD(OnCancelClick);
    DESCRIBED_END

    // True after `Close`, though the object exists until the end of the frame.
    bool IsDisposed() const override { return mIsDisposed || DisposeRootZelBehaviour::IsDisposed(); }
    bool HiddenByUIManager() const { return mHiddenByUIManager; }
    bool HiddenExternally() const { return mHiddenExternally; }
    int GetChildDepthModifier() const { return mLayerDepth; }
    // null before it is loaded and once it is closed
    UIManager* Manager() const { return mUIManager.Get(); }

    virtual void Close();
    // Closes this dialog and all others, except for those that stay open when the view changes.
    virtual void CloseAll();
    virtual void Show();
    virtual void Hide();  // the dialog stays hidden until `Show` is called
    virtual void BackButtonClose() { Close(); }
    virtual bool AcceptByKey() { return false; }  // called for the return key; returns true if this had an effect
    virtual bool ProcessInput(ACTION_TYPE) { return false; }  // returns true if the dialog has used the action
    virtual void OnAcceptClick() { Close(); }
    void OnCloseClick() { Close(); }
    void OnCancelClick() { Close(); }
    virtual void InitScriptDialog() {}  // called when a script of the server has opened the dialog
    virtual void InitFromDebugConsole(std::span<const std::string>) {}

    Event<> OnDialogClosed;  // raised only once
    Event<> OnDialogGainFocus;
    Event<> OnDialogLoseFocus;
    std::string DialogScriptName;  // the name by which scripts know the dialog

    // ---- Called by the `UIManager` ----

    void SetUIManager(UIManager& manager);
    void OnClosedByUIManager();
    virtual bool UIManagerHide(bool hide);  // returns whether this has changed what the player sees
    void SetChildDepthMod(int depth);
    virtual void OnGainFocus() { OnDialogGainFocus.Raise(); }
    virtual void OnLoseFocus() { OnDialogLoseFocus.Raise(); }

protected:
    void OnCreated() override;
    void OnZelDestroy() override;
    virtual void OnShow() {}
    // `OnChildDepthLayerChanged` is called when the depth at which the dialog's own widgets begin is known.
    // `OnDepthLayerChanged` gets the next free depth above them, for widgets that are made later.
    virtual void OnChildDepthLayerChanged() {}
    virtual void OnDepthLayerChanged(int /*depth*/) {}

private:
    friend class DialogPackage;
    WeakRef<UIManager> mUIManager;
    int mLayerDepth = 0;
    bool mHiddenByUIManager = false;
    bool mHiddenExternally = false;
    bool mIsDisposed = false;
};

}  // namespace qd
