// Rules that show or enable a part of the interface. Any object in a template file can have them, under the keys
// "shown" and "enabled". A rule is a condition about values of the data tree, such as "[UI.Kick] != 0". See
// `ConditionRule`.
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Json.h"
#include "Platform/Templates/TemplateReader.h"

namespace qd {

// Works even while its object is hidden. As long as the data tree has no container for the object, the container's
// values count as missing.
class NodeRule : public ContextBindComponent {
    DESCRIBED(NodeRule, ContextBindComponent)
public:
    FIELD(std::shared_ptr<const ConditionRule>, Rule);
    DESCRIBED_END
    // Runs before other components, so that those on hidden objects don't run at all.
    static constexpr bool RUNS_FIRST = true;

    NodeRule() { UpdateWhileDisabled = true; }
protected:
    virtual void Apply(bool holds) = 0;

    std::string_view GetBindString() override { return Rule->Binds(); }

    void UpdateValue(Context& context) override { Apply(Rule->Holds(context)); }

    void UpdateWithoutContainer() override {
        static const Ref<Context> NOTHING = New<ContextMap>();
        Apply(Rule->Holds(*NOTHING));
    }

    void RefreshContext() override {
        ContextBindComponent::RefreshContext();
        if (IsDisposed() || IsBound()) return;
        FollowWithoutContainer();
        UpdateWithoutContainer();
    }
};

class ShownRule : public NodeRule {
    DESCRIBED(ShownRule, NodeRule)

    DESCRIBED_END
    void Apply(bool holds) override { Object().SetActive(holds); }
};

class EnabledRule : public NodeRule {
    DESCRIBED(EnabledRule, NodeRule)

    DESCRIBED_END
    void Apply(bool holds) override { Object().Get<MultiStateButton>()->SetButtonEnabled(holds); }
};
DESCRIBE(NodeRule)
DESCRIBE(ShownRule)
DESCRIBE(EnabledRule)

// If a template file includes another one, it may replace the other file's rule.
template <class T> static void SetRule(TemplateReader& reader, SceneObject& object, const Json& json) {
    static const Json NO_FIELDS = Json::object();
    T* rule = object.Get<T>();
    reader.Set(rule ? *rule : *reader.Add<T>(object, NO_FIELDS), "Rule", json);
}

static const TemplateKey SHOWN(
    "shown",
    [](TemplateReader& reader, SceneObject& object, const Json& json) {
        object.SetActive(true);  // from now on, only the rule decides whether the object is shown
        SetRule<ShownRule>(reader, object, json);
    },
    KeyOrder::LAST);
static const TemplateKey ENABLED(
    "enabled",
    [](TemplateReader& reader, SceneObject& object, const Json& json) {
        if (object.Get<MultiStateButton>()) SetRule<EnabledRule>(reader, object, json);
        else reader.Expected("no rule for what is no button", json);
    },
    KeyOrder::LAST);

}  // namespace qd
