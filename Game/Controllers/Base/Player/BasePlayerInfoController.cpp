#include "Game/Controllers/Base/Player/BasePlayerInfoController.h"
#include "Game/Accounts/PlatformComms.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Config.h"

namespace qd {

const PropertyTable<BasePlayerInfoController> BasePlayerInfoController::PROPERTIES{
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ShowExperience>("xp")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ShowExperience>("xpMax")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ShowExperience>("playerLevel")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ResponseOnProtection>("protection")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ResponseOnProtectionCooldown>("protectionCooldown")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ResponseOnScore>("lbScore")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ResponseOnHome>("meta")},
    {decltype(PROPERTIES)::On<&BasePlayerInfoController::ResponseOnVipRank>("vipRank")},
};

void BasePlayerInfoController::Init() {
    BaseObjectController::Init();
    Write({{"playerId", Config::Inst().USER_ID}, {"vipLevel", VipPath("")}, {"xpLeft", 0}, {"xpPart", 0.f},
        {"xpGained", int64_t{0}}, {"xpNeeded", int64_t{0}}, {"lbScore", 0}, {"relocateCost", 1001}});
    mProtection.Stop();
    mProtectionCooldown.Stop();
}

void BasePlayerInfoController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    PROPERTIES.Dispatch(*this, name, value);
}

bool BasePlayerInfoController::IsMinAllianceLevelRequirementMeet() const {
    constexpr int FLAG_MIN_ALLIANCE_LEVEL = 46;
    return Node().GetValueOrElse("playerLevel", 0) >= doors::RootView::FeatureState(FLAG_MIN_ALLIANCE_LEVEL);
}

// The server sends all the experience that the player has ever gained, but players see only what they have gained since
// their last level.
void BasePlayerInfoController::ShowExperience() const {
    const int64_t whole = Node().GetValueOrElse("xpMax", int64_t{0}), have = Node().GetValueOrElse("xp", int64_t{0});
    const std::string level = "gamelevels." + ToText(Node().GetValueOrElse("playerLevel", 0));
    const int64_t begun = Context::Root().GetValueOrElse(level + ".xp", int64_t{0});
    const int64_t needed = std::max<int64_t>(whole - begun, 0);  // 0: the player has the highest level
    const int64_t gained = std::clamp<int64_t>(have - begun, 0, needed);
    Node().SetItem("xpNeeded", needed);
    Node().SetItem("xpGained", gained);
    Node().SetItem("xpPart", needed == 0 ? 1.f : static_cast<float>(gained) / static_cast<float>(needed));
    Node().SetItem("xpLeft", static_cast<int>(std::clamp<int64_t>(whole - have, 0, std::numeric_limits<int>::max())));
}

// A time of 0 stops the countdown, and a time below 0 leaves it as it is.
void BasePlayerInfoController::Restart(Countdown& countdown, int seconds) {
    if (seconds > 0) countdown.Start(seconds, 0, nullptr);
    else if (seconds == 0) countdown.Stop();
}

void BasePlayerInfoController::ResponseOnScore(int score) const {
    if (const Ref<PlatformComms> platform = doors::Accounts::PlatformComms()) platform->SetLeaderboardScore(score);
}

void BasePlayerInfoController::ResponseOnHome(int mapId) const {
    Node().SetItem("sectorId", MetaUtils::GetSectorMap(mapId));
}

void BasePlayerInfoController::ResponseOnVipRank(const Value& rank) const {
    Node().SetItem("vipLevel", VipPath(ToText(rank)));
}

}  // namespace qd
