#pragma once
#include "Game/Controllers/Base/MaintenanceAnnouncerController.h"

namespace qd {

// Tells the player that the servers will be shut down soon, or that sectors will close. A notice is visible until then,
// and each stage of the announcement also has a popup. There is one object for each session.
class MaintenanceNotices : public Disposable {
public:
    explicit MaintenanceNotices(BaseController& base);
    void Update(float dt);
private:
    using Announcer = MaintenanceAnnouncerController;
    void ResponseOnTutorialState();
    void ResponseOnAnnouncement(Announcer& announcer, bool isOfSectors);
    void ExplainAgain(Announcer::Of what) { mPopupToRepeat = what; }
    // returns false if the popup has to wait
    bool TryLaunchMaintenanceAnnouncement(Announcer::Of what, Announcer::Seen seen) const;
    Ref<Announcer> FindAnnouncer() const;
    WeakRef<BaseController> mBase;
    bool mHasNews = false;
    std::optional<Announcer::Of> mPopupToRepeat;  // the popup that opens again after a tap on its notice
};

}  // namespace qd
