// What a tap on a notice leads to, from wherever the player is. Each gets the subject of the event, such as a building,
// and the type of what it is about.
#pragma once
#include <string>
#include <string_view>

namespace qd::clicks {

using Text = std::string_view;

void ShowBuilding(Text buildingId, Text type);
void ShowLaboratory(Text labId, Text type);
void ShowInWorkshop(Text subject, Text type);  // on the page where such items are
void ShowRecipes(Text recipes, Text type);
void ShowBlueprint(Text subject, Text type);
void ShowShips(Text fleetId, Text type);
void ShowShip(Text shipId, Text type);  // in the ship's fleet, or where it can be added to one
void ShowTimeTokens(Text subject, Text type);
void ShowCommanders(Text subject, Text type);
void ShowFeed(Text source, Text type);  // news about the purchase `source`, or all if that is empty
void ShowGift(Text item, int count);    // what a friend's code has brought
void OpenBox(Text boxId, Text type);
void ShowReport(Text battleId, Text type);
void ShowAlliance(Text tab, Text type);
void ShowFriends(Text tab, Text playerId);  // the tab "playerinfo" shows only that player
void GoToPlace(int mapId, int x, int y);
std::string NameOfPlace(int mapId, int x, int y);  // the name by which notices that lead there are found
void ShowWar(Text subject, Text type);             // the alliance war that is going on

// Calls whichever of these functions fits an item that the player has got.
void ShowItem(Text instanceId, Text type);

}  // namespace qd::clicks
