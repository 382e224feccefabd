#include "Lib/Core/Config.h"
#include "Lib/Core/WebService.h"
#include "Platform/Base/Disposable.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/HttpsServer.h"
#include <gtest/gtest.h>

namespace qd {

using Request = WebService::Request;

struct Caller : Disposable {
    void OnSuccess(const Request& request) {
        Heard += "success " + request.Id + " ";
        Picture = request.Picture;
    }

    void OnFailure(const Request& request) {
        Heard += "failure " + request.Id + " ";
        if (Throws) throw std::runtime_error("no");
    }

    void OnAddress(std::string_view address) { Heard += address.empty() ? "nothing " : "address "; }

    Request Load(std::string_view id, const std::string& url) {
        return WebService::Load(id, url, CallWith<const Request&>::Make<&Caller::OnSuccess>(this),
            CallWith<const Request&>::Make<&Caller::OnFailure>(this));
    }

    std::string Heard;
    Image Picture;
    bool Throws = false;
};

struct WebServiceTest : testing::Test {
    WebServiceTest() { HttpTransfer::SetRootCertificates(TlsServer::RootCertificate()); }

    // Runs frames until all transfers are complete, and two frames more.
    void Finish(std::vector<Ref<HttpTransfer>> transfers) {
        EXPECT_TRUE(
            RunFramesUntil([&] { return std::ranges::all_of(transfers, [](const auto& t) { return t->IsDone(); }); }));
        int frames = 0;
        RunFramesUntil([&] { return ++frames > 2; });
    }

    CapturedLog Log;
    HttpsServer Server;
    Ref<Caller> Asker = New<Caller>();
};

TEST_F(WebServiceTest, CallsEachCallbackOnce) {
    Finish({Asker->Load("0", Server.Url("/a?token=secret")).Transfer});
    Finish({Asker->Load("0", Server.Url("/status/500?token=secret")).Transfer});
    EXPECT_EQ(Asker->Heard, "success 0 failure 0 ");
    EXPECT_EQ(Log.Lines(),
        "[ERROR] [WebService] Could not download from " + Server.Url("/status/500")
            + " with id: 0, is Done: True, bytes downloaded: 5 | ERROR: HTTP status 500\n");

    Asker->Throws = true;  // a callback that throws must not be called again
    Finish({Asker->Load("1", "https://").Transfer});
    EXPECT_EQ(Asker->Heard, "success 0 failure 0 failure 1 ");

    const Request late = Asker->Load("2", Server.Url("/a"));
    Asker->Dispose();
    Finish({late.Transfer});
    EXPECT_EQ(Asker->Heard, "success 0 failure 0 failure 1 ");
}

TEST_F(WebServiceTest, LoadsPictures) {
    HttpsServer pictures(WritePng(StandInImage()));
    auto load = [&](const char* id, const std::string& url) {
        WebService::LoadTexture(id, url, CallWith<const Request&>::Make<&Caller::OnSuccess>(Asker.Get()),
            CallWith<const Request&>::Make<&Caller::OnFailure>(Asker.Get()));
        EXPECT_TRUE(RunFramesUntil([&] { return Asker->Heard.ends_with(std::string(id) + " "); }));
    };
    load("good", pictures.Url("/body"));
    EXPECT_EQ(Asker->Picture, StandInImage());
    load("broken", Server.Url("/text"));
    EXPECT_EQ(Asker->Heard, "success good failure broken ");
}

TEST_F(WebServiceTest, PostsJsonAndForms) {
    const auto json = WebService::Post(
        Server.Url("/json?token=secret"), "{}", {{"content-type", "text/plain"}, {"app-secret", "secret"}});
    const auto form = WebService::PostForm(Server.Url("/form"), {{"a b", "1&2=3"}, {"c", "ü"}});
    Finish({json, form});
    EXPECT_NE(json->Body().find("\r\nContent-Type: application/json\r\n"), std::string::npos);
    EXPECT_EQ(json->Body().find("text/plain"), std::string::npos);
    EXPECT_TRUE(json->Body().ends_with("\r\n\r\n{}"));
    EXPECT_TRUE(form->Body().ends_with("\r\n\r\na%20b=1%262%3D3&c=%C3%BC"));
    EXPECT_EQ(Log.Lines().find("secret"), std::string::npos);
    EXPECT_NE(Log.Lines().find("[INFO] [WebService] WebService POST success, url: " + Server.Url("/form")),
        std::string::npos);
}

TEST_F(WebServiceTest, ResolvesHostNamesAndReportsUnknownOnes) {
    auto resolved = [&](const char* host) {
        WebService::ResolveOneFromHostname(host, CallWith<std::string_view>::Make<&Caller::OnAddress>(Asker.Get()));
    };
    resolved("localhost");
    EXPECT_TRUE(RunFramesUntil([&] { return Asker->Heard == "address "; }));
    resolved("no-such-host.invalid");
    EXPECT_TRUE(RunFramesUntil([&] { return Asker->Heard == "address nothing "; }));

    Log.Clear();
    Config::Inst().DNS_TEST_HOSTS = {"localhost", "no-such-host.invalid"};
    WebService::RunDNSTest();
    WebService::RunDNSTest();  // has no effect while the first test is running
    const std::string key =
        "Info.WebServices.DNSResolverTest Failed to resolve 1/2 hostnames: 1 hostnames failed test\n";
    EXPECT_TRUE(RunFramesUntil([&] { return Log.Reports().ends_with(key); })) << Log.Reports();
    Config::RecreateSingleton();
}

TEST_F(WebServiceTest, AddsParametersToAddresses) {
    EXPECT_EQ(WebService::BuildUrlWithGetParams("https://a.example/b", {}), "https://a.example/b");
    EXPECT_EQ(WebService::BuildUrlWithGetParams("https://a.example/b", {{"c", "1"}, {"d", "2"}}),
        "https://a.example/b?c=1&d=2");
    EXPECT_TRUE(Log.Lines().ends_with("result: https://a.example/b\n"));
}

}  // namespace qd
