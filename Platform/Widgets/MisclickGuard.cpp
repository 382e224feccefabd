#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

using Times = MisclickGuard::Times;
using PastPlace = MisclickGuard::PastPlace;

static struct {
    struct {
        Vector2 Place{};
        double Began = 0;               // beginning of the first tap in the current series of quick taps
        double FirstAfterPause = 0;     // beginning of the first tap after a pause of at least `PAUSE` seconds
        double Last = -1, Before = -1;  // beginnings of the last tap and of the one before it
        bool IsFirst = true;            // whether the last tap was the first in a series of quick taps
        std::string For;                // name of the object that the first tap of the series has hit
    } Taps;
    struct Gone {
        std::string Name;
        std::vector<PastPlace> Places;
        std::vector<Rect> Covers;
        WeakRef<const Panel> Layer;  // the layer of panels in which it was, such as the layer of all dialogs

        auto PlaceAt(double time) const {
            return std::ranges::find_if(Places, [&](const PastPlace& each) { return each.Until > time; });
        }

        // Whether this part of the interface was at the place long enough for the player to notice it there, even if it
        // was moving slowly.
        bool WasNoticed(const Vector2& place, double time) const {
            const auto hidden = std::ranges::find_if(
                Places.rbegin(), Places.rend(), [](const PastPlace& each) { return each.Place.width <= 0; });
            const auto past = PlaceAt(time);
            auto came = past;
            while (came != Places.begin() && (came == past || came->Place.Contains(place))) --came;
            const bool isPassing = past != Places.end() && came != past && !came->Place.Contains(place)
                && past->Until - came->Until <= Times::SEEN;
            return !isPassing && (hidden == Places.rend() || Places.back().Until - hidden->Until > Times::SEEN);
        }

        bool WasAt(const Vector2& place, double time, float slack) const {
            const auto past = PlaceAt(time);
            if (past == Places.end() || past->Place.width <= 0) return false;
            // A press on the edge of a covering part hits that part. Therefore its edges count as covered, too.
            const auto reaches = [&](const Rect& rect, float far) {
                return distance(place, glm::clamp(place, rect.Min(), rect.Max())) <= far;
            };
            return reaches(past->Place, slack)
                && std::ranges::none_of(Covers, [&](const Rect& cover) { return reaches(cover, 0); });
        }
    };
    std::vector<Gone> Gone;
    struct Block {
        WeakRef<const SceneObject> What;
        double Since;
    };
    std::vector<Block> Blocks;  // blocked dialogs; if the whole game was blocked, `AllBlockedAt` says when
    double AllBlockedAt = -1, InputAt = -1, ClosedAt = -1, ClosedByItselfAt = -1, ClosedByReturnKeyAt = -1;
    bool IsOn = false, IsBeforePress = false;
} sGuard;

static double Now() { return World::Current().Now(); }

// Whether less than this many seconds have passed since the time `since`. Returns false if `since` lies in the future,
// which can happen when the clock was reset.
static bool HappenedWithin(double seconds, double since, double now) {
    return since >= 0 && now >= since && now < since + seconds;
}

static bool HappenedWithin(double seconds, double since) { return since >= 0 && HappenedWithin(seconds, since, Now()); }

void MisclickGuard::SetOn(bool isOn) {
    sGuard = {};
    sGuard.IsOn = isOn;
}

bool MisclickGuard::IsOn() { return sGuard.IsOn; }

// ---- The player's input ----

void MisclickGuard::NoteInput() {
    if (sGuard.IsOn) sGuard.InputAt = Now();
}

bool MisclickGuard::IsResultOfInput() { return !sGuard.IsOn || HappenedWithin(Times::RESULT, sGuard.InputAt); }

MisclickGuard::BeforePressScope::BeforePressScope() { sGuard.IsBeforePress = true; }

MisclickGuard::BeforePressScope::~BeforePressScope() { sGuard.IsBeforePress = false; }

bool MisclickGuard::IsBeforePress() { return sGuard.IsBeforePress; }

void MisclickGuard::ForgetTaps() { sGuard.Taps = {}; }

void MisclickGuard::ForgetTapsFarFrom(const Vector2& place) {
    constexpr float FINGER = 40;
    if (distance(place, sGuard.Taps.Place) >= FINGER) ForgetTaps();
}

void MisclickGuard::NoteTap(const Vector2& place, double since) {
    ForgetTapsFarFrom(place);
    auto& taps = sGuard.Taps;
    // Seconds. A press that is handled within this time gets the present time. One that is handled later, for example
    // after a long frame, gets the time at which the finger went down.
    constexpr double USUAL = 0.1;
    const double now = Now() > since + USUAL ? since : Now();
    taps.IsFirst = !HappenedWithin(Times::QUICK, taps.Last, now);
    if (taps.IsFirst) taps.Began = now;
    if (!HappenedWithin(Times::PAUSE, taps.Last, now)) taps.FirstAfterPause = now;
    taps.Before = std::exchange(taps.Last, now);
    taps.Place = place;
}

double MisclickGuard::DecidedAt() { return sGuard.Taps.Last - Times::REACTION; }

