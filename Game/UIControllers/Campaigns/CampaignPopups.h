#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Asks which fleet to send, and passes the answer to `CampaignDialogData::ChooseFleet`.
struct TLCFleetPickerInitData : DialogInitProperties {};

struct TLCInfoInitData : DialogInitProperties {
    explicit TLCInfoInitData(std::string_view campaignId) : CampaignId(campaignId) {}
    const std::string CampaignId;
};

}  // namespace qd
