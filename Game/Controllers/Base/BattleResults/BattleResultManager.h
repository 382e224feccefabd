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

    // Opponents as entries call them (`Opponent`): who has beaten the player most often, and whom the player has.
    // Empty: nobody.
    std::string GetNemisis() const { return MostFrequent(Attacker::OPPONENT); }
    std::string GetDominating() const { return MostFrequent(Attacker::PLAYER); }
    int GetNumOfSucessfullAttacksByOpponentAgainstPlayer(Text opponent) const {
        return Count(Attacker::OPPONENT, opponent);
    }
    int GetNumOfSuccessfulAttacksByPlayerAgainst(Text opponent) const { return Count(Attacker::PLAYER, opponent); }

    std::vector<Entry> GetAllSummariesOfAttacksByOpponentAgainstPlayer(Text opponent) const {
        return Between(Attacker::OPPONENT, opponent);
    }
    std::vector<Entry> GetAllSummariesOfAttacksByPlayerAgainst(Text opponent) const {
        return Between(Attacker::PLAYER, opponent);
    }
private:
    enum class Attacker { OPPONENT, PLAYER };
    static bool IsBy(const BattleResultController& entry, Attacker attacker) {
        return entry.CurrentPlayerAttacker() == (attacker == Attacker::PLAYER);
    }
    static bool HasWon(const BattleResultController& entry);  // the attacker
    std::string MostFrequent(Attacker attacker) const;
    int Count(Attacker attacker, Text opponent) const;
    std::vector<Entry> Between(Attacker attacker, Text opponent) const;
    std::vector<Entry> mBattleResults;
};

}  // namespace qd
