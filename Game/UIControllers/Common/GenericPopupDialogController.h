#pragma once
#include "Game/Doors/Popups.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

// The one message popup: a title, a message and any buttons. Open it with `Game/Doors/Popups.h`. It is seen once all its buttons
// are there.
class GenericPopupDialogController : public DialogController {
    DESCRIBED(GenericPopupDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<Label>, HeaderLabel);
    FIELD(WeakRef<ContextLabelComponent>, ContentLabel);
    FIELD(WeakRef<LayoutTable>, ButtonTable);
    FIELD(bool, m_QuitPromptIfZeroButtons) = true;
    DESCRIBED_END

    void InitDialog(PopupMessageInitData& record);
    void BackButtonClose() override;
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
    virtual void TriggerBackButtonDefaultAction(SimpleButton& button) { button.Button->OnClick(); }
private:
    void FillFromContext();
    void AddButton(size_t index);
    void OnButtonLoaded(Ref<Template> button, int index);
    void OnAnyPressed(SceneObject* button);
    void ShowIfComplete();

    PopupMessage mShown;
    std::vector<WeakRef<SimpleButton>> mButtons;        // in their order
    size_t mAwaited = 0;
};

}  // namespace qd
