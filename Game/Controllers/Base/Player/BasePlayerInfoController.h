#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// The player's own data: name, level, experience, medals ("lbScore"), home, and how long the base is protected.
class BasePlayerInfoController : public BaseObjectController {
public:
    void Init() override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    int SectorId() const { return Node().GetValueOrElse("sectorId", 0); }
    bool ProtectionActive() const { return mProtection.IsRunning(); }
    bool IsMinAllianceLevelRequirementMeet() const;
private:
    void ShowExperience() const;
    void ResponseOnProtection(int seconds) { Restart(mProtection, seconds); }
    void ResponseOnProtectionCooldown(int seconds) { Restart(mProtectionCooldown, seconds); }
    static void Restart(Countdown& countdown, int seconds);
    void ResponseOnScore(int score) const;
    void ResponseOnHome(int mapId) const;
    void ResponseOnVipRank(const Value& rank) const;

    static const PropertyTable<BasePlayerInfoController> PROPERTIES;
    Countdown mProtection{*this, "protectionProcess"};
    Countdown mProtectionCooldown{*this, "protectionCooldownProcess"};
};

}  // namespace qd
