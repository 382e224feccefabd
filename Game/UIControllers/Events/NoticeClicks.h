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
void ShowShip(Text shipId, Text type);  // in its fleet, or where it can be added to one
void ShowTimeTokens(Text subject, Text type);
void ShowCommanders(Text subject, Text type);
void ShowFeed(Text source, Text type);  // of a purchase; empty: all of it
void ShowGift(Text item, int count);    // what a friend's code has brought
void OpenBox(Text boxId, Text type);
void ShowReport(Text battleId, Text type);
void ShowAlliance(Text tab, Text type);
void ShowFriends(Text tab, Text playerId);  // "playerinfo": the player alone
void GoToPlace(int mapId, int x, int y);
std::string NameOfPlace(int mapId, int x, int y);  // in the data of its notices
void ShowWar(Text subject, Text type);             // the one between alliances that goes on

// Whichever of these fits an item that the player has got.
void ShowItem(Text instanceId, Text type);

}  // namespace qd::clicks
