/*
 * Checks how texts become the arguments of a method call. One test calls methods of Library
 * through Function and looks at what arrived; the other converts single texts with Casts::Cast,
 * through Said, which turns a refusal into a mark that fits in a table.
 */
#include "Lib/Core/Process/Function.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// Both is NextFrame and Sleep combined, 1 | 2 = 3, so a text that lists the two names comes back
// as Both.
enum class Waiting { None, NextFrame, Sleep, Both = 3 };

struct Library : ZelObject {
    void Take(int number, std::string_view text) { Got = ToText(number) + ":" + std::string(text); }

    void TakeNothing() { Got = "nothing"; }

    std::string Got;
};

TEST(Function, ConvertsTextsToArguments) {
    using Texts = std::vector<std::string_view>;
    auto library = New<Library>();
    constexpr Function take = Function::Make<&Library::Take>();
    // The number may have spaces and a plus sign around it, while a string keeps its spaces.
    // Surplus texts are ignored.
    take.Invoke(*library, Texts{" +7 ", " x ", "never read"});
    EXPECT_EQ(library->Got, "7: x ");
    // Too few texts or an unreadable number throw before the method is entered, so Got keeps its
    // old value.
    for (const Texts& wrong : {Texts{}, Texts{"1"}, Texts{"x", "y"}}) EXPECT_THROW(take.Invoke(*library, wrong), Error);
    EXPECT_EQ(library->Got, "7: x ");
    Function::Make<&Library::TakeNothing>().Invoke(*library, Texts{"any"});
    EXPECT_EQ(library->Got, "nothing");
}

// Only Error counts as a refusal; another exception would escape and fail the test.
template <class T> static std::string Said(std::string_view text) {
    try {
        return ToText(Casts::Cast<T>(text));
    } catch (const Error&) {
        return "!";
    }
}

TEST(Function, ReadsArgumentsOfEachType) {
    // Whole numbers refuse commas, but a float skips those between its digits, so "1,5" is 15. An
    // enum accepts a number without a name, such as 70, if it fits. Color32 reads a hexadecimal
    // number and keeps its last six digits, so "ff" is blue.
    struct {
        std::string (*read)(std::string_view);
        const char *text, *result;
    } rows[] = {
        // clang-format off
        {Said<int>, "42", "42"}, {Said<int>, " -7 ", "-7"}, {Said<int>, "3.0", "!"}, {Said<int>, "1,000", "!"}, {Said<int>, "0x1", "!"},
        {Said<int>, "", "!"}, {Said<int>, "2147483648", "!"}, {Said<int>, "+-1", "!"},
        {Said<float>, "1.5", "1.5"}, {Said<float>, ".5", "0.5"}, {Said<float>, "1e3", "1000"}, {Said<float>, "1,5", "15"}, {Said<float>, "1.2.3", "!"},
        {Said<float>, "", "!"}, {Said<float>, ",5", "!"}, {Said<float>, "1.5,5", "!"}, {Said<float>, "1e39", "!"}, {Said<float>, "nan", "!"},
        {Said<bool>, " TRUE ", "True"}, {Said<bool>, "false", "False"}, {Said<bool>, "1", "!"}, {Said<bool>, "", "!"},
        {Said<Waiting>, " nextframe ", "NextFrame"}, {Said<Waiting>, "2", "Sleep"}, {Said<Waiting>, "70", "70"}, {Said<Waiting>, "NextFrame, Sleep", "Both"},
        {Said<Waiting>, "Never", "!"}, {Said<Waiting>, "", "!"}, {Said<Waiting>, "99999999999", "!"},
        // clang-format on
        {Said<Color32>, "FF8000", "#FF8000FF"},
        {Said<Color32>, "0xff8000", "#FF8000FF"},
        {Said<Color32>, "12FF8000", "#FF8000FF"},
        {Said<Color32>, "ff", "#0000FFFF"},
        {Said<Color32>, "#FF8000", "!"},
        {Said<Color32>, " FF8000", "!"},
        {Said<Color32>, "", "!"},
        {Said<Color32>, "1FF8000FF", "!"},
        {Said<Color>, "ff0000", "#FF0000FF"},
        {Said<Vector2>, " 1.5 , 2 ", "(1.5, 2)"},
        {Said<Vector2>, "1,2,3", "(1, 2)"},
        {Said<Vector2>, "1", "!"},
        {Said<Vector2>, ",1", "!"},
    };

    CapturedLog captured;
    for (const auto& row : rows) EXPECT_EQ(row.read(row.text), row.result) << row.text;
    // Surplus numbers are reported but the first two are used; a single number is reported and
    // refused. The row ",1" is refused without a report.
    EXPECT_EQ(captured.Reports(),
        "GAME.ASSERT: Assertion failed: Expected x,y: 1,2,3\nGAME.ASSERT: Assertion failed: Expected x,y: 1\n");
}

}  // namespace qd
