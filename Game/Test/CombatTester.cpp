/*
 * Turns the result files of a folder into entries of the data tree and shows them in two linked
 * lists. Each readable file becomes a match below `Place`, with its summary values and one row for
 * each battle. The lists get only paths into that tree, so the entries must be added before the
 * lists are filled. Choosing a match in the first list fills the second one with its battles.
 */
#include "Game/Test/CombatTester.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include <filesystem>
#include <fmt/format.h>
#include <numeric>
#include <set>

namespace qd {

DESCRIBE(DebugCombatTester)
DESCRIBE_RECORD(DebugCombatResultJSON::PlayerResult)
DESCRIBE_RECORD(DebugCombatResultJSON::BattleResult)
DESCRIBE_RECORD(DebugCombatResultJSON::PlayerSummary)
DESCRIBE_RECORD(DebugCombatResultJSON::Time)
DESCRIBE_RECORD(DebugCombatResultJSON)

using Result = DebugCombatResultJSON;

// Fractions of a second are cut off, not rounded: 125900 milliseconds give 2 minutes and 5
// seconds.
static std::pair<int, int> MinutesAndSeconds(float milliseconds) {
    const int seconds = static_cast<int>(milliseconds / 1000);
    return {seconds / 60, seconds % 60};
}

std::string Result::BattleResult::FormattedTime() const {
    const auto [minutes, seconds] = MinutesAndSeconds(time);
    return fmt::format("{}:{}", minutes, seconds);
}

std::string Result::Time::FormattedTime() const {
    const auto [minutes, seconds] = MinutesAndSeconds(averageTime);
    return fmt::format("{}:{:02}", minutes, seconds);
}

std::string Result::FormattedRepairTime() const {
    // The remainder takes the full hours out of the minutes: 3725 seconds are 62 minutes, of which
    // 2 are left beside the hour.
    return fmt::format("{}h {:02}m {:02}s", RepairTime / 3600, RepairTime / 60 % 60, RepairTime % 60);
}

float Result::CalculateStandardDeviation(const std::vector<float>& values) {
    // A single value would lead to a division by zero below.
    if (values.size() < 2) return 0;
    const float mean = std::accumulate(values.begin(), values.end(), 0.f) / static_cast<float>(values.size());
    float sum = 0;
    for (const float value : values) sum += (value - mean) * (value - mean);
    // For 2, 4 and 6 the mean is 4 and the sum of squares 8; divided by 2 that is 4, and the
    // result is 2.
    return std::sqrt(sum / static_cast<float>(values.size() - 1));
}

// Collects the health left to one side over all battles. Whoever doesn't have the user's id counts
// as the enemy, so several enemies would go into the same sample.
float Result::GetSD(Side side) const {
    std::vector<float> left;
    for (const BattleResult& battle : battles)
        for (const PlayerResult& player : battle.players)
            if ((player.id == Config::Inst().USER_ID) == (side == Side::PLAYER)) left.push_back(player.health);
    return CalculateStandardDeviation(left);
}

// ---- Showing the results ----

static std::vector<std::string> PathsIn(const std::string& list) {
    // A list that doesn't exist gives no paths, which is the case for a match without battles.
    std::vector<std::string> paths;
    if (const Context* found = Context::Root().Exists(list))
        for (const std::string_view key : found->Keys()) paths.push_back("/" + list + "." + std::string(key));
    return paths;
}

void DebugCombatTester::Add(const Result& result) const {
    const Ref<Context> match = Context::Root().Get<ContextList>(Place + ".matches")->Get("NEW");
    match->SetPlainText("name", result.PlayerFleetId + " : " + result.EnemyFleetTemplate);
    match->SetPlainText("time",
        fmt::format(
            "{} battles of {}, level {}", result.battles.size(), result.times.FormattedTime(), result.TargetLevel));
    match->SetPlainText("repair", result.FormattedRepairTime());
    for (const auto& [side, key] : {std::pair(Result::Side::PLAYER, "own"), {Result::Side::ENEMY, "enemy"}}) {
        // Compares two truths: for the player it finds the first summary with the user's id, for
        // the enemy the first one with another id.
        const auto found = std::ranges::find(result.summary, side == Result::Side::PLAYER,
            [](const auto& one) { return one.id == Config::Inst().USER_ID; });
        // A side without a summary gets a health of 0 and so isn't marked as the winner below.
        const float health = found == result.summary.end() ? 0 : found->averageHealth;
        match->SetItem(std::string(key) + ".health", health);
        match->SetItem(std::string(key) + ".sd", result.GetSD(side));
        match->SetItem(std::string(key) + ".won", health > 0 ? 1 : 0);
    }
    for (const Result::BattleResult& battle : result.battles) {
        // Joins the rounded health of the players in the order of the file: 87.4 and 0 become "87
        // : 0".
        std::string left;
        for (const Result::PlayerResult& player : battle.players)
            left += fmt::format("{}{:.0f}", left.empty() ? "" : " : ", player.health);
        const Ref<Context> row = match->Get<ContextList>("battles")->Get("NEW");
        row->SetPlainText("name", battle.FormattedTime());
        row->SetPlainText("value", left);
    }
}

// Creates the node for the lists in the data tree. Without it, the lists wouldn't show that they are empty.
void DebugCombatTester::OnCreated() {
    ZelBehaviour::OnCreated();
    Context::Root().Get(Place);
}

void DebugCombatTester::OnFirstFrame() {
    ZelBehaviour::OnFirstFrame();
    // With the error code, a missing folder gives an empty loop instead of an exception, and the
    // lists stay empty.
    std::error_code isMissing;
    // A directory is read in no particular order; the set sorts the paths, so the matches are
    // listed by file name.
    std::set<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(Folder, isMissing)) files.insert(file.path());
    for (const std::filesystem::path& file : files) {
        Reading reading;
        Result result;
        std::string text;
        // The order matters: each test runs only if those before it succeeded, so `parse` never
        // gets text that isn't JSON. A file that fails at any point, even just by its extension,
        // is logged and skipped.
        const bool isRead = file.extension() == ".json" && ReadFile(file.string(), text) && Json::accept(text)
            && ReadValue(result, Json::parse(text), reading);
        if (isRead) Add(result);
        else Log::GetLoggerForClass<DebugCombatTester>().Error("No result of battles: ", file.string());
    }
    // Connected before the first match is chosen below, so that this choice already shows its
    // battles.
    m_Matches->OnItemSelected.Add<&DebugCombatTester::ShowBattles>(this);
    const std::vector<std::string> matches = PathsIn(Place + ".matches");
    m_Matches->ShowItems(matches);
    if (!matches.empty()) m_Matches->Choose(Value(matches.front()));
}

// Called when a match is selected. Battles belong to one match only, so nothing of the previous
// list is kept.
void DebugCombatTester::ShowBattles(const Value&, std::string_view path) {
    m_Battles->ShowItems(PathsIn(std::string(path) + ".battles"), DynamicZelTableComponent::Keep::NOTHING);
}

}  // namespace qd
