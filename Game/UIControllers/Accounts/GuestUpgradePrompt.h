#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/BindableObject.h"
#include <set>

namespace qd {

// Reminds guests that they lose their base if they lose the device, and offers to link an account. There is one object
// for each session. Main thread.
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
