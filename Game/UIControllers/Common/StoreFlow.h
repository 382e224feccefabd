#pragma once
#include "Game/UIControllers/Common/Cards/ScrollingCardDialogController.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Value.h"

namespace qd {

// Reports to the statistics how players go through the dialogs of the store. Dialogs derive from one of the two classes
// at the end of this file, and only have to report purchases themselves. Main thread.
class StoreFlowAnalyticsManager : public Singleton<StoreFlowAnalyticsManager> {
    using Text = std::string_view;
    using More = Ref<ValueMap>;
public:
    struct AnalyticsPurchaseData {
        std::string PurchaseCategory;                                  // such as "CoinsPurchase"
        Ref<ValueMap> Type = New<ValueMap>(), Cost = New<ValueMap>();  // what was bought, and its price
        int Quantity = 1;
    };

    // Values that this function sets itself have priority over `additionalData`.
    void PerformedDialogOpen(Text tag, const More& additionalData = nullptr);
    void PerformedDialogBackAction(Text tag, const More& additionalData = nullptr);
    void PerformedDialogCloseAll(const More& additionalData = nullptr);
    void PerformPurchaseWithinDialog(const AnalyticsPurchaseData& bought, const More& additionalData = nullptr);
    void PerformedEventStoreTabChangeAction(Text tabName) { SendPlain("change_tab", "tab_name", tabName); }
    void PerformedEventStoreViewTargetLootAction(Text target) { SendPlain("view_target_loot", "targetPath", target); }
    void PerformedEventStoreFindTargetAction(Text target) { SendPlain("find_target", "targetPath", target); }
    void Forget(Text tag);  // call this when the dialog was closed, but not by the player

private:
    // the open dialogs as one text, such as "MarketItem::StoreMenu"; the dialog in front comes first
    std::string GetCurrentDialogStack() const;
    void Send(Text phase, Text step, Text reason, const More& data, const AnalyticsPurchaseData* bought = nullptr);
    void End(Text reason, const More& data);
    static void SendPlain(Text step, Text key, Text value);

    std::vector<std::string> mDialogStack;  // the dialog in front is the last one
    int mStoreSessionId = -1;
    bool mIsFunnelActive = false;
};

class StoreFlowPage {
public:
    virtual std::string_view DialogTag() const = 0;
    // called when another page of the store opens in place of this one
    virtual void CloseForNextPage() = 0;
protected:
    ~StoreFlowPage() = default;
};

template <std::derived_from<DialogController> Base> class StoreFlowOf : public Base, public StoreFlowPage {
public:
    void Close() override {
        if (!this->IsDisposed() && std::exchange(mIsCounted, false))
            StoreFlowAnalyticsManager::Inst().PerformedDialogBackAction(DialogTag());
        Base::Close();
    }
    void CloseAll() override {
        if (std::exchange(mIsCounted, false)) StoreFlowAnalyticsManager::Inst().PerformedDialogCloseAll();
        Base::CloseAll();
    }
    void CloseForNextPage() override {
        Forget();
        Close();
    }
protected:
    void OnCreated() override {
        Base::OnCreated();
        StoreFlowAnalyticsManager::Inst().PerformedDialogOpen(DialogTag());
        mIsCounted = true;
    }
    void OnZelDestroy() override {
        Forget();
        Base::OnZelDestroy();
    }
private:
    void Forget() {
        if (std::exchange(mIsCounted, false)) StoreFlowAnalyticsManager::Inst().Forget(DialogTag());
    }
    bool mIsCounted = false;
};

class StoreFlowDialogController : public StoreFlowOf<DialogController> {
    DESCRIBED(StoreFlowDialogController, DialogController)
    DESCRIBED_END
};

class StoreFlowScrollingCardDialogController : public StoreFlowOf<ScrollingCardDialogController> {
    DESCRIBED(StoreFlowScrollingCardDialogController, ScrollingCardDialogController)
    DESCRIBED_END
};

}  // namespace qd
