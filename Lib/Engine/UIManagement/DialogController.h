#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/ActionType.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Anchor.h"

namespace qd {

class UIManager;

// Base of the component on the root of every dialog template: dialogs, popups, parts of the heads-up display, overlays.
// The `UIManager` makes, hides and ends it. Any hook may close the dialog.
class DialogController : public DisposeRootZelBehaviour {
    DESCRIBED(DialogController, DisposeRootZelBehaviour)
public:
    FIELD(bool, IsDismissable) = false;  // the Back key may close it
    FIELD(bool, IsFullscreen) = false;   // it covers the screen
    FIELD(bool, ShowsScene) = false;     // it is small: the dialog below it is seen, or the game
    FIELD(bool, CanCloseOnBackgroundClick) = true;
    FIELD(WeakRef<Stretch>, FullScreenStretch);  // switched off if `IsFullscreen`, whose size is fixed
    METHOD(OnAcceptClick);
    METHOD(OnCloseClick);
    METHOD(OnCancelClick);
    DESCRIBED_END

    // True from `Close` on, though the object lives to the end of the frame.
    bool IsDisposed() const override { return mIsDisposed || DisposeRootZelBehaviour::IsDisposed(); }
    bool HiddenByUIManager() const { return mHiddenByUIManager; }
    bool HiddenExternally() const { return mHiddenExternally; }
    int GetChildDepthModifier() const { return mLayerDepth; }
    // null before it is loaded and once it is closed
    UIManager* Manager() const { return mUIManager.Get(); }

    virtual void Close();
    // Closes this dialog and the others, but for those that outlive a change of view.
    virtual void CloseAll();
    virtual void Show();
    virtual void Hide();  // only `Show` brings it back
    virtual void BackButtonClose() { Close(); }
    virtual bool AcceptByKey() { return false; }              // the return key; true when it has done something
    virtual bool ProcessInput(ACTION_TYPE) { return false; }  // true: the action is done
    virtual void OnAcceptClick() { Close(); }
    void OnCloseClick() { Close(); }
    void OnCancelClick() { Close(); }
    virtual void InitScriptDialog() {}  // a script of the server has opened it
    virtual void InitFromDebugConsole(std::span<const std::string>) {}

    Event<> OnDialogClosed;  // once
    Event<> OnDialogGainFocus;
    Event<> OnDialogLoseFocus;
    std::string DialogScriptName;  // by which a script knows it

    // ---- For the manager ----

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
