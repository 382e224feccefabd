#pragma once
#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Common/DraftField.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// A popup that asks for a line of text, or for several paragraphs. Open it with `GenericInputStringPopupInitData`.
class GenericInputStringPopupController : public DialogController {
    DESCRIBED(GenericInputStringPopupController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<InputField>, m_InputField);
    REQUIRED_FIELD(WeakRef<InputField>, m_LongInputField);
    REQUIRED_FIELD(WeakRef<Label>, m_TitleLabel);
    REQUIRED_FIELD(WeakRef<Label>, m_BodyLabel);
    REQUIRED_FIELD(WeakRef<SimpleButton>, m_ConfirmButton);
    REQUIRED_FIELD(WeakRef<SimpleButton>, m_CancelButton);
    METHOD(OnConfirm);
    METHOD(OnCancel);
    METHOD(OnInputChanged);
    DESCRIBED_END

    void InitDialog(GenericInputStringPopupInitData& record);
    // Unlike "Cancel", the Back key keeps the text as a draft.
    void BackButtonClose() override {
        if (mCanCancel) Close();
    }
    void OnConfirm();
    void OnCancel();
    void OnInputChanged();
protected:
    void OnZelDestroy() override;
private:
    bool IsAccepted() const;
    void HandleComplete(std::string_view text);
    Ref<CallWith<std::string_view>> mOnDialogComplete;
    const Ref<DraftField> mDraft = New<DraftField>();
    int mMinChars = 0, mMaxChars = 0;
    bool mCanCancel = false;
};

}  // namespace qd
