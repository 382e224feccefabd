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
    // Also shows the effects of `ShipTriggers`, which build up and then work. Some have an icon while they still wait.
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
        std::string Icon, Needs;  // `Needs`: a value of the ship that must be above 0, if there is one
    };
    std::map<std::string, Waiting, std::less<>> mWaiting;  // by components
    WeakRef<CombatShipController> mShip;
};

}  // namespace qd
