// The cards of the player's own ships in a battle, with a tab for each group above them.
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/UIControllers/CombatHUD/CardStrip.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

static constexpr float SLIDES = 16;  // how fast cards slide to their places; a higher value is faster

class CombatCardManager;

// The button of a ship's ability. It shows whether the ability is ready, active or used up, or in how many seconds it
// will be ready. Some abilities are charged while the button is held.
class CombatAbility : public ZelBehaviour {
    DESCRIBED(CombatAbility, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_Frame);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Icon);
    REQUIRED_FIELD(WeakRef<Label>, m_Seconds);
    REQUIRED_FIELD(WeakRef<Label>, m_Key);
    METHOD(OnPress);
    DESCRIBED_END
    void SetNumber(size_t card) { m_Key->SetText(card < KEYS.size() ? KEYS.substr(card, 1) : ""); }
    void Show(CombatShipController* ship);  // null if the ship is lost or has left
    void OnPress(bool isDown);
private:
    // the key for each ship's ability, in the order of the ships' numbers
    static constexpr std::string_view KEYS = "QWERTY";
    WeakRef<CombatShipController> mShip;
    bool mIsHeld = false;
};
DESCRIBE(CombatAbility)

void CombatAbility::OnPress(bool isDown) {
    if (!mShip || isDown == mIsHeld) return;
    if (isDown && !mShip->Abilities.First()->CanStart()) return;
    mIsHeld = isDown;
    isDown ? mShip->Abilities.StartAbilityCharge() : mShip->Abilities.EndAbilityCharge();
}

void CombatAbility::Show(CombatShipController* ship) {
    const ShipAbility* ability = ship ? ship->Abilities.First() : nullptr;
    mShip = ability ? ship : nullptr;
    Object().SetActive(ability != nullptr);
    if (!ability) return void(mIsHeld = false);
    const bool isOn = !ability->Is(ShipAbility::INACTIVE), isReady = ability->CanStart();
    const bool isCounting = !isOn && !isReady && ability->Timer() > 0 && ability->NumCharges() != 0;
    const char* frame = isReady ? "ability.ready" : "ability";
    m_Frame->SetName(isOn ? "ability.on" : frame);
    m_Icon->Object().SetActive(!isCounting);
    Color32 color = isOn ? Color32(0xFF, 0xFF, 0xFF) : Color32(0x7F, 0x93, 0xA6);
    if (isReady) color = Color32(0x04, 0x20, 0x2E);
    m_Icon->SetColor(color);
    m_Seconds->SetText(isCounting ? ToText(static_cast<int>(std::ceil(ability->Timer()))) : "");
}

// The card of one ship. A tap selects only this ship, a double tap also moves the camera to it, and dragging puts the
// card into another group. If the ship is gone, another ship may get its card.
class CombatCard : public ZelBehaviour {
    DESCRIBED(CombatCard, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Picture);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Bars);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Dead);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Escaped);
    // shown if the ship has fled on its own because it was badly damaged
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Fled);
    REQUIRED_FIELD(WeakRef<CombatAbility>, m_Ability);
    REQUIRED_FIELD(WeakRef<Label>, m_Name);
    METHOD(OnCardSelect);
    METHOD(OnDoubleClick);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);

    DESCRIBED_END
    void Init(CombatCardManager& manager, CombatShipController& ship, size_t number) {
        mManager = &manager;
        mShip = &ship;
        mNumber = number;
        mGoneAt = 0;
        mLeastHealth = 1;
        m_Picture->SetAlpha(1);
        m_Bars->SetActive(true);
        for (const auto& sign : {m_Dead, m_Escaped, m_Fled}) sign->SetActive(false);
        m_Ability->SetNumber(number);
        m_Path->SetPath(ship.Path());
        // without the colours in the name, so that all cards look alike
        m_Name->SetText(StringUtil::StripHTML(ship.Node().Process("[type.name]")));
    }

    CombatShipController* Controller() const { return mShip.Get(); }

    bool IsGone() const {
        return !mShip || mShip->IsDisposed() || mShip->Vitals.IsDead() || mShip->Vitals.HasEscaped();
    }

    // Whether another ship may get this card. After a ship is gone, the player first gets some time to read why.
    bool IsFree() const {
        constexpr double TIME_TO_READ = 4;
        return mGoneAt > 0 && TimeManager::GetTimeSeconds() - mGoneAt > TIME_TO_READ;
    }

    // The ship as the battle's view draws it. Null until its model is loaded, and after the ship is gone.
    Ship* Shown() const {
        return CombatView::Current() && !IsGone() ? CombatView::Current()->GetShipFromId(mShip->ServerIndex())
                                                  : nullptr;
    }

    bool IsChosen() const { return Shown() && CombatView::Current()->Orders().IsShipSelected(*Shown()); }

    // If all ships are selected, no card is highlighted.
    bool IsSelected() const { return IsChosen() && !CombatView::Current()->Orders().AreAllShipsSelected(); }

    void OnCardSelect() {
        if (Ship* ship = Shown()) CombatView::Current()->Orders().SelectOnlyThisShip(*ship);
    }

    void OnDoubleClick() {
        if (Ship* ship = Shown()) CombatView::Current()->ScrollToShip(*ship);
    }

    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();

    void SetPlace(float x) { mPlace = x; }

    void JumpTo(float x) { SetPlace(x), Object().SetLocalPosition({x, 0, 0}); }

    float Width() const { return static_cast<float>(Object().Get<Widget>()->Width()); }
