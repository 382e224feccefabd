#pragma once
#include "Platform/Base/Slot.h"
#include "Platform/Math/Shapes.h"
#include <string>

namespace qd {

class SceneObject;

// Where something of the interface took the pointer and went by itself, a moment ago, or moved on. Who presses there
// had seen it, so the press is for nothing else that has come to light. It is on in windows: tests press faster than
// anybody sees. Main thread.
class GonePlaces {
public:
    static void SetOn(bool isOn);
    static bool IsOn();
    static void NoteHand();  // what comes and goes in the next moment does so because of it
    static bool IsAnswer();  // whether that moment lasts
    static void Add(const SceneObject& gone, const Rect& place);
    static void AddNew(const SceneObject& come);  // by itself, or moved there
    // Whether such a press is for nobody, as for what has only just come unless the same was there before; null: it
    // would reach the game behind the interface.
    static bool Hold(const Vector2& place, const SceneObject* now);

    // Lists make their rows anew, and use them for other items: the same button may be back under another object, and
    // another one under the same. Null: the game behind.
    static std::string NameOf(const SceneObject* part);
    static inline Slot<std::string(const SceneObject&)> ItemAt;  // of the row that it is in, if any
};

}  // namespace qd
