#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class ObjectController;

// Base of cards that need code of their own. Others can be plain rows of the list. A card is reused for other items, so
// `Init` has to set all that it shows. Its button calls `OnPressed`.
class ScrollingCardController : public DynamicZelTableContextButton {
    DESCRIBED(ScrollingCardController, DynamicZelTableContextButton)
    DESCRIBED_END
public:
    ObjectController* Controller() const;  // null if the item is only a path
    DialogController* Dialog() const { return Object().GetInAncestors<DialogController>(); }
protected:
    void OnCreate() override;
    // called for each item that the card gets; by then, `Id`, `Path` and `Controller` are those of the item
    virtual void Init() {}
};

// Base of dialogs that show a row of cards. Only the visible cards exist as objects. The scroll position can be saved.
class ScrollingCardDialogController : public DialogController {
    DESCRIBED(ScrollingCardDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, mCardTable);
    FIELD(bool, mRememberScrollPosition) = false;  // saves it for the next time that the dialog opens
    FIELD(std::string, mDialogKeyRef);             // the position is saved under this name
    DESCRIBED_END

    // These functions add cards behind the existing ones, and scroll until the card number `cardToShow` is in the
    // middle.
    void InitialiseCardsFromStrings(const std::vector<std::string>& paths, int cardToShow = -1);
    void InitialiseCardsFromControllers(const std::vector<Ref<ObjectController>>& controllers, int cardToShow = -1);
    void DestroyCardList();  // saves the scroll position, too
    int NumCards() const { return mCardTable->GetNumItems(); }
    // Scrolls to the first item whose id is `category` followed by three characters. False if there is none.
    bool SnapToCategory(std::string_view category);
    // The client setting that keeps `what`: "ScrPos" is the scroll position, and subclasses also use "LastCat" and
    // "LastTab".
    std::string SettingsPath(std::string_view what) const {
        return mDialogKeyRef.empty() ? std::string() : "dialog." + mDialogKeyRef + std::string(what);
    }
protected:
    void OnCreated() override;
    void OnLoseFocus() override;
    void OnZelDestroy() override;
    virtual std::string GetCardType(const Value& /*item*/) const {
        return std::string(DynamicZelTableItem::DEFAULT_TYPE);
    }
    virtual void HandleOnCardSelected(const Value& /*item*/, std::string_view /*path*/) {}
private:
    class CardView;
    void Begin(int cardToShow);
    void NotePlace() const;
};

}  // namespace qd
