#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How many of an item the player can use now. Reusable items don't count while they are in use.
int CountUsable(const Context& definition);
bool CanEquip(const Context& item);  // whether the player has one that isn't in use, or can make one
bool IsBeingCrafted(const Context& recipe);
bool IsRecipeListed(const Context& recipe);  // whether the workshop's dialog shows it

// The things that a recipe needs, and whether the player has them. The constructor reads all values from the data tree.
struct RecipeCheck {
    struct Part {
        std::string Type;  // the path of the definition, such as "/objects.Scrap"
        int Needed = 0, Held = 0;
    };
    explicit RecipeCheck(const Context& recipe);
    std::vector<Part> Parts;
    // Missing research and buildings that the recipe requires, such as "/objects.RES_A".
    std::vector<std::string> Needs;
    bool HasParts = true, HasResources = true, HasRoom = true;
    bool CanCraft() const { return HasParts && HasResources && HasRoom && Needs.empty(); }

    // the paths of all values on which the result depends, so that a label can be bound to them
    static std::string BindString(const Context& recipe);
};

}  // namespace qd
