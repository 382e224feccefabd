#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

// Something that the player must have first: its name, and the way to it. A press leads to its research or building.
class NeedLink : public ContextBindComponent {
    DESCRIBED(NeedLink, ContextBindComponent)
    FIELD(WeakRef<ContextLabelComponent>, m_Text);  // none: it says something of its own
    FIELD(WeakRef<SceneObject>, m_Arrow);           // seen while it leads somewhere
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
