#pragma once
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class ObjectController;

// A card with code of its own; any row of a list will do for the others. It is used for one item after another, so
// `Init` shows all anew. Its button calls `OnPressed`.
class ScrollingCardController : public DynamicZelTableContextButton {
    DESCRIBED(ScrollingCardController, DynamicZelTableContextButton)
    DESCRIBED_END
public:
    ObjectController* Controller() const;  // null for what is only a path
    DialogController* Dialog() const { return Object().GetAbove<DialogController>(); }
protected:
    void OnCreate() override;
    virtual void Init() {}  // it has another item: `Id`, `Path` and `Controller` are its
};

// Base of dialogs that show a row of cards. Only those that are seen exist. It remembers where the player was.
class ScrollingCardDialogController : public DialogController {
    DESCRIBED(ScrollingCardDialogController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, mCardTable);
    FIELD(bool, mRememberScrollPosition) = false;  // for the next time
    FIELD(std::string, mDialogKeyRef);             // by this name
    DESCRIBED_END

    // They come after those that are there already. The card to show is seen in the middle.
    void InitialiseCardsFromStrings(const std::vector<std::string>& paths, int cardToShow = -1);
    void InitialiseCardsFromControllers(const std::vector<Ref<ObjectController>>& controllers, int cardToShow = -1);
    void DestroyCardList();  // and notes where the player was
    int NumCards() const { return mCardTable->GetNumItems(); }
    // Scrolls to the first item whose path is "objects.CATEGORY" and three characters more.
    bool SnapToCategory(std::string_view category);
    // Where the player was, "ScrPos"; subclasses also keep "LastCat" and "LastTab".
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