// Whether something else was visible at this place when the player decided to press.
static bool WasSomethingElseThere(const HitArea* now, const std::string& name, const Vector2& place) {
    const double then = MisclickGuard::DecidedAt();
    bool hasChanged = now && !now->WasAt(place, then);
    // A press close to a part that has disappeared also counts as meant for that part. This is the greatest distance.
    // It is 0 if the press has hit another button, since buttons can lie side by side.
    const float slack = now ? 0 : MisclickGuard::MIN_MOVE;
    // If several parts have disappeared at once, such as a message and a row behind it, the frontmost one counts.
    const Panel* front = nullptr;
    for (const auto& gone : sGuard.Gone)
        if (gone.Layer && (!front || gone.Layer->IsInFrontOf(*front)) && gone.WasAt(place, then, slack)
            && gone.WasNoticed(place, then))
            front = gone.Layer.Get();
    // A list may have removed a row and created it again. Such a row counts as unchanged, unless a part of it is
    // missing now, such as the button that the player wanted to press.
    const std::string inside = now ? now->Object().Path() + "/" : "";
    bool isBack = false, hasLostPart = false;
    for (const auto& gone : sGuard.Gone) {
        if (!gone.WasAt(place, then, slack)) continue;
        isBack |= gone.Name == name && (!front || gone.Layer.Get() == front);
        const bool wasNoticed = gone.WasNoticed(place, then);
        hasLostPart |= wasNoticed && now && gone.Name.starts_with(inside);
        hasChanged |= wasNoticed;
    }
    return isBack ? hasLostPart : hasChanged;
}

static bool IsFor(HitArea::TapFilter filter, double shownAt) {
    const auto& taps = sGuard.Taps;
    if (filter != HitArea::TapFilter::DELIBERATE)
        return shownAt <= taps.Began && (filter == HitArea::TapFilter::ANY || taps.IsFirst);
    // The button may have appeared because of the last tap, in the place of the button that was tapped.
    const bool isResult = taps.Before >= 0 && shownAt > taps.Before;
    // If the button has been visible for so long, the player has seen it, and the tap is on purpose.
    const bool wasSeen = taps.Last >= shownAt + 2 * Times::PAUSE;
    return (shownAt <= taps.FirstAfterPause || wasSeen) && !(isResult && taps.Last < shownAt + Times::PAUSE);
}

static bool IsInputBlockedAt(const SceneObject* part, double now) {
    // A press that began before the block is ignored, too. So `since`, the start of the block, can be later than `now`,
    // the time of the press.
    const auto isNew = [&](double since) { return since >= 0 && since <= Now() && now < since + Times::GRACE; };
    const auto isIn = [&](const auto& block) {
        return isNew(block.Since) && block.What && part->IsInSubtreeOf(*block.What);
    };
    return isNew(sGuard.AllBlockedAt) || (part && std::ranges::any_of(sGuard.Blocks, isIn));
}

bool MisclickGuard::WasMeantFor(const HitArea* hit, const Vector2& place) {
    const SceneObject* part = hit ? &hit->Object() : nullptr;
    const bool isReady = !IsInputBlockedAt(part, sGuard.Taps.Last)
        && (!hit || IsFor(hit->GetTapFilter(), hit->ShownAt()));
    const std::string name = NameOf(part);
    const bool isLate = sGuard.IsOn && WasSomethingElseThere(hit, name, place);
    auto& taps = sGuard.Taps;
    if (taps.IsFirst) taps.For = isLate ? "what has gone" : name;
    const bool isForSame = name == taps.For || (!sGuard.IsOn && hit);
    return isReady && !isLate && isForSame;
}

// ---- Changes of the interface ----

static const Panel* LayerOf(const SceneObject& part) {
    const SceneObject* place = &part;
    while (place->Parent() && place->Parent()->Parent()) place = place->Parent();
    return place->Get<Panel>();
}

void MisclickGuard::NoteGone(const SceneObject& part, std::vector<PastPlace> places, std::vector<Rect> covers) {
    if (IsResultOfInput()) return;
    std::erase_if(
        sGuard.Gone, [](const auto& gone) { return !HappenedWithin(Times::MEMORY, gone.Places.back().Until); });
    sGuard.Gone.push_back({NameOf(&part), std::move(places), std::move(covers), LayerOf(part)});
}

void MisclickGuard::BlockInput(const SceneObject* what) {
    if (!what) return void(sGuard.AllBlockedAt = Now());
    std::erase_if(sGuard.Blocks, [](const auto& old) { return !HappenedWithin(Times::MEMORY, old.Since); });
    sGuard.Blocks.push_back({what, Now()});
}

bool MisclickGuard::IsInputBlocked(const SceneObject* part) {
    const bool isAnything = sGuard.AllBlockedAt >= 0 || !sGuard.Blocks.empty();
    return isAnything && IsInputBlockedAt(part, Now());
}

std::string MisclickGuard::NameOf(const SceneObject* part) {
    return part ? fmt::format("{} {}", part->Path(), ItemAt(*part)) : "";
}

// ---- The Back key and the return key ----

void MisclickGuard::NoteClosed() {
    sGuard.ClosedAt = Now();
    if (!IsResultOfInput()) sGuard.ClosedByItselfAt = Now();
    const Input& input = Input::Shared();
    if (input.WasKeyPressed(KeyCode::RETURN) || input.WasKeyPressed(KeyCode::KEYPAD_ENTER))
        sGuard.ClosedByReturnKeyAt = Now();
}

bool MisclickGuard::HasReturnKeyJustClosed() {
    return sGuard.IsOn && HappenedWithin(Times::QUICK, sGuard.ClosedByReturnKeyAt);
}

bool MisclickGuard::IsKeyTooLate() { return HappenedWithin(Times::REACTION, sGuard.ClosedByItselfAt); }

bool MisclickGuard::HasJustClosed() { return sGuard.IsOn && HappenedWithin(Times::DOUBLE_BACK, sGuard.ClosedAt); }

}  // namespace qd
