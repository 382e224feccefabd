#pragma once
#include "Platform/Widgets/InterfaceArea.h"
#include "Platform/Widgets/ThemeColor.h"

namespace qd {

class InterfaceWriter;

// A visible part of the interface. A plain `Widget` shows nothing, and only keeps room. Its panel draws it, and again
// only when something changed.
class Widget : public InterfaceArea {
    DESCRIBED(Widget, InterfaceArea)
    FIELD(int, m_Width) = 100;
    FIELD(int, m_Height) = 100;
    FIELD(Vector2, m_Pivot) = Vector2(0.5f);  // where its object is: (0, 0) left bottom, (1, 1) right top
    FIELD(ThemeColor, m_Color) = Color::WHITE;
    DESCRIBED_END
public:
    int Width() const { return ToInt(Size().x); }
    int Height() const { return ToInt(Size().y); }
    void SetWidth(int value) { SetSize(value, m_Height); }
    void SetHeight(int value) { SetSize(m_Width, value); }
    void SetSize(int width, int height);  // never smaller than the smallest size
    virtual int MinimumWidth() const { return 0; }
    virtual int MinimumHeight() const { return 0; }
    const Vector2& Pivot() const { return m_Pivot; }
    void SetPivot(const Vector2& value);  // its object stays where it is
    const Color& GetColor() const { return m_Color; }
    void SetColor(const Color& value);

    Rect LocalRect() const override { return Rect::Between(-m_Pivot * Size(), (1.0f - m_Pivot) * Size()); }
    void SetLocalRect(const Rect& rect) override;
    void Resize(const Vector2& size) override { SetSize(ToInt(std::round(size.x)), ToInt(std::round(size.y))); }
    Panel* GetPanel() const { return mPanel; }    // none: the widget isn't drawn
    bool IsInFrontOf(const Widget& other) const;  // for two widgets that are drawn

    void MarkChanged() override;
    void MarkReordered() override;
    virtual void ScaleChanged() { MarkChanged(); }  // called when a unit has got another size in pixels
    virtual void Draw(InterfaceWriter&) {}

protected:
    Vector2 Size() const {
        if (mIsSizeStale) const_cast<Widget*>(this)->UpdateSize();
        return StoredSize();
    }
    // For widgets whose size follows from what they show: it is found when somebody asks for it.
    virtual void UpdateSize() { mIsSizeStale = false; }
    virtual void SizeChanged() {}  // called when somebody has set another size
    Vector2 StoredSize() const { return {m_Width, m_Height}; }
    bool StoreSize(int width, int height);  // raises no event; false when the size is the same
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
