#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Base/Object.h"
#include <span>
#include <string>
#include <string_view>

namespace qd {

class ProxyFleet;
class TLCEventController;

// Writes what dialogs show of a campaign to "dialog.campaign" in the data tree: its bases, its enemies, the player's
// fleet and the next step. Only one campaign is shown at a time.
namespace CampaignDialogData {

enum class Step { WAIT, SHOW_NEEDS, LAUNCH, JOIN_BATTLE, REPAIR, FINISH_REPAIR };

// Writes all values again. `isWaiting` means that the server hasn't answered the player's last order yet, so no next
// step is offered.
void Write(TLCEventController& campaign, bool isWaiting);
void WriteClock(const TLCEventController& campaign, bool isWaiting);
Step NextStep(const TLCEventController& campaign);
// The fleet that the player has selected, or the first one that can be sent.
Ref<ProxyFleet> Fleet();
void ChooseFleet(std::string_view fleetId);
inline Event<> OnFleetChosen;

struct Item {
    std::string Type;  // the item's type; empty for points, which aren't items
    int Count = 1;
    std::string Name = {};  // if not empty, replaces the name from the item's definition
};
// Writes a list of items to the data tree, where the dialogs' lists read it by this name.
void WriteItems(std::string_view name, std::span<const Item> items);

}  // namespace CampaignDialogData

}  // namespace qd
