#pragma once
#include "Game/Doors/Dialogs.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct TimeTokensUsageDialogInitData : DialogInitProperties {
    std::string BuildingContextPath;                    // "/instances.base.12", whose process is to be shortened
    std::vector<std::string> CompatibleTimeTokens;      // "/instances.base.83"
    std::string TargetTimeToken;                        // chosen at once; may be empty
    bool TemplateReadyShouldContinueLoad() override;
};

// For the doors.
bool SpawnTimeTokensUsageDialog(std::string_view contextPath, doors::Dialogs::IfItCosts ifItCosts, std::string_view targetToken);
void QueueTimeTokenUsagePopupOnModuleCreate(std::string_view moduleType);       // the next one of that type opens it
bool ShouldTimeTokenUsagePopupBeQueued(std::string_view moduleType);

}  // namespace qd
