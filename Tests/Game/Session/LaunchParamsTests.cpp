/*
 * Starts a simulated desktop with a link, lets LaunchParams process it before and during the game,
 * and compares what was logged. A page address opens at once, while a launch command waits for the
 * game. Each row uses a new LaunchParams, so no waiting command passes from one row to the next.
 */
#include "Game/Session/LaunchParams.h"
#include "Platform/Device/Desktop.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

// Links to the game can arrive at any time. Each must be carried out once, when the game is ready. The addresses begin
// with "httpx:", so that no browser opens them during the test.
TEST(LaunchParams, AreExecutedOnceWhenTheGameIsReady) {
    // Link is there from the start, and Manual is pushed between the two phases. Before and InGame
    // are the summaries expected from each phase. If a link has the same key twice, the last one
    // counts, so "launch=browser&launch=alliances" runs alliances.
    const struct {
        const char* Name;
        std::string_view Link, Manual, Before, InGame;
    } ROWS[] = {
        // clang-format off
        {"no parameters", "", "", "", ""},
        {"a page can open before the game is ready", "httpx://news.test/1?token=secret", "", "browser > httpx://news.test/1", ""},
        {"a command waits for the game", "launch=browser&url=httpx://news.test/2", "", "", "browser > httpx://news.test/2"},
        {"a newer command replaces the older one", "launch=alliances&tab=war", "launch=browser&url=httpx://news.test/3", "", "browser > httpx://news.test/3"},
        {"some parts aren't pairs", "new&a=b=c&launch=browser&launch=alliances&", "", "", "alliances"},
        {"capital letters matter", "Launch=alliances", "", "", ""},
        {"the address is missing", "launch=browser", "", "", "browser Could not get url from data"},
        {"the replay is missing", "launch=battlereplay", "", "", "battlereplay Could not get replay from data"},
        {"an unknown command", "launch=moon", "", "", "moon launch command not handled: moon"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        LaunchParams::RecreateSingleton();
        DesktopSettings settings;
        settings.Link = row.Link;
        const auto phone = New<Desktop>(settings);
        CapturedLog log;
        CapturedConsole console;
        const auto process = [&](LaunchParams::When when) {
            log.Clear();
            LaunchParams::Inst().Process(when);
            const std::string lines = log.Lines(), reports = log.Reports();
            // The query of a link can hold a token, so it must not appear in the log. The second
            // row therefore expects its address without "?token=secret".
            EXPECT_EQ(lines.find("secret"), std::string::npos);
            std::string told;
            for (const auto& [before, mark] :
                {std::pair<std::string_view, std::string_view>{"Process Launch Command: ", ""},
                    {"SpawExternalUrl: ", " > "}, {"[WARN] [LaunchParams] ", " "}, {"invalid launch command: ", " "}})
                for (std::string_view line : Split(before.starts_with("invalid") ? reports : lines, '\n'))
                    if (const size_t at = line.find(before); at != line.npos)
                        (told += mark) += line.substr(at + before.size());
            return told;
        };
        EXPECT_EQ(process(LaunchParams::When::BEFORE_GAME), row.Before);
        if (!row.Manual.empty()) LaunchParams::Inst().PushManualLaunchCommand(row.Manual);
        EXPECT_EQ(process(LaunchParams::When::IN_GAME), row.InGame);
        // The same phase runs again and must do nothing, because the command has been used up.
        EXPECT_EQ(process(LaunchParams::When::IN_GAME), "");
    }
}

}  // namespace qd
