#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// How many of an item the player could use now: what its stack holds, or the free copies of one that is used again and
// again.
int HeldItems(const Context& definition);
bool CanEquip(const Context& item);          // the player has a free one, or can make one
bool IsBeingCrafted(const Context& recipe);  // in the player's workshop
bool IsRecipeListed(const Context& recipe);  // the workshop shows it

// What a recipe takes, and whether the player has it. Read from the data tree when it is made.
struct RecipeCheck {
    struct Part {
        std::string Type;  // "/objects.Scrap"
        int Needed = 0, Held = 0;
    };
    explicit RecipeCheck(const Context& recipe);
    std::vector<Part> Parts;
    // What must be researched or built first and is missing, "/objects.RES_A".
    std::vector<std::string> Needs;
    bool HasParts = true, HasResources = true, HasRoom = true;
    bool CanCraft() const { return HasParts && HasResources && HasRoom && Needs.empty(); }

    static std::string BindString(const Context& recipe);  // names all values on which the result depends, to bind to
};

}  // namespace qd
