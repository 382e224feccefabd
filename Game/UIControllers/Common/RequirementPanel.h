// What stands between the player and an item: `Parts/Requirements`.
#pragma once
#include "Game/UIControllers/Common/Order.h"

namespace qd {

class ModuleController;

// The research that makes an item known: the player begins it here, and sees how it goes on in its laboratory.
class ResearchItem : public ZelBehaviour {
    DESCRIBED(ResearchItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Research);  // all below it shows the research
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Start);              // seen while the laboratory is free
    REQUIRED_FIELD(WeakRef<OrderButtons>, m_Order);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Process);  // in place of `m_Start` while this research goes on
    FIELD(WeakRef<SceneObject>, m_Busy);                       // says that the laboratory works on something else
    FIELD(WeakRef<ContextPathComponent>, m_NoLab);             // or that there is none, and what comes first
    FIELD(WeakRef<SceneObject>, m_NoPower);                    // or that it has no power
    FIELD(WeakRef<SceneObject>, m_Damaged);                    // or waits for a repair, or gets one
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
    Ref<ModuleController> Lab() const;  // empty when the player has none of its kind
    void Refresh();
    std::string mType;
};

// Shows what the item at its place needs: nothing any more, pieces of its blueprint, a research that can begin, or a
// list of what must be there first.
class RequirementPanel : public ContextBindComponent {
    DESCRIBED(RequirementPanel, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<SceneObject>, m_PreReqs);
    REQUIRED_FIELD(WeakRef<ResearchItem>, m_ResearchItem);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Blueprint);
    FIELD(bool, m_ShowsUndiscovered) = true;  // blueprints of which the player has no piece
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
