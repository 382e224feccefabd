#pragma once
#include "Game/Controllers/Combat/CombatBattleParticipantInfo.h"
#include <array>
#include <optional>
#include <set>

namespace qd {

// Who fights: the player in slot 0, their first opponent in slot 1, an ally or another opponent in slot 2. Whoever
// watches sees up to three fighters there. Any others aren't shown by name, but fight all the same.
class BattleParticipants {
public:
    static constexpr int LIMIT = 3, NONE = -1;
    enum class Role { FIGHTER, SPECTATOR };
    explicit BattleParticipants(Role role) : mRole(role) {}

    CombatBattleParticipantInfo* At(int slot) {
        return slot >= 0 && slot < LIMIT && mSlots[slot] ? &*mSlots[slot] : nullptr;
    }
    const CombatBattleParticipantInfo* At(int slot) const { return const_cast<BattleParticipants*>(this)->At(slot); }
    int IndexOf(int userId) const;  // `NONE` for others
    CombatBattleParticipantInfo* Find(int userId) { return At(IndexOf(userId)); }
    bool AreAllPlayers() const;                                          // no computer among them
    CombatBattleParticipantInfo* Add(const comms::PlayerState& player);  // null when there is no slot left
    void Clear();
private:
    int FindSlot(const comms::PlayerState& player) const;
    const Role mRole;
    std::array<std::optional<CombatBattleParticipantInfo>, LIMIT> mSlots;
    // ids of fighters without a slot, each of which is logged once
    std::set<int> mRefused;
};

}  // namespace qd
