#include "Game/Utils/Needs/RecipeCheck.h"
#include "Game/Utils/GameContextUtils.h"
#include "Platform/Base/Text.h"

namespace qd {

int CountUsable(const Context& definition) {
    const std::string tag = definition.GetValueOrElse("tag", "");
    if (tag.find("Persistent") != tag.npos) return definition.GetValueOrElse("numFreeTotal", 0);
    if (tag == "Resource") return definition.GetValueOrElse("instance.cur", 0);
    if (tag == "MysteryBox") return definition.GetValueOrElse("count", 0);
    return definition.GetValueOrElse(tag == "TimeToken" ? "cur" : "consumableInstance.displayCount", 0);
}

bool CanEquip(const Context& item) {
    return item.GetValueOrElse("consumableContext.displayCount", 0) > 0 || item.GetValueOrElse("cb", 0) == 1
        || item.GetValueOrElse("numFree", 0) > 0;
}

static void ForEachResource(const Context& recipe, const auto& visit) {
    const Context* cost = recipe.Exists("cost");
    if (!cost) return;
    for (const std::string_view key : cost->Keys())
        if (const int amount = key == "Time" || key == "Coins" ? 0 : cost->GetValueOrElse(key, 0))
            visit(std::string(key), amount);
}

bool IsBeingCrafted(const Context& recipe) {
    const Context* workshop = Context::Root().Exists("instances.base.Workshop");
    return workshop && workshop->GetValueOrElse("stateTag", "") == "craft"
        && workshop->GetValueOrElse("craftingRecipe", "") == recipe.GetValueOrElse("type", "");
}

// Some recipes are hidden until the player has a certain item. A recipe whose product is being made is always shown.
bool IsRecipeListed(const Context& recipe) {
    if (recipe.GetValueOrElse("cur", 0) <= 0 || recipe.GetValueOrElse("deprecated", 0) == 1) return false;
    const std::string item = recipe.GetValueOrElse("recipeDisplayItem", "");
    return item.empty() || IsBeingCrafted(recipe)
        || Context::Root().GetValueOrElse("objects." + item + ".consumableInstance.displayCount", 0) > 0;
}

// Whether the player may have one more of the product. Without a "max" there is no limit.
static bool HasRoomFor(const Context& product) {
    const std::string tag = product.GetValueOrElse("tag", "");
    const bool hasLimit = (tag == "MysteryBox" || tag == "TimeToken") && product.GetValueOrElse("max", 0) > 0;
    bool hasSoftCap = false;
    return (tag != "Consumable" && !hasLimit) || GameContextUtils::GetRemainingTillMax(product, hasSoftCap) > 0;
}

RecipeCheck::RecipeCheck(const Context& recipe) {
    const int count = recipe.GetValueOrElse("parts.count", 0);
    for (int i = 0; i < count; ++i) {
        const Context* part = recipe.Exists("parts." + std::to_string(i));
        if (!part) continue;
        const Context* type = part->Exists("type");
        Parts.push_back({"/objects." + part->GetValueOrElse("typeName", ""), part->GetValueOrElse("quantity", 0),
            type ? CountUsable(*type) : 0});
        HasParts &= Parts.back().Held >= Parts.back().Needed;
    }
    for (const std::string needs = recipe.GetValueOrElse("dependsOn", "");
        const std::string_view path : Split(needs, ','))
        if (const Context* need = path.empty() ? nullptr : Context::Root().Exists(path);
            need && need->GetValueOrElse("cur", 0) < 1)
            Needs.push_back("/" + std::string(path));
    ForEachResource(recipe, [&](const std::string& name, int amount) {
        HasResources &= Context::Root().GetValueOrElse("instances.base." + name + ".cur", 0) >= amount;
    });
    if (const Context* product = recipe.Exists("productType")) HasRoom = HasRoomFor(*product);
}

std::string RecipeCheck::BindString(const Context& recipe) {
    std::string text = "[productType.consumableInstance.displayCount][productType.count][productType.cur]";
    const int count = recipe.GetValueOrElse("parts.count", 0);
    for (int i = 0; i < count; ++i)
        for (const char* amount : {"consumableInstance.displayCount", "numFreeTotal", "count", "cur"})
            text += "[parts." + std::to_string(i) + ".type." + amount + "]";
    for (const std::string needs = recipe.GetValueOrElse("dependsOn", "");
        const std::string_view path : Split(needs, ','))
        if (!path.empty()) text.append("[/").append(path).append(".cur]");
    ForEachResource(recipe, [&](const std::string& name, int) { text += "[/instances.base." + name + ".cur]"; });
    return text;
}

}  // namespace qd
