#include "Game/UIControllers/Common/GenericPopupDialogController.h"
#include "Game/Doors/Session.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/InputLock.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(GenericPopupDialogController)

static constexpr std::string_view BUTTON_TEMPLATES[] = {"UIAssets/GenericComponents/BlueButton.template",
    "UIAssets/GenericComponents/GenericBlueButton.template", "UIAssets/GenericComponents/GoldButton.template",
    "UIAssets/GenericComponents/GenericGoldButton.template", "UIAssets/GenericComponents/RedButton.template"};

static void SetAlpha(SceneObject& object, float alpha) {
    if (auto* element = object.Get<InterfaceElement>()) element->SetAlpha(alpha);
}

// Removes ":U", which turns a text into capitals. They would look too loud in popups.
static std::string WithoutUppercaseFormat(std::string_view text) {
    std::string quiet(text);
    for (size_t at; (at = quiet.find(":U]")) != quiet.npos;) quiet.erase(at, 2);
    return quiet;
}

static bool SaysNo(const ButtonSetup& button) { return button.Id == popups::NO.Id || button.Id == popups::CANCEL.Id; }

void GenericPopupDialogController::OnCreated() {
    DialogController::OnCreated();
    SetAlpha(Object(), 0);
    Button::OnAnyClicked.Add<&GenericPopupDialogController::OnAnyPressed>(this);
    Pointer::Shared().OnPressed.Add<&GenericPopupDialogController::ResponseOnTouch>(this);
    if (!CanPauseTutorial()) return;
    mPausedScripts = &ScriptManager::Inst();
    mPausedScripts->Pause();
}

void GenericPopupDialogController::OnZelDestroy() {
    DialogController::OnZelDestroy();
    if (const Ref<PopupCall> callback = std::exchange(mShown.Callback, nullptr)) callback->Process({});
    if (const Ref<ScriptManager> scripts = std::exchange(mPausedScripts, nullptr).Hold()) scripts->UnPause();
}

// The function for a button may open the same popup again. The old popup is still open then, and the interface would
// ignore the new one. So this closes the old one first.
bool GenericPopupDialogController::CanOpen(PopupMessageInitData& record) {
    const DialogPackage* open = UIManager::Inst().GetDialogPackageWithTag(record.DialogTagOverride);
    auto* before = open ? dynamic_cast<GenericPopupDialogController*>(open->Dialog()) : nullptr;
    if (before && before->mIsAnswered) before->Close();
    return true;
}

void GenericPopupDialogController::InitDialog(PopupMessageInitData& record) {
    mShown = std::move(record.Shown);
    if (!mShown.ContextPath.empty()) Object().GetOrAdd<ContextPathComponent>().SetPath(mShown.ContextPath);
    if (!mShown.ContextString.empty()) FillFromContext();
    else {
        const Context* place = mShown.ContextPath.empty() ? nullptr : Context::Root().Exists(mShown.ContextPath);
        HeaderLabel->SetText((place ? *place : Context::Root()).Process(WithoutUppercaseFormat(mShown.Title)));
    }
    if (ContentLabel) ContentLabel->SetText(mShown.Message);
    // A message without buttons gets one, so that the player can close it.
    if (!mShown.ContextString.empty() && mShown.Buttons.empty()) mShown.Buttons.push_back(popups::OK);
    for (ButtonSetup& button : mShown.Buttons) {
        if (button.Id.empty()) AppendLower(button.Id, button.Label);
        if (button.IsBackButtonDefault) mShown.BackButtonCallback = button.Id;
    }
    for (const ButtonSetup& button : mShown.Buttons)
        if (mShown.BackButtonCallback.empty() && (mShown.Buttons.size() == 1 || SaysNo(button)))
            mShown.BackButtonCallback = button.Id;
    if (mShown.Dismissable || !mShown.BackButtonCallback.empty() || mShown.QuitGameOnClose) IsDismissable = true;
    if (Leave) Leave->SetActive(mShown.QuitGameOnClose);
    if (Face) ChooseFace();
    mButtons.resize(mShown.Buttons.size());
    mButtonsLoading = mButtons.size();
    for (size_t i = 0; i < mButtons.size(); ++i) AddButton(i);
    ShowIfComplete();
}

