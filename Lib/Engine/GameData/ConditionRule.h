#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

struct Reading;

// A condition that is written as a text. In template files, a path in brackets stands for the value at this place in
// the data tree:
//     [UI.Kick] != 0 & [state] == 'not ready' | [cur] + 10 < [max]
//
// Conditions in code have no brackets, but write the type of the value before the path:
//     int:escort.state == 3 & text:battle.state != 'none'
//
// "|" means "or", and "&" means "and", which is evaluated first. Evaluation goes from left to right and stops when the
// result is known. If it needs a value that is missing, the whole condition is false.
//
// Each side of a comparison is one of these:
//     [path]                           the value at the path: a text if the other side is a text, otherwise a number
//     int:path dec:path text:path      the value at the path: a whole number, a real number or a text
//     3 0.5 'none' player              a number, a text, or the id of the player
//
// A condition can also consist of a single value, without a comparison:
//     [path]                           true if the value is neither 0 nor empty
//     int:path dec:path text:path      true if there is a value of this type at the path
//     node:path                        true if there is a container at the path
//
// "?0" after a path gives the value to use if it is missing: [UI.Kick?0], text:tag?none.
class ConditionRule {
public:
    explicit ConditionRule(std::string_view text);  // throws if the text isn't a condition
    bool Holds(const Context& context) const;
    // Lists the values that the condition reads, such as "[escort.state][battle.state]".
    const std::string& Binds() const { return mBinds; }
private:
    class Operand {
    public:
        enum class Kind : uint8_t { INT, DECIMAL, TEXT, NODE, FLAG, NUMBER, QUOTED, PLAYER };
        Operand(std::string_view text, Kind inBrackets);
        bool IsNode() const { return mKind == Kind::NODE; }
        bool IsText() const { return mKind == Kind::TEXT || mKind == Kind::PLAYER || mKind == Kind::QUOTED; }
        std::optional<bool> HoldsAlone(const Context& context) const;
        [[nodiscard]] bool Read(const Context& context, double& value) const;
        [[nodiscard]] bool Read(const Context& context, std::string& value) const;
        std::string_view Path() const { return mPath.Text(); }
    private:
        void ReadPath(std::string_view path);
        Kind mKind;
        bool mMayBeMissing = false;
        double mNumber = 0;  // a constant, or the value to use if the one at the path is missing
        std::string mText;
        ContextPath mPath{""};
    };
    struct Term {
        // The left and the right side of the comparison. If the left side is a sum, its second part comes last:
        // "a + b < c" gives a, c, b.
        std::vector<Operand> Operands;
        std::string_view Comparison;
        bool EndsGroup = false;
        std::optional<bool> Test(const Context& context) const;  // empty if a value is missing
    };
    std::vector<Term> mTerms;
    std::string mBinds;
};

// Copies of a template share the condition, so its text is parsed only once.
bool ReadValue(std::shared_ptr<const ConditionRule>& field, const Json& json, Reading& reading);

}  // namespace qd
