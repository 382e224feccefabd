/*
 * Turns content files into templates and records in two stages, and keeps the templates by path.
 * `ParseTemplate` makes a `ParsedTemplate` from a file's bytes, `PicturesOf` searches it for
 * pictures, and `BuildFrom` hands it to `TemplateReader`; the `AssetKind` constants bundle these
 * steps for the asset loader. `Template::Find` loads a file on the first request and then answers
 * from `sTemplates`. A `TemplateRef` read from JSON holds either its own template or a path that
 * later goes through `Find`.
 */
#include "Platform/Templates/Template.h"
#include "Platform/Assets/AssetFiles.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Templates/TemplateReader.h"
#include <set>

namespace qd {

// A template's text, which a worker thread has read. The main thread then makes the objects.
struct ParsedTemplate : ZelObject {
    std::string Text;
    Json Content;
};

static Ref<ZelObject> ParseTemplate(std::string bytes, std::string& problem) {
    auto text = New<ParsedTemplate>();
    text->Text = std::move(bytes);
    return ParseJson(text->Text, text->Content, &problem) ? text : nullptr;
}

// `read` must come from `ParseTemplate`, since the cast isn't checked. Problems are logged but
// don't discard the object that was made.
template <auto BUILD> static Ref<ZelObject> BuildFrom(ZelObject& read) {
    auto& text = static_cast<ParsedTemplate&>(read);
    std::vector<std::string> problems;
    Ref<ZelObject> made = BUILD(text.Content, text.Text, problems);
    for (const std::string& problem : problems) Console::Problem(std::string(Assets::NameOfFinished()) + ":" + problem);
    return made;
}

// Lists the large pictures that a template will show, such as backgrounds, people and planets. Worker threads can then
// load them first. Small pictures of widgets aren't listed: their names don't end in ".png" or ".jpg".
struct PictureList {
    void Add(const Json& json) {
        if (json.is_structured())
            for (const Json& part : json) Add(part);
        if (const auto use = json.is_object() ? json.find("use") : json.end(); use != json.end() && use->is_string())
            AddUsed(TemplatePath(use->get_ref<const std::string&>()));
        if (!json.is_string()) return;
        const std::string& path = json.get_ref<const std::string&>();
        // A picture named twice is listed twice; only template files are checked for repetition.
        if (path.ends_with(".png") || path.ends_with(".jpg")) Needs.push_back({path, &TEXTURE_KIND});
    }

    void AddUsed(const std::string& path) {
        std::string bytes;
        Json content;
        // The path is recorded before its file is read, which ends the recursion when files use
        // each other. If A uses B and B uses A, a search from A reads B, then A once, and stops
        // when B comes up again.
        if (Seen.insert(path).second && ReadAssetBytes(path, TEMPLATE_KIND, bytes)
            && ParseJson(bytes, content, nullptr))
            Add(content);
    }

    std::vector<AssetNeed> Needs;
    std::set<std::string> Seen;
};

static std::vector<AssetNeed> PicturesOf(const ZelObject& read) {
    PictureList pictures;
    pictures.Add(static_cast<const ParsedTemplate&>(read).Content);
    return pictures.Needs;
}

const AssetKind TEMPLATE_KIND{
    "template", {".template"}, ParseTemplate, BuildFrom<&TemplateReader::BuildFile>, nullptr, nullptr, PicturesOf};
const AssetKind RECORD_KIND{"data asset", {".asset"}, ParseTemplate, BuildFrom<&TemplateReader::BuildRecord>};

std::string TemplatePath(std::string_view path) {
    if (path.starts_with('@')) path.remove_prefix(1);
    std::string lower, plain;
    AppendLower(lower, path);
    std::ranges::replace(lower, '\\', '/');
    for (std::string_view rest = lower; !rest.empty();) {
        std::string_view part = rest.substr(0, rest.find('/'));
        const bool isLast = part.size() == rest.size();
        rest.remove_prefix(isLast ? part.size() : part.size() + 1);
        // Only the last part loses its extension, from its last dot on: "chat.v2.template" becomes
        // "chat.v2", but "chat.v2" becomes "chat". It is kept even if it is named "templates". Of
        // the folders, "assets" is dropped only at the start, so "Assets\UI\Prefabs\Row.template"
        // becomes "ui/row" while "ui/assets/row" stays as it is.
        if (isLast) part = part.substr(0, part.rfind('.'));
        else if (part.empty() || part == "templates" || part == "prefabs" || (plain.empty() && part == "assets"))
            continue;
        (plain += plain.empty() ? "" : "/") += part;
    }
    return plain;
}

// All templates by their paths; null while a template is being read.
static std::map<std::string, Ref<Template>, std::less<>> sTemplates;

const Template* Template::Find(std::string_view path) {
    const std::string plain = TemplatePath(path);
    // The null entry goes in before loading, so a request for the same path during the load gets
    // null instead of starting another one.
    const auto [entry, isNew] = sTemplates.emplace(plain, nullptr);
    if (!isNew) return entry->second.Get();
    const Ref<ZelObject> asset = Assets::LoadNow(plain, TEMPLATE_KIND);
    auto* found = static_cast<Template*>(asset.Get());
    if (!found) {
        // Without this, the null entry would stay and later calls would never try the file again.
        sTemplates.erase(plain);
        return nullptr;
    }
    // Looks the path up again, since `entry` would be invalid if the map had been cleared during
    // the load.
    sTemplates[plain] = found;
    return found;
}

void Template::ForgetAll() { sTemplates.clear(); }

void Template::ForgetUnused() {
    std::erase_if(sTemplates, [](const auto& entry) {
        const Ref<Template>& held = entry.second;
        // A null entry belongs to a load in progress and must stay. Held once means that the map's
        // own `Ref` is the last.
        return held && !held->mIsReferred && held.Header()->IsHeldOnce();
    });
}

SceneObject* TemplateRef::Instantiate(SceneObject* parent) const {
    const Template* found = Get();
    return found ? &found->Instantiate(parent) : nullptr;
}

bool ReadValue(TemplateRef& field, const Json& json, Reading& reading) {
    if (json.is_object()) {
        field = {};
        const size_t before = reading.Problems.size();
        field.mOwn = TemplateReader::Build(json, reading);
        // `Problems` may already hold entries from elsewhere, so only growth counts as failure: 2
        // before and 3 after gives false. The field keeps the new template even then.
        return reading.Problems.size() == before;
    }
    if (!json.is_string() || !json.get_ref<const std::string&>().starts_with('@'))
        return Expected("a template such as \"@Parts/Window\"", json, reading);
    // Stores only the path; whether the file exists shows when `Get` is called.
    field = TemplateRef(json.get_ref<const std::string&>());
    return true;
}

}  // namespace qd
