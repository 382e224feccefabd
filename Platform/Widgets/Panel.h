#pragma once
#include "Platform/Widgets/InterfaceArea.h"
#include <optional>

namespace qd {

class InterfaceRoot;
class Widget;
struct DrawItem;
struct InterfacePicture;

// Draws the widgets below it, up to the next panel, and may cut them off at its clip region. The panel of larger depth
// is in front, whatever is above them; equal ones stand in the order of the hierarchy. A layer keeps the panels in it
// together and stands among its neighbours as one; layers may lie in layers. Panels without a layer are in front of
// them all.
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

    // The region lies around the centre, seen from its object. To scroll, the panel's object moves one way and the
    // offset the other.
    const Vector2& ClipCenter() const { return m_ClipCenter; }
    const Vector2& ClipSize() const { return m_ClipSize; }
    void SetClipRegion(const Vector2& center, const Vector2& size);
    const Vector2& ClipOffset() const { return m_ClipOffset; }
    void SetClipOffset(const Vector2& value);
    // What it and the panels in it show fades out towards its upper edge, over so many units.
    void SetFade(float value);
    Vector2 ViewSize() const;  // the size of the region, or of the whole interface where nothing is cut off

    Rect LocalRect() const override;
    void SetLocalRect(const Rect& rect) override;
    void Resize(const Vector2& size) override { SetClipRegion(m_ClipCenter, size); }
    // How far what lies between the two corners must move to be seen, as much of it as there is room for.
    Vector2 ConstrainOffset(const Vector2& min, const Vector2& max) const;
    bool IsVisible(const Vector3& world) const;  // within its region and those of the panels above
    std::optional<Rect> WorldClip() const;       // the part that all these regions share; none: nothing is cut off

    Panel* AsPanel() const override { return const_cast<Panel*>(this); }
    bool IsInFrontOf(const Panel& other) const;
    const std::vector<Widget*>& Widgets();  // the widgets that it draws, from back to front

    void MarkChanged() override { mIsChanged = true; }
    void MarkReordered() override;

    // Draws its widgets anew into its picture, if anything has changed.
    void UpdatePicture(const InterfaceRoot& root);
    void AddTo(std::vector<DrawItem>& items);
    // Takes over what the other panel showed last, and shows it for good. The other one starts with an empty picture.
    void TakePicture(Panel& other);
    void SetPictureAlpha(float value);              // the alpha of a picture that it has taken
    static int CountUpdates() { return sUpdates; }  // how often panels have written their pictures
    static int CountFadings() { return sFadings; }  // how often taken pictures got another alpha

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
