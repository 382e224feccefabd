#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/Utils/AllianceInfo.h"
#include "Game/Utils/ShownName.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Application.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// Finds players by their numbers. Whom it has found stays in the list, at "dialog.people.found".
class FindPlayerPage : public TabContent {
    DESCRIBED(FindPlayerPage, TabContent)
    REQUIRED_FIELD(WeakRef<InputField>, m_Number);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_NotFound);
    METHOD(OnFindClick);
    METHOD(OnCopyClick);
    DESCRIBED_END
public:
    void OnCopyClick() {
        Application::SetClipboard(Config::Inst().USER_ID);
        Context::Root().SetItem("dialog.people.isCopied", 1);
    }

    void OnFindClick() {
        int number = 0;
        const std::string typed(Trimmed(m_Number->GetValue()));
        if (!CanFind()) return;
        const bool isNumber = FromText(typed, number) && number > 0;
        m_NotFound->SetActive(!isNumber);
        if (isNumber) m_Wait->Ask(Call::Make<&FindPlayerPage::Find>(this, typed));
    }
protected:
    void OnCreated() override {
        Context::Root().Get("dialog.people.found");
        Context::Root().SetItem("dialog.people.isCopied", 0);
        m_NotFound->SetActive(false);
        m_Number->Validate.Set<&FindPlayerPage::ValidateDigit>(this);
        m_Number->OnValueChanged.Add<&FindPlayerPage::ResponseOnTyped>(this);
        ResponseOnTyped();
    }
private:
    bool CanFind() const {  // somebody else
        const std::string_view typed = Trimmed(m_Number->GetValue());
        return !typed.empty() && typed != Config::Inst().USER_ID;
    }

    void ResponseOnTyped() { Context::Root().SetItem("dialog.people.canFind", CanFind() ? 1 : 0); }

    char32_t ValidateDigit(std::string_view, int, char32_t typed) const {
        return typed >= '0' && typed <= '9' ? typed : 0;
    }

    void Find(std::string_view playerId) {
        constexpr std::string_view FIELDS = "allianceId,playerName,allianceTag,allianceName,playerLevel,playerLastSeen";
        const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo();
        if (!service) return;
        const auto hear = GameInfoRequestManager::Query::Asker::Make<&FindPlayerPage::ResponseOnFound>(this);
        service->RequestGameInfo(playerId, FIELDS, hear);
        service->RequestGameInfo(playerId, "status",
            GameInfoRequestManager::Query::Asker::Make<&FindPlayerPage::ResponseOnPresence>(this),
            GameInfoRequestManager::PRESENCE);
    }

    void ResponseOnFound(const GameInfoResponse* response) {
        if (!response) return;  // the player may ask again
        m_Wait->Finish();
        m_NotFound->SetActive(response->Players.empty());
        for (const auto& [id, info] : response->Players) Show(id, info);
    }

    // Who isn't there may be left out.
    void ResponseOnPresence(const GameInfoResponse* response) const {
        if (!response) return;
        for (const auto& [id, info] : response->Players) Show(id, info);
    }

    static void Show(std::string_view id, const PlayerGameInfo& info) {
        const std::string path = "dialog.people.found." + std::string(id);
        const bool isNew = !Context::Root().Exists(path);
        const Ref<Context> person = Context::Root().Get(path);
        if (isNew) {
            for (const char* key : {"name", "allianceTag", "allianceName", "playerLevel", "online"})
                person->SetItem(key, "");
            person->SetItem("lastSeen", -1);  // nobody knows
            person->SetPlainText("playerId", id);
            person->SetItem("person", ">/people." + std::string(id));  // how they look
        }
        info.WriteToContext(*person);
        const std::string name = info.Text("playerName");
        if (name.empty()) return;  // this answer is about who is there
        const AllianceInfo alliance{info.Text("allianceId"), info.Text("allianceTag")};
        person->SetPlainText("name", alliance.Before(PlayerNameForDisplay(name)));
        if (int64_t seen = 0; FromText(info.Text("playerLastSeen"), seen))
            person->SetItem("lastSeen", OSTime::SecondsSinceIfKnown(seen));
    }
};
DESCRIBE(FindPlayerPage)

}  // namespace qd
