#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"

namespace qd {

class Label;
class WebPage;

// The bar above a web page, with the page's title and a button that closes the page.
class WebViewBackgroundDialog : public DialogController {
    DESCRIBED(WebViewBackgroundDialog, DialogController)
    FIELD(WeakRef<Label>, m_Title);
    FIELD(WeakRef<SceneObject>, m_LoadingIcon);
    DESCRIBED_END
public:
    void SetTitle(std::string_view title);
    void SetLoadingIconState(bool isShown);
protected:
    void OnDisabled() override;
    void OnZelDestroy() override;
};

// The browser inside the game. It shows one web page with a bar above it, and doesn't store cookies. Callbacks may load
// another page or close the browser. Main thread.
class WebView : public Singleton<WebView> {
public:
    using TextCall = CallWith<std::string_view>;
    // the result of a sign-in if the player closes the page
    static constexpr std::string_view WEBVIEW_CLOSED_STRING = "webview_closed";
    static constexpr std::string_view JAVASCRIPT_GET_DOCUMENT_TITLE = "document.title;";

    enum class Purpose { SIGN_IN, READING };

    WebView();
    // `onLoaded` is called for each page that loads, until the next call of `Load`. `onClosed` is called once.
    void Load(std::string_view url, Ref<Call> onLoaded, Ref<Call> onClosed, std::string_view title = {},
        Purpose purpose = Purpose::SIGN_IN);
    void Disable();        // closes the page
    void CloseForAlarm();  // closes the page so that the player sees an alarm; a sign-in stays open
    bool InUse() const { return mInUse; }
    std::string GetCurrentUrl() const;
    void EvaluateJavascript(std::string_view script, const Ref<TextCall>& onDone) const;
    void PageTitle(const Ref<TextCall>& onDone) const { EvaluateJavascript(JAVASCRIPT_GET_DOCUMENT_TITLE, onDone); }
    void Dispose() override;

private:
    void PlacePage();  // moves the page below the bar, and fits it to the size of the window
    void OnBackgroundLoaded(SceneObject* dialog, std::string_view title);
    void OnPageFinished();
    WeakRef<WebPage> mPage;
    WeakRef<WebViewBackgroundDialog> mBackgroundDialog;
    Ref<Call> mOnLoaded, mOnClosed;
    bool mInUse = false;
    Purpose mPurpose = Purpose::SIGN_IN;
};

}  // namespace qd
