// Buttons that look different while the player has time tokens.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

class BaseController;

// Base class of buttons that finish work. They show the price in coins or, if the player has time tokens for this work,
// "speed up".
class TimeTokenOffer : public ContextBindComponent {
    DESCRIBED(TimeTokenOffer, ContextBindComponent)
public:
    FIELD(std::vector<WeakRef<SceneObject>>, m_Coins);  // visible while the button shows a price in coins
    FIELD(std::vector<WeakRef<SceneObject>>, m_Boost);  // visible while the button says "speed up"
    FIELD(std::string, m_InstantCostContextPath) = "instCost";
    DESCRIBED_END
protected:
    void OnEnabled() override;
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
    virtual bool HasToken(const BaseController& base, Context& context) = 0;
private:
    void SetButtonDefaultState(bool defaultState) const;
    std::string mBindString;
};

// For a button that finishes work which has already begun. The button's path in the data tree leads to a building, to a
// queue, or to the work in a queue.
class ContextInstantButtonBoostComponent : public TimeTokenOffer {
    DESCRIBED(ContextInstantButtonBoostComponent, TimeTokenOffer)
    // For repair yards, which can repair a fleet while they are being upgraded or repaired. If true, the button
    // finishes the work on the yard, not the work on the fleet.
    FIELD(bool, m_OverrideCurrentContextProcess) = false;
    DESCRIBED_END
protected:
    bool HasToken(const BaseController& base, Context& context) override;
};

// For a button that begins new work. If the player pays coins, the work is finished at once. If they use tokens, the
// work begins as usual, and the tokens shorten it.
class ContextDialogInstantCompleteBoostComponent : public TimeTokenOffer {
    DESCRIBED(ContextDialogInstantCompleteBoostComponent, TimeTokenOffer)
    // the queue for the work, such as "conship"; if empty, the player can't use tokens
    FIELD(std::string, m_ProcessQueueName);
    FIELD(std::string, m_ObjectContextPath);  // the item that will be made; if empty, the item that the dialog shows
    DESCRIBED_END
protected:
    bool HasToken(const BaseController& base, Context& context) override;
};

}  // namespace qd
