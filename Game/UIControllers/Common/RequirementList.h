#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// What the player must have before they can build the item at its place, a row each. Empty and hidden once they can.
class RequirementList : public ContextBindComponent {
    DESCRIBED(RequirementList, ContextBindComponent)
public:
    FIELD(std::string, m_Type) = "type";  // where the item's type is named
    FIELD(TemplateRef, m_Row);            // `Parts/NeedLink`
    FIELD(WeakRef<SceneObject>, m_Pane);  // takes presses, so it is there only with rows
    FIELD(int, m_Width) = 360;            // of a line, which two rows share, or one has alone
    DESCRIBED_END
    RequirementList() { UpdateWhileDisabled = true; }
protected:
    std::string_view GetBindString() override { return mBindString = "[" + m_Type + "][cb]"; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
