// What labels and pictures show of an item.
#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Widgets/Sprite.h"

namespace qd {

class UITextureComponent;

// An item's category, with its picture and name.
class ContextCategoryBindComponent : public ContextBindComponent {
    DESCRIBED(ContextCategoryBindComponent, ContextBindComponent)
public:
    FIELD(std::string, m_BindString) = "[type.tag]";    // the category's id
    FIELD(std::string, m_OverrideString) = "[type.invCategory]";        // a more exact one, if there is such a category
    FIELD(WeakRef<Sprite>, m_IconSprite);
    FIELD(WeakRef<ContextLabelComponent>, m_LabelComponent);
    FIELD(WeakRef<ContextLabelComponent>, m_TypeDescriptionContextLabel);
    FIELD(bool, m_DisableIfEmpty) = false;              // hidden while there is none
    DESCRIBED_END
    void SetBindString(std::string_view text);
    bool SetCategory(std::string_view id);              // false, and nothing changes, when it has no picture or name
    void OverrideImage(std::string_view sprite);
protected:
    std::string_view GetBindString() override { return mAllBinds = m_BindString + m_OverrideString + "[cur]"; }
    void UpdateValue(Context& context) override;
private:
    void Show(bool isShown);
    std::string mAllBinds;
};

// Whether research or a blueprint is done, can be finished, or is locked.
class ContextConditionalStatusSprite : public ContextBindComponent {
public:
    struct SpriteState {
        DESCRIBED_RECORD(SpriteState)
        FIELD(std::string, SpriteName);
        FIELD(std::string, SpriteBGName);
        DESCRIBED_END
    };
    DESCRIBED(ContextConditionalStatusSprite, ContextBindComponent)
public:
    FIELD(WeakRef<Sprite>, m_StatusIcon);
    FIELD(WeakRef<Sprite>, m_StatusBackground);
    FIELD(SpriteState, m_ReadyState);
    FIELD(SpriteState, m_AlertState);
    FIELD(SpriteState, m_LockState);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return "[completedItem.cb][cur][cb][tag]"; }
    void UpdateValue(Context& context) override;
};

// Which picture and colour stand for a kind of damage; a file that many templates name.
class ContextDamageIconData : public ZelDataAsset {
public:
    struct IconData {
        DESCRIBED_RECORD(IconData)
        FIELD(std::string, Value);
        FIELD(std::string, Sprite);
        FIELD(bool, HasColour) = false;                 // a colour of `m_ColourData`, else the default one
        DESCRIBED_END
    };
    struct ColourData {
        DESCRIBED_RECORD(ColourData)
        FIELD(std::string, Value);
        FIELD(ThemeColor, Colour) = Color::WHITE;
        DESCRIBED_END
    };
    struct IconLookup {
        DESCRIBED_RECORD(IconLookup)
        FIELD(std::string, ContextValue);               // whose text is looked for
        FIELD(std::vector<IconData>, Values);
        DESCRIBED_END
    };
    struct ColourLookup {
        DESCRIBED_RECORD(ColourLookup)
        FIELD(std::string, ContextValue);
        FIELD(std::vector<ColourData>, Values);
        DESCRIBED_END
    };
    DESCRIBED(ContextDamageIconData, ZelDataAsset)
    FIELD(std::vector<IconLookup>, m_IconData);
    FIELD(std::vector<ColourLookup>, m_ColourData);
    FIELD(IconData, m_DefaultIcon);
    FIELD(ColourData, m_DefaultColour);
    DESCRIBED_END
public:
    const IconData& GetIconData(const Context& context) const;
    const ColourData& GetColourData(const Context& context) const;
    const ColourData& DefaultColour() const { return m_DefaultColour; }
};
class ContextDamageIcon : public ContextBindComponent {
    DESCRIBED(ContextDamageIcon, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<Sprite>, m_Sprite);
    FIELD(std::string, m_BindString) = "[type]";
    FIELD(Ref<const ContextDamageIconData>, m_Data);
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return m_BindString; }
    void UpdateValue(Context& context) override;
};

// An item's large picture, whatever kind of item it is.
class ContextItemImageComponent : public ContextBindComponent {
    DESCRIBED(ContextItemImageComponent, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<UITextureComponent>, m_UITextureComponent);
    FIELD(std::string, m_PathToType);                   // "type" for objects, nothing for definitions
    FIELD(std::string, m_breakConditionString);         // while there is a text, the picture is left to others
    FIELD(bool, IgnoreBlueprintImage) = false;          // always the finished object
    FIELD(bool, UseSmallBoxPath) = false;
    FIELD(bool, HideBlueprintIfCreditsOwned) = false;
    DESCRIBED_END
protected:
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

// How many tokens the player has for all items whose paths it was given: "/objects.hull1.consumableContext.displayCount".
class TokenCounter : public ContextBindComponent {
    DESCRIBED(TokenCounter, ContextBindComponent)
public:
    REQUIRED_FIELD(WeakRef<Label>, m_TokenCountLabel);
    FIELD(WeakRef<Sprite>, m_TokenSprite);
    FIELD(std::string, m_TokenCountPrefix) = "x";
    FIELD(WeakRef<SceneObject>, m_Shown);               // hidden while there are none
    DESCRIBED_END
    void AddContextPath(std::string_view path);         // each once
    void RemoveContextPath(std::string_view path);
    void Clear();
protected:
    std::string_view GetBindString() override { return mBindString; }
    void UpdateValue(Context& context) override;
    void OnFrame() override;
private:
    std::vector<std::string> mPaths;
    std::string mBindString;
    bool mUpdateBindsRequested = false;
};

// A table of texts by key; a file that templates name.
class SharedDictionaryData : public ZelDataAsset {
public:
    struct KeyValuePair {
        DESCRIBED_RECORD(KeyValuePair)
        FIELD(std::string, key);
        FIELD(std::string, value);
        DESCRIBED_END
    };
    DESCRIBED(SharedDictionaryData, ZelDataAsset)
    FIELD(std::vector<KeyValuePair>, m_KeyValuePairs);
    DESCRIBED_END
public:
    std::string_view Find(std::string_view key) const;  // empty when it isn't there; the last one of a key holds
};

}  // namespace qd
