#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

class BaseController;

// Functions about time tokens: items that shorten the work of a building. Each is for one queue, some only for certain
// products.
namespace TimeTokens {
// Returns "/instances.base.ID" of all time tokens that the player may spend. If `processQueue` is empty, the queue is
// that of the process that runs.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, const Context* process, const Context* product, std::string_view processQueue);
// The same for the queue with this name. `refitPath` is only set when the ship factory's dialog asks, which builds or
// refits as "dialog.ShipFactory.isRefit" says.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, std::string_view processQueue, const Context* product, std::string_view refitPath);
bool IsTimeTokenValidForQueue(
    const Context& token, const Context* product, std::string_view processQueue, std::string_view refitPath);

bool AreReleased();                                              // the server has switched time tokens on
std::vector<std::string> FindFor(std::string_view contextPath);  // those that fit the work of the object at this place
bool CanSpeedUp(std::string_view contextPath);  // some fit, and finishing the work at once would cost coins
// `work` is a name such as "upgrade"
bool HasTokenFor(const BaseController& base, const Context& building, std::string_view work);
// The building whose work such a token would shorten now, "/instances.base.12"; empty: none.
std::string FindBuildingFor(const Context& tokenType);

// Notes that the player wants to use time tokens for the work that they order now. Once it begins, the tokens' dialog
// opens, unless the player has gone on to something else.
void NoteWish();
bool HasPlayerGoneOn();
// The same for building a new module of this type. The question is answered with yes only once.
void QueueTimeTokenUsagePopupOnModuleCreate(std::string_view moduleType);
bool ShouldTimeTokenUsagePopupBeQueued(std::string_view moduleType);
}  // namespace TimeTokens

}  // namespace qd
