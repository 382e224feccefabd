#pragma once
#include "Game/Controllers/Combat/CombatBattleParticipantInfo.h"
#include <array>
#include <optional>
#include <set>

namespace qd {

// The participants of a battle whose names the player sees. Slot 0 is the player, slot 1 their first opponent, and slot
// 2 an ally or another opponent. For a spectator, the slots are for the first three participants. More participants can
// fight, but they have no slot.
class BattleParticipants {
public:
    static constexpr int LIMIT = 3, NONE = -1;
    enum class Role { FIGHTER, SPECTATOR };
    explicit BattleParticipants(Role role) : mRole(role) {}

    CombatBattleParticipantInfo* At(int slot) {
        return slot >= 0 && slot < LIMIT && mSlots[slot] ? &*mSlots[slot] : nullptr;
    }
    const CombatBattleParticipantInfo* At(int slot) const { return const_cast<BattleParticipants*>(this)->At(slot); }
    int IndexOf(int userId) const;  // `NONE` for players without a slot
    CombatBattleParticipantInfo* Find(int userId) { return At(IndexOf(userId)); }
    bool AreAllPlayers() const;
    CombatBattleParticipantInfo* Add(const comms::PlayerState& player);  // returns null when no slot is left
    void Clear();
private:
    int FindSlot(const comms::PlayerState& player) const;
    const Role mRole;
    std::array<std::optional<CombatBattleParticipantInfo>, LIMIT> mSlots;
    // the ids of participants without a slot, as each is logged only once
    std::set<int> mRefused;
};

}  // namespace qd
