// Components that let controls, tweens and anchors follow values of the data tree.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Platform/Widgets/Tween.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// The place of a slider on the same object.
class ContextSliderComponent : public ContextBindComponent {
    DESCRIBED(ContextSliderComponent, ContextBindComponent)
public:
    FIELD(NumberSource, MinValueContext);
    FIELD(NumberSource, CurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, MaxValueContext) = NumberSource(1);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// The text of an input field on the same object.
class ContextUIInputComponent : public ContextBindComponent {
    DESCRIBED(ContextUIInputComponent, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    DESCRIBED_END
    const std::string& GetText() const { return SourceText; }
    void SetText(std::string_view value);
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
};

// Plays tweens anew whenever a text changes.
class ContextTweenOnChange : public ContextBindComponent {
    DESCRIBED(ContextTweenOnChange, ContextBindComponent)
public:
    FIELD(std::string, m_BindString);
    FIELD(std::vector<WeakRef<Tween>>, m_Tweens);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return m_BindString; }
    void UpdateValue(Context& context) override;
private:
    std::optional<std::string> mLastValue;
};

// How far one side of its widget stands from the place that it is anchored to.
class ContextAnchorValueComponent : public ContextBindComponent {
public:
    enum class AnchorType { LEFT, RIGHT, BOTTOM, TOP };
    DESCRIBED(ContextAnchorValueComponent, ContextBindComponent)
public:
    FIELD(float, valueOffset) = 0;
    FIELD(float, valueScale) = 1;
    FIELD(AnchorType, anchorType) = AnchorType::LEFT;
    FIELD(NumberSource, CurValueContext) = NumberSource("[cur]");
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return mBindString = CurValueContext.BindString(); }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
