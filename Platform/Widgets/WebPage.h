#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

class HttpTransfer;
class WebPageView;

// What is shown of a web page: text with headings and links, written as mark-up for labels.
struct PageText {
    std::string Title, Text;
    std::vector<std::string> Links;  // the addresses of the links; [url=0] in `Text` means the first one
    static PageText Read(std::string_view html, std::string_view address);
};

// Shows the title, text and links of a web page inside the game. It runs no scripts and stores no cookies. A button
// opens the page in the player's browser. Main thread only.
class WebPage : public Component {
    DESCRIBED(WebPage, Component)
    DESCRIBED_END
public:
    void Load(std::string_view address);   // https; http is only allowed for addresses on this machine
    void Follow(const std::string& link);  // loads a link, or opens the player's mail program for "mailto:"
    const std::string& Address() const { return mAddress; }
    void Show();
    void Hide();
    void SetFrame(const Rect& pixels);  // the area on the screen, measured from the top left
    void OpenBrowser();
    // Only answers the script "document.title;", by calling `onDone` at once. Returns false for any other script.
    bool EvaluateScript(std::string_view script, const Ref<CallWith<std::string_view>>& onDone) const;

    Event<> OnPageFinished;  // also raised if loading has failed; the page then says why
    Event<> OnShouldClose;   // raised when the player presses the Back key

protected:
    void OnZelDestroy() override;
private:
    friend class WebPageView;
    void OnLoaded(HttpTransfer& transfer);
    void Display();
    void ShowNote(const std::string& note);
    std::string mAddress;
    PageText mPage;
    Rect mFrame;
    int mLoads = 0;  // counts calls of `Load`, so that late answers to earlier ones can be ignored
    WeakRef<WebPageView> mView;
};

}  // namespace qd
