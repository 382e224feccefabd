#include "Game/Controllers/Combat/BattleParticipants.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Logger.h"
#include "QDProto/BattleState.h"

namespace qd {

int BattleParticipants::IndexOf(int userId) const {
    for (int slot = 0; slot < LIMIT; ++slot)
        if (mSlots[slot] && mSlots[slot]->UserId() == userId) return slot;
    return NONE;
}

bool BattleParticipants::AreAllPlayers() const {
    return std::ranges::all_of(mSlots, [](const auto& slot) { return !slot || slot->IsPlayer(); });
}

void BattleParticipants::Clear() {
    for (auto& slot : mSlots) slot.reset();
    mRefused.clear();
}

int BattleParticipants::FindSlot(const comms::PlayerState& player) const {
    const bool isComputer = player.userid < CombatBattleParticipantInfo::FIRST_PLAYER;
    if (mRole == Role::SPECTATOR && isComputer) return mSlots[1] ? NONE : 1;
    if (mRole == Role::FIGHTER && player.userid == Config::Inst().USER_ID_INT && !mSlots[0]) return 0;
    const bool isAlly = mSlots[0] && mSlots[0]->Side() == player.side;
    int first = isAlly ? 2 : 1;
    if (mRole == Role::SPECTATOR) first = 0;
    for (int slot = first; slot < LIMIT; ++slot)
        if (!mSlots[slot]) return slot;
    return NONE;
}

CombatBattleParticipantInfo* BattleParticipants::Add(const comms::PlayerState& player) {
    static constexpr Logger log = Log::GetLoggerForClass<BattleParticipants>();
    const int slot = FindSlot(player);
    if (slot != NONE) return &mSlots[slot].emplace(slot, player);
    if (mRefused.insert(player.userid).second) log.Warn("No slot is left for participant ", *player.userid);
    return nullptr;
}

}  // namespace qd
