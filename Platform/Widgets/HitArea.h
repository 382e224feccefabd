#pragma once
#include "Platform/Scene/BoxCollider.h"

namespace qd {

// Makes an object of the interface take the pointer, where its widget or panel is or, with a size of its own, in its
// box. What can't be seen takes nothing. Templates add one to each object with a component that handles the pointer;
// `"hit"` says more.
class HitArea : public BoxCollider {
    DESCRIBED(HitArea, BoxCollider)
public:
    enum class TapFilter {
        ANY,
        FIRST_TAP,  // ignores a quick second tap, which would take back what the first has done, or pay again
        DELIBERATE  // only after a pause or a longer look, for buttons that do too much for a late tap
    };
    FIELD(TapFilter, m_TapFilter) = TapFilter::ANY;  // which taps have an effect
    DESCRIBED_END

    // The front area that may take input; null when nothing of the interface is there.
    static HitArea* FindAt(const Vector3& world);
    // Adds the rectangles, in the world, of all areas that can be seen, but for those below `except`.
    static void AddVisible(std::vector<Rect>& areas, const SceneObject* except = nullptr);
    // Once a frame: remembers where areas were that have moved, unless the player's input has moved them.
    static void TrackPlaces();
    // A row of a list is about to show another item in the same place.
    static void NoteItemChange(const SceneObject& row);
    Bounds LocalBounds() const override;
    TapFilter GetTapFilter() const { return m_TapFilter; }
    double ShownAt() const { return mShownAt; }
    // Whether the area was at this place at a time within the last seconds. Also true if the player's input has brought
    // it there.
    bool WasAt(const Vector2& place, double time) const;
    // Called when the area's button is hidden. Once it is back, the area counts as newly shown, also if it was off
    // before.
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
    void NoteArrival(const Vector3& from);
    static std::vector<HitArea*> sRunning;

    struct PastPlace {
        Vector3 Place;
        double Until;
    };
    double mShownAt = 0, mPlaceSince = 0;
    Vector3 mPlace{};
    std::optional<Rect> mSeen;           // its rectangle as it came to `mPlace`; it may have grown since
    std::vector<PastPlace> mPastPlaces;  // its last places, unless the player's input has moved it
    std::optional<Rect> mGap;
    bool mIsOff = false;  // its button takes nothing for now, but is seen
};

}  // namespace qd
