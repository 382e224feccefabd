#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/BindableObject.h"

namespace qd {

// Reminds a guest, whenever there is more to lose, that a base without an account is lost with the device. One a
// session, once the player's base is there. Main thread.
class GuestUpgradePrompt : public BindableObject {
public:
    GuestUpgradePrompt();
    static bool IsGuest();
    static void PromptUserToUpgradeFromGuest();
    // What is bought should outlive this device: asks a guest once each time that the game runs.
    static void AskAfterPurchase();
    std::string GetBindString() const override;
    void UpdateBind() override;  // the player has another level
private:
    static constexpr Logger log = Log::GetLoggerForClass<GuestUpgradePrompt>();
    void OnGuestLevelUp(int level);
    int mPreviousLevel = -1;
    bool mHasAsked = false;
};

}  // namespace qd
