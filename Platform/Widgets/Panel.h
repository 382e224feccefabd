#pragma once
#include "Platform/Widgets/InterfaceElement.h"
#include <optional>

namespace qd {

class InterfaceRoot;
class Widget;
struct DrawItem;
struct PanelDrawData;

// Draws all widgets below its object that aren't in an inner panel. It can cut off what lies outside of a region.
// Panels with a larger depth are in front. A layer is a panel that keeps all panels below it together, as if they were
// one panel. Panels that aren't in a layer are in front of all layers.
class Panel : public InterfaceElement {
    DESCRIBED(Panel, InterfaceElement)
    FIELD(bool, m_IsLayer) = false;
    FIELD(bool, m_IsClipping) = false;
    FIELD(Vector2, m_ClipCenter);
    FIELD(Vector2, m_ClipSize) = Vector2(100);
    FIELD(Vector2, m_ClipOffset);
    DESCRIBED_END
public:
    Panel();
    ~Panel() override;

    bool IsLayer() const { return m_IsLayer; }
    void SetLayer(bool value);
    bool IsClipping() const { return m_IsClipping; }
    void SetClipping(bool value);

    // The visible region is in the coordinates of the panel's object. To scroll the content, move this object. The
    // region would move, too, so change `ClipOffset` by the same distance in the opposite direction.
    const Vector2& ClipCenter() const { return m_ClipCenter; }
    const Vector2& ClipSize() const { return m_ClipSize; }
    void SetClipRegion(const Vector2& center, const Vector2& size);
    const Vector2& ClipOffset() const { return m_ClipOffset; }
    void SetClipOffset(const Vector2& value);
    // Lets everything in this panel and in inner panels fade out towards the top edge. `value` is the height of the
    // fading part, in units.
    void SetFade(float value);
    Vector2 ViewSize() const;  // the size of the visible region, or of the whole interface if nothing is cut off

    Rect LocalRect() const override;
    void SetLocalRect(const Rect& rect) override;
    void Resize(const Vector2& size) override { SetClipRegion(m_ClipCenter, size); }
    // Returns how far content must move to be completely visible. `min` and `max` are the content's corners. Content
    // that is larger than the visible region moves until it fills the region.
    Vector2 ConstrainOffset(const Vector2& min, const Vector2& max) const;
    // Whether the point is inside the visible regions of this panel and of all panels around it.
    bool IsVisible(const Vector3& world) const;
    // the area that this panel and all panels around it leave visible; empty if nothing is cut off
    std::optional<Rect> WorldClip() const;

    Panel* AsPanel() const override { return const_cast<Panel*>(this); }
    bool IsInFrontOf(const Panel& other) const;
    const std::vector<Widget*>& Widgets();

    void MarkChanged() override { mIsChanged = true; }
    void MarkReordered() override;

    // Draws its widgets again if anything has changed.
    void UpdatePicture(const InterfaceRoot& root);
    void AddTo(std::vector<DrawItem>& items);
    // Takes over what another panel has drawn, and shows that from now on. The other panel becomes empty.
    void TakeOverDrawing(Panel& other);
    void SetPictureAlpha(float value);  // sets the opacity of what was taken over from another panel
    static int CountUpdates() { return sUpdates; }
    static int CountFadings() { return sFadings; }

    Event<> OnChanged;  // raised when its visible region or its offset has changed

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;

private:
    friend class Widget;
    void MarkWidgetsReordered() { mAreWidgetsReordered = mIsChanged = true; }
    void TellWidgetsInSubtree();
    const Panel* LayerAround() const;
    std::pair<float, float> WorldFade() const;  // the upper end of the fading part, and its height
    void TellChange();

    bool HasWidgetMoved() const;

    static inline int sUpdates = 0, sFadings = 0;
    const std::unique_ptr<PanelDrawData> mDrawData;
    std::optional<Rect> mClipDrawn;
    std::pair<float, float> mFadeDrawn;
    uint32_t mGlyphsDrawn = 0, mAtlasDrawn = 0, mArrivalsDrawn = 0;
    std::vector<Widget*> mWidgets;
    float mPictureAlpha = 1;
    float mFade = 0;
    bool mHasTaken = false;
    bool mIsChanged = true;
    bool mAreWidgetsReordered = true;
};

}  // namespace qd
