#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

// A check box. Its value is stored in the data tree as 1 or 0.
class CheckBox : public ContextBindComponent {
    DESCRIBED(CheckBox, ContextBindComponent)
public:
    FIELD(std::string, m_Value);       // the path of the value; if empty, the value isn't stored
    FIELD(bool, m_IsChecked) = false;  // used while the data tree has no value
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Box);
    FIELD(WeakRef<SceneObject>, m_Tick);
    FIELD(TemplateEvent, m_OnChange);  // passes true or false
    METHOD(Toggle);
    DESCRIBED_END
    bool IsChecked() const { return m_IsChecked; }
    void SetChecked(bool isChecked);  // doesn't raise `m_OnChange`
    void Toggle();
    Event<bool> OnChanged;
protected:
    void OnCreated() override { SetChecked(m_IsChecked); }
    std::string_view GetBindString() override {
        return mBindString = m_Value.empty() ? std::string() : "[" + m_Value + "]";
    }
    void UpdateValue(Context& context) override {
        if (m_Value.empty()) SetChecked(m_IsChecked);
        else SetChecked(context.GetValueOrElse(m_Value, m_IsChecked ? 1 : 0) != 0);
    }
private:
    std::string mBindString;
};

}  // namespace qd
