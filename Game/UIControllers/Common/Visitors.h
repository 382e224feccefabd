#pragma once
#include "Game/Doors/Visitors.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BattleResultDescr;

// What shows itself without having been asked for is a visitor: a raid, a box, a speech, news, a question. This is the
// one place that says when they may come, so that none opens under the player's finger:
//
// - A visitor waits until the player has touched nothing for a second, and has closed what they were busy with. With a
//   menu or the chat open it waits longer. None comes into a battle, or right before one.
// - What answers the last press doesn't wait for that, unless the player has done something else since.
// - Of several the most important one comes. The others become notices, if they have one, or wait on.
// - What can wait comes in the base, long after scripts and battles, and a question after a success only, never over a
//   damaged base, and minutes after another one: else a player who was busy for an hour would be asked everything at
//   their first pause. What a battle has brought comes wherever the player is.
// - While its dialog loads, and in the first half second in which it is seen, a press closes it and reaches what lay
//   there. It comes again once the player has touched nothing for longer, and so does one that a battle closes unread.
//
//     Visitors::Announce({.Id = "name", .What = Visitors::Kind::QUESTION, .Open = Call::Make<&AskForName>(nullptr)});
//
// The call may be made late, and more than once: it looks whether there is still anything to show. What the server is
// told to have been seen waits for the dialog's `DeafAtFirst::OnSeen`. Rooms below say the same by a door,
// `doors::Visitors::Announce`.
class Visitors : public Disposable {
public:
    using Kind = Visit::Kind;
    Visitors();
    static void Announce(Visit visit);          // nobody hears it between two sessions
    static void Withdraw(std::string_view id);  // its reason is gone
    void Update(float dt);
    void ResponseOnBattle(BattleResultDescr& report);
private:
    struct Waiting : Visit {
        double From;  // when it may come
    };
    struct Guest : Visit {
        std::string Dialog;  // its tag
        double SeenAt = 0;   // seconds of the clock; 0: it still loads
    };
    static constexpr Logger log = Log::GetLoggerForClass<Visitors>();
    bool MayCome(const Waiting& visit) const;
    bool HasRested(const Visit& visit) const;
    bool Open(const Waiting& visit);
    void TellOfOthers();
    bool WasRead() const;
    void FollowGuest();
    void ResponseOnDialog(std::string_view tag);
    void ResponseBeforePress();
    void StepAside();

    inline static WeakRef<Visitors> sCurrent;
    std::vector<Waiting> mWaiting;  // the weightiest first
    std::optional<Guest> mGuest;    // whose dialog nobody has read yet
    double mCameAt = 0;             // seconds of the clock
    bool mIsSpeakerComing = false;  // their words are still on their way from the server
    double mBattleSeenAt = std::numeric_limits<double>::lowest(), mAskedAt = mBattleSeenAt;  // a question was read
    double mRest = 1;  // seconds in which the player must touch nothing
    bool mHasLost = false;
};

}  // namespace qd
