#pragma once
#include <string_view>

namespace qd {

class ModuleController;
class SceneObject;

enum class PriceRead {
    YES,
    NO  // the button doesn't say it, so even a player who wants no questions is asked
};

// Ends at once what a building is busy with: with time tokens if the player has some for it, else for its price in
// coins, after the question. The answer is about what was asked: if that has ended meanwhile, nothing happens and
// nothing is paid.
void FinishNow(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceRead read = PriceRead::YES);
// The same for the work in a queue, "build". A damaged building may have a repair besides.
void FinishWorkIn(std::string_view queue, const SceneObject* source, std::string_view analyticsReason,
    PriceRead read = PriceRead::YES);
// for coins, even if the player has time tokens
void FinishForCoins(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceRead read = PriceRead::YES);

}  // namespace qd
