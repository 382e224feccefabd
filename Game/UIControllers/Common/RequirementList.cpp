#include "Game/UIControllers/Common/RequirementList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/DependencyUtils.h"
#include "Game/Utils/GameContextUtils.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(RequirementList)

void RequirementList::UpdateValue(Context& context) {
    const std::string type = context.GetValueOrElse(m_Type, std::string_view());
    DependencyData data = type.empty() ? DependencyData() : DependencyUtils::GetDependencies(type);
    if (data.RequirementsData.empty() && !data.PrimaryRequirementContextString.empty()) data.RequirementsData = {{{}, data.PrimaryRequirementContextString, {}}};   // it can be researched
    const Template* row = m_Row.Get();
    const size_t count = data.CanBuild || !row ? 0 : data.RequirementsData.size();
    RowsAgain rows(Object(), row);
    for (size_t i = 0; i < count; ++i) {
        const Context* need = Context::Root().Exists(data.RequirementsData[i].Context);
        if (need && need->GetValueOrElse("upgradesTo.type", "") == type) continue;      // the level before
        if (need && TextAt(*need, "type") == TextAt(context, "type")) continue;     // the blueprint at this place
        SceneObject& object = rows.Next();
        object.GetOrAdd<ContextPathComponent>().SetPath(data.RequirementsData[i].Context);
    }
}

}  // namespace qd
