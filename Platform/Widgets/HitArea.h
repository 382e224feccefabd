#pragma once
#include "Platform/Scene/BoxCollider.h"

namespace qd {

// Lets an object receive touches and clicks, in the rectangle of its widget or panel, or in a box of its own. Invisible
// objects receive nothing. In templates, each object whose components handle input gets a hit area by itself. The key
// `"hit"` sets the size of this area, or removes it.
class HitArea : public BoxCollider {
    DESCRIBED(HitArea, BoxCollider)
public:
    enum class TapFilter {
        ANY,
        FIRST_TAP,  // ignores a quick second tap, which would undo the first one or pay again
        // For buttons with serious effects. If the button has appeared while the player was tapping, taps on it are
        // ignored for a while.
        DELIBERATE
    };
    FIELD(TapFilter, m_TapFilter) = TapFilter::ANY;
    DESCRIBED_END

    // Returns the frontmost area at this point that can receive input, or null.
    static HitArea* FindAt(const Vector3& world);
    // Adds the rectangles of all visible areas to `areas`, in world coordinates. Areas on `except` and on objects below
    // it are left out.
    static void AddVisible(std::vector<Rect>& areas, const SceneObject* except = nullptr);
    // Must be called once a frame. Remembers where areas were before they moved, since a press soon afterwards may be
    // meant for the old place. Movements that the player's input has caused don't count.
    static void TrackPlaces();
    // Must be called before a row of a list shows another item. Otherwise, a press that was meant for the old item
    // could hit the new one.
    static void NoteItemChange(const SceneObject& row);
    Bounds LocalBounds() const override;
    TapFilter GetTapFilter() const { return m_TapFilter; }
    double ShownAt() const { return mShownAt; }
    // Whether the point `place` was inside of the area at `time`. Also true if the player's input has moved the area
    // there later. `time` can be up to `MisclickGuard::Times::MEMORY` seconds ago.
    bool WasAt(const Vector2& place, double time) const;
    // Called when the area's button is hidden. When the button is shown again, the area counts as new.
    void NoteHidden() { mIsOff = false; }
    // Presses inside of this rectangle (in world coordinates) go to what lies behind the area.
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
    std::optional<Rect> mSeen;           // the area's rectangle at the moment when it came to `mPlace`
    std::vector<PastPlace> mPastPlaces;  // earlier places; empty if the player's input has moved the area
    std::optional<Rect> mGap;
    bool mIsOff = false;  // whether the area's button is visible but disabled
};

}  // namespace qd
