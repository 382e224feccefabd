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

// Shows a notice for each event, with the player's points. A tap on the notice opens the event. Also plays a sound when
// an event begins, ends or brings a prize. There is one object for each session.
class EventNotices : public Disposable {
public:
    explicit EventNotices(BaseController& base);
    // Whether the player has just claimed a prize, and the server's answer may still arrive.
    static bool HasJustTaken();
private:
    void Show(TimedEncounter& event, bool mayBeDismissed);
    void ShowChanged(TimedEncounter& event);
    void TellOfOutpost(const AllianceWarOutpostUnderAttackMessage& attack);
    void ShowAll();
    void Forget(TimedEncounter& event);
    void EndAlarms(TimedEncounter& event, bool playSound);
    void ResponseOnDisposed(TimedEncounter& event);
    void PlayStart(TimedEncounter& event, bool playSound);
    void PlayEnd(TimedEncounter& event, bool playSound) { Play(event, playSound, "eventEndSound", "uieventend"); }
    void ResponseOnClaim(TimedEncounter& event);
    static void Play(const TimedEncounter& event, bool playSound, std::string_view ownSound, std::string_view sound);
    struct ShownNotice {
        NoticeSlot Notice;
        // the text of the notice; if it changes, the notice appears again even if the player has removed it
        std::string StateKey;
    };
    std::map<std::string, ShownNotice> mNotices;  // by the id of the event
    std::set<std::string> mOutposts;              // the tags of the popups about attacked outposts
    static inline SessionValue<double> sTakenAt{-1e9};
};

}  // namespace qd
