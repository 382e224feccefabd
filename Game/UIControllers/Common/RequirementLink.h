#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

// Shows the name of something that the player needs first, such as a building. A press shows how to get it.
class RequirementLink : public ContextBindComponent {
    DESCRIBED(RequirementLink, ContextBindComponent)
    FIELD(WeakRef<ContextLabelComponent>, m_Text);  // if not set, the text comes from the template
    FIELD(WeakRef<SceneObject>, m_Arrow);           // shown if a press has an effect
    METHOD(OnClicked);
    DESCRIBED_END
public:
    void OnClicked();
protected:
    void OnCreated() override;
    std::string_view GetBindString() override { return "[name][level][cur]"; }
    void UpdateValue(Context& context) override;
private:
    void PlaceArrow();
};

}  // namespace qd
