#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Lists what the player must have before they can build an item. The list is hidden once they have everything.
class RequirementList : public ContextBindComponent {
    DESCRIBED(RequirementList, ContextBindComponent)
public:
    FIELD(std::string, m_Type) = "type";  // the key under which the data tree has the type of the item
    FIELD(TemplateRef, m_Row);
    FIELD(WeakRef<SceneObject>, m_Pane);  // the area that takes presses; hidden while the list is empty
    // the width of a row; two requirements in a row share it
    FIELD(int, m_Width) = 360;
    DESCRIBED_END
    RequirementList() { UpdateWhileDisabled = true; }
protected:
    std::string_view GetBindString() override { return mBindString = "[" + m_Type + "][cb]"; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
