#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <deque>

namespace qd {

class BaseController;
class Context;
class MysteryBoxController;

// Shows new boxes to players who have no workshop in which to open them. Boxes that are still closed are shown again
// when the view changes. The dialog says why the player gets the box. There is one `NewMysteryBoxes` for each
// session.
class NewMysteryBoxes : public Disposable {
public:
    explicit NewMysteryBoxes(BaseController& base);
    // Why the player gets the next box, as a text, and the person of the story who gives it, such as "larus", if any.
    struct Reason {
        std::string Text, Giver = {};
        double Time = Clock::Seconds();  // a box that comes much later has another reason
    };
    static void Explain(Reason reason);
    // The same for all boxes among `things`, which the player is about to get.
    static void ExplainAmong(const Context* things, const Reason& reason);
    // To be called when the player has just taken a reward that contains a box of this type. The box opens at once.
    static void Answer(std::string_view boxType, Reason reason);
    // To be called when several boxes are being opened and the player does something else meanwhile. The contents are
    // shown once the server has sent them.
    static void AwaitOpened(bool isAwaited);
    // The contents of several boxes. They are shown until the player has read them: again if a change of view or a lost
    // connection has closed the dialog, and in the next session if this one ends before the server's answer.
    struct Opened {
        int Boxes = 0, Failed = 0;
        std::string Items;  // such as "PAR_CHIP:2;Coins:15"
    };
    static void NoteOrdered();
    static void ForgetOrdered();  // to be called if the order to open several boxes had no result
    static void ShowLater(Opened opened);
    static void ForgetOpened();  // to be called when the game ends
private:
    void OnNewSession();
    void OnSeveralOpened(int opened, int failed, std::string_view items);
    void OnNewMysteryBox(MysteryBoxController& box);
    void DisplayMysteryBoxPopups();
    void Announce(MysteryBoxController& box, bool isAnswer);
    void Show(MysteryBoxController& box);
    inline static WeakRef<NewMysteryBoxes> sCurrent;
    WeakRef<BaseController> mBase;
    bool mAreAwaited = false;
    std::deque<Reason> mReasons;  // for boxes that haven't been shown yet
};

}  // namespace qd
