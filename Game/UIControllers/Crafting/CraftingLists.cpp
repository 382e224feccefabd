#include "Game/UIControllers/Crafting/CraftingLists.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/TimeTokenController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/RecipeCheck.h"
#include <set>

namespace qd {

// Calls `visit` with the path and node of each recipe that the player knows.
static void ForEachRecipe(const auto& visit) {
    for (const std::string& id : GameState::CurrentLists().RecipeList)
        if (const Context* recipe = DefinitionOf(id); recipe && recipe->GetValueOrElse("cur", 0) > 0)
            visit("/objects." + id, *recipe);
}

CraftingLists::Paths CraftingLists::Recipes(Kind kind) {
    Paths paths;
    ForEachRecipe([&](const std::string& path, const Context& recipe) {
        const bool isFusion = recipe.GetValueOrElse("filter", "").find("Fusion") != std::string::npos;
        if (isFusion == (kind == Kind::FUSION) && IsRecipeListed(recipe)) paths.push_back(path);
    });
    return paths;
}

std::string CraftingLists::RecipeFor(Kind kind, std::string_view type) {
    for (const std::string& recipe : Recipes(kind))
        if (Context::Root().GetValueOrElse(recipe.substr(1) + ".productType.type", "") == type) return recipe;
    return {};
}

bool CraftingLists::IsMaterial(std::string_view invCategory) {
    return WorkshopController::DetermineWorkshopTab(invCategory) == OPEN_TO_TAB::MATERIALS;
}

static void AddMissing(CraftingLists::Items items, CraftingLists::Paths& paths) {
    ForEachRecipe([&](const std::string&, const Context& recipe) {
        for (const RecipeCheck::Part& part : RecipeCheck(recipe).Parts) {
            const Context* type = Context::Root().Exists(part.Type);
            if (!type
                || CraftingLists::IsMaterial(type->GetValueOrElse("invCategory", ""))
                    != (items == CraftingLists::Items::MATERIALS))
                continue;
            const bool hasCap = type->GetValueOrElse("lifeTimeCap", 0) >= 1;
            const bool isMissing = hasCap ? type->GetValueOrElse("consumableInstance.lifeTimeCount", 0) == 0
                                          : part.Held == 0;
            if (isMissing && std::ranges::find(paths, part.Type) == paths.end()) paths.push_back(part.Type);
        }
    });
}

CraftingLists::Paths CraftingLists::Held(const BaseController& base, Items items) {
    Paths paths;
    for (const auto& object : base.AllObjects()) {
        if (object->IsDisposed()) continue;
        const auto* consumable = dynamic_cast<const ConsumableController*>(object.Get());
        const bool isHeld = consumable && consumable->HaveValidAmount()
            && consumable->IsMaterial() == (items == Items::MATERIALS);
        if (isHeld || (items == Items::OTHERS && dynamic_cast<const MysteryBoxController*>(object.Get())))
            paths.push_back(object->Path());
    }
    if (items == Items::OTHERS)
        for (const std::string& path : PersistentComponentController::GetUniquePersistentComponents(base))
            paths.push_back(path.starts_with('/') ? path : "/" + path);
    AddMissing(items, paths);
    return paths;
}

bool CraftingLists::IsExpiring(const Context& token) { return token.GetValueOrElse("timer.rem", 0.0f) > 0; }

CraftingLists::Paths CraftingLists::TimeTokens(const BaseController& base) {
    Paths paths;
    std::set<std::string> kinds;
    for (const auto& token : base.FindAllObjectsOf<TimeTokenController>())
        if (!token->IsDisposed()
            && (IsExpiring(token->Node()) || kinds.insert(token->Node().GetValueOrElse("type.type", "")).second))
            paths.push_back(token->Path());
    return paths;
}

}  // namespace qd
