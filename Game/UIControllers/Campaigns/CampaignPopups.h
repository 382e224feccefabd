#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Asks which fleet goes, and tells `CampaignSheet::ChooseFleet`.
struct TLCFleetPickerInitData : DialogInitProperties {};

// What a campaign is about.
struct TLCInfoInitData : DialogInitProperties {
    explicit TLCInfoInitData(std::string_view campaignId) : CampaignId(campaignId) {}
    const std::string CampaignId;
};

}  // namespace qd
