#include "Game/UIControllers/MysteryBox/MysteryUnboxAllPopup.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/MysteryBox/MysteryUnboxPopup.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

DESCRIBE(MysteryUnboxAllPopup)

static constexpr std::string_view DIALOG = "dialog.allBoxesPopup", STATE = "dialog.allBoxesPopup.state",
                                  ITEMS = "dialog.allBoxesPopup.items";

bool MysteryUnboxAllPopup::CanOpen(MysteryUnboxAllInitData&) {
    return !doors::RootView::BaseInCombat() || (doors::Popups::Add({.Tag = "buam"}), false);
}

void MysteryUnboxAllPopup::InitDialog(MysteryUnboxAllInitData& record) {
    Context::Root().ClearData(DIALOG);
    SetState(UnboxState::Waiting);
    if (record.Opened > 0) {
        mOpenedItselfAt = TimeManager::GetTimeSeconds();
        return HandleOnAllBoxesOpened(record.Opened, record.Failed, record.Items);
    }
    NewMysteryBoxes::AwaitOpened(false);
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return Close();
    base->OnAllMysteryBoxesOpened.Add<&MysteryUnboxAllPopup::HandleOnAllBoxesOpened>(this);
    const Ref<MysteryBoxController> box = base->FindObj<MysteryBoxController>(record.TargetMysteryBox);
    int asked = 0;
    const auto ask = [&] {
        if (record.TargetMysteryBox.empty()) asked = MysteryBoxController::RequestOpenAll();
        else if (box) asked = box->RequestOpenMultipleBoxes(record.TargetBoxQuantity);
    };
    NewMysteryBoxes::NoteOrdered();
    if (!PendingOrder::Send("boxes", ask, Call::Make<&MysteryUnboxAllPopup::OnAnswered>(this))) return Close();
    m_LoadingLabel->SetText(Context::Filled("[/s.open_all_boxes_wait]", {asked}));
}

void MysteryUnboxAllPopup::SetState(UnboxState state) {
    mState = state;
    Context::Root().SetItem(STATE, static_cast<int>(state));
}

void MysteryUnboxAllPopup::OnAnswered() {
    if (mState == UnboxState::Waiting) Close();
}

// ---- The contents of the boxes ----

int MysteryUnboxAllPopup::WriteItemsToContext(std::string_view items) {
    const Ref<ContextList> list = Context::Root().Get<ContextList>(ITEMS);
    for (const std::string_view entry : Split(items, ';')) {
        const auto fields = Split(entry, ':');
        // unknown items are skipped, as they have neither a name nor a picture
        if (fields.size() != 2 || !DefinitionOf(fields[0])) continue;
        const auto item = New<ContextMap>();
        list->SetItem(IContextList::ADD_TO_LIST_STR, ContextValue(item));
        GameContextUtils::CreateSubItemContext(*item, fields[0]);
        item->SetItem("quantity", std::string(fields[1]));
    }
    return list->ListCount();
}

void MysteryUnboxAllPopup::HandleOnAllBoxesOpened(int successCount, int failCount, std::string_view obtainedItems) {
    if (mState != UnboxState::Waiting) return;
    if (successCount == 0) return SetState(UnboxState::Failed);
    mOpened = {successCount, failCount, std::string(obtainedItems)};
    const int count = WriteItemsToContext(obtainedItems);
    std::vector<std::string> paths;
    for (int i = 0; i < count; ++i) paths.push_back("/" + std::string(ITEMS) + "." + std::to_string(i));
    std::ranges::stable_sort(paths, {}, [](const std::string& path) {
        const Context& item = Context::Root().At(path);
        return std::pair(
            -item.GetValueOrElse("type.rarity", 0), item.GetValueOrElse("type.invCategoryData.sortOrder", 0));
    });
    for (const std::string& path : paths) m_Table->AddItem(Value(path));
    m_SuccessLabel->SetText(
        Context::Filled(failCount > 0 ? "[/s.open_all_boxes_status]" : "[/s.open_all_boxes_status_all]",
            {successCount, count, failCount}));
    SetState(UnboxState::Complete);
    m_Table->OnDataUpdated();
    AudioEngine::PlayBank("strongboxclaim");
}

void MysteryUnboxAllPopup::OnZelDestroy() {
    const bool isCarriedAway = doors::Views::ChangeViewPending() || doors::Hud::IsLoadingScreenActive()
        || CommsEvents::IsDisconnecting();
    // If the dialog closes just after it has opened by itself, the player probably meant to press something else. So it
    // opens again later.
    const bool stepsAside = TimeManager::GetTimeSeconds() < mOpenedItselfAt + MisclickGuard::Times::GRACE;
    if (mState == UnboxState::Waiting) NewMysteryBoxes::AwaitOpened(true);
    else if (mState == UnboxState::Complete && (isCarriedAway || stepsAside))
        NewMysteryBoxes::ShowLater(std::move(mOpened));
    Context::Root().ClearData(DIALOG);
    DialogController::OnZelDestroy();
}

static const RegisteredDialog UNBOX_ALL_DIALOGS[] = {
    {"MysteryBoxInfo", 41, 0, "UIAssets/UI/Dialogs/MysteryBox/OpenAllBoxesPopup.template",
        &RegisteredDialogs::Add<MysteryUnboxAllPopup, MysteryUnboxAllInitData>},
};
static const RegisteredDialogs UNBOX_ALL(UNBOX_ALL_DIALOGS);

}  // namespace qd
