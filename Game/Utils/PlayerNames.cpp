#include "Game/Utils/PlayerNames.h"

namespace qd {

std::string ParticipantName(std::string_view name, int avatarId) {
    const Context& root = Context::Root();
    if (name == "IVRA")
        return root.Process(root.GetNonEmptyStringOrElse("themes.npc." + ToText(avatarId) + ".name", "[/s.ivra]"));
    if (name.find("/s.") != name.npos) return root.Process(name);
    return PlayerNameForDisplay(name);
}

std::string FleetTemplateName(std::string_view type) {
    const Context* fleet = type.empty() ? nullptr : Context::Root().Exists("objects." + std::string(type));
    return fleet ? fleet->GetNonEmptyStringOrElse("theme.nameContext", fleet->GetValueOrElse("name", "")) : "";
}

std::string PlayerNameForDisplay(std::string_view name) {
    std::string shown(name);
    std::ranges::replace(shown, '_', ' ');
    return shown;
}

}  // namespace qd
