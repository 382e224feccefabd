#include "Game/Controllers/Meta/MapBattles.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/MetaFleetController.h"

namespace qd {

constexpr std::string_view NO_FLEET = ">/static.emptyMetaFleet";

static bool IsCoopEnemy(const MetaObjectController& object) {
    const auto* fleet = dynamic_cast<const MetaFleetController*>(&object);
    return fleet && object.PlayerIdInt() == MetaObjectController::OWNER_NONE && fleet->IsCoopFleet();
}

static bool IsIn(const MapBattles::Participants& participants, const MetaObjectController& object) {
    return std::ranges::count(participants, &object, &Ref<MetaObjectController>::Get) > 0;
}

static bool IsOfAPlayer(const MetaObjectController& object) {
    return object.IsOwnedByLocalPlayer() || object.IsOwnedByEnemyPlayer();
}

Context& MapBattles::NodeOf(Text battleId) const { return *mMap.CurrentContext()->Get(battleId); }

// ---- Joining and leaving ----

void MapBattles::RegisterBattle(Text battleId, MetaObjectController& object) {
    const auto found = mBattles.find(battleId);
    if (found == mBattles.end()) mMap.CheckBattleName(battleId);
    else if (IsIn(found->second, object)) return;
    Forget(object);
    const Ref<Context> node = &NodeOf(battleId);
    const std::string link = ">/" + object.FullContextStr();
    Participants& participants = mBattles[std::string(battleId)];
    participants.emplace_back(&object);
    node->SetItem("participants." + object.Id(), link);
    if (!node->Exists("playerFleet")) node->SetItem("playerFleet", NO_FLEET);
    if (object.IsOwnedByLocalPlayer()) node->SetItem("playerFleet", link);
    if (!node->Exists("coopLeader")) node->SetItem("coopLeader", NO_FLEET);
    node->SetItem("numParticipants", static_cast<int>(participants.size()));
    UpdateBattleParticipantCount(object);
}

void MapBattles::UpdateBattleParticipantCount(const MetaObjectController& object) {
    constexpr int ALWAYS = 2;
    const auto battle = std::ranges::find_if(mBattles, [&](const auto& battle) { return IsIn(battle.second, object); });
    if (battle == mBattles.end()) return;
    Context& node = NodeOf(battle->first);
    const int slots = object.Node().GetValueOrElse("fleetTemplate.maxAssistingPlayers", 0) + ALWAYS;
    if (node.GetValueOrElse("totalSlotsAvailable", -1) < slots) node.SetItem("totalSlotsAvailable", slots);
}

void MapBattles::SetCoopLeader(const MetaObjectController& object) {
    if (Has(object.BattleId()) && IsOfAPlayer(object))
        NodeOf(object.BattleId()).SetItem("coopLeader", ">/" + object.FullContextStr());
}

void MapBattles::End(Battles::iterator battle) {
    const std::string node = mMap.InstancePath() + "." + battle->first;
    mBattles.erase(battle);
    Context::Root().ClearData(node);
}

void MapBattles::Forget(const MetaObjectController& object) {
    for (auto next = mBattles.begin(); next != mBattles.end();) {
        const auto battle = next++;
        if (IsIn(battle->second, object)) return Leave(battle, object);
    }
}

void MapBattles::Leave(Battles::iterator battle, const MetaObjectController& object) {
    log.Info("Battle '", battle->first, "' removing participant ", object.Id());
    std::erase_if(battle->second, [&](const auto& participant) { return participant.Get() == &object; });
    if (battle->second.empty()) return End(battle);
    Context& node = NodeOf(battle->first);
    Context::Root().ClearData(mMap.InstancePath() + "." + battle->first + ".participants." + object.Id());
    node.SetItem("numParticipants", static_cast<int>(battle->second.size()));
    if (object.IsOwnedByLocalPlayer()) {  // another object of the player may still be in this battle
        const auto own = std::ranges::find_if(
            battle->second, &MetaObjectController::IsOwnedByLocalPlayer, &Ref<MetaObjectController>::Get);
        node.SetItem(
            "playerFleet", own == battle->second.end() ? std::string(NO_FLEET) : ">/" + (*own)->FullContextStr());
    }
    if (object.IsLeader() && IsOfAPlayer(object)) node.SetItem("coopLeader", NO_FLEET);
}

void MapBattles::Clear() {
    while (!mBattles.empty()) End(mBattles.begin());
}

// ---- Participants ----

const MapBattles::Participants* MapBattles::GetBattleParticipants(Text battleId) const {
    const auto found = mBattles.find(battleId);
    return found == mBattles.end() ? nullptr : &found->second;
}

MetaObjectController* MapBattles::GetFirstPlayerBattleObject(const MetaObjectController* object) const {
    const Participants* participants = object ? GetBattleParticipants(object->BattleId()) : nullptr;
    if (!participants) return nullptr;
    const auto found = std::ranges::find_if(
        *participants, [](const auto& participant) { return participant->IsOwnedByLocalPlayer(); });
    return found == participants->end() ? nullptr : found->Get();
}

bool MapBattles::HasEnemyPlayer(Text battleId) const {
    const Participants* participants = GetBattleParticipants(battleId);
    return participants && std::ranges::any_of(*participants, [](const auto& participant) {
        return participant->IsOwnedByEnemyPlayer();
    });
}

bool MapBattles::IsCoopBattle(Text battleId) const {
    const Participants* participants = GetBattleParticipants(battleId);
    return participants
        && std::ranges::any_of(*participants, [](const auto& participant) { return IsCoopEnemy(*participant); });
}

MetaObjectController* MapBattles::GetCoopLeader(Text battleId) const {
    if (!IsCoopBattle(battleId)) return nullptr;
    MetaObjectController* leader = nullptr;
    for (const auto& participant : *GetBattleParticipants(battleId))
        if (participant->IsLeader() && IsOfAPlayer(*participant)) leader = participant.Get();
    return leader;
}

int MapBattles::FreeSlots(Text battleId) const {
    if (!Has(battleId)) return 0;
    const Context& battle = NodeOf(battleId);
    return battle.GetValueOrElse("totalSlotsAvailable", 0) - battle.GetValueOrElse("numParticipants", 0);
}

MetaObjectController* MapBattles::GetCoopEnemyLeader(Text battleId) const {
    const Participants* participants = GetBattleParticipants(battleId);
    if (!participants || participants->size() != 2) return nullptr;
    const auto found = std::ranges::find_if(
        *participants, [](const auto& participant) { return IsCoopEnemy(*participant); });
    return found == participants->end() ? nullptr : found->Get();
}

}  // namespace qd
