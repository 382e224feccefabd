#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/ActionType.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Anchor.h"

namespace qd {

class UIManager;

// Base class of all dialogs, which include popups and the parts of the heads-up display. Put the component on the root
// object of the dialog's template file. A dialog may be closed during any of its events or virtual functions. Main
// thread.
class DialogController : public DisposeRootZelBehaviour {
    DESCRIBED(DialogController, DisposeRootZelBehaviour)
public:
    FIELD(bool, IsDismissable) = false;
    FIELD(bool, ClosesByReturnKey) = false;  // for dialogs whose bright button only closes them
    FIELD(bool, IsFullscreen) = false;
    // for small dialogs: what is behind them stays visible
    FIELD(bool, ShowsScene) = false;
    FIELD(bool, CanCloseOnBackgroundClick) = true;
    // Makes a widget of the dialog as large as its container. Disabled if `IsFullscreen` is set, since such dialogs
    // have a fixed size.
    FIELD(WeakRef<Stretch>, FullScreenStretch);
    METHOD(OnAcceptClick);
    METHOD(OnCloseClick);
    METHOD(OnCancelClick);
    DESCRIBED_END

    // True after `Close`. The object still exists until the end of the frame.
    bool IsDisposed() const override { return mIsDisposed || DisposeRootZelBehaviour::IsDisposed(); }
    bool HiddenByUIManager() const { return mHiddenByUIManager; }
    bool HiddenExternally() const { return mHiddenExternally; }
    int GetChildDepthModifier() const { return mLayerDepth; }
    // Null before the dialog has been loaded and after it has been closed.
    UIManager* Manager() const { return mUIManager.Get(); }

    virtual void Close();
    // Closes all dialogs, except for those that stay open when the view changes.
    virtual void CloseAll();
    virtual void Show();
    virtual void Hide();  // the dialog stays hidden until `Show` is called
    virtual void BackButtonClose() { Close(); }
    virtual bool AcceptByKey();  // for the Return key; return true if the dialog has used it
    virtual bool ProcessInput(ACTION_TYPE) { return false; }  // return true if the dialog has used the action
    virtual void OnAcceptClick() { Close(); }
    void OnCloseClick() { Close(); }
    void OnCancelClick() { Close(); }
    virtual void InitScriptDialog() {}  // called if a script has opened the dialog
    virtual void InitFromDebugConsole(std::span<const std::string>) {}

    Event<> OnDialogClosed;  // raised only once
    Event<> OnDialogGainFocus;
    Event<> OnDialogLoseFocus;
    std::string DialogScriptName;  // the name that scripts use for this dialog

    // ---- Called by the `UIManager` ----

    void SetUIManager(UIManager& manager);
    void OnClosedByUIManager();
    virtual bool UIManagerHide(bool hide);  // true if this has changed what the player sees
    void SetChildDepthMod(int depth);
    virtual void OnGainFocus() { OnDialogGainFocus.Raise(); }
    virtual void OnLoseFocus() { OnDialogLoseFocus.Raise(); }

protected:
    void OnCreated() override;
    void OnZelDestroy() override;
    virtual void OnShow() {}
    // `OnChildDepthLayerChanged` is called once, before the dialog's widgets move to the depths of its layer.
    // `OnDepthLayerChanged` is called afterwards. Its `depth` is in front of all widgets, so new widgets can use it.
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
