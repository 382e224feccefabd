#include "Game/UIControllers/Common/RequirementList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(RequirementList)

void RequirementList::UpdateValue(Context& context) {
    const std::string type = context.GetValueOrElse(m_Type, std::string_view());
    DependencyData data = type.empty() ? DependencyData() : DependencyUtils::GetDependencies(type);
    // If nothing else is missing, lists the research that unlocks the item.
    const auto isMissing = [](const RequirementData& need) {
        const Context* object = Context::Root().Exists(need.Context);
        return object && object->GetValueOrElse("cur", 0) < 1;
    };
    const RequirementData research{{}, data.PrimaryRequirementContextString, {}};
    if (!research.Context.empty() && std::ranges::none_of(data.RequirementsData, isMissing)
        && (data.RequirementsData.empty() || isMissing(research)))
        data.RequirementsData.push_back(research);
    const Template* row = m_Row.Get();
    const size_t count = data.CanBuild || !row ? 0 : data.RequirementsData.size();
    RowRecycler rows(Object(), row);
    std::vector<SceneObject*> shown;
    for (size_t i = 0; i < count; ++i) {
        const Context* need = Context::Root().Exists(data.RequirementsData[i].Context);
        // leaves out the previous level of the same building
        if (need && need->GetValueOrElse("upgradesTo.type", "") == type) continue;
        // leaves out the item itself, as a blueprint is listed among its own requirements
        if (need && need->GetValueOrElse("type", "") == context.GetValueOrElse("type", "")) continue;
        SceneObject& object = rows.Next();
        object.GetOrAdd<ContextPathComponent>().SetPath(data.RequirementsData[i].Context);
        shown.push_back(&object);
    }
    if (m_Pane) m_Pane->SetActive(!shown.empty());
    const auto* table = Object().Get<LayoutTable>();
    const bool isAlone = shown.size() == 1 || (table && table->Columns() == 1);
    for (SceneObject* object : shown)
        if (auto* line = object->Get<Widget>()) line->SetWidth(isAlone ? m_Width : m_Width / 2);
}

}  // namespace qd
