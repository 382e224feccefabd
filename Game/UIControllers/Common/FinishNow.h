#pragma once
#include <string_view>

namespace qd {

class ModuleController;
class SceneObject;

enum class PriceOnButton {
    YES,
    NO  // the button doesn't show the price, so a popup always asks whether to pay it
};

// Finishes at once what a building is doing, such as research. If the player has time tokens for this, they are
// offered. Otherwise a popup asks whether to pay coins.
void FinishNow(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceOnButton shown = PriceOnButton::YES);
// Like `FinishNow`, but only for what is under way in the queue with this name, such as "build".
void FinishWorkIn(std::string_view queue, const SceneObject* source, std::string_view analyticsReason,
    PriceOnButton shown = PriceOnButton::YES);
// Like `FinishNow`, but always for coins, even if the player has time tokens.
void FinishForCoins(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceOnButton shown = PriceOnButton::YES);

}  // namespace qd
