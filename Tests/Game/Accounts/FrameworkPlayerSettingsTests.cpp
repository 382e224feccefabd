#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Accounts.h"
#include "Tests/Game/Comms/ScriptedGateway.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {

TEST(FrameworkPlayerSettings, SavesUnknownSettingsUnchanged) {
    ScriptedGateway gateway;
    const auto session = New<SignedIn>(gateway);
    ASSERT_TRUE(session->Enter());
    const auto channel = New<FrameworkGatewayConnection>(*session->Provider);
    const auto settings = New<FrameworkPlayerSettings>();
    const CapturedLog log;
    size_t requests = 0;
    const auto answer = [&](bool success, std::string_view data) {
        settings->SendFrameworkPlayerSettingsRequest();
        EXPECT_EQ(session->TakeSaidText(), "get_settings()\n");
        bool isDone = false;
        struct Ear : ZelObject {
            void OnLoaded() { *IsDone = true; }
            bool* IsDone = nullptr;
        };
        const auto ear = New<Ear>();
        ear->IsDone = &isDone;
        settings->OnLoaded.Add<&Ear::OnLoaded>(ear.Get());
        gateway.AnswerFramework(requests++, success, data);
        EXPECT_TRUE(session->RunUntil([&] { return isDone; }));
    };
    answer(true,
        R"({"email":"ada@example.org","kept":[1,2],"settings":{"news":"TRUE","combat":1.9,"building":2,"resources":null,"mine":{"a":1}}})");
    EXPECT_EQ(doors::Accounts::PlayerSettings(), settings);
    EXPECT_EQ(settings->Email(), "ada@example.org");

    const struct {
        std::string_view Name;
        bool IsOn;
    } ROWS[] = {{"news", true}, {"combat", true}, {"building", false}, {"resources", false}, {"unheard", false}};

    for (const auto& row : ROWS) EXPECT_EQ(settings->GetBoolSetting(row.Name), row.IsOn) << row.Name;

    settings->SetBoolSetting(FrameworkPlayerSettings::BUILDING, true);
    settings->SaveFrameworkPlayerSettings();
    EXPECT_EQ(session->TakeSaidText(),
        R"(set_settings() {"email":"ada@example.org","kept":[1,2],"settings":{"news":"TRUE","combat":1.9,"building":true,"resources":null,"mine":{"a":1}}})"
        "\n");
    ++requests;
    EXPECT_EQ((log.Lines() + log.Reports()).find("ada@"), std::string::npos);

    for (const std::string_view bad : {"", "[1]", R"({"settings":5})"}) {
        answer(true, bad);
        EXPECT_FALSE(settings->IsLoaded()) << bad;
    }
    settings->SaveFrameworkPlayerSettings();
    EXPECT_EQ(session->TakeSaidText(), "");
}

}  // namespace qd
