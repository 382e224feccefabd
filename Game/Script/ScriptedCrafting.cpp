#include "Game/Script/ScriptedCrafting.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

CraftingDialog* ScriptedCrafting::Find(std::string_view tag) {
    const DialogPackage* package = UIManager::Inst().GetDialogPackageWithTag(tag);
    auto* dialog = package && package->IsOpen() ? dynamic_cast<CraftingDialog*>(package->Dialog()) : nullptr;
    return dialog && !dialog->IsDisposed() ? dialog : nullptr;
}

DynamicZelTableComponent* ScriptedCrafting::FindTable(std::string_view tag) {
    const CraftingDialog* dialog = Find(tag);
    return dialog ? dialog->GetCurrentZelTable() : nullptr;
}

bool ScriptedCrafting::ScrollToItem(std::string_view tag, std::string_view item) {
    const CraftingDialog* dialog = Find(tag);
    DynamicZelTableComponent* table = dialog ? dialog->GetCurrentZelTable() : nullptr;
    const std::vector<std::string> items = dialog ? dialog->GetCurrentSortedItemsList() : std::vector<std::string>();
    if (!table || items.empty()) return false;
    const auto listed = std::ranges::find_if(items,
        [&](const std::string& path) { return Context::Root().GetValueOrElse(path + ".type.type", "") == item; });
    const int index = listed == items.end() ? 0 : static_cast<int>(listed - items.begin()),
              columns = table->ColumnCount();
    table->JumpToItem(index);
    return (columns > 0 ? index % columns : index) > columns / 2;
}

}  // namespace qd
