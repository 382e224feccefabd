#pragma once
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"

namespace qd {

class BaseController;

// A view of the player's battle log as it was when this was made: `BattleResultManager(base).GetNemisis()`. It manages
// nothing; the base holds the entries. Those that aren't told completely don't count.
class BattleResultManager {
    using Text = std::string_view;
    using Entry = Ref<BattleResultController>;
public:
    explicit BattleResultManager(const BaseController& base);
    std::vector<Entry> GetBattleResults() const { return mBattleResults; }  // the newest first

    // Opponents by their ids: who has beaten the player most often, and whom the player has. Empty: nobody.
    std::string GetNemisis() const { return MostFrequent(Attacker::OPPONENT); }
    std::string GetDominating() const { return MostFrequent(Attacker::PLAYER); }
    int GetNumOfSucessfullAttacksByOpponentAgainstPlayer(Text opponentId) const {
        return Count(Attacker::OPPONENT, opponentId);
    }
    int GetNumOfSuccessfulAttacksByPlayerAgainst(Text opponentId) const { return Count(Attacker::PLAYER, opponentId); }

    std::vector<Entry> GetAllSummariesOfAttacksByOpponentAgainstPlayer(Text opponentId) const {
        return Between(Attacker::OPPONENT, opponentId);
    }
    std::vector<Entry> GetAllSummariesOfAttacksByPlayerAgainst(Text opponentId) const {
        return Between(Attacker::PLAYER, opponentId);
    }
private:
    enum class Attacker { OPPONENT, PLAYER };
    static bool IsBy(const BattleResultController& entry, Attacker attacker) {
        return entry.CurrentPlayerAttacker() == (attacker == Attacker::PLAYER);
    }
    static bool HasWon(const BattleResultController& entry) {
        return entry.CurrentPlayerAttacker() == entry.CurrentPlayerWinner();
    }
    std::string MostFrequent(Attacker attacker) const;
    int Count(Attacker attacker, Text opponentId) const;
    std::vector<Entry> Between(Attacker attacker, Text opponentId) const;
    std::vector<Entry> mBattleResults;
};

}  // namespace qd
