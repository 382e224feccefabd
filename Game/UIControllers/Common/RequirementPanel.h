// Components that show what the player still needs for an item. Their layout is "Content/Parts/Requirements.template".
#pragma once
#include "Game/UIControllers/Common/Order.h"

namespace qd {

class ModuleController;

// The research that unlocks an item. The player can begin it here, and sees its progress.
class ResearchItem : public ZelBehaviour {
    DESCRIBED(ResearchItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Research);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Start);  // shown while the laboratory is free
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    // replaces `m_Start` while this research is under way
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Process);
    FIELD(WeakRef<SceneObject>, m_Busy);
    // says what must be built first if the player has no laboratory
    FIELD(WeakRef<ContextPathComponent>, m_NoLab);
    FIELD(WeakRef<SceneObject>, m_NoPower);
    FIELD(WeakRef<SceneObject>, m_Damaged);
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
    Ref<ModuleController> Lab() const;  // null if the player doesn't have the laboratory for this research
    void Refresh();
    std::string mType;
};

// Shows what the player needs for the item at this component's path: pieces of a blueprint, research that can begin
// now, or a list of things that must come first.
class RequirementPanel : public ContextBindComponent {
    DESCRIBED(RequirementPanel, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_PreReqs);
    REQUIRED_FIELD(WeakRef<ResearchItem>, m_ResearchItem);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Blueprint);
    FIELD(bool, m_ShowsUndiscovered) = true;  // whether to show a blueprint even if the player has none of its pieces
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
