#include "Game/UIControllers/Conditions/ConditionRule.h"
#include "Lib/Core/Config.h"

namespace qd {

static Error NoRule(std::string_view text, std::string_view expected) {
    return Error("a condition has '" + std::string(text) + "' where " + std::string(expected) + " should be");
}
static double ToNumber(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) throw NoRule(text, "a number");
    return static_cast<float>(number);                  // the tree has such ones
}

ConditionRule::Operand::Operand(std::string_view text) {
    if (text == "alliance") text = "text:/instances.base.BaseAlliance.allianceId?0";
    const size_t colon = text.find(':');
    if (text == "player") mKind = Kind::PLAYER;
    else if (text.size() >= 2 && text.front() == '\'' && text.back() == '\'') {
        mKind = Kind::QUOTED;
        mText = text.substr(1, text.size() - 2);
    } else if (colon == text.npos) {
        mKind = Kind::NUMBER;
        mNumber = ToNumber(text);
    } else {
        static constexpr std::pair<std::string_view, Kind> KINDS[] = {{"int", Kind::INT}, {"dec", Kind::DECIMAL}, {"text", Kind::TEXT}, {"node", Kind::NODE}};
        const auto* kind = std::ranges::find(KINDS, text.substr(0, colon), &std::pair<std::string_view, Kind>::first);
        if (kind == std::end(KINDS)) throw NoRule(text, "a value");
        mKind = kind->second;
        const size_t mark = text.find('?');
        mPath = ContextPath(text.substr(colon + 1, mark == text.npos ? mark : mark - colon - 1));
        mMayBeMissing = mark != text.npos;
        if (!mMayBeMissing) return;
        if (IsText()) mText = text.substr(mark + 1);
        else mNumber = ToNumber(text.substr(mark + 1));
    }
}
bool ConditionRule::Operand::Exists(const Context& context) const {
    double number;
    std::string text;
    return mKind == Kind::NODE ? context.Exists(mPath) != nullptr : IsText() ? Read(context, text) : Read(context, number);
}
bool ConditionRule::Operand::Read(const Context& context, double& value) const {
    value = mNumber;
    int whole;
    float decimal;
    if (mKind == Kind::INT && context.TryGetValue(mPath, whole)) value = whole;
    else if (mKind == Kind::DECIMAL && context.TryGetValue(mPath, decimal)) value = decimal;
    else return mMayBeMissing || mKind == Kind::NUMBER;
    return true;
}
bool ConditionRule::Operand::Read(const Context& context, std::string& value) const {
    if (mKind == Kind::TEXT && context.TryGetValue(mPath, value)) return true;
    value = mKind == Kind::PLAYER ? Config::Inst().USER_ID : mText;
    return mMayBeMissing || mKind != Kind::TEXT;
}

static bool Compare(const auto& left, std::string_view comparison, const auto& right) {
    if (comparison == "==") return left == right;
    if (comparison == "!=") return left != right;
    if (comparison == "<") return left < right;
    if (comparison == "<=") return left <= right;
    if (comparison == ">") return left > right;
    return left >= right;
}
std::optional<bool> ConditionRule::Term::Test(const Context& context) const {
    const Operand& left = Operands[0];
    if (Comparison.empty()) return left.Exists(context) ? std::optional(true) : std::nullopt;
    if (left.IsText()) {
        std::string first, second;
        if (!left.Read(context, first) || !Operands[1].Read(context, second)) return {};
        return Comparison == "has" ? first.find(second) != first.npos : Compare(first, Comparison, second);
    }
    double first, second, added = 0;
    if (!left.Read(context, first) || (Operands.size() > 2 && !Operands[2].Read(context, added)) || !Operands[1].Read(context, second)) return {};
    return Compare(first + added, Comparison, second);
}

ConditionRule::ConditionRule(std::string_view text) {
    static constexpr std::string_view COMPARISONS[] = {"==", "!=", "<", "<=", ">", ">=", "has"};
    const auto next = [&text] {
        const std::string_view word = text.substr(0, text.find(' '));
        text.remove_prefix(std::min(word.size() + 1, text.size()));
        return word;
    };
    for (std::string_view word = "&"; !word.empty(); ) {
        if (word != "&" && word != "|") throw NoRule(word, "& or |");
        if (word == "|") mTerms.back().EndsGroup = true;
        Term& term = mTerms.emplace_back();
        term.Operands.emplace_back(next());
        word = next();
        std::optional<Operand> added;
        if (word == "+") {
            added.emplace(next());
            word = next();
        }
        const auto* comparison = std::ranges::find(COMPARISONS, word);
        if (comparison != std::end(COMPARISONS)) {
            term.Comparison = *comparison;
            term.Operands.emplace_back(next());
            if (term.Operands[0].IsText() != term.Operands[1].IsText()) throw NoRule(word, "two values of one kind");
            if (added) term.Operands.push_back(std::move(*added));
            word = next();
        } else if (added) throw NoRule(word, "a comparison");
    }
    mTerms.back().EndsGroup = true;
}

bool ConditionRule::Holds(const Context& context) const {
    bool holds = true;                                  // the alternative so far
    for (const Term& term : mTerms) {
        if (holds) {
            const std::optional<bool> result = term.Test(context);
            if (!result) return false;
            holds = *result;
        }
        if (!term.EndsGroup) continue;
        if (holds) return true;
        holds = true;
    }
    return false;
}

std::string ConditionRule::Binds() const {
    std::string binds;
    for (const Term& term : mTerms)
        for (const Operand& operand : term.Operands) {
            const std::string place = "[" + std::string(operand.Path()) + "]";
            if (place != "[]" && binds.find(place) == binds.npos) binds += place;
        }
    return binds;
}

}  // namespace qd
