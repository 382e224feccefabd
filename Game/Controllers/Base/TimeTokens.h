#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

class BaseController;

// Items that shorten a process. Each serves one queue, some only certain products.
namespace TimeTokens {
// "/instances.base.ID" of all that the player may spend. Without a queue it is the one of the process that runs.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, const Context* process, const Context* product, std::string_view processQueue);
// `refitPath` isn't empty if the ship factory's dialog asks. It builds or refits as "dialog.ShipFactory.isRefit" says.
std::vector<std::string> GetTimeTokensForQueue(
    const BaseController& base, std::string_view processQueue, const Context* product, std::string_view refitPath);
bool IsTimeTokenValidForQueue(
    const Context& token, const Context* product, std::string_view processQueue, std::string_view refitPath);

bool AreReleased();                                              // the server has them switched on
std::vector<std::string> FindFor(std::string_view contextPath);  // for the work of the object at this place
bool CanSpeedUp(std::string_view contextPath);                   // there are some, and it would cost coins otherwise
bool HasTokenFor(const BaseController& base, const Context& building, std::string_view work);  // "upgrade"
// "/instances.base.12", whose work it shortens now; empty when there is none
std::string FindBuildingFor(const Context& tokenType);

// Their dialog opens by itself once the work that the player has ordered with them begins, unless they have gone on.
void NoteWish();
bool HasPlayerGoneOn();
// The same for a new module of this type. The answer is yes once.
void QueueTimeTokenUsagePopupOnModuleCreate(std::string_view moduleType);
bool ShouldTimeTokenUsagePopupBeQueued(std::string_view moduleType);
}  // namespace TimeTokens

}  // namespace qd
