#include "QDProto/Lines.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

using Texts = std::vector<std::string>;

enum Part { MADE, WORK, VALUES, LISTS, EVENTS, PARTS };

Part PartOf(const std::vector<std::string_view>& words) {
    if (words[0] == "t" || words[0] == "n") return MADE;
    if (words[0] == "a") return WORK;
    if (words.size() < 4 || words[0] == "v" || (words[0].size() > 1 && words[0] != "s64")) return EVENTS;
    const auto isNumber = [](std::string_view name) { return name.find_first_not_of("0123456789") == name.npos; };
    return std::ranges::any_of(Split(words[2], '.'), isNumber) ? LISTS : VALUES;
}

// Reverses the messages about the base: the last object comes first, and each object's work comes before its values.
// Lists and events keep their order. Parts are fitted at the end, when all objects exist.
void SayBackwards(std::string& lines) {
    const size_t end = lines.find("\nhs\n");
    if (end == lines.npos) return;
    std::vector<std::pair<std::string, std::array<Texts, PARTS>>> objects;
    std::string fitted, backwards;
    ForEachLine(std::string_view(lines).substr(0, end), [&](std::string_view line) {
        const auto words = Split(line, ',');
        if (words[0] == "e") return (void)((fitted += line) += '\n');
        const std::string id(words.size() > 1 ? words[1] : words[0]);
        auto object = std::ranges::find(objects, id, [](const auto& each) { return each.first; });
        if (object == objects.end()) object = objects.insert(objects.end(), {id, {}});
        object->second[PartOf(words)].emplace_back(line);
    });
    std::ranges::reverse(objects);
    for (auto& [id, parts] : objects) {
        std::ranges::reverse(parts[VALUES]);
        for (const Texts& part : parts)
            for (const std::string& line : part) (backwards += line) += '\n';
    }
    lines.replace(0, end + 1, backwards + fitted);
}

// Returns the texts on the screen. They are sorted, since a list may show things in the order in which they were sent.
Texts Read(const GameRun::Change& change, std::string_view steps) {
    GameRun game(change);
    PlayedSteps(game).Play(steps);
    Texts texts;
    ForEachLine(GameRun::Texts(), [&](std::string_view line) { texts.emplace_back(line); });
    std::ranges::sort(texts);
    return texts;
}

}  // namespace

// Servers may send the same news in any order, and the client must then show the same.
TEST(MessageOrder, DoesNotChangeWhatIsShown) {
    const auto backwards = [](server::ServerOptions& options, server::World&) { options.Reorder = SayBackwards; };
    for (const char* steps : {"mission MIS_NAV_TEC_13; close; building 34; wait 1",
             "bridge 3; event-day 3; event campaign 600; reload; lamps 1; wait 2; close; tap Three dark bases; wait 2"})
        EXPECT_EQ(Read(backwards, steps), Read({}, steps)) << steps;
}

// The base's server may report the end of a battle only after the player has left it.
TEST(MessageOrder, LateBattleResultIsNotShownAgain) {
    std::string late;
    GameRun game([&](server::ServerOptions& options, server::World&) {
        options.Reorder = [&](std::string& lines) {
            if (lines.find(",BattleResult\n") != lines.npos) late += std::exchange(lines, "");
        };
    });
    PlayedSteps steps(game);
    steps.Play("fast-fleets; close; fight FLT_02; battle; wait 3; win; reads Report");
    ASSERT_FALSE(late.empty());
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.Reorder = nullptr; });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(late); });
    steps.Play("reads Radium; wait 1; lacks against Patrol");
}

}  // namespace qd
