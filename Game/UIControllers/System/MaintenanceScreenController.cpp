#include "Game/UIControllers/System/MaintenanceScreenController.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/ImageProcessing.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/WebService.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(MaintenanceScreenController)

void MaintenanceScreenController::OnCreated() {
    const bool isMouse = InputManager::Inst().IsMouseInput();
    if (m_ClickForMoreLabel_Mouse) m_ClickForMoreLabel_Mouse->SetActive(isMouse);
    if (m_ClickForMoreLabel_Touch) m_ClickForMoreLabel_Touch->SetActive(!isMouse);
    if (!m_BackgroundTexture) return;
    if (const std::string picture = DiskFileLoader::LoadBytesFromDisk("qd_bg_maintenance"); !picture.empty())
        LoadUITextureFromBytes(picture, *m_BackgroundTexture);
}

void MaintenanceScreenController::Init(
    std::string_view type, std::string_view start, std::string_view end, std::string_view moreInformationUrl) {
    m_MainTitleLabel->SetText(type);
    m_StartTimeLabel->SetText(start);
    m_EndTimeLabel->SetText(end);
    const std::string_view link = Trimmed(moreInformationUrl);
    mMoreInformationUrl = link.empty() ? "" : ParseIntoUrl(link);
    m_MoreInformationSceneObject->SetActive(!link.empty());
    const Config& config = Config::Inst();
    const std::pair<SceneObject*, const std::string&> pages[] = {{m_FacebookButton.Get(), config.FACEBOOK_PAGE_URL},
        {m_TwitterButton.Get(), config.TWITTER_PAGE_URL}, {m_ZelmoraButton.Get(), config.COMMUNITY_URL}};
    for (const auto& [button, address] : pages)
        if (button) button->SetActive(!address.empty());
}

std::string MaintenanceScreenController::ParseIntoUrl(std::string_view link) {
    return (link.starts_with("http://") || link.starts_with("https://") ? "" : "https://") + std::string(link);
}

void MaintenanceScreenController::OnMoreInformationClicked() { WebService::SpawnExternalUrl(mMoreInformationUrl); }

void MaintenanceScreenController::OnFacebookClicked() {
    WebService::SpawnExternalUrl(Config::Inst().FACEBOOK_PAGE_URL);
}

void MaintenanceScreenController::OnTwitterClicked() { WebService::SpawnExternalUrl(Config::Inst().TWITTER_PAGE_URL); }

void MaintenanceScreenController::OnZelmoraClicked() { WebService::SpawnExternalUrl(Config::Inst().COMMUNITY_URL); }

}  // namespace qd
