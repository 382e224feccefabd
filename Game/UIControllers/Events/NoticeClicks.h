// The functions that are called when the player taps a notice. They work from any view. Each gets the subject of the
// message, such as a building, and the type of the thing that the notice is about.
#pragma once
#include <string>
#include <string_view>

namespace qd::clicks {

using Text = std::string_view;

void ShowBuilding(Text buildingId, Text type);
void ShowLaboratory(Text labId, Text type);
void ShowInWorkshop(Text subject, Text type);  // opens the workshop's page for items of this type
void ShowRecipes(Text recipes, Text type);
void ShowBlueprint(Text subject, Text type);
void ShowShips(Text fleetId, Text type);
void ShowShip(Text shipId, Text type);  // opens the ship's fleet, or one to which the ship can be added
void ShowTimeTokens(Text subject, Text type);
void ShowCommanders(Text subject, Text type);
void ShowFeed(Text source, Text type);  // shows the news about the purchase `source`, or all news if it is empty
void ShowGift(Text item, int count);    // shows what the player has got for a friend's code
void OpenBox(Text boxId, Text type);
void ShowReport(Text battleId, Text type);
void ShowAlliance(Text tab, Text type);
void ShowFriends(Text tab, Text playerId);  // for the tab "playerinfo", shows only that player
void GoToPlace(int mapId, int x, int y);
std::string NameOfPlace(int mapId, int x, int y);  // used as the id of notices that lead to this place
void ShowWar(Text subject, Text type);             // the current alliance war

// Calls the one of these functions that fits an item which the player has got.
void ShowItem(Text instanceId, Text type);

}  // namespace qd::clicks
