#include "Game/UIControllers/Common/RowsFromData.h"
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Depths.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

DESCRIBE(ContextKeysComponent)
DESCRIBE(RowsFromData)

SceneObject& AddRowTo(SceneObject& place, const Template& row) {
    SceneObject& object = AddChild(place, row);
    if (const auto* below = place.GetAbove<Widget>(); below && below->Depth()) AdjustDepth(object, below->Depth());
    return object;
}

int ContextKeysComponent::CountKeys() {
    const Ref<Context> own = BoundContext() ? Ref(BoundContext()) : Ref(Context::Root().Exists(FullContextPath()));
    const Ref<Context> container = own ? own->Exists(KeysAt()) : nullptr;
    int count = 0;
    if (container)
        for ([[maybe_unused]] std::string_view key : container->Keys()) ++count;
    return count;
}
void ContextKeysComponent::RefreshContext() {
    ContextBindComponent::RefreshContext();
    mKeyCount = CountKeys();
}
void ContextKeysComponent::OnFrame() {
    if (DynamicBind && CountKeys() != mKeyCount) ForceFullRebind();
}

void RowsFromData::UpdateValue(Context& context) {
    const Ref<Context> rows = m_Rows.empty() ? Ref<Context>(&context) : Ref<Context>(context.Exists(m_Rows));
    const Template* row = m_Row.Get();
    size_t count = 0;
    if (rows && row)
        for (std::string_view key : rows->Keys()) {
            if (!rows->Exists(key) || static_cast<int>(count) >= m_Most) continue;
            SceneObject& object = count < Object().Children().size() ? *Object().Children()[count] : AddRowTo(Object(), *row);
            ++count;
            object.SetActive(true);
            object.GetOrAdd<ContextPathComponent>().SetPath("/" + FullContextPath() + (m_Rows.empty() ? "." : "." + m_Rows + ".") + std::string(key));
        }
    for (size_t i = count; i < Object().Children().size(); ++i) Object().Children()[i]->SetActive(false);
    if (auto* table = Object().Get<LayoutTable>()) table->RepositionLater();
    if (auto* table = Object().Get<ZelTableComponent>()) table->RepositionIn(1);
}

}  // namespace qd
