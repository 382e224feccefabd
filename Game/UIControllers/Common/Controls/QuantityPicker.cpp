#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(QuantityPicker)

void QuantityPicker::OnCreated() {
    constexpr float BETWEEN_STEPS = 0.15f;  // seconds
    ContextBindComponent::OnCreated();
    m_Less->OnClicked.Add<&QuantityPicker::ResponseOnLess>(this);
    m_More->OnClicked.Add<&QuantityPicker::ResponseOnMore>(this);
    m_Less->m_ButtonPressedEvent.Add(*this, "OnLessHeld");
    m_More->m_ButtonPressedEvent.Add(*this, "OnMoreHeld");
    m_Less->PressedUpdateInterval = m_More->PressedUpdateInterval = BETWEEN_STEPS;
    mMost = std::max(m_Least, m_Most.IsPath() ? m_Least : m_Most.GetInt(Context::Root()));
    mQuantity = m_Least;
    Show();
}

void QuantityPicker::SetMost(int most) {
    mMost = std::max(m_Least, most);
    SetQuantity(mQuantity);
    Show();
}

void QuantityPicker::SetQuantity(int quantity) {
    quantity = std::clamp(quantity, m_Least, mMost);
    if (quantity == mQuantity) return;
    mQuantity = quantity;
    Show();
    OnQuantityChanged.Raise(quantity);
}

void QuantityPicker::Hold(int direction, bool isHeld) {
    constexpr int LARGEST_STEP = 20;
    if (!isHeld) return void(mStep = 1);
    mStep = direction == mDirection ? std::min(mStep + 1, LARGEST_STEP) : 1;
    mDirection = direction;
    SetQuantity(mQuantity + direction * mStep);
}

void QuantityPicker::Show() {
    if (!m_QuantityPath.empty()) Context::Root().SetItem(m_QuantityPath, mQuantity);
    m_Number->SetText(StringUtil::ProcessTextFormat(std::to_string(mQuantity), ",") + " / "
        + StringUtil::ProcessTextFormat(std::to_string(mMost), ","));
    m_Less->SetButtonEnabled(mQuantity > m_Least);
    m_More->SetButtonEnabled(mQuantity < mMost);
}

}  // namespace qd
