// Writes a battle's report into the data tree, for the dialogs and toasts that show it.
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Data/BaseNames.h"
#include "Game/Utils/AllianceInfo.h"
#include "Game/Utils/SkinRules.h"
#include "Game/Utils/Stats/FleetCommanderXP.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

static Ref<Context> AddTo(ContextList& list) {
    const Ref<Context> entry = New<ContextMap>();
    list.SetItem(IContextList::ADD_TO_LIST_STR, entry);
    return entry;
}

// ---- Health, resources and experience of one participant ----

template <class T> static void WriteHealth(Context& context, T health, T recovered) {
    context.SetItem("health", health);
    context.SetItem("recoveredHealth", std::min(recovered, health));
    context.SetItem("nonRecoveredHealth", std::max(health - recovered, T{0}));
}

static void WriteCargoData(Context& context, const PlayerResult& player) {
    float start = 0, end = 0;
    if (player.resources)
        for (const ResourceResult& held : *player.resources) {
            start += static_cast<float>(held.start);
            end += static_cast<float>(held.start) + static_cast<float>(held.amount);
        }
    const auto part = [&](float amount) { return player.resCap > 0 ? amount / static_cast<float>(player.resCap) : 0; };
    const bool isOver = part(start) > 1 || part(end) > 1;
    context.SetItem("cargoStart", part(start));
    context.SetItem("cargoEnd", std::max(part(end), 0.f));
    context.SetItem("cargo.max", isOver ? 5 : 1);
    context.SetItem("maxpercentmarker", isOver ? 500 : 100);
}

static void WriteResources(Context& context, const PlayerResult& player) {
    if (player.resources)
        for (const ResourceResult& held : *player.resources) context.SetItem(held.resType, held.amount);
    else
        for (const std::string_view type : BaseNames::RESOURCE_TYPES_MAIN) context.SetItem(type, 0);
}

void PlayerResult::WriteFullResources(Context& context) const {
    const auto write = [&](std::string_view type, int start, int amount) {
        const Ref<Context> resource = context.Get(type);
        resource->SetItem("start", start);
        resource->SetItem("amount", amount);
    };
    if (resources)
        for (const ResourceResult& held : *resources) write(held.resType, held.start, held.amount);
    else
        for (const std::string_view type : BaseNames::RESOURCE_TYPES_MAIN) write(type, 0, 0);
    context.SetItem("resCap", resCap);
    WriteCargoData(*context.Get("cargo"), *this);
}

// For a commander who has reached the highest level, only the experience up to that level counts.
void PlayerResult::WriteFleetCommander(Context& context) const {
    if (fleetCommanderId.empty()) return context.ClearData("fleetCommander");
    const Ref<Context> commander = context.Get("fleetCommander");
    const int maxLevel = Context::Root().GetValueOrElse(
        "objects." + fleetCommanderId + ".maxLevel", FleetCommanderXP::NO_LIMIT);
    int64_t total = fleetCommanderXPStart + fleetCommanderXPGain;
    const int level = FleetCommanderXP::GetFleetCommanderLevelFromTotalXP(total, maxLevel).Number;
    if (maxLevel > 0 && level >= maxLevel) total = FleetCommanderXP::GetFleetCommanderTotalXP(maxLevel, 0);
    commander->SetItem("id", fleetCommanderId);
    commander->SetItem("type", ">!/objects." + fleetCommanderId);
    commander->SetItem("level", level);
    commander->SetItem("xpGain", std::max<int64_t>(total - fleetCommanderXPStart, 0));
}

// ---- Ships and modules of one participant ----

bool ModuleResult::IsBuilding() const {
    return Context::Root().GetValueOrElse("objects." + moduleType + ".category", "") != "emitter";
}

static std::string SkinOf(const std::string& type, const std::string& skin) {
    return ">!/objects." + type + ".skins." + skin;
}

static void WriteFleetData(Context& context, const PlayerResult& player) {
    const Ref<ContextList> fleet = context.Get<ContextList>("fleet");
    for (const ModuleResult& module : player.modules) {
        if (!module.IsBuilding()) continue;
        const Ref<Context> entry = AddTo(*fleet);
        entry->SetItem("type", ">!/objects." + module.moduleType);
        entry->SetItem("building", entry->GetValueOrElse("type.largeIconSprite", ""));
        WriteHealth(*entry, module.health, 0.f);
        if (module.skinId.empty()) continue;
        entry->SetItem("skinId", module.skinId);
        entry->SetItem("skin", SkinOf(module.moduleType, module.skinId));
        if (const Context* look = entry->Exists("skin")) entry->SetItem("building", SkinRules::PictureOf(*look));
    }
    for (const ShipResult& ship : player.ships) {
        const Ref<Context> entry = AddTo(*fleet);
        entry->SetItem("type", ">!/objects." + ship.shipType);
        WriteHealth(*entry, ship.health, ship.recoveredHealth);
        entry->SetItem("skinId", ship.skinId);
        entry->SetItem("picture", SkinRules::ShipPicture(ship.shipType, ship.skinId));
        entry->SetItem("skin", ship.skinId.empty() ? ">!/static.defaultSkin" : SkinOf(ship.shipType, ship.skinId));
    }
    fleet->Sort([](const ContextValue& a, const ContextValue& b) {
        const float first = a.GetContext()->GetValueOrElse("health", 0.f),
                    second = b.GetContext()->GetValueOrElse("health", 0.f);
        if (first != second) return first < second ? -1 : 1;
        return a.GetContext()->GetValueOrElse("type.tag", "").compare(b.GetContext()->GetValueOrElse("type.tag", ""));
    });
}

