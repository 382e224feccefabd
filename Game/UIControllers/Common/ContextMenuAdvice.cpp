#include "Game/UIControllers/Common/ContextMenuAdvice.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/DefinitionCreation.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/Utils/Needs/DependencyUtils.h"

namespace qd {

static std::string MissionAdviceFor(const Context& target) {
    // What the player's mission asks for. If a mission has led the player to this building, that mission counts, even
    // if another one has begun since.
    const std::string wanted = target.GetValueOrElse("ledFor", Context::Root().GetValueOrElse("hud.missionTarget", ""));
    const std::string tag = target.GetValueOrElse("type.tag", "");
    const bool isRuin = target.GetValueOrElse("stateTag", "") == "repair";
    if (isRuin && target.GetValueOrElse("visstate", "") != "repairing") return "repair";
    if (target.GetValueOrElse("isUnarmed", 0) != 0) return std::string(BaseNames::BUILD_QUEUE_EDIT);
    const std::string fleet = Context::Root().GetValueOrElse("hud.missionFleet", "");
    if (!fleet.empty() && Context::Root().Exists(fleet) == &target) return "repair";
    if (wanted.empty()) return "";
    if (target.GetValueOrElse("type.upgradesTo.type", "") == wanted) return "upgrade";
    if (const Context* item = Context::Root().Exists("objects." + wanted)) {
        const std::string kind = item->GetValueOrElse("tag", "");
        if (kind == "Tech" && item->GetValueOrElse("techType", "") == target.GetValueOrElse("type.techType", "none"))
            return "research";
        if (kind == "Hull" && tag == BaseNames::TAG_SHIPFACTORY)
            return std::string(BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION);
        if (kind == "Consumable" && tag == BaseNames::TAG_WORKSHOP) return std::string(BaseNames::BUILD_QUEUE_CRAFTING);
        if (IsModuleTag(kind) && tag == BaseNames::TAG_OUTPOST) {
            const ResearchHelper::ModuleStep step = ResearchHelper::NextStepTo(wanted);
            const Context* built = step.Upgraded ? nullptr : Context::Root().Exists("objects." + step.Type);
            if (built && DependencyUtils::GetBridgeFor(*built).empty())
                return std::string(BaseNames::BUILD_QUEUE_BUILD);
            // the player must upgrade the main building before they can build another building of this kind
            if (built || (step.Upgraded && step.Upgraded->CurrentContext() == &target))
                return std::string(BaseQueueAgent::CTA_UPGRADE);
        }
        if (item->GetValueOrElse("filter", "") == "Component" && target.GetValueOrElse("type.category", "") == "turret")
            return std::string(BaseNames::BUILD_QUEUE_EDIT);
    }
    return "";
}

std::string AdviceFor(const Context& target) {
    const std::string wanted = MissionAdviceFor(target);
    return wanted.empty() ? target.GetValueOrElse("queueRecommendation", "") : wanted;
}

bool FollowsAdvice(ContextButton type, std::string_view advice) {
    using enum ContextButton;
    static constexpr std::pair<std::string_view, ContextButton> WAYS[] = {
        {BaseQueueAgent::CTA_UPGRADE, Upgrade},
        {BaseNames::BUILD_QUEUE_BUILD, Construct},
        {BaseNames::BUILD_QUEUE_EDIT, Manage},
        {BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION, Build},
        {BaseNames::BUILD_QUEUE_CRAFTING, Craft},
        {"repair", Repair},
        {"research", Research},
        {"research", Research_Ship},
        {"research", Research_Tech},
        {"research", Research_Weapon},
        {"research", Research_Base_Officer},
    };
    return !advice.empty() && std::ranges::any_of(WAYS, [&](const auto& way) {
        return way.second == type && advice.starts_with(way.first);
    });
}

}  // namespace qd
