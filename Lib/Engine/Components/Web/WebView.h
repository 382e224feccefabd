#pragma once
#include "Lib/Core/Singleton.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Call.h"

namespace qd {

class Label;
class WebPage;

// The bar above a page, with its title and a button that closes both.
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

// The only browser inside the game: a page with a bar above it. It stores no cookies. Main thread; its callbacks may
// load another page or close it.
class WebView : public Singleton<WebView> {
public:
    using TextCall = CallWith<std::string_view>;
    // the result of a sign-in that the player has closed
    static constexpr std::string_view WEBVIEW_CLOSED_STRING = "webview_closed";
    static constexpr std::string_view JAVASCRIPT_GET_DOCUMENT_TITLE = "document.title;";

    enum class Purpose { SIGN_IN, READING };

    WebView();
    // `onLoaded` comes after each page until the next `Load`, `onClosed` once.
    void Load(std::string_view url, Ref<Call> onLoaded, Ref<Call> onClosed, std::string_view title = {},
        Purpose purpose = Purpose::SIGN_IN);
    void Disable();  // closes the page
    void MakeWay();  // Makes room for an alarm that the page would cover: closes the page, unless it is a sign-in.
    bool InUse() const { return mInUse; }
    std::string GetCurrentUrl() const;
    void EvaluateJavascript(std::string_view script, const Ref<TextCall>& onDone) const;
    void PageTitle(const Ref<TextCall>& onDone) const { EvaluateJavascript(JAVASCRIPT_GET_DOCUMENT_TITLE, onDone); }
    void Dispose() override;

private:
    void PlacePage();  // puts the page below the bar, also when the window's size has changed
    void OnBackgroundLoaded(SceneObject* dialog, std::string_view title);
    void OnPageFinished();
    WeakRef<WebPage> mPage;
    WeakRef<WebViewBackgroundDialog> mBackgroundDialog;
    Ref<Call> mOnLoaded, mOnClosed;
    bool mInUse = false;
    Purpose mPurpose = Purpose::SIGN_IN;
};

}  // namespace qd
