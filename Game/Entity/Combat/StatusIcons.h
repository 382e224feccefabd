#pragma once
#include "Game/Controllers/Combat/Ships/ShipTriggeredEffects.h"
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
    // Also shows effects that only begin under some condition.
    void FollowTriggers(CombatShipController& ship);
    // call this once a frame while the bars for health and shield are shown, otherwise call `Hide`
    void Update(const Vector2& beside);
    void Hide();
private:
    void OnModifier(std::string_view modifier, float left);
    void OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command);
    void OnTrigger(const ShipTriggeredEffects::ConditionalTriggerEffect& effect);
    void OnEquip(CombatComponentController& component);
    void AddConditionalIcon(const std::string& component);
    void ShowConditionalIcon(std::string_view component, float strength);
    Ref<StatusEffects> mRow;
    const std::string mLooks;
    struct ConditionalIcon {
        // `Needs` names a value in the ship's data. The icon is only shown while this value is above 0, or always if
        // `Needs` is empty.
        std::string Icon, Needs;
    };
    // the key is the type of the ship's part that has the effect
    std::map<std::string, ConditionalIcon, std::less<>> mConditionalIcons;
    WeakRef<CombatShipController> mShip;
};

}  // namespace qd
