#include "LocalServer/Events/LeaderboardPrizes.h"
#include "LocalServer/Base/PointPrizes.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

static constexpr int LOCKED = 0, READY = 1, CLAIMED = 2;

static std::string BoardKey(std::string_view board, std::string_view key) { return fmt::format("{}.{}", board, key); }

std::string LeaderboardPrizes::KeyOf(std::string_view board, size_t step, std::string_view key) {
    return fmt::format("{}.{}.{}", board, step + 1, key);
}

void SetIfNew(BaseChange& base, BaseObject& object, const std::string& key, int value) {
    if (ValueIn(object.Values, key, -1) != value) base.Set(object, key, value);
}

void LeaderboardPrizes::Load(const Json& boards) {
    for (const auto& [board, steps] : boards.items()) {
        if (!steps.is_array()) continue;
        for (const Json& json : steps) {
            Step step{.Last = json.at(0).get<int>(), .Text = json.at(1).get<std::string>()};
            for (const Json& prize : json.at(2))
                step.Prizes.emplace_back(prize.at(0).get<std::string>(), prize.at(1).get<int>());
            mBoards[board].push_back(std::move(step));
        }
    }
}

const LeaderboardPrizes::Step* LeaderboardPrizes::StepAt(std::string_view board, int place) const {
    const auto steps = mBoards.find(board);
    if (steps == mBoards.end() || place < 1) return nullptr;
    const auto step = std::ranges::find_if(steps->second, [&](const Step& one) { return place <= one.Last; });
    return step == steps->second.end() ? nullptr : &*step;
}

void LeaderboardPrizes::Describe(BaseObject& war) const {
    const auto set = [&](const std::string& key, const Value& value) { war.Values.emplace_back(key, value); };
    for (const auto& [board, steps] : mBoards) {
        set(BoardKey(board, "active"), 1);
        set(BoardKey(board, "state"), LOCKED);
        for (size_t i = 0; i < steps.size(); ++i) {
            set(KeyOf(board, i, "order"), static_cast<int>(i));
            set(KeyOf(board, i, "claimable"), 0);
            set(KeyOf(board, i, "text"), Value(steps[i].Text));
            set(KeyOf(board, i, "theme"), Value(steps[i].Text));
            for (size_t j = 0; j < steps[i].Prizes.size(); ++j) {
                const auto& [type, count] = steps[i].Prizes[j];
                const std::string prize = KeyOf(board, i, fmt::format("prize.{}.", j));
                set(prize + "order", static_cast<int>(j));
                set(prize + "type", Value(">!/objects." + type));
                set(prize + "quantity", count);
            }
        }
    }
}

bool LeaderboardPrizes::HasWaiting(const BaseObject& war) const {
    return std::ranges::any_of(
        mBoards, [&](const auto& board) { return NumberIn(war.Values, BoardKey(board.first, "state")) == READY; });
}

void LeaderboardPrizes::UpdatePlace(BaseChange& base, BaseObject& war, std::string_view board, int place) const {
    const auto steps = mBoards.find(board);
    if (steps == mBoards.end() || NumberIn(war.Values, BoardKey(board, "hasFinalRank")) == 1) return;
    const Step* own = StepAt(board, place);
    for (size_t i = 0; i < steps->second.size(); ++i)
        SetIfNew(base, war, KeyOf(board, i, "claimable"), &steps->second[i] == own);
}

void LeaderboardPrizes::TellPlace(
    BaseChange& base, BaseObject& war, std::string_view board, int place, bool hasFought) const {
    if (NumberIn(war.Values, BoardKey(board, "hasFinalRank")) == 1) return;
    UpdatePlace(base, war, board, hasFought ? place : 0);
    SetIfNew(base, war, BoardKey(board, "hasFinalRank"), 1);
    SetIfNew(base, war, BoardKey(board, "finalRank"), place);
    SetIfNew(base, war, BoardKey(board, "state"), hasFought ? READY : LOCKED);
}

void LeaderboardPrizes::Give(BaseChange& base, BaseObject& war, std::string_view board) const {
    if (NumberIn(war.Values, BoardKey(board, "state")) != READY) return;
    const Step* own = StepAt(board, NumberIn(war.Values, BoardKey(board, "finalRank")));
    base.Set(war, BoardKey(board, "state"), CLAIMED);
    if (!own) return;
    for (const auto& [type, count] : own->Prizes) GivePrize(base, type, count);
}

const char* LeaderboardPrizes::Claim(
    BaseChange& base, BaseObject& war, std::string_view board, std::string_view step) const {
    if (NumberIn(war.Values, BoardKey(board, "state")) != READY) return "over";
    const Step* own = StepAt(board, NumberIn(war.Values, BoardKey(board, "finalRank")));
    size_t wanted = 0;
    if (!own || !FromText(step, wanted) || wanted < 1 || &mBoards.find(board)->second.front() + wanted - 1 != own)
        return "unknown";
    Give(base, war, board);
    return nullptr;
}

void LeaderboardPrizes::GiveAll(BaseChange& base, BaseObject& war) const {
    for (const auto& [board, steps] : mBoards) Give(base, war, board);
}

const char* LeaderboardPrizes::List(BaseChange& base, const BaseObject& war, std::string_view board) const {
    const auto steps = mBoards.find(board);
    if (steps == mBoards.end()) return "unknown";
    std::string list;
    for (size_t i = 0; i < steps->second.size(); ++i) (list += list.empty() ? "" : ";") += ToText(i + 1);
    base.Tell('v', war.Id, "lp", board, list);
    return nullptr;
}

}  // namespace qd::server
