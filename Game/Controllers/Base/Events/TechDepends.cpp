/*
 * Parses a condition once into lists of count paths, then checks these against the definitions or
 * turns them into binding text.
 */
#include "Game/Controllers/Base/Events/TechDepends.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

TechDepends::TechDepends(std::string_view text) {
    for (const std::string_view choice : Split(text, '|')) {
        // An empty choice, as in "LabA||LabC", must not become an empty list: `all_of` is true for
        // one, and the whole condition would be fulfilled.
        if (Trimmed(choice).empty()) continue;
        std::vector<std::string>& needs = mChoices.emplace_back();
        for (const std::string_view need : Split(choice, '&'))
            if (const std::string_view name = Trimmed(need); !name.empty()) needs.push_back(std::string(name) + ".cur");
    }
}

bool TechDepends::IsCompleted(const Context& objects) const {
    const auto isOwned = [&](const std::string& count) { return objects.GetValueOrElse(count, 0) > 0; };
    // `any_of` is false without choices, so the empty condition needs its own test.
    return mChoices.empty()
        || std::ranges::any_of(mChoices, [&](const auto& needs) { return std::ranges::all_of(needs, isOwned); });
}

// Names every count in the condition, whichever choice it belongs to: "LabA&ShipB|LabC" gives
// "[LabA.cur][ShipB.cur][LabC.cur]".
std::string TechDepends::GetBindString() const {
    std::string binds;
    for (const auto& needs : mChoices)
        for (const std::string& count : needs) binds += "[" + count + "]";
    return binds;
}

}  // namespace qd
