#include "Platform/Widgets/WebPage.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Templates/Template.h"
#include "Platform/Text/DisplayCodes.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

constexpr std::string_view MAIL = "mailto:";
constexpr size_t LONGEST_PAGE = 2 << 20, LONGEST_TEXT = 40'000;  // bytes; longer pages and texts are cut off

// ---- Reading a page ----

static std::string Resolved(std::string_view link, std::string_view base) {
    if (EqualIgnoringCase(link.substr(0, MAIL.size()), MAIL)) return std::string(MAIL).append(link.substr(MAIL.size()));
    if (Address::Parse(link)) return std::string(link);
    const size_t host = base.find("://") + 3, path = std::min(base.find_first_of("/?#", host), base.size());
    if (link.starts_with("//")) return std::string(base.substr(0, host - 2)) + std::string(link);
    if (link.starts_with('/')) return std::string(base.substr(0, path)) + std::string(link);
    const std::string_view page = base.substr(0, std::min(base.find_first_of("?#", path), base.size()));
    const size_t folder = page.rfind('/');
    return (folder == page.npos || folder < path ? std::string(page) + "/" : std::string(page.substr(0, folder + 1)))
        + std::string(link);
}

// Reads a character that is written as a code, such as "&amp;". Any other "&" is returned as it is.
static char32_t ReadEntity(std::string_view& rest) {
    constexpr std::pair<std::string_view, char32_t> NAMED[] = {{"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"quot", '"'},
        {"apos", '\''}, {"nbsp", ' '}, {"copy", 0xA9}, {"reg", 0xAE}, {"trade", 0x2122}, {"ndash", 0x2013},
        {"mdash", 0x2014}, {"hellip", 0x2026}, {"bull", 0x2022}, {"lsquo", 0x2018}, {"rsquo", 0x2019},
        {"ldquo", 0x201C}, {"rdquo", 0x201D}};
    const size_t end = rest.substr(0, 12).find(';');
    const std::string_view name = end == rest.npos ? std::string_view() : rest.substr(1, end - 1);
    uint32_t code = 0;
    if (name.starts_with("#x") || name.starts_with("#X")) {
        if (std::from_chars(name.data() + 2, name.data() + name.size(), code, 16).ptr != name.data() + name.size())
            code = 0;
    } else if (name.starts_with('#')) {
        if (!FromText(name.substr(1), code)) code = 0;
    } else if (const auto named = std::ranges::find(NAMED, name, &std::pair<std::string_view, char32_t>::first);
        named != std::end(NAMED))
        code = named->second;
    if (code == 0 || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return rest.remove_prefix(1), '&';
    rest.remove_prefix(end + 1);
    return code;
}

// Replaces codes such as "&amp;", which separates the values in many links.
static std::string WithoutEntities(std::string_view text) {
    std::string plain;
    while (!text.empty()) AppendCharacter(plain, text[0] == '&' ? ReadEntity(text) : NextCharacter(text));
    return plain;
}

// Collects the text of a web page for a label. Several spaces become one, and there is never more than one empty line.
class PageTextWriter {
public:
    explicit PageTextWriter(std::string& text, bool isForLabel = true) : mText(text), mIsForLabel(isForLabel) {}

    void Add(char32_t character) {
        if (character <= ' ') return void(mHasBlank = true);
        if (mHasBlank && !mText.empty() && mText.back() != '\n') mText += ' ';
        mHasBlank = false;
        const auto code = std::ranges::find(
            DISPLAY_CODES, static_cast<char>(character), &std::pair<char, std::string_view>::first);
        if (mIsForLabel && character < 128 && code != std::end(DISPLAY_CODES)) mText += code->second;
        else AppendCharacter(mText, character);
    }

    void AddMarkUp(std::string_view markUp) {
        if (mHasBlank && !mText.empty() && mText.back() != '\n') mText += ' ';
        mHasBlank = false;
        mText += markUp;
    }

    // Remembers where a heading ends, since no empty line follows it.
    void EndHeading() {
        AddMarkUp("[/b]");
        mHeadingEnd = mText.size();
    }

    void Break(size_t lines) {
        mHasBlank = false;
        if (mText.empty()) return;
        const size_t last = mText.find_last_not_of('\n');
        if (last + 1 == mHeadingEnd) lines = 1;
        mText.resize(std::max(mText.size(), last + 1 + lines), '\n');
    }
private:
    std::string& mText;
    size_t mHeadingEnd = 0;
    bool mIsForLabel;  // whether characters that labels read as mark-up must be written as codes
    bool mHasBlank = false;
};

static std::string_view AttributeOf(std::string_view tag, std::string_view name) {
    size_t at = FindIgnoringCase(tag, name);
    if (at == tag.npos) return {};
    at = tag.find_first_not_of(" \t\r\n=", at + name.size());
    if (at == tag.npos) return {};
    const char quote = tag[at];
    if (quote != '"' && quote != '\'') return tag.substr(at, tag.find_first_of(" \t\r\n", at) - at);
    return tag.substr(at + 1, tag.find(quote, at + 1) - at - 1);
}

PageText PageText::Read(std::string_view html, std::string_view address) {
    constexpr std::string_view LEFT_OUT[] = {"script", "style", "noscript", "svg", "select", "template"};
    constexpr std::string_view BLOCKS[] = {"p", "div", "section", "article", "header", "footer", "ul", "ol", "table",
        "blockquote", "pre", "form", "nav", "main"};
    PageText page;
    std::string title;
    PageTextWriter body(page.Text), head(title, false);
    bool isTitle = false, isLink = false;
    for (std::string_view rest = html; !rest.empty() && page.Text.size() < LONGEST_TEXT;) {
        if (rest.starts_with("<!--")) {
            rest.remove_prefix(std::min(rest.find("-->"), rest.size() - 3) + 3);
            continue;
        }
        if (rest[0] != '<') {
            (isTitle ? head : body).Add(rest[0] == '&' ? ReadEntity(rest) : NextCharacter(rest));
            continue;
        }
        const size_t end = std::min(rest.find('>'), rest.size() - 1);
        std::string_view tag = rest.substr(1, end - 1);
        rest.remove_prefix(end + 1);
        const bool isEnd = tag.starts_with('/');
        if (isEnd) tag.remove_prefix(1);
        const std::string_view name = tag.substr(0, tag.find_first_of(" \t\r\n/"));
        const auto is = [&](std::string_view other) { return EqualIgnoringCase(name, other); };
        if (!isEnd && std::ranges::any_of(LEFT_OUT, is)) {
            const size_t close = FindIgnoringCase(rest, "</" + std::string(name));
            rest.remove_prefix(std::min(close, rest.size()));
        } else if (is("title")) isTitle = !isEnd;
        else if (is("br")) body.Break(1);
        else if (is("li") || is("tr")) {
            body.Break(1);
            if (!isEnd && is("li")) body.AddMarkUp("• ");
        } else if (name.size() == 2 && (name[0] == 'h' || name[0] == 'H') && name[1] >= '1' && name[1] <= '6') {
            if (isEnd) body.EndHeading();
            body.Break(2);
            if (!isEnd) body.AddMarkUp("[b]");
        } else if (is("b") || is("strong")) body.AddMarkUp(isEnd ? "[/b]" : "[b]");
        else if (is("a")) {
            const std::string link = isEnd ? "" : WithoutEntities(AttributeOf(tag, "href"));
            if (isLink) body.AddMarkUp("</u>[/url]");
            isLink = !link.empty() && !link.starts_with('#') && !link.starts_with("javascript:");
            if (!isLink) continue;
            body.AddMarkUp("[url=" + std::to_string(page.Links.size()) + "]<u>");
            page.Links.push_back(Resolved(link, address));
        } else if (std::ranges::any_of(BLOCKS, is)) body.Break(2);
    }
    page.Title = title;
    return page;
}

// ---- The visible page ----

// The part of the template "Parts/WebPage" that shows the page.
class WebPageView : public Component {
    DESCRIBED(WebPageView, Component)
    REQUIRED_FIELD(WeakRef<Label>, m_Text);
    FIELD(WeakRef<Label>, m_Title);
    FIELD(WeakRef<ScrollView>, m_ScrollView);
    METHOD(OnTextClicked);
    METHOD(OnBrowserClicked);
    METHOD(OnKey);
    DESCRIBED_END
public:
    void Show(WebPage& owner, const PageText& page) {
        mOwner = &owner;
        m_Text->SetText(page.Text);
        if (m_Title) m_Title->SetText(page.Title);
        Label::ProcessWaiting();
        if (m_ScrollView) m_ScrollView->ResetPosition();
    }

    void OnTextClicked() {
        const std::string link(m_Text->SpanAt(Pointer::Shared().LastHit().Point));
        size_t place = 0;
        if (mOwner && FromText(link, place) && place < mOwner->mPage.Links.size())
            mOwner->Follow(std::string(mOwner->mPage.Links[place]));
    }

    void OnBrowserClicked() {
        if (mOwner) mOwner->OpenBrowser();
    }

    void OnKey(int key) {
        if (mOwner && key == KeyCode::ESCAPE) mOwner->OnShouldClose.Raise();
    }
private:
    WeakRef<WebPage> mOwner;
};

DESCRIBE(WebPage)
DESCRIBE(WebPageView)

void WebPage::Show() {
    if (!mView && !InterfaceRoot::All().empty())
        if (SceneObject* made = TemplateRef("Parts/WebPage").Instantiate(&InterfaceRoot::All().front()->Object()))
            mView = made->Get<WebPageView>();
    if (!mView) return;
    mView->Object().SetActive(true);
    Pointer::Shared().SetFocus(&mView->Object());  // so that it receives the Back key
    if (mFrame.width > 0) SetFrame(mFrame);
    Display();
}

void WebPage::Hide() {
    if (mView) mView->Object().SetActive(false);
}

void WebPage::Display() {
    if (mView) mView->Show(*this, mPage);
}

void WebPage::SetFrame(const Rect& pixels) {
    mFrame = pixels;
    auto* element = mView ? mView->Object().Get<InterfaceElement>() : nullptr;
    if (!element) return;
    const float units = InterfaceRoot::CurrentUnitsPerPixel();
    const Vector2 middle = (pixels.Center() - Vector2(Screen::Width(), Screen::Height()) * 0.5f) * units;
    mView->Object().SetLocalPosition({middle.x, -middle.y, 0});
    element->Resize(pixels.Size() * units);
}

void WebPage::OnZelDestroy() {
    if (mView) mView->Object().Destroy();
    Component::OnZelDestroy();
}

// ---- Loading a page ----

void WebPage::Load(std::string_view address) {
    mAddress = address;
    mPage = {.Title = "…", .Text = {}, .Links = {}};
    Display();
    const WeakRef<WebPage> self = this;
    HttpTransfer::Start(
        {.Address = mAddress, .MaxBytes = LONGEST_PAGE}, [self, load = ++mLoads](HttpTransfer& transfer) {
            if (self && self->mLoads == load) self->OnLoaded(transfer);
        });
}

void WebPage::OnLoaded(HttpTransfer& transfer) {
    mPage = PageText::Read(transfer.Body(), mAddress);
    if (mPage.Title.empty()) mPage.Title = AddressForLog(mAddress);
    if (!transfer.Error().empty()) {
        Console::Warning("A page can't be shown: " + transfer.Error());
        mPage.Text = "This page can't be shown now. Please try again later.\n\n" + mPage.Text;
    }
    Display();
    OnPageFinished.Raise();
}

void WebPage::Follow(const std::string& link) {
    if (!link.starts_with(MAIL)) return Load(link);
    if (Application::OpenUrl(link)) return;
    std::string address;
    PageTextWriter writer(address);
    std::string_view rest = std::string_view(link).substr(MAIL.size(), link.find('?') - MAIL.size());
    while (!rest.empty()) writer.Add(NextCharacter(rest));
    ShowNote("No e-mail program could be opened. Please write to " + address + ".\n\n");
}

// Shows a note above the page's text, unless the same note is already there.
void WebPage::ShowNote(const std::string& note) {
    if (!mPage.Text.starts_with(note)) mPage.Text.insert(0, note);
    Display();
}

void WebPage::OpenBrowser() {
    if (!Application::OpenUrl(mAddress)) ShowNote("The browser couldn't be opened.\n\n");
}

bool WebPage::EvaluateScript(std::string_view script, const Ref<CallWith<std::string_view>>& onDone) const {
    const bool isKnown = script == "document.title;" || script == "document.title";
    if (onDone) onDone->Process(isKnown ? std::string_view(mPage.Title) : std::string_view());
    return isKnown;
}

}  // namespace qd
