#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// A condition as a text, taken apart once:
//
//     int:escort.state == 3 & text:battle.state != 'none' | int:cur + 10 < int:max
//
// "|" parts alternatives, each of which is terms joined by "&"; they are read in order until the result is known. A value that is
// read but missing makes the whole condition false. Operands are
//
//     int:path dec:path text:path      a value of the tree; with "?0" behind it, 0 where it is missing
//     node:path                        a container, only to be there; a term may be such a single operand
//     3 0.5 'none' player alliance     a number, a text, the ids of the player and of their alliance
class ConditionRule {
public:
    explicit ConditionRule(std::string_view text);      // throws when it isn't one
    bool Holds(const Context& context) const;
    std::string Binds() const;                          // "[escort.state][battle.state]"
private:
    class Operand {
    public:
        explicit Operand(std::string_view text);
        bool IsText() const { return mKind == Kind::TEXT || mKind == Kind::PLAYER || mKind == Kind::QUOTED; }
        bool Exists(const Context& context) const;
        [[nodiscard]] bool Read(const Context& context, double& value) const;
        [[nodiscard]] bool Read(const Context& context, std::string& value) const;
        std::string_view Path() const { return mPath.Text(); }
    private:
        enum class Kind : uint8_t { INT, DECIMAL, TEXT, NODE, NUMBER, QUOTED, PLAYER };
        Kind mKind;
        bool mMayBeMissing = false;
        double mNumber = 0;                             // a constant, or what stands for a missing value
        std::string mText;
        ContextPath mPath{""};
    };
    struct Term {
        std::vector<Operand> Operands;                  // left and right, and what is added to the left
        std::string_view Comparison;
        bool EndsGroup = false;
        std::optional<bool> Test(const Context& context) const;         // nothing: a value is missing
    };
    std::vector<Term> mTerms;
};

}  // namespace qd