// Shows the person who says the message, with a serious face if the news is bad. The data tree names the person, either
// in the message itself or in "dialog.speakers".
void GenericPopupDialogController::ChooseFace() {
    const bool isFromContext = !mShown.ContextString.empty();
    const Context* speaker = Context::Root().Exists(
        isFromContext ? mShown.ContextString : "dialog.speakers." + mShown.Tag.substr(0, mShown.Tag.find('.')));
    if (const std::string person = speaker ? speaker->GetValueOrElse("person", "") : ""; !person.empty())
        Face->SetRootPath("characters/" + person);
    const bool isRefusal = isFromContext && mShown.Buttons.size() == 1 && speaker
        && speaker->GetValueOrElse("isGood", 0) == 0;
    const bool destroys = std::ranges::any_of(
        mShown.Buttons, [](const ButtonSetup& button) { return button.Type == ButtonType::Red && !SaysNo(button); });
    if (isRefusal || destroys || mShown.QuitGameOnClose) Face->SetImageName("strong.png");
}

// Reads the message from a node of the data tree. It has a "title", a "message", a "defaultBtn", and for each button a
// flag and a text, such as "yes" and "yesText".
void GenericPopupDialogController::FillFromContext() {
    const Context* node = Context::Root().Exists(mShown.ContextString);
    if (!node) return;
    HeaderLabel->SetText(node->Process(WithoutUppercaseFormat(node->GetValueOrElse("title", std::string_view()))));
    if (mShown.Message.empty()) mShown.Message = node->GetValueOrElse("message", std::string_view());
    mShown.Buttons.clear();
    for (const ButtonSetup& button : {popups::OK, popups::CANCEL,
             ButtonSetup{"[/s.speedup:U]", "speedup", ButtonType::Instant}, popups::YES, popups::NO}) {
        if (node->GetValueOrElse(button.Id == "speedup" ? std::string("speedUp") : button.Id, 0) != 1) continue;
        mShown.Buttons.push_back(button);
        if (button.Id == "cancel") mShown.Buttons.back().Type = ButtonType::GenBlue;
        mShown.Buttons.back().Label = node->GetNonEmptyStringOrElse(button.Id + "Text", button.Label);
    }
    const std::string usual = node->GetValueOrElse("defaultBtn", "");
    for (ButtonSetup& button : mShown.Buttons)
        // highlights the button that does no harm, if the message names one
        if (button.Id == usual) button.Type = ButtonType::Blue;
    if (mShown.BackButtonCallback.empty()) mShown.BackButtonCallback = usual;
}

void GenericPopupDialogController::AddButton(size_t index) {
    const auto type = static_cast<size_t>(mShown.Buttons[index].Type);
    UIManager::Inst().LoadCachedCommonTemplate(BUTTON_TEMPLATES[type],
        CallWith<Ref<Template>>::Make<&GenericPopupDialogController::OnButtonLoaded>(this, static_cast<int>(index)));
}

void GenericPopupDialogController::OnButtonLoaded(Ref<Template> loaded, int index) {
    if (IsDisposed()) return;
    const ButtonSetup& setup = mShown.Buttons[static_cast<size_t>(index)];
    SceneObject& parent = ButtonTable ? ButtonTable->Object() : Object();
    SceneObject* object = loaded ? &AddChild(parent, *loaded) : nullptr;
    auto* button = object ? object->GetInSubtree<SimpleButton>(Inactive::INCLUDE) : nullptr;
    DebugUtils::Assert(button, "OnButtonLoaded: there is no button of this kind. ", setup.Id);
    if (button) {
        mButtons[static_cast<size_t>(index)] = button;
        AdjustDepth(*object, NextDepth(Object(), Inactive::INCLUDE));
        button->Object().SetName(setup.Id);
        // The popup's buttons must work even while a script has locked the interface.
        if (mShown.ForceInteractableInTutorial || mPausedScripts)
            object->VisitSubtree(
                Inactive::INCLUDE, [](SceneObject& part) { return part.SetTag(InputLock::FREE_TAG), false; });
        if (button->LabelComponent) button->LabelComponent->SetText(WithoutUppercaseFormat(setup.Label));
        if (button->PathComponent && !setup.ContextPath.empty()) button->PathComponent->SetPath(setup.ContextPath);
        OnButtonMade(*button, setup);
    }
    --mButtonsLoading;
    ShowIfComplete();
}

