#include "Game/Controllers/Meta/Stance.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"

namespace qd {

static Stance OfRelation(const OwnerRelations& facts) {
    switch (facts.Relation.value_or(AllianceStance::NEUTRAL)) {
        case AllianceStance::AT_WAR: return Stance::WAR;
        case AllianceStance::ON_ALERT: return Stance::ALERT;
        case AllianceStance::FRIENDLY: return Stance::FRIENDLY;
        default: return Stance::NONE;
    }
}

static Stance OfPlayer(const OwnerRelations& facts) {
    if (facts.IsFriend) return Stance::FRIENDLY;
    return facts.IsFoe ? Stance::WAR : Stance::NONE;
}

static Stance OfCivilWar(const OwnerRelations& facts, StanceUse use) {
    const Stance relation = OfRelation(facts);
    if (relation == Stance::FRIENDLY) return relation;
    if (use == StanceUse::FLEET_LABEL) return relation == Stance::ALERT ? relation : Stance::WAR;
    return facts.CivilWar == PlayerRelations::CivilWar::STARTED ? Stance::WAR : Stance::ALERT;
}

Stance StanceOf(const OwnerRelations& facts, StanceUse use) {
    if (facts.IsOwn) return Stance::OWN;
    if (facts.IsAllied && use != StanceUse::FLEET) return Stance::ALLIED;
    const Stance player = OfPlayer(facts);
    if (use == StanceUse::WARP && player != Stance::NONE) return player;
    if (use != StanceUse::PLANET && facts.CivilWar != PlayerRelations::CivilWar::NONE && !facts.IsAllied)
        return OfCivilWar(facts, use);
    const Stance relation = OfRelation(facts);
    if (relation != Stance::NONE || use == StanceUse::PLANET || (use == StanceUse::ESCORT && facts.Relation))
        return relation;
    return player;
}

Stance StanceOf(std::string_view playerId, std::string_view allianceId, int homeSector, StanceUse use) {
    OwnerRelations facts{.IsOwn = !playerId.empty() && playerId == std::string_view(Config::Inst().USER_ID)};
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations()) {
        facts.IsAllied = relations->IsAllied(allianceId);
        facts.IsFriend = relations->IsFriend(playerId);
        facts.IsFoe = relations->IsFoe(playerId);
        facts.Relation = relations->RelationTo(allianceId);
        facts.CivilWar = relations->CivilWarWith(homeSector);
    }
    return StanceOf(facts, use);
}

Stance StanceOf(const MetaObjectController& object, StanceUse use) {
    return StanceOf(object.PlayerId(), object.AllianceId(), object.HomeSector(), use);
}

Stance StanceOfCargo(const MetaFleetController& wreck) {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const std::string &player = wreck.DestroyerPlayerId(), &alliance = wreck.DestroyerAlliance().Id;
    if (!relations || player.empty() || wreck.IsShared() || !MetaFleetController::AreThereThieves())
        return Stance::NONE;
    if (player == std::string_view(Config::Inst().USER_ID))
        return relations->IsInAlliance() ? Stance::ALLIED : Stance::NONE;
    if (alliance == AllianceInfo::NONE) return Stance::WAR;
    return StanceOf({.IsAllied = relations->IsAllied(alliance),
                        .IsFriend = relations->IsFriend(player),
                        .IsFoe = relations->IsFoe(player),
                        .Relation = relations->RelationTo(alliance)},
        StanceUse::ESCORT);
}

}  // namespace qd
