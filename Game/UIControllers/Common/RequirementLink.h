#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

// Names something that the player must have first. A press leads to its research or to its building.
class RequirementLink : public ContextBindComponent {
    DESCRIBED(RequirementLink, ContextBindComponent)
    FIELD(WeakRef<ContextLabelComponent>, m_Text);  // if empty, the template has a text of its own
    FIELD(WeakRef<SceneObject>, m_Arrow);           // shown if a press leads somewhere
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
