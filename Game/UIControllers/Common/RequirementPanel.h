// Shows what the player still needs for an item, see `Parts/Requirements`.
#pragma once
#include "Game/UIControllers/Common/Order.h"

namespace qd {

class ModuleController;

// The research that unlocks an item. The player can begin it here, and sees its progress.
class ResearchItem : public ZelBehaviour {
    DESCRIBED(ResearchItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Research);  // everything below it shows the research
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Start);              // shown while the laboratory is free
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    // shown instead of `m_Start` while this research is going on
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Process);
    FIELD(WeakRef<SceneObject>, m_Busy);            // shown while the laboratory works on something else
    FIELD(WeakRef<ContextPathComponent>, m_NoLab);  // shown if there is no laboratory, with what must be built first
    FIELD(WeakRef<SceneObject>, m_NoPower);         // shown if the laboratory has no power
    FIELD(WeakRef<SceneObject>, m_Damaged);         // shown if the laboratory is damaged or being repaired
    METHOD(OnAccelCurProcessClicked);
    METHOD(OnCancelCurProcessClicked);
    METHOD(OnBuildLabClicked);
    DESCRIBED_END
    void Init(std::string_view researchType);
    void OnAccelCurProcessClicked();
    void OnCancelCurProcessClicked();
    void OnBuildLabClicked();
protected:
    void OnCreated() override;
private:
    Ref<ModuleController> Lab() const;  // null if the player has no such laboratory
    void Refresh();
    std::string mType;
};

// Shows what the player needs for the item at this component's place: nothing more, pieces of its blueprint, a research
// that can begin, or a list of things that must come first.
class RequirementPanel : public ContextBindComponent {
    DESCRIBED(RequirementPanel, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_PreReqs);
    REQUIRED_FIELD(WeakRef<ResearchItem>, m_ResearchItem);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Blueprint);
    FIELD(bool, m_ShowsUndiscovered) = true;  // whether to show blueprints of which the player has no piece
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return "[type][cb]"; }
    void UpdateValue(Context& context) override;
    void OnCreated() override;
private:
    void InitPanelVisuals();
    std::string mType;
};

}  // namespace qd
