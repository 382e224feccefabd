#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Object.h"
#include <span>
#include <string>
#include <string_view>

namespace qd {

class ProxyFleet;
class TLCEventController;

// What dialogs show of a campaign, at "dialog.campaign": its bases, the enemies on the way, the player's fleet and the
// next step. One campaign at a time.
namespace CampaignSheet {

enum class Step { WAIT, SHOW_NEEDS, LAUNCH, JOIN_BATTLE, REPAIR, FINISH_REPAIR };

// Writes all of it anew, after any change. `isWaiting`: the player's last step waits for its answer, so there is no
// next one.
void Write(TLCEventController& campaign, bool isWaiting);
void WriteClock(const TLCEventController& campaign, bool isWaiting);
Step NextStep(const TLCEventController& campaign);
// The fleet that the player has chosen, else the first one that could go.
Ref<ProxyFleet> Fleet();
void ChooseFleet(std::string_view fleetId);
inline Event<> OnFleetChosen;

struct Item {
    std::string Type;  // none: points, which have a name alone
    int Count = 1;
    std::string Name = {};  // another than its own
};
// "NAME.0" and on, each an item with its "amount".
void WriteItems(std::string_view name, std::span<const Item> items);

}  // namespace CampaignSheet

}  // namespace qd
