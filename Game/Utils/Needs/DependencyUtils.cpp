#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Platform/Base/Text.h"

namespace qd {

static constexpr Logger dependencyLog("DependencyUtils");

static Context* FindOrWarn(std::string_view typeContext) {
    Context* object = ContextUtils::GetObjectContextFromStr(typeContext);
    if (!object) dependencyLog.Warn("Unable to find context: ", typeContext);
    return object;
}

static std::vector<std::string> RequirementsOf(const Context& object) {
    std::vector<std::string> paths;
    const std::string list = object.GetValueOrElse("dependsOn", "");
    for (std::string_view name : Split(list, ','))
        if (!name.empty()) paths.push_back(ContextUtils::GetObjectContextStringFromStr(name));
    return paths;
}

static DependencyObjectState StateOfBlueprint(const Context& blueprint) {
    const int held = BlueprintHelper::GetNumPieces(blueprint);
    if (held == 0) return DependencyObjectState::UndiscoveredBlueprint;
    return BlueprintHelper::IsComplete(blueprint) ? DependencyObjectState::CompletedBlueprint
                                                  : DependencyObjectState::UnfinishedBlueprint;
}

static DependencyObjectState StateOfResearch(const Context& research) {
    if (research.GetValueOrElse("cb", 0) == 1) return DependencyObjectState::Researchable;
    return research.GetValueOrElse("cur", 0) == 1 ? DependencyObjectState::Researched : DependencyObjectState::Default;
}

DependencyData DependencyUtils::GetDependencies(std::string_view typeContext) {
    const Context* object = FindOrWarn(typeContext);
    if (!object) return {};
    DependencyData data;
    data.Tag = object->GetValueOrElse("tag", "");
    data.CanBuild = object->GetValueOrElse("cb", 0) == 1;
    const std::string type = object->GetValueOrElse("type", "");
    std::vector<std::string> requirements = RequirementsOf(*object);
    const bool hasPrimary = data.Tag != "Tech" && data.Tag != "Blueprint" && !requirements.empty();
    if (const Context* first = hasPrimary ? ContextUtils::GetObjectContextFromStr(requirements[0]) : nullptr) {
        data.PrimaryRequirementContextString = requirements[0];
        const std::string tag = first->GetValueOrElse("tag", "");
        if (tag == "Blueprint") data.State = StateOfBlueprint(*first);
        if (tag == "Tech" && first->GetValueOrElse("researchItem.type", "") == type) {
            data.State = StateOfResearch(*first);
            // The first requirement is the research for this object. Until it is done, the list only shows what the
            // research needs. Afterwards it shows what else the object needs.
            if (first->GetValueOrElse("cur", 0) < 1) requirements = RequirementsOf(*first);
            else requirements.erase(requirements.begin());
        }
    }
    for (const std::string& path : requirements) {
        const Context* requirement = ContextUtils::GetObjectContextFromStr(path);
        if (!requirement) continue;
        std::string tag = requirement->GetValueOrElse("tag", "");
        const char* details = tag == "Tech" ? "researchItem" : "";
        if (tag == "Blueprint" && requirement->GetValueOrElse("completedItem.type", "") != type) tag.clear();
        data.RequirementsData.push_back({tag, path, details});
    }
    return data;
}

std::string DependencyUtils::NameOf(const Context& requirement) {
    return StringUtil::StripHTML(
        requirement.Process(requirement.GetValueOrElse("level", 0) > 0 ? "[name] [level]" : "[name]"));
}

std::string DependencyUtils::GetFirstMissing(std::string_view typeContext) {
    const DependencyData data = GetDependencies(typeContext);
    std::vector<std::string> paths;
    for (const RequirementData& need : data.RequirementsData) paths.push_back(need.Context);
    // The research for the object comes last, since the player can only begin it when nothing else is missing.
    paths.push_back(data.PrimaryRequirementContextString);
    for (const std::string& path : paths) {
        const Context* need = path.empty() ? nullptr : Context::Root().Exists(path);
        if (need && need->GetValueOrElse("cur", 0) < 1) return NameOf(*need);
    }
    return {};
}

std::string DependencyUtils::GetBridgeFor(const Context& module) {
    // The bridge is the main building of a base. Its level limits how many buildings of each type there can be.
    if (module.GetValueOrElse("cur", 0) < module.GetValueOrElse("max", 0)) return {};
    std::string path = "instances.base.Outpost.type";
    const auto most = [&](const Context& bridge) {
        return module.GetValueOrElse("max" + ToText(bridge.GetValueOrElse("level", 0)), 0);
    };
    // finds the lowest level of the bridge that allows more buildings of this type than the present level
    const Context* present = Context::Root().Exists(path);
    for (const Context* bridge = present; bridge; bridge = Context::Root().Exists(path += ".upgradesTo")) {
        if (bridge->GetValueOrElse("type", "") == module.GetValueOrElse("type", ""))
            return {};  // `module` is itself a level of the bridge
        if (most(*bridge) > most(*present)) return "/objects." + bridge->GetValueOrElse("type", "");
    }
    return {};
}

std::string DependencyUtils::GetNeedOfBuilding(const Context& module) {
    const std::string path = GetBridgeFor(module);
    const Context* bridge = path.empty() ? nullptr : Context::Root().Exists(path);
    if (bridge) return bridge->Process("[/s.hud_build_needs_bridge]");
    return module.GetValueOrElse("cb", 0) == 1 ? "" : GetFirstMissing(module.GetValueOrElse("type", ""));
}

DependencyObjectState DependencyUtils::GetBlueprintState(std::string_view typeContext) {
    const Context* object = FindOrWarn(typeContext);
    const std::vector<std::string> requirements = object ? RequirementsOf(*object) : std::vector<std::string>();
    const Context* first = requirements.empty() ? nullptr : ContextUtils::GetObjectContextFromStr(requirements[0]);
    return first && first->GetValueOrElse("tag", "") == "Blueprint" ? StateOfBlueprint(*first)
                                                                    : DependencyObjectState::Default;
}

DependencyObjectState DependencyUtils::GetBlueprintStateFromInstance(const Context& instance) {
    return GetBlueprintState(instance.GetValueOrElse("type.type", ""));
}

int BlueprintHelper::GetNumPieces(const Context& blueprint) {
    const int held = blueprint.GetValueOrElse("instance.curPieces", 0);
    return blueprint.GetValueOrElse("cur", 0) < 1 ? held : std::max(held, blueprint.GetValueOrElse("pieces", 1));
}

int BlueprintHelper::GetNumPieces(std::string_view typeContext) {
    const Context* blueprint = ContextUtils::GetObjectContextFromStr(typeContext);
    return blueprint ? GetNumPieces(*blueprint) : 0;
}

bool BlueprintHelper::IsComplete(const Context& blueprint) {
    return GetNumPieces(blueprint) >= blueprint.GetValueOrElse("pieces", 1);
}

bool BlueprintHelper::IsBlueprintOrCreatedByBlueprint(const Context& object) {
    return object.GetValueOrElse("tag", "") == "Blueprint"
        || object.GetValueOrElse("creatorType.tag", "") == "Blueprint";
}

bool BlueprintHelper::IsBlueprintOrCreatedByBlueprint(std::string_view typeContext) {
    const Context* object = ContextUtils::GetObjectContextFromStr(typeContext);
    return object && IsBlueprintOrCreatedByBlueprint(*object);
}

}  // namespace qd
