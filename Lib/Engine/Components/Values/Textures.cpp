/*
 * Shows one picture at a time in a texture widget, loaded through the shared throttled queue. The
 * component passes its folder and name to its loader, which turns them into a path, clears the old
 * picture, shows a loading sign and queues the request; OnLoaded or OnFailed then ends the wait.
 * The path last asked for is kept and compared with the path of each answer, so a late answer for
 * an older picture is dropped.
 */
#include "Lib/Engine/Components/Values/Textures.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Culture.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

DESCRIBE(UITextureComponent)

static constexpr std::string_view EMPTY_SPRITE = "UIAssets/Textures/emptysprite.png";

static bool IsBlankName(std::string_view name) { return EqualIgnoringCase(name, "blank"); }

// ---- UITextureLoader ----

UITextureLoader::UITextureLoader(SceneObject& owner, SceneObject* loadingSign)
    : mOwner(&owner), mSign(loadingSign), mTexture(owner.Get<TextureWidget>()) {
    // The widget stays off until OnLoaded has something to show in it.
    if (mTexture) mTexture->SetEnabled(false);
    ShowSign(false);
}

void UITextureLoader::Dispose() {
    if (IsDisposed()) return;
    // Marked as disposed before the request is cancelled, so an answer that still arrives ends at
    // the first check in OnLoaded or OnFailed.
    Disposable::Dispose();
    if (mCurrentRequest) ThrottledDataLoader::Inst().CancelRequest(std::exchange(mCurrentRequest, nullptr).Get());
    // Only a sign created by ShowSign is destroyed. One that was passed in belongs to somebody
    // else and is just hidden.
    if (mOwnsSign) SafeDispose(mSign);
    else ShowSign(false);
}

void UITextureLoader::ShowSign(bool isShown) {
    // Set even if there is no sign to show, since LoadImage reads it to learn whether the request
    // is still open.
    mLoading = isShown;
    const Template* sign = UIManager::Inst().LoadingIcon();
    // The icon is created when it is first needed, then kept and switched on and off.
    if (isShown && !mSign && sign && mOwner) {
        mSign = &AddChild(*mOwner, *sign);
        mOwnsSign = true;
        auto* icon = mSign->Get<Sprite>();
        if (icon && mTexture) {
            // The shorter side of the picture decides. A widget of 200 by 60 gets an icon of 48,
            // or the icon's minimum width if that is larger; one of 200 by 100 gets 75.
            const int room = std::min(mTexture->Width(), mTexture->Height());
            const int side = room >= MAX_LOADING_SIZE
                ? MAX_LOADING_SIZE
                : std::max(
                      static_cast<int>(static_cast<float>(room) * LOADING_ICON_SIZE_PERCENT), icon->MinimumWidth());
            icon->SetSize(side, side);
            icon->SetDepth(mTexture->Depth() + 1);
        }
    }
    if (mSign) mSign->SetActive(isShown);
}

void UITextureLoader::LoadImage(std::string_view path) {
    if (IsDisposed()) return;
    // An empty picture is a real file that is loaded like any other, so the rest of the code needs
    // no special case.
    const std::string wanted(path.empty() || IsBlankName(path) ? EMPTY_SPRITE : path);
    // The path is also kept after a failure, so the same missing file isn't requested again until
    // the texture is cleared.
    if (wanted == mLoadedPath) return;
    // This must come before the path is stored, because it erases the stored path. The sign must
    // be on before the request is queued, as a picture in memory turns it off during that call.
    ClearTexture();
    mLoadedPath = wanted;
    ShowSign(true);
    const Ref<ThrottledRequest> request = ThrottledDataLoader::Inst().AddToLoadQueue(wanted,
        ThrottledRequest::SuccessCall::Make<&UITextureLoader::OnLoaded>(this),
        DataManager::ErrorCall::Make<&UITextureLoader::OnFailed>(this));
    // `mLoading` is false if the picture was in memory, as the call above has then shown it already.
    if (mLoading) mCurrentRequest = request;
}

