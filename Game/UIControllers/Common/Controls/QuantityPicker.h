#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Lets the player choose a quantity, with a button for less and one for more. A press is one step. While a button is
// held, the steps grow.
class QuantityPicker : public ContextBindComponent {
    DESCRIBED(QuantityPicker, ContextBindComponent)
public:
    FIELD(int, m_Least) = 1;
    FIELD(NumberSource, m_Most) = NumberSource(1);  // the highest quantity, or a path such as "[count]"
    // If set, the chosen quantity is also written to this path of the data tree, such as
    // "dialog.mysterybox.openQuantity".
    FIELD(std::string, m_Kept);
    REQUIRED_FIELD(WeakRef<Label>, m_Number);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Less);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_More);
    METHOD(TakeAll);
    METHOD(TakeLeast);
    METHOD(OnLessHeld);
    METHOD(OnMoreHeld);
    DESCRIBED_END

    int Quantity() const { return mQuantity; }
    void SetQuantity(int quantity);  // at least `m_Least`, at most `Most()`
    int Most() const { return mMost; }
    void SetMost(int most);
    void TakeAll() { SetQuantity(mMost); }
    void TakeLeast() { SetQuantity(m_Least); }
    void OnLessHeld(bool isHeld) { Hold(-1, isHeld); }
    void OnMoreHeld(bool isHeld) { Hold(1, isHeld); }
    Event<int> OnQuantityChanged;
protected:
    void OnCreated() override;
    std::string_view GetBindString() override { return mBindString = m_Most.BindString(); }
    void UpdateValue(Context& context) override {
        if (m_Most.IsPath()) SetMost(m_Most.GetInt(context));
    }
private:
    void ResponseOnLess() { SetQuantity(mQuantity - 1); }
    void ResponseOnMore() { SetQuantity(mQuantity + 1); }
    void Hold(int direction, bool isHeld);
    void Show();
    std::string mBindString;
    int mQuantity = 1, mMost = 1;
    // By how much a held button changes the quantity next, and whether it adds (1) or takes away (-1).
    int mStep = 0, mDirection = 0;
};

}  // namespace qd
