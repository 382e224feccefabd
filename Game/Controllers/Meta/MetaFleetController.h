#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"
#include <span>

namespace qd {

// A fleet on a map: the player's own, those of other players, and those of the game. Main thread; any event may dispose it.
class MetaFleetController : public MetaObjectController {
public:
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }

    // ---- Which one it is ----

    int FleetId() const { return mFleetId; }            // among those of its owner
    std::string EscortIdentifier() const { return PlayerId() + ":" + ToText(mFleetId); }
    int HomeSector() const override { return mHomeSector; }
    const std::string& FleetTemplate() const { return mFleetTemplate; }        // "p" for a player's
    bool IsPeakFleet() const { return !mActivityTemplate.empty(); }            // of an activity
    std::string FleetMissionType() const;               // "_" without one
    std::string FleetTags() const;                      // "elite;ore": what it can be found by
    int MatchAllFleetTags(std::span<const Text> tags) const;    // how many of these it has

    // ---- What it has and does ----

    bool HasDreadnought() const { return Node().GetValueOrElse("flagshipTypeRedirect.hullCategory", "") == "dreadnought"; }
    bool HasAllianceFlagship() const { return Node().GetValueOrElse("flagshipTypeRedirect.isAllianceFlagship", 0) == 1; }
    bool IsThief() const { return Node().GetValueOrElse("thief", 0) == 1; }     // it carries stolen cargo
    int EscortState() const { return Node().GetValueOrElse("escort.state", 0); }        // 3: it escorts another one, or is escorted
    bool IsEscortTarget() const { return Node().GetValueOrElse("escort.isTarget", 0) == 1; }

    // ---- Battles that several players may join ----

    bool IsCoopFleet() const { return Node().GetValueOrElse("fleetTemplate.maxAssistingPlayers", 0) > 0; }

private:
    static const LineTable<MetaFleetController> LINES;
    void ResponseOnConstAttr(LineSubject, Text player, int fleetId, SkippedToken, std::optional<int> homePlanet, Text fleetTemplate,
        std::optional<Text> activity, std::optional<Text> tags);
    int mFleetId = 0, mHomeSector = -1;
    std::string mFleetTemplate, mActivityName, mActivityTemplate, mFleetTags;
};

}  // namespace qd
