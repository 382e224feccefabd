#include "Game/UIControllers/Common/ItemLook.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

DESCRIBE(ItemLook)
DESCRIBE(StateMark)
DESCRIBE(CountBadge)

constexpr int HIGHEST_RARITY = 4;
constexpr Color LOCKED_TINT{0.55f, 0.57f, 0.62f};

static void Tint(const WeakRef<Widget>& widget, const Color& color) {
    if (widget) widget->SetColor(color);
}

std::string_view ItemLook::GetBindString() { return mBindString = "[" + m_Rarity + "][" + m_Locked + "]"; }

void ItemLook::UpdateValue(Context& context) {
    const int rarity = std::clamp(context.GetValueOrElse(m_Rarity, 0), 0, HIGHEST_RARITY);
    const bool isLocked = context.GetValueOrElse(m_Locked, std::string_view()) == "locked"
        || context.GetValueOrElse(m_Locked, 0) != 0;
    if (m_Frame) {
        if (mFrameName.empty()) mFrameName = m_Frame->Name().substr(0, m_Frame->Name().find('.'));
        const std::string name = mFrameName + "." + std::to_string(rarity);
        if (std::exchange(mShownFrame, name) == name) {
        } else if (auto* button = m_Frame->Object().Get<MultiStateButton>()) button->SetFrame(name);
        else m_Frame->SetName(name);
    }
    if (const Color* color = Theme::Current().FindColor("rarity" + std::to_string(rarity)))
        for (size_t i = 0; i < m_Tinted.size(); ++i) {
            if (i == mAlphas.size()) mAlphas.push_back(m_Tinted[i] ? m_Tinted[i]->GetColor().a : 1);
            Tint(m_Tinted[i], color->WithAlpha(mAlphas[i] * (isLocked ? 0.4f : 1)));
        }
    for (const WeakRef<Sprite>& picture : m_Pictures) {
        if (!picture) continue;
        picture->SetColor(isLocked ? LOCKED_TINT : Color::WHITE);
        picture->SetGrey(isLocked);
    }
    if (m_Lock) m_Lock->SetActive(isLocked);
}

void StateMark::UpdateValue(Context& context) {
    int owned = 0;  // if the value is a number, it is how many items the player has
    std::string state = context.GetValueOrElse(m_State, "");
    if (context.TryGetValue(m_State, owned)) state = owned > 0 ? "done" : "locked";
    const std::string name = "state." + state;
    if (m_Icon) {
        if (mWidth == 0) mWidth = m_Icon->Width();
        // without an icon, the text beside it moves to the left
        m_Icon->SetWidth(state.empty() ? 0 : mWidth);
        m_Icon->SetEnabled(!state.empty());
        if (!state.empty()) m_Icon->SetName(name);
    }
    if (const Color* color = Theme::Current().FindColor(name))
        for (const WeakRef<Widget>& widget : m_Tinted) Tint(widget, *color);
}

std::string_view CountBadge::GetBindString() {
    mBindString.clear();
    for (const std::string_view place : Split(m_Count, '+'))
        if (const std::string_view name = Trimmed(place); !name.empty()) ((mBindString += "[") += name) += "]";
    return mBindString;
}

void CountBadge::UpdateValue(Context& context) {
    int count = 0;
    for (const std::string_view place : Split(m_Count, '+'))
        if (const std::string_view name = Trimmed(place); !name.empty()) count += context.GetValueOrElse(name, 0);
    m_Frame->SetActive(count > 0);
    m_Label->SetText(count > 99 ? "99+" : std::to_string(count));
}

}  // namespace qd
