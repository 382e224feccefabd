#include "Game/UIControllers/MysteryBox/MysteryUnboxPopup.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Loot/LootTableOverrideData.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(MysteryUnboxPopup)

// ---- Opening the dialog ----

bool MysteryUnboxPopup::CanOpen(MysteryUnboxInitData&) {
    if (doors::RootView::BaseInCombat()) {
        doors::Popups::Add({.Tag = "buam"});
        return false;
    }
    return true;
}

void MysteryUnboxPopup::OnCreated() {
    DialogController::OnCreated();
    for (const auto& part : {m_BoxContainer, m_Hint, m_ItemContainer, m_DialogContents}) part->SetActive(false);
}

void MysteryUnboxPopup::InitDialog(MysteryUnboxInitData& record) {
    const Ref<MysteryBoxController> box = FindInBase<MysteryBoxController>(record.BoxId);
    if (!box || box->IsDisposed() || doors::RootView::BaseInCombat()) return Close();
    mController = box.Get();
    mOpenFromLocation = record.OpenedFrom;
    Object().Get<ContextPathComponent>()->SetPath(box->Path());
    box->OnMysteryBoxOpened.Add<&MysteryUnboxPopup::ShowBox>(this);
    box->OnAllItemsClaimed.Add<&MysteryUnboxPopup::Close>(this);
    box->OnDisposed.Add<&MysteryUnboxPopup::Close>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&MysteryUnboxPopup::ResponseOnCombat>(this);
    mUnboxState = UnboxState::Wait;
    NewMysteryBoxes::ForgetOrdered();
    box->ForgetTaken();
    if (!box->HaveBoxData()
        && !PendingOrder::Send(
            fmt::format("[/{}.numItems]", box->FullContextStr()), [&] { box->RequestOpen(); },
            Call::Make<&MysteryUnboxPopup::OnAnswered>(this)))
        return Close();
    LogUse("strongbox_unbox_display");
}

void MysteryUnboxPopup::LogUse(std::string_view element) const {
    const Ref<MysteryBoxController> box = mController.Hold();
    if (!box || !box->CurrentContext()) return;
    const auto about = New<ValueMap>();
    about->Set("id", box->Id());
    about->Set("type", box->Node().GetValueOrElse("type.type", ""));
    about->Set("opened_from", mOpenFromLocation);
    if (element != "strongbox_unbox_display") about->Set("time_open", mTimeOpen);
    AnalyticsService::Inst().LogUI(element, about);
}

// ---- The box ----

void MysteryUnboxPopup::OnFrame() {
    const float dt = TimeManager::GetDt();
    mTime += dt;
    mTimeOpen += dt;
    if (mUnboxState == UnboxState::Wait && mTime > m_WaitTime) {
        mUnboxState = UnboxState::WaitComplete;
        AudioEngine::PlayBank("strongboxappears");
        m_BoxContainer->SetActive(true);  // the box is shown even if the server hasn't sent its contents yet
        if (const Ref<MysteryBoxController> box = mController.Hold(); box && box->HaveBoxData()) ShowBox();
    } else if (mUnboxState == UnboxState::Unboxing && mTime > m_AnimationTimeout) OnNextItem();
    else if (mUnboxState == UnboxState::UnboxOver && mTime > 0.25f) mUnboxState = UnboxState::Readout;
}

void MysteryUnboxPopup::OnAnswered() {
    if (const Ref<MysteryBoxController> box = mController.Hold(); !box || !box->HaveBoxData()) Close();
}

void MysteryUnboxPopup::ShowBox() {
    if (mUnboxState != UnboxState::WaitComplete) return;
    mUnboxState = UnboxState::UnboxReady;
    mTime = 0;
    m_Hint->SetActive(true);
    if (const Ref<MysteryBoxController> box = mController.Hold()) box->UpdateItemQuantities();
    // a box from the market waits until the player presses "Open"; everywhere else they have already done this
    if (mOpenFromLocation != "market") OpenBox();
}

// Opens the box or shows the next item. A press that follows the last one too quickly is ignored, so that the player
// doesn't miss an item.
void MysteryUnboxPopup::OnBackgroundPressed() {
    constexpr float LEAST_SEEN = 0.3f;  // seconds for which each item stays visible
    if (mTime < LEAST_SEEN) return;
    if (mUnboxState == UnboxState::UnboxReady) OpenBox();
    else if (mUnboxState == UnboxState::Unboxing) OnNextItem();
    else if (mUnboxState == UnboxState::Readout && IsAllFree()) OnMysteryBoxClaim();
}

bool MysteryUnboxPopup::IsAllFree() const {
    const Ref<MysteryBoxController> box = mController.Hold();
    return box && box->CanClaimAllItems() && box->Node().GetValueOrElse("refund", 0) == 0;
}

