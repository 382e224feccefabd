// What happens when the player taps a notice. These functions can be called in any view. Each gets the subject of the
// server's message, such as a building, and the type of the thing that the notice is about.
#pragma once
#include <string>
#include <string_view>

namespace qd::clicks {

using Text = std::string_view;

void ShowBuilding(Text buildingId, Text type);
void ShowLaboratory(Text labId, Text type);
void ShowInWorkshop(Text subject, Text type);  // opens the page of the workshop that lists items of this type
void ShowRecipes(Text recipes, Text type);
void ShowBlueprint(Text subject, Text type);
void ShowShips(Text fleetId, Text type);
// opens the ship's fleet; if the ship has none, opens a fleet to which it can be added
void ShowShip(Text shipId, Text type);
void ShowTimeTokens(Text subject, Text type);
void ShowCommanders(Text subject, Text type);
// shows what the player has got by the purchase `source`; if `source` is empty, shows everything that the player has
// got lately
void ShowFeed(Text source, Text type);
void ShowGift(Text item, int count);  // shows what the player has got for entering a friend's code
void OpenBox(Text boxId, Text type);
void ShowReport(Text battleId, Text type);
void ShowAlliance(Text tab, Text type);
void ShowFriends(Text tab, Text playerId);  // if `tab` is "playerinfo", shows only this player
void GoToPlace(int mapId, int x, int y);
std::string NameOfPlace(int mapId, int x, int y);  // notices that lead to this place have this name as their id
void ShowWar(Text subject, Text type);

// For an item that the player has got. Calls the function above that fits the item's type.
void ShowItem(Text instanceId, Text type);

}  // namespace qd::clicks
