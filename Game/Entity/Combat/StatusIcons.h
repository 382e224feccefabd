#pragma once
#include "Game/Controllers/Combat/Ships/ShipTriggers.h"
#include "Game/Controllers/Combat/StatusModifiers.h"
#include "Game/Visual/StatusEffects.h"
#include <map>

namespace qd {

class CombatComponentController;
class CombatShipController;

// What helps and harms a ship or building in a battle, as icons beside its bars. They come and go as its controller
// says.
class StatusIcons : public Disposable {
public:
    static constexpr std::string_view OF_SHIPS = "GameAssets/Ship/StatusFx/IconStatusParam",
                                      OF_BUILDINGS = "GameAssets/Modules/StatusFx/ModuleIconStatusParams";
    StatusIcons(StatusModifiers& status, std::string_view looks);
    void Dispose() override;
    // What comes when something has happened: it builds up, then it works. Some show before that they wait for it.
    void FollowTriggers(CombatShipController& ship);
    void Update(const Vector2& beside);  // once a frame, or:
    void Hide();
private:
    void OnModifier(std::string_view modifier, float left);
    void OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command);
    void OnTrigger(const ShipTriggers::ConditionalTriggerEffect& effect);
    void OnEquip(CombatComponentController& component);
    void AddWaiting(const std::string& component);
    void ShowWaiting(std::string_view component, float strength);
    Ref<StatusEffects> mRow;  // none until there is something to show
    const std::string mLooks;
    struct Waiting {
        std::string Icon, Needs;  // what of the ship must be more than 0 for it; empty: nothing
    };
    std::map<std::string, Waiting, std::less<>> mWaiting;  // by components
    WeakRef<CombatShipController> mShip;
};

}  // namespace qd
