#include "LocalServer/Events/PlacePrizes.h"
#include "LocalServer/Base/PrizeRoad.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

static constexpr int LOCKED = 0, READY = 1, CLAIMED = 2;

static std::string KeyOf(std::string_view board, std::string_view key) { return fmt::format("{}.{}", board, key); }

void SetIfNew(BaseChange& base, BaseObject& object, const std::string& key, int value) {
    if (ValueIn(object.Values, key, -1) != value) base.Set(object, key, value);
}

void PlacePrizes::Load(const Json& boards) {
    for (const auto& [board, prizes] : boards.items())
        if (prizes.is_array())
            for (const Json& prize : prizes)
                mBoards[board].push_back({prize.at(0).get<int>(), prize.at(1).get<int>(),
                    prize.at(2).get<std::string>(), prize.at(3).get<int>()});
}

void PlacePrizes::Describe(BaseObject& war) const {
    const auto set = [&](const std::string& key, const Value& value) { war.Values.emplace_back(key, value); };
    for (const auto& [board, prizes] : mBoards) {
        set(board + ".active", 1);
        set(board + ".state", LOCKED);
        for (size_t i = 0; i < prizes.size(); ++i) {
            const std::string key = fmt::format("{}.prizes.{}.", board, i);
            set(key + "from", prizes[i].From);
            set(key + "to", prizes[i].To);
            set(key + "type", Value(prizes[i].Type));
            set(key + "quantity", prizes[i].Count);
        }
    }
}

bool PlacePrizes::HasWaiting(const BaseObject& war) const {
    return std::ranges::any_of(
        mBoards, [&](const auto& board) { return NumberIn(war.Values, KeyOf(board.first, "state")) == READY; });
}

void PlacePrizes::TellPlace(
    BaseChange& base, BaseObject& war, std::string_view board, int place, bool hasFought) const {
    if (NumberIn(war.Values, KeyOf(board, "hasFinalRank")) == 1) return;
    SetIfNew(base, war, KeyOf(board, "hasFinalRank"), 1);
    SetIfNew(base, war, KeyOf(board, "finalRank"), place);
    SetIfNew(base, war, KeyOf(board, "state"), hasFought ? READY : LOCKED);
}

void PlacePrizes::Give(BaseChange& base, BaseObject& war, std::string_view board) const {
    const auto prizes = mBoards.find(board);
    if (prizes == mBoards.end() || NumberIn(war.Values, KeyOf(board, "state")) != READY) return;
    const int place = NumberIn(war.Values, KeyOf(board, "finalRank"));
    base.Set(war, KeyOf(board, "state"), CLAIMED);
    for (const Prize& prize : prizes->second)
        if (place >= prize.From && place <= prize.To) GivePrize(base, prize.Type, prize.Count);
}

void PlacePrizes::GiveAll(BaseChange& base, BaseObject& war) const {
    for (const auto& [board, prizes] : mBoards) Give(base, war, board);
}

const char* PlacePrizes::List(BaseChange& base, const BaseObject& war, std::string_view board) const {
    const auto prizes = mBoards.find(board);
    if (prizes == mBoards.end()) return "unknown";
    std::string list;
    for (size_t i = 0; i < prizes->second.size(); ++i) (list += list.empty() ? "" : ";") += ToText(i);
    base.Tell('v', war.Id, "lp", board, list);
    return nullptr;
}

}  // namespace qd::server
