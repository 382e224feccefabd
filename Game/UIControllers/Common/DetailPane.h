#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Shows the item that is selected in a list. The list must name this component as its "ItemAction". Dialogs that do
// more derive from it.
class DetailPane : public DynamixZelTableSelectedItemAction {
    DESCRIBED(DetailPane, DynamixZelTableSelectedItemAction)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);  // everything below it shows the selected item
    FIELD(WeakRef<SceneObject>, m_Nothing);                 // shown while nothing is selected
    FIELD(bool, m_ChoosesFirst) = true;                     // selects the first item if none is selected
    FIELD(bool, m_GoesOn) = true;  // selects the first item when the selected one disappears by itself
    // A place of the data tree with the path of an item, which is selected as soon as it is in the list.
    FIELD(std::string, m_Wanted);
    DESCRIBED_END
    void OnItemSelected(const Value& item, std::string_view path) override;
    void OnListChanged(DynamicZelTableComponent& list) override;
    Event<> OnChosen;                                 // raised when another item is shown
    std::string ChosenPath() const { return mPath; }  // such as "/objects.hull1"; empty if nothing is selected
    std::string ChosenId() const { return mPath.substr(mPath.rfind('.') + 1); }
    // to be called when the player gives an order that removes the selected item from the list
    void NoteOrder() { mOrdered = mPath; }
protected:
    void OnCreated() override;
private:
    std::string mPath, mLeft, mOrdered;
};

}  // namespace qd