static int TargetLevelOf(const PlayerResult& player) {
    if (player.overrideLevel >= 1) return player.overrideLevel;
    if (!player.templateId.empty()) {
        const int rank = Context::Root().GetValueOrElse("objects." + player.templateId + ".rank", 0);
        if (rank > 0) return rank;
    }
    return player.HasBase() ? player.baseLevel : player.fleetLevel;
}

static void WritePlayerData(Context& context, const PlayerResult& player, int version) {
    context.SetItem("id", player.id);
    context.SetItem("avatarId", player.avatarId > 0 ? player.avatarId : player.id);
    context.SetPlainText("name", AllianceInfo{.Tag = player.allianceTag}.Before(player.playerName));
    context.SetItem("outcome", player.outcome);
    context.SetItem("scoreDelta", player.scoreDelta);
    context.SetItem("resCap", player.resCap);
    context.SetItem("mvp", player.IsMostValuable ? 1 : 0);
    context.SetItem("contribution", version < 8 ? 100 : player.contribution);
    context.SetItem("fleetTemplate", player.FleetIdentifier());
    WriteCargoData(context, player);
    WriteHealth(context, player.health, player.recoveredHealth);
}

void BattleResultDescr::WritePlayer(Context& entry, const PlayerResult& player, bool isAlly) const {
    player.WriteFleetCommander(entry);
    if (!player.IsComputer()) entry.SetItem("isFleet", player.HasBase() ? 0 : 1);
    if (const Context* target = player.targetId.empty() ? nullptr
                                                        : Context::Root().Exists("objects." + player.targetId))
        entry.SetItem("isFleet", target->GetValueOrElse("encounterType", "") == "Base" ? 0 : 1);
    entry.SetItem("targetLevel", TargetLevelOf(player));
    entry.SetItem("isAlly", isAlly ? 1 : 0);
    entry.SetItem("level", player.baseLevel);
    WritePlayerData(entry, player, version);
    WriteFleetData(entry, player);
}

// ---- The whole report ----

void BattleResultDescr::WriteWhatItWas(Context& context) const {
    const PlayerResult* local = GetLocalPlayerResult();
    context.SetItem("version", version);
    context.SetItem("isFvF", IsFvF() ? 1 : 0);
    context.SetItem("hasAI", HasAI() ? 1 : 0);
    context.SetItem("playerIsAtt", local ? local->isAtt : 0);
}

void BattleResultDescr::WriteToContext(std::string_view path, Context& context, const Context* entry) {
    WriteWhatItWas(context);
    context.SetItem("isCoop", MaxPlayersOnSide > 1 ? 1 : 0);
    const Ref<ContextList> allies = context.Get<ContextList>("playerTeam.players"),
                           enemies = context.Get<ContextList>("enemyTeam.players");
    const PlayerResult* local = GetLocalPlayerResult();
    const std::string display(GetBattleResultOutcomeDisplay().DisplayString);
    if (local) {
        const Ref<Context> own = context.Get("player");
        WriteResources(*own, *local);
        own->SetItem("displayStr", display);
        context.SetItem("outcome", local->outcome);
        context.SetItem("stars", local->NumberOfStars());
        context.SetItem("medals", local->scoreDelta);
        local->WriteFleetCommander(context);
    }
    for (const PlayerResult& player : players) {
        const bool isAlly = TeamOf(player) == (local ? TeamOf(*local) : 0);
        WritePlayer(*AddTo(isAlly ? *allies : *enemies), player, isAlly);
        if (player.isAtt == 1) WritePlayerData(*context.Get("attacker"), player, version);
    }
    if (local)
        allies->Sort([id = local->id](const ContextValue& a, const ContextValue& b) {
            return (b.GetContext()->GetValueOrElse("id", 0) == id ? 1 : 0)
                - (a.GetContext()->GetValueOrElse("id", 0) == id ? 1 : 0);
        });
    context.SetItem("enemy", ">!/" + std::string(path) + ".enemyTeam.players.0");
    if (entry) replayId = entry->GetValueOrElse("replay", "");
    context.SetItem("replay", replayId);
    context.SetItem("displayStr", display);
}

void BattleResultDescr::WriteToToastContext(Context& context) const {
    WriteWhatItWas(context);
    const PlayerResult* local = GetLocalPlayerResult();
    if (!local) return;
    context.SetItem("outcome", local->outcome);
    context.SetItem("stars", local->NumberOfStars());
    if (!local->HasBase()) local->WriteFullResources(*context.Get("resources"));
    context.SetItem("rewards.medals", local->scoreDelta);
    for (const std::string_view key : {"fleetCommanderId", "fleetComanderXPStart", "fleetComanderXPEnd"})
        context.ClearData(key);
    if (local->fleetCommanderId.empty() || local->fleetCommanderXPGain < 1) return;
    context.SetItem("fleetCommanderId", local->fleetCommanderId);
    context.SetItem("fleetComanderXPStart", local->fleetCommanderXPStart);
    context.SetItem("fleetComanderXPEnd", local->fleetCommanderXPStart + local->fleetCommanderXPGain);
}

}  // namespace qd
