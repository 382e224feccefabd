#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/JSONUtils.h"

namespace qd {

template <class T> static bool ReadValue(std::optional<T>& field, const Json& json, Reading& reading) {
    return ReadValue(field.emplace(), json, reading);
}

DESCRIBE_RECORD(ShipResult)
DESCRIBE_RECORD(ModuleResult)
DESCRIBE_RECORD(ResourceResult)
DESCRIBE_RECORD(PlayerResult)
DESCRIBE_RECORD(BattleResultDescr)

// ---- Reading the report ----

template <class T> static int MeanHealth(const std::vector<T>& parts) {
    float sum = 0;
    for (const T& part : parts) sum += part.health;
    return parts.empty() ? 0 : static_cast<int>(sum / static_cast<float>(parts.size()));
}

Ref<BattleResultDescr> BattleResultDescr::LoadFromJSON(std::string_view json, std::string_view battleId) {
    if (json.empty()) return nullptr;
    const auto report = New<BattleResultDescr>();
    if (!JSONUtils::Deserialise(json, *report, "Read battle result: " + std::string(battleId))) return nullptr;
    report->BattleID = battleId;
    report->NamePlayers();
    for (PlayerResult& player : report->players)
        if (player.health == PlayerResult::HEALTH_UNKNOWN)
            player.health = player.ships.empty() ? MeanHealth(player.modules) : MeanHealth(player.ships);
    if (report->version >= 8) report->FindMostValuable();
    return report;
}

void BattleResultDescr::NamePlayers() {
    for (PlayerResult& player : players) {
        const bool isNameless = player.playerName.empty();
        const std::string name = isNameless ? FleetTemplateName(player.templateId) : player.playerName;
        player.playerName = isNameless || name == "IVRA" ? ParticipantName(name, player.avatarId)
                                                         : PlayerNameForDisplay(name);
    }
}

void BattleResultDescr::FindMostValuable() {
    struct Side {
        int Players = 0;
        PlayerResult* Best = nullptr;
    };

    std::map<int, Side> sides;
    for (PlayerResult& player : players) {
        Side& side = sides[player.side];
        MaxPlayersOnSide = std::max(MaxPlayersOnSide, ++side.Players);
        if (player.contribution > (side.Best ? side.Best->contribution : 0)) side.Best = &player;
    }
    for (const auto& [number, side] : sides)
        if (side.Players > 1 && side.Best) side.Best->IsMostValuable = true;
}

// ---- Participants ----

bool PlayerResult::IsLocalPlayer() const { return id == Config::Inst().USER_ID_INT; }

std::string_view PlayerResult::FleetIdentifier() const {
    if (!IsComputer()) return {};
    return targetId.empty() ? templateId : targetId;
}

bool BattleResultDescr::HasAI() const { return std::ranges::any_of(players, &PlayerResult::IsComputer); }

bool BattleResultDescr::IsFvF() const { return std::ranges::none_of(players, &PlayerResult::HasBase); }

std::string_view BattleResultDescr::GetAITemplate() const {
    for (const PlayerResult& player : players)
        if (!player.FleetIdentifier().empty()) return player.FleetIdentifier();
    return {};
}

const PlayerResult* BattleResultDescr::GetLocalPlayerResult() const {
    const auto found = std::ranges::find_if(players, &PlayerResult::IsLocalPlayer);
    return found == players.end() ? nullptr : &*found;
}

// ---- Outcome ----

const BattleResultOutcomeDisplay& BattleResultDescr::GetBattleResultOutcomeDisplay() const {
    if (!mCachedOutcome) mCachedOutcome = GenerateOutcomeData();
    return *mCachedOutcome;
}

std::string BattleResultDescr::Title() const {
    constexpr std::string_view IN_CAPITALS = ":U]";
    std::string text(GetBattleResultOutcomeDisplay().DisplayString);
    if (text.ends_with(IN_CAPITALS)) text.replace(text.size() - IN_CAPITALS.size(), IN_CAPITALS.size(), "]");
    return Context::Root().Process(text);
}

// Chooses the texts for the battle's outcome. The attacker of a base can earn three stars. In `Stars`, each binary
// digit stands for one of them, beginning at the right. The second star is for the main building.
BattleResultOutcomeDisplay BattleResultDescr::GenerateOutcomeData() const {
    struct Said {
        std::string_view Display, Brag;
    };

    static constexpr struct {
        int Stars;
        Said Defender, Attacker;
    } STARS[] = {
        // clang-format off
        {0b001, {"[/s.battle_incursion:U]", "battle_incursion_defender"}, {"[/s.battle_incursion:U]", "battle_incursion_attacker"}},
        {0b010, {"[/s.battle_bridge_only_defender:U]", "battle_bridge_only_defender"}, {"[/s.battle_bridge_only_attacker:U]", "battle_bridge_only_attacker"}},
        {0b100, {"[/s.battle_minor_defeat:U]", "battle_minor_defeat"}, {"[/s.battle_minor_victory:U]", "battle_minor_victory"}},
        {0b011, {"[/s.battle_deep_incursion:U]", "battle_deep_incursion_defender"}, {"[/s.battle_deep_incursion:U]", "battle_deep_incursion_atacker"}},
        {0b111, {"[/s.battle_total_defeat:U]", "battle_total_defeat"}, {"[/s.battle_total_victory:U]", "battle_total_victory"}},
        // clang-format on
    };

    static constexpr Said SCOUTED[] = {{"[/s.battle_scouted_defender:U]", "battle_scouted_defender"},
        {"[/s.battle_scouted_attacker:U]", "battle_scouted_attacker"}};
    static constexpr Said PLAIN[] = {{"[/s.battle_defeat:U]", "battle_defeat"},
        {"[/s.battle_victory:U]", "battle_victory"}, {"[/s.battle_draw:U]", "battle_defeat"}};

    const PlayerResult* local = GetLocalPlayerResult();
    if (!local) {
        log.Remote("ERROR.BattleResultDescr.GenerateOutcomeData", "Local player not found in battle report");
        return {};
    }
    int64_t damage = 0;
    const std::vector<int>* stars = nullptr;
    for (const PlayerResult& player : players) {
        damage += player.damageReceived;
        if (player.stars) stars = &*player.stars;
    }
    const BattleResultOutcome outcome = local->BattleOutcome();
    const bool isAttacker = local->isAtt == 1;
    Said said = PLAIN[static_cast<int>(outcome)];
    if (!IsFvF() && stars && !stars->empty()) {
        int reached = 0;
        for (const int star : *stars)
            if (star >= 1 && star <= 3) reached |= 1 << (star - 1);
        for (const auto& row : STARS)
            if (row.Stars == reached) said = isAttacker ? row.Attacker : row.Defender;
    } else if (!IsFvF() && damage == 0 && version >= 6) said = SCOUTED[isAttacker];
    return {outcome, said.Display, said.Brag};
}

}  // namespace qd
