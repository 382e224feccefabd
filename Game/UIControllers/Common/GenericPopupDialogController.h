#pragma once
#include "Game/Doors/Popups.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

class ScriptManager;

// The popup for all messages: a title, a text and any number of buttons. Open it with `Game/Doors/Popups.h`. The Back
// key means "no". A popup with a single button also closes with a tap beside it.
class GenericPopupDialogController : public DialogController {
    DESCRIBED(GenericPopupDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<Label>, HeaderLabel);
    FIELD(WeakRef<ContextLabelComponent>, ContentLabel);
    FIELD(WeakRef<LayoutTable>, ButtonTable);
    FIELD(WeakRef<UITextureComponent>, Face);
    FIELD(WeakRef<SceneObject>, Leave);  // the button to quit, for messages that end the game
    FIELD(bool, m_QuitPromptIfZeroButtons) = true;
    METHOD(OnLeaveClick);
    DESCRIBED_END

    static bool CanOpen(PopupMessageInitData& record);
    void InitDialog(PopupMessageInitData& record);
    void BackButtonClose() override;
    void OnLeaveClick();
    bool AcceptByKey() override;
    std::string About() const { return mShown.Tag + mShown.Message; }
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
    virtual bool CanPauseTutorial() const { return true; }
    virtual void OnButtonMade(SimpleButton&, const ButtonSetup&) {}
    virtual void TriggerBackButtonDefaultAction(SimpleButton& button) { button.Button->OnClick(); }
private:
    void FillFromContext();
    void ChooseFace();
    void AddButton(size_t index);
    void OnButtonLoaded(Ref<Template> button, int index);
    void OnAnyPressed(SceneObject* button);
    void ResponseOnTouch(bool isDown);
    SimpleButton* Find(std::string_view id) const;  // null until the button is loaded
    void ShowIfComplete();
    void PlaceButtons();

    PopupMessage mShown;
    std::vector<WeakRef<SimpleButton>> mButtons;  // in the order in which the message lists them
    size_t mButtonsLoading = 0;
    std::string mHighlighted;  // the button that the return key presses
    double mSeenSince = 0;
    bool mIsPressedBeside = false, mIsAnswered = false;
    WeakRef<ScriptManager> mPausedScripts;
};

}  // namespace qd
