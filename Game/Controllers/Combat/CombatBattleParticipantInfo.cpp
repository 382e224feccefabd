#include "Game/Controllers/Combat/CombatBattleParticipantInfo.h"
#include "Game/Controllers/Combat/BattleStateHandler.h"
#include "Game/Utils/AllianceInfo.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Config.h"

namespace qd {

static std::string CommanderPath(std::string_view id) {
    return id.empty() ? ">!/static.emptyFleetCommander" : ">!/objects." + std::string(id);
}

CombatBattleParticipantInfo::CombatBattleParticipantInfo(int slot, const comms::PlayerState& player)
    : mContext(Context::Root().Get("instances.combat.participants." + ToText(slot))), mUserId(player.userid),
      mParticipantIndex(slot) {
    const int avatar = static_cast<int>(player.avatarId);
    mContext->SetItem("userId", mUserId);
    mContext->SetItem("avatarId", avatar >= 1 ? avatar : mUserId);
    mContext->SetItem("fleetCommanderId", std::string(player.fleetCommanderId));
    mContext->SetItem("fleetCommander", CommanderPath(player.fleetCommanderId));
    mContext->SetItem("participantIndex", slot);
    mContext->SetItem("level", mLevel);
    mContext->SetItem("health", mHealthPerc);
    mContext->SetItem("isBaseDef", 0);
    std::string name = "IVRA";  // shown until the server sends a name
    if (mUserId == Config::Inst().USER_ID_INT)
        name = Context::Root().GetNonEmptyStringOrElse("instances.base.PlayerInfo.name", name);
    else
        // For other players, full health is the maximum that the server sends. It may already include ships that join
        // later.
        mMayExceedMaximum = false;
    SetName(name);
    UpdateFrom(player);
}

void CombatBattleParticipantInfo::UpdateFrom(const comms::PlayerState& player) {
    if (player.allianceTag.CopyTo(mAllianceTag)) ShowName();
    if (player.playerName.Specified() && !player.playerName->empty()) SetName(player.playerName);
    TakeLevel(player);
    if (player.vipRank.CopyTo(mVIPLevel)) mContext->SetItem("vipLevel", VipPath(mVIPLevel));
    player.maxHealth.CopyTo(mFleetMaxHealth);
    player.side.CopyTo(mSide);
    if (player.payoutDmgPercent.Specified()) mContext->SetItem("payoutRatio", float{player.payoutDmgPercent});
    mContext->SetItem("isBaseDef", BattleStateHandler::IsLegitimateBaseState(player) ? 1 : 0);
}

// A computer player's fleet gets its name and level from its definition.
void CombatBattleParticipantInfo::TakeLevel(const comms::PlayerState& player) {
    const bool isNameless = player.playerName->empty() && !player.fleetTemplate->empty();
    if (const Context* fleet = isNameless ? Context::Root().Exists("objects." + std::string(player.fleetTemplate))
                                          : nullptr) {
        if (int rank = 0; fleet->TryGetValue("rank", rank)) {
            SetLevel(rank);
            mHasLevelOfTemplate = true;
        }
        if (const std::string name = FleetTemplateName(player.fleetTemplate); !name.empty()) SetName(name);
    }
    if (mHasLevelOfTemplate) return;
    if (player.baseLevel.Specified() && (player.basestate || !player.fleetLevel.Specified()))
        SetLevel(player.baseLevel);
    else if (player.fleetLevel.Specified()) SetLevel(player.fleetLevel);
}

void CombatBattleParticipantInfo::SetLevel(int level) {
    if (std::exchange(mLevel, level) != level) mContext->SetItem("level", level);
}

void CombatBattleParticipantInfo::SetName(std::string_view name) {
    mName = ParticipantName(name, std::max(AvatarID(), 1));
    ShowName();
}

void CombatBattleParticipantInfo::ShowName() {
    mContext->SetPlainText("name", AllianceInfo{.Tag = mAllianceTag}.Before(mName));
}

void CombatBattleParticipantInfo::SetHealth(float points, float most) {
    mMostSeen = std::max(mMostSeen, most);  // the highest value so far, so that lost ships still count
    const float full = mFleetMaxHealth > 0 && !mMayExceedMaximum ? mFleetMaxHealth
                                                                 : std::max(mFleetMaxHealth, mMostSeen);
    if (full <= 0) return;
    // rounded up, so that players see 0 only if nothing is left
    const float percent = std::min(std::ceil(points / full * 100) / 100, 1.f);
    if (std::exchange(mHealthPerc, percent) != percent) mContext->SetItem("health", percent);
}

}  // namespace qd
