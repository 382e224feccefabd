#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

// What something costs, "cost" with "Ore", "Rads" and so on: a picture and an amount for each that isn't 0. Time has a
// place of its own.
class CostLine : public ContextKeysComponent {
    DESCRIBED(CostLine, ContextKeysComponent)
public:
    FIELD(std::string, m_Cost) = "cost";
    FIELD(std::string, m_Stores) = "/instances.base";  // where "Ore.cur" says what the player has
    FIELD(TemplateRef, m_Item);                        // with a `CostAmount`
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Items);
    FIELD(WeakRef<SceneObject>, m_Time);  // hidden when it takes none
    FIELD(WeakRef<Label>, m_TimeText);
    FIELD(WeakRef<Label>, m_OldTime);  // what it would be without a discount, while one runs
    FIELD(int, m_MostBesideOld) = 9;   // with more amounts there is no room for it
    FIELD(bool, m_IsGain) = false;     // the player gets it
    FIELD(int, m_Most) = 9;            // of more amounts the last ones are told by their number, "+2"
    FIELD(WeakRef<Label>, m_More);     // here
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    std::string_view KeysAt() const override { return m_Cost; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// On a button that begins something: how much quicker it is while a discount runs, "–10 %". Else it hides.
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

// An amount on its label, red while the player has less.
class CostAmount : public ContextBindComponent {
    DESCRIBED(CostAmount, ContextBindComponent)
    DESCRIBED_END
public:
    void SetAmount(int64_t amount, bool isGain = false);
    int64_t Amount() const { return mAmount; }
    void SetShort(bool value);  // "124K", never less than it is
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

// Where the amounts of a `CostLine` would become too small to read, they are told in short, and stand in two lines if
// there is room for these.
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
    size_t Look() const;  // a hash: it changes with the amounts and with the room
    size_t mFitted = 0;
};

// How much there is of something: millions are told in short, "12.3M", or less where there is little room.
class AmountLabel : public ContextLabelComponent {
    DESCRIBED(AmountLabel, ContextLabelComponent)
    FIELD(bool, m_SavesRoom) = false;  // on a narrow screen "351K", too
    FIELD(int, m_ShortFrom) = 7;       // digits
    DESCRIBED_END
protected:
    void OnCreated() override;
    void UpdateValue(Context& context) override;
};

// A price, which may be "Free".
class PriceLabel : public ContextLabelComponent {
    DESCRIBED(PriceLabel, ContextLabelComponent)
    DESCRIBED_END
protected:
    void UpdateValue(Context& context) override;
};

}  // namespace qd
