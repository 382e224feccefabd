#include "Platform/Widgets/Intent.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Panel.h"

namespace qd {

using Times = Intent::Times;
using Stay = Intent::Stay;

static struct {
    struct {
        Vector2 Place{};
        double Began = 0;               // when the first of the last quick taps began
        double HandCame = 0;            // when the first tap after a pause of `REST` began
        double Last = -1, Before = -1;  // when the last tap and the one before it began
        bool IsFirst = true;            // whether the last tap was the first of a row of quick ones
        std::string For;                // the name of what the first quick tap hit
    } Taps;
    struct Gone {
        std::string Name;
        std::vector<Stay> Stays;
        std::vector<Rect> Covers;
        WeakRef<const Panel> Layer;  // the layer in which it lay, such as that of all dialogs

        auto StayAt(double time) const {
            return std::ranges::find_if(Stays, [&](const Stay& each) { return each.Until > time; });
        }

        // Whether the part was shown, and at this place, for long enough to be noticed. One that glides slowly may have
        // been.
        bool WasNoticed(const Vector2& place, double time) const {
            const auto hidden = std::ranges::find_if(
                Stays.rbegin(), Stays.rend(), [](const Stay& each) { return each.Place.width <= 0; });
            const auto stay = StayAt(time);
            auto came = stay;
            while (came != Stays.begin() && (came == stay || came->Place.Contains(place))) --came;
            const bool isPassing = stay != Stays.end() && came != stay && !came->Place.Contains(place)
                && stay->Until - came->Until <= Times::SEEN;
            return !isPassing && (hidden == Stays.rend() || Stays.back().Until - hidden->Until > Times::SEEN);
        }

