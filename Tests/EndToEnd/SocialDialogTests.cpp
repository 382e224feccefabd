// Tests what players write, and what they read about each other.
#include "Game/Doors/Popups.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/InputField.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// Waits until the field contains the text. "-" means that there is no such field.
void ExpectField(GameRun& game, const std::string& name, std::string_view expected) {
    const auto text = [&]() -> std::string {
        const SceneObject* field = InterfaceStage::Find(name);
        return field ? field->Get<InputField>()->GetValue() : "-";
    };
    EXPECT_TRUE(game.RunUntil([&] { return text() == expected; }, 5)) << name << " holds: " << text();
}

}  // namespace

// While a dialog about people is open, another player removes this one, lowers the rank, is faster or doesn't answer.
// The player must read what is true, and nothing else. Texts that were begun must stay.
TEST(SocialDialogs, ShowWhatOthersHaveChangedMeanwhile) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("name Ada; other name Ben; bridge 3; lead-alliance; reload; wait 2; close");
    const struct {
        const char *Name, *Steps, *Silence, *Then, *Field, *Text;
    } ROWS[] = {
        {"somebody else was quicker",
            "alliance notices; wait 1; tap EditBoard; enter LongInput Mine; notices Theirs; tap Answers/Confirm", "",
            "reads Somebody else has just changed the notices; tap OK; wait 1; tap EditBoard", "LongInput", "Mine"},
        {"no answer to notices",
            "alliance notices; wait 1; tap EditBoard; enter LongInput  too; unanswered alli; tap Answers/Confirm",
            "No answer yet", "tap EditBoard", "LongInput", "Theirs too"},
        {"the Back key, while notices are written",
            "alliance notices; wait 1; tap EditBoard; enter LongInput  three; key 27; wait 1; lacks Cancel", "",
            "tap EditBoard", "LongInput", "Theirs three"},
        {"no answer to an announcement",
            "alliance notices; wait 1; tap EditAnnouncement; enter Input Soup; unanswered alli; tap Answers/Confirm",
            "No answer yet", "tap EditAnnouncement", "Input", "Soup"},
        {"an announcement in capitals",
            "alliance notices; wait 1; tap EditAnnouncement; enter Input CANCEL; tap Answers/Confirm; still CANCEL", "",
            "tap EditAnnouncement", "Input", "CANCEL"},
        {"no answer to a description",
            "alliance overview; wait 1; tap Edit; enter Changes/Text  Well.; unanswered alli; tap Answers/Accept",
            "No answer yet", "tap Edit", "Changes/Text", "We whistle while we build. Well."},
        {"a refused new name",
            "alliance overview; wait 1; tap Edit; enter NameField Kettles; wait 2; unanswered alli; tap Answers/Accept;"
            "wait 1; tap Buttons/Confirm; tell-player v,16,an,0; reads is taken; tap OK; unanswered nothing; enter Changes/Text  Softly.",
            "", "close; alliance overview; wait 1; tap Edit", "Changes/Text", "We whistle while we build. Softly."},
        {"a lower rank, while notices are written",
            "alliance notices; wait 1; tap EditBoard; enter LongInput , and soup; alliance-rank 2; wait 1; tap Answers/Confirm",
            "",
            "reads Your rank in the alliance; lacks changed the notices; tap OK; alliance-rank 0; wait 1; tap EditBoard",
            "LongInput", "Theirs, and soup"},
        {"a lower rank, while peace is offered",
            "alliance diplomacy; wait 1; tap Toll Office; wait 1; tap Actions/Neutral; alliance-rank 2; wait 1; tap yes",
            "", "reads Your rank in the alliance; tap OK; alliance-rank 0", "LongInput", "-"},
        {"a lower rank, while somebody is removed",
            "alliance roster; wait 1; tap Jun Okafor; wait 1; tap Actions/Kick; alliance-rank 2; wait 1; tap yes", "",
            "reads Your rank in the alliance; lacks until the war is over; tap OK; alliance-rank 0", "LongInput", "-"},
        {"muted", "say Sector Hello; reads Hello; unanswered chat; say Sector Long words; tell-chat map_100 muted 60",
            "", "reads You can't write; unanswered nothing", "Input", "Long words"},
        {"no answer to a line", "enter Input  again; unanswered chat; tap Bottom/Send", "No answer yet", "wait 1",
            "Input", "Long words again"},
        {"removed, while they write to all",
            "say Alliance Lamps on; reads Lamps on; write We attack at nine; leave-alliance; lacks Lamps on", "",
            "wait 1", "Input", "Long words again"},
        {"nobody opens the door",
            "unanswered conv; person 1002; reads Ben; tap Write; reads Starting the conversation; lacks You have no messages yet",
            "No answer yet", "still You have no messages yet", "LongInput", "-"},
        {"the own request is taken back",
            "person 1002; reads Ben; tap Add friend; reads Cancel request; wait 2; tap Cancel request; reads Add friend",
            "", "lacks Your friend request was declined", "LongInput", "-"},
        {"who has blocked the player is asked",
            "other person 1001; other wait 1; other tap Block; other wait 1; other tap yes; person 1002; reads Ben; tap Add friend;"
            "reads Your friend request was declined; other tap Unblock; other close",
            "", "still Add friend", "LongInput", "-"},
        {"the other one takes theirs back",
            "person 1002; reads Ben; other person 1001; other tap Add friend; reads Accept; reads Ben wants to be your friend;"
            "lacks You have sent a friend; other wait 2; other tap Cancel request; reads Add friend",
            "", "lacks Your friend request was declined", "LongInput", "-"},
    };
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        player.Play(row.Steps);
        if (*row.Silence) {
            game.RunFrames(5);
            player.Play("wait 11");
            player.Play(std::string("reads ") + row.Silence + "; tap OK; unanswered nothing; wait 1");
        }
        player.Play(row.Then);
        ExpectField(game, row.Field, row.Text);
        player.Play("try Cancel; close");
        if (testing::Test::HasFatalFailure()) return;
    }
}

