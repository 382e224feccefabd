#pragma once
#include "Platform/Widgets/InterfaceArea.h"
#include <optional>

namespace qd {

class InterfaceRoot;
class Widget;
struct DrawItem;
struct InterfacePicture;

// Draws the widgets in its subtree, except those of other panels there. It can clip them to a region. The panel with
// the larger depth is in front, whatever its ancestors are. With the same depth, the order of the hierarchy decides. A
// layer keeps its panels together, and is sorted among its neighbours like a single panel. Layers can contain layers.
// Panels without a layer are in front of all layers.
class Panel : public InterfaceArea {
    DESCRIBED(Panel, InterfaceArea)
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

    // The region is around the centre, in the coordinates of the panel's object. To scroll, move the object one way and
    // the offset the opposite way.
    const Vector2& ClipCenter() const { return m_ClipCenter; }
    const Vector2& ClipSize() const { return m_ClipSize; }
    void SetClipRegion(const Vector2& center, const Vector2& size);
    const Vector2& ClipOffset() const { return m_ClipOffset; }
    void SetClipOffset(const Vector2& value);
    // Lets everything in this panel and the panels within it fade out towards its upper edge, over so many units.
    void SetFade(float value);
    Vector2 ViewSize() const;  // the size of the region, or that of the whole interface if nothing is clipped

    Rect LocalRect() const override;
    void SetLocalRect(const Rect& rect) override;
    void Resize(const Vector2& size) override { SetClipRegion(m_ClipCenter, size); }
    // Returns how far the content between the two corners must move to be visible, or to fill the region if it doesn't
    // fit.
    Vector2 ConstrainOffset(const Vector2& min, const Vector2& max) const;
    // Whether the point is inside its region and those of the panels around it.
    bool IsVisible(const Vector3& world) const;
    std::optional<Rect> WorldClip() const;  // the common part of all these regions; empty: nothing is clipped

    Panel* AsPanel() const override { return const_cast<Panel*>(this); }
    bool IsInFrontOf(const Panel& other) const;
    const std::vector<Widget*>& Widgets();  // the widgets that it draws, from back to front

    void MarkChanged() override { mIsChanged = true; }
    void MarkReordered() override;

    // Writes its widgets to its picture again if anything has changed.
    void UpdatePicture(const InterfaceRoot& root);
    void AddTo(std::vector<DrawItem>& items);
    // Takes the last picture of another panel and shows it from now on. The other panel gets an empty picture.
    void TakePicture(Panel& other);
    void SetPictureAlpha(float value);              // sets the alpha of a picture that was taken from another panel
    static int CountUpdates() { return sUpdates; }  // how often panels have written their pictures
    static int CountFadings() { return sFadings; }  // how often the alpha of such pictures was changed

    Event<> OnChanged;  // raised when its region or offset has changed

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;

private:
    friend class Widget;
    void MarkWidgetsReordered() { mAreWidgetsReordered = mIsChanged = true; }
    void TellWidgetsInSubtree();
    const Panel* LayerAround() const;
    std::pair<float, float> WorldFade() const;  // the upper end of the fade, and its height
    void TellChange();

    bool HasWidgetMoved() const;

    static inline int sUpdates = 0, sFadings = 0;
    const std::unique_ptr<InterfacePicture> mPicture;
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
