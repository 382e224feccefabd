#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Store/FWRController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/ScrollView.h"

namespace qd {

static Ref<FWRController> FindGifts() { return FindInBase<FWRController>(); }

// For each day: the character who gives the gift, and the type of gift that their text describes. If the server gives
// another type on that day, no character is shown.
static constexpr struct {
    std::string_view Giver, Type;
} GIVERS[] = {{"sybil", "BOX_MISS_01"}, {"burr", "TimeTokenShip"}, {"larus", "Coins"}, {"algol", "TimeTokenHour"},
    {"grange", "PAR_PLATE"}, {"rhea", "COR_SPARK"}, {"sybil", "BOX_MISS_02"}};

// The gifts for a player's first visits. The selected gift is larger than the others, and is shown with a character and
// a text.
class FWRetController : public DialogController {
    DESCRIBED(FWRetController, DialogController)
    REQUIRED_FIELD(WeakRef<ScrollView>, m_View);
    DESCRIBED_END
public:
    using State = FWRController::RewardState;
    static bool CanOpen(FWRDialogInitData& /*record*/) { return FindGifts() != nullptr; }

    void InitDialog(FWRDialogInitData& /*record*/) {
        const Ref<FWRController> gifts = FindGifts();
        mFWRController = gifts.Get();
        gifts->PendingFWRRequest = false;
        gifts->OnDisposed.Add<&FWRetController::ResponseOnEnd>(this);
        doors::RootView::OnBaseChanged.Add<&FWRetController::ShowFirst>(this);
        Object().Get<ContextPathComponent>()->SetPath(gifts->Path());
        ShowFirst();
    }

    void OnCollectClick() {
        if (mFWRController->StateOf(mChosen) != State::WAITING_FOR_COLLECTION
            || !mFWRController->CollectReward(mChosen))
            return;
        mAsked = mChosen;
        ExplainBox(mChosen);
    }

    void OnSelect(int day) {
        Context& node = mFWRController->Node();
        mChosen = day;
        mIsHidden = false;
        node.SetPlainText("title", TitleOf(day));
        node.SetItem("chosenGift", ">/" + mFWRController->FullContextStr() + ".reward." + std::to_string(day));
        for (int each = 0; each < mFWRController->Days(); ++each)
            node.SetItem("reward." + std::to_string(each) + ".isChosen", each == day ? 1 : 0);
    }

protected:
    // Claims all available gifts, so that the player doesn't miss any. But if the connection was lost, or if the player
    // couldn't read the dialog before it closed, it claims nothing and opens again later.
    void OnZelDestroy() override {
        const bool isMeant = mWasSeen && !CommsEvents::IsDisconnecting();
        const Ref<FWRController> gifts = isMeant ? mFWRController.Hold() : nullptr;
        if (gifts && !gifts->IsDisposed() && doors::RootView::BaseComms()) {
            for (int day = 0; day < gifts->Days(); ++day)
                if (day != mAsked && gifts->StateOf(day) == State::WAITING_FOR_COLLECTION) ExplainBox(day);
            gifts->CollectAll();
        }
        DialogController::OnZelDestroy();
    }

    void OnFrame() override {
        mWasSeen |= !MisclickGuard::IsInputBlocked(&Object());
        // Scrolls to the selected gift, since some servers have more gifts than fit.
        if (!mIsHidden || !m_View->NeedsToScroll()) return;
        mIsHidden = false;
        const int last = std::max(mFWRController ? mFWRController->Days() - 1 : 0, 1);
        m_View->SetPosition({static_cast<float>(std::max(mChosen, 0)) / static_cast<float>(last), 0});
    }
private:
    // Called when the server has removed the list of gifts, which it does after the last gift was claimed.
    void ResponseOnEnd() {
        if (mAsked >= 0) AudioEngine::PlayBank("uieventclaimreward");
        Close();
    }

