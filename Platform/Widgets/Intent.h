#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <string>
#include <vector>

namespace qd {

class HitArea;
class SceneObject;

// Tells whether a press is meant for what lies there. Players press a third of a second after they have decided to, and
// a button may have appeared, gone or moved meanwhile. A press that was meant for something else is heard by nobody,
// not even by the game behind the interface. Two questions decide:
//
// - Since when is this here? What has appeared by itself isn't meant before it could be seen, and where something has
//   gone or moved by itself, that was meant. What the player's own input has changed may be pressed at once.
// - Since when does the player press here? Quick taps are all meant for what the first one hit, as it was then.
//
// "By itself" means: not as the result of input. The "hand" in names is the player's, on screen, mouse or keys.
// `Pointer` asks as a press begins. A button that needs more care has a `HitArea::Hand`, a whole dialog calls
// `Startle`. Main thread.
class Intent {
public:
    struct Times {                                // in seconds
        static constexpr double REACTION = 0.35;  // from seeing something to pressing it
        static constexpr double ANSWER = 0.15;    // after input: what changes until then is its result
        static constexpr double SEEN = 0.1;       // for which something must stay in a place to be noticed there
        static constexpr double SURPRISE = 0.5;   // until an unexpected dialog, battle or menu is understood
        static constexpr double QUICK = 0.5;      // between taps that mean the same
        static constexpr double REST = 1;         // without a tap: then the player begins something new
        // How long earlier places are remembered: a press may wait for the end of a long frame.
        static constexpr double MEMORY = 2;
        static constexpr double TWO_BACKS = 0.7;  // between presses of the Back key that mean the same
    };
    static constexpr float STIRS = 10;  // units; smaller moves don't count

    // On for games in a window. Tests press faster than anybody sees: while it is off, nobody asks what was where, and
    // quick taps may go on from one button to the next.
    static void SetOn(bool isOn);
    static bool IsOn();

    // ---- What the player does ----
    static void NoteHand();  // there is input in this frame
    static bool IsAnswer();  // what changes now is the result of input
    // While one exists, something steps aside for a press that has begun. What it uncovers wasn't seen before.
    struct MakingWay {
        MakingWay();
        ~MakingWay();
        MakingWay(const MakingWay&) = delete;
    };
    static bool IsMakingWay();
    static void MoveTo(const Vector2& place);  // if this is far from the last tap, the next one means something new
    static void BeginAnew();                   // the next tap means something new
    static void NoteTap(const Vector2& place, double since);  // a press begins, or has begun during a long frame
    static double DecidedAt();  // when the player decided on the last tap: what was seen then counts
    // Whether the last tap was meant for `hit`; null: the game behind.
    static bool IsMeant(const HitArea* hit, const Vector2& place);

    // ---- What the player sees ----
    struct Stay {
        Rect Place;  // without a size: it wasn't seen, or was about something else
        double Until;
    };
    // The part has gone, moved on, or is about something else. `stays` are its places of the last seconds, one after
    // the other. In `covers`, something else was seen in front of it.
    static void NoteGone(const SceneObject& part, std::vector<Stay> stays, std::vector<Rect> covers);
    // Nobody expected this dialog, or what it is about now: for `SURPRISE` seconds it hears no press and no key. Null:
    // the whole game.
    static void Startle(const SceneObject* what);
    static bool IsStartling(const SceneObject* part);  // null: the game behind the interface
    // Tells by path and item whether two buttons are the same. Their objects don't, since lists make rows anew and use
    // them for other items.
    static std::string NameOf(const SceneObject* part);
    static inline Slot<std::string(const SceneObject&)> ItemAt;  // which item the row around a part shows, if any

    // ---- The Back key ----
    static void NoteClosed();     // something in front has closed, which the key would have closed
    static bool IsBackLate();     // it has closed by itself a moment ago: the key was meant for it
    static bool HasJustClosed();  // however it has closed: a quick second press doesn't mean to leave the game
};

}  // namespace qd
