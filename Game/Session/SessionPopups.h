#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// The messages that the connection to a session or a battle was lost, and the question before the game quits. Main
// thread.
class SessionPopups : public Disposable {
public:
    SessionPopups();
    // Call it once the session has ended. `type` chooses the text: "dc" connection lost, "to" player idle, "ste"
    // session too long, "alinkc" accounts linked.
    void DisplayDisconnectionMessage(std::string_view message, std::string_view type);
private:
    static constexpr Logger log = Log::GetLoggerForClass<SessionPopups>();
    void OnCombatServerFail(std::string_view message, std::string_view type);
    void CloseCombatConnectionErrorDialog(std::string_view button);
    void SpawnQuitGamePopup();
    void OnQuitGameConfirmAction(std::string_view button);
    void Reload(std::string_view button);
    void Logout();
    bool mIsBattleLost = false;
};

}  // namespace qd
