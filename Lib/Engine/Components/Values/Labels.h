// Labels that show values of the data tree. Each drives the label on its own object unless it names others.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// A text with places to fill: "[name] [level:L]". The most used component of all.
class ContextLabelComponent : public ContextBindComponent {
    DESCRIBED(ContextLabelComponent, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(bool, SanitiseValue) = false;                 // it may hold what players wrote
    FIELD(float, numbericScale) = -1;                   // of whole numbers; -1: as they are
    DESCRIBED_END

    const std::string& GetText() const { return SourceText; }
    void SetText(std::string_view value);
    void SetNumbericScale(float scale) { numbericScale = scale; }       // from the next update on
    void ResetNumbericScale() { numbericScale = -1; }
    // Its text is a key that the label would translate itself: off, with a report.
    static void TakeOver(Label& label);
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
private:
    WeakRef<Label> mLabel;
    bool mIsSet = false;                                // without a source text the label's own stays, until one is set
};

// The result of some steps of arithmetic, as "{0}" in a text.
class ContextLabelArithmeticComponent : public ContextBindComponent {
public:
    enum class SupportedOperations { Assign, Add, Subtract, Multiply, Divide };
    struct OperationEntry {
        DESCRIBED_RECORD(OperationEntry)
        FIELD(SupportedOperations, m_Operation) = SupportedOperations::Assign;
        FIELD(NumberSource, m_ContextValue);
        DESCRIBED_END
    };
    DESCRIBED(ContextLabelArithmeticComponent, ContextBindComponent)
public:
    FIELD(std::vector<WeakRef<Label>>, m_Labels);
    FIELD(std::string, m_TargetContextKey);             // where the result is written, if anywhere
    FIELD(std::string, m_SourceText);
    FIELD(std::vector<OperationEntry>, m_Operations);
    FIELD(bool, m_DecimalToPercent) = false;
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// A text for each whole number. Others leave the label as it is.
class ContextLabelFromIntValue : public ContextBindComponent {
public:
    struct EditorIntStringPair {
        DESCRIBED_RECORD(EditorIntStringPair)
        FIELD(int, Key) = 0;
        FIELD(std::string, Value);
        DESCRIBED_END
    };
    DESCRIBED(ContextLabelFromIntValue, ContextBindComponent)
public:
    FIELD(std::string, ValueContext) = "[cur]";
    FIELD(std::vector<EditorIntStringPair>, LookupArray);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// One text over several labels: "Damage: 12" in two.
class ContextStringSplitComponent : public ContextBindComponent {
    DESCRIBED(ContextStringSplitComponent, ContextBindComponent)
public:
    FIELD(std::vector<WeakRef<Label>>, mLabels);
    FIELD(WeakRef<Widget>, mButtonWidget);              // beside which the last one ends
    FIELD(std::string, mSplitCharacter);                // any of these separates
    FIELD(std::string, SourceText);
    FIELD(bool, SanitiseValue) = false;
    FIELD(bool, EmptyValueAsSpaces) = false;
    FIELD(float, numbericScale) = -1;
    DESCRIBED_END

    const std::string& GetText() const { return SourceText; }
    void SetText(std::string_view value, std::string_view lastItemReplace = {});
    void SetNumbericScale(float scale) { numbericScale = scale; }
    void ResetNumbericScale() { numbericScale = -1; }
    void UpdateAnchorForInfoButton(bool isShown);
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ContextStringSplitComponent>();
    void Distribute(std::string_view text);
    std::string mReplaceLast;
    std::optional<std::string> mPreviousValue;
};

// Writes a text letter by letter, or out of digits that change until they are letters.
class TypeWriterTextComponent : public ZelBehaviour {
public:
    enum class Style { Typewriter, Decrypt };
    DESCRIBED(TypeWriterTextComponent, ZelBehaviour)
public:
    FIELD(Style, WriterStyle) = Style::Decrypt;
    DESCRIBED_END

    void Write(std::string_view text);
    bool IsTyping() const { return mTyping; }
protected:
    void OnFrame() override;
private:
    void Show(std::string_view text);
    std::string mTarget;
    size_t mShown = 0;                                  // bytes of it that stand already
    bool mTyping = false;
};

}  // namespace qd
