#include "Game/UIControllers/Events/EventKinds.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

template <class Record> static void OpenEventDialog(std::string_view id) { OpenDialog<Record>(id); }

static constexpr EventKind EVENT_KINDS[] = {
    {"DestroyCargoEvent", "Event", &OpenEventDialog<EventInitData>},
    {"NPCAttackPlayerBaseEvent", "Event", &OpenEventDialog<EventInitData>},
    {"AllianceWarEvent", "War", &OpenEventDialog<WarInitData>},
    {"CivilWarEvent", "CivilWar", &OpenEventDialog<CivilWarInitData>},
    {"TLCEvent", "Campaign", &OpenEventDialog<CampaignsInitData>},
};

const EventKind* EventKind::Find(std::string_view tag) {
    const auto* found = std::ranges::find(EVENT_KINDS, tag, &EventKind::Tag);
    return found == std::end(EVENT_KINDS) ? nullptr : found;
}

const EventKind* EventKind::Of(const TimedEncounter& event) {
    return Find(event.Node().GetValueOrElse("type.tag", ""));
}

}  // namespace qd
