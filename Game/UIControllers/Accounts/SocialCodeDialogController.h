#pragma once
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// A friend's code, which both get something for. It counts once.
namespace InviteCode {
    void Redeem(std::string_view code, FrameworkCallback onAnswer);     // at once refused when there is no connection
    void LogSubmitted(std::string_view code);
}

// Asks somebody for it who hasn't said who has invited them. `SocialInviteSystemController` opens it.
class SocialCodeDialogController : public DialogController {
    DESCRIBED(SocialCodeDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<InputField>, m_Code);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    METHOD(OnCodeChanged);
    METHOD(OnAcceptClick);
    DESCRIBED_END
public:
    void OnCodeChanged() { ShowFeedback({}); }
    void OnAcceptClick();
protected:
    void OnCreated() override;
private:
    static constexpr Logger log{"SocialInviteSystemController"};
    std::string CurrentCode() const;
    void ShowFeedback(std::string_view feedback);
    void OnCodeRedeemed(const FrameworkResponse& response, std::string_view code);
    bool mIsWaiting = false;
};

}  // namespace qd
