#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// What the places on the boards of a war bring, once it is over. Those that bring the same are one step, "BOARD.STEP",
// with its prizes; the one where the player stands is "claimable", and "BOARD.state" says whether they can take it. "p"
// are the captains, "a" the alliances.
class PlacePrizes {
public:
    void Load(const Json& boards);  // {"p": [[LAST PLACE, TEXT, [[TYPE, COUNT]]]]}
    void Describe(BaseObject& war) const;
    bool HasWaiting(const BaseObject& war) const;
    bool Knows(std::string_view board) const { return mBoards.contains(board); }
    // The player's place while the war is on; 0: none.
    void UpdatePlace(BaseChange& base, BaseObject& war, std::string_view board, int place) const;
    // The final place; who hasn't fought gets nothing for it. Told once: neighbours may change sides later.
    void TellPlace(BaseChange& base, BaseObject& war, std::string_view board, int place, bool hasFought) const;
    // "BOARD,STEP": only the player's own, and once
    const char* Claim(BaseChange& base, BaseObject& war, std::string_view board, std::string_view step) const;
    void GiveAll(BaseChange& base, BaseObject& war) const;
    const char* List(BaseChange& base, const BaseObject& war, std::string_view board) const;  // "lp,BOARD"
private:
    struct Step {
        int Last = 0;  // place that it is for
        std::string Text = {};
        Amounts Prizes = {};
    };
    static std::string KeyOf(std::string_view board, size_t step, std::string_view key);
    const Step* StepAt(std::string_view board, int place) const;  // null for 0 and those far behind
    void Give(BaseChange& base, BaseObject& war, std::string_view board) const;
    std::map<std::string, std::vector<Step>, std::less<>> mBoards;
};

void SetIfNew(BaseChange& base, BaseObject& object, const std::string& key, int value);

}  // namespace qd::server