protected:
    void OnFrame() override;
private:
    SceneObject& DestroyedOrFledMark() const;
    WeakRef<CombatCardManager> mManager;
    WeakRef<CombatShipController> mShip;
    size_t mNumber = 0;
    float mPlace = 0;
    double mGoneAt = 0;  // when the ship was lost or left, or 0
    // the ship's lowest health in this battle; after a repair, its present health is higher
    float mLeastHealth = 1;
};
DESCRIBE(CombatCard)

// The tab above the cards of a group, which shows the group's number. A tap selects all ships of the group.
class CombatCardGroupTab : public ZelBehaviour {
    DESCRIBED(CombatCardGroupTab, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    REQUIRED_FIELD(WeakRef<Label>, m_GroupLabel);
    METHOD(OnTabClicked);

    DESCRIBED_END
    void Init(int group, float height) {
        m_GroupLabel->SetText(ToText(group + 1));
        Object().SetLocalPosition({0, height, 0});
    }

    // `isAimedAt`: a card that is being dragged would join this group, so the tab is highlighted.
    void SetCards(std::vector<WeakRef<CombatCard>> cards, bool isAimedAt);
    void OnTabClicked();
protected:
    void OnFrame() override;
private:
    bool IsThere() const {
        return std::ranges::any_of(mCards, [](const auto& card) { return !card->IsGone(); });
    }

    // includes the cards of lost ships, since the tab is as wide as all its cards
    std::vector<WeakRef<CombatCard>> mCards;
    bool mIsAimedAt = false;
};
DESCRIBE(CombatCardGroupTab)

void CombatCardGroupTab::OnTabClicked() {
    CombatView* view = CombatView::Current();
    if (!view) return;
    std::vector<Ship*> ships;
    for (const auto& card : mCards) ships.push_back(card ? card->Shown() : nullptr);
    view->Orders().SelectGroup(ships);
}

void CombatCardGroupTab::SetCards(std::vector<WeakRef<CombatCard>> cards, bool isAimedAt) {
    mCards = std::move(cards);
    mIsAimedAt = isAimedAt;
    Object().SetActive(IsThere());
    if (IsThere()) OnFrame();
}

void CombatCardGroupTab::OnFrame() {
    if (!IsThere()) return Object().SetActive(false);
    float left = std::numeric_limits<float>::max(), right = -left;
    for (const auto& card : mCards) {
        const float x = card->Object().LocalPosition().x;
        left = std::min(left, x);
        right = std::max(right, x + card->Width());
    }
    Object().SetLocalPosition({left, Object().LocalPosition().y, 0});
    Object().Get<Widget>()->SetSize(ToInt(right - left), Object().Get<Widget>()->Height());
    m_Button->SetSelected(mIsAimedAt
        || std::ranges::all_of(mCards, [](const auto& card) { return card->IsGone() || card->IsSelected(); }));
}

// Makes the cards when the battle begins, and lays them out. Spectators have no cards.
class CombatCardManager : public ZelBehaviour {
    DESCRIBED(CombatCardManager, ZelBehaviour)
public:
    FIELD(TemplateRef, m_CombatCardTemplate);
    FIELD(TemplateRef, m_TabTemplate);
    FIELD(float, m_Gap) = 0;
    FIELD(float, m_GroupGap) = 0;
    FIELD(float, m_TabHeight) = 0;
    DESCRIBED_END
    void PickUp(size_t card);
    void Drag(size_t card);
    void Drop(size_t card);

    bool IsDragged(size_t card) const { return mDragged == card; }

