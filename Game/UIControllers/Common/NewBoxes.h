#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <deque>

namespace qd {

class BaseController;
class Context;
class MysteryBoxController;

// Shows new boxes to players who have no workshop to open them in, and those that are still closed again with the next
// view. Each says why it comes. One for each session.
class NewBoxes : public Disposable {
public:
    explicit NewBoxes(BaseController& base);
    // What the next box is for, in the player's words, and who of the story gives it: "larus"; nobody: empty.
    struct Reason {
        std::string Text, Giver = {};
        double Time = Clock::Seconds();  // a box that comes much later is for something else
    };
    static void Explain(Reason reason);
    static void ExplainAmong(
        const Context* things, const Reason& reason);  // of each box that the player is given there
    // The player has just taken a reward with such a box in it: it opens as the answer to that press.
    static void Answer(std::string_view boxType, Reason reason);
    // Several boxes are being opened, and the player doesn't wait for it: what was in them is shown once it is known.
    static void AwaitOpened(bool isAwaited);
    // The player reads in any case what was in several boxes: later, when another view or a lost connection closes the
    // dialog, and in the next session, when this one ends before the answer.
    struct Opened {
        int Boxes = 0, Failed = 0;
        std::string Items;  // "PAR_CHIP:2;Coins:15"
    };
    static void NoteOrdered();
    static void ForgetOrdered();  // nothing came of it: the player opens one by one
    static void ShowLater(Opened opened);
    static void ForgetOpened();  // the game ends
private:
    void OnNewSession();
    void OnSeveralOpened(int opened, int failed, std::string_view items);
    void OnNewMysteryBox(MysteryBoxController& box);
    void DisplayMysteryBoxPopups();
    void Announce(MysteryBoxController& box, bool isAnswer);
    void Show(MysteryBoxController& box);
    inline static WeakRef<NewBoxes> sCurrent;
    WeakRef<BaseController> mBase;
    bool mAreAwaited = false;
    std::deque<Reason> mReasons;  // of boxes that haven't been shown yet
};

}  // namespace qd
