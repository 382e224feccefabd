#include "Game/Session/FirstTimeMetrics.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"

namespace qd {

const LineTable<FirstTimeMetrics> FirstTimeMetrics::EVENTS{
    {
        // which first times the statistics already have, such as played;3600000;pvp;1;bld;0;ship;1
        {LineTable<FirstTimeMetrics>::On<&FirstTimeMetrics::OnTrackingStatus>("ats")},
        // "vp,…,|,BUILDING,mc,TYPE": a building is finished
        {LineTable<FirstTimeMetrics>::On<&FirstTimeMetrics::TrackFirstBuildingComplete>("mc")},
        // "vp,…,|,FACTORY,cc,SHIP": a ship is finished
        {LineTable<FirstTimeMetrics>::On<&FirstTimeMetrics::TrackFirstShipComplete>("cc")},
    },
    2};

FirstTimeMetrics::FirstTimeMetrics(BaseGatewayConnection& baseComms) : mBaseComms(&baseComms) {
    doors::Session::OnPVPBattle.Set<&FirstTimeMetrics::TrackFirstPVPBattle>(this);
}

void FirstTimeMetrics::OnPersistentEvent(Tokens line) {
    const auto bar = std::ranges::find(line, "|");
    EVENTS.Dispatch(*this, bar == line.end() ? line : line.subspan(static_cast<size_t>(bar - line.begin())));
}

// `status` contains names and values, such as "played;3600000;pvp;1;bld;0;ship;1". Behind "played" are the milliseconds
// that the player has played. Behind the other names is 1 if the player's first battle against a player, first building
// or first ship was reported already.
void FirstTimeMetrics::OnTrackingStatus(Text status) {
    const std::vector<Text> parts = Split(status, ';');
    if (parts.size() < 6) return;
    const auto isNews = [&](size_t place, Text name) {
        return parts.size() > place + 1 && parts[place] == name && parts[place + 1] != "1";
    };
    mShouldTrackFirstPVPBattle = isNews(2, "pvp");
    mShouldTrackFirstBuilding = isNews(4, "bld");
    mShouldTrackFirstShip = isNews(6, "ship");
    if (int64_t played = 0; parts[0] == "played" && FromText(parts[1], played))
        mPlayedSeconds = static_cast<double>(played) / 1000;
    if (mIsBaseLoaded) OnBaseLoaded();
}

void FirstTimeMetrics::OnBaseLoaded() {
    mIsBaseLoaded = true;
    const std::optional<double> played = std::exchange(mPlayedSeconds, std::nullopt);
    const double minutes = doors::RootView::FeatureState(doors::RootView::FLAG_TOTAL_PLAYED_TRACKING_THRESHOLD);
    if (played && *played <= minutes * 60)
        mPlayedTime = New<ScheduledCall>(Call::Make<&FirstTimeMetrics::TrackPlayedTime>(this), minutes * 60 - *played);
}

void FirstTimeMetrics::TrackPlayedTime() { FireBaseEvents::LogPlayXMinutes(); }

void FirstTimeMetrics::TrackFirstPVPBattle() {
    if (doors::RootView::FeatureState(doors::RootView::FLAG_SHOULD_TRACK_FIRST_PVP_BATTLE) == 0
        || !std::exchange(mShouldTrackFirstPVPBattle, false))
        return;
    FireBaseEvents::LogFirstPVPBattle();
    mBaseComms->TrackedFirstPVP();
}

void FirstTimeMetrics::TrackFirstBuildingComplete() {
    if (!std::exchange(mShouldTrackFirstBuilding, false)) return;
    FireBaseEvents::LogFirstBuilding();
    mBaseComms->TrackedFirstBuilding();
}

void FirstTimeMetrics::TrackFirstShipComplete() {
    if (!std::exchange(mShouldTrackFirstShip, false)) return;
    FireBaseEvents::LogFirstShip();
    mBaseComms->TrackedFirstShip();
}

}  // namespace qd
