#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <string>
#include <vector>

namespace qd {

class HitArea;
class SceneObject;

// Ignores misclicks: presses that were meant for something that has just gone, moved or been covered. Players press a
// third of a second after they have decided to, and a button may have appeared, gone or moved meanwhile. Such a press
// has no effect at all, not even on the game behind the interface. Two questions decide:
//
// - Since when has this part been here? What has appeared by itself takes no press before the player could see it. If
//   something else has gone or moved away from there by itself, the press was meant for that. What the player's own
//   input has changed may be pressed at once.
// - Since when does the player press here? Quick taps are all meant for what the first one hit, as it was then.
//
// "By itself" means: not as the result of input. `Pointer` asks this class when a press begins. A button that needs
// more care has a `HitArea::TapFilter`, and a whole dialog calls `BlockInput`. Main thread.
class MisclickGuard {
public:
    struct Times {                                // in seconds
        static constexpr double REACTION = 0.35;  // from seeing something to pressing it
        static constexpr double RESULT = 0.15;    // what changes within this time after input is the input's result
        static constexpr double SEEN = 0.1;       // a part must stay in a place for this long to be noticed there
        static constexpr double GRACE = 0.5;      // an unexpected dialog, battle or menu ignores input for this long
        static constexpr double QUICK = 0.5;      // taps with less time between them mean the same button
        static constexpr double PAUSE = 1;        // after this time without a tap, the player begins something new
        // How long earlier places are remembered: a press may wait for the end of a long frame.
        static constexpr double MEMORY = 2;
        static constexpr double DOUBLE_BACK = 0.7;  // presses of the Back key with less time between them mean the same
    };
    static constexpr float MIN_MOVE = 10;  // units; smaller moves don't count

    // On for games in a window. Tests press faster than anybody sees: while it is off, nobody asks what was where, and
    // quick taps may go on from one button to the next.
    static void SetOn(bool isOn);
    static bool IsOn();

    // ---- What the player does ----
    static void NoteInput();        // there is input in this frame
    static bool IsResultOfInput();  // whether what changes now is the result of input
    // Exists while `Pointer::OnBeforePress` runs, in which a part may make room for the press. What that part uncovers
    // counts as not seen before.
    struct BeforePressScope {
        BeforePressScope();
        ~BeforePressScope();
        BeforePressScope(const BeforePressScope&) = delete;
    };
    static bool IsBeforePress();
    static void ForgetTaps();                                 // the next tap doesn't belong to the quick ones before it
    static void ForgetTapsFarFrom(const Vector2& place);      // forgets them if the last one was elsewhere
    static void NoteTap(const Vector2& place, double since);  // a press begins, or has begun during a long frame
    static double DecidedAt();  // when the player decided on the last tap: what was seen then counts
    // Whether the last tap was meant for `hit`; null: the game behind the interface.
    static bool WasMeantFor(const HitArea* hit, const Vector2& place);

    // ---- What the player sees ----
    struct PastPlace {
        Rect Place;  // without a size: the part wasn't seen, or showed another item
        double Until;
    };
    // The part has gone, has moved, or shows another item. `places` are its places of the last seconds, the oldest
    // first. In `covers`, something else was seen in front of it.
    static void NoteGone(const SceneObject& part, std::vector<PastPlace> places, std::vector<Rect> covers);
    // The player didn't expect this dialog, or what it shows now: it ignores presses and keys for `GRACE` seconds.
    // Null: the whole game does.
    static void BlockInput(const SceneObject* what);
    static bool IsInputBlocked(const SceneObject* part);  // null: the game behind the interface
    // Tells by path and item whether two buttons are the same. Their objects don't, since lists make rows anew and use
    // them for other items.
    static std::string NameOf(const SceneObject* part);
    static inline Slot<std::string(const SceneObject&)> ItemAt;  // which item the row around a part shows, if any

    // ---- The Back key ----
    static void NoteClosed();        // something that the Back key would have closed has closed
    static bool IsBackKeyTooLate();  // whether that has just happened by itself: the key was meant for it
    static bool HasJustClosed();     // for whatever reason: a quick second press doesn't mean to leave the game
};

}  // namespace qd
