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

    // On for games in a window. Tests press faster than players could. So while it is off, earlier places of parts
    // aren't checked, and quick taps can go from one button to the next.
    static void SetOn(bool isOn);
    static bool IsOn();

    // ---- What the player does ----
    static void NoteInput();        // call this when there is input in this frame
    static bool IsResultOfInput();  // whether a change at this moment is the result of input
    // Exists during `Pointer::OnBeforePress`, when a part can make room for the press. Objects that appear because of
    // that count as not seen before.
    struct BeforePressScope {
        BeforePressScope();
        ~BeforePressScope();
        BeforePressScope(const BeforePressScope&) = delete;
    };
    static bool IsBeforePress();
    static void ForgetTaps();                             // the next tap starts a new series of quick taps
    static void ForgetTapsFarFrom(const Vector2& place);  // the same, but only if the last tap was at another place
    // Called when a press begins; `since` can be earlier because of a long frame.
    static void NoteTap(const Vector2& place, double since);
    static double DecidedAt();  // when the player decided to make the last tap: what was visible at that time counts
    // Whether the last tap was meant for `hit`. Null: the game behind the interface.
    static bool WasMeantFor(const HitArea* hit, const Vector2& place);

    // ---- What the player sees ----
    struct PastPlace {
        Rect Place;  // empty if the part wasn't visible or showed another item
        double Until;
    };
    // Call this when a part has gone, has moved, or shows another item. `places` are its places in the last seconds,
    // the oldest first. In `covers`, something else was visible in front of it.
    static void NoteGone(const SceneObject& part, std::vector<PastPlace> places, std::vector<Rect> covers);
    // Call this when the player doesn't expect this dialog or its new content. The dialog then ignores presses and keys
    // for `GRACE` seconds. Null: the whole game does.
    static void BlockInput(const SceneObject* what);
    static bool IsInputBlocked(const SceneObject* part);  // null: the game behind the interface
    // Returns a name made of the path and the item, by which two buttons are recognised as the same. Their objects
    // can't be compared, since lists make rows again and reuse them for other items.
    static std::string NameOf(const SceneObject* part);
    // Returns the item that is shown by the row around a part, if there is one.
    static inline Slot<std::string(const SceneObject&)> ItemAt;

    // ---- The Back key ----
    static void NoteClosed();        // call this when something has closed that the Back key would have closed
    static bool IsBackKeyTooLate();  // whether that has just happened by itself, so that the key was meant for it
    // Whether something has just closed for any reason; a quick second press then doesn't leave the game.
    static bool HasJustClosed();
};

}  // namespace qd
