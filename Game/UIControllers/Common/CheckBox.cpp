#include "Game/UIControllers/Common/CheckBox.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(CheckBox)

void CheckBox::SetChecked(bool isChecked) {
    m_IsChecked = isChecked;
    m_Box->SetSelected(isChecked);
    if (m_Tick) m_Tick->SetActive(isChecked);
}

void CheckBox::Toggle() {
    const bool isChecked = !m_IsChecked;
    SetChecked(isChecked);
    if (Context* context = m_Value.empty() ? nullptr : Context::Root().Exists(FullContextPath()))
        context->SetItem(m_Value, isChecked ? 1 : 0);
    OnChanged.Raise(isChecked);
    m_OnChange.Raise(isChecked);
}

}  // namespace qd
