#pragma once
#include "Game/Controllers/Combat/Ships/ShipTriggers.h"
#include "Game/Controllers/Combat/StatusModifiers.h"
#include "Game/Visual/StatusEffects.h"
#include <map>

namespace qd {

class CombatComponentController;
class CombatShipController;

// The icons beside the bars of a ship or building in a battle, one for each effect that helps or harms it.
class StatusIcons : public Disposable {
public:
    static constexpr std::string_view OF_SHIPS = "GameAssets/Ship/StatusFx/IconStatusParam",
                                      OF_BUILDINGS = "GameAssets/Modules/StatusFx/ModuleIconStatusParams";
    StatusIcons(StatusModifiers& status, std::string_view looks);
    void Dispose() override;
    // Also shows effects that a condition triggers: these build up first, and then work. Some have an icon of their own
    // while they build up.
    void FollowTriggers(CombatShipController& ship);
    void Update(const Vector2& beside);  // once a frame; or `Hide`, while the bars are hidden
    void Hide();
private:
    void OnModifier(std::string_view modifier, float left);
    void OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command);
    void OnTrigger(const ShipTriggers::ConditionalTriggerEffect& effect);
    void OnEquip(CombatComponentController& component);
    void AddWaiting(const std::string& component);
    void ShowWaiting(std::string_view component, float strength);
    Ref<StatusEffects> mRow;  // null until there is an icon to show
    const std::string mLooks;
    struct Waiting {
        std::string Icon, Needs;  // `Needs`: a value of the ship that must be above 0, if there is one
    };
    std::map<std::string, Waiting, std::less<>> mWaiting;  // the key is the component's id
    WeakRef<CombatShipController> mShip;
};

}  // namespace qd
