#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// The prizes for places on the leaderboards of a war. Board "p" ranks players, board "a" ranks alliances. Neighbouring
// places with the same prizes form a step.
class LeaderboardPrizes {
public:
    // `boards` has a list of steps for each board. A step is written as [LAST PLACE, TEXT, [[PRIZE, COUNT], ...]].
    void Load(const Json& boards);
    void Describe(BaseObject& war) const;
    bool HasWaiting(const BaseObject& war) const;
    bool Knows(std::string_view board) const { return mBoards.contains(board); }
    // Updates the player's place while the war is on. 0: the player has no place.
    void UpdatePlace(BaseChange& base, BaseObject& war, std::string_view board, int place) const;
    // Sets the player's final place after the war. Later calls do nothing, since the player may have joined an alliance
    // with another place. Players who haven't fought get no prizes.
    void TellPlace(BaseChange& base, BaseObject& war, std::string_view board, int place, bool hasFought) const;
    // Players can claim only the prizes of their own place, and only once.
    const char* Claim(BaseChange& base, BaseObject& war, std::string_view board, std::string_view step) const;
    void GiveAll(BaseChange& base, BaseObject& war) const;
    // Sends the client the steps of the board, such as places 4 to 10.
    const char* List(BaseChange& base, const BaseObject& war, std::string_view board) const;
private:
    struct Step {
        int Last = 0;
        std::string Text = {};
        Amounts Prizes = {};
    };
    static std::string KeyOf(std::string_view board, size_t step, std::string_view key);
    const Step* StepAt(std::string_view board, int place) const;  // null if the place brings no prizes
    void Give(BaseChange& base, BaseObject& war, std::string_view board) const;
    std::map<std::string, std::vector<Step>, std::less<>> mBoards;
};

void SetIfNew(BaseChange& base, BaseObject& object, const std::string& key, int value);

}  // namespace qd::server
