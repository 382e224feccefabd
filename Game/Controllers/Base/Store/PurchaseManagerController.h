#pragma once
#include "Game/Controllers/Base/Store/SaleNoticeController.h"
#include <map>

namespace qd {

class PurchaseManagerController;

// A parcel: a gift from the server that the player can take for a limited time. In the data tree, its values are below
// "eng.ID" of the `PurchaseManagerController`. The parcel ends with its time, or when the server removes it.
class ActiveEngagement : public Disposable {
public:
    ActiveEngagement(PurchaseManagerController& owner, std::string_view id);
    const std::string& Id() const { return mId; }
    const std::string& FullContextPath() const { return mPath; }
    int NumContents() const { return Context::Root().GetValueOrElse(mPath + ".contentLen", 0); }
    void Refresh() const;
    void RequestClaim() const;  // asks the server for the contents of the parcel; the server then removes the parcel
    void Dispose() override;
    Event<> OnDisposed, OnLoaded;
private:
    const WeakRef<PurchaseManagerController> mOwner;
    const std::string mId, mPath;
};

// The server's promotions: a notice of a sale, an offer that opens by itself, and parcels.
class PurchaseManagerController : public SaleNoticeController {
public:
    static constexpr Text TAG = "PurchaseManager";
    PurchaseManagerController();
    void Init() override;
    void Dispose() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || SaleNoticeController::DispatchEvent(line);
    }
    const std::map<std::string, Ref<ActiveEngagement>, std::less<>>& CurrentActiveEngagements() const {
        return mActiveEngagements;
    }
private:
    void OnNotifTypeChanged() override;
    void ResponseOnThemes(LineSubject, Text id, Text image, Text text);
    void ResponseOnData(LineSubject, Text id, float seconds);
    void ResponseOnDelete(LineSubject, Text id);
    void ResponseOnClearBonus(LineSubject, Text key) { Node().ClearData("featuredOffer.bonuses." + std::string(key)); }
    void End(Text id);
    static const LineTable<PurchaseManagerController> EVENTS;
    std::map<std::string, Ref<ActiveEngagement>, std::less<>> mActiveEngagements;
    std::map<std::string, std::unique_ptr<Countdown>, std::less<>> mTimers;
};

}  // namespace qd