        bool WasAt(const Vector2& place, double time, float slack) const {
            const auto stay = StayAt(time);
            if (stay == Stays.end() || stay->Place.width <= 0) return false;
            // Edges count as covered: a part that ends where its cover ends was covered there, too.
            const auto reaches = [&](const Rect& rect, float far) {
                return distance(place, glm::clamp(place, rect.Min(), rect.Max())) <= far;
            };
            return reaches(stay->Place, slack)
                && std::ranges::none_of(Covers, [&](const Rect& cover) { return reaches(cover, 0); });
        }
    };
    std::vector<Gone> Gone;
    struct Surprise {
        WeakRef<const SceneObject> What;
        double Since;
    };
    std::vector<Surprise> Surprises;  // surprises by single dialogs; `StartledAt` is that of the whole game
    double StartledAt = -1, HandAt = -1, ClosedAt = -1, ClosedByItselfAt = -1;
    bool IsOn = false, IsMakingWay = false;
} sIntent;

static double Now() { return World::Current().Now(); }

// False when `since` lies ahead, as the clock may have begun anew.
static bool IsWithin(double seconds, double since, double now) {
    return since >= 0 && now >= since && now < since + seconds;
}

static bool IsWithin(double seconds, double since) { return since >= 0 && IsWithin(seconds, since, Now()); }

void Intent::SetOn(bool isOn) {
    sIntent = {};
    sIntent.IsOn = isOn;
}

bool Intent::IsOn() { return sIntent.IsOn; }

// ---- What the player does ----

void Intent::NoteHand() {
    if (sIntent.IsOn) sIntent.HandAt = Now();
}

bool Intent::IsAnswer() { return !sIntent.IsOn || IsWithin(Times::ANSWER, sIntent.HandAt); }

Intent::MakingWay::MakingWay() { sIntent.IsMakingWay = true; }

Intent::MakingWay::~MakingWay() { sIntent.IsMakingWay = false; }

bool Intent::IsMakingWay() { return sIntent.IsMakingWay; }

void Intent::BeginAnew() { sIntent.Taps = {}; }

void Intent::MoveTo(const Vector2& place) {
    constexpr float FINGER = 40;
    if (distance(place, sIntent.Taps.Place) >= FINGER) BeginAnew();
}

void Intent::NoteTap(const Vector2& place, double since) {
    MoveTo(place);
    auto& taps = sIntent.Taps;
    constexpr double USUAL = 0.1;  // nobody notices shorter waits
    const double now = Now() > since + USUAL ? since : Now();
    taps.IsFirst = !IsWithin(Times::QUICK, taps.Last, now);
    if (taps.IsFirst) taps.Began = now;
    if (!IsWithin(Times::REST, taps.Last, now)) taps.HandCame = now;
    taps.Before = std::exchange(taps.Last, now);
    taps.Place = place;
}

double Intent::DecidedAt() { return sIntent.Taps.Last - Times::REACTION; }

// Whether something else was seen here when the player decided to press than what is here now.
static bool HasChanged(const HitArea* now, const std::string& name, const Vector2& place) {
    const double then = Intent::DecidedAt();
    bool hasChanged = now && !now->WasAt(place, then);
    // How far a press may miss what has gone: not at all where it hits another button, as these stand side by side.
    const float slack = now ? 0 : Intent::STIRS;
    // Of several parts that have gone together, such as a message and a row behind it, the one in front counts.
    const Panel* front = nullptr;
    for (const auto& gone : sIntent.Gone)
        if (gone.Layer && (!front || gone.Layer->IsInFrontOf(*front)) && gone.WasAt(place, then, slack)
            && gone.WasNoticed(place, then))
            front = gone.Layer.Get();
    // A card that its list has made anew may be back without the button that lay on it.
    const std::string inside = now ? now->Object().Path() + "/" : "";
    bool isBack = false, hasLostPart = false;
    for (const auto& gone : sIntent.Gone) {
        if (!gone.WasAt(place, then, slack)) continue;
        isBack |= gone.Name == name && (!front || gone.Layer.Get() == front);
        const bool wasNoticed = gone.WasNoticed(place, then);
        hasLostPart |= wasNoticed && now && gone.Name.starts_with(inside);
        hasChanged |= wasNoticed;
    }
    return isBack ? hasLostPart : hasChanged;
}

static bool IsFor(HitArea::Hand hand, double shownAt) {
    const auto& taps = sIntent.Taps;
    if (hand != HitArea::Hand::NEW) return shownAt <= taps.Began && (hand == HitArea::Hand::ANY || taps.IsFirst);
    // The button may be the answer to the tap before, and lie where that one's button was.
    const bool isAnswer = taps.Before >= 0 && shownAt > taps.Before;
    const bool wasSeen = taps.Last >= shownAt + 2 * Times::REST;  // a player who still taps after that time means it
    return (shownAt <= taps.HandCame || wasSeen) && !(isAnswer && taps.Last < shownAt + Times::REST);
}

static bool IsStartlingAt(const SceneObject* part, double now) {
    // `now` is the time of a press, which may be older than the surprise.
    const auto isNew = [&](double since) { return since >= 0 && since <= Now() && now < since + Times::SURPRISE; };
    const auto isIn = [&](const auto& surprise) {
        return isNew(surprise.Since) && surprise.What && part->IsInSubtreeOf(*surprise.What);
    };
    return isNew(sIntent.StartledAt) || (part && std::ranges::any_of(sIntent.Surprises, isIn));
}

bool Intent::IsMeant(const HitArea* hit, const Vector2& place) {
    const SceneObject* part = hit ? &hit->Object() : nullptr;
    const bool isReady = !IsStartlingAt(part, sIntent.Taps.Last) && (!hit || IsFor(hit->TakenBy(), hit->ShownAt()));
    const std::string name = NameOf(part);
    const bool isLate = sIntent.IsOn && HasChanged(hit, name, place);
    auto& taps = sIntent.Taps;
    if (taps.IsFirst) taps.For = isLate ? "what has gone" : name;
    const bool isForSame = name == taps.For || (!sIntent.IsOn && hit);
    return isReady && !isLate && isForSame;
}

// ---- What the player sees ----

static const Panel* LayerOf(const SceneObject& part) {
    const SceneObject* place = &part;
    while (place->Parent() && place->Parent()->Parent()) place = place->Parent();
    return place->Get<Panel>();
}

void Intent::NoteGone(const SceneObject& part, std::vector<Stay> stays, std::vector<Rect> covers) {
    if (IsAnswer()) return;
    std::erase_if(sIntent.Gone, [](const auto& gone) { return !IsWithin(Times::MEMORY, gone.Stays.back().Until); });
    sIntent.Gone.push_back({NameOf(&part), std::move(stays), std::move(covers), LayerOf(part)});
}

void Intent::Startle(const SceneObject* what) {
    if (!what) return void(sIntent.StartledAt = Now());
    std::erase_if(sIntent.Surprises, [](const auto& old) { return !IsWithin(Times::MEMORY, old.Since); });
    sIntent.Surprises.push_back({what, Now()});
}

bool Intent::IsStartling(const SceneObject* part) {
    const bool isAnything = sIntent.StartledAt >= 0 || !sIntent.Surprises.empty();
    return isAnything && IsStartlingAt(part, Now());
}

std::string Intent::NameOf(const SceneObject* part) {
    return part ? fmt::format("{} {}", part->Path(), ItemAt(*part)) : "";
}

// ---- The Back key ----

void Intent::NoteClosed() {
    sIntent.ClosedAt = Now();
    if (!IsAnswer()) sIntent.ClosedByItselfAt = Now();
}

bool Intent::IsBackLate() { return IsWithin(Times::REACTION, sIntent.ClosedByItselfAt); }

bool Intent::HasJustClosed() { return sIntent.IsOn && IsWithin(Times::TWO_BACKS, sIntent.ClosedAt); }

}  // namespace qd
