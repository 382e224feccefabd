#pragma once
#include "Game/Controllers/NoticeSlot.h"
#include "Platform/Base/Disposable.h"
#include <map>
#include <set>

namespace qd {

class BaseController;
class TimedEncounter;
struct AllianceWarOutpostUnderAttackMessage;

// A row for each event of the base in which the player earns points: how many there are. A tap shows its prizes. What
// begins, ends or pays is heard. One for each session.
class EventNotices : public Disposable {
public:
    explicit EventNotices(BaseController& base);
    static bool HasJustTaken();  // the player, a prize: its answer may be on its way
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
        std::string Says;  // what the player has pushed away comes back once that is something else
    };
    std::map<std::string, Told> mNotices;  // by the event's id
    std::set<std::string> mOutposts;       // about which the player was asked
    static inline double sTakenAt = -1e9;
};

}  // namespace qd
