#pragma once
#include "Platform/Math/Shapes.h"

namespace qd {

class SceneObject;

// Where something of the interface took the pointer and went by itself, a moment ago. Who presses there had seen it, so
// the press is for nothing else that has come to light. It is on in windows: tests press faster than anybody sees. Main
// thread.
class GonePlaces {
public:
    static void SetOn(bool isOn);
    static void NoteHand();  // what comes and goes in the next moment does so because of it
    static bool IsAnswer();  // whether that moment lasts
    static void Add(const SceneObject& gone, const Rect& place);
    // Whether such a press is for nobody; null: it would reach the game behind the interface.
    static bool Hold(const Vector2& place, const SceneObject* now);
};

}  // namespace qd
