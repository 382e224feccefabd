#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ScrollingCardController)
DESCRIBE(ScrollingCardDialogController)

static std::string PathOfCard(const Value& item) {
    const auto* controller = item.Object<ObjectController>();
    return controller ? controller->FullContextStr() : std::string(item.Text());
}

ObjectController* ScrollingCardController::Controller() const { return Data().Object<ObjectController>(); }

void ScrollingCardController::OnCreate() {
    DynamicZelTableContextButton::OnCreate();
    if (Controller()) PathComponent()->SetPath(Controller()->FullContextStr());
    Init();
}

// The items of the list. For each item, the dialog chooses the card's template.
class ScrollingCardDialogController::CardView : public ArrayZelTableDataView {
public:
    explicit CardView(ScrollingCardDialogController& dialog) : mDialog(&dialog) {}

    std::string GetType(int index) const override {
        return mDialog ? mDialog->GetCardType(GetItem(index)) : std::string();
    }
private:
    WeakRef<ScrollingCardDialogController> mDialog;
};

void ScrollingCardDialogController::OnCreated() {
    DialogController::OnCreated();
    mCardTable->OnItemSelected.Add<&ScrollingCardDialogController::HandleOnCardSelected>(this);
}

// The list no longer has its scroll position when the dialog is destroyed.
void ScrollingCardDialogController::OnLoseFocus() {
    if (mCardTable) NotePlace();
    DialogController::OnLoseFocus();
}

void ScrollingCardDialogController::OnZelDestroy() {
    if (mCardTable) mCardTable->Clear();
    DialogController::OnZelDestroy();
}

void ScrollingCardDialogController::Begin(int cardToShow) {
    mCardTable->OnDataUpdated();
    const std::string path = SettingsPath("ScrPos");
    if (cardToShow >= 0) mCardTable->JumpToItem(cardToShow);
    else if (mRememberScrollPosition && !path.empty())
        mCardTable->SetScrollPosition(ClientSettingsManager::Inst().GetSettingOrElse(path, 0.0f));
}

void ScrollingCardDialogController::InitialiseCardsFromStrings(const std::vector<std::string>& paths, int cardToShow) {
    if (!mCardTable->Data()) mCardTable->SetData(New<CardView>(*this));
    for (const std::string& path : paths) mCardTable->AddItem(path);
    Begin(cardToShow);
}

void ScrollingCardDialogController::InitialiseCardsFromControllers(
    const std::vector<Ref<ObjectController>>& controllers, int cardToShow) {
    if (!mCardTable->Data()) mCardTable->SetData(New<CardView>(*this));
    for (const Ref<ObjectController>& controller : controllers) mCardTable->AddItem(controller);
    Begin(cardToShow);
}

void ScrollingCardDialogController::NotePlace() const {
    constexpr int FEW_CARDS = 2;  // this number of cards fits without scrolling
    const std::string path = SettingsPath("ScrPos");
    if (mRememberScrollPosition && !path.empty() && NumCards() > 0 && ClientSettingsManager::Inst().HasSetting(path))
        ClientSettingsManager::Inst().SetSetting(
            path, NumCards() > FEW_CARDS ? std::nearbyint(mCardTable->ScrollPosition() * 100) / 100 : 0.0f);
}

void ScrollingCardDialogController::DestroyCardList() {
    NotePlace();
    mCardTable->Clear();
    mCardTable->OnDataUpdated();
}

bool ScrollingCardDialogController::SnapToCategory(std::string_view category) {
    for (int i = 0; i < NumCards(); ++i) {
        std::string name = PathOfCard(mCardTable->Data()->GetItem(i));
        std::erase(name, '/');
        if (const size_t at = name.find("objects."); at != name.npos)
            name.erase(at, std::string_view("objects.").size());
        if (name.size() < 3 || std::string_view(name).substr(0, name.size() - 3) != category) continue;
        mCardTable->JumpToItem(i, DynamicZelTableComponent::Alignment::LEFT);
        return true;
    }
    return false;
}

}  // namespace qd