void MysteryUnboxPopup::OpenBox() {
    const Ref<MysteryBoxController> box = mController.Hold();
    if (!box) return Close();
    m_BoxContainer->SetActive(false);
    mUnboxState = UnboxState::Unboxing;
    mCurrentItem = -1;
    mNumItems = box->NumItems();
    if (box->GetClaimableItemCount() == 0 && !box->CanClaimAllItems()) OnAllItemsAnimated();
    else OnNextItem();
}

// ---- The contents of the box ----

static std::string ItemPath(const MysteryBoxController& box, int index) {
    return box.Path() + ".contents." + std::to_string(index);
}

void MysteryUnboxPopup::OnNextItem() {
    const Ref<MysteryBoxController> box = mController.Hold();
    // `box` stands for all boxes of this kind. If the player has emptied this one on another device, the items may be
    // those of the next box now.
    if (box) mNumItems = box->NumItems();
    if (!box || ++mCurrentItem >= mNumItems) return OnAllItemsAnimated();
    mTime = 0;
    m_ItemContainer->SetActive(false);  // switching the object off and on starts its animation again
    m_AnimatedItemPath->SetPath(ItemPath(*box, mCurrentItem));
    m_ItemContainer->SetActive(true);
    m_Burst->Play("Burst");
    m_Progress->SetText(fmt::format("{} / {}", mCurrentItem + 1, mNumItems));
    const int rarity = Context::Root().GetValueOrElse(ItemPath(*box, mCurrentItem) + ".type.rarity", 0);
    const char* common = rarity == 2 ? "uibattlestar" : "uicollect";
    AudioEngine::PlayBank(rarity >= 3 ? "uieventclaimreward" : common);
}

void MysteryUnboxPopup::OnAllItemsAnimated() {
    const Ref<MysteryBoxController> box = mController.Hold();
    mUnboxState = UnboxState::UnboxOver;
    mTime = 0;
    if (!box) return Close();
    // if another dialog is in front of this one, the player hasn't seen the item yet
    const bool isSeen = UIManager::Inst().FrontDialog() == this;
    // for a single item no list is needed, so it is claimed at once
    if (IsAllFree() && mNumItems < 2 && isSeen) return OnMysteryBoxClaim();
    std::vector<std::string> paths;
    for (int i = 0; i < mNumItems; ++i) paths.push_back(ItemPath(*box, i));
    std::ranges::stable_sort(
        paths, [](const auto& a, const auto& b) { return a > b; },
        [](const std::string& path) {
            const Context& item = Context::Root().At(path);
            return std::pair(GameUtils::IsItemAtMax(item), item.GetValueOrElse("type.rarity", 0));
        });
    for (const std::string& path : paths) m_ZelTableComponent->AddItem(Value(path));
    box->Node().SetItem("claimable", box->CanClaimAllItems() ? mNumItems : box->GetClaimableItemCount());
    box->Node().SetItem("isAllFree", int{IsAllFree()});
    m_ItemContainer->SetActive(false);
    m_DialogContents->SetActive(true);
    m_ZelTableComponent->OnDataUpdated();
}

void MysteryUnboxPopup::OnMysteryBoxClaim() {
    const Ref<MysteryBoxController> box = mController.Hold();
    if (!box || box->CanClaimAllItems()) return Claim();
    doors::Popups::Ask({.Tag = "BoxLoss",
                           .Title = "[/s.box_claim]",
                           .Message = "[/s.box_loss]",
                           .Buttons = {{"[/s.box_claim]", "yes", ButtonType::Red}, popups::CANCEL}},
        Call::Make<&MysteryUnboxPopup::Claim>(this));
}

void MysteryUnboxPopup::Claim() {
    const Ref<MysteryBoxController> box = mController.Hold();
    if (!box) return Close();
    LogUse("strongbox_claim");
    AudioEngine::PlayBank("strongboxclaim");
    box->RequestClaim();
}

// The Back key does the same as a press on the background. But if the player has no room for all items, the popup
// closes and the items stay in the box.
void MysteryUnboxPopup::BackButtonClose() {
    if (IsWaiting()) return Close();
    if (mUnboxState != UnboxState::Readout || IsAllFree()) return OnBackgroundPressed();
    if (const Ref<MysteryBoxController> box = mController.Hold()) box->Displayed = true;
    LogUse("strongbox_no_claim");
    Close();
    const std::string id = MainInBase(BaseNames::TAG_WORKSHOP) ? "mbcid" : "mbcd";
    doors::Popups::Add({.Tag = id});
}

static const RegisteredDialog UNBOX_DIALOGS[] = {
    {"MysteryUnbox", 41, 0, "UIAssets/UI/Dialogs/MysteryBox/MysteryUnboxDialog.template",
        &RegisteredDialogs::Add<MysteryUnboxPopup, MysteryUnboxInitData>},
};
static const RegisteredDialogs UNBOX(UNBOX_DIALOGS);

}  // namespace qd
