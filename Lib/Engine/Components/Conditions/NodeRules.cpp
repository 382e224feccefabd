// Rules that any node of a template may have: "shown": "[UI.Kick] != 0", "enabled": "[UI.Kick] == 1". See
// `ConditionRule`.
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Json.h"
#include "Platform/Templates/TemplateReader.h"

namespace qd {

// Follows its rule even while its node is hidden. If there is no container, all values count as missing.
class NodeRule : public ContextBindComponent {
    DESCRIBED(NodeRule, ContextBindComponent)
public:
    FIELD(std::shared_ptr<const ConditionRule>, Rule);
    DESCRIBED_END
    // runs before other components, so that those it hides don't get a first frame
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

// A template that uses a shared part may replace the part's own rule.
template <class T> static void SetRule(TemplateReader& reader, SceneObject& object, const Json& json) {
    static const Json NO_FIELDS = Json::object();
    T* rule = object.Get<T>();
    reader.Set(rule ? *rule : *reader.Add<T>(object, NO_FIELDS), "Rule", json);
}

static const TemplateKey SHOWN(
    "shown",
    [](TemplateReader& reader, SceneObject& object, const Json& json) {
        object.SetActive(true);  // the rule alone decides, from the first frame on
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
