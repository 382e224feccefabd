/*
 * Opens pages from a local HTTPS server in the WebView and checks what its caller hears when they
 * load, close or lose the connection. The fixture rebuilds the singletons, gives the UIManager a
 * fullscreen queue for the page's dialog and installs the server's root certificate. Asker
 * collects the callbacks in one string, so a test compares their order as well as their number.
 */
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Workers.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Widgets/Theme.h"
#include "Tests/Support/HttpsServer.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

class WebViewTest : public testing::Test {
protected:
    struct Asker : ZelObject {
        // The title comes through a second callback, so "loaded" is noted in OnTitle and not here.
        void OnLoaded() { WebView::Inst().PageTitle(WebView::TextCall::Make<&Asker::OnTitle>(this)); }

        void OnTitle(std::string_view title) {
            Heard += "loaded " + std::string(title) + ", ";
            if (title == "done") WebView::Inst().Disable();  // as a sign-in does when it is complete
        }

        void OnClosed() { Heard += "closed, "; }

        std::string Heard;
    };

    WebViewTest() {
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        UIManager::RecreateSingleton();
        // Has to follow the recreation of Config, which would otherwise replace the instance that
        // holds this flag.
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        Context::Init();
        Assets::SetFolder("Content");
        Theme::Forget();
        DataManager::Inst().Init("Content");
        UIManager::Inst().AddQueue(
            New<DialogQueue>(1, *New<SceneObject>("Layer", mStage.Root.Get()), DialogQueue::IsFullscreen));
        UIManager::Inst().Init(mStage.Root, New<DialogRegistration>());
        UIManager::Inst().OnGameReady();
        HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
    }

    // The WebView goes first, while the UIManager that holds its dialog still exists.
    ~WebViewTest() override {
        WebView::RecreateSingleton();
        UIManager::Inst().OnDisconnect();
        UIManager::RecreateSingleton();
        Assets::SetFolder("");
        Theme::Forget();
        Template::ForgetAll();
    }

    void Open(const HttpsServer& server) {
        WebView::Inst().Load(server.Url("/body"), Call::Make<&Asker::OnLoaded>(mAsker.Get()),
            Call::Make<&Asker::OnClosed>(mAsker.Get()), "News");
    }

    // The condition is tested after the data update and the frame, so it sees their results.
    // Returns whether it was met.
    bool RunUntil(const std::function<bool()>& isDone) {
        return RunFramesUntil([&] {
            DataManager::Inst().Update();
            mStage.Frame();
            return isDone();
        });
    }

    WebViewBackgroundDialog* Bar() { return UIManager::Inst().GetOpenDialogOfType<WebViewBackgroundDialog>(); }

    InterfaceStage mStage;
    Ref<Asker> mAsker = New<Asker>();
};

TEST_F(WebViewTest, ShowsAPageUntilItIsClosed) {
    HttpsServer server("<title>News</title>Hello"), signIn("<title>done</title>");
    Open(server);
    EXPECT_TRUE(RunUntil([&] { return Bar() && !mAsker->Heard.empty(); }));
    EXPECT_TRUE(WebView::Inst().InUse());
    mStage.Tap({484, 359});  // the button that closes the page
    EXPECT_TRUE(RunUntil([&] { return !Bar(); }));
    EXPECT_EQ(mAsker->Heard, "loaded News, closed, ");
    EXPECT_FALSE(WebView::Inst().InUse());

    mAsker->Heard.clear();
    Open(signIn);
    // This page's title is "done", so Asker disables the view itself without a tap. The view is
    // released and its dialog closed in separate waits, as the two need not happen in the same
    // frame.
    EXPECT_TRUE(RunUntil([&] { return !WebView::Inst().InUse(); }));
    EXPECT_TRUE(RunUntil([&] { return !Bar(); }));
    EXPECT_EQ(mAsker->Heard, "loaded done, closed, ");
    EXPECT_FALSE(mStage.Scene.Find("WebPage(Clone)"));
}

TEST_F(WebViewTest, ClosesThePageIfTheConnectionIsLostWhileLoading) {
    HttpsServer server("<title>News</title>Hello");
    Open(server);
    ASSERT_FALSE(Bar()) << "it is still being loaded";
    // No frame runs between this call and the checks, so the view must be released and "closed, "
    // told within the call.
    UIManager::Inst().OnDisconnect();
    EXPECT_FALSE(WebView::Inst().InUse()) << "nobody could close it";
    EXPECT_EQ(mAsker->Heard, "closed, ");
}

}  // namespace qd
