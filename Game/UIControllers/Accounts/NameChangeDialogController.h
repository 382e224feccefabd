#pragma once
#include "Game/Comms/Forward.h"
#include "Game/UIControllers/Common/NameValidator.h"
#include "Game/UIControllers/Common/PlayerNameChange.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

struct NameChangeInitData : DialogInitProperties {};

// Asks a new player for their name. The dialog stays open until the player has a name. Players who have signed in may
// also enter the code of the friend who invited them.
class NameChangeDialogController : public DialogController {
    DESCRIBED(NameChangeDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<NameValidator>, m_Name);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Invite);  // the widgets for the friend's code
    REQUIRED_FIELD(WeakRef<InputField>, m_Code);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_CodeFeedback);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Validate);
    METHOD(OnAcceptNameClick);
    METHOD(OnLaterClick);
    METHOD(OnCodeChanged);
    METHOD(OnValidateClick);
    DESCRIBED_END
public:
    void BackButtonClose() override { OnLaterClick(); }
    void OnAcceptNameClick();
    void OnLaterClick();
    void OnCodeChanged();
    void OnValidateClick();
protected:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnZelDestroy() override;
    void OnFrame() override;
private:
    static constexpr Logger log{"SocialInviteSystemController"};
    enum class Code { NONE, CHECKING, INVALID, VALID, HANDED_IN };
    std::string CurrentCode() const;
    void ShowCode(Code state);
    void RefreshButtons();
    void OnCodeChecked(const FrameworkResponse& response, std::string_view code);
    void OnCodeRedeemed(const FrameworkResponse& response, std::string_view code);
    void ResponseOnCodeTimeout();
    Ref<PlayerNameChange> mOwn;
    const Ref<PendingOrder> mAsking = New<PendingOrder>();
    Code mCode = Code::NONE;
    std::string mIdReference;  // id of the friend whose code it is
};

}  // namespace qd
