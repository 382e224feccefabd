#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <string>
#include <vector>

namespace qd {

class HitArea;
class SceneObject;

// Ignores misclicks. Players press about a third of a second after they decide to. If another part of the interface has
// appeared at this place in the meantime, the press has no effect. Changes that the player's input has caused don't
// count. A series of quick taps is meant for what the first tap has hit. Main thread only.
class MisclickGuard {
public:
    struct Times {                                // seconds
        static constexpr double REACTION = 0.35;  // how long players need to react to what they see
        static constexpr double RESULT = 0.15;    // a change within this time after input is the result of that input
        static constexpr double SEEN = 0.1;       // how long a part must be at a place until players notice it there
        static constexpr double GRACE = 0.5;      // how long an unexpected dialog, battle or menu ignores input
        // taps that follow each other within this time are meant for the same button
        static constexpr double QUICK = 0.5;
        static constexpr double PAUSE = 1;  // a tap after a pause of this length begins something new
        // How long earlier places are remembered. A press may be handled late, after a very long frame.
        static constexpr double MEMORY = 2;
        static constexpr double DOUBLE_BACK = 0.7;  // presses of the Back key within this time count as one
    };
    static constexpr float MIN_MOVE = 10;  // units of the interface; shorter movements don't count

    // The client switches this on for games in a window. Tests leave it off, since they press faster than players can.
    // While it is off, parts can be pressed at once, and quick taps can go to different buttons.
    static void SetOn(bool isOn);
    static bool IsOn();

    // ---- The player's input ----
    static void NoteInput();
    static bool IsResultOfInput();  // whether what happens at this moment is the result of input
    // Exists while `Pointer::OnBeforePress` is raised. Handlers of this event can hide or move objects that are in the
    // way of the press. The player hasn't seen yet what appears because of that, so the press can't be meant for it.
    struct BeforePressScope {
        BeforePressScope();
        ~BeforePressScope();
        BeforePressScope(const BeforePressScope&) = delete;
    };
    static bool IsBeforePress();
    static void ForgetTaps();  // the next tap begins a new series of quick taps
    // like `ForgetTaps`, but only if the last tap was at another place
    static void ForgetTapsFarFrom(const Vector2& place);
    // Called when a press begins. `since` is the time at which the finger went down.
    static void NoteTap(const Vector2& place, double since);
    static double DecidedAt();  // the time when the player decided to make the last tap; what was visible then counts
    // Whether the last tap was meant for `hit`. Null stands for the game behind the interface.
    static bool WasMeantFor(const HitArea* hit, const Vector2& place);

    // ---- Changes of the interface ----
    struct PastPlace {
        Rect Place;  // empty if the part was invisible or showed another item
        double Until;
    };
    // Must be called when a part has disappeared, has moved or shows another item. `places` are its last places, the
    // oldest first. `covers` are the areas in which something else was in front of the part.
    static void NoteGone(const SceneObject& part, std::vector<PastPlace> places, std::vector<Rect> covers);
    // Must be called when a dialog or its new content comes unexpectedly. The dialog then ignores presses and keys for
    // `GRACE` seconds. Null stands for the whole game.
    static void BlockInput(const SceneObject* what);
    static bool IsInputBlocked(const SceneObject* part);  // null stands for the game behind the interface
    // Returns a name that consists of the part's path and the item that it shows. Two buttons with the same name count
    // as the same one, even if a list has created its rows anew.
    static std::string NameOf(const SceneObject* part);
    // Returns a name of the item that the part's row in a list shows. Empty if it isn't in a list.
    static inline Slot<std::string(const SceneObject&)> ItemAt;

    // ---- The Back key and the return key ----
    static void NoteClosed();  // must be called when something was closed that the Back key would have closed
    // Whether something has just closed without the player's input. A press of either key was then meant for what has
    // closed, and must do nothing else.
    static bool IsKeyTooLate();
    // Whether the return key has just closed something. A quick second press was then meant for that, too.
    static bool HasReturnKeyJustClosed();
    // Whether something was closed just now for any reason. Then a quick second press of the Back key mustn't leave the
    // game.
    static bool HasJustClosed();
};

}  // namespace qd
