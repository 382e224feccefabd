#pragma once
#include "Lib/Core/Logger.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BattleResultDescr;

// What shows itself without having been asked for is a visitor: a raid, a box, a speech, news, a question. This is the
// one place that says when they may come, so that none takes the player's hand:
//
// - A visitor waits until the hand has rested for a second, and until what the player is busy with is closed. Into a
//   battle, or the moment before it, comes nobody.
// - Of several the weightiest comes. The others become notices, if they have one, or wait on.
// - What can wait comes in the base, long after scripts and battles, and a question after a success only.
// - For its first half second a dialog is deaf. It steps aside for a press, and comes again once the hand rests longer.
//
//     Visitors::Announce({.Id = "name", .What = Visitors::Kind::QUESTION, .Open = Call::Make<&AskForName>(nullptr)});
class Visitors : public Disposable {
public:
    enum class Kind { ALARM, REWARD, SPEECH, NEWS, OFFER, QUESTION };  // the weightiest first
    struct Visit {
        std::string Id;  // one that waits already takes the new one's place
        Kind What;
        Ref<Call> Open;           // again, if it had to step aside
        std::string Notice = {};  // what its notice says; none: it has no notice, or one of its own
        double After = 0;         // seconds, in which the player may act
    };
    Visitors();
    static void Announce(Visit visit);  // nobody hears it between two sessions
    void Update(float dt);
    void ResponseOnBattle(BattleResultDescr& report);
private:
    struct Waiting : Visit {
        double From;  // when it may come
    };
    static constexpr Logger log = Log::GetLoggerForClass<Visitors>();
    bool MayCome(const Waiting& visit) const;
    bool HasRested(Kind kind) const;
    void Open(const Waiting& visit);
    void TellOfOthers();
    void ResponseOnDialog(std::string_view tag);
    void StepAside(std::string_view tag);

    inline static WeakRef<Visitors> sCurrent;
    std::vector<Waiting> mWaiting;  // the weightiest first
    std::optional<Waiting> mGuest;  // the last one, while its dialog may still have to step aside
    double mCameAt = 0;             // seconds of the clock
    double mClosedAt = 0;           // what the player was busy with
    double mRest = 1;               // seconds that the hand must rest
    bool mIsBusy = false, mHasLost = false;
};

}  // namespace qd
