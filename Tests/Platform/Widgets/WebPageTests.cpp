#include "Platform/Base/TypeInfo.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Widgets/WebPage.h"
#include "Tests/Support/HttpsServer.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

TEST(WebPage, ExtractsTitleTextAndLinks) {
    const struct {
        std::string_view Html, Title, Text;
        std::vector<std::string> Links = {};
    } ROWS[] = {
        {"<!doctype html><html><head><title>News &amp; more</title><style>p{}</style></head><body><h1>Season  7</h1><p>It\n begins.</p><p>Soon</body>",
            "News & more", "[b]Season 7[/b]\nIt begins.\n\nSoon"},
        // clang-format off
        {"<title>{\"token\": [1]} &lt;</title>", "{\"token\": [1]} <", ""},
        {"a<script>if (1 < 2) '</b>'</script>b<!-- <p> -->c", "", "abc"},
        {"<ul><li>one<li><b>two</b></ul>three", "", "• one\n• [b]two[/b]\n\nthree"},
        {"[b]no mark-up[/b] &lt;b&gt; &#65;&#x42; &bogus; 5 & 6", "", "&#91;b&#93;no mark-up&#91;/b&#93; &#60;b&#62; AB &bogus; 5 & 6"},
        // clang-format on
        {"<a href='/x?y=1'>A</a> <A HREF=\"https://other.example/\">B</A> <a href=c>C</a> <a href='javascript:x()'>D</a> <a href=#e>E</a>",
            "", "[url=0]<u>A</u>[/url] [url=1]<u>B</u>[/url] [url=2]<u>C</u>[/url] D E",
            {"https://site.example/x?y=1", "https://other.example/", "https://site.example/a/c"}},
        {"<a href='/x?y=1&amp;z=2'>A</a> <a href='Mailto:a@b.example?subject=c&amp;body=d'>B</a>", "",
            "[url=0]<u>A</u>[/url] [url=1]<u>B</u>[/url]",
            {"https://site.example/x?y=1&z=2", "mailto:a@b.example?subject=c&body=d"}},
        {"<", "", ""},
        {"<a href=", "", ""},
        {"&#xFFFFFFFF;&#0;", "", "&#xFFFFFFFF;&#0;"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Html);
        const PageText page = PageText::Read(row.Html, "https://site.example/a/b?q=/");
        EXPECT_EQ(page.Title, row.Title);
        EXPECT_EQ(page.Text, row.Text);
        EXPECT_EQ(page.Links, row.Links);
    }
}

TEST(WebPage, ReportsTheTitleOfTheLastRequestedPage) {
    struct Ear : ZelObject {
        void Finish() { ++Finished; }

        void Hear(std::string_view text) { Title = text; }

        int Finished = 0;
        std::string Title;
    };

    InterfaceStage stage;
    HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
    HttpsServer server("<title>done: 17</title>hello");
    auto& page = New<SceneObject>("Game")->Add<WebPage>();
    const auto ear = New<Ear>();
    page.OnPageFinished.Add<&Ear::Finish>(ear.Get());
    page.Load(server.Url("/status/404"));  // the answer to this request must be ignored, since another one follows
    page.Load(server.Url("/body"));
    EXPECT_TRUE(RunFramesUntil([&] { return ear->Finished > 0; }));
    EXPECT_TRUE(page.EvaluateScript("document.title;", CallWith<std::string_view>::Make<&Ear::Hear>(ear.Get())));
    EXPECT_EQ(ear->Title, "done: 17");
    EXPECT_FALSE(page.EvaluateScript("location.reload()", nullptr));
    const std::string programs = getenv("PATH");
    setenv("PATH", "", 1);  // so that no mail program opens during the test
    page.Follow("mailto:help@site.example?subject=Kettle");
    setenv("PATH", programs.c_str(), 1);
    EXPECT_EQ(page.Address(), server.Url("/body")) << "an e-mail address isn't a page";
    page.Object().DestroyNow();
}

}  // namespace qd
