#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <string>
#include <vector>

namespace qd {

class HitArea;
class SceneObject;

// For whom a press is. The hand is slower than the eye, so what it presses may have come, gone or moved meanwhile. Only
// what was meant hears of it, else nobody, not even the game behind the interface. Two questions decide:
//
// - Since when is this here? What has come by itself can't be meant before it was seen, and where something went or
//   moved on by itself, that was meant. What a hand has brought about it expects, and may press at once.
// - Since when does the hand mean this place? Quick taps are all for what the first one hit, as it was then.
//
// `Pointer` asks as a press begins. What needs more says so: a part by its `HitArea::Hand`, a whole dialog by
// `Startle`. Main thread.
class Intent {
public:
    struct Times {                                // in seconds
        static constexpr double REACTION = 0.35;  // of a hand to what it sees
        static constexpr double ANSWER = 0.15;    // of the game to a hand, which expects what changes until then
        static constexpr double SEEN = 0.1;       // at all, or in one place: what only flits or glides by is no aim
        static constexpr double SURPRISE = 0.5;   // until an unexpected dialog, battle or menu is understood
        static constexpr double QUICK = 0.5;      // between taps that mean the same
        static constexpr double REST = 1;         // after which a hand begins something new
        static constexpr double MEMORY = 2;       // of what was where: a press may wait for the end of a long frame
        static constexpr double TWO_BACKS = 0.7;  // between presses of the Back key that mean the same
    };
    static constexpr float STIRS = 10;  // units: less isn't a move

    // In windows. Tests press faster than anybody sees: there only the taps count, which go on from one button to the
    // next.
    static void SetOn(bool isOn);
    static bool IsOn();

    // ---- The hand ----
    static void NoteHand();  // it does something
    static bool IsAnswer();  // what changes now does so because of that
    // While it lives, something steps aside for a press that has begun: what comes to light then wasn't seen.
    struct MakingWay {
        MakingWay();
        ~MakingWay();
        MakingWay(const MakingWay&) = delete;
    };
    static bool IsMakingWay();
    static void MoveTo(const Vector2& place);  // away from its last tap: the next one means something else
    static void BeginAnew();                   // so it does
    static void NoteTap(const Vector2& place, double since);  // a press begins, or began during a long frame
    static double DecidedAt();                                // the hand, on its last tap: what it saw then counts
    static bool IsMeant(const HitArea* hit, const Vector2& place);  // by it; null: the game behind

    // ---- What it sees ----
    struct Stay {
        Rect Place;  // of no size: nowhere, or it was about something else
        double Until;
    };
    // It has gone, moved on, or is about something else. `stays` are its places of the last moment, one after the
    // other. Others were seen in front of it where they cover it.
    static void NoteGone(const SceneObject& part, std::vector<Stay> stays, std::vector<Rect> covers);
    // Nobody expected it, or what it is about now: it hears no press and no key before it was understood. Null: the
    // whole game.
    static void Startle(const SceneObject* what);
    static bool IsStartling(const SceneObject* part);  // null: the game behind the interface
    // Lists make their rows anew, and use them for other items: the same button may be back under another object, and
    // another one under the same.
    static std::string NameOf(const SceneObject* part);
    static inline Slot<std::string(const SceneObject&)> ItemAt;  // of the row that it is in, if any

    // ---- The Back key ----
    static void NoteClosed();     // what was open in front: the key is for that
    static bool IsBackLate();     // it has closed by itself a moment ago
    static bool HasJustClosed();  // whatever has closed it, a quick second press doesn't mean to leave the game
};

}  // namespace qd
