#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

class BaseController;

// Functions about time tokens: items that shorten the work of buildings. Each token is for one queue, and some are only
// for certain products.
namespace TimeTokens {
// Returns the paths of all time tokens that the player can use for a product: "/instances.base.ID". If `processQueue`
// is empty, `process` says which queue it is.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, const Context* process, const Context* product, std::string_view processQueue);
// Returns the tokens for the queue with this name. Only the ship factory's dialog sets `isRefitPath`, the path of the
// value that says whether the player refits a ship or builds a new one.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, std::string_view processQueue, const Context* product, std::string_view isRefitPath);
bool IsTimeTokenValidForQueue(
    const Context& token, const Context* product, std::string_view processQueue, std::string_view isRefitPath);

bool AreReleased();  // the server has switched time tokens on
// the tokens for the current work of the object at this path
std::vector<std::string> FindFor(std::string_view contextPath);
// whether a time token can shorten the current work of the object, and finishing the work now would cost coins
bool CanSpeedUp(std::string_view contextPath);
// `work` is the kind of work, such as "upgrade".
bool HasTokenFor(const BaseController& base, const Context& building, std::string_view work);
// The path of a building whose work a token of this type would shorten; empty if there is none.
std::string FindBuildingFor(const Context& tokenType);

// Call it when the player orders work for which they want to use time tokens. When the work begins, the tokens' dialog
// opens, unless the player has opened something else meanwhile: `HasPlayerOpenedSomethingElse`.
void NoteTokensWanted();
bool HasPlayerOpenedSomethingElse();
// Call the first function when the player places a new building of this type. The second function returns true once,
// when that building is created.
void QueueTimeTokenUsagePopupOnModuleCreate(std::string_view moduleType);
bool ShouldTimeTokenUsagePopupBeQueued(std::string_view moduleType);
}  // namespace TimeTokens

}  // namespace qd
