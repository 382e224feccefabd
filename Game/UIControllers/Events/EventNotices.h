#pragma once
#include "Game/Controllers/NoticeSlot.h"
#include "Lib/Core/SessionValue.h"
#include "Platform/Base/Disposable.h"
#include <map>
#include <set>

namespace qd {

class BaseController;
class TimedEncounter;
struct AllianceWarOutpostUnderAttackMessage;

// Shows a notice for each event of the base, with the player's points. A tap opens the event. Also plays a sound when
// an event begins, ends or pays. One for each session.
class EventNotices : public Disposable {
public:
    explicit EventNotices(BaseController& base);
    static bool HasJustTaken();  // the player has claimed a prize, and the answer may be on its way
private:
    void Show(TimedEncounter& event, bool mayBeDismissed);
    void ShowChanged(TimedEncounter& event);
    void TellOfOutpost(const AllianceWarOutpostUnderAttackMessage& attack);
    void ShowAll();
    void Forget(TimedEncounter& event);
    void EndAlarms(TimedEncounter& event, bool isHeard);
    void ResponseOnDisposed(TimedEncounter& event);
    void PlayStart(TimedEncounter& event, bool isHeard);
    void PlayEnd(TimedEncounter& event, bool isHeard) { Play(event, isHeard, "eventEndSound", "uieventend"); }
    void ResponseOnClaim(TimedEncounter& event);
    static void Play(const TimedEncounter& event, bool isHeard, std::string_view ownSound, std::string_view sound);
    struct Told {
        NoticeSlot Notice;
        std::string Says;  // once this changes, a notice comes back that the player has swiped away
    };
    std::map<std::string, Told> mNotices;  // by the event's id
    std::set<std::string> mOutposts;       // tags of the popups that ask about attacked outposts
    static inline SessionValue<double> sTakenAt{-1e9};
};

}  // namespace qd
