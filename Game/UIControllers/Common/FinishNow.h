#pragma once
#include <string_view>

namespace qd {

class ModuleController;
class SceneObject;

enum class PriceShown {
    YES,
    NO  // the button doesn't show the price, so every player is asked
};

// Finishes the present work of a building at once. Uses time tokens if the player has some for it, or else coins, after
// a question. If the work has ended by the time of the answer, nothing is paid.
void FinishNow(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceShown shown = PriceShown::YES);
// The same for the work in a queue, such as "build". If the building is also being repaired, the repair isn't finished.
void FinishWorkIn(std::string_view queue, const SceneObject* source, std::string_view analyticsReason,
    PriceShown shown = PriceShown::YES);
// The same, but for coins even if the player has time tokens.
void FinishForCoins(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceShown shown = PriceShown::YES);

}  // namespace qd
