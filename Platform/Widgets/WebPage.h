#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

class HttpTransfer;
class WebPageView;

// The part of a web page that is shown: plain text with headings and links, in the form that labels read.
struct PageText {
    std::string Title, Text;
    std::vector<std::string> Links;  // the addresses of the links; [url=0] in the text is the first one
    static PageText Read(std::string_view html, std::string_view address);
};

// Shows a web page inside the game: its title, text and links. It runs no scripts and stores no cookies. Pages that
// need these can be opened in the player's browser, with a button that is always there. Main thread.
class WebPage : public Component {
    DESCRIBED(WebPage, Component)
    DESCRIBED_END
public:
    void Load(std::string_view address);   // https, or http to this machine
    void Follow(const std::string& link);  // loads it, or opens the e-mail program for "mailto:"
    const std::string& Address() const { return mAddress; }
    void Show();
    void Hide();
    void SetFrame(const Rect& pixels);  // the area on the screen, from its left top
    void OpenBrowser();
    // Answers the script "document.title;" only, and returns false for any other one. `onDone` is called before this
    // returns.
    bool EvaluateScript(std::string_view script, const Ref<CallWith<std::string_view>>& onDone) const;

    Event<> OnPageFinished;  // also raised if loading has failed; the page then says why
    Event<> OnShouldClose;   // the player has pressed the Back key

protected:
    void OnZelDestroy() override;
private:
    friend class WebPageView;
    void OnLoaded(HttpTransfer& transfer);
    void Display();
    std::string mAddress;
    PageText mPage;
    Rect mFrame;
    int mLoads = 0;  // the number of the last `Load`, so that answers to earlier ones are ignored
    WeakRef<WebPageView> mView;
};

}  // namespace qd