    // Writes the values for a gift. The server sends what it contains, and the definitions say which character gives
    // it, and why.
    static void DescribeGift(const FWRController& gifts, int day) {
        const std::string place = fmt::format("reward.{}", day);
        Context& gift = *gifts.Node().Get(place);
        const Context* items = gift.Exists("items");
        // some servers only send the type of the prize
        const bool isListed = items && items->Keys().begin() != nullptr;
        if (const std::string prize = gift.GetValueOrElse("reward.type", ""); !isListed && !prize.empty()) {
            gift.SetItem("items.0.type", ">!/objects." + prize);
            items = gift.Exists("items");
        }
        const std::string first(items && items->Keys().begin() != nullptr ? *items->Keys().begin() : "0");
        gift.SetItem("first", fmt::format(">/{}.{}.items.{}", gifts.FullContextStr(), place, first));
        const std::string type = gift.GetValueOrElse("first.type.type", "");
        const bool isKnown = day < std::ssize(GIVERS) && (type.empty() || type == GIVERS[day].Type);
        gift.SetItem("giver", isKnown ? GIVERS[day].Giver : std::string_view());
        gift.SetItem("theme", fmt::format(">/dialog.firstWeekRetentionTheme.FWR_{}", isKnown ? day + 1 : 0));
        gift.SetPlainText("name", gift.Process(isKnown ? "[theme.tooltip]" : "[first.type.name:X]"));
    }

    static std::string TitleOf(int day) {
        const std::string own = fmt::format("s.gift_title_{}", day);
        return Context::Filled(Context::Root().Item(own) ? "[/" + own + "]" : "[/s.gift_title]", {day + 1});
    }

    // If the gift contains a box, a dialog soon shows this box. This function makes the dialog say where the box comes
    // from.
    void ExplainBox(int day) const {
        const Context* gift = mFWRController->Node().Exists(fmt::format("reward.{}", day));
        if (gift)
            NewMysteryBoxes::ExplainAmong(gift->Exists("items"), {TitleOf(day), gift->GetValueOrElse("giver", "")});
    }

    // Selects the gift that can be claimed now, or else the next one.
    void ShowFirst() {
        const Ref<FWRController> gifts = mFWRController.Hold();
        if (!gifts || gifts->IsDisposed()) return;
        // updates all gifts, as the server may have sent more since
        for (int day = 0; day < gifts->Days(); ++day) DescribeGift(*gifts, day);
        if (mAsked >= 0 && gifts->StateOf(mAsked) == State::COLLECTED) {
            AudioEngine::PlayBank("uieventclaimreward");
            mAsked = mChosen = -1;
        }
        if (mChosen >= 0) return;
        for (const State wanted : {State::WAITING_FOR_COLLECTION, State::NEXT, State::COLLECTED})
            for (int day = 0; day < gifts->Days(); ++day)
                if (gifts->StateOf(day) == wanted) {
                    OnSelect(day);
                    mIsHidden = true;
                    return;
                }
    }

    WeakRef<FWRController> mFWRController;
    int mChosen = -1, mAsked = -1;  // days, counted from 0; `mAsked` is the day whose gift was requested
    bool mIsHidden = false;         // whether the selected gift may be outside the visible part of the list
    bool mWasSeen = false;          // whether the dialog was visible for long enough to be read
};
DESCRIBE(FWRetController)

class FWRetItemController : public ZelBehaviour {
    DESCRIBED(FWRetItemController, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Day);
    METHOD(OnClick);
    METHOD(OnTake);
    DESCRIBED_END
public:
    void OnClick() {
        int day = 0;
        const std::string path(m_Day->Path());
        auto* dialog = Object().GetInAncestors<FWRetController>();
        if (dialog && FromText(std::string_view(path).substr(path.rfind('.') + 1), day)) dialog->OnSelect(day);
    }

    void OnTake() { Object().GetInAncestors<FWRetController>()->OnCollectClick(); }
};
DESCRIBE(FWRetItemController)

static const RegisteredDialog GIFT_DIALOGS[] = {
    {"FWRet", 35, 10, "UIAssets/FWRetention/FWRetDialog.template",
        &RegisteredDialogs::Add<FWRetController, FWRDialogInitData>},
};
static const RegisteredDialogs GIFTS(GIFT_DIALOGS);

}  // namespace qd
