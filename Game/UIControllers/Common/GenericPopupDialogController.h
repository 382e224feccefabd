#pragma once
#include "Game/Doors/Popups.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

class ScriptManager;

// The one message popup: a title, a message and any buttons. Open it with `Game/Doors/Popups.h`. It is seen once all
// its buttons are there. The Back key says no; what has a single button is also left by a tap beside it.
class GenericPopupDialogController : public DialogController {
    DESCRIBED(GenericPopupDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<Label>, HeaderLabel);
    FIELD(WeakRef<ContextLabelComponent>, ContentLabel);
    FIELD(WeakRef<LayoutTable>, ButtonTable);
    FIELD(WeakRef<UITextureComponent>, Face);  // who says it
    FIELD(WeakRef<SceneObject>, Leave);        // where the game ends with the message
    FIELD(bool, m_QuitPromptIfZeroButtons) = true;
    METHOD(OnLeaveClick);
    DESCRIBED_END

    static bool CanOpen(PopupMessageInitData& record);
    void InitDialog(PopupMessageInitData& record);
    void BackButtonClose() override;
    void OnLeaveClick();
    bool AcceptByKey() override;  // presses the bright button
    std::string About() const { return mShown.Tag + mShown.Message; }
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
    virtual bool CanPauseTutorial() const { return true; }  // scripts wait while it is open
    virtual void OnButtonMade(SimpleButton&, const ButtonSetup&) {}
    virtual void TriggerBackButtonDefaultAction(SimpleButton& button) { button.Button->OnClick(); }
private:
    void FillFromContext();
    void ChooseFace();
    void AddButton(size_t index);
    void OnButtonLoaded(Ref<Template> button, int index);
    void OnAnyPressed(SceneObject* button);
    void ResponseOnTouch(bool isDown);
    SimpleButton* Find(std::string_view id) const;  // null while it loads
    void ShowIfComplete();
    void PlaceButtons();

    PopupMessage mShown;
    std::vector<WeakRef<SimpleButton>> mButtons;  // in their order
    size_t mAwaited = 0;
    std::string mBright;  // the button that the return key presses
    double mSeenSince = 0;
    bool mIsPressedBeside = false, mIsAnswered = false;
    WeakRef<ScriptManager> mPausedScripts;
};

}  // namespace qd