void GenericPopupDialogController::ShowIfComplete() {
    if (mButtonsLoading > 0) return;
    // Highlights the first button that neither destroys something nor costs coins. A button that destroys something is
    // highlighted only if there is no other button.
    if (mShown.Buttons.size() == 1 && mShown.Buttons[0].Type == ButtonType::Red)
        mShown.Buttons[0].Type = ButtonType::GenBlue;
    bool hasFirst = std::ranges::any_of(
        mShown.Buttons, [](const ButtonSetup& button) { return button.Type == ButtonType::Blue; });
    for (size_t i = 0; i < mButtons.size(); ++i) {
        const WeakRef<SimpleButton>& button = mButtons[i];
        if (!button || !button->Button) continue;
        if (mShown.Buttons[i].Type == ButtonType::Red && mShown.Buttons[i].Id == popups::CANCEL.Id)
            button->Button->SetFrame("button.second");
        if (mShown.Buttons[i].Type == ButtonType::GenBlue && !std::exchange(hasFirst, true)) {
            button->Button->SetFrame("button.first");
            mHighlighted = mShown.Buttons[i].Id;
        }
        if (mShown.Buttons[i].Type == ButtonType::Blue) mHighlighted = mShown.Buttons[i].Id;
    }
    PlaceButtons();
    if (ButtonTable) ButtonTable->RepositionLater();
    SetAlpha(Object(), 1);
    mSeenSince = World::Current().Now();
}

// The order is the same in all dialogs, from left to right: "no", the others, the highlighted button, and last a button
// that costs coins.
void GenericPopupDialogController::PlaceButtons() {
    constexpr size_t MOST_IN_LINE = 4;
    constexpr int COLUMNS = 3;
    if (ButtonTable) ButtonTable->SetColumns(mButtons.size() > MOST_IN_LINE ? COLUMNS : 0);
    const auto rank = [&](const ButtonSetup& setup) {
        if (setup.Type == ButtonType::Instant || setup.Type == ButtonType::Gold) return 3;
        if (setup.Id == mHighlighted) return 2;
        return SaysNo(setup) ? 0 : 1;
    };
    // `Leave` is always the first button. The others may have been loaded in any order.
    size_t place = Leave && Leave->IsActive() ? 1 : 0;
    for (int wanted = 0; wanted <= 3; ++wanted)
        for (size_t i = 0; i < mButtons.size(); ++i)
            if (mButtons[i] && rank(mShown.Buttons[i]) == wanted) mButtons[i]->Object().SetIndex(place++);
}

void GenericPopupDialogController::OnAnyPressed(SceneObject* pressed) {
    for (const WeakRef<SimpleButton>& button : mButtons) {
        if (!button || !button->Button || &button->Button->Object() != pressed) continue;
        const std::string id = button->Object().Name();
        const Ref<PopupCall> callback = mShown.Callback;
        if (mShown.CanCloseOnButtonInput) {
            mShown.Callback = nullptr;
            mIsAnswered = true;
        }
        if (callback) callback->Process(id);
        if (mShown.CanCloseOnButtonInput) Close();
        return;
    }
}

SimpleButton* GenericPopupDialogController::Find(std::string_view id) const {
    const auto found = std::ranges::find_if(mButtons,
        [&](const WeakRef<SimpleButton>& button) { return button && button->Button && button->Object().Name() == id; });
    return found == mButtons.end() ? nullptr : found->Get();
}

bool GenericPopupDialogController::AcceptByKey() {
    SimpleButton* bright = mButtonsLoading > 0 || mHighlighted.empty() ? nullptr : Find(mHighlighted);
    if (bright) bright->Button->OnClick();
    return bright;
}

// A tap beside the popup closes it. In the first moment such taps don't count, since the second tap of a double tap
// would close the popup unread. A tap that begins on a dialog in front of the popup only closes that dialog.
void GenericPopupDialogController::ResponseOnTouch(bool isDown) {
    constexpr double READING_TIME = 0.6;
    const SceneObject* touched = Pointer::Shared().LastHit().Object.Get();
    const bool isBeside = touched && touched->Parent() == &Object() && touched->Name() == "NonFullscreenBackground";
    if (isDown) mIsPressedBeside = isBeside;
    else if (isBeside && mIsPressedBeside && mButtons.size() == 1 && !mShown.QuitGameOnClose && mButtonsLoading == 0
        && World::Current().Now() - mSeenSince > READING_TIME)
        BackButtonClose();
}

void GenericPopupDialogController::OnLeaveClick() {
    doors::Session::DelayedGameQuit();
    Close();
}

void GenericPopupDialogController::BackButtonClose() {
    if (!IsDismissable) return;
    if (mShown.QuitGameOnClose) return MisclickGuard::HasJustClosed() ? void() : OnLeaveClick();
    if (mShown.Buttons.empty() && m_QuitPromptIfZeroButtons) return doors::Session::SpawnQuitGamePopup();
    if (SimpleButton* button = Find(mShown.BackButtonCallback)) return TriggerBackButtonDefaultAction(*button);
    Close();
}

}  // namespace qd
