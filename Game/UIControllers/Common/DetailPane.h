#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"

namespace qd {

// Shows what is chosen in a list that names it as its "ItemAction". A dialog that does more derives from it.
class DetailPane : public DynamixZelTableSelectedItemAction {
    DESCRIBED(DetailPane, DynamixZelTableSelectedItemAction)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);  // all below it shows the chosen one
    FIELD(WeakRef<SceneObject>, m_Nothing);                 // seen while nothing is chosen
    FIELD(bool, m_ChoosesFirst) = true;                     // of a list where nothing is chosen yet
    FIELD(bool, m_GoesOn) = true;  // chooses the first item when the chosen one disappears by itself
    // A place of the data tree that holds an item's path: it is chosen once it is in the list.
    FIELD(std::string, m_Wanted);
    DESCRIBED_END
    void OnItemSelected(const Value& item, std::string_view path) override;
    void OnListChanged(DynamicZelTableComponent& list) override;
    Event<> OnChosen;                                 // it shows another one
    std::string ChosenPath() const { return mPath; }  // "/objects.hull1", or empty
    std::string ChosenId() const { return mPath.substr(mPath.rfind('.') + 1); }
    void NoteOrder() { mOrdered = mPath; }  // the player's order removes the chosen one from the list
protected:
    void OnCreated() override;
private:
    std::string mPath, mLeft, mOrdered;
};

}  // namespace qd
