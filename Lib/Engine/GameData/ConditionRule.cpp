#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Error ConditionSyntaxError(std::string_view text, std::string_view expected) {
    return Error("a condition has '" + std::string(text) + "' where " + std::string(expected) + " should be");
}

static double ToNumber(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) throw ConditionSyntaxError(text, "a number");
    return static_cast<float>(number);  // Values in the data tree are floats. As doubles, equal numbers could differ.
}

static bool IsQuoted(std::string_view text) { return text.size() >= 2 && text.front() == '\'' && text.back() == '\''; }

static bool IsInBrackets(std::string_view text) { return text.size() > 2 && text.front() == '[' && text.back() == ']'; }

static bool IsTextOperand(std::string_view text) {
    return text == "player" || text.starts_with("text:") || IsQuoted(text);
}

ConditionRule::Operand::Operand(std::string_view text, Kind inBrackets) {
    const size_t colon = text.find(':');
    if (text == "player") mKind = Kind::PLAYER;
    else if (IsQuoted(text)) {
        mKind = Kind::QUOTED;
        mText = text.substr(1, text.size() - 2);
    } else if (IsInBrackets(text)) {
        mKind = inBrackets;
        ReadPath(text.substr(1, text.size() - 2));
    } else if (colon == text.npos) {
        mKind = Kind::NUMBER;
        mNumber = ToNumber(text);
    } else {
        static constexpr std::pair<std::string_view, Kind> KINDS[] = {
            {"int", Kind::INT}, {"dec", Kind::DECIMAL}, {"text", Kind::TEXT}, {"node", Kind::NODE}};
        const auto* kind = std::ranges::find(KINDS, text.substr(0, colon), &std::pair<std::string_view, Kind>::first);
        if (kind == std::end(KINDS)) throw ConditionSyntaxError(text, "a value");
        mKind = kind->second;
        ReadPath(text.substr(colon + 1));
    }
}

void ConditionRule::Operand::ReadPath(std::string_view path) {
    const size_t mark = path.find('?');
    if (path.find_first_of("[]:") < mark) throw ConditionSyntaxError(path, "a path");
    mPath = ContextPath(path.substr(0, mark));
    mMayBeMissing = mark != path.npos;
    if (!mMayBeMissing) return;
    if (IsText() || mKind == Kind::FLAG) mText = path.substr(mark + 1);
    else mNumber = ToNumber(path.substr(mark + 1));
}

std::optional<bool> ConditionRule::Operand::HoldsAlone(const Context& context) const {
    double number;
    std::string text;
    bool isThere;
    if (mKind == Kind::NODE) isThere = context.Exists(mPath) != nullptr;
    else if (IsText() || mKind == Kind::FLAG) isThere = Read(context, text);
    else isThere = Read(context, number);
    if (!isThere) return std::nullopt;
    return mKind != Kind::FLAG || (!text.empty() && text != "0");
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
    const bool isRead = mKind == Kind::TEXT || mKind == Kind::FLAG;
    if (isRead && context.TryGetValue(mPath, value)) return true;
    value = mKind == Kind::PLAYER ? Config::Inst().USER_ID : mText;
    return mMayBeMissing || !isRead;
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
    if (Comparison.empty()) return left.HoldsAlone(context);
    if (left.IsText()) {
        std::string first, second;
        if (!left.Read(context, first) || !Operands[1].Read(context, second)) return {};
        return Comparison == "has" ? first.find(second) != first.npos : Compare(first, Comparison, second);
    }
    double first, second, added = 0;
    if (!left.Read(context, first) || (Operands.size() > 2 && !Operands[2].Read(context, added))
        || !Operands[1].Read(context, second))
        return {};
    return Compare(first + added, Comparison, second);
}

ConditionRule::ConditionRule(std::string_view text) {
    static constexpr std::string_view COMPARISONS[] = {"==", "!=", "<", "<=", ">", ">=", "has"};
    const auto next = [&text] {
        const size_t quoted = text.starts_with('\'') ? text.find('\'', 1) : 0;  // a quoted text may contain spaces
        const std::string_view word = text.substr(0, text.find(' ', std::min(quoted, text.size())));
        text.remove_prefix(std::min(word.size() + 1, text.size()));
        return word;
    };
    using enum Operand::Kind;
    for (std::string_view word = "&"; !word.empty();) {
        if (word != "&" && word != "|") throw ConditionSyntaxError(word, "& or |");
        if (word == "|") mTerms.back().EndsGroup = true;
        Term& term = mTerms.emplace_back();
        const std::string_view left = next();
        word = next();
        const std::string_view added = word == "+" ? next() : std::string_view();
        if (!added.empty()) word = next();
        const auto* comparison = std::ranges::find(COMPARISONS, word);
        if (comparison == std::end(COMPARISONS)) {
            if (!added.empty()) throw ConditionSyntaxError(word, "a comparison");
            if (!IsInBrackets(left) && left.find(':') == left.npos)
                throw ConditionSyntaxError(left, "a value of the tree");
            term.Operands.emplace_back(left, FLAG);
            continue;
        }
        const std::string_view right = next();
        const Operand::Kind inBrackets = *comparison == "has" || IsTextOperand(left) || IsTextOperand(right) ? TEXT
                                                                                                             : DECIMAL;
        term.Comparison = *comparison;
        for (const std::string_view operand : {left, right}) term.Operands.emplace_back(operand, inBrackets);
        if (term.Operands[0].IsText() != term.Operands[1].IsText())
            throw ConditionSyntaxError(word, "two values of one kind");
        if (!added.empty()) term.Operands.emplace_back(added, inBrackets);
        word = next();
    }
    mTerms.back().EndsGroup = true;
    for (const Term& term : mTerms)
        for (const Operand& operand : term.Operands) {
            if (operand.Path().empty()) continue;
            // A condition can ask whether there is a node at a path of the data tree. "_@" before the path means that
            // the condition is checked again when this node is created.
            const std::string place = (operand.IsNode() ? "[_@" : "[") + std::string(operand.Path()) + "]";
            if (mBinds.find(place) == mBinds.npos) mBinds += place;
        }
}

bool ConditionRule::Holds(const Context& context) const {
    bool holds = true;  // whether everything since the last "|" is true so far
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

bool ReadValue(std::shared_ptr<const ConditionRule>& field, const Json& json, Reading& reading) {
    if (!json.is_string()) return Expected("a rule such as \"[count] > 0\"", json, reading);
    try {
        field = std::make_shared<const ConditionRule>(json.get_ref<const std::string&>());
        return true;
    } catch (const std::exception& error) {
        reading.Report(std::string(": ") + error.what(), &json);
        return false;
    }
}

}  // namespace qd
