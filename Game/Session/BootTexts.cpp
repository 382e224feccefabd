#include "Game/Session/BootTexts.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Json.h"
#include "Platform/Widgets/Label.h"

namespace qd {

void BootTexts::Load(std::string_view language) {
    Label::FindText.SetFunction<&BootTexts::Find>();
    const auto read = [](std::string_view name) {
        const Ref<ZelObject> file = Assets::LoadNow("text/boot/" + std::string(name) + ".json", BYTES_KIND);
        const auto* bytes = dynamic_cast<BytesAsset*>(file.Get());
        Json texts;
        if (!bytes || !ParseJson(bytes->Bytes, texts) || !texts.is_object()) return false;
        for (const auto& [key, text] : texts.items())
            if (text.is_string()) sTexts[key] = text.get<std::string>();
        return true;
    };
    sTexts.clear();
    (void)read("en_US");  // English comes first, for texts that are missing in the other language
    if (language != "en_US") (void)read(language);
}

std::string BootTexts::Find(std::string_view key) {
    if (const auto found = sTexts.find(key); found != sTexts.end()) return found->second;
    return Context::Root().GetNonEmptyStringOrElse("s." + std::string(key), key);
}

}  // namespace qd
