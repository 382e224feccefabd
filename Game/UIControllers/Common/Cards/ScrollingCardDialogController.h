#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class ObjectController;

// Base class of cards that need code of their own. A card without such code can be a plain row of the list. The list
// reuses a card for other items, so `Init` has to set everything that the card shows.
class ScrollingCardController : public DynamicZelTableContextButton {
    DESCRIBED(ScrollingCardController, DynamicZelTableContextButton)
    DESCRIBED_END
public:
    // the object that the card shows; null if the card shows something else, such as a definition
    ObjectController* Controller() const;
    DialogController* Dialog() const { return Object().GetInAncestors<DialogController>(); }
protected:
    void OnCreate() override;
    // called each time that the card gets another item
    virtual void Init() {}
};

// Base class of dialogs that show a row of cards. Only the visible cards exist as objects.
class ScrollingCardDialogController : public DialogController {
    DESCRIBED(ScrollingCardDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, mCardTable);
    FIELD(bool, mRememberScrollPosition) = false;
    FIELD(std::string, mDialogKeyRef);  // the name under which the scroll position is saved
    DESCRIBED_END

    // Adds cards behind the existing ones, and scrolls so that the card with the index `cardToShow` is in the middle.
    void InitialiseCardsFromStrings(const std::vector<std::string>& paths, int cardToShow = -1);
    void InitialiseCardsFromControllers(const std::vector<Ref<ObjectController>>& controllers, int cardToShow = -1);
    void DestroyCardList();  // also saves the scroll position
    int NumCards() const { return mCardTable->GetNumItems(); }
    // Scrolls to the first item whose id is `category` and three more characters. Returns false if there is none.
    bool SnapToCategory(std::string_view category);
    // The name of the client setting that stores `what`, such as "ScrPos" for the scroll position.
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
