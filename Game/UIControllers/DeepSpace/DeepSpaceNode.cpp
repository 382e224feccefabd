#include "Game/UIControllers/DeepSpace/DeepSpaceNode.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/UIControllers/DeepSpace/ChartLayout.h"
#include "Game/UIControllers/DeepSpace/DeepSpacePanel.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/WidgetDepths.h"
#include <glm/trigonometric.hpp>
#include <numbers>

namespace qd {

DESCRIBE(SectorLook)
DESCRIBE(DeepSpaceNode)
DESCRIBE(DeepSpaceLink)

void DeepSpaceNode::Init(DeepSpacePanel& panel, int id, const SectorLook& look) {
    mPanel = &panel;
    mId = id;
    m_Path->SetPath(id == 0 ? std::string("/dialog.deepSpacePanel.home") : "/nonResidentialSectorThemes." + ToText(id));
    mLook = look;
    m_Picture->SetTexture(look.Picture);
    m_Light->SetColor(look.Light);
    SetLarger(1);
}

void DeepSpaceNode::SetLarger(float factor) {
    if (std::exchange(mLarger, factor) == factor) return;
    mSize = mLook.Size * mLook.Disc * factor;
    const auto setSize = [](Widget& part, float size) { part.SetSize(ToInt(size), ToInt(size)); };
    setSize(*m_Picture, mLook.Size * factor);
    setSize(*m_Light, mSize * 2.8f);
    setSize(*m_Arcs, mSize * 1.45f);
    setSize(*m_Dashes, mSize * 1.3f);
    setSize(*m_TapArea, mSize + 90);
    m_TapArea->Object().SetLocalPosition({0, -22, 0});
    PlaceFleets();
    SetZoom(0, 0, 1);
    PlaceRules();
}

void DeepSpaceNode::SetPlace(Vector2 place) {
    Object().SetLocalPosition({place, 0});
    PlaceFleets();
}

// Places the signs of the fleets at the upper left of the sector, beside its names. In the left half of the chart they
// are at the right, since there is no room near the border.
void DeepSpaceNode::PlaceFleets() const {
    const bool isAtLeft = Place().x < -1;
    const Vector2 corner = isAtLeft ? Vector2(0.46f, 0.2f) : Vector2(-0.4f, 0.34f);
    m_Fleets->Object().SetLocalPosition({corner * mSize, 0});
    m_Fleets->SetPivot({isAtLeft ? 0.f : 1.f, 0});
    m_Fleets->RepositionLater();
}

void DeepSpaceNode::SelectNode() {
    if (mPanel) mPanel->SelectNode(*this);
}

void DeepSpaceNode::SetZoom(float zoomedIn, float dimmed, float scale, bool hasRoom) {
    constexpr float DIMMED = 0.34f, LARGER = 0.7f, GAP_ABOVE_NAMES = 6, WORDS = 1.1f;
    mZoomedIn = zoomedIn;
    const float own = std::lerp(1.f, (1 + LARGER) / mLarger, zoomedIn),
                words = std::lerp(1.f, WORDS, scale - 1) / scale;
    Object().Get<Widget>()->SetAlpha(std::lerp(1.f, DIMMED, dimmed));
    for (Widget* part : {static_cast<Widget*>(m_Picture.Get()), static_cast<Widget*>(m_Light.Get()),
             static_cast<Widget*>(m_Arcs.Get()), m_Dashes.Get()})
        part->Object().SetLocalScale({own, own, 1});
    m_Labels->Object().SetLocalPosition({0, -mSize * 0.6f * own - GAP_ABOVE_NAMES, 0});
    m_Labels->Object().SetLocalScale({words, words, 1});
    m_Labels->SetAlpha(1 - (hasRoom ? zoomedIn : std::max(zoomedIn, dimmed)));
    m_Marks->SetAlpha(std::clamp(1 - 2 * std::max(zoomedIn, dimmed), 0.f, 1.f));
    m_Arcs->Object().SetActive(mIsViewed || zoomedIn > 0);
    // at the larger size another picture is used, so that its lines aren't thicker
    m_Arcs->SetName(zoomedIn > 0.5f ? "chart.arcs.near" : "chart.arcs");
}

Rect DeepSpaceNode::Names() const {
    constexpr float MARGIN_X = 6, HEIGHT = 44;
    if (m_Labels->FinalAlpha() <= 0) return {};
    const float scale = m_Labels->Object().LocalScale().x,
                half = (std::max(-m_Name->PositionOf(0).x, -m_Until->PositionOf(0).x) + MARGIN_X) * scale;
    const Vector2 top = Place() + Vector2(m_Labels->Object().LocalPosition());
    return Rect::Between(top - Vector2(half, (HEIGHT + MARGIN_X) * scale), top + Vector2(half, MARGIN_X * scale));
}

void DeepSpaceNode::ShowMarks(bool isViewed, bool isInJumpRange) {
    mIsViewed = isViewed;
    m_Arcs->Object().SetActive(mIsViewed || mZoomedIn > 0);
    m_Dashes->Object().SetActive(isInJumpRange);
}

void DeepSpaceNode::ShowFleets(const std::vector<Ref<ProxyFleet>>& here, const std::vector<Ref<ProxyFleet>>& coming) {
    std::string shown;
    for (const auto& fleet : coming) (shown += fleet->Id()) += '>';
    for (const auto& fleet : here) (shown += fleet->Id()) += ' ';
    if (std::exchange(mShownFleets, shown) == shown) return;
    for (const Ref<SceneObject>& old : std::vector(m_Fleets->Object().Children())) old->Destroy();
    const auto add = [&](const ProxyFleet& fleet, const TemplateRef& content) {
        if (auto* path = content.Get() ? AddChild(m_Fleets->Object(), *content.Get()).Get<ContextPathComponent>()
                                       : nullptr)
            path->SetPath(fleet.Path());
    };
    for (const auto& fleet : coming) add(*fleet, m_ComingFleet);
    for (const auto& fleet : here) add(*fleet, m_Fleet);
}

// Places the signs of the sector. The first one, which stands for an event, is at the lower left. The others stand for
// the sector's rules, and are at the lower right.
void DeepSpaceNode::PlaceRules() const {
    constexpr float BESIDE = 16, STEP = 40, LEFT = 210, RIGHT = -30;
    std::vector<SceneObject*> rules;
    for (const Ref<SceneObject>& rule : m_Rules->Children())
        if (rule->IsActive() && rule.Get() != m_Rules->Children().front().Get()) rules.push_back(rule.Get());
    const auto place = [&](SceneObject& rule, float degrees) {
        const float angle = glm::radians(degrees), distance = mSize * 0.45f + BESIDE * 0.5f;
        rule.SetLocalPosition({std::cos(angle) * distance, std::sin(angle) * distance, 0});
    };
    for (size_t i = 0; i < rules.size(); ++i)
        place(*rules[i], RIGHT + STEP * (static_cast<float>(i) - static_cast<float>(rules.size() - 1) / 2));
    if (!m_Rules->Children().empty()) place(*m_Rules->Children().front(), LEFT);
}

void DeepSpaceNode::OnFrame() {
    constexpr double TURN = 12;  // seconds in which the arcs turn around once
    if (m_Arcs->Object().IsActive())
        m_Arcs->Object().SetLocalRotation(
            Quaternion(Vector3(0, 0, std::fmod(TimeManager::GetTimeSeconds() / TURN, 1.0) * 2 * std::numbers::pi)));
    if (TimeManager::TimeFifthSecondPassed) PlaceRules();
}

// ---- Lines between sectors ----

void DeepSpaceLink::Join(const DeepSpaceNode& first, const DeepSpaceNode& second) {
    const auto [from, to] = ChartLayout::LinkBetween({first.Place(), first.Names()}, {second.Place(), second.Names()});
    const Vector2 way = to - from;
    Object().SetLocalPosition({(from + to) / 2.f, 0});
    Object().SetLocalRotation(Quaternion(Vector3(0, 0, std::atan2(way.y, way.x))));
    m_Line->SetWidth(ToInt(std::round(length(way))));
    m_Glow->SetWidth(ToInt(std::round(length(way))));
}

void DeepSpaceLink::SetLit(bool isLit) {
    m_Line->Object().SetActive(!isLit);
    m_Glow->Object().SetActive(isLit);
}

void DeepSpaceLink::SetAlpha(float alpha) { Object().Get<Widget>()->SetAlpha(alpha); }

}  // namespace qd
