#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Asks a new player for their name. While they type, the server says whether they may have it; only then it can be taken.
class NameChangeDialogController : public DialogController {
    DESCRIBED(NameChangeDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<InputField>, m_Name);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    FIELD(float, mCheckDelay) = 0.5f;                   // seconds in which nothing was typed
    METHOD(OnNameChanged);
    METHOD(OnAcceptNameClick);
    METHOD(OnLaterClick);
    DESCRIBED_END
public:
    static void Open();
    void BackButtonClose() override;
    void OnNameChanged();
    void OnAcceptNameClick();
    void OnLaterClick();
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    enum class Name { NONE, SHORT, CHECKING, TAKEN, FREE };
    std::string CurrentName() const;
    void ShowState(Name state);
    void OnNameValidate(std::string_view name, bool isFree);
    Name mState = Name::NONE;
    float mNameCheckTimer = 0;                          // until the server is asked, or asked again; 0: not at all
};

}  // namespace qd
