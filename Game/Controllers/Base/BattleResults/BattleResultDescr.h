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
    std::string_view DisplayString = "[/s.battle_draw:U]";
    // The key of a message below "dialog.bragMessages". The player can send this message to boast about the outcome.
    // Empty: there is no message.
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
    bool IsBuilding() const;  // false for walls, which the report lists, too
};
struct ResourceResult {
    DESCRIBED_RECORD(ResourceResult)
    JSON_FIELD("i", std::string, resType);
    JSON_FIELD("h", int, amount) = 0;  // by how much the resource has changed
    JSON_FIELD("s", int, start) = 0;
    JSON_FIELD("b", int, bonus) = 0;
    DESCRIBED_END
};

// One participant of the battle: a player or a computer player.
struct PlayerResult {
    DESCRIBED_RECORD(PlayerResult)
    FIELD(std::string, playerName);
    FIELD(int, id) = 0;
    FIELD(int, avatarId) = 0;
    FIELD(int, overrideLevel) = 0;  // 1 or more: players see this level in place of the real one
    FIELD(std::string, fleetCommanderId);
    FIELD(int64_t, fleetCommanderXPStart) = 0;
    FIELD(int64_t, fleetCommanderXPGain) = 0;
    FIELD(int, outcome) = 0;
    FIELD(int, scoreDelta) = 0;  // medals that the participant has won; less than 0: lost
    FIELD(int, resCap) = 0;      // how much the participant's ships can carry
    FIELD(int, isAtt) = 0;
    FIELD(int, health) = 0;  // percent; `HEALTH_UNKNOWN` stands for the average of the player's ships or modules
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
    // No value if the server hasn't sent this list.
    JSON_FIELD("res", std::optional<std::vector<ResourceResult>>, resources);
    FIELD(std::optional<std::vector<int>>, stars);
    DESCRIBED_END

    static constexpr int HEALTH_UNKNOWN = -1;
    bool IsMostValuable = false;  // the best player of a side with several players
    bool IsLocalPlayer() const;
    static constexpr int FIRST_PLAYER = 1000;  // lower ids are computer players
    bool IsComputer() const { return id < FIRST_PLAYER; }
    bool HasBase() const { return !modules.empty(); }
    BattleResultOutcome BattleOutcome() const {
        if (outcome == 0) return BattleResultOutcome::Loss;
        return outcome == 1 ? BattleResultOutcome::Win : BattleResultOutcome::Draw;
    }
    // The ID of a computer player's definition. Empty for players.
    std::string_view FleetIdentifier() const;
    int NumberOfStars() const { return stars ? static_cast<int>(stars->size()) : 0; }

    void WriteFleetCommander(Context& context) const;
    void WriteFullResources(Context& context) const;
};

// The report of a finished battle, which the server creates. The client writes it into the data tree, where dialogs
// read it.
class BattleResultDescr : public ZelObject {
public:
    DESCRIBED_RECORD(BattleResultDescr)
    JSON_FIELD("v", int, version) = 0;
    JSON_FIELD("r", std::string, replayId);  // the id of the battle's recording; empty or "0": there is none
    FIELD(std::vector<PlayerResult>, players);
    DESCRIBED_END

    // Null if there is no report, or if it can't be read. An unreadable report is only logged.
    static Ref<BattleResultDescr> LoadFromJSON(std::string_view json, std::string_view battleId = {});

    std::string BattleID;
    // The next four values are only known if the player has watched the battle on this device.
    float Seconds = 0;
    bool IsTimeOver = false;
    int MapId = 0;
    std::string Fleet;
    int MaxPlayersOnSide = 1;
    bool HasAI() const;
    bool IsFvF() const;  // two sides with fleets fought, without a base
    std::string_view GetAITemplate() const;
    // The number of the participant's side. Reports before version 8 have no such number, and only say who attacked.
    int TeamOf(const PlayerResult& player) const { return version >= 8 ? player.side : player.isAtt; }
    const PlayerResult* GetLocalPlayerResult() const;  // null when the player took no part
    const BattleResultOutcomeDisplay& GetBattleResultOutcomeDisplay() const;
    std::string Title() const;

    // Writes the whole report into `context`, for dialogs. `path` is the path of `context`, and the lists in `context`
    // must be empty. `entry` is the battle's entry in the player's battle log, or null.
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
