#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <deque>

namespace qd {

class BaseController;
class Context;
class MysteryBoxController;

// Shows new boxes to players who don't have the workshop yet, in which boxes are opened. Boxes that are still closed
// are shown again when the view changes. The dialog says why the player gets the box. There is one `NewMysteryBoxes`
// for each session.
class NewMysteryBoxes : public Disposable {
public:
    explicit NewMysteryBoxes(BaseController& base);
    // Why the player gets the next box. `Giver` is the character who gives it, such as "larus", or empty.
    struct Reason {
        std::string Text, Giver = {};
        double Time = Clock::Seconds();  // the reason is only for a box that arrives soon after this time
    };
    static void Explain(Reason reason);
    // Calls `Explain` for each box among `things`, which the player is about to get.
    static void ExplainAmong(const Context* things, const Reason& reason);
    // Call this when the player has just taken a reward that contains a box of this type. The box opens at once.
    static void OpenTakenBox(std::string_view boxType, Reason reason);
    // Call this with true if the player closes the dialog while the server is still opening several boxes. The dialog
    // then opens again when their contents are known.
    static void AwaitOpened(bool isAwaited);
    // The contents of several boxes that were opened at once. The dialog with them opens again if a change of view or a
    // lost connection has closed it before the player has read it. If the session ends before the server has answered,
    // it opens in the next session.
    struct Opened {
        int Boxes = 0, Failed = 0;
        std::string Items;  // the type and the number of each item, such as "Coins:15;PAR_CHIP:2"
    };
    static void NoteOrdered();
    static void ForgetOrdered();  // call this if the server has refused to open several boxes
    static void ShowLater(Opened opened);
    static void ForgetOpened();  // called when the game ends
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
    std::deque<Reason> mReasons;  // reasons for boxes that haven't been shown yet
};

}  // namespace qd
