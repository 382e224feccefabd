#pragma once
#include "Platform/Scene/BoxCollider.h"

namespace qd {

// Makes an object of the interface take the pointer, where its widget or panel is or, with a size of its own, in its
// box. What can't be seen takes nothing. Templates add one to each object with a component that handles the pointer;
// `"hit"` says more.
class HitArea : public BoxCollider {
    DESCRIBED(HitArea, BoxCollider)
public:
    enum class Hand {
        ANY,
        FIRST_TAP,  // a quick second one would take back what the first has done, or pay again
        NEW         // it does too much for a tap that may have been meant for what lay here before
    };
    FIELD(Hand, m_Hand) = Hand::ANY;  // that it is for
    DESCRIBED_END

    // The front area that may take input; null when nothing of the interface is there.
    static HitArea* FindAt(const Vector3& world);
    // Adds where those are that can be seen, in the world; what lies below `except` doesn't count.
    static void FindSeen(std::vector<Rect>& areas, const SceneObject* except = nullptr);
    // Once a frame: remembers where those were that have moved by themselves.
    static void FollowPlaces();
    // A row of a list is about to show another item in the same place.
    static void NoteOther(const SceneObject& row);
    Bounds LocalBounds() const override;
    Hand TakenBy() const { return m_Hand; }
    double ShownAt() const { return mShownAt; }
    // Whether it was there at a time within the last moment. What a hand has brought always was.
    bool WasAt(const Vector2& place, double time) const;
    // Its button can't be seen any more: it comes anew, though it had been off and didn't run.
    void NoteHidden() { mIsOff = false; }
    // In the world: presses there reach what lies behind this area.
    void SetGap(const std::optional<Rect>& gap) { mGap = gap; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    bool Takes(const Vector3& world) const;
    bool IsInFrontOf(const HitArea& other) const;
    void NoteGone(const Rect& from) const;
    std::vector<Rect> CoversOf(const Rect& place) const;
    void NoteCome(const Vector3& from);
    static std::vector<HitArea*> sRunning;

    struct Stay {
        Vector3 Place;
        double Until;
    };
    double mShownAt = 0, mPlaceSince = 0;
    Vector3 mPlace{};
    std::optional<Rect> mSeen;  // there: what grows hasn't gone from beside it
    std::vector<Stay> mBefore;  // a moment ago, if it has come by itself
    std::optional<Rect> mGap;
    bool mIsOff = false;  // its button takes nothing for now, but is seen
};

}  // namespace qd
