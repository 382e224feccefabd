#pragma once
#include "Game/Controllers/Base/BattleResults/BattleResultController.h"

namespace qd {

class BaseController;

// Answers questions about the player's battle log, such as who has beaten the player most often. The log is read once,
// when this object is made.
class BattleResultManager {
    using Text = std::string_view;
    using Entry = Ref<BattleResultController>;
public:
    explicit BattleResultManager(const BaseController& base);
    std::vector<Entry> GetBattleResults() const { return mBattleResults; }  // the newest first

    // The opponent who has beaten the player most often, and the opponent whom the player has beaten most often. Both
    // are values of `BattleResultController::Opponent`; empty: there is none.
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
    static bool HasWon(const BattleResultController& entry);  // whether the attacker has won
    std::string MostFrequent(Attacker attacker) const;
    int Count(Attacker attacker, Text opponent) const;
    std::vector<Entry> Between(Attacker attacker, Text opponent) const;
    std::vector<Entry> mBattleResults;
};

}  // namespace qd
