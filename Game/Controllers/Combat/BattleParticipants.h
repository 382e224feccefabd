#pragma once
#include "Game/Controllers/Combat/CombatBattleParticipantInfo.h"
#include <array>
#include <optional>
#include <set>

namespace qd {

// The participants of a battle. The player has slot 0, their first opponent slot 1, an ally or another opponent slot 2.
// For a spectator, the slots hold up to three fighters. Further participants fight, too, but their names aren't shown.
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
    bool AreAllPlayers() const;                                          // none of them is played by the computer
    CombatBattleParticipantInfo* Add(const comms::PlayerState& player);  // returns null when no slot is left
    void Clear();
private:
    int FindSlot(const comms::PlayerState& player) const;
    const Role mRole;
    std::array<std::optional<CombatBattleParticipantInfo>, LIMIT> mSlots;
    // Ids of participants without a slot. Each is logged once.
    std::set<int> mRefused;
};

}  // namespace qd
