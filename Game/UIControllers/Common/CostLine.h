#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

// Shows a price with a picture of the resource beside each amount. The amounts are read from the values of "cost", such
// as "Ore" and "Rads". The time has labels of its own.
class CostLine : public ContextKeysComponent {
    DESCRIBED(CostLine, ContextKeysComponent)
public:
    FIELD(std::string, m_Cost) = "cost";
    // the path of the player's resources; "Ore.cur" below it is how much ore they have
    FIELD(std::string, m_Stores) = "/instances.base";
    FIELD(TemplateRef, m_Item);  // contains a `CostAmount`
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Items);
    FIELD(WeakRef<SceneObject>, m_Time);
    FIELD(WeakRef<Label>, m_TimeText);
    FIELD(WeakRef<Label>, m_OldTime);  // shows the time without a discount, while there is a discount
    FIELD(int, m_MostBesideOld) = 9;   // if the price has more amounts, there is no room for `m_OldTime`
    FIELD(bool, m_IsGain) = false;     // the player gets the amounts instead of paying them
    FIELD(int, m_Most) = 9;  // if the price has more amounts, `m_More` says how many aren't shown, such as "+2"
    FIELD(WeakRef<Label>, m_More);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    std::string_view KeysAt() const override { return m_Cost; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// For a button that begins some work. During a discount, shows how much less time the work takes, such as "-10%".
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

// One amount of a price. It is red if the player has less.
class CostAmount : public ContextBindComponent {
    DESCRIBED(CostAmount, ContextBindComponent)
    DESCRIBED_END
public:
    void SetAmount(int64_t amount, bool isGain = false);
    int64_t Amount() const { return mAmount; }
    void SetShort(bool value);  // whether to shorten a long number and round it up, as in "124K"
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

// Keeps the amounts of a `CostLine` readable where there is little room, with shorter numbers or two lines.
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
    size_t Look() const;  // a hash of the amounts and of the width; if it changes, the amounts are arranged again
    size_t mFitted = 0;
};

// Shows an amount. Millions are always shortened, as in "12.3M".
class AmountLabel : public ContextLabelComponent {
    DESCRIBED(AmountLabel, ContextLabelComponent)
    FIELD(bool, m_SavesRoom) = false;  // also shortens thousands on a narrow screen, as in "351K"
    FIELD(int, m_ShortFrom) = 7;       // numbers with at least this many digits are shortened
    DESCRIBED_END
protected:
    void OnCreated() override;
    void UpdateValue(Context& context) override;
};

// Shows a price in coins. A price of 0 reads "Free", or "Now" if something else is paid.
class PriceLabel : public ContextLabelComponent {
    DESCRIBED(PriceLabel, ContextLabelComponent)
    FIELD(WeakRef<SceneObject>, m_Coin);  // a picture of a coin, which is hidden beside "Now"
    DESCRIBED_END
public:
    void SetTakesMore(bool value);  // whether resources or items are paid besides the coins
protected:
    void UpdateValue(Context& context) override;
private:
    bool mTakesMore = false;
};

}  // namespace qd
