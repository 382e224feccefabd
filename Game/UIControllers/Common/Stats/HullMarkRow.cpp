#include "Game/UIControllers/Common/Stats/HullMarkRow.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/Stats/HullMarks.h"
#include "Lib/Engine/Components/Table/ZelTableComponent.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(MarkContextSpriteRow)

void MarkContextSpriteRow::UpdateValue(Context& context) {
    constexpr float NOT_REACHED_ALPHA = 0.35f;
    if (!m_SpriteTemplate.Get()) return;
    const std::string type = context.Process(m_BindString);
    const std::vector<std::string> marks = HullMarks::AvailableOf(type);
    RowRecycler signs(Object(), m_SpriteTemplate.Get());
    bool isReached = true;
    for (size_t i = 0; marks.size() > 1 && i < marks.size(); ++i) {
        SceneObject& sign = signs.Next();
        sign.GetOrAdd<ContextPathComponent>().SetPath("/objects." + marks[i]);
        if (const Ref<InterfaceElement> element = sign.Get<InterfaceElement>())
            element->SetAlpha(isReached ? 1 : NOT_REACHED_ALPHA);
        isReached = isReached && marks[i] != type;
    }
}

}  // namespace qd
