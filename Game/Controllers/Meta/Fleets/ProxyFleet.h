#pragma once
#include "Game/Controllers/Base/Ships/BaseFleetController.h"

namespace qd {

class FleetManager;

// One of the player's fleets for tabs, menus and dialogs. Its node, "instances.fleet.ID", has all that the base knows of the fleet, and
// what its map tells while it is out. Main thread; any event may dispose it.
class ProxyFleet : public ObjectController {
    using Text = std::string_view;
public:
    static constexpr int VOICE_ACTORS = 6, FLAGSHIP_VOICE_ACTOR_INDEX = 14;

    void Init() override;                               // it has the id of its fleet in the base
    BaseFleetController* BaseFleet() const { return mBaseFleet.Hold().Get(); }

    // ---- What it is, in a word ----

    // "docked", "dockedanddestroyed", "repairing", "empty" or "battle_sp" at home; "normal", "destroyed" or "battle" while it is out;
    // "unavailable" while somebody attacks the base.
    std::string GetSimpleState() const;
    std::string GetContextMenuTag() const override { return "PlayerFleet"; }
    Text GetCurrentContextMenuState() const override;
    bool ProxyFleetDocked() const;
    bool IsAvailableForInteraction() const;             // it can take orders now
    int MapID() const { return mBaseFleet ? mBaseFleet->MetaId() : 0; }
    int Level() const { return mBaseFleet ? mBaseFleet->Level() : 0; }
    bool HasDreadnought() const { return mBaseFleet && mBaseFleet->Node().GetValueOrElse("hasDreadnought", 0) == 1; }
    bool HasAllianceFlagship() const { return mBaseFleet && mBaseFleet->Node().GetValueOrElse("flagshipTypeRedirect.isAllianceFlagship", 0) != 0; }
    Text GetSizeCategory() const;
    int VoiceActor() const { return mVoiceActorIndex; }
    bool HasAudioProperty(Text key, Text value) const override;

    Event<> OnFleetLayoutChange;                        // a ship has come or gone
    Event<> OnRedirectBindsUpdated;                     // its node leads elsewhere: bind anew
    Event<ProxyFleet&> OnMetaId;                        // it is on another map, or at home

private:
    FleetManager* Manager() const;
    void ResponseOnMetaId(int mapId);
    void ResponseOnBaseProperty(Text name, const Value& value);
    void ResponseOnEquip();
    void ChooseVoiceActor(bool hasAllianceFlagship);
    WeakRef<BaseFleetController> mBaseFleet;
    int mVoiceActorIndex = 0;
    bool mInCustomCombat = false;
};

}  // namespace qd
