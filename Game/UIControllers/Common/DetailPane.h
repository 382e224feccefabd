#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Shows the item that is selected in a list. The list must name this component as its "ItemAction".
class DetailPane : public DynamixZelTableSelectedItemAction {
    DESCRIBED(DetailPane, DynamixZelTableSelectedItemAction)
public:
    // has the path of the selected item, and widgets below it show the item
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);
    FIELD(WeakRef<SceneObject>, m_Nothing);
    FIELD(bool, m_ChoosesFirst) = true;  // selects the first item if none is selected
    // Whether to select the first item after the selected one has disappeared. If an order by the player has removed it
    // (see `NoteOrder`), the first item is always selected.
    FIELD(bool, m_SelectsNext) = true;
    // A place in the data tree that holds the path of an item, which is selected as soon as the list contains it.
    FIELD(std::string, m_Wanted);
    DESCRIBED_END
    void OnItemSelected(const Value& item, std::string_view path) override;
    void OnListChanged(DynamicZelTableComponent& list) override;
    Event<> OnChosen;
    std::string ChosenPath() const { return mPath; }  // such as "/objects.hull1"; empty if nothing is selected
    std::string ChosenId() const { return mPath.substr(mPath.rfind('.') + 1); }
    // call this when the player gives an order that removes the selected item from the list
    void NoteOrder() { mOrdered = mPath; }
protected:
    void OnCreated() override;
private:
    std::string mPath, mDisappeared, mOrdered;
};

}  // namespace qd
