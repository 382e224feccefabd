#pragma once
#include "Platform/Widgets/InterfaceElement.h"
#include "Platform/Widgets/ThemeColor.h"

namespace qd {

class InterfaceWriter;

// A visible part of the interface. The base class itself shows nothing, it only takes up room. A panel draws its
// widgets, and only draws again when something has changed.
class Widget : public InterfaceElement {
    DESCRIBED(Widget, InterfaceElement)
    FIELD(int, m_Width) = 100;
    FIELD(int, m_Height) = 100;
    // Which point of the widget lies at its object's position: (0, 0) is the bottom left, (1, 1) the top right.
    FIELD(Vector2, m_Pivot) = Vector2(0.5f);
    FIELD(ThemeColor, m_Color) = Color::WHITE;
    DESCRIBED_END
public:
    int Width() const { return ToInt(Size().x); }
    int Height() const { return ToInt(Size().y); }
    void SetWidth(int value) { SetSize(value, m_Height); }
    void SetHeight(int value) { SetSize(m_Width, value); }
    void SetSize(int width, int height);  // the widget never becomes smaller than its content allows
    virtual int MinimumWidth() const { return 0; }
    virtual int MinimumHeight() const { return 0; }
    const Vector2& Pivot() const { return m_Pivot; }
    void SetPivot(const Vector2& value);  // doesn't move the object, so the widget moves
    const Color& GetColor() const { return m_Color; }
    void SetColor(const Color& value);

    Rect LocalRect() const override { return Rect::Between(-m_Pivot * Size(), (1.0f - m_Pivot) * Size()); }
    void SetLocalRect(const Rect& rect) override;
    void Resize(const Vector2& size) override { SetSize(ToInt(std::round(size.x)), ToInt(std::round(size.y))); }
    Panel* GetPanel() const { return mPanel; }    // null if the widget isn't drawn
    bool IsInFrontOf(const Widget& other) const;  // both widgets must be drawn

    void MarkChanged() override;
    void MarkReordered() override;
    virtual void ScaleChanged() { MarkChanged(); }  // called when the number of pixels per unit has changed
    virtual void Draw(InterfaceWriter&) {}

protected:
    Vector2 Size() const {
        if (mIsSizeStale) const_cast<Widget*>(this)->UpdateSize();
        return StoredSize();
    }
    // For widgets whose size depends on their content. Called when the size is needed.
    virtual void UpdateSize() { mIsSizeStale = false; }
    virtual void SizeChanged() {}  // called when other code has set the size
    Vector2 StoredSize() const { return {m_Width, m_Height}; }
    bool StoreSize(int width, int height);  // raises no event; returns false if the size hasn't changed
    bool mIsSizeStale = false;

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;

private:
    friend class Panel;
    void JoinPanel(Panel* panel);
    Panel* FindPanel() const;

    Panel* mPanel = nullptr;
    uint32_t mMovesDrawn = 0;
    float mAlphaDrawn = 0;
};

}  // namespace qd
