#pragma once
#include "Game/Controllers/Combat/Ships/ShipTriggers.h"
#include "Game/Controllers/Combat/StatusModifiers.h"
#include "Game/Visual/StatusEffects.h"

namespace qd {

// What helps and harms a ship or building in a battle, as icons beside its bars. They come and go as its controller
// says.
class StatusIcons : public Disposable {
public:
    static constexpr std::string_view OF_SHIPS = "GameAssets/Ship/StatusFx/IconStatusParam",
                                      OF_BUILDINGS = "GameAssets/Modules/StatusFx/ModuleIconStatusParams";
    StatusIcons(StatusModifiers& status, std::string_view looks);
    void Dispose() override;
    // what comes when something has happened: it builds up, then it works
    void FollowTriggers(ShipTriggers& triggers);
    void Update(const Vector2& beside);  // once a frame
private:
    void OnModifier(std::string_view modifier, float left);
    void OnCommand(std::string_view modifier, const StatusModifiers::Parameters& command);
    void OnTrigger(const ShipTriggers::ConditionalTriggerEffect& effect);
    Ref<StatusEffects> mRow;  // none until there is something to show
    const std::string mLooks;
};

}  // namespace qd
