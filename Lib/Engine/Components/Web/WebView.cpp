/*
 * Runs the browser page inside the game together with the dialog that forms the bar above it. Load
 * creates or reuses the page and queues the dialog, which arrives later in OnBackgroundLoaded.
 * Either part can be closed first: both ways lead to Disable, which takes down the other part and
 * reports the closing once. The flag mInUse tells late arrivals and repeated calls whether a page
 * is still wanted.
 */
#include "Lib/Engine/Components/Web/WebView.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Http/Address.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/WebPage.h"

namespace qd {

DESCRIBE(WebViewBackgroundDialog)

static constexpr Logger webLog = Log::GetLoggerForClass<WebView>();
constexpr float BAR_HEIGHT = 84;  // in units of the interface

// ---- WebViewBackgroundDialog ----

void WebViewBackgroundDialog::SetTitle(std::string_view title) {
    if (m_Title) m_Title->SetText(title);
}

void WebViewBackgroundDialog::SetLoadingIconState(bool isShown) {
    if (m_LoadingIcon) m_LoadingIcon->SetActive(isShown);
}

// This dialog contains the button that closes the web page. The player couldn't leave the page without it, so hiding
// the dialog closes both.
void WebViewBackgroundDialog::OnDisabled() {
    DialogController::OnDisabled();
    // The reference is weak because the dialog may be destroyed before this call runs.
    ThreadManager::RunInMainThread([self = WeakRef<WebViewBackgroundDialog>(this)] {
        if (self && !self->IsDisposed()) self->Close();
    });
}

void WebViewBackgroundDialog::OnZelDestroy() {
    DialogController::OnZelDestroy();
    // Covers a dialog that is destroyed in any way. If the browser itself closed it, this call
    // does nothing.
    WebView::Inst().Disable();
}

// ---- WebView ----

WebView::WebView() { InterfaceRoot::OnScreenResized.Add<&WebView::PlacePage>(this); }

void WebView::PlacePage() {
    // The screen may be resized while no page is open.
    if (!mPage) return;
    // Converts the height of the bar to pixels: at 1.6 units per pixel, 84 units are 52.5 pixels,
    // rounded down to 52.
    const float top = std::floor(BAR_HEIGHT / InterfaceRoot::CurrentUnitsPerPixel());
    mPage->SetFrame({0, top, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height()) - top});
}

void WebView::Load(
    std::string_view url, Ref<Call> onLoaded, Ref<Call> onClosed, std::string_view title, Purpose purpose) {
    webLog.Info("Load: ", AddressForLog(url));
    mInUse = true;
    mPurpose = purpose;
    // A second call while a page is open replaces both callbacks, and the earlier `onClosed` is
    // then not called.
    mOnLoaded = std::move(onLoaded);
    mOnClosed = std::move(onClosed);
    // The handlers are added only to a new page, so a page that is reused doesn't report twice.
    if (!mPage) {
        mPage = &New<SceneObject>("WebView")->Add<WebPage>();
        mPage->OnPageFinished.Add<&WebView::OnPageFinished>(this);
        mPage->OnShouldClose.Add<&WebView::Disable>(this);
    }
    PlacePage();
    mPage->Show();
    mPage->Load(url);
    // A bar that is already open just gets the new title and its loading icon back.
    if (mBackgroundDialog) return OnBackgroundLoaded(&mBackgroundDialog->Object(), title);
    // A dialog with this tag exists already, so a second one isn't queued.
    if (UIManager::Inst().DialogPackageWithTagExists("WebViewBackgroundDialog")) return;
    UIManager::Inst().QueueDialog("WebViewBackgroundDialog", "UIAssets/templates/UI/WebViewBackgroundDialog.template",
        DialogLoadCall::Make<&WebView::OnBackgroundLoaded>(this, title), 1, 1);
}

void WebView::OnBackgroundLoaded(SceneObject* dialog, std::string_view title) {
    auto* background = dialog ? dialog->Get<WebViewBackgroundDialog>() : nullptr;
    if (!background) {  // The dialog couldn't be loaded, or all dialogs have been closed.
        if (mInUse)
            webLog.Remote("WebView.SetBackgroundDiaog.Error Controller not found", "The page has no bar to close it");
        // Without the bar the player has no button to leave the page, so the page is closed too.
        return Disable();
    }
    if (!mInUse) return background->Close();  // the page was closed meanwhile
    mBackgroundDialog = background;
    background->SetTitle(title);
    background->SetLoadingIconState(true);
}

void WebView::OnPageFinished() {
    if (mBackgroundDialog) mBackgroundDialog->SetLoadingIconState(false);
    // The local reference keeps the call alive if it loads another page or closes the browser,
    // both of which replace the member. The member isn't cleared, as later pages report as well.
    if (const Ref<Call> onLoaded = mOnLoaded) onLoaded->Process();
}

void WebView::Disable() {
    if (!std::exchange(mInUse, false)) return;  // closing the dialog calls this function again
    webLog.Info("Disable");
    // The members are emptied before the objects are closed, so calls that come back from them
    // find nothing left to close.
    if (mPage) std::exchange(mPage, nullptr)->Object().Destroy();
    if (mBackgroundDialog) std::exchange(mBackgroundDialog, nullptr)->Close();
    mOnLoaded = nullptr;
    // This comes last, when the browser is fully reset, so the callback may call Load at once.
    if (const Ref<Call> onClosed = std::exchange(mOnClosed, nullptr)) onClosed->Process();
}

void WebView::CloseForAlarm() {
    if (mPurpose == Purpose::READING) Disable();
}

void WebView::Dispose() {
    // It must be dropped before Disable, which would otherwise call it.
    mOnClosed = nullptr;  // this callback belongs to the game session that has ended
    Disable();
    Singleton::Dispose();
}

std::string WebView::GetCurrentUrl() const { return mPage ? mPage->Address() : ""; }

void WebView::EvaluateJavascript(std::string_view script, const Ref<TextCall>& onDone) const {
    webLog.Info("JS Inject: ", script);
    // If there is no page, the callback gets an empty text, so the caller isn't left waiting.
    if (mPage) webLog.Info("JS Eval ResultCode: ", mPage->EvaluateScript(script, onDone));
    else if (onDone) onDone->Process({});
}

}  // namespace qd
