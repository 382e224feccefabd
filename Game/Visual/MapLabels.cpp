#include "Game/Visual/MapLabels.h"
#include "Lib/Engine/Graphics/Gfx.h"

namespace qd {

static constexpr float NAME_SIZE = 18, SECOND_SIZE = 15;

MapLabel::MapLabel(MapLabels& labels)
    : mLabels(&labels), mName{Gfx::Inst().CreateText(NAME_SIZE, "overlay"), NAME_SIZE * 1.2f}, mSecond{Gfx::Inst().CreateText(SECOND_SIZE, "overlay"), SECOND_SIZE * 1.2f} {
    for (Line* line : {&mName, &mSecond}) {
        line->Text->SetAlignment(GfxText::AlignCenter);
        line->Text->SetShaded(true);
        line->Text->SetVisible(false);
    }
    mName.Text->SetBold(true);
    labels.mAll.push_back(this);
}
void MapLabel::Dispose() {
    if (mLabels) std::erase(std::exchange(mLabels, nullptr)->mAll, this);
    SafeDispose(mName.Text);
    SafeDispose(mSecond.Text);
    Disposable::Dispose();
}
void MapLabel::SetTexts(std::string_view name, std::string_view second, Context* context) {
    for (const auto& [line, text] : {std::pair(&mName, name), std::pair(&mSecond, second)}) {
        line->Text->SetContext(context);
        line->Text->SetText(text);
    }
}
void MapLabel::SetColors(Color32 name, Color32 second) {
    for (const auto& [line, color] : {std::pair(&mName, name), std::pair(&mSecond, second)}) line->Text->SetColor({color.r, color.g, color.b, line->Text->GetColor().a});
}
void MapLabel::SetPlace(const Vector2& top, float unit) {
    mTop = top;
    mUnit = unit;
    if (!mName.Text) return;
    mName.Text->SetPosition(top);
    mSecond.Text->SetPosition(top + Vector2(0, mName.Height * unit));
    mName.Text->SetScale(unit);
    mSecond.Text->SetScale(unit);
}

// ---- Room for all ----

// As wide as such texts mostly are: they are measured only once they are drawn.
Rect MapLabel::Line::Area() const {
    const auto letters = static_cast<float>(std::ranges::count_if(Text->Text(), [](char byte) { return (byte & 0xC0) != 0x80; }));
    constexpr float APART = 8;
    const Vector2 size = Vector2(letters > 0 ? letters * 0.46f * Height + APART : 0, Height) * Text->Scale();
    return {Text->Position().x - size.x / 2, Text->Position().y, size.x, size.y};
}
void MapLabel::Fade(Line& line, float step) const {
    const float goal = line.HasRoom ? 1 : 0;
    if (line.Shown == goal) return;
    line.Shown = std::clamp(line.Shown + (goal > line.Shown ? step : -step), 0.f, 1.f);
    const Color32 color = line.Text->GetColor();
    line.Text->SetColor({color.r, color.g, color.b, static_cast<uint8_t>(line.Shown * 255)});
    line.Text->SetVisible(line.Shown > 0);
}

void MapLabels::Dispose() {
    for (MapLabel* label : std::exchange(mAll, {})) Ref(label)->Dispose();
    Disposable::Dispose();
}
void MapLabels::Update(float dt) {
    constexpr float PAUSE = 0.1f, SPEED = 6;            // seconds; a second
    if ((mWait -= dt) <= 0) {
        mWait = PAUSE;
        FindRoom();
    }
    for (MapLabel* label : mAll) {
        label->Fade(label->mName, dt * SPEED);
        label->Fade(label->mSecond, dt * SPEED);
    }
}
// The more important ones first, then those that are seen already: nothing blinks when fleets pass each other.
void MapLabels::FindRoom() {
    std::ranges::stable_sort(mAll, [](const MapLabel* a, const MapLabel* b) {
        return std::pair(a->mImportance, a->mName.HasRoom) > std::pair(b->mImportance, b->mName.HasRoom);
    });
    mTaken.clear();
    const auto take = [this](MapLabel::Line& line) {
        const Rect area = line.Area();
        line.HasRoom = area.width > 0 && std::ranges::none_of(mTaken, [&](const Rect& other) { return other.Overlaps(area); });
        if (line.HasRoom) mTaken.push_back(area);
    };
    for (MapLabel* label : mAll) {
        const bool isAlways = label->mImportance >= MapLabel::WORLD;
        label->mName.HasRoom = label->mSecond.HasRoom = false;
        if (label->mIsVisible && (isAlways || mHasDetails)) take(label->mName);
    }
    for (MapLabel* label : mAll)
        if (label->mName.HasRoom && mHasDetails) take(label->mSecond);
}

}  // namespace qd
