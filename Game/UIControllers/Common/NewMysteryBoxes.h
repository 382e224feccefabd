#pragma once
#include "Platform/Base/Clock.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"
#include <deque>

namespace qd {

class BaseController;
class Context;
class MysteryBoxController;

// Players open their boxes in the workshop. Until they have it, this class opens a dialog for each new box, which also
// says why they get the box. There is one `NewMysteryBoxes` for each session.
class NewMysteryBoxes : public Disposable {
public:
    explicit NewMysteryBoxes(BaseController& base);
    // Why the player gets the next box. `Giver` is the character who gives it, such as "larus", or empty.
    struct Reason {
        std::string Text, Giver = {};
        double Time = Clock::Seconds();  // the reason is only for a box that arrives soon after this time
    };
    static void Explain(Reason reason);
    // Calls `Explain` for each box among the things that the player is about to get.
    static void ExplainAmong(const Context* things, const Reason& reason);
    // Call this when the player has just taken a reward that contains a box of this type.
    static void OpenTakenBox(std::string_view boxType, Reason reason);
    // Pass true if the dialog closes while the server is still opening several boxes. Their contents are then shown
    // later.
    static void AwaitOpened(bool isAwaited);
    // The contents of several boxes that were opened at once. If something closes the dialog with them before the
    // player has read it, it opens again, even in the next session.
    struct Opened {
        int Boxes = 0, Failed = 0;
        std::string Items;  // the type and the number of each item, such as "Coins:15;PAR_CHIP:2"
    };
    static void NoteOrdered();
    static void ForgetOrdered();  // call this if the server has refused to open several boxes
    static void ShowLater(Opened opened);
    static void ForgetOpened();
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
    std::deque<Reason> mReasons;
};

}  // namespace qd
