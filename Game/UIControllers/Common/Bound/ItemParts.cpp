#include "Game/UIControllers/Common/Bound/ItemParts.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextCategoryBindComponent)
DESCRIBE_RECORD(ContextConditionalStatusSprite::SpriteState)
DESCRIBE(ContextConditionalStatusSprite)
DESCRIBE_RECORD(ContextDamageIconData::IconData)
DESCRIBE_RECORD(ContextDamageIconData::ColourData)
DESCRIBE_RECORD(ContextDamageIconData::IconLookup)
DESCRIBE_RECORD(ContextDamageIconData::ColourLookup)
DESCRIBE(ContextDamageIconData)
DESCRIBE(ContextDamageIcon)
DESCRIBE(ContextItemImageComponent)
DESCRIBE(TokenCounter)
DESCRIBE_RECORD(SharedDictionaryData::KeyValuePair)
DESCRIBE(SharedDictionaryData)

// ---- Categories ----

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
    if (m_TypeDescriptionContextLabel) m_TypeDescriptionContextLabel->SetText(TextAt(*category, "typeDescription"));
    const std::string image = TextAt(*category, "image"), name = TextAt(*category, "name");
    if (image.empty() || name.empty()) return false;
    if (m_IconSprite) m_IconSprite->SetName(image);
    if (m_LabelComponent) m_LabelComponent->SetText(name);
    Show(true);
    return true;
}
void ContextCategoryBindComponent::UpdateValue(Context& context) {
    bool isMissing = false;
    std::string category = m_OverrideString.empty() ? std::string() : context.Process(m_OverrideString, isMissing);
    const std::string filter = TextAt(context, "filter");
    if (TextAt(context, "tag") == "Blueprint" && context.GetValueOrElse("cur", 0) == 1) category = "BlueprintFull";
    if (context.GetValueOrElse("isPersistent", 0) != 0) category = filter.find("Equipment") != filter.npos ? "Persistent_Hull" : "Persistent_Module";
    if (!isMissing && SetCategory(category)) return;
    isMissing = false;
    const std::string general = context.Process(m_BindString, isMissing);
    if (!isMissing && SetCategory(general)) return;
    const std::string_view known = isMissing || general.empty() ? "" : filter.find("Component") != filter.npos ? "ui_icons_feed_base" : filter.find("Equipment") != filter.npos ? "ui_icons_feed_ship" : "";
    if (m_IconSprite && !known.empty()) m_IconSprite->SetName(known);
    else Show(false);
}

// ---- Status and damage ----

void ContextConditionalStatusSprite::UpdateValue(Context& context) {
    const std::string tag = TextAt(context, "tag");
    if (tag != "Tech" && tag != "Blueprint") return;
    const SpriteState& state = context.GetValueOrElse("completedItem.cb", -1) == 1 ? m_ReadyState : context.GetValueOrElse("cb", 0) == 1 ? m_AlertState : m_LockState;
    if (m_StatusIcon) m_StatusIcon->SetName(state.SpriteName);
    if (m_StatusBackground) m_StatusBackground->SetName(state.SpriteBGName);
}

template <class Lookups, class T> static const T& FindFor(const Context& context, const Lookups& lookups, const T& otherwise) {
    for (const auto& lookup : lookups) {
        std::string text;
        if (!context.TryGetValue(lookup.ContextValue, text)) continue;
        const auto found = std::ranges::find(lookup.Values, text, &T::Value);
        if (found != lookup.Values.end()) return *found;
    }
    return otherwise;
}
const ContextDamageIconData::IconData& ContextDamageIconData::GetIconData(const Context& context) const { return FindFor(context, m_IconData, m_DefaultIcon); }
const ContextDamageIconData::ColourData& ContextDamageIconData::GetColourData(const Context& context) const { return FindFor(context, m_ColourData, m_DefaultColour); }

void ContextDamageIcon::UpdateValue(Context& context) {
    if (!m_Data) return;
    const auto& icon = m_Data->GetIconData(context);
    m_Sprite->SetName(icon.Sprite);
    m_Sprite->SetColor(icon.HasColour ? m_Data->GetColourData(context).Colour : m_Data->DefaultColour().Colour);
}

// ---- Pictures ----

std::string_view ContextItemImageComponent::GetBindString() {
    const std::string prefix = m_PathToType.empty() ? "" : m_PathToType + ".";
    return mBindString = "[" + prefix + "instance.curPieces][" + prefix + "pieces]";
}
void ContextItemImageComponent::UpdateValue(Context& context) {
    m_UITextureComponent->SetEnabled(true);
    if (!m_breakConditionString.empty() && !TextAt(context, m_breakConditionString).empty()) return SetEnabled(false);
    const std::string prefix = m_PathToType.empty() ? "" : m_PathToType + ".", inType = TextAt(context, prefix + "tag");
    const auto image = GameContextUtils::GetTypeImageInfo(context, inType.empty() ? TextAt(context, "tag") : inType, prefix,
        {.IgnoreBlueprintImage = IgnoreBlueprintImage, .UseSmallBoxPath = UseSmallBoxPath, .HideBlueprintIfCreditsOwned = HideBlueprintIfCreditsOwned});
    m_UITextureComponent->SetImageAndPath(image.ItemRootPath, image.ItemIcon);
}

// ---- Tokens ----

void TokenCounter::AddContextPath(std::string_view path) {
    DebugUtils::Assert(path.find('[') == path.npos, "Paths must not be wrapped in Square Brackets");
    const std::string full = path.starts_with('/') ? std::string(path) : "/" + std::string(path);
    if (std::ranges::find(mPaths, full) != mPaths.end()) return;
    mPaths.push_back(full);
    mUpdateBindsRequested = true;
}
void TokenCounter::RemoveContextPath(std::string_view path) {
    if (std::erase_if(mPaths, [&](std::string_view other) { return other == path || other.substr(1) == path; })) mUpdateBindsRequested = true;
}
void TokenCounter::Clear() {
    mPaths.clear();
    mUpdateBindsRequested = true;
}
void TokenCounter::OnFrame() {                          // however many paths came in the last one
    if (!std::exchange(mUpdateBindsRequested, false)) return;
    mBindString.clear();
    for (const std::string& path : mPaths) mBindString += "[" + path + "]";
    ForceFullRebind();
}
void TokenCounter::UpdateValue(Context&) {
    int shown = 0, free = 0;
    bool isPersistent = false;
    for (const std::string& path : mPaths) {
        const int value = Context::Root().GetValueOrElse(path, 0);
        if (path.find("displayCount") != path.npos) shown += value;
        else if (path.find("numFree") != path.npos) free += value;
        else if (path.find("isPersistent") != path.npos) isPersistent |= value != 0;
    }
    m_TokenCountLabel->SetText(m_TokenCountPrefix + std::to_string(shown > 0 ? shown : free));
    if (m_TokenSprite) m_TokenSprite->SetName(shown > 0 && !isPersistent ? "ui_icons_stat_token_gold" : "ui_icons_stat_token_reusable");
    if (m_Shown) m_Shown->SetActive(shown != 0 || free != 0);
}

std::string_view SharedDictionaryData::Find(std::string_view key) const {
    const auto found = std::ranges::find(m_KeyValuePairs.rbegin(), m_KeyValuePairs.rend(), key, &KeyValuePair::key);
    return found == m_KeyValuePairs.rend() ? std::string_view() : found->value;
}

}  // namespace qd