    bool OnGroupAction(ACTION_TYPE action);
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    static constexpr size_t NONE = std::string::npos;

    struct Spot {
        size_t Card;
        float X;
    };  // a card and its position; the gap for the dragged card has `NONE` instead of a card

    void AddCards();
    void PassCardTo(CombatShipController& ship);
    std::vector<Spot> Places() const;
    void FindDropTarget(const Vector2& finger);
    void LayOut();
    void SendGroups();
    void SelectGroup(int group);
    std::vector<size_t> ChosenCards() const;
    void ShiftGroup(int step);
    bool mAreGroupsSent = false;
    size_t mNumShips = 0;
    int mGroup = -1;  // the last group of which the player has selected all ships
    CardStrip mStrip;
    std::vector<WeakRef<CombatCard>> mCards;         // in the order of the ships' numbers
    std::vector<WeakRef<CombatCardGroupTab>> mTabs;  // one for each group
    size_t mDragged = NONE;
    CardStrip::DropTarget mDropTarget;
    float mGrabOffset = 0;  // the distance between the left edge of the dragged card and the finger
};
DESCRIBE(CombatCardManager)

void CombatCard::OnStartDrag() {
    if (Pointer::Shared().CanDragAway() && mManager && !IsGone()) mManager->PickUp(mNumber);
}

void CombatCard::OnDrag() {
    if (mManager) mManager->Drag(mNumber);
}

void CombatCard::OnEndDrag() {
    if (mManager) mManager->Drop(mNumber);
}

void CombatCard::OnFrame() {
    if (mShip && mShip->Vitals.Health() > 0) mLeastHealth = std::min(mLeastHealth, mShip->Vitals.Health());
    m_Button->SetSelected(IsSelected());
    m_Ability->Show(IsGone() ? nullptr : mShip.Get());
    if (mManager && !mManager->IsDragged(mNumber)) {
        const Vector3 now = Object().LocalPosition(), goal(mPlace, 0, 0);
        if (now != goal)
            Object().SetLocalPosition(
                distance(now, goal) < 0.5f ? goal : mix(now, goal, std::min(SLIDES * TimeManager::GetDt(), 1.f)));
    }
    if (!IsGone() || mGoneAt > 0) return;
    mGoneAt = TimeManager::GetTimeSeconds();
    constexpr float GONE_ALPHA = 0.3f;
    if (mManager) mManager->Drop(mNumber);  // if the player is dragging the card
    m_Picture->SetAlpha(GONE_ALPHA);
    m_Bars->SetActive(false);
    DestroyedOrFledMark().SetActive(true);
}

SceneObject& CombatCard::DestroyedOrFledMark() const {
    if (!mShip || mShip->IsDisposed() || !mShip->Vitals.HasEscaped()) return *m_Dead;
    // a ship with more health hasn't fled on its own: the player has sent it away
    constexpr float BADLY_HIT = 0.5f;
    BattleOrders* orders = CombatView::Current() ? &CombatView::Current()->Orders() : nullptr;
    if (!orders || orders->HasSentOut(*mShip) || mLeastHealth >= BADLY_HIT) return *m_Escaped;
    orders->OnNews.Raise(
        Context::Filled("[/s.combat_fled_news]", {StringUtil::StripHTML(mShip->Node().Process("[type.name]"))}));
    return *m_Fled;
}

bool HasCard(const CombatShipController& ship) { return ship.Owner.IsPlayerOwnShip && !ship.Spawn.ShipWasSpawned(); }

void CombatCardManager::OnCreated() { AddCards(); }

// Makes cards for ships that join later. If there is no card left, a new ship gets the card of one that is gone.
void CombatCardManager::AddCards() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    if (!battle || battle->IsReplay() || battle->IsPlayerSpectator()) return;
    const size_t before = mCards.size();
    for (const auto& ship : battle->Ships()) {
        const auto isItsOwn = [&](const auto& card) { return card->Controller() == ship.Get(); };
        if (!HasCard(*ship) || std::ranges::any_of(mCards, isItsOwn)) continue;
        if (mCards.size() == CardStrip::GROUPS) {
            if (!ship->Vitals.IsDead() && !ship->Vitals.HasEscaped()) PassCardTo(*ship);
            continue;
        }
        mStrip.AddShip(ship->GroupIndex);
        const size_t number = mCards.size();
        mCards.emplace_back(AddRowTo(Object(), *m_CombatCardTemplate.Get()).Get<CombatCard>())
            ->Init(*this, *ship, number);
    }
    if (mCards.size() == before) return;
    for (int group = static_cast<int>(mTabs.size()); group < CardStrip::GROUPS; ++group)
        mTabs.emplace_back(AddRowTo(Object(), *m_TabTemplate.Get()).Get<CombatCardGroupTab>())
            ->Init(group, m_TabHeight);
    for (const Spot& spot : Places())
        if (spot.Card != NONE && spot.Card >= before) mCards[spot.Card]->JumpTo(spot.X);
    mAreGroupsSent = false;
    LayOut();
}

