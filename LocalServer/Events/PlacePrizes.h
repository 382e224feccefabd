#pragma once
#include "LocalServer/Base/BaseChange.h"

namespace qd::server {

// What the places on the boards of a war bring, once it is over: "BOARD.prizes.N", and "BOARD.state" says whether the
// player can take theirs. "p" are the captains, "a" the alliances.
class PlacePrizes {
public:
    void Load(const Json& boards);  // {"p": [[FROM, TO, TYPE, COUNT]]}
    void Describe(BaseObject& war) const;
    bool HasWaiting(const BaseObject& war) const;
    bool Knows(std::string_view board) const { return mBoards.contains(board); }
    // The final place; who hasn't fought gets nothing for it. Told once: neighbours may change sides later.
    void TellPlace(BaseChange& base, BaseObject& war, std::string_view board, int place, bool hasFought) const;
    void Give(BaseChange& base, BaseObject& war, std::string_view board) const;  // once
    void GiveAll(BaseChange& base, BaseObject& war) const;
    const char* List(BaseChange& base, const BaseObject& war, std::string_view board) const;  // "lp,BOARD"
private:
    struct Prize {
        int From = 1, To = 1;
        std::string Type = {};
        int Count = 1;
    };
    std::map<std::string, std::vector<Prize>, std::less<>> mBoards;
};

void SetIfNew(BaseChange& base, BaseObject& object, const std::string& key, int value);

}  // namespace qd::server
