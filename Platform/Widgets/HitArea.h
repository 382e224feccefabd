#pragma once
#include "Platform/Scene/BoxCollider.h"

namespace qd {

// Lets an object of the interface receive touches and clicks, in the rectangle of its widget or panel, or in its box if
// it has a size of its own. Invisible objects receive nothing. Templates add a hit area to each object with a component
// that handles the pointer; `"hit"` changes it.
class HitArea : public BoxCollider {
    DESCRIBED(HitArea, BoxCollider)
public:
    enum class TapFilter {
        ANY,
        FIRST_TAP,  // ignores a quick second tap, which would undo the first one or pay again
        // Accepts a tap only after a pause or if the button was shown for longer, for buttons whose effect is too great
        // for a late tap.
        DELIBERATE
    };
    FIELD(TapFilter, m_TapFilter) = TapFilter::ANY;  // which taps have an effect
    DESCRIBED_END

    // Returns the front area at that point that can receive input, or null if there is none.
    static HitArea* FindAt(const Vector3& world);
    // Adds the rectangles of all visible areas in the world's coordinates, except those in the subtree of `except`.
    static void AddVisible(std::vector<Rect>& areas, const SceneObject* except = nullptr);
    // Call this once a frame. It remembers the old places of areas that have moved, unless the player's input has moved
    // them.
    static void TrackPlaces();
    // Call this when a row of a list is about to show another item in the same place.
    static void NoteItemChange(const SceneObject& row);
    Bounds LocalBounds() const override;
    TapFilter GetTapFilter() const { return m_TapFilter; }
    double ShownAt() const { return mShownAt; }
    // Whether the area was at this place at a time within the last seconds. Also true if the player's input has moved
    // it there.
    bool WasAt(const Vector2& place, double time) const;
    // Called when the area's button is hidden. When the button is shown again, the area counts as new, even if it was
    // disabled before.
    void NoteHidden() { mIsOff = false; }
    // Sets a rectangle, in the world's coordinates, in which presses reach what is behind this area.
    void SetGap(const std::optional<Rect>& gap) { mGap = gap; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    bool Takes(const Vector3& world) const;
    bool IsInFrontOf(const HitArea& other) const;
    void NoteGone(const Rect& from) const;
    std::vector<Rect> CoversOf(const Rect& place) const;
    void NoteArrival(const Vector3& from);
    static std::vector<HitArea*> sRunning;

    struct PastPlace {
        Vector3 Place;
        double Until;
    };
    double mShownAt = 0, mPlaceSince = 0;
    Vector3 mPlace{};
    std::optional<Rect> mSeen;           // its rectangle when it arrived at `mPlace`; it may have grown since
    std::vector<PastPlace> mPastPlaces;  // its last places, unless the player's input has moved it
    std::optional<Rect> mGap;
    bool mIsOff = false;  // its button is visible, but ignores input at present
};

}  // namespace qd