void CombatCardManager::PassCardTo(CombatShipController& ship) {
    const auto free = std::ranges::find_if(mCards, [](const auto& card) { return card->IsFree(); });
    if (free == mCards.end()) return;
    const auto number = static_cast<size_t>(free - mCards.begin());
    (*free)->Init(*this, ship, number);
    mStrip.AddToGroup(number, ship.GroupIndex);
    mAreGroupsSent = false;
}

// The groups are sent from here, because the battle's view doesn't exist yet when the cards are made.
void CombatCardManager::OnFrame() {
    const Ref<CombatController> battle = doors::RootView::Combat();
    const size_t ships = battle ? battle->Ships().size() : 0;
    const bool hasOthers = std::exchange(mNumShips, ships) != ships;
    if (hasOthers || std::ranges::any_of(mCards, [](const auto& card) { return card->IsFree(); })) AddCards();
    if (!mAreGroupsSent && !mCards.empty()) SendGroups();
}

// Shows each ship's group at the ship, and sends the groups to the server, which stores them.
void CombatCardManager::SendGroups() {
    LayOut();
    mAreGroupsSent = false;
    const CombatView* view = CombatView::Current();
    if (!view) return;
    view->Orders().OnGroupAction.Set<&CombatCardManager::OnGroupAction>(this);
    std::vector<std::pair<CombatShipController*, int>> groups;
    for (const CardStrip::Card& card : mStrip.Cards())
        if (CombatShipController* ship = mCards[card.Ship]->Controller()) groups.emplace_back(ship, card.Group);
    mAreGroupsSent = view->Orders().PutInGroups(groups);
}

std::vector<CombatCardManager::Spot> CombatCardManager::Places() const {
    std::vector<Spot> places;
    float x = 0;
    int last = -1;
    const auto add = [&](size_t card, int group, float width) {
        if (!places.empty()) x += group >= 0 && group == last ? m_Gap : m_GroupGap;
        places.push_back({card, x});
        x += width;
        last = group;
    };
    const auto addHole = [&] {
        add(NONE, mStrip.GroupAt(mDragged, mDropTarget).value_or(-1), mCards[mDragged]->Width());
    };
    size_t place = 0;
    for (const CardStrip::Card& card : mStrip.Cards()) {
        if (card.Ship == mDragged) continue;
        if (mDragged != NONE && place++ == mDropTarget.Place) addHole();
        add(card.Ship, card.Group, mCards[card.Ship]->Width());
    }
    if (mDragged != NONE && place <= mDropTarget.Place) addHole();
    return places;
}

void CombatCardManager::LayOut() {
    for (const Spot& spot : Places())
        if (spot.Card != NONE && mCards[spot.Card]) mCards[spot.Card]->SetPlace(spot.X);
    const std::optional<int> aimed = mDragged == NONE ? std::nullopt : mStrip.GroupAt(mDragged, mDropTarget);
    for (int group = 0; group < static_cast<int>(mTabs.size()); ++group) {
        std::vector<WeakRef<CombatCard>> cards;
        for (const size_t ship : mStrip.ShipsOf(group))
            if (ship != mDragged) cards.push_back(mCards[ship]);
        mTabs[static_cast<size_t>(group)]->SetCards(std::move(cards), aimed == group);
    }
}

// ---- Keys ----

std::vector<size_t> CombatCardManager::ChosenCards() const {
    std::vector<size_t> chosen;
    for (size_t card = 0; card < mCards.size(); ++card)
        if (mCards[card]->IsChosen()) chosen.push_back(card);
    return chosen;
}

void CombatCardManager::SelectGroup(int group) {
    if (group < 0 || group >= static_cast<int>(mTabs.size()) || mStrip.ShipsOf(group).empty()) return;
    mGroup = group;
    mTabs[static_cast<size_t>(group)]->OnTabClicked();
}

