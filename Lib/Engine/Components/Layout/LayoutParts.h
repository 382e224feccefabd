#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Objects of one template that are used again.
class GenericUIPoolComponent : public ZelBehaviour {
    DESCRIBED(GenericUIPoolComponent, ZelBehaviour)
public:
    FIELD(TemplateRef, m_ItemTemplate);
    FIELD(WeakRef<SceneObject>, m_PoolRoot);  // holds those that aren't used
    DESCRIBED_END
    SceneObject* GetItem(SceneObject& parent);  // null without a template
    void ReturnToPool(SceneObject& item);
    void TriggerItemPressed(std::string_view item) { OnItemPressed.Raise(item); }
    Event<std::string_view> OnItemPressed;
private:
    std::vector<WeakRef<SceneObject>> mObjectPool;  // the last one is the next
};
// What the rows of some lists are made from.
struct ZelRowWithItemPool : ZelObject {
    std::string ContextPath, ParentContextPath, Params;
    WeakRef<GenericUIPoolComponent> ItemPool;
};

}  // namespace qd
