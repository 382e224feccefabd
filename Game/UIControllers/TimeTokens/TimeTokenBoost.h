// Buttons that look different while the player has time tokens.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

class BaseController;

// The base of buttons that finish work. They show the price in coins, or "speed up" if the player has tokens for this
// work. Subclasses decide which tokens fit.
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

// For a button that finishes work which is under way. The path of its object leads to a building, to a queue, or to the
// process in a queue.
class ContextInstantButtonBoostComponent : public TimeTokenOffer {
    DESCRIBED(ContextInstantButtonBoostComponent, TimeTokenOffer)
    FIELD(bool, m_OverrideCurrentContextProcess) = false;  // for repair yards, which may have two processes at once
    DESCRIBED_END
protected:
    bool HasToken(const BaseController& base, Context& context) override;
};

// For a button that begins new work. With coins the work is finished at once. With tokens it begins as usual, and the
// tokens shorten it.
class ContextDialogInstantCompleteBoostComponent : public TimeTokenOffer {
    DESCRIBED(ContextDialogInstantCompleteBoostComponent, TimeTokenOffer)
    FIELD(std::string, m_ProcessQueueName);   // the queue, such as "conship"; if empty, tokens can't be used
    FIELD(std::string, m_ObjectContextPath);  // the item that is to be made; if empty, the one that the dialog shows
    DESCRIBED_END
protected:
    bool HasToken(const BaseController& base, Context& context) override;
};

}  // namespace qd
