#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

// Shows a price, which consists of the values of "cost", such as "Ore" and "Rads". Each amount that isn't 0 has a
// picture. The time is shown by labels of its own.
class CostLine : public ContextKeysComponent {
    DESCRIBED(CostLine, ContextKeysComponent)
public:
    FIELD(std::string, m_Cost) = "cost";
    FIELD(std::string, m_Stores) = "/instances.base";  // the place whose "Ore.cur" says how much the player has
    FIELD(TemplateRef, m_Item);                        // a template with a `CostAmount`
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Items);
    FIELD(WeakRef<SceneObject>, m_Time);  // hidden if the work takes no time
    FIELD(WeakRef<Label>, m_TimeText);
    FIELD(WeakRef<Label>, m_OldTime);  // the time without a discount, shown while there is one
    FIELD(int, m_MostBesideOld) = 9;   // if there are more amounts, `m_OldTime` is hidden for lack of room
    FIELD(bool, m_IsGain) = false;     // true: the player gets the amounts instead of paying them
    FIELD(int, m_Most) = 9;            // if there are more amounts, `m_More` says how many are left out, as in "+2"
    FIELD(WeakRef<Label>, m_More);     // see `m_Most`
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    std::string_view KeysAt() const override { return m_Cost; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// Belongs on a button that begins some work. Shows how much less time the work takes during a discount, such as
// "-10%". Hidden if there is no discount.
class PeakSpendBannerComponent : public ContextBindComponent {
    DESCRIBED(PeakSpendBannerComponent, ContextBindComponent)
    FIELD(std::string, m_Cost) = "cost";
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Banner);
    REQUIRED_FIELD(WeakRef<Label>, m_Percent);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// One amount, in red if the player has less than that.
class CostAmount : public ContextBindComponent {
    DESCRIBED(CostAmount, ContextBindComponent)
    DESCRIBED_END
public:
    void SetAmount(int64_t amount, bool isGain = false);
    int64_t Amount() const { return mAmount; }
    void SetShort(bool value);  // shows "124K" for a long number, rounded up
    std::string TextWhen(bool isShort) const;
    bool CanBePaid() const { return mCanBePaid; }
protected:
    std::string_view GetBindString() override { return "[cur]"; }
    void UpdateValue(Context& context) override;
private:
    void Show(int64_t stored);
    int64_t mAmount = 0;
    bool mCanBePaid = true, mIsGain = false, mIsShort = false;
};

// Shortens the amounts of a `CostLine` where they would become too small to read, and puts them in two lines if there
// is room for that.
class FittedAmounts : public Component, protected Follower {
    DESCRIBED(FittedAmounts, Component)
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Items);
    FIELD(bool, m_MayHaveTwoLines) = false;
    DESCRIBED_END
protected:
    void OnEnabled() override { Join(); }
    void OnDisabled() override { Leave(); }
    bool HasTargetChanged() override;
    void Follow() override;
private:
    size_t Look() const;  // a hash that changes with the amounts and with the room
    size_t mFitted = 0;
};

// Shows an amount. Millions are shortened, as in "12.3M", and smaller numbers where there is little room.
class AmountLabel : public ContextLabelComponent {
    DESCRIBED(AmountLabel, ContextLabelComponent)
    FIELD(bool, m_SavesRoom) = false;  // also shortens thousands on a narrow screen, as in "351K"
    FIELD(int, m_ShortFrom) = 7;       // numbers with at least this many digits are shortened
    DESCRIBED_END
protected:
    void OnCreated() override;
    void UpdateValue(Context& context) override;
};

// Shows a price, or "Free".
class PriceLabel : public ContextLabelComponent {
    DESCRIBED(PriceLabel, ContextLabelComponent)
    DESCRIBED_END
protected:
    void UpdateValue(Context& context) override;
};

}  // namespace qd
