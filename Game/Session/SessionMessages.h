#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// What the player reads when the session or a battle is lost, and the question before the game quits. Main thread.
class SessionMessages : public Disposable {
public:
    SessionMessages();
    // Once the session has ended. The type names the text: "dc" lost, "to" idle, "ste" too long, "alinkc" accounts
    // linked.
    void DisplayDisconnectionMessage(std::string_view message, std::string_view type);
private:
    static constexpr Logger log = Log::GetLoggerForClass<SessionMessages>();
    void OnCombatServerFail(std::string_view message, std::string_view type);
    void CloseCombatConnectionErrorDialog(std::string_view button);
    void SpawnQuitGamePopup();
    void OnQuitGameConfirmAction(std::string_view button);
    void Reload(std::string_view button);
    void Logout();
    bool mIsBattleLost = false;  // while a message says so
};

}  // namespace qd
