#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Doors/CharacterBio.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/ItemPreview.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/StoreFlow.h"
#include "Game/UIControllers/Common/StoreTabs.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Market/StorageLoss.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view CLIENT_SETTING_KEY = "market.tab";

// The market. It shows one category at a time, with the seller at the left, the offers in the middle, and the selected
// offer with its price at the right.
class ItemMarketDialogController : public StoreFlowDialogController {
    DESCRIBED(ItemMarketDialogController, StoreFlowDialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_Details);
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Loading);
    REQUIRED_FIELD(WeakRef<StoreTabs>, m_StoreTabs);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Keeper);
    METHOD(OnTradeButtonClicked);
    METHOD(OnInfoButtonClick);
    METHOD(OnKeeperClick);
    METHOD(OnPackClick);
    DESCRIBED_END
public:
    static bool CanOpen(ItemMarketInitData& /*record*/) { return BaseAttack::AllowsDialog("buaim"); }
    void InitDialog(ItemMarketInitData& record);
    bool GoTo(ItemMarketInitData& record);
    std::string_view DialogTag() const override { return "MarketItem"; }
    void OnTradeButtonClicked();
    void OnInfoButtonClick();
    void OnKeeperClick();
    void OnPackClick();
    void Close() override;
    void CloseForNextPage() override {
        mTurnsPage = true;
        StoreFlowDialogController::CloseForNextPage();
    }
protected:
    void OnZelDestroy() override;
private:
    using WantedOffer = ItemMarketController::WantedOffer;
    void DisplayStoreForTarget(const std::string& category);
    std::string GetFirstAvailableTab(bool fromSettings) const;
    bool IsEnabled(std::string_view category) const;
    void Request();
    void OnCategoryItemsLoaded(std::string_view category, int count);
    void OnItemPurchased(bool isBought, std::string_view place, std::string_view category);
    void Refresh();
    void OnThingChosen();
    void FollowChosen(const std::vector<std::string>& paths);
    void ShowChosen();
    void Ask(WantedOffer wanted);
    void Buy(WantedOffer wanted);
    void Order(WantedOffer wanted);
    void Thank(std::string_view place) const;
    // plays a line of the seller after `delay` milliseconds
    void Say(std::string_view occasion, float delay = 0) const;
    void PlayTheme(std::string_view occasion) const;
    std::string ThemeWord(std::string_view occasion) const;
    const Context* Chosen() const { return Context::Root().Exists(m_Details->ChosenPath()); }

    WeakRef<ItemMarketController> mMarketController;
    std::string mCurrentCategory;
    int mJumpIndex = -1;
    std::string mJumpKey;
    PriceQuote mChosen;  // the selected offer; used to find it again after the list has changed
    ShownQuote mQuote;   // the present price of one item of the selected offer
    bool mHasPurchased = false, mTurnsPage = false;
    bool mIsOffered = false;  // whether the category has a tab; some categories can be opened only by links
};
DESCRIBE(ItemMarketDialogController)

// ---- Choosing the category ----

void ItemMarketDialogController::InitDialog(ItemMarketInitData& record) {
    const Ref<ItemMarketController> market = FindInBase<ItemMarketController>();
    if (!market) return Close();
    mMarketController = market.Get();
    market->OnCategoryItemsLoaded.Add<&ItemMarketDialogController::OnCategoryItemsLoaded>(this);
    market->OnPurchaseCompleted.Add<&ItemMarketDialogController::OnItemPurchased>(this);
    market->OnDisposed.Add<&ItemMarketDialogController::Close>(this);
    doors::RootView::OnBaseChanged.Add<&ItemMarketDialogController::Refresh>(this);
    m_Details->OnChosen.Add<&ItemMarketDialogController::OnThingChosen>(this);
    WriteBalance(nullptr);
    m_Quantity->OnQuantityChanged.Add<&ItemMarketDialogController::Refresh>(this);
    GoTo(record);
}

bool ItemMarketDialogController::GoTo(ItemMarketInitData& record) {
    mJumpIndex = record.JumpIndex;
    mJumpKey = record.JumpKey;
    // the link may be for a category that the market no longer has
    const bool isThere = !record.MarketLink.empty() && mMarketController->Node().Exists("cat." + record.MarketLink);
    DisplayStoreForTarget(isThere ? record.MarketLink : GetFirstAvailableTab(true));
    return true;
}

bool ItemMarketDialogController::IsEnabled(std::string_view category) const {
    return mMarketController->Node().GetValueOrElse("cat." + std::string(category) + ".enabled", 0) == 1;
}

