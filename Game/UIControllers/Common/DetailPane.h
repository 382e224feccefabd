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
    FIELD(bool, m_GoesOn) = true;                           // to the first, when the chosen one has left by itself
    FIELD(std::string, m_Wanted);  // where stands who is asked for: they are chosen once they are in the list
    DESCRIBED_END
    void OnItemSelected(const Value& item, std::string_view path) override;
    void OnListChanged(DynamicZelTableComponent& list) override;
    Event<> OnChosen;                                 // it shows another one
    std::string ChosenPath() const { return mPath; }  // "/objects.hull1", or empty
    std::string ChosenId() const { return mPath.substr(mPath.rfind('.') + 1); }
    void NoteOrder() { mOrdered = mPath; }  // of the player, which takes the chosen one from the list
protected:
    void OnCreated() override;
private:
    std::string mPath, mLeft, mOrdered;
};

}  // namespace qd
