#include "Game/Controllers/Base/MysteryBoxContentsLinker.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

MysteryBoxContentsLinker::MysteryBoxContentsLinker(BaseController& base) : mBaseController(&base) {
    MysteryBoxUtils::OnMysteryBoxInfo.Add<&MysteryBoxContentsLinker::ResponseOnMysteryBoxInfo>(this);
}

void MysteryBoxContentsLinker::Dispose() {
    mPendingBoxes.clear();
    Disposable::Dispose();
}

static const char* WhyNotToAskFor(const Context* box) {
    if (!box) return "Requested box does not exist";
    if (box->GetValueOrElse("tag", "") != MysteryBoxController::TAG) return "Requested box is not a box";
    if (box->GetValueOrElse("adminPanelBox", 0) != 1) return "Requested to get info for a non-admin panel box";
    return nullptr;
}

void MysteryBoxContentsLinker::RequestUpdateBoxContents(Text boxType, Ref<CallWith<Text>> callback) {
    const char* problem = WhyNotToAskFor(Context::Root().Exists("objects." + std::string(boxType)));
    if (problem) {
        log.Error(problem, ": ", boxType);
        return log.Remote("ERROR.MysteryBoxContentsLinker.RequestUpdateBoxContents", problem);
    }
    auto pending = std::ranges::find(mPendingBoxes, boxType, &PendingBoxData::BoxType);
    if (pending == mPendingBoxes.end()) pending = mPendingBoxes.insert(pending, {std::string(boxType), {}});
    if (callback) pending->Callbacks.push_back(std::move(callback));
    if (!mTimer) StartNextQuery();
}

void MysteryBoxContentsLinker::Wait(double seconds) {
    mTimer = New<AnswerTimeout>(Call::Make<&MysteryBoxContentsLinker::StartNextQuery>(this), seconds);
}

void MysteryBoxContentsLinker::StartNextQuery() {
    mTimer = nullptr;
    // The last query got no answer. The dialog that needs the contents has to ask again.
    if (!mCurrentQuery.empty()) {
        log.Warn("The server doesn't say what is in ", mCurrentQuery);
        std::erase_if(mPendingBoxes, [this](const PendingBoxData& box) { return box.BoxType == mCurrentQuery; });
        mCurrentQuery.clear();
    }
    const Ref<BaseController> base = mBaseController.Hold();
    if (!base || mPendingBoxes.empty()) return;
    mCurrentQuery = mPendingBoxes.front().BoxType;
    Wait(MAX_WAIT);
    base->Requests().RequestMysteryBoxInfo(mCurrentQuery);
}

void MysteryBoxContentsLinker::ResponseOnMysteryBoxInfo(const MysteryBoxData& data) {
    if (data.Name == mCurrentQuery) {
        mCurrentQuery.clear();
        Wait(DELAY_BETWEEN_QUERIES);
    }
    const Ref<Context> box = Context::Root().Exists("objects." + data.Name);
    if (!box || box->GetValueOrElse("adminPanelBox", 0) != 1) return;
    box->SetItem("adminPanelBox", 0);
    const Ref<ContextList> contents = box->Get<ContextList>("contents");
    for (const auto* items : {&data.RandomItems, &data.AlwaysItems})
        for (const MysteryBoxItemData& item : *items)
            contents->SetItem(ContextList::DISTINCT_ADD_STR, ">!/objects." + item.ItemType);
    std::vector<Ref<CallWith<Text>>> calls;
    std::erase_if(mPendingBoxes, [&](const PendingBoxData& pending) {
        return pending.BoxType == data.Name && (calls = pending.Callbacks, true);
    });
    for (const auto& call : calls) call->Process(data.Name);
}

}  // namespace qd
