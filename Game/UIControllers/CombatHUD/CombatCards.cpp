// The player's own ships in a battle, as cards under the tabs of their groups.
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/UIControllers/CombatHUD/CardStrip.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Views/BattleOrders.h"
#include "Game/Views/CombatView.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// One ship. A tap chooses it alone.
class CombatCard : public ZelBehaviour {
    DESCRIBED(CombatCard, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Picture);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Bars);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Dead);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Escaped);
    METHOD(OnCardSelect);
    DESCRIBED_END
    void Init(CombatShipController& ship) {
        mShip = &ship;
        m_Path->SetPath("/" + ship.FullContextStr());
    }
    bool IsGone() const { return !mShip || mShip->IsDisposed() || mShip->Vitals.IsDead() || mShip->Vitals.HasEscaped(); }
    // Null until its model is there, and once it is gone.
    Ship* Shown() const { return CombatView::Current() && !IsGone() ? CombatView::Current()->GetShipFromId(mShip->ServerIndex()) : nullptr; }
    bool IsSelected() const { return Shown() && CombatView::Current()->Orders().IsShipSelected(*Shown()); }
    void OnCardSelect() { if (Ship* ship = Shown()) CombatView::Current()->Orders().SelectOnlyThisShip(*ship); }
protected:
    void OnFrame() override {
        m_Button->SetSelected(IsSelected());
        if (!IsGone() || std::exchange(mIsMarked, true)) return;
        constexpr float FAINT = 0.3f;
        m_Picture->SetAlpha(FAINT);
        m_Bars->SetActive(false);
        (mShip && mShip->Vitals.HasEscaped() ? m_Escaped : m_Dead)->SetActive(true);
    }
private:
    WeakRef<CombatShipController> mShip;
    bool mIsMarked = false;
};
DESCRIBE(CombatCard)

// The number of a group over its cards. A tap chooses all of its ships.
class CombatCardGroupTab : public ZelBehaviour {
    DESCRIBED(CombatCardGroupTab, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    REQUIRED_FIELD(WeakRef<Label>, m_GroupLabel);
    METHOD(OnTabClicked);
    DESCRIBED_END
    void Init(int group, std::vector<WeakRef<CombatCard>> cards) {
        m_GroupLabel->SetText(ToText(group + 1));
        mCards = std::move(cards);
    }
    void OnTabClicked() {
        CombatView* view = CombatView::Current();
        if (!view || std::ranges::all_of(mCards, [](const auto& card) { return card->IsGone(); })) return;
        view->Orders().UnselectAllShips();
        for (const auto& card : mCards)
            if (Ship* ship = card->Shown()) view->Orders().SelectShip(*ship, true, &card == &mCards.front() ? BattleOrders::Voice::SPEAKS : BattleOrders::Voice::SILENT);
    }
protected:
    void OnFrame() override {
        const bool isAnyLeft = std::ranges::any_of(mCards, [](const auto& card) { return !card->IsGone(); });
        m_Button->SetSelected(isAnyLeft && std::ranges::all_of(mCards, [](const auto& card) { return card->IsGone() || card->IsSelected(); }));
    }
private:
    std::vector<WeakRef<CombatCard>> mCards;
};
DESCRIBE(CombatCardGroupTab)

// Lays out the cards when the battle begins. Whoever only watches has none.
class CombatCardManager : public ZelBehaviour {
    DESCRIBED(CombatCardManager, ZelBehaviour)
public:
    FIELD(TemplateRef, m_CombatCardTemplate);
    FIELD(TemplateRef, m_TabTemplate);
    FIELD(float, m_Gap) = 0;                            // between cards
    FIELD(float, m_GroupGap) = 0;
    FIELD(float, m_TabHeight) = 0;                      // where tabs stand
    DESCRIBED_END
protected:
    void OnCreated() override;
};
DESCRIBE(CombatCardManager)

void CombatCardManager::OnCreated() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    if (!battle || battle->IsReplay() || battle->IsPlayerSpectator()) return;
    std::vector<CombatShipController*> ships;
    std::vector<int> groups;
    for (const auto& ship : battle->Ships()) {
        if (!ship->Owner.IsPlayerOwnShip || ship->Spawn.ShipWasSpawned()) continue;
        ships.push_back(ship.Get());
        groups.push_back(ship->GroupIndex);
    }
    const CardStrip strip(groups);
    float x = 0;
    for (const CardStrip::Run& run : strip.Runs()) {
        const float left = x;
        std::vector<WeakRef<CombatCard>> cards;
        for (const size_t index : run.Ships) {
            ships[index]->GroupIndex = run.Group;       // the ship itself shows it as well
            SceneObject& card = AddRowTo(Object(), *m_CombatCardTemplate.Get());
            card.SetLocalPosition({x, 0, 0});
            x += static_cast<float>(card.Get<Widget>()->Width()) + m_Gap;
            cards.emplace_back(card.Get<CombatCard>())->Init(*ships[index]);
        }
        SceneObject& tab = AddRowTo(Object(), *m_TabTemplate.Get());
        tab.SetLocalPosition({left, m_TabHeight, 0});
        tab.Get<Widget>()->SetSize(ToInt(x - m_Gap - left), tab.Get<Widget>()->Height());
        tab.Get<CombatCardGroupTab>()->Init(run.Group, std::move(cards));
        x += m_GroupGap - m_Gap;
    }
    NOT_BUILT("cards are dragged into other groups, which the server keeps; they fire abilities");
}

}  // namespace qd
