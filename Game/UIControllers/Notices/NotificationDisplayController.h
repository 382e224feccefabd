#pragma once
#include "Game/Controllers/HUDNotificationManager.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class NotificationItem;

// The column of notices at the left edge of the screen, with a row for each visible notice. The session opens it
// together with the head-up display.
class NotificationDisplayController : public DialogController, public INoticeBar {
    DESCRIBED(NotificationDisplayController, DialogController)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Rows);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_More);  // below the last row; says how many more notices are waiting
    METHOD(OnMoreClick);
    DESCRIBED_END
public:
    static constexpr std::string_view NOTIFICATION_PATH =
        "GameAssets/UI/Shared/Notifications/NotificationItem.template";
    void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override;
    void OnMoreClick();
protected:
    void OnFirstFrame() override;
    void OnShow() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<NotificationDisplayController>();
    int SlotOf(const HUDNotificationItem& item) const;  // the row of the notice, from the top; -1 if it isn't shown
    void Load(HUDNotificationItem& item, std::string_view path);
    void OnNotificationLoaded(Ref<ZelObject> asset, HUDNotificationItem& item, std::string_view path);
    void OnNotificationFailed(std::string_view url, HUDNotificationItem& item, std::string_view path);

    std::vector<Ref<HUDNotificationItem>> mShown;  // from top to bottom
    std::vector<WeakRef<NotificationItem>> mItems;
    std::vector<int> mPendingIds;  // the ids of notices whose rows are loading
    double mRightClickAt = 0;
};

}  // namespace qd
