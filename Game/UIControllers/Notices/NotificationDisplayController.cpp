#include "Game/UIControllers/Notices/NotificationDisplayController.h"
#include "Game/UIControllers/Notices/NotificationItem.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/Input.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(NotificationDisplayController)

void NotificationDisplayController::OnFirstFrame() {
    if (HUDNotificationManager* queue = HUDNotificationManager::Current()) queue->SetController(this);
}

void NotificationDisplayController::OnMoreClick() {
    if (HUDNotificationManager* queue = HUDNotificationManager::Current()) queue->ShowOthers();
}

// A dialog has covered the notices, so the time for which they are shown begins again.
void NotificationDisplayController::OnShow() {
    for (const auto& row : mItems)
        if (row) row->ResetActivationTime();
}

// A click with the right button removes a notice, a double click removes all. Its second click may hit no notice,
// because the first one has removed it. Widgets only react to the left button, so this function checks the right one.
void NotificationDisplayController::OnFrame() {
    constexpr double DOUBLE_CLICK = 0.4;  // the longest time between the two clicks, in seconds
    const Input& input = Input::Shared();
    if (!input.WasButtonPressed(MouseButton::RIGHT)) return;
    const InterfaceRoot* root = InterfaceRoot::Of(Object());
    const Camera* camera = root ? root->GetCamera() : nullptr;
    const HitArea* area = camera ? HitArea::FindAt(camera->ScreenToWorld({input.MousePosition(), 0})) : nullptr;
    auto* clicked = area ? area->Object().GetInAncestors<NotificationItem>() : nullptr;
    const double now = Clock::Seconds();
    if (now - mRightClickAt > DOUBLE_CLICK) {
        if (clicked) mRightClickAt = now, clicked->DismissByPlayer();
        return;
    }
    std::vector<Ref<HUDNotificationItem>> going;
    for (const auto& row : mItems)
        if (row && row->CanBeSentAway()) going.emplace_back(row->HudNotification());
    for (const auto& item : going) item->End();
}

int NotificationDisplayController::SlotOf(const HUDNotificationItem& item) const {
    const auto found = std::ranges::find(mShown, &item, [](const auto& shown) { return shown.Get(); });
    return found == mShown.end() ? -1 : static_cast<int>(found - mShown.begin());
}

void NotificationDisplayController::ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) {
    mShown = shown;
    m_More->SetLocalPosition({0, NotificationItem::IndexToPos(static_cast<int>(shown.size())), 0});
    std::erase_if(mItems, [&](const WeakRef<NotificationItem>& row) {
        if (!row) return true;
        const int slot = SlotOf(*row->HudNotification());
        if (slot >= 0) row->SlideToIndex(slot);
        else row->Object().Destroy();
        return slot < 0;
    });
    // loops over a copy, since a notice whose row can't be loaded is immediately removed from the list
    for (const auto& item : mShown) {
        const bool hasRow = std::ranges::any_of(
            mItems, [&](const auto& row) { return row->HudNotification() == item.Get(); });
        if (hasRow || std::ranges::find(mPendingIds, item->ID()) != mPendingIds.end()) continue;
        mPendingIds.push_back(item->ID());
        Load(*item, item->Notice().Template.empty() ? NOTIFICATION_PATH : item->Notice().Template);
    }
}

void NotificationDisplayController::Load(HUDNotificationItem& item, std::string_view path) {
    DataManager::Inst().Load(path,
        DataManager::LoadedCall::Make<&NotificationDisplayController::OnNotificationLoaded>(this, &item, path),
        DataManager::ErrorCall::Make<&NotificationDisplayController::OnNotificationFailed>(this, &item, path));
}

void NotificationDisplayController::OnNotificationLoaded(
    Ref<ZelObject> asset, HUDNotificationItem& item, std::string_view path) {
    const auto* content = dynamic_cast<const Template*>(asset.Get());
    const int slot = SlotOf(item);
    // while the row was loading, the notice was removed
    if (content && slot < 0) return void(std::erase(mPendingIds, item.ID()));
    SceneObject* object = content ? &AddChild(*m_Rows, *content) : nullptr;
    auto* row = object ? object->Get<NotificationItem>() : nullptr;
    if (!row) {
        if (object) object->Destroy();
        return OnNotificationFailed(path, item, path);
    }
    std::erase(mPendingIds, item.ID());
    mItems.emplace_back(row);
    row->Init(item, slot);
}

// The template for the row can't be loaded, so this tries the default one. If that fails, too, the notice is removed.
void NotificationDisplayController::OnNotificationFailed(
    std::string_view url, HUDNotificationItem& item, std::string_view path) {
    log.Error("There is no row for a notice of ", item.Notice().NoteType, ": ", url);
    if (path != NOTIFICATION_PATH) return Load(item, NOTIFICATION_PATH);
    std::erase(mPendingIds, item.ID());
    item.End();
}

}  // namespace qd
