#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

class BaseController;

// Functions about time tokens: items that shorten the work of a building. Each token is for one queue, and some are
// only for certain products.
namespace TimeTokens {
// Returns the paths, "/instances.base.ID", of all time tokens that the player may use. If `processQueue` is empty, the
// queue is that of `process`.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, const Context* process, const Context* product, std::string_view processQueue);
// Does the same for the queue with this name. Only the ship factory's dialog passes `refitPath`;
// "dialog.ShipFactory.isRefit" then says whether a ship is built or refitted.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, std::string_view processQueue, const Context* product, std::string_view refitPath);
bool IsTimeTokenValidForQueue(
    const Context& token, const Context* product, std::string_view processQueue, std::string_view refitPath);

bool AreReleased();  // the server has switched time tokens on
// the tokens for the present work of the object at this path
std::vector<std::string> FindFor(std::string_view contextPath);
// there are such tokens, and finishing the work at once would cost coins
bool CanSpeedUp(std::string_view contextPath);
// `work` is the kind of work, such as "upgrade".
bool HasTokenFor(const BaseController& base, const Context& building, std::string_view work);
// The path of the building whose work such a token would shorten now, "/instances.base.12"; empty: there is none.
std::string FindBuildingFor(const Context& tokenType);

// Call it when the player orders work for which they want to use time tokens. When the work begins, the tokens' dialog
// opens, unless the player has opened something else meanwhile: `HasPlayerGoneOn`.
void NoteWish();
bool HasPlayerGoneOn();
// These functions do the same for a new module of this type. For one call of the first, the second returns true only
// once.
void QueueTimeTokenUsagePopupOnModuleCreate(std::string_view moduleType);
bool ShouldTimeTokenUsagePopupBeQueued(std::string_view moduleType);
}  // namespace TimeTokens

}  // namespace qd
