#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Lets the player choose a quantity with two buttons. While one is held, the quantity changes faster and faster.
class QuantityPicker : public ContextBindComponent {
    DESCRIBED(QuantityPicker, ContextBindComponent)
public:
    FIELD(int, m_Least) = 1;
    FIELD(NumberSource, m_Most) = NumberSource(1);  // the highest quantity: a number, or a path such as "[count]"
    // The path in the data tree to which the chosen quantity is written. May be empty.
    FIELD(std::string, m_QuantityPath);
    REQUIRED_FIELD(WeakRef<Label>, m_Number);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Less);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_More);
    METHOD(TakeAll);
    METHOD(TakeLeast);
    METHOD(OnLessHeld);
    METHOD(OnMoreHeld);
    DESCRIBED_END

    int Quantity() const { return mQuantity; }
    void SetQuantity(int quantity);  // limits `quantity` to the range from `m_Least` to `Most()`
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
    // While a button is held: by how much the quantity changes next, and whether it grows (1) or shrinks (-1).
    int mStep = 0, mDirection = 0;
};

}  // namespace qd
