#pragma once
#include <string_view>

namespace qd {

class ModuleController;
class SceneObject;

enum class PriceRead {
    YES,
    NO  // so it is asked also of who wants no questions
};

// Ends at once what a building is busy with: with time tokens if the player has some for it, else for its price in
// coins, after the question. The answer is about what was asked: if that has ended meanwhile, nothing happens and
// nothing is paid.
void FinishNow(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceRead read = PriceRead::YES);
// The same for what a queue shows, "build". A building that is damaged meanwhile has its repair besides.
void FinishWorkIn(std::string_view queue, const SceneObject* source, std::string_view analyticsReason,
    PriceRead read = PriceRead::YES);
// whatever tokens there are
void FinishForCoins(const ModuleController& module, const SceneObject* source, std::string_view analyticsReason,
    PriceRead read = PriceRead::YES);

}  // namespace qd
