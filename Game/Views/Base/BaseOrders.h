// What the player orders in their base from any dialog or view, with the questions that come first. They go on when a
// view ends.
#pragma once
#include <string_view>

namespace qd {

class ModuleController;

namespace BaseOrders {

// Ends what a module does: its process of that tag, or without one what it is busy with. The player is asked where
// something is lost.
void OnCancelProcess(ModuleController& module, std::string_view tag = {});
// The same with a question that the server has chosen: a node of "dialog.messagebox". Its text names the object at
// `contextPath`.
void ConfirmCancel(
    const ModuleController& module, std::string_view tag, std::string_view question, std::string_view contextPath);
void OnCancelConfirmation(std::string_view button, std::string_view moduleId, std::string_view tag);

enum class Missing { IS_REFUSED, IS_BOUGHT };  // what happens if resources are missing
enum class Pace { USUAL, INSTANT };
void ConstructModule(std::string_view moduleType, Missing missing, Pace pace);
// Whether a new building was ordered on this device, which then has to find a place for it. True once for each order.
bool TakeBuildingOrder();
// Shows the base first. While it is attacked, the player reads that this must wait.
void ConstructModuleOnBaseLoad(std::string_view moduleType, Missing missing, Pace pace);

// The server asks back before it ends or recycles something. Its question is dropped if the player has closed the
// dialog in which they pressed, or is in another view or a fight by now. A question that nothing here has caused is
// always shown, except in a fight.
void AskToRecycle(std::string_view objectId);
void AskToRepairAll();
bool IsQuestionWanted(std::string_view objectId);

void SendRecycling(std::string_view id);  // without asking the player
// `ARE_LOST`: the storage has no room for some of the refund, so the player is asked once more.
enum class Refunds { COME, ARE_LOST };
bool CanRecycle(const ModuleController& module);                   // it is idle or producing
void RecycleBuilding(std::string_view moduleId, Refunds refunds);  // if it is still idle or producing
void ConfirmRecycleShip(std::string_view shipId);                  // asks the player first

void SpawnModuleUnpoweredDialog(std::string_view contextPath);
void OnConfirmInstantRepair(std::string_view storeId);  // repairs the whole base at once, for coins
void OnDeclineInstantRepair();                          // repairs the base without coins, which takes its time
void OnRepairBaseStarted();                             // asks the server for the report of the attack

}  // namespace BaseOrders
}  // namespace qd
