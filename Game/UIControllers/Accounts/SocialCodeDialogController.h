#pragma once
#include "Game/Comms/Forward.h"
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Asks for the code of the friend who invited the player. `SocialInviteSystemController` opens it for players who
// haven't answered yet.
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
    void Close() override;
protected:
    void OnCreated() override;
private:
    static constexpr Logger log{"SocialInviteSystemController"};
    std::string CurrentCode() const;
    void ShowFeedback(std::string_view feedback);
    void OnCodeRedeemed(const FrameworkResponse& response, std::string_view code);
    const Ref<PendingOrder> mOrder = New<PendingOrder>();
};

}  // namespace qd
