#include "Platform/Base/MainThread.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/HostNames.h"
#include "Platform/Http/Transfer.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {

TEST(AddressForLog, ContainsNoSecrets) {
    const struct {
        const char* Address;
        const char* Shown;
    } ROWS[] = {
        {"https://user:word@Api.example:8443/a/b?token=12#part", "https://api.example:8443/a/b"},
        {"https://api.example", "https://api.example/"},
        {"market://details?id=7", "market://details/"},
        {"no address, token=12", "(no address)"},
    };

    for (const auto& row : ROWS) EXPECT_EQ(AddressForLog(row.Address), row.Shown);
}

static Ref<HttpTransfer> Finished(HttpRequest request) {
    int calls = 0;
    auto transfer = HttpTransfer::Start(std::move(request), [&](HttpTransfer&) { ++calls; });
    EXPECT_TRUE(RunFramesUntil([&] { return calls != 0; }));
    MainThread::RunPosted();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(transfer->IsDone());
    return transfer;
}

TEST(Http, ReportsItsEndOnceWithTheReason) {
    using Certificate = TlsServer::Certificate;
    HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());

    const struct {
        const char* Path;
        Certificate Shown;
        int Status;
        const char* Error;
    } ROWS[] = {
        {"/echo", Certificate::GOOD, 200, ""},
        {"/redirect/echo", Certificate::GOOD, 200, ""},
        {"/status/404", Certificate::GOOD, 404, "HTTP status 404"},
        {"/silent", Certificate::GOOD, 0, "timed out"},
        {"/endless", Certificate::GOOD, 200, "the answer is longer than 100000 bytes"},
        {"/reset", Certificate::GOOD, -1, "reset"},
        {"/echo", Certificate::WRONG_HOST, 0, "subject name"},
        {"/echo", Certificate::EXPIRED, 0, "certificate has expired"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(std::string(row.Path) + " " + row.Error);
        HttpsServer server(row.Shown);
        HttpRequest request{.Address = server.Url(row.Path), .MaxBytes = 100'000};
        if (row.Path == std::string_view("/silent")) request.TimeoutSeconds = 0.2;
        const auto transfer = Finished(request);
        // If the connection is cut, the status may be missing.
        EXPECT_TRUE(transfer->Status() == row.Status || row.Status < 0) << transfer->Status();
        EXPECT_NE(transfer->Error().find(row.Error), std::string::npos) << transfer->Error();
        EXPECT_EQ(transfer->Error().empty(), row.Error[0] == '\0') << transfer->Error();
        EXPECT_EQ(transfer->Body() == "sorry", row.Status == 404);
    }
}

TEST(Http, SendsPathHeadersAndBody) {
    HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
    HttpsServer server;
    const auto transfer = Finished(
        {HttpRequest::Kind::POST, server.Url("/a?b=c"), {{"X-One", "1"}, {"X-Empty", ""}}, std::string("body\0x", 6)});
    const std::string& sent = transfer->Body();
    EXPECT_TRUE(sent.starts_with("POST /a?b=c HTTP/1.1\r\n")) << sent;
    EXPECT_NE(sent.find("\r\nX-One: 1\r\nX-Empty:\r\n"), sent.npos) << sent;
    EXPECT_TRUE(sent.ends_with(std::string("\r\n\r\nbody\0x", 10))) << sent;
}

TEST(Http, RefusesUnsafeAddressesAndHeaders) {
    const struct {
        const char* Address;
        const char* Header;
        const char* Error;
    } ROWS[] = {
        {"http://example.org/a?token=1", "1", "only https is allowed: http://example.org/a"},
        {"http://127.0.0.1.example.org/", "1", "only https is allowed: http://127.0.0.1.example.org/"},
        {"file:///etc/passwd", "1", "not an absolute address"},
        {"https://localhost/", "1\r\nX-Other: 2", "a header has more than one line: X-One"},
        {"", "1", "not an absolute address"},
    };

    for (const auto& row : ROWS)
        EXPECT_EQ(Finished({.Address = row.Address, .Headers = {{"X-One", row.Header}}})->Error(), row.Error);
}

TEST(HostNames, AreResolvedInTheBackground) {
    std::string answer;
    ResolveHostName("localhost",
        [&](auto addresses, auto problem) { answer = problem.empty() ? "found " + addresses.at(0) : "none"; });
    EXPECT_EQ(answer, "");
    EXPECT_TRUE(RunFramesUntil([&] { return !answer.empty(); }));
    EXPECT_TRUE(answer == "found 127.0.0.1" || answer == "found ::1") << answer;
    answer.clear();
    ResolveHostName("no-such-host.invalid",
        [&](auto addresses, auto problem) { answer = addresses.empty() && !problem.empty() ? "none" : "?"; });
    EXPECT_TRUE(RunFramesUntil([&] { return !answer.empty(); }));
    EXPECT_EQ(answer, "none");
}

}  // namespace qd
