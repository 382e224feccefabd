#pragma once
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

// A player's base on its planet's map.
class PlanetBaseController : public MetaObjectController {
public:
    void Init() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || MetaObjectController::Dispatch(line); }
    std::string GetContextMenuTag() const override { return IsOwnedByLocalPlayer() ? "PlayerBase" : "EnemyBase"; }
    Text GetCurrentContextMenuState() const override;
    std::string PlayerName() const override { return mName; }
    int HomeSector() const override;
    bool IsWarship() const override { return true; }
    float RemainingTime() const override { return mRepair.IsRunning() ? mRepair.Remaining() : -1; }
    bool IsProtected() const { return mProtection == 1; }  // the base can't be attacked now
    // `data` has the resources that a scan of the base has found: {"Ore": 120}
    void OnScanResourceResponse(const Json& data);
    void ResponseOnScan(Text json);  // the server's answer to a scan, in the form {"data": {"Ore": 120}}
    // The base's turrets, such as "4*TurretA,DC_01:GunA" for four turrets with this gun, and the definition of the
    // fleet that guards the base. Empty until the server has sent them.
    const std::string& Turrets() const { return mTurrets; }
    const std::string& Guards() const { return mGuards; }
    Event<> OnScanned;
private:
    static const LineTable<PlanetBaseController> LINES;
    void ResponseOnConstAttr(LineSubject, float x, float y, Text player);
    void ResponseOnVarAttr(LineSubject, int level, int protection, Text name, Text vipRank, std::optional<int> guards);
    void ResponseOnAlliance(LineSubject, AllianceInfo alliance);
    void ResponseOnInstanceHealth(LineSubject, float health, float repairTime);
    void ResponseOnDefence(LineSubject, Text turrets, std::optional<Text> guards);
    void WriteNameContext();
    Countdown mRepair{*this, "health"};
    std::string mName, mTurrets, mGuards;
    int mProtection = 0;
};

}  // namespace qd
