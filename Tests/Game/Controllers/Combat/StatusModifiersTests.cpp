/*
 * Checks when StatusModifiers reports its icons and commands and when icons end. ShownIcons
 * records both events as text; the test changes the icons, calls Update with the milliseconds
 * passed, and compares what Take returns. The steps build on each other, so their order matters.
 */
#include "Game/Controllers/Combat/StatusModifiers.h"
#include "Platform/Base/Disposable.h"
#include <gtest/gtest.h>

namespace qd {

// Records what the icons show, as "NAME percent" and "NAME: command".
class ShownIcons : public Disposable {
public:
    explicit ShownIcons(StatusModifiers& icons) {
        icons.OnStatusModifiersUpdate.Add<&ShownIcons::ResponseOnUpdate>(this);
        icons.OnProcessStatusCommand.Add<&ShownIcons::ResponseOnCommand>(this);
    }

    std::string Take() { return std::exchange(mLines, {}); }
private:
    void ResponseOnUpdate(std::string_view name, float part) {
        // Adding 0.5 before the cast rounds to the nearest percent, so a float just below 0.4
        // still gives 40.
        mLines += std::string(name) + " " + ToText(static_cast<int>(part * 100 + 0.5f)) + "; ";
    }

    void ResponseOnCommand(std::string_view name, const StatusModifiers::Parameters& command) {
        mLines += std::string(name) + ":";
        for (const std::string& text : command) mLines += " " + text;
        mLines += "; ";
    }

    std::string mLines;
};

TEST(StatusModifiersTest, ExpireRestartAndAreSwitchedOff) {
    StatusModifiers icons;
    const Ref<ShownIcons> shown = New<ShownIcons>(icons);
    // Set takes seconds but Update takes milliseconds: after 600 ms, 400 of 1000 are left, hence
    // 40 percent.
    EXPECT_TRUE(icons.Set("A", 1));
    EXPECT_TRUE(icons.Set("B", 1));
    EXPECT_TRUE(icons.Set("BUFF", StatusModifiers::NO_TIME));
    EXPECT_TRUE(icons.Set("NOW", 0));
    icons.AddCommand("DOT", 2, 0.5f, false);
    icons.Update(0);
    // Changes must be reported even if no time passes.
    EXPECT_EQ(shown->Take(), "A 100; B 100; BUFF 100; NOW 0; DOT: 2 0.5 False; ");
    icons.Update(600);
    EXPECT_EQ(shown->Take(), "A 40; B 40; BUFF 100; NOW 0; ");
    EXPECT_FALSE(icons.Set("BUFF", 0));  // has no duration that could end
    EXPECT_FALSE(icons.Set("BUFF", 1));
    icons.Update(500);
    EXPECT_EQ(shown->Take(), "A 0; B 0; BUFF 100; ");  // A and B must end in the same step
    icons.Set("BUFF", StatusModifiers::SWITCH_OFF);
    icons.Set("A", 1);
    // A had ended and starts anew, so it now comes after BUFF. Ending it before the next update
    // leaves a single report of 0.
    icons.Set("A", 0);
    icons.Update(10);
    EXPECT_EQ(shown->Take(), "BUFF 0; A 0; ");
    for (const uint32_t pause : {200, 200, 900}) icons.Set("NAMED", StatusModifiers::UNKNOWN_TIME), icons.Update(pause);
    EXPECT_EQ(shown->Take(), "NAMED 100; NAMED 100; NAMED 100; ")
        << "the icon of an effect without a known end must stay full";
    // No Set comes before this update, so the icon is no longer renewed and ends.
    icons.Update(200);
    EXPECT_EQ(shown->Take(), "NAMED 0; ");
}

}  // namespace qd
