#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"

namespace qd {

// A box that the player can check. Its value is kept in the data tree as 1 or 0.
class CheckBox : public ContextBindComponent {
    DESCRIBED(CheckBox, ContextBindComponent)
public:
    FIELD(std::string, m_Value);       // the path of the value; if empty, the value isn't stored
    FIELD(bool, m_IsChecked) = false;  // the state until the data tree has a value
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Box);
    FIELD(WeakRef<SceneObject>, m_Tick);
    FIELD(TemplateEvent, m_OnChange);  // with true or false
    METHOD(Toggle);
    DESCRIBED_END
    bool IsChecked() const { return m_IsChecked; }
    void SetChecked(bool isChecked);  // raises no event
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
