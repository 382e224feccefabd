#pragma once
#include "Platform/Math/Color.h"
#include "Platform/Widgets/InterfaceArea.h"

namespace qd {

// A visible part of the interface; a plain one holds a place. Its panel draws it, and again only when something changed.
class Widget : public InterfaceArea {
    DESCRIBED(Widget, InterfaceArea)
    FIELD(int, m_Width) = 100;
    FIELD(int, m_Height) = 100;
    FIELD(Vector2, m_Pivot) = Vector2(0.5f);            // where its object is: (0, 0) left bottom, (1, 1) right top
    FIELD(Color, m_Color) = Color::WHITE;
    DESCRIBED_END
public:
    int Width() const { return m_Width; }
    int Height() const { return m_Height; }
    void SetWidth(int value) { SetSize(value, m_Height); }
    void SetHeight(int value) { SetSize(m_Width, value); }
    void SetSize(int width, int height);                // at least the smallest size
    virtual int MinimumWidth() const { return 0; }
    virtual int MinimumHeight() const { return 0; }
    const Vector2& Pivot() const { return m_Pivot; }
    void SetPivot(const Vector2& value);                // its object stays where it is
    const Color& GetColor() const { return m_Color; }
    void SetColor(const Color& value);

    Rect LocalRect() const override { return Rect::Between(-m_Pivot * Size(), (1.0f - m_Pivot) * Size()); }
    void SetLocalRect(const Rect& rect) override;
    Panel* GetPanel() const { return mPanel; }          // none: it isn't drawn
    bool IsInFrontOf(const Widget& other) const;        // when both are drawn

    void MarkChanged() override;
    void MarkReordered() override;

protected:
    Vector2 Size() const { return {m_Width, m_Height}; }
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;

private:
    friend class Panel;
    void JoinPanel(Panel* panel);
    Panel* FindPanel() const;

    Panel* mPanel = nullptr;
};

}  // namespace qd
