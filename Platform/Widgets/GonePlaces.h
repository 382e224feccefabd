#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <string>
#include <vector>

namespace qd {

class SceneObject;

// Where something of the interface took the pointer and went by itself, a moment ago, or moved on. Who presses there
// had seen it, so the press is for nothing else that has come to light. It is on in windows: tests press faster than
// anybody sees. Main thread.
class GonePlaces {
public:
    static void SetOn(bool isOn);
    static bool IsOn();
    static void NoteHand();                   // what comes and goes in the next moment does so because of it
    static bool IsAnswer();                   // whether that moment lasts
    static constexpr double REACTION = 0.35;  // seconds: of a hand to the game
    // Other things in front were seen in its place where it was covered.
    static void Add(const SceneObject& gone, const Rect& place, std::vector<Rect> covers);
    // What is back in the same frame and place has never gone.
    static bool TakeBack(const SceneObject& part, const Rect& place);
    enum class Now { AS_BEFORE, HAS_COME };
    // Whether such a press is for nobody; null: it would reach the game behind the interface. What has only just come
    // by itself takes none, unless the same was there before.
    static bool Hold(const Vector2& place, const SceneObject* now, Now is);

    // The Back key is for what is open in front. When that has closed by itself a moment ago, the key was meant for it.
    static void NoteClosed();
    static bool IsBackLate();
    // Whatever has closed it: a quick second press of that key was meant for it, too, and not for leaving the game.
    static bool HasJustClosed();

    // Lists make their rows anew, and use them for other items: the same button may be back under another object, and
    // another one under the same. Null: the game behind.
    static std::string NameOf(const SceneObject* part);
    static inline Slot<std::string(const SceneObject&)> ItemAt;  // of the row that it is in, if any
};

}  // namespace qd
