#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

class BaseController;

// Functions about time tokens: items that make the work of buildings end earlier. Each token is for one kind of work,
// such as research, and some tokens are only for certain products.
namespace TimeTokens {
// Returns the paths of all time tokens that the player can use for a product. `processQueue` is the kind of work. If it
// is empty, the current work of the building `process` counts.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, const Context* process, const Context* product, std::string_view processQueue);
// Returns the paths of all time tokens that the player can use for a product. The ship factory uses one queue for new
// ships and for refits, but each of the two has its own tokens. If `isRefitPath` is empty, returns the tokens for the
// factory's current work, otherwise those for the work that the player has chosen in the factory's dialog.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, std::string_view processQueue, const Context* product, std::string_view isRefitPath);
bool IsTimeTokenValidForQueue(
    const Context& token, const Context* product, std::string_view processQueue, std::string_view isRefitPath);

bool AreReleased();  // the server has switched time tokens on
// the tokens for the current work of the object at this path
std::vector<std::string> FindFor(std::string_view contextPath);
// True if the player has a time token for the object's current work, and can't finish the work now without coins.
bool CanSpeedUp(std::string_view contextPath);
// `work` is the kind of work, such as "upgrade".
bool HasTokenFor(const BaseController& base, const Context& building, std::string_view work);
// The path of a building whose work a token of this type would shorten; empty if there is none.
std::string FindBuildingFor(const Context& tokenType);

// Call this function when the player orders work and wants to use time tokens for it. When the work begins, a dialog
// with the tokens opens, unless the player has opened another view or dialog in the meantime.
void NoteTokensWanted();
bool HasPlayerOpenedSomethingElse();
// Call the first function when the player places a new building of this type. The second function returns true once,
// when that building is created.
void QueueTimeTokenUsagePopupOnModuleCreate(std::string_view moduleType);
bool ShouldTimeTokenUsagePopupBeQueued(std::string_view moduleType);
}  // namespace TimeTokens

}  // namespace qd
