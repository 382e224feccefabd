// Dialogs about campaigns, and about the battles of one attempt at a campaign. All ids are ids of objects in the base.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Lists all campaigns, or shows one of them.
struct CampaignsInitData : DialogInitProperties {
    static constexpr std::string_view TAG = "Campaigns";
    explicit CampaignsInitData(std::string_view campaignId = {}) : CampaignId(campaignId) {}
    const std::string CampaignId;
};

// Announces campaigns that are new to the player. The dialog doesn't open if there are none.
struct CampaignAnnouncementInitData : DialogInitProperties {};

// Shows the result of the last battle in an attempt at a campaign, and what comes next.
struct TLCBattleResultDialogInitData : DialogInitProperties {
    explicit TLCBattleResultDialogInitData(std::string_view runthroughId) : RunthroughId(runthroughId) {}
    const std::string RunthroughId;
};

// Lists what the player needs for a campaign.
struct TLCRestrictionsPopupInitData : DialogInitProperties {
    explicit TLCRestrictionsPopupInitData(std::string_view campaignId) : CampaignId(campaignId) {}
    const std::string CampaignId;
};

// Lists the prizes of a campaign, with headings between them. `prizes` has the paths of all prizes and headings in the
// data tree.
struct TLCRewardItemListPopupInitData : DialogInitProperties {
    TLCRewardItemListPopupInitData(std::string_view campaignId, std::string_view title, std::vector<std::string> prizes)
        : CampaignId(campaignId), Title(title), Prizes(std::move(prizes)) {}
    const std::string CampaignId, Title;
    const std::vector<std::string> Prizes;
};

namespace doors::Campaigns {

// Joins a battle that isn't on any map. `address` is the address of the battle's server, `fleetId` the id of the
// player's fleet in the base. After the battle the base is shown.
inline Slot<void(std::string_view address, std::string_view fleetId)> JoinBattle;
// What a recent battle has brought besides its loot: the names and amounts of medals, points of events and the like.
inline Slot<std::vector<std::pair<std::string, int>>(std::string_view battleId)> PointsOf;

}  // namespace doors::Campaigns

}  // namespace qd
