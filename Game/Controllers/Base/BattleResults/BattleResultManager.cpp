#include "Game/Controllers/Base/BattleResults/BattleResultManager.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"

namespace qd {

BattleResultManager::BattleResultManager(const BaseController& base)
    : mBattleResults(base.FindAllObjectsOf<BattleResultController>()) {
    std::erase_if(mBattleResults, [](const Entry& entry) { return entry->IsDisposed() || !entry->IsComplete(); });
    std::ranges::stable_sort(mBattleResults, {}, [](const Entry& entry) { return entry->TimeSince(); });
}

// Checks the outcome first, as a server may name a winner even for a draw.
bool BattleResultManager::HasWon(const BattleResultController& entry) {
    return entry.Node().GetValueOrElse("outcome", 0) != static_cast<int>(BattleResultOutcome::Draw)
        && entry.CurrentPlayerAttacker() == entry.CurrentPlayerWinner();
}

std::vector<BattleResultManager::Entry> BattleResultManager::Between(Attacker attacker, Text opponent) const {
    std::vector<Entry> found;
    std::ranges::copy_if(mBattleResults, std::back_inserter(found),
        [&](const Entry& entry) { return IsBy(*entry, attacker) && entry->Opponent() == opponent; });
    return found;
}

int BattleResultManager::Count(Attacker attacker, Text opponent) const {
    const std::vector<Entry> attacks = Between(attacker, opponent);
    return static_cast<int>(std::ranges::count_if(attacks, [](const Entry& entry) { return HasWon(*entry); }));
}

std::string BattleResultManager::MostFrequent(Attacker attacker) const {
    std::string most;
    int best = 0;
    for (const Entry& entry : mBattleResults)
        if (const std::string opponent = entry->Opponent();
            IsBy(*entry, attacker) && HasWon(*entry) && Count(attacker, opponent) > best) {
            most = opponent;
            best = Count(attacker, opponent);
        }
    return most;
}

}  // namespace qd
