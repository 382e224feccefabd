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
// The same with a question that the server has chosen: a node of "dialog.messagebox". It names what is at the path.
void ConfirmCancel(
    const ModuleController& module, std::string_view tag, std::string_view question, std::string_view contextPath);
void OnCancelConfirmation(std::string_view button, std::string_view moduleId, std::string_view tag);

enum class Missing { IS_REFUSED, IS_BOUGHT };  // resources
enum class Pace { USUAL, INSTANT };
void ConstructModule(std::string_view moduleType, Missing missing, Pace pace);
// Who has ordered a new building finds a place for it, not the player's other device. True once for each order.
bool TakeBuildingOrder();
// shows the base first; not while it is attacked
void ConstructModuleOnBaseLoad(std::string_view moduleType, Missing missing, Pace pace);

// The server asks back before it ends or recycles something. Who has closed the dialog in which they pressed has gone
// on, and so has who is in another view or in a fight: they aren't asked any more. What nobody here has pressed is
// asked as it comes.
void AskToRecycle(std::string_view objectId);
void AskToRepairAll();
bool IsQuestionWanted(std::string_view objectId);

void SendRecycling(std::string_view id);          // without a question
enum class Refunds { COME, ARE_LOST };            // in part, for there is no room: the player is asked once more
bool CanRecycle(const ModuleController& module);  // it is idle or producing
void RecycleBuilding(std::string_view moduleId, Refunds refunds);  // while it can be
void ConfirmRecycleShip(std::string_view shipId);                  // asks, then does it

void SpawnModuleUnpoweredDialog(std::string_view contextPath);
void OnConfirmInstantRepair(std::string_view storeId);  // of the whole base, for coins
void OnDeclineInstantRepair();                          // it takes its time
void OnRepairBaseStarted();                             // the player hears who did it

}  // namespace BaseOrders
}  // namespace qd