std::string ItemMarketDialogController::GetFirstAvailableTab(bool fromSettings) const {
    const auto& keys = mMarketController->SortedCategoryKeys();
    const std::string saved = fromSettings
        ? ClientSettingsManager::Inst().GetSettingOrElse(CLIENT_SETTING_KEY, std::string())
        : std::string();
    if (std::ranges::find(keys, saved) != keys.end() && IsEnabled(saved)) return saved;
    const auto first = std::ranges::find_if(keys, [&](const std::string& key) { return IsEnabled(key); });
    if (first != keys.end()) return *first;
    // some servers don't send the list of categories; the market then opens at its first tab
    const auto stalls = StorePages::List();
    const auto stall = std::ranges::find_if(stalls, [](const auto& page) { return !page->MarketCategory.empty(); });
    return stall == stalls.end() ? std::string() : (*stall)->MarketCategory;
}

void ItemMarketDialogController::DisplayStoreForTarget(const std::string& category) {
    const std::string greeting = ThemeWord("openVoiceSfx");
    mCurrentCategory = category;
    // if the new category has another seller, stops the voice of the previous one
    if (ThemeWord("openVoiceSfx") != greeting) CharacterVoiceManager::Inst().FadeOutCurrentVoice();
    mIsOffered = IsEnabled(category);
    m_StoreTabs->ShowPage(StorePages::TabOfCategory(category));
    m_Keeper->SetPath(mMarketController->Path() + ".cat." + category + ".themePath");
    m_ItemTable->ShowItems({}, DynamicZelTableComponent::Keep::NOTHING);
    m_Details->m_ChoosesFirst = true;
    if (category.empty()) return m_Loading->Finish();
    PlayTheme("openSfx");
    Say("openVoiceSfx");
    m_Loading->Ask(Call::Make<&ItemMarketDialogController::Request>(this));
}

void ItemMarketDialogController::Request() { mMarketController->RequestInventoryContents(mCurrentCategory); }

// Stops what the seller is saying. If the seller is silent and the player hasn't bought anything, the seller says
// goodbye.
void ItemMarketDialogController::Close() {
    CharacterVoiceManager& voice = CharacterVoiceManager::Inst();
    if (!IsDisposed() && voice.IsVoicePlaying()) voice.FadeOutCurrentVoice();
    else if (!IsDisposed() && !mHasPurchased && !mTurnsPage) Say("closeSfx");
    StoreFlowDialogController::Close();
}

void ItemMarketDialogController::OnZelDestroy() {
    if (!mCurrentCategory.empty()) ClientSettingsManager::Inst().SetSetting(CLIENT_SETTING_KEY, mCurrentCategory);
    StoreFlowDialogController::OnZelDestroy();
}

// ---- The list of offers ----

// Writes the values for the popup with the details of an offer, such as everything that a pack contains.
static void WritePack(Context& offer, const std::string& path) {
    constexpr int SHOWN = 2;
    const int count = offer.GetValueOrElse("contents.count", 0);
    offer.SetItem("moreBonuses", std::max(count - SHOWN, 0));
    offer.SetItem("bonuses", ">" + path + ".contents");
    offer.SetItem("price", "[/s.market_buy]");
    const Context* contents = offer.Exists("contents");
    for (int i = 0; contents && i < count; ++i)
        if (Context* thing = offer.Exists("contents." + std::to_string(i)))
            thing->SetPlainText("skinSupportedImagePath", thing->GetValueOrElse("type.rootPath", ""));
}

void ItemMarketDialogController::OnCategoryItemsLoaded(std::string_view category, int /*count*/) {
    if (category != mCurrentCategory) return;  // the player has opened another category
    const std::string place = "cat." + mCurrentCategory + ".itms";
    std::vector<std::string> paths;
    if (const Context* items = mMarketController->Node().Exists(place))
        for (const std::string_view key : items->Keys())
            if (items->Exists(key))  // a server may also send single values there
                paths.push_back(mMarketController->Path() + "." + place + "." + std::string(key));
    for (const std::string& path : paths) {
        Context& offer = Context::Root().At(path);
        WriteLook(offer);
        WriteState(offer, 1);
        WritePack(offer, path);
        const Context* type = offer.Exists("contents.0.type");
        offer.SetItem("hasInfo", type && ItemActions::HasInfo(*type) ? 1 : 0);
    }
    WriteBalance(mMarketController->Node().Exists(place));
    // The first offer may be the crate of the week, whose card is wider than the others.
    const Context* first = paths.empty() ? nullptr : Context::Root().Exists(paths[0]);
    const bool isWide = first && first->Exists("itemTitleData")
        && !first->GetValueOrElse("itemTitleData.itemTitle", "").empty();
    for (const std::string& path : paths) Context::Root().SetItem(path + ".isWide", isWide && path == paths[0] ? 1 : 0);
    m_ItemTable->SetFirstIsWide(isWide);
    m_Loading->Finish();
    FollowChosen(paths);
    const int index = std::exchange(mJumpIndex, -1);
    const std::string key = std::exchange(mJumpKey, {});
    for (size_t i = 0; i < paths.size(); ++i)
        if (static_cast<int>(i) == index
            || (!key.empty() && Context::Root().GetValueOrElse(paths[i] + ".key", "") == key))
            m_ItemTable->Choose(Value(paths[i]));
    Refresh();
}

