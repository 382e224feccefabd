#include "LocalServer/LocalServer.h"
#include "Platform/Base/Files.h"
#include "Platform/Http/Transfer.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {

TEST(LocalWebServer, AnswersWebRequestsOfClients) {
    const std::string folder = testing::TempDir() + "qd-web-" + std::to_string(getpid());
    ASSERT_TRUE(WriteFile(folder + "/web/replays/one", "replay") && WriteFile(folder + "/secret", "x"));
    std::string problem;
    const auto server = server::LocalServer::Open({.Folder = folder}, problem);
    ASSERT_TRUE(server) << problem;
    server->Change([](server::ServerOptions& options, server::World&) {
        options.Web["/busy"] = {.Status = 503, .Body = "later"};
    });
    HttpTransfer::SetRootCertificates(server->Certificate());

    using Kind = HttpRequest::Kind;

    const struct {
        Kind Method;
        std::string_view Path;
        int Status;
        std::string_view Part;
    } ROWS[] = {
        {Kind::GET, "?timestamp=5", 200, "ok"},
        {Kind::GET, "/service/status?timestamp=5&tracking_ids=SeCrEt", 200, R"("gatewaySSL":"localhost")"},
        {Kind::GET, "/login/steam", 200, "<title>Sign in</title>"},
        {Kind::GET, "/login/steam/ok", 200, "<title>success:local</title>"},
        {Kind::GET, "/login/steam", 200, "<title>success:local</title>"},  // now the player is known there
        {Kind::GET, "/login/apple", 200, "<title>Sign in</title>"},
        {Kind::GET, "/replays/one", 200, "replay"},
        {Kind::GET, "/replays/two", 404, ""},
        {Kind::GET, "/replays/%2e%2e/%2e%2e/secret", 404, ""},
        {Kind::GET, "/busy", 503, "later"},
        {Kind::POST, "/support/ticket", 200, "LOCAL-1"},
        {Kind::POST, "/analytics", 204, ""},
        {Kind::POST, "/elsewhere", 404, ""},
    };

    for (const auto& row : ROWS) {
        const auto transfer = HttpTransfer::Start({.Method = row.Method,
            .Address = server->WebAddress() + std::string(row.Path),
            .Body = "{\"email\":\"SeCrEt\"}"});
        ASSERT_TRUE(RunFramesUntil([&] { return transfer->IsDone(); }));
        EXPECT_EQ(transfer->Status(), row.Status) << row.Path;
        EXPECT_NE(transfer->Body().find(row.Part), std::string::npos) << row.Path << ": " << transfer->Body();
    }
    // A browser would warn of the server's own certificate. So pages for browsers are sent without encryption, but
    // nothing else.
    EXPECT_EQ(server->ClientConfiguration().find(server->WebAddress() + "/page"), std::string::npos);
    for (const auto& [path, status] : {std::pair("/page/support", 200), std::pair("/login/steam", 404)}) {
        const auto transfer = HttpTransfer::Start({.Address = server->PageAddress() + path});
        ASSERT_TRUE(RunFramesUntil([&] { return transfer->IsDone(); }));
        EXPECT_EQ(transfer->Status(), status) << path;
    }
    EXPECT_TRUE(server->GetTranscript().Has("> GET /service/status\n"));
    EXPECT_FALSE(server->GetTranscript().Has("SeCrEt"));
    HttpTransfer::SetRootCertificates({});
    server->Close();
}

}  // namespace qd