void UITextureLoader::LoadImageFromContext(
    const Context& context, std::string_view imagePath, std::string_view imageName) {
    if ((imagePath.empty() && imageName.empty()) || IsBlankName(imagePath) || IsBlankName(imageName))
        return LoadImage({});
    std::string folder(imagePath);
    // True for a single placeholder such as "[rootPath]". In "[a]/[b]" the last '[' isn't at the
    // start, so that text is left for Process below.
    if (folder.starts_with('[') && folder.ends_with(']') && folder.rfind('[') == 0) {
        folder = context.GetValueOrElse(std::string_view(folder).substr(1, folder.size() - 2), std::string_view());
        // The folder isn't known yet, so nothing is requested rather than a path that lacks it.
        if (folder.empty()) return ClearTexture();
    }
    // A folder value of "Ships" with the name "icon.png" gives
    // "GameAssets/UIComponents/Ships/icon.png". Without a folder the extra slash is left out.
    LoadImage(
        context.Process("GameAssets/UIComponents/" + folder + (folder.empty() ? "" : "/") + std::string(imageName)));
}

void UITextureLoader::ClearTexture() {
    mLoadedPath.clear();
    if (mCurrentRequest) ThrottledDataLoader::Inst().CancelRequest(std::exchange(mCurrentRequest, nullptr).Get());
    ShowSign(false);
    if (!mTexture) return;
    mTexture->SetTexture(nullptr);
    // Both are reset, since the last file may have been either a texture or a material.
    mTexture->SetMaterial(nullptr);
    mTexture->SetEnabled(false);
}

void UITextureLoader::OnLoaded(Ref<ZelObject> asset, std::string_view path) {
    if (IsDisposed() || path != mLoadedPath) return;  // another picture was requested meanwhile
    mCurrentRequest = nullptr;
    ShowSign(false);
    if (!mTexture) return;
    auto* texture = dynamic_cast<Texture*>(asset.Get());
    auto* material = dynamic_cast<Material*>(asset.Get());
    DebugUtils::Assert(texture || material, "Texture loaded from ", mLoadedPath, " is null");
    if (texture) mTexture->SetTexture(texture);
    else if (material) mTexture->SetMaterial(material);
    mTexture->SetEnabled(true);
    if (auto* fade = mOwner ? mOwner->Get<AlphaTween>() : nullptr) {
        // The picture starts out transparent only if the owner has a tween to fade it in;
        // otherwise its alpha is left alone.
        mTexture->SetAlpha(0);
        fade->PlayTo(1, FADE_TIME);
    }
}

void UITextureLoader::OnFailed(std::string_view path) {
    if (IsDisposed() || path != mLoadedPath) return;
    log.Error("[UITextureLoader] Failed to load texture, perhaps it doesn't exist? Path: ", path);
    mCurrentRequest = nullptr;
    ShowSign(false);
}

// ---- UITextureComponent ----

static UITextureLoader& LoaderOf(Ref<UITextureLoader>& loader, SceneObject& owner, SceneObject* sign) {
    // A disposed loader is replaced, so the component can load again after Hide. The owner and the
    // sign are used only when a loader is created.
    if (!loader || loader->IsDisposed()) loader = New<UITextureLoader>(owner, sign);
    return *loader;
}

void UITextureComponent::SetImageAndPath(std::string_view imagePath, std::string_view image) {
    if (ImagePath == imagePath && ImageName == image) return;
    ImagePath = imagePath;
    ImageName = image;
    ForceFullRebind();
}

void UITextureComponent::UpdateValue(Context& context) {
    LoaderOf(mLoader, Object(), mLoadingSceneObject.Get()).LoadImageFromContext(context, ImagePath, ImageName);
}

void UITextureComponent::Hide() {
    SetEnabled(false);
    // The stored path goes with the loader, so a later update requests the picture anew.
    SafeDispose(mLoader);
}

void UITextureComponent::OnZelDestroy() {
    ContextBindComponent::OnZelDestroy();
    SafeDispose(mLoader);
}

}  // namespace qd
