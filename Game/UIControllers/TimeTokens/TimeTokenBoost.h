// Buttons that know whether the player has time tokens.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

class BaseController;

// Has two looks: its price in coins, or "speed up" while the player has tokens for the same. A subclass knows which
// tokens fit.
class TimeTokenOffer : public ContextBindComponent {
    DESCRIBED(TimeTokenOffer, ContextBindComponent)
public:
    FIELD(std::vector<WeakRef<SceneObject>>, m_Coins);  // seen while coins are asked for
    FIELD(std::vector<WeakRef<SceneObject>>, m_Boost);  // seen in place of them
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

// On a button that ends a process. Its place in the data tree is that of a building, of a queue, or of a process of
// one.
class ContextInstantButtonBoostComponent : public TimeTokenOffer {
    DESCRIBED(ContextInstantButtonBoostComponent, TimeTokenOffer)
    FIELD(bool, m_OverrideCurrentContextProcess) = false;  // for a repair yard, which may do two things at once
    DESCRIBED_END
protected:
    bool HasToken(const BaseController& base, Context& context) override;
};

// In a dialog that begins a process. Coins finish it at once; with tokens it begins as usual, and they speed it up.
class ContextDialogInstantCompleteBoostComponent : public TimeTokenOffer {
    DESCRIBED(ContextDialogInstantCompleteBoostComponent, TimeTokenOffer)
    FIELD(std::string, m_ProcessQueueName);   // "conship"; none: always coins
    FIELD(std::string, m_ObjectContextPath);  // the item that is to be made; if empty, what the dialog shows
    DESCRIBED_END
protected:
    bool HasToken(const BaseController& base, Context& context) override;
};

}  // namespace qd