// Keeps the selected offer selected if its place in the list has changed. If it has disappeared, no other offer is
// selected, since the next press on "Buy" would buy that one.
void ItemMarketDialogController::FollowChosen(const std::vector<std::string>& paths) {
    const PriceQuote chosen = mChosen;
    const std::string before = m_Details->ChosenPath();
    const auto at = [](const std::string& path) { return Context::Root().Exists(path); };
    auto now = std::ranges::find_if(paths, [&](const auto& path) { return QuoteOf(*at(path)).Item == chosen.Item; });
    const std::string key = chosen.Item.substr(0, chosen.Item.find(' '));
    // finds the offer that has replaced the selected one, such as the next crate of the week; both have the same key
    if (now == paths.end() && !key.empty())
        now = std::ranges::find_if(paths, [&](const auto& path) { return at(path)->GetValueOrElse("key", "") == key; });
    const bool isGone = !before.empty() && now == paths.end();
    if (isGone) m_Details->m_ChoosesFirst = false;
    m_ItemTable->ShowItems(paths);
    if (paths.empty()) return;  // an empty list shows a text of its own
    if (isGone) m_ItemTable->OnItemClicked({}, {});
    else if (!before.empty() && *now != before) m_ItemTable->Choose(Value(*now));
}

void ItemMarketDialogController::OnThingChosen() {
    // The popup with details still shows the previously selected offer, and its button would buy that one.
    UIManager::Inst().CloseDialogWithInitData<PackDetailsInitData>();
    const Context* offer = Chosen();
    mChosen = offer ? QuoteOf(*offer) : PriceQuote();
    mQuote.OnSelected(mChosen);
    ShowChosen();
}

void ItemMarketDialogController::ShowChosen() {
    const Context* offer = Chosen();
    m_Quantity->SetMost(offer ? MostToBuy(*offer) : 1);
    m_Quantity->TakeLeast();
    Refresh();
}

void ItemMarketDialogController::Refresh() {
    const Ref<ItemMarketController> market = mMarketController.Hold();
    if (!market || market->IsDisposed()) return;
    if (mIsOffered && !IsEnabled(mCurrentCategory)) return DisplayStoreForTarget(GetFirstAvailableTab(false));
    const Context* items = market->Node().Exists("cat." + mCurrentCategory + ".itms");
    if (!items || m_Loading->IsWaiting()) return;
    for (const std::string_view key : items->Keys()) {
        Context* offer = items->Exists(key);
        if (!offer || !offer->Exists("contents")) continue;
        WriteState(*offer, offer == Chosen() ? m_Quantity->Quantity() : 1);
    }
    const Context* offer = Chosen();
    if (!offer) return;
    m_Quantity->SetMost(MostToBuy(*offer));
    mQuote.OnUpdated(QuoteOf(*offer));
}

void ItemMarketDialogController::OnInfoButtonClick() {
    if (Chosen()) ShowItemPreview(m_Details->ChosenPath() + ".contents.0");
}

void ItemMarketDialogController::OnPackClick() {
    const auto buy = Call::Make<&ItemMarketDialogController::OnTradeButtonClicked>(this);
    if (Chosen()) OpenDialog<PackDetailsInitData>(m_Details->ChosenPath(), buy);
}

void ItemMarketDialogController::OnKeeperClick() { OpenDialog<CharacterBioInitData>(ThemeWord("storeInfoRef")); }

// ---- Buying ----

