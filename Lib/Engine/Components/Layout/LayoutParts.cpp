#include "Lib/Engine/Components/Layout/LayoutParts.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Depths.h"

namespace qd {

DESCRIBE(GenericUIPoolComponent)

SceneObject* GenericUIPoolComponent::GetItem(SceneObject& parent) {
    std::erase_if(mObjectPool, [](const WeakRef<SceneObject>& item) { return !item; });
    if (mObjectPool.empty()) return m_ItemTemplate.Get() ? &AddChild(parent, *m_ItemTemplate.Get()) : nullptr;
    SceneObject* item = mObjectPool.back().Get();
    mObjectPool.pop_back();
    item->SetParent(&parent, Keep::LOCAL_PLACE);
    item->SetLocalPosition(Vector3(0));
    item->SetLocalScale(Vector3(1));
    item->SetLocalRotation(Quaternion(1, 0, 0, 0));
    item->SetActive(true);
    return item;
}

void GenericUIPoolComponent::ReturnToPool(SceneObject& item) {
    if (m_PoolRoot) item.SetParent(m_PoolRoot.Get(), Keep::LOCAL_PLACE);
    item.SetActive(false);
    mObjectPool.push_back(&item);
}

}  // namespace qd
