#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Conditions/ContextCondition.h"

namespace qd {

// Base class of components that change the interface depending on conditions. `SetResult` gets the value of the first
// group of conditions that is met, or else the default value. An example:
//     class Lamp : public ConditionalBase<Lamp> {
//         DESCRIBED(Lamp, ContextConditionalComponent)
//     public:
//         FIELD(std::vector<ContextConditionBool>, Conditions);
//         FIELD(bool, Default) = true;
//         DESCRIBED_END
//         void SetResult(Context& context, bool isOn);
//     };
class ContextConditionalComponent : public ContextBindComponent {
    DESCRIBED(ContextConditionalComponent, ContextBindComponent)
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    virtual const ContextCondition* ConditionAt(size_t index) const = 0;  // null if `index` is too high
    const ContextCondition* Choose(const Context& context) const;         // null if no group of conditions is met
    // Override this if the component reads values that its conditions don't. Append a placeholder for each of them,
    // such as "[name]".
    virtual void SetupAdditionalBinds(std::string&) {}
    // adds the placeholders in these texts, such as "[name]"
    static void AddPlaceholders(
        std::string& binds, const std::vector<ContextConditionString>& results, const std::string& orElse);
private:
    std::string mBindString;
    bool mHasBindString = false;
};

template <class Class> class ConditionalBase : public ContextConditionalComponent {
protected:
    const ContextCondition* ConditionAt(size_t index) const override {
        const auto& conditions = static_cast<const Class*>(this)->Conditions;
        return index < conditions.size() ? &conditions[index] : nullptr;
    }
    void UpdateValue(Context& context) override {
        auto& self = static_cast<Class&>(*this);
        using Condition = typename decltype(self.Conditions)::value_type;
        const auto* chosen = static_cast<const Condition*>(Choose(context));
        self.SetResult(context, chosen ? chosen->Value : self.Default);
    }
};

}  // namespace qd