// Texts that were begun are kept for each person, channel and form separately, even until the next session.
TEST(SocialDialogs, KeepUnfinishedTextsForTheirRecipients) {
    GameRun game;
    PlayedSteps player(game);
    player.Play("bridge 3; event-day 3; letters 3; lead-alliance; reload; wait 5; try Not now; close; tap ChatHandle");
    const struct {
        const char *Open, *Field, *Text;
    } ROWS[] = {
        {"tap SectorTab", "Input", "Whoever is near"},
        {"tap AllianceTab", "Input", "We attack at nine"},
        {"people messages; wait 1; tap Oona Brack", "Answer", "Dear Oona"},
        {"people messages; wait 1; tap Pell Hadrin", "Answer", "Dear Pell"},
        {"alliance notices; wait 1; tap EditBoard", "LongInput", "Bring spoons"},
        {"alliance notices; wait 1; tap EditAnnouncement", "Input", "Soup at nine"},
        {"alliance overview; wait 1; tap Edit", "Changes/Text", "We whistle while we build. Loudly"},
        {"support", "Description", "The soup is cold"},
    };
    for (const char* round : {"written", "looked at", "after a new start"}) {
        for (const auto& row : ROWS) {
            SCOPED_TRACE(fmt::format("{}: {}", round, row.Open));
            player.Play(row.Open);
            if (round == std::string_view("written")) {
                ASSERT_TRUE(game.RunUntil([&] { return InterfaceStage::Find(row.Field) != nullptr; }));
                InterfaceStage::Find(row.Field)->Get<InputField>()->SetValue(row.Text);
            }
            ExpectField(game, row.Field, row.Text);
            UIManager::Inst().CloseDialogWithInitData<GenericInputStringPopupInitData>();
            player.Play("close");
            if (testing::Test::HasFatalFailure()) return;
        }
        if (round == std::string_view("looked at"))
            player.Play("cut; tap Connect again; live; wait 5; try Not now; close; tap ChatHandle");
    }
}

}  // namespace qd
