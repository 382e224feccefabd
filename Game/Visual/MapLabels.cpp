#include "Game/Visual/MapLabels.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Text/Font.h"

namespace qd {

static constexpr float NAME_SIZE = 18, SECOND_SIZE = 15, SIGN_ROOM = 22;

MapLabel::MapLabel(MapLabels& labels)
    : mLabels(&labels), mName{Gfx::Inst().CreateText(NAME_SIZE, "overlay"), NAME_SIZE * 1.2f},
      mSecond{Gfx::Inst().CreateText(SECOND_SIZE, "overlay"), SECOND_SIZE * 1.2f} {
    for (Line* line : {&mName, &mSecond}) {
        line->Text->SetAlignment(GfxText::AlignCenter);
        line->Text->SetShaded(true);
        line->Text->SetVisible(false);
    }
    mName.Text->SetBold(true);
    mName.IsBold = true;
    labels.mAll.push_back(this);
}

void MapLabel::Dispose() {
    if (mLabels) std::erase(std::exchange(mLabels, nullptr)->mAll, this);
    SafeDispose(mName.Text);
    SafeDispose(mSecond.Text);
    mSign.End();
    Disposable::Dispose();
}

void MapLabel::SetTexts(std::string_view name, std::string_view second, Context* context) {
    for (const auto& [line, text] : {std::pair(&mName, name), std::pair(&mSecond, second)}) {
        line->Text->SetContext(context);
        line->Text->SetText(text);
    }
}

void MapLabel::SetColors(Color32 name, Color32 second) {
    for (const auto& [line, color] : {std::pair(&mName, name), std::pair(&mSecond, second)})
        line->Text->SetColor({color.r, color.g, color.b, line->Text->GetColor().a});
}

void MapLabel::SetSign(std::string_view effect) {
    if (mSignName == effect) return;
    mSignName = effect;
    mSign.End();
}

void MapLabel::SetPlace(const Vector2& top, float unit, const Rect& picture) {
    mTop = top;
    mUnit = unit;
    mPicture = picture;
    PutLines();
}

void MapLabel::PutLines() {
    if (!mName.Text) return;
    const float height = mName.Height + (mSecond.Text->Text().empty() ? 0 : mSecond.Height);
    // the distance between picture and text, which is the same above the picture as below it
    const float gap = mTop.y - mPicture.Max().y;
    const Vector2 top(mTop.x, mIsAbove ? mPicture.y - gap - height * mUnit : mTop.y);
    mName.Text->SetPosition(top + Vector2(mSignName.empty() ? 0 : SIGN_ROOM / 2 * mUnit, 0));
    mSecond.Text->SetPosition(top + Vector2(0, mName.Height * mUnit));
    mName.Text->SetScale(mUnit);
    mSecond.Text->SetScale(mUnit);
    if (FxObject* sign = mSign.Get()) sign->SetPosition(SignPlace());
}

// ---- Room for all names ----

// The area that the line covers. Its width is only measured again when the text has changed.
Rect MapLabel::Line::Area() {
    // `GAP` is free room beside the line. `USED_HEIGHT` is the share of the line's height that must stay free. Lines
    // below each other may nearly touch.
    constexpr float GAP = 8, USED_HEIGHT = 0.95f;
    if (Measured != Text->Text()) {
        Measured = Text->Text();
        SizedFont& font = (IsBold ? Font::Bold() : Font::Plain())->AtSize(Text->FontSize());
        Width = 0;
        for (std::string_view rest = Measured; !rest.empty();) Width += font.Get(NextCharacter(rest)).Advance;
    }
    const Vector2 size = Vector2(Width > 0 ? Width + GAP : 0, Height * USED_HEIGHT) * Text->Scale();
    return {Text->Position().x - size.x / 2, Text->Position().y, size.x, size.y};
}

// A name fades out faster than it fades in, as another name may already be shown in its place.
void MapLabel::Fade(Line& line, float step) const {
    constexpr float FAINT_ALPHA = 0.5f, FASTER = 4;
    const bool isFaint = mLabels && mLabels->mIsQuiet && mImportance < CHOSEN;
    const float shown = isFaint ? FAINT_ALPHA : 1, goal = line.HasRoom ? shown : 0;
    if (line.Shown == goal) return;
    if (!line.HasRoom) step *= FASTER;
    line.Show(line.Shown + std::clamp(goal - line.Shown, -step, step));
}

void MapLabel::Line::Show(float part) {
    Shown = part;
    const Color32 color = Text->GetColor();
    Text->SetColor({color.r, color.g, color.b, static_cast<uint8_t>(part * 255)});
    Text->SetVisible(part > 0);
}

Vector2 MapLabel::SignPlace() {
    // `ASIDE` is how far the sign is to the left of the name. `MIDDLE` is the height of the sign's middle, as a share
    // of the line's height.
    constexpr float MIDDLE = 0.4f, ASIDE = 7;
    const Rect name = mName.Area();
    return {name.x - ASIDE * mUnit, name.y + mName.Height * MIDDLE * mUnit};
}

void MapLabel::ShowSign() {
    if (mSignName.empty()) return;
    if (!mSign && mName.Shown > 0) mSign = FxManager::Inst().CreateFxObject(mSignName, SignPlace());
    FxObject* sign = mSign.Get();
    if (!sign) return;
    sign->SetPosition(SignPlace());  // the sign's position depends on the text, which may have changed
    sign->Intensity = mUnit;
    sign->AlphaMultiplier = mName.Shown;
}

void MapLabels::Dispose() {
    for (MapLabel* label : std::exchange(mAll, {})) Ref(label)->Dispose();
    Disposable::Dispose();
}

void MapLabels::Update(float dt) {
    constexpr float PAUSE = 0.1f, SPEED = 6;  // `PAUSE` is in seconds, `SPEED` is the change of opacity in a second
    mWait -= dt;
    if (mWait <= 0) {
        mWait = PAUSE;
        FindRoom();
    }
    for (MapLabel* label : mAll) {
        label->Fade(label->mName, dt * SPEED);
        label->Fade(label->mSecond, dt * SPEED);
        label->ShowSign();
    }
}

void MapLabels::ForEachReadable(const std::function<void(std::string_view text, const Rect& letters)>& use) {
    // `READ` is the least opacity at which a text can be read. `ABOVE` is the room above the letters and `LETTERS` is
    // their height, both as shares of the line's height.
    constexpr float READ = 0.4f, ABOVE = 0.2f, LETTERS = 0.6f;
    for (MapLabel* label : mAll)
        for (MapLabel::Line* line : {&label->mName, &label->mSecond}) {
            if (line->Shown < READ || line->Text->Text().empty()) continue;
            const Vector2 size = Vector2(line->Width, line->Height * LETTERS) * line->Text->Scale(),
                          place = line->Text->Position();
            use(line->Text->Text(),
                {place.x - size.x / 2, place.y + line->Height * ABOVE * line->Text->Scale(), size.x, size.y});
        }
}

void MapLabels::AddNameAreas(std::vector<Rect>& areas) const {
    for (MapLabel* label : mAll) {
        const bool isPlace = label->mImportance >= MapLabel::PLACE && label->mPicture.width > 0;
        if (isPlace && label->mName.HasRoom) areas.push_back(label->mName.Area());
        if (isPlace && label->mSecond.HasRoom) areas.push_back(label->mSecond.Area());
    }
}

// Whether the area is on the screen, and covered by no name, no route and no part of the HUD.
bool MapLabels::IsFree(const Rect& area) const {
    return area.width > 0 && mSeen.Contains(area.Min()) && mSeen.Contains(area.Max())
        && std::ranges::none_of(mTaken, [&](const Rect& other) { return other.Overlaps(area); });
}

// Whether the line's area is free, and the pictures of other objects don't overlap it. A fleet's name needs more room
// to appear than to stay, so that names don't blink.
bool MapLabels::HasRoom(const MapLabel& label, MapLabel::Line& line) const {
    constexpr Vector2 AIR(24, 8);
    Rect area = line.Area();
    if (area.width <= 0) return false;
    if (label.mImportance <= MapLabel::FOE && label.mName.Shown <= 0)
        area = Rect::Between(area.Min() - AIR * label.mUnit, area.Max() + AIR * label.mUnit);
    return IsFree(area) && std::ranges::none_of(mPictures, [&](const MapLabel* other) {
        return other != &label && other->mPicture.Overlaps(area);
    });
}

// Puts a name above its picture while there is no room below it.
void MapLabels::ChooseSide(MapLabel& label) const {
    constexpr int ROUNDS = 20;
    if (label.mPicture.width <= 0 || (mPictures.empty() && !label.mIsAbove)) return;
    // ships that pass in front of a planet don't move its name
    const bool isWorld = label.mImportance >= MapLabel::WORLD;
    if (isWorld && !label.mIsAbove && label.mName.Shown > 0 && IsFree(label.mName.Area())) return;
    if (label.mIsAbove && ++label.mRoundsAbove % ROUNDS != 0 && HasRoom(label, label.mName)) return;
    const bool wasAbove = label.mIsAbove;
    for (const bool isAbove : {false, true}) {
        label.mIsAbove = isAbove;
        label.PutLines();
        if (HasRoom(label, label.mName)) break;
        if (isAbove) {
            label.mIsAbove = false;
            label.PutLines();
        }
    }
    if (label.mIsAbove != wasAbove) {
        label.mName.Show(0);
        label.mSecond.Show(0);
        label.mRoundsAbove = 0;
    }
}

bool MapLabels::FindRoomForName(MapLabel& label) const {
    const bool isChosen = label.mImportance == MapLabel::CHOSEN;
    label.mIsTooLong &= isChosen;
    const auto fits = [&](float mostWidth) {
        label.mName.Text->SetMaxWidth(mostWidth);
        ChooseSide(label);
        return label.mHasRoom
            || (label.mImportance >= MapLabel::WORLD ? IsFree(label.mName.Area()) : HasRoom(label, label.mName));
    };
    if (isChosen && label.mMaxWidth > 0 && !label.mIsTooLong) {
        if (fits(0)) return true;
        label.mIsTooLong = true;
    }
    return fits(label.mMaxWidth);
}

// Finds room for the more important names first. Among equally important names, those with `SetHasRoom` come first, and
// then those that are already shown, so that names don't blink when fleets pass each other.
void MapLabels::FindRoom() {
    std::ranges::stable_sort(mAll, std::greater(),
        [](const MapLabel* label) { return std::tuple(label->mImportance, label->mHasRoom, label->mName.HasRoom); });
    mTaken.clear();
    if (AddCovered) AddCovered(mTaken);
    const auto isBehindDisplay = [&, count = mTaken.size()](const MapLabel& label) {
        return label.mPicture.width > 0 && std::ranges::any_of(std::span(mTaken).first(count), [&](const Rect& area) {
            return area.Contains(label.mPicture.Center());
        });
    };
    if (AddRoutes) AddRoutes(mTaken);
    mPictures.clear();
    // if there are more pictures than this, no name would find room among them, so they are ignored
    constexpr size_t CROWD = 60;
    for (const MapLabel* label : mAll)
        if (label->mPicture.width > 0 && label->mPicture.Overlaps(mSeen)) mPictures.push_back(label);
    if (mPictures.size() > CROWD) mPictures.clear();
    // A name that has lost its room stays hidden for this many calls, so that it doesn't blink.
    constexpr int ROUNDS_HIDDEN = 15;
    for (MapLabel* label : mAll) {
        MapLabel::Line& name = label->mName;
        const bool hadRoom = name.HasRoom;
        const bool isAlways = label->mImportance > MapLabel::FOE;
        name.HasRoom = label->mSecond.HasRoom = false;
        if (!label->mIsVisible || !(isAlways || mHasDetails) || !name.Area().Overlaps(mSeen)) continue;
        if (isBehindDisplay(*label)) continue;
        if (label->mRoundsHidden > 0 && label->mImportance < MapLabel::WORLD && --label->mRoundsHidden > 0) continue;
        name.HasRoom = FindRoomForName(*label);
        if (name.HasRoom) mTaken.push_back(name.Area());
        else if (hadRoom) label->mRoundsHidden = ROUNDS_HIDDEN;
    }
    if (!mHasDetails) return;
    for (MapLabel* label : mAll) {
        if (!label->mName.HasRoom || !HasRoom(*label, label->mSecond)) continue;
        label->mSecond.HasRoom = true;
        mTaken.push_back(label->mSecond.Area());
    }
}

}  // namespace qd
