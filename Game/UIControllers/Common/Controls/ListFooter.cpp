#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Shows a character with a remark below the rows of a list, if there is room. If the list is empty, shows a text
// instead.
class ListFooter : public ZelBehaviour {
    DESCRIBED(ListFooter, ZelBehaviour)
    FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    REQUIRED_FIELD(WeakRef<Widget>, m_Character);
    DESCRIBED_END
protected:
    void OnFrame() override {
        if (!m_List) return;
        const int rows = m_List->GetNumItems();
        const int lines = (rows + m_List->m_Columns - 1) / std::max(m_List->m_Columns, 1);
        const float taken = static_cast<float>(lines) * (m_List->ItemSize().y + m_List->m_Padding.y);
        const float left = static_cast<float>(Object().Get<Widget>()->Height()) - taken;
        m_Character->Object().SetActive(rows > 0 && left >= static_cast<float>(m_Character->Height()));
    }
};
DESCRIBE(ListFooter)

}  // namespace qd
