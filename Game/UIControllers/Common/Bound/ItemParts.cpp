#include "Game/UIControllers/Common/Bound/ItemParts.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextCategoryBindComponent)

// Shows a picture of the item, building or ship that a message is about.
class SubjectPicture : public ContextBindComponent {
    DESCRIBED(SubjectPicture, ContextBindComponent)
    REQUIRED_FIELD(WeakRef<UITextureComponent>, m_Picture);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Drawn);
    // The keys where the item, building or ship may be in the data tree. The first one that exists is used.
    FIELD(std::vector<std::string>, m_Places) = { "researchItem", "", "type", "obj.type", "obj", "type.leadShip" };
    DESCRIBED_END
protected:
    std::string_view GetBindString() override {
        return "[type.rootPath][obj.type.rootPath][rootPath][largeIconSprite][picture]";
    }
    void UpdateValue(Context& context) override {
        constexpr Vector2 ITEM_SIZE(168), SHIP_SIZE(208, 156);
        std::string drawn, folder;
        for (const std::string& place : m_Places) {
            const Context* thing = place.empty() ? &context : context.Exists(place);
            if (!thing || !drawn.empty() || !folder.empty()) continue;
            const bool isShip = thing->GetValueOrElse("tag", "") == "Hull";
            drawn = thing->GetValueOrElse(isShip ? "iconSprite" : "largeIconSprite", "");
            if (isShip) drawn = context.GetNonEmptyStringOrElse("picture", drawn);
            m_Drawn->Resize(isShip ? SHIP_SIZE : ITEM_SIZE);
            folder = drawn.empty() ? thing->GetValueOrElse("rootPath", "") : "";
        }
        m_Drawn->SetName(drawn.empty() ? "ui_common_emptysprite" : drawn);
        m_Picture->SetRootPath(folder.empty() ? "blank" : folder);
    }
};
DESCRIBE(SubjectPicture)

// The crest of an alliance. It is computed from the alliance's tag, so that all players see the same crest.
class AllianceCrest : public ContextBindComponent {
    DESCRIBED(AllianceCrest, ContextBindComponent)
    FIELD(std::string, BindString) = "[tag]";
    REQUIRED_FIELD(WeakRef<UITextureComponent>, m_Picture);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return BindString; }
    void UpdateValue(Context& context) override {
        constexpr uint32_t CRESTS = 8;
        uint32_t sum = 0;
        for (const char letter : context.Process(BindString)) sum += static_cast<uint8_t>(letter);
        m_Picture->SetRootPath("crest/" + ToText(sum % CRESTS));
    }
};
DESCRIBE(AllianceCrest)

void ContextCategoryBindComponent::SetBindString(std::string_view text) {
    if (m_BindString == text) return;
    m_BindString = text;
    ForceFullRebind();
}

void ContextCategoryBindComponent::Show(bool isShown) {
    if (!m_DisableIfEmpty) return;
    if (m_IconSprite) m_IconSprite->Object().SetActive(isShown);
    if (m_LabelComponent) m_LabelComponent->Object().SetActive(isShown);
}

void ContextCategoryBindComponent::OverrideImage(std::string_view sprite) {
    if (m_IconSprite && !sprite.empty()) m_IconSprite->SetName(sprite);
}

bool ContextCategoryBindComponent::SetCategory(std::string_view id) {
    const Context* category = id.empty() ? nullptr : Context::Root().Exists("categories." + std::string(id));
    if (!category) return false;
    if (m_TypeDescriptionContextLabel)
        m_TypeDescriptionContextLabel->SetText(category->GetValueOrElse("typeDescription", ""));
    const std::string image = category->GetValueOrElse("image", ""), name = category->GetValueOrElse("name", "");
    if (image.empty() || name.empty()) return false;
    if (m_IconSprite) m_IconSprite->SetName(image);
    if (m_LabelComponent) m_LabelComponent->SetText(name);
    Show(true);
    return true;
}

void ContextCategoryBindComponent::UpdateValue(Context& context) {
    bool isMissing = false;
    std::string category = m_OverrideString.empty() ? std::string() : context.Process(m_OverrideString, isMissing);
    const std::string filter = context.GetValueOrElse("filter", "");
    if (context.GetValueOrElse("tag", "") == "Blueprint" && context.GetValueOrElse("cur", 0) == 1)
        category = "BlueprintFull";
    if (context.GetValueOrElse("isPersistent", 0) != 0)
        category = filter.find("Equipment") != filter.npos ? "Persistent_Hull" : "Persistent_Module";
    if (!isMissing && SetCategory(category)) return;
    isMissing = false;
    const std::string general = context.Process(m_BindString, isMissing);
    if (!isMissing && SetCategory(general)) return;
    std::string_view icon;
    if (filter.find("Component") != filter.npos) icon = "ui_icons_feed_base";
    else if (filter.find("Equipment") != filter.npos) icon = "ui_icons_feed_ship";
    const bool isKnown = !isMissing && !general.empty() && !icon.empty();
    if (m_IconSprite && isKnown) m_IconSprite->SetName(icon);
    else Show(false);
}

}  // namespace qd