void ItemMarketDialogController::OnTradeButtonClicked() {
    const Context* offer = Chosen();
    if (!offer || !WhyNotBuy(*offer, m_Quantity->Quantity()).empty()) return;
    WantedOffer wanted{mCurrentCategory, mQuote.Meant(), m_Quantity->Quantity(), offer->GetValueOrElse("name", "")};
    ConfirmStorageLoss(
        *mMarketController, std::move(wanted), WantedOfferCall::Make<&ItemMarketDialogController::Ask>(this));
}

void ItemMarketDialogController::Ask(WantedOffer wanted) {
    const Context* offer = Chosen();
    const int64_t coins = wanted.Each.Costs.at("Coins") * wanted.Quantity;
    if (coins > INT_MAX) return;
    const auto buy = Call::Make<&ItemMarketDialogController::Buy>(this, wanted);
    if (coins < 1) return buy->Process();
    const auto question = New<SpendConfirmInitData>(static_cast<int>(coins), buy, &Object(),
        "itemmarket_cat." + wanted.Category + "." + wanted.Each.Item.substr(0, wanted.Each.Item.find(' ')));
    if (offer) {
        std::string count = "[amount]";  // empty unless each purchase brings several
        if (wanted.Quantity > 1 && offer->GetValueOrElse("amount", "").empty())
            count = fmt::format("{} × ", wanted.Quantity);
        question->For(*offer, count + "[name]").Besides(offer->Exists("total"));
    }
    UIManager::Inst().QueueDialog(question);
}

void ItemMarketDialogController::Buy(WantedOffer wanted) {
    ConfirmStorageLoss(
        *mMarketController, std::move(wanted), WantedOfferCall::Make<&ItemMarketDialogController::Order>(this));
}

void ItemMarketDialogController::Order(WantedOffer wanted) {
    StoreFlowAnalyticsManager::AnalyticsPurchaseData bought{
        .PurchaseCategory = wanted.Each.Item.substr(0, wanted.Each.Item.find(' ')), .Quantity = wanted.Quantity};
    bought.Type->Set("category", wanted.Category);
    bought.Cost->Set("Coins", -wanted.Each.Costs.at("Coins") * wanted.Quantity);
    if (mMarketController->RequestPurchase(std::move(wanted)))
        StoreFlowAnalyticsManager::Inst().PerformPurchaseWithinDialog(bought);
}

void ItemMarketDialogController::OnItemPurchased(bool isBought, std::string_view place, std::string_view category) {
    if (isBought && category == mCurrentCategory) {
        mHasPurchased = true;
        AudioEngine::PlayBank("uicollect");
        PlayTheme("marketBuySfx");
        Thank(place);
    }
    // If the player has just bought the selected offer, sets the quantity back to its first value.
    if (m_Details->ChosenPath().ends_with("." + std::string(place))) ShowChosen();
    else Refresh();
}

// The seller thanks the player, after the sound of the coins.
void ItemMarketDialogController::Thank(std::string_view place) const {
    constexpr float DELAY = 1250;  // milliseconds
    const std::string tag = mMarketController->Node().GetValueOrElse(std::string(place) + ".contents.0.type.tag", "");
    const bool isBox = tag == "MysteryBox" && !ThemeWord("purchaseStrongboxSfx").empty();
    Say(isBox ? "purchaseStrongboxSfx" : "purchaseGenericSfx", DELAY);
}

void ItemMarketDialogController::Say(std::string_view occasion, float delay) const {
    const std::string bank = ThemeWord(occasion);
    if (bank.empty()) return;
    const Ref<SoundInitParams> line = AudioEngine::Inst().GetSoundFromBankName(bank);
    line->DelayIncrease = delay;
    CharacterVoiceManager::Inst().Play(line);
}

void ItemMarketDialogController::PlayTheme(std::string_view occasion) const {
    if (const std::string bank = ThemeWord(occasion); !bank.empty()) AudioEngine::PlayBank(bank);
}

std::string ItemMarketDialogController::ThemeWord(std::string_view occasion) const {
    const Ref<ItemMarketController> market = mMarketController.Hold();
    if (!market || market->IsDisposed()) return {};
    return market->Node().GetValueOrElse(fmt::format("cat.{}.themePath.{}", mCurrentCategory, occasion), "");
}

static const RegisteredDialog MARKET_DIALOGS[] = {
    {"MarketItem", 50, 8, "GameAssets/UI/Desktop/ItemMarketV2/ItemMarket-Dialog.template",
        &RegisteredDialogs::Add<ItemMarketDialogController, ItemMarketInitData>},
};
static const RegisteredDialogs MARKET(MARKET_DIALOGS);

}  // namespace qd
