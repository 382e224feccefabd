#include "Platform/Widgets/TextureWidget.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceWriter.h"

namespace qd {

DESCRIBE(TextureWidget)

const Ref<Texture>& TextureWidget::GetTexture() {
    if (!mFile.empty()) SetTexture(dynamic_cast<Texture*>(Assets::LoadNow(mFile, TEXTURE_KIND).Get()));
    return m_Texture;
}

void TextureWidget::SetTexture(Ref<Texture> value) {
    mFile.clear();
    if (value == m_Texture) return;
    m_Texture = std::move(value);
    MarkChanged();
}

void TextureWidget::SetMaterial(Ref<Material> value) {
    if (value == m_Material) return;
    m_Material = std::move(value);
    MarkChanged();
}

void TextureWidget::SetFade(const Vector2& value) {
    if (std::exchange(m_Fade, value) != value) MarkChanged();
}

Rect TextureWidget::ShownPart() const {
    const Rect area = LocalRect();
    if (!m_Covers || !m_Texture || area.width <= 0 || area.height <= 0) return m_Part;
    const Vector2 picture = Vector2(m_Texture->Width(), m_Texture->Height()) * Vector2(m_Part.width, m_Part.height);
    const Vector2 fits = Vector2(area.width, area.height) / picture;
    const Vector2 size = Vector2(m_Part.width, m_Part.height) * fits / std::max(fits.x, fits.y);
    return {m_Part.x + (m_Part.width - size.x) / 2, m_Part.y + (m_Part.height - size.y) / 2, size.x, size.y};
}

void TextureWidget::OnDisabled() {
    constexpr int LARGE = 512 * 512;  // pixels; larger pictures are released while they are hidden
    Widget::OnDisabled();
    mIsAsked = false;
    if (!m_Texture || m_Texture->Width() * m_Texture->Height() < LARGE) return;
    mFile = Assets::NameOf(*m_Texture, TEXTURE_KIND);
    if (!mFile.empty()) m_Texture = nullptr;
}

void TextureWidget::ResponseOnRead(Ref<ZelObject> read, std::string_view file) {
    if (file == mFile) SetTexture(dynamic_cast<Texture*>(read.Get()));
}

void TextureWidget::Draw(InterfaceWriter& writer) {
    if (!mFile.empty() && !std::exchange(mIsAsked, true))
        Assets::Load(mFile, TEXTURE_KIND, Assets::Answer::Make<&TextureWidget::ResponseOnRead>(this, mFile));
    if (!m_Texture && !m_Material) return;
    if (m_Fade == Vector2(0)) writer.Add(m_Texture, m_Material, LocalRect(), ShownPart(), GetColor());
    else writer.AddFading(m_Texture, m_Material, LocalRect(), ShownPart(), GetColor(), m_Fade);
}

}  // namespace qd
