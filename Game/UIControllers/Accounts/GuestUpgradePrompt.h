#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/BindableObject.h"
#include <set>

namespace qd {

// Reminds a guest, in a quiet moment, that a base without an account is lost with the device: once a session when there
// is more to lose, and once each time that the game runs when they have bought something, or when this device can't
// keep their key. There is one for each session, once the player's base is there. Main thread.
class GuestUpgradePrompt : public BindableObject {
public:
    GuestUpgradePrompt();
    static bool IsGuest();
    static void AskAfterPurchase();
    std::string GetBindString() const override;
    void UpdateBind() override;  // called when the player's level has changed
private:
    static constexpr Logger log = Log::GetLoggerForClass<GuestUpgradePrompt>();
    enum class After { LEVEL, PURCHASE, LOST_KEY };
    void OnGuestLevelUp(int level);
    static void PromptUserToUpgradeFromGuest(After what);
    static void Ask(After what);
    static inline std::set<After> sAskedAfter;
    int mPreviousLevel = -1;
};

}  // namespace qd
