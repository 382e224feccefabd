// Components that choose by the range in which a value lies. The first range that holds it, ends included, gives the result.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Platform/Widgets/ThemeColor.h"

namespace qd {

// Both ends are 0 by default, so a range whose ends aren't filled in matches a value of exactly 0
// and nothing else.
template <class T> struct Range {
    DESCRIBED_RECORD(Range)
    FIELD(float, Min) = 0;
    FIELD(float, Max) = 0;
    FIELD(T, Value) = T();
    DESCRIBED_END
};
using RangeString = Range<std::string>;
using RangeColor = Range<ThemeColor>;

// The part that doesn't depend on the type of the result: where the number comes from and which
// data the component is bound to.
class ContextRangeBase : public ContextBindComponent {
    DESCRIBED(ContextRangeBase, ContextBindComponent)
public:
    FIELD(bool, NormalizeValue) = false;                // its part of the way from the minimum to the maximum counts
    FIELD(NumberSource, CurValueContext) = NumberSource("[cur]");
    FIELD(NumberSource, MinValueContext);
    // The default of 1 is a constant and not a place in the data tree.
    FIELD(NumberSource, MaxValueContext) = NumberSource(1);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    // Runs while the bind string is being built. An override must append, because the text already
    // contains the number sources.
    virtual void GenerateBindString(std::string&) {}    // adds what else it depends on
    float Current(const Context& context) const;
private:
    std::string mBindString;
};

// Searches the ranges for any type of result. A derived class supplies the result for a value
// outside them and the way to show a result.
template <class T> class ContextRangeComponent : public ContextRangeBase {
    DESCRIBED(ContextRangeComponent, ContextRangeBase)
public:
    FIELD(std::vector<Range<T>>, Ranges);
    DESCRIBED_END
protected:
    void UpdateValue(Context& context) override {
        const float value = Current(context);
        // The order of the list decides where ranges overlap. With 0 to 10 followed by 10 to 20, a
        // value of 10 gives the result of the first.
        for (const Range<T>& range : Ranges)
            if (range.Min <= value && value <= range.Max) return SetRangeResult(context, range.Value);
        // Reached with an empty list too, and for a value in a gap: 10.5 lies in neither 0 to 10
        // nor 11 to 20. The default takes the same way to the widget as any other result.
        SetRangeResult(context, GetDefaultRangeResult());
    }
    virtual T GetDefaultRangeResult() = 0;
    virtual void SetRangeResult(Context& context, const T& value) = 0;
};

class ContextLabelFromRangeComponent : public ContextRangeComponent<std::string> {
    DESCRIBED(ContextLabelFromRangeComponent, ContextRangeComponent)
public:
    FIELD(std::string, DefaultText);
    DESCRIBED_END
protected:
    void GenerateBindString(std::string& binds) override;
    // Goes through SetRangeResult like the text of a range, so placeholders in it are filled in as
    // well.
    std::string GetDefaultRangeResult() override { return DefaultText; }
    void SetRangeResult(Context& context, const std::string& text) override;
};
class ContextSpriteFromRangeComponent : public ContextRangeComponent<std::string> {
    DESCRIBED(ContextSpriteFromRangeComponent, ContextRangeComponent)
public:
    FIELD(std::string, DefaultSprite);
    DESCRIBED_END
protected:
    // Returned as it is, so an empty name also reaches the sprite when no range matches.
    std::string GetDefaultRangeResult() override { return DefaultSprite; }
    void SetRangeResult(Context& context, const std::string& name) override;
};
class ContextWidgitColorRangeComponent : public ContextRangeComponent<ThemeColor> {
    DESCRIBED(ContextWidgitColorRangeComponent, ContextRangeComponent)
public:
    FIELD(ThemeColor, DefaultColor) = Color::WHITE;
    DESCRIBED_END
protected:
    ThemeColor GetDefaultRangeResult() override { return DefaultColor; }
    void SetRangeResult(Context& context, const ThemeColor& color) override;
};

}  // namespace qd
