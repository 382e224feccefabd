/*
 * Turns presses and drags into a value from 0 to 1 and places the thumb and the filled part to
 * match. Arranging and dragging both measure the widget anew through `GetTrack`, so no geometry is
 * kept between calls. A press has to come before a drag, since it records the grip and the earlier
 * value that the drag needs. While `mScrolled` is set, drags go to that scroll view and the value
 * stays.
 */
#include "Platform/Widgets/Slider.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/ScrollView.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

DESCRIBE(Slider)
DESCRIBE(ScrollBar)

constexpr float SHORTEST_THUMB = 24;  // units of the interface; a shorter thumb would be hard to touch

// The line on which the thumb (the part that the player drags) can move, in the slider's coordinates.
struct Slider::Track {
    Rect Area;
    int Axis;
    bool IsBackwards;
    float Thumb;

    float Way() const { return std::max(Area.Size()[Axis] - Thumb, 0.0f); }

    float From(const Vector2& point) const {
        return IsBackwards ? Area.Max()[Axis] - point[Axis] : point[Axis] - Area.Min()[Axis];
    }

    // Returns `part`, moved and resized along the track. `from` is its new distance from the track's start, and
    // `length` is its new length.
    Rect Part(float from, float length, Rect part) const {
        // Backwards, the part is measured from the far end: in an area from 0 to 100, `from` 10
        // and `length` 20 give 70, so the part covers 70 to 90.
        const float start = IsBackwards ? Area.Max()[Axis] - from - length : Area.Min()[Axis] + from;
        (Axis == 0 ? part.x : part.y) = start;
        (Axis == 0 ? part.width : part.height) = length;
        return part;
    }
};

Slider::Track Slider::GetTrack() const {
    const auto* own = Object().Get<Widget>();
    const int axis = m_Direction == SlideDirection::UPWARDS || m_Direction == SlideDirection::DOWNWARDS;
    Track track{own ? own->LocalRect() : Rect(), axis,
        m_Direction == SlideDirection::LEFTWARDS || m_Direction == SlideDirection::DOWNWARDS, 0};
    const float length = track.Area.Size()[axis];
    // The outer `min` comes last, so that the thumb can't outgrow its track. A share of 0.05 gives
    // 24 instead of 10 on a track of 200, but 20 on a track of 20.
    if (ThumbPart() > 0) track.Thumb = std::min(std::max(ThumbPart() * length, SHORTEST_THUMB), length);
    else if (m_Thumb) track.Thumb = m_Thumb->LocalRect().Size()[axis];
    return track;
}

void Slider::OnFirstFrame() {
    if (auto* own = Object().Get<Widget>()) own->OnDimensionsChanged.Add<&Slider::Arrange>(this);
    Arrange();
}

void Slider::Arrange() {
    const Track track = GetTrack();
    const float from = m_Value * track.Way();
    const auto place = [&](const WeakRef<Widget>& part, float start, float length) {
        if (!part) return;
        const Rect old = MapRect(part->LocalRect(), part->Object(), Object());
        part->SetLocalRect(MapRect(track.Part(start, length, old), Object(), part->Object()));
    };
    place(m_Thumb, from, track.Thumb);
    // The filled part ends under the middle of the thumb.
    place(m_Fill, 0, from + track.Thumb / 2);
}

void ScrollBar::Arrange() {
    Slider::Arrange();
    if (auto* own = Object().Get<Widget>()) own->SetAlpha(m_Size < 1 ? 1 : 0);
}

void Slider::SetValue(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (std::exchange(m_Value, value) == value) return;
    Arrange();
    OnValueChanged.Raise();
    m_OnChange.Raise(value);
}

void ScrollBar::SetSize(float value) {
    value = std::clamp(value, 0.0f, 1.0f);
    if (std::exchange(m_Size, value) != value) Arrange();
}

void Slider::OnPress(bool isDown) {
    if (!IsRunning()) return;
    if (!isDown) return mScrolled ? void() : OnDragFinished.Raise();
    const Track track = GetTrack();
    mScrolled = nullptr;
    mBefore = m_Value;
    // `OnDrag` subtracts the grip again, so the thumb doesn't jump when it is touched. With a way
    // of 80 and the value 0.5, a press at 45 gives the grip 5, and (45 - 5) / 80 is 0.5 again.
    mGrip = track.From(Vector2(Object().ToLocal(Pointer::Shared().LastHit().Point))) - m_Value * track.Way();
    // If the player has pressed beside the thumb, the thumb jumps there.
    if (mGrip < 0 || mGrip > track.Thumb) mGrip = track.Thumb / 2;
    OnDrag();
}

void Slider::OnStartDrag() {
    const Vector2 way = abs(Pointer::Shared().TotalDrag());
    const int axis = GetTrack().Axis, across = 1 - axis;
    auto* list = way[across] > way[axis] ? Object().GetInAncestors<ScrollView>() : nullptr;
    if (!IsRunning() || !list || !list->MovesAlong(across)) return;
    // The press may already have moved the thumb, so that change is undone before the list takes
    // over.
    SetValue(mBefore);
    mScrolled = list;
    list->OnStartDrag();
}

void Slider::OnEndDrag() {
    if (mScrolled) mScrolled->OnEndDrag();
    mScrolled = nullptr;
}

void Slider::OnDrag() {
    if (mScrolled) return mScrolled->OnDrag();
    const Track track = GetTrack();
    if (!IsRunning() || track.Way() <= 0) return;
    SetValue((track.From(Vector2(Object().ToLocal(Pointer::Shared().LastHit().Point))) - mGrip) / track.Way());
}

}  // namespace qd
