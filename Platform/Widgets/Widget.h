#pragma once
#include "Platform/Widgets/InterfaceArea.h"
#include "Platform/Widgets/ThemeColor.h"

namespace qd {

class InterfaceWriter;

// A visible part of the interface. A plain `Widget` shows nothing and only takes up room. A panel draws it, and draws
// it again only when something has changed.
class Widget : public InterfaceArea {
    DESCRIBED(Widget, InterfaceArea)
    FIELD(int, m_Width) = 100;
    FIELD(int, m_Height) = 100;
    // The point of the widget that is at its object's place: (0, 0) left bottom, (1, 1) right top.
    FIELD(Vector2, m_Pivot) = Vector2(0.5f);
    FIELD(ThemeColor, m_Color) = Color::WHITE;
    DESCRIBED_END
public:
    int Width() const { return ToInt(Size().x); }
    int Height() const { return ToInt(Size().y); }
    void SetWidth(int value) { SetSize(value, m_Height); }
    void SetHeight(int value) { SetSize(m_Width, value); }
    void SetSize(int width, int height);  // the smallest possible size is the limit
    virtual int MinimumWidth() const { return 0; }
    virtual int MinimumHeight() const { return 0; }
    const Vector2& Pivot() const { return m_Pivot; }
    void SetPivot(const Vector2& value);  // the object doesn't move
    const Color& GetColor() const { return m_Color; }
    void SetColor(const Color& value);

    Rect LocalRect() const override { return Rect::Between(-m_Pivot * Size(), (1.0f - m_Pivot) * Size()); }
    void SetLocalRect(const Rect& rect) override;
    void Resize(const Vector2& size) override { SetSize(ToInt(std::round(size.x)), ToInt(std::round(size.y))); }
    Panel* GetPanel() const { return mPanel; }    // null: the widget isn't drawn
    bool IsInFrontOf(const Widget& other) const;  // only for two widgets that are drawn

    void MarkChanged() override;
    void MarkReordered() override;
    virtual void ScaleChanged() { MarkChanged(); }  // called when the size of a unit in pixels has changed
    virtual void Draw(InterfaceWriter&) {}

protected:
    Vector2 Size() const {
        if (mIsSizeStale) const_cast<Widget*>(this)->UpdateSize();
        return StoredSize();
    }
    // For widgets whose size depends on their content. It is computed when the size is needed.
    virtual void UpdateSize() { mIsSizeStale = false; }
    virtual void SizeChanged() {}  // called when other code has set the size
    Vector2 StoredSize() const { return {m_Width, m_Height}; }
    bool StoreSize(int width, int height);  // raises no event; returns false if the size is the same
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
