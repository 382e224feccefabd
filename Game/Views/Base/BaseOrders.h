// The player's orders in their base, from any dialog or view, and the questions that are asked before them.
#pragma once
#include <string_view>

namespace qd {

class ModuleController;

namespace BaseOrders {

// Cancels one kind of the module's work, such as "upgrade". Without a `tag`, cancels what the module is doing now. Asks
// the player first if something would be lost.
void OnCancelProcess(ModuleController& module, std::string_view tag = {});
// Asks the player whether to cancel the work, and cancels it if they agree. `question` is the name of the text in
// "dialog.messagebox". This text can name the object at `contextPath`.
void ConfirmCancel(
    const ModuleController& module, std::string_view tag, std::string_view question, std::string_view contextPath);
void OnCancelConfirmation(std::string_view button, std::string_view moduleId, std::string_view tag);

enum class Missing { IS_REFUSED, IS_BOUGHT };  // what happens if resources are missing
enum class BuildSpeed { USUAL, INSTANT };
void ConstructModule(std::string_view moduleType, Missing missing, BuildSpeed pace);
// Whether a building that has just appeared was ordered on this device, which then chooses its place. Returns true only
// once for each order.
bool ConsumeBuildingOrder();
// Like `ConstructModule`, but opens the base first if another view is shown. While the base is attacked, only tells the
// player that the new building must wait.
void ConstructModuleOnBaseLoad(std::string_view moduleType, Missing missing, BuildSpeed pace);

// `AskToRecycle` and `AskToRepairAll` send a request to the server, which answers with a question for the player.
// `IsQuestionWanted` returns false during a battle, or if the player has left the dialog or view in which they gave the
// order.
void AskToRecycle(std::string_view objectId);
void AskToRepairAll();
bool IsQuestionWanted(std::string_view objectId);

void SendRecycling(std::string_view id);  // without asking the player
// `NEEDED`: some of the refund may be lost because the storage is full, and the player hasn't read that yet.
enum class LossWarning { NEEDED, NOT_NEEDED };
bool CanRecycle(const ModuleController& module);  // true while the building is idle or produces something
void RecycleBuilding(
    std::string_view moduleId, LossWarning warning);  // does nothing if the building has begun other work
void ConfirmRecycleShip(std::string_view shipId);

void SpawnModuleUnpoweredDialog(std::string_view contextPath);
void OnConfirmInstantRepair(std::string_view storeId);  // repairs the whole base at once, for coins
void OnDeclineInstantRepair();                          // repairs the base without coins, which takes some time
void OnRepairBaseStarted();  // sets the base's state back to normal, and requests a report about the attack

}  // namespace BaseOrders
}  // namespace qd
