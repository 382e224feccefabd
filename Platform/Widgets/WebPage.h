#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

class HttpTransfer;
class WebPageView;

// What a simple view shows of a page: plain text with headings and links, as a label reads it.
struct PageText {
    std::string Title, Text;
    std::vector<std::string> Links;  // addresses; [url=0] in the text is the first one
    static PageText Read(std::string_view html, std::string_view address);
};

// A page of the web inside the game: its title, text and links. It runs no scripts and keeps no cookies; whatever needs
// these opens in the player's own browser, with the button that the page always has. Main thread.
class WebPage : public Component {
    DESCRIBED(WebPage, Component)
    DESCRIBED_END
public:
    void Load(std::string_view address);  // https, or http to this machine
    const std::string& Address() const { return mAddress; }
    void Show();
    void Hide();
    void SetFrame(const Rect& pixels);  // of the screen, from its left top
    void OpenBrowser();
    // Answers "document.title;" and no other script: then it returns false. `onDone` is called before this returns.
    bool EvaluateScript(std::string_view script, const Ref<CallWith<std::string_view>>& onDone) const;

    Event<> OnPageFinished;  // also raised when loading has failed; the page then says why
    Event<> OnShouldClose;   // the player pressed the Back key

protected:
    void OnZelDestroy() override;
private:
    friend class WebPageView;
    void OnLoaded(HttpTransfer& transfer);
    void Display();
    std::string mAddress;
    PageText mPage;
    Rect mFrame;
    int mLoads = 0;  // the number of the last `Load`: answers to earlier ones are dropped
    WeakRef<WebPageView> mView;
};

}  // namespace qd
