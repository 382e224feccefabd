#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Notices/NotificationItem.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// The notice of an event. The player can't remove it while they have points in the event or a prize to claim.
class EventNotificationItem : public NotificationItem {
    DESCRIBED(EventNotificationItem, NotificationItem)
    DESCRIBED_END
public:
    void Init(HUDNotificationItem& item, int slot) override {
        mWillMinimise = !item.Notice().SwipeToDismiss;
        NotificationItem::Init(item, slot);
        if (const Context* event = Context::Root().Exists(item.Notice().ContextPath))
            mEvent = FindInBase<TimedEncounter>(event->GetValueOrElse("Id", ""));
    }
protected:
    EventNotificationDissmissBehaviour CheckEventDissmisableConditions() const override {
        using enum EventNotificationDissmissBehaviour;
        if (!mEvent || mEvent->IsEventInLeadInState()) return Dissmiss;
        const auto number = [&](const char* key) { return mEvent->Node().GetValueOrElse(key, 0); };
        if (mEvent->IsEventInRunningState()) return number("points") == 0 ? Dissmiss : DoNoThing;
        return number("hasClaimable") == 1 ? KeepPillAndTriggerEventOnClick : Dissmiss;
    }
private:
    WeakRef<TimedEncounter> mEvent;
};
DESCRIBE(EventNotificationItem)

}  // namespace qd
