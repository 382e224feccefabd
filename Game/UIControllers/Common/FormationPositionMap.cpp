#include "Game/UIControllers/Common/FormationPositionMap.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/UIControllers/Common/ColorNamed.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Sprite.h"
#include <numeric>

namespace qd {

DESCRIBE(FormationPositionMap)

const FleetFormationParams::Formation* FormationPositionMap::Find(std::string_view type) {
    constexpr std::string_view FOLDER = "config/formation/", ENDING = ".txt";
    const Context* definition = Context::Root().Exists("objects." + std::string(type));
    std::string name = definition ? definition->GetValueOrElse("rootPath", "") : "";
    if (name.starts_with(FOLDER)) name.erase(0, FOLDER.size());
    if (name.ends_with(ENDING)) name.erase(name.size() - ENDING.size());
    const Template* content = name.empty() ? nullptr : Template::Find("GameAssets/Fleet/Formations");
    const auto* params = content ? content->Root().Get<FleetFormationParams>() : nullptr;
    if (!params) return nullptr;
    const auto found = std::ranges::find(params->Formations, name, &FleetFormationParams::Formation::Name);
    if (found == params->Formations.end()) log.Warn("fleet formation is null for formation type: ", name);
    return found == params->Formations.end() ? nullptr : &*found;
}

// The smallest difference between two different values, or -1 if all values are equal.
static float SmallestGap(std::vector<float> values) {
    std::ranges::sort(values);
    float gap = -1;
    for (size_t i = 1; i < values.size(); ++i)
        if (const float distance = values[i] - values[i - 1]; distance > 0 && (gap < 0 || distance < gap))
            gap = distance;
    return gap;
}

// On the map the fleet flies upwards, so the formation's x axis is vertical there, and its y axis points to the right.
FormationPositionMap::Layout FormationPositionMap::Fit(
    const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize) {
    const size_t ships = formation.Positions.size();
    const bool isOverridden = formation.OverridePositions.size() >= ships && ships > 0;
    const std::vector<Vector2>& points = isOverridden ? formation.OverridePositions : formation.Positions;
    Vector2 low(0), high(0);
    std::vector<float> xs, ys;
    for (size_t i = 0; i < ships; ++i) {
        low = min(low, points[i]);
        high = max(high, points[i]);
        xs.push_back(points[i].x);
        ys.push_back(points[i].y);
    }
    const float step = isOverridden ? 1 : std::max(SmallestGap(xs), SmallestGap(ys));
    if (step <= 0) return {iconSize, std::vector<Vector2>(ships, Vector2(0))};  // all ships are at one place
    const Vector2 extent = high - low, middle = isOverridden ? Vector2(0) : (low + high) / 2.f;
    const float room = std::floor(std::min(map.y / (extent.x / step + 1), map.x / (extent.y / step + 1)));
    Layout layout{std::clamp(ToInt(room), 1, iconSize), {}};
    for (size_t i = 0; i < ships; ++i) {
        const Vector2 place = (points[i] - middle) / step * static_cast<float>(layout.IconSize);
        layout.Places.emplace_back(place.y, place.x);
    }
    return layout;
}

FormationPositionMap::Layout FormationPositionMap::FitAsInBattle(
    const FleetFormationParams::Formation& formation, const Vector2& map, int iconSize) {
    // `AHEAD` is the way from a ship to the next one in front of it. All lengths here are scaled later, so that the
    // formation fits the map.
    constexpr Vector2 AHEAD{1.7f, -1.05f};
    // The way from a ship to the next one beside it, on a wide map (`FLAT`) and on a high one (`STEEP`).
    constexpr Vector2 FLAT{0.9f, 0.64f}, STEEP{0.72f, 0.88f};
    constexpr float WIDE = 1.7f, HIGH = 1.25f;  // the width and height that one ship takes up
    constexpr int UNIT = 100;
    const Vector2 aside = mix(FLAT, STEEP, std::clamp((map.y / map.x - 0.85f) * 2.5f, 0.f, 1.f));
    Layout layout = Fit(formation, Vector2(1e6f), UNIT);
    Vector2 low(0), high(0);
    for (Vector2& place : layout.Places) {
        place = (AHEAD * place.y - aside * place.x) / static_cast<float>(UNIT);
        low = min(low, place);
        high = max(high, place);
    }
    const Vector2 steps = map / (high - low + Vector2(WIDE, HIGH));
    const float step = std::min(steps.x, steps.y);
    for (Vector2& place : layout.Places) place = (place - (low + high) / 2.f) * step;
    layout.IconSize = std::min(ToInt(step * WIDE), iconSize);
    return layout;
}

void FormationPositionMap::OnCreated() {
    ContextBindComponent::OnCreated();
    if (auto* area = Object().Get<Widget>()) area->OnDimensionsChanged.Add<&FormationPositionMap::FitAgain>(this);
}

std::string_view FormationPositionMap::GetBindString() {
    mBindString = "[" + m_Type + "]";
    for (int i = 0; i < BaseFleetController::MAX_SHIPS && !m_Ships.empty(); ++i)
        mBindString += "[" + m_Ships + "." + ToText(i) + ".Id]";
    return mBindString;
}

void FormationPositionMap::FitAgain() {
    if (mIsShown) ForceFullRebind();
}

void FormationPositionMap::UpdateValue(Context& context) {
    const Template* icon = m_Icon.Get();
    const auto* area = Object().Get<Widget>();
    if (!icon || !area) return;
    RowRecycler icons(Object(), icon);
    const FleetFormationParams::Formation* formation = Find(context.GetValueOrElse(m_Type, ""));
    mIsShown = formation != nullptr;
    if (!formation) return;
    const bool isFleet = !m_Ships.empty();
    const Layout layout = (isFleet ? &FitAsInBattle : &Fit)(
        *formation, Vector2(area->Width(), area->Height()), m_DefaultIconSize);
    const auto size = static_cast<float>(layout.IconSize);
    std::vector<size_t> order(layout.Places.size());
    std::iota(order.begin(), order.end(), size_t{0});
    // nearer ships are drawn over farther ones
    if (isFleet) std::ranges::sort(order, std::greater(), [&](size_t i) { return layout.Places[i].y; });
    for (const size_t i : order) {
        SceneObject& ship = icons.Next();
        ship.SetLocalPosition({layout.Places[i], 0});
        const std::string picture = isFleet ? context.GetValueOrElse(m_Ships + "." + ToText(i) + ".picture", "") : "";
        if (auto* sprite = ship.Get<Sprite>()) {
            // relative to the size of an icon: a ship's picture, and the mark for a free place
            constexpr Vector2 PICTURE{1, 0.75f}, FREE{0.5f, 0.25f};
            const char* place = isFleet ? "place.free" : "icon.ship";
            if (isFleet) sprite->Resize((picture.empty() ? FREE : PICTURE) * size);
            else sprite->Resize(Vector2(size));
            sprite->SetName(picture.empty() ? place : picture);
            sprite->SetColor(isFleet ? Color::WHITE : ColorNamed("accent"));
        }
        auto* number = ship.GetInSubtree<Label>();
        if (!number) continue;
        number->SetText(m_ShowIndex ? ToText(i + 1) : "");
        Vector2 place(0, size * -0.5f - 8);
        if (isFleet) place = picture.empty() ? Vector2(0) : Vector2(-0.52f, 0.1f) * size;
        number->Object().SetLocalPosition({place, 0});
    }
}

}  // namespace qd
