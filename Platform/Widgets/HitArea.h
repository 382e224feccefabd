#pragma once
#include "Platform/Scene/BoxCollider.h"

namespace qd {

// Makes an object of the interface take the pointer, where its widget or panel is or, with a size of its own, in its
// box. What can't be seen takes nothing. Templates add one to each object with a component that handles the pointer;
// `"hit"` says more.
class HitArea : public BoxCollider {
    DESCRIBED(HitArea, BoxCollider)
    DESCRIBED_END
public:
    // The front area that may take input; null when nothing of the interface is there.
    static HitArea* FindAt(const Vector3& world);
    // Adds where those are that can be seen, in the world; what lies below `except` doesn't count.
    static void FindSeen(std::vector<Rect>& areas, const SceneObject* except = nullptr);
    // Once a frame: remembers where those were that have moved by themselves.
    static void FollowPlaces();
    // A row of a list is about to show another item in the same place.
    static void NoteOther(const SceneObject& row);
    Bounds LocalBounds() const override;
    // By itself, a moment ago: who presses there had seen something else. What moves and still is under the finger
    // hasn't.
    bool HasJustComeTo(const Vector2& place) const;
    // In the world: presses there reach what lies behind this area.
    void SetGap(const std::optional<Rect>& gap) { mGap = gap; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    bool Takes(const Vector3& world) const;
    bool IsInFrontOf(const HitArea& other) const;
    void NoteGone(const Vector2& moved = {}) const;
    std::vector<Rect> CoversOf(const Rect& place) const;
    static std::vector<HitArea*> sRunning;
    void NoteCome(const Vector3& from);

    struct Stay {
        Vector3 Place;
        double Until;
    };
    Vector3 mPlace{};
    double mPlaceSince = 0;
    bool mComesByItself = false;  // or because of a hand
    std::vector<Stay> mBefore;    // a moment ago, before it came by itself
    std::optional<Rect> mGap;
};

}  // namespace qd
