#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/JSONKey.h"
#include "Platform/Base/Object.h"
#include <optional>

namespace qd {

class Context;

enum class BattleResultOutcome { Loss, Win, Draw };
struct BattleResultOutcomeDisplay {
    BattleResultOutcome Outcome = BattleResultOutcome::Draw;
    std::string_view DisplayString = "[/s.battle_draw:U]";  // the outcome as a text for the player
    // The message with which the player may brag of the outcome, below "dialog.bragMessages"; empty: none.
    std::string_view BragString = {};
};

struct ShipResult {
    DESCRIBED_RECORD(ShipResult)
    JSON_FIELD("i", std::string, shipType);
    JSON_FIELD("h", float, health) = 0;  // percent
    JSON_FIELD("r", float, recoveredHealth) = 0;
    JSON_FIELD("s", std::string, skinId);
    DESCRIBED_END
};
struct ModuleResult {
    DESCRIBED_RECORD(ModuleResult)
    JSON_FIELD("i", std::string, moduleType);
    JSON_FIELD("h", float, health) = 0;
    JSON_FIELD("s", std::string, skinId);
    DESCRIBED_END
    bool IsBuilding() const;  // false: it only holds a wall
};
struct ResourceResult {
    DESCRIBED_RECORD(ResourceResult)
    JSON_FIELD("i", std::string, resType);
    JSON_FIELD("h", int, amount) = 0;  // by how much the resource has changed
    JSON_FIELD("s", int, start) = 0;
    JSON_FIELD("b", int, bonus) = 0;
    DESCRIBED_END
};

// A participant of the battle: a player or a computer.
struct PlayerResult {
    DESCRIBED_RECORD(PlayerResult)
    FIELD(std::string, playerName);
    FIELD(int, id) = 0;
    FIELD(int, avatarId) = 0;
    FIELD(int, overrideLevel) = 0;  // 1 or more: the level that is shown in place of the others
    FIELD(std::string, fleetCommanderId);
    FIELD(int64_t, fleetCommanderXPStart) = 0;
    FIELD(int64_t, fleetCommanderXPGain) = 0;
    FIELD(int, outcome) = 0;
    FIELD(int, scoreDelta) = 0;  // how many medals were won or lost
    FIELD(int, resCap) = 0;      // how much its ships can carry
    FIELD(int, isAtt) = 0;
    FIELD(int, health) = 0;  // percent; if the server doesn't send it, the average of the player's ships or modules
    FIELD(int, recoveredHealth) = 0;
    FIELD(std::string, allianceTag);
    FIELD(int, baseLevel) = 0;
    FIELD(int, fleetLevel) = 0;
    FIELD(int, side) = 0;
    FIELD(int, contribution) = 0;
    FIELD(std::string, templateId);
    FIELD(std::string, targetId);
    FIELD(int, damageReceived) = 0;
    FIELD(std::vector<ShipResult>, ships);
    JSON_FIELD("base", std::vector<ModuleResult>, modules);
    // No value: the server hasn't sent any.
    JSON_FIELD("res", std::optional<std::vector<ResourceResult>>, resources);
    FIELD(std::optional<std::vector<int>>, stars);
    DESCRIBED_END

    static constexpr int NOT_TOLD = -1;  // the server hasn't sent the health
    bool IsMostValuable = false;         // the best player of a side with several
    bool IsLocalPlayer() const;
    static constexpr int FIRST_PLAYER = 1000;  // players have this id or a higher one, computers a lower one
    bool IsComputer() const { return id < FIRST_PLAYER; }
    bool HasBase() const { return !modules.empty(); }
    BattleResultOutcome BattleOutcome() const {
        if (outcome == 0) return BattleResultOutcome::Loss;
        return outcome == 1 ? BattleResultOutcome::Win : BattleResultOutcome::Draw;
    }
    // The definition of a computer's fleet or target; empty for players.
    std::string_view FleetIdentifier() const;
    int NumberOfStars() const { return stars ? static_cast<int>(stars->size()) : 0; }

    void WriteFleetCommander(Context& context) const;
    void WriteFullResources(Context& context) const;
};

// The report of a battle that is over. The server writes it; dialogs read it in the data tree.
class BattleResultDescr : public ZelObject {
public:
    DESCRIBED_RECORD(BattleResultDescr)
    JSON_FIELD("v", int, version) = 0;
    JSON_FIELD("r", std::string, replayId);  // the name of its recording; empty or "0": none
    FIELD(std::vector<PlayerResult>, players);
    DESCRIBED_END

    // Null if there is no report, or if it can't be read. The latter is logged, and the battle ends all the same.
    static Ref<BattleResultDescr> LoadFromJSON(std::string_view json, std::string_view battleId = {});

    std::string BattleID;
    // The next four values are only known if this client has shown the battle.
    float Seconds = 0;        // how long the battle took
    bool IsTimeOver = false;  // the battle has ended because its time was over
    int MapId = 0;            // the map where the battle took place
    std::string Fleet;        // the name of the player's fleet
    int MaxPlayersOnSide = 1;
    bool HasAI() const;
    bool IsFvF() const;  // only fleets fought, without a base
    std::string_view GetAITemplate() const;
    // Participants with the same number fought together. Older reports have no such numbers, and only say who attacked.
    int TeamOf(const PlayerResult& player) const { return version >= 8 ? player.side : player.isAtt; }
    const PlayerResult* GetLocalPlayerResult() const;  // null when the player took no part
    const BattleResultOutcomeDisplay& GetBattleResultOutcomeDisplay() const;
    std::string Title() const;  // how it ended, as a headline

    // Writes the report for the dialogs that show all of it. `context` is the node at `path`. Clear it before, as its
    // lists are only appended to. `entry` is the battle's entry in the battle log, if there is one, and has the replay.
    void WriteToContext(std::string_view path, Context& context, const Context* entry = nullptr);
    void WriteToToastContext(Context& context) const;
private:
    static constexpr Logger log = Log::GetLoggerForClass<BattleResultDescr>();
    void NamePlayers();
    void FindMostValuable();
    BattleResultOutcomeDisplay GenerateOutcomeData() const;
    void WritePlayer(Context& entry, const PlayerResult& player, bool isAlly) const;
    void WriteWhatItWas(Context& context) const;
    mutable std::optional<BattleResultOutcomeDisplay> mCachedOutcome;
};

}  // namespace qd
