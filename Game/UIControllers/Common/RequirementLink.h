#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

// Shows the name of something that the player needs first, such as a building. A press leads to the research or the
// building with which the player gets it.
class RequirementLink : public ContextBindComponent {
    DESCRIBED(RequirementLink, ContextBindComponent)
    FIELD(WeakRef<ContextLabelComponent>, m_Text);  // if not set, the template has a text of its own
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
