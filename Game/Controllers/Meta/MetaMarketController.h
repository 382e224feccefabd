#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"

namespace qd {

class MetaFleetController;

// A black market, where fleets of players can dock. It leaves the map after some time.
class MetaMarketController : public MetaObjectController {
public:
    static constexpr Text CONTEXT_HAS_DOCKED_PLAYER_FLEET = "hasDockedPlayerFleet", ACTIVITY_PLAYER_DOCKED = "docked";
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    std::string GetContextMenuTag() const override { return Node().GetValueOrElse("type.type", ""); }
    Text GetCurrentContextMenuState() const override {
        return mAttachedPlayerFleet ? ACTIVITY_PLAYER_DOCKED : "normal";
    }

    // Whether this market is the general store. Some servers send the store with the tag of other markets. Then the
    // store is recognised by its "descriptor", the name of its picture.
    bool IsGeneralStore() const {
        return Node().GetValueOrElse("type.tag", "") == "GeneralStore"
            || Node().GetValueOrElse("type.descriptor", "").find("generalstore") != std::string::npos;
    }
    MetaFleetController* AttachedPlayerFleet() const { return mAttachedPlayerFleet.Hold().Get(); }
    // `AttachedPlayerFleet` is the player's fleet that has docked last. When this fleet leaves the market, another
    // docked fleet of the player replaces it.
    void AttachPlayerFleet(MetaFleetController& fleet);
    void DetachPlayerFleet(MetaFleetController& fleet);
    Event<> OnBlackMarketSpawn;
protected:
    virtual void OnBlackMarketInit(LineSubject, int x, int y, int speed, float remaining, float start);
private:
    static constexpr Logger log = Log::GetLoggerForClass<MetaMarketController>();
    static const LineTable<MetaMarketController> LINES;
    void AttachWhoElseIsHere(const MetaFleetController* leaving);
    void DetachFleet(MetaFleetController& fleet);
    void ShowNoDockedFleet();
    void OnAttachedPlayerFleetDisposed();
    WeakRef<MetaFleetController> mAttachedPlayerFleet;
};

}  // namespace qd
