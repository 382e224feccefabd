#pragma once
#include "Game/Controllers/Base/MaintenanceAnnouncerController.h"

namespace qd {

// Tells the player that the servers go down soon, or that sectors close. While that is announced there is a notice,
// which a tap explains. Each stage also has a popup. One for each session.
class MaintenanceNotices : public Disposable {
public:
    explicit MaintenanceNotices(BaseController& base);
    void Update(float dt);  // once a frame
private:
    using Announcer = MaintenanceAnnouncerController;
    void ResponseOnTutorialState();
    void ResponseOnAnnouncement(Announcer& announcer, bool isOfSectors);
    void ExplainAgain(Announcer::Of what) { mAsked = what; }
    bool TryLaunchMaintenanceAnnouncement(Announcer::Of what, Announcer::Seen seen) const;  // false if it has to wait
    Ref<Announcer> FindAnnouncer() const;
    WeakRef<BaseController> mBase;
    bool mHasNews = false;
    std::optional<Announcer::Of> mAsked;  // what the player wants to be told again, by a tap on its notice
};

}  // namespace qd