void CombatCardManager::ShiftGroup(int step) {
    const auto selected = std::ranges::find_if(mCards, [](const auto& card) { return card->IsSelected(); });
    const int group = selected == mCards.end() ? mGroup
                                               : mStrip.GroupOf(static_cast<size_t>(selected - mCards.begin()));
    SelectGroup(mStrip.NextGroup(group, step));
}

// Handles the number keys, which make or select groups, and the letter keys, which start abilities.
bool CombatCardManager::OnGroupAction(ACTION_TYPE action) {
    using enum ACTION_TYPE;
    const int typed = InputManager::Inst().LastNumKey() - 1,
              number = std::min(typed, static_cast<int>(mCards.size()) - 1);
    if (action >= SelectContextButton1 && action <= SelectContextButton6Up) {
        const int key = static_cast<int>(action) - static_cast<int>(SelectContextButton1);
        CombatShipController* ship = key % 6 < static_cast<int>(mCards.size())
            ? mCards[static_cast<size_t>(key % 6)]->Controller()
            : nullptr;
        return ship && (key < 6 ? ship->Abilities.StartAbilityCharge() : ship->Abilities.EndAbilityCharge());
    }
    if (const CombatView* view = CombatView::Current(); view && !view->Orders().Rules.CanSelectGroups) return false;
    if (action == SetSelectionAsGroup) mStrip.MakeGroup(ChosenCards(), number);
    else if (action == AddSelectionToGroup)
        for (const size_t card : ChosenCards()) mStrip.AddToGroup(card, number);
    else if (action == SelectGroupFromNumber) {
        SelectGroup(typed);
        return true;
    } else if (action == ShiftGroupSelectionLeft) {
        ShiftGroup(-1);
        return true;
    } else if (action == ShiftGroupSelectionRight) {
        ShiftGroup(1);
        return true;
    } else return false;
    SendGroups();
    return true;
}

// ---- Dragging ----

void CombatCardManager::PickUp(size_t card) {
    constexpr int DRAGGED_DEPTH = 40;
    if (mDragged != NONE) return;
    const auto at = std::ranges::find(mStrip.Cards(), card, &CardStrip::Card::Ship);
    mDropTarget = {.Place = static_cast<size_t>(at - mStrip.Cards().begin())};
    mDragged = card;
    mGrabOffset = Object().ToLocal({Pointer::Shared().WorldPosition(), 0}).x - mCards[card]->Object().LocalPosition().x;
    AdjustDepth(mCards[card]->Object(), DRAGGED_DEPTH);
}

void CombatCardManager::Drag(size_t card) {
    if (mDragged != card) return;
    constexpr float LIFTED = 12;
    const Vector2 finger(Object().ToLocal({Pointer::Shared().WorldPosition(), 0}));
    mCards[card]->Object().SetLocalPosition({finger.x - mGrabOffset, LIFTED, 0});
    FindDropTarget(finger);
    LayOut();
}

// If the finger is over the middle of another card, the two ships would form a group. If it has almost passed the other
// card, that card moves to make room.
void CombatCardManager::FindDropTarget(const Vector2& finger) {
    // the width of a card's left and right edge, as a share of the card's width; a card that is dropped between the
    // edges joins the group
    constexpr float SIDE = 0.22f;
    for (size_t tries = 0; tries <= mCards.size(); ++tries) {
        mDropTarget.Onto = std::nullopt;
        const std::vector<Spot> places = Places();
        const size_t hole = mDropTarget.Place;
        size_t wanted = hole;
        for (size_t i = 0; i < places.size(); ++i) {
            if (places[i].Card == NONE) continue;
            const float along = (finger.x - places[i].X) / mCards[places[i].Card]->Width();
            // `places` contains the gap for the dragged card, which doesn't count here
            const size_t place = i < hole ? i : i - 1;
            if (i < hole && along < SIDE) wanted = std::min(wanted, place);
            if (i > hole && along > 1 - SIDE) wanted = std::max(wanted, place + 1);
            if (along >= SIDE && along <= 1 - SIDE) mDropTarget.Onto = places[i].Card;
        }
        if (wanted == hole) break;
        mDropTarget.Place = wanted;
    }
}

void CombatCardManager::Drop(size_t card) {
    constexpr int DRAGGED_DEPTH = 40;
    if (mDragged != card) return;
    const bool isLost = mCards[card]->IsGone(), isBack = Pointer::Shared().IsBack();
    mDragged = NONE;
    AdjustDepth(mCards[card]->Object(), -DRAGGED_DEPTH);
    if (!isLost && !isBack) {
        mStrip.Put(card, mDropTarget);
        SendGroups();
    } else LayOut();
}

}  // namespace qd
