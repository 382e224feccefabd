#include "Platform/Widgets/Label.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Text/NameEnding.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/InterfaceWriter.h"
#include "Platform/Widgets/TextLayout.h"
#include "Platform/Widgets/Theme.h"
#include <ranges>

namespace qd {

DESCRIBE(Label)

std::vector<WeakRef<Label>> Label::sWaiting;

Label::Label() : mLayout(std::make_unique<TextLayout>()) { mIsSizeStale = true; }

Label::~Label() = default;

constexpr int SMALLEST = 7;  // pixels; smaller letters can't be read
// units of the interface; `TextOverflow::SHRINK` makes no text smaller than this
constexpr float SMALLEST_SHRUNK = 15;

// ---- When the text is laid out ----

void Label::MarkStale() {
    mIsSizeStale = true;
    MarkChanged();
    if (IsRunning() && !std::exchange(mIsWaiting, true)) sWaiting.push_back(this);
}

void Label::OnEnabled() {
    Widget::OnEnabled();
    if (!std::exchange(mIsWaiting, true)) sWaiting.push_back(this);
}

void Label::ProcessWaiting() {
    for (size_t i = 0; i < sWaiting.size(); ++i) {  // the list may become longer during the loop
        const WeakRef<Label> label = sWaiting[i];
        if (!label) continue;
        label->mIsWaiting = false;
        if (label->IsRunning()) label->Process();
    }
    sWaiting.clear();
}

void Label::Process() {
    Layout();
    if (!std::exchange(mIsUntold, false)) return;
    if (std::exchange(mIsResized, false)) RaiseResized();
    OnProcessed.Raise();
}

void Label::SetText(std::string_view value) {
    if (m_Text == value) return;
    m_Text = value;
    MarkStale();
}

void Label::SetStyle(std::string_view value) {
    if (m_Style == value) return;
    m_Style = value;
    MarkStale();
}

void Label::SizeChanged() {
    if (m_Overflow != TextOverflow::FREE) MarkStale();
}

// ---- Layout of the text ----

const TextStyle& Label::Style() const {
    static const TextStyle NONE;
    const TextStyle* style = Theme::Current().FindStyle(m_Style);
    return style ? *style : NONE;
}

int Label::FontSize() const { return m_FontSize > 0 ? m_FontSize : Style().Size; }

bool Label::IsCut() { return Layout().IsCut() || mIsShortened; }

float Label::LineHeight() { return Layout().LineHeight() * mUnitsPerPixel; }

const TextLayout& Label::Layout() {
    const bool isPlaced = mGlyphsSeen == GlyphPages::Shared()->Generation()
        && mRootUnits == InterfaceRoot::CurrentUnitsPerPixel() && mTint == GetColor();
    if (mIsSizeStale || !isPlaced) UpdateSize();
    return *mLayout;
}

void Label::UpdateSize() {
    mIsSizeStale = false;
    mGlyphsSeen = GlyphPages::Shared()->Generation();
    mIsUntold = true;
    if (m_IsLocalised && FindText) mProcessed = FindText(m_Text);
    else mProcessed = m_Text;

    mRootUnits = InterfaceRoot::CurrentUnitsPerPixel();
    mTint = GetColor();
    mUnitsPerPixel = mRootUnits / mWorldScale;
    const float wanted = static_cast<float>(FontSize()) / mUnitsPerPixel;
    Fit(ToInt(std::round(wanted)), StoredSize() / mUnitsPerPixel);
    mContentScale = static_cast<float>(mPixelSize) / std::max(std::round(wanted), 1.0f);

    const Vector2 size = glm::ceil(mLayout->Size() * mUnitsPerPixel - 0.01f);
    if (m_Overflow == TextOverflow::FREE) mIsResized |= StoreSize(ToInt(size.x), ToInt(size.y));
    else if (m_Overflow == TextOverflow::GROW) mIsResized |= StoreSize(ToInt(StoredSize().x), ToInt(size.y));
}

int Label::LinesIn(float pixels) const {
    const float height = std::max(mLayout->LineHeight(), 1.0f);
    return std::max(ToInt((pixels + height * 0.3f) / height), 1);
}

int Label::LinesThatFit() {
    Layout();
    return LinesIn(StoredSize().y / mUnitsPerPixel);
}

// Lays out the text so that it fits into `room`. Sizes are in pixels.
void Label::Fit(int pixelSize, const Vector2& room) {
    const TextStyle& style = Style();
    mEffect = style.Effect;
    mIsShortened = false;
    TextSettings settings{.IsBold = style.IsBold,
        .MaxLines = m_MaxLines,
        .Alignment = m_Align,
        .Tint = GetColor() == Color::WHITE ? style.Color : GetColor(),
        .Reading = m_MarkUp};
    const auto place = [&](int size) {
        settings.PixelSize = mPixelSize = std::max(size, SMALLEST);
        mLayout->Place(mProcessed, settings);
    };
    const auto linesThatFit = [&] {
        const int lines = LinesIn(room.y);
        return m_MaxLines > 0 ? std::min(lines, m_MaxLines) : lines;
    };
    switch (m_Overflow) {
        case TextOverflow::FREE: settings.IsTight = true; return place(pixelSize);
        case TextOverflow::GROW: settings.Width = room.x; return place(pixelSize);
        case TextOverflow::CLAMP:
            settings.Width = room.x;
            place(pixelSize);
            if (const int lines = linesThatFit(); static_cast<int>(mLayout->Lines().size()) > lines) {
                settings.MaxLines = lines;
                place(pixelSize);
            }
            return ShortenBeforeEnding(settings);
        case TextOverflow::SHRINK: {
            const int smallest = std::max(
                std::min(ToInt(std::round(SMALLEST_SHRUNK / mRootUnits)), pixelSize), SMALLEST);
            settings.Width = room.x;
            settings.MaxLines = 0;  // no limit at first, since smaller letters may make the text fit
            place(pixelSize);
            while ((static_cast<int>(mLayout->Lines().size()) > linesThatFit() || mLayout->BreaksWords())
                && mPixelSize > smallest) {
                // For one line, the right size can be computed from its width. For several lines, it is found by
                // trying.
                int smaller = mPixelSize - std::max(mPixelSize / 12, 1);
                if (linesThatFit() == 1) {
                    settings.Width = 0;
                    place(mPixelSize);
                    smaller = std::min(
                        ToInt(static_cast<float>(mPixelSize) * room.x / std::max(mLayout->Size().x, 1.0f)),
                        mPixelSize - 1);
                    settings.Width = room.x;
                }
                place(std::max(smaller, smallest));
            }
            if (const int lines = linesThatFit(); static_cast<int>(mLayout->Lines().size()) > lines) {
                settings.MaxLines = lines;
                place(mPixelSize);
            }
            return ShortenBeforeEnding(settings);
        }
    }
}

// If a name is too long, replaces letters before its ending, as in "Long N…2". Players recognise "Long Night 1" and
// "Long Night 2" by their endings.
void Label::ShortenBeforeEnding(const TextSettings& settings) {
    if (!mLayout->IsCut()) return;
    const std::string text = mProcessed;
    const size_t ending = EndOfName(text);
    const bool hasMarkUp = std::ranges::any_of(std::initializer_list<std::string_view>{"[-]", "[/", "<"},
        [&](std::string_view sign) { return text.find(sign) != text.npos; });
    if (hasMarkUp || ending == text.size()) return;
    std::vector<size_t> ends;  // places where the text can be cut, which is never inside of a code such as "&#91;"
    for (const auto& character : mLayout->Characters()) ends.push_back(character.At);
    for (const size_t end : std::views::reverse(ends)) {
        if (end >= ending || (end > 0 && text[end - 1] == ' ')) continue;
        mProcessed = text.substr(0, end) + "…" + text.substr(ending);
        mLayout->Place(mProcessed, settings);
        if (!mLayout->IsCut()) return (void)(mIsShortened = true);
    }
    mProcessed = text;
    mLayout->Place(text, settings);
}

// ---- Positions of characters ----

Vector2 Label::Start() const {
    const Rect rect = LocalRect();
    const float height = mLayout->Size().y * mUnitsPerPixel, free = rect.height - height;
    float below = 0;
    if (m_Place == TextPlace::TOP) below = free;
    else if (m_Place == TextPlace::MIDDLE) below = free / 2;
    return {rect.x, rect.y + height + below};
}

Vector2 Label::ToLayout(const Vector3& world) {
    Layout();
    return (Vector2(Object().ToLocal(world)) - Start()) / mUnitsPerPixel;
}

int Label::CharacterAt(const Vector3& world) {
    const Vector2 point = ToLayout(world);
    return mLayout->CharacterAt(point);
}

size_t Label::NearestGap(const Vector3& world) {
    const Vector2 point = ToLayout(world);
    return mLayout->NearestGap(point);
}

Vector2 Label::PositionOf(size_t character) {
    const Vector2 place = Layout().PositionOf(character);
    return Start() + place * mUnitsPerPixel;
}

std::vector<Rect> Label::AreasOf(size_t from, size_t to) {
    const TextLayout& layout = Layout();
    const Vector2 start = Start();
    const float height = LineHeight();
    const auto areaOf = [&](size_t line, float left, float right) -> Rect {
        return {start.x + left * mUnitsPerPixel, start.y - height * static_cast<float>(line + 1),
            (right - left) * mUnitsPerPixel, height};
    };
    if (from == to) {
        const float caret = layout.PositionOf(from).x;
        return {areaOf(layout.LineOf(from), caret, caret)};
    }
    std::vector<Rect> areas;
    for (size_t i = 0; i < layout.Lines().size(); ++i)
        for (const auto& [left, right] : layout.PiecesOf(i, from, to)) areas.push_back(areaOf(i, left, right));
    return areas;
}

float Label::WidthOf(std::string_view text) {
    Layout();
    static TextLayout line;
    line.Place(text, {.PixelSize = mPixelSize, .IsBold = Style().IsBold, .Reading = m_MarkUp});
    return line.Advance() * mUnitsPerPixel;
}

const TextLayout& Label::LayOut(std::string_view text) {
    Layout();
    static TextLayout lines;
    lines.Place(text,
        {.PixelSize = mPixelSize,
            .IsBold = Style().IsBold,
            .Width = StoredSize().x / mUnitsPerPixel,
            .Reading = m_MarkUp});
    return lines;
}

std::vector<size_t> Label::LinesOf(std::string_view text) {
    std::vector<size_t> begins;
    for (const TextLayout::Line& line : LayOut(text).Lines()) begins.push_back(line.From);
    return begins;
}

size_t Label::PlaceLinesAway(std::string_view text, size_t place, int lines) {
    const TextLayout& layout = LayOut(text);
    const int line = static_cast<int>(layout.LineOf(place)) + lines;
    if (line < 0) return 0;
    if (line >= static_cast<int>(layout.Lines().size())) return text.size();
    return layout.NearestGap({layout.PositionOf(place).x, (static_cast<float>(line) + 0.5f) * -layout.LineHeight()});
}

std::string_view Label::SpanAt(const Vector3& world) {
    const int at = CharacterAt(world);
    for (const TextLayout::Span& span : mLayout->Spans())
        if (at >= static_cast<int>(span.From) && at < static_cast<int>(span.To)) return span.Name;
    return {};
}

void Label::Draw(InterfaceWriter& writer) {
    // While a label is being scaled, its old layout is drawn larger or smaller. When the scaling has ended, the label
    // gets a new layout.
    const float scale = std::clamp(writer.Scale(), 0.25f, 4.0f);
    if (std::abs(scale / mWorldScale - 1) > 0.01f) {
        if (std::exchange(mScaleDrawn, scale) == scale) {
            mWorldScale = scale;
            mIsSizeStale = true;
        } else writer.DrawAgain();
    }
    const TextLayout& layout = Layout();
    writer.AddText(layout, Start(), mUnitsPerPixel, mEffect);
}

}  // namespace qd
