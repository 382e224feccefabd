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

namespace qd {

DESCRIBE(DebugCombatTester)
DESCRIBE_RECORD(DebugCombatResultJSON::PlayerResult)
DESCRIBE_RECORD(DebugCombatResultJSON::BattleResult)
DESCRIBE_RECORD(DebugCombatResultJSON::PlayerSummary)
DESCRIBE_RECORD(DebugCombatResultJSON::Time)
DESCRIBE_RECORD(DebugCombatResultJSON)

using Result = DebugCombatResultJSON;

static std::pair<int, int> MinutesAndSeconds(float milliseconds) { return {static_cast<int>(milliseconds / 60000), static_cast<int>(milliseconds / 1000) % 60}; }
std::string Result::BattleResult::FormattedTime() const {
    const auto [minutes, seconds] = MinutesAndSeconds(time);
    return fmt::format("{}:{}", minutes, seconds);
}
std::string Result::Time::FormattedTime() const {
    const auto [minutes, seconds] = MinutesAndSeconds(averageTime);
    return fmt::format("{}:{:02}", minutes, seconds);
}
std::string Result::FormattedRepairTime() const { return fmt::format("{}h {:02}m {:02}s", RepairTime / 3600, RepairTime / 60 % 60, RepairTime % 60); }

float Result::CalculateStandardDeviation(const std::vector<float>& values) {
    if (values.size() < 2) return 0;
    const float mean = std::accumulate(values.begin(), values.end(), 0.f) / static_cast<float>(values.size());
    float sum = 0;
    for (const float value : values) sum += (value - mean) * (value - mean);
    return std::sqrt(sum / static_cast<float>(values.size() - 1));
}
float Result::GetSD(Side side) const {
    std::vector<float> left;
    for (const BattleResult& battle : battles)
        for (const PlayerResult& player : battle.players)
            if ((player.id == Config::Inst().USER_ID) == (side == Side::PLAYER)) left.push_back(player.health);
    return CalculateStandardDeviation(left);
}

// ---- On the screen ----

void DebugCombatTester::Show(const Result& result) const {
    const Ref<Context> row = Context::Root().Get<ContextList>(Place + ".rows")->Get("NEW");
    row->SetPlainText("name", fmt::format("{} against {}, level {}", result.PlayerFleetId, result.EnemyFleetTemplate, result.TargetLevel));
    row->SetPlainText("time", fmt::format("{} battles of {}, repaired in {}", result.battles.size(), result.times.FormattedTime(), result.FormattedRepairTime()));
    for (const auto& [side, key] : {std::pair(Result::Side::PLAYER, "own"), {Result::Side::ENEMY, "enemy"}}) {
        const bool isPlayer = side == Result::Side::PLAYER;
        const auto found = std::ranges::find_if(result.summary, [&](const auto& one) { return (one.id == Config::Inst().USER_ID) == isPlayer; });
        const float health = found == result.summary.end() ? 0 : found->averageHealth, deviation = result.GetSD(side);
        row->SetItem(std::string(key) + ".health", health);
        row->SetItem(std::string(key) + ".sd", deviation);
        row->SetItem(std::string(key) + ".won", health > 0 ? 1 : 0);
    }
}

void DebugCombatTester::OnCreated() {
    ZelBehaviour::OnCreated();
    std::error_code isMissing;
    for (const auto& file : std::filesystem::directory_iterator(Folder, isMissing)) {
        Reading reading;
        Result result;
        std::string text;
        const bool isRead = file.path().extension() == ".json" && ReadFile(file.path().string(), text) && Json::accept(text) && ReadValue(result, Json::parse(text), reading);
        if (isRead) Show(result);
        else Log::GetLoggerForClass<DebugCombatTester>().Error("No result of battles: ", file.path().string());
    }
}

}  // namespace qd
