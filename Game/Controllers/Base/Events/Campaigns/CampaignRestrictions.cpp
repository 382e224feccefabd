#include "Game/Controllers/Base/Events/Campaigns/CampaignRestrictions.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/ContextUtils.h"

namespace qd::CampaignRestrictions {
namespace {

struct Restrictions {};
constexpr Logger log = Log::GetLoggerForClass<Restrictions>();

struct Condition {
    std::string Type, Id, Comparison;
    int Actual = 0, Value = 0, Result = 0;
};

struct Group {
    std::vector<Condition> Conditions = {};
    // `Count` is the number of all conditions, including those that this client can't read.
    int Count = 0, Result = 0;
};

int NumberFrom(std::string_view text) {
    int number = 0;
    if (!FromText(text, number)) throw BadLine("a campaign's restriction has no number: " + std::string(text));
    return number;
}

// Rewrites some comparisons without changing their meaning: "more than 3" becomes "at least 4". Players then see fewer
// kinds of comparisons.
void Simplify(Condition& condition) {
    int& value = condition.Value;
    std::string& comparison = condition.Comparison;
    if (comparison == "GT") comparison = "GE", ++value;
    else if (comparison == "LT") comparison = "LE", --value;
    if (comparison == "LE" && value < 1) value = std::max(value, 0);
    else if (comparison == "NE" && value == 0) comparison = "GE", value = 1;
}

std::optional<Group> ReadGroup(std::string_view text) {
    const std::vector<std::string_view> halves = Split(text, '=');
    if (halves.size() != 2) {
        log.Error("Invalid restriction conditions group format: ", text);
        return {};
    }
    Group group{.Result = NumberFrom(halves[1])};
    for (const std::string_view one : Split(halves[0], '|')) {
        ++group.Count;
        const std::vector<std::string_view> fields = Split(one, ':');
        if (fields.size() != 6) {
            log.Error("Invalid restriction conditions format: ", one);
            continue;
        }
        group.Conditions.push_back({.Type = std::string(fields[0]),
            .Id = std::string(fields[1]),
            .Comparison = std::string(fields[3]),
            .Actual = NumberFrom(fields[2]),
            .Value = NumberFrom(fields[4]),
            .Result = NumberFrom(fields[5])});
        Simplify(group.Conditions.back());
    }
    return group;
}

bool IsExact(const Condition& condition) {
    return condition.Comparison == "EQ" || (condition.Comparison == "LE" && condition.Value == 0);
}

std::string FormOf(const Condition& condition) {
    const bool isAttribute = condition.Type == "A";
    const bool isCountable = !isAttribute || condition.Id == "PA" || condition.Id == "CP";
    if (IsExact(condition) && condition.Value == 0 && isCountable) return "_none";
    std::string form = "_at_least";
    if (IsExact(condition)) form = "_exactly";
    else if (condition.Comparison == "LE") form = "_at_most";
    else if (condition.Comparison == "NE") form = "_not_exactly";
    return condition.Value == 1 && !isAttribute ? form + "_one" : form;
}

bool HasText(const std::string& path) { return !Context::Root().GetValueOrElse(path.substr(1), "").empty(); }

// Returns the condition's text. For an attribute without a text of its own, returns the text that all such attributes
// share.
std::string LabelOf(const Condition& condition) {
    static constexpr std::pair<std::string_view, std::string_view> KINDS[] = {{"A", "/s.tlc_restrictions_attribute"},
        {"B", "/s.tlc_restrictions_blueprint"}, {"M", "/s.tlc_restrictions_module"}, {"I", "/s.tlc_restrictions_item"}};
    const auto* kind = std::ranges::find(KINDS, condition.Type, [](const auto& row) { return row.first; });
    const std::string form = FormOf(condition);
    const std::string common = std::string(kind == std::end(KINDS) ? "" : kind->second) + form;
    if (condition.Type != "A") return "[" + common + "]";
    const std::string own = std::string(kind->second) + "_" + condition.Id + form;
    return "[" + (!HasText(own) && HasText(common) ? common : own) + "]";
}

// Returns a number that tells dialogs how to show the amount that the condition asks for. If it is 2, they also show
// how much the player has.
int HowAmountIsShown(const Condition& condition) {
    if (condition.Value == 1) return condition.Comparison == "GE" ? 1 : 0;
    if (condition.Value == 0 && condition.Comparison == "EQ") return -1;
    return condition.Comparison == "GE" ? 2 : 0;
}

void WriteCondition(const Condition& condition, const Group& group, int index, Context& node) {
    const bool isAttribute = condition.Type == "A";
    const std::string definition = "objects." + condition.Id;
    const std::string sign = Context::Root().GetValueOrElse("s.common_compare_" + condition.Comparison, "?op?");
    for (const auto& [key, number] :
        {std::pair("index", index), {"size", group.Count}, {"actual", condition.Actual}, {"value", condition.Value},
            {"res", condition.Result}, {"overall", group.Result}, {"has", HowAmountIsShown(condition)},
            // In a fulfilled group, no condition is missing, since one fulfilled condition is enough.
            {"isMissing", condition.Result < 1 && group.Result < 1 ? 1 : 0}})
        node.SetItem(key, number);
    for (const auto& [key, text] : {std::pair("type", condition.Type), {"op", condition.Comparison}, {"opLabel", sign},
             {"item", isAttribute ? condition.Id : ">!/" + definition}, {"label", LabelOf(condition)}})
        node.SetItem(key, text);
    if (condition.Type == "M")
        node.SetItem("single", Context::Root().GetValueOrElse(definition + ".maxMax", 0) == 1 ? 1 : 0);
}

}  // namespace

// Reads the whole text before it writes anything, so a bad text leaves the old values as they are.
void Write(std::string_view text, Eligibility eligibility, Context& tree) {
    std::vector<std::optional<Group>> groups;
    for (const std::string_view group : Split(text, '&'))
        if (!group.empty()) groups.push_back(ReadGroup(group));
    // Deletes the groups that the new text doesn't have. The other groups stay and get new values, since a dialog may
    // show them.
    for (const int i : ContextUtils::NumberedKeys(&tree, tree.GetValueOrElse("count", 0)))
        if (i >= std::ssize(groups) || !groups[static_cast<size_t>(i)]) tree.ClearData(ToText(i));
    int fulfilled = 0;
    for (size_t i = 0; i < groups.size(); ++i) {
        if (!groups[i]) continue;
        Group& group = *groups[i];
        if (eligibility == Eligibility::MAY_PLAY) {
            group.Result = 1;
            for (Condition& condition : group.Conditions) condition.Result = 1;
        }
        fulfilled += group.Result > 0;
        const Ref<Context> node = tree.Get(ToText(i));
        const int before = node->GetValueOrElse("conditionsCount", 0);
        for (const int j : ContextUtils::NumberedKeys(node->Exists("conditions"), before))
            if (j >= std::ssize(group.Conditions)) node->ClearData("conditions." + ToText(j));
        node->SetItem("res", group.Result);
        node->SetItem("conditionsCount", group.Count);
        for (size_t j = 0; j < group.Conditions.size(); ++j)
            WriteCondition(group.Conditions[j], group, static_cast<int>(j), *node->Get("conditions." + ToText(j)));
    }
    const int count = static_cast<int>(groups.size());
    tree.SetItem("count", count);
    tree.SetItem("fulfilled", fulfilled);
    tree.SetItem("remaining", count - fulfilled);
}

}  // namespace qd::CampaignRestrictions
