/*
 * Turns JSON documents into nodes of the data tree and collects mistakes instead of stopping at
 * them. For a section of objects, `ForRecords` runs each record inside `Try`, `ParseRecord` finds
 * or creates the node, and `ParseObject` hands each key to `ParseList` or `ParseProperty`, most of
 * whose values end in `WriteTyped`. Values pass through as text first, so that modifiers and type
 * checks work the same for each JSON type. The members `mFile`, `mRecord` and `mIdKey` say what is
 * being parsed. They have to be set before the steps that report problems or build paths from
 * them.
 */
#include "Game/Data/DefinitionParser.h"
#include "Game/Data/DefinitionCreation.h"
#include "Game/Data/Records.h"
#include "Game/Data/StringsContext.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

using Kind = Schema::Kind;

// ---- Plain values of records ----

std::string TextOf(const Json& value) {
    if (value.is_string()) return std::string(Trimmed(value.get_ref<const std::string&>()));
    if (value.is_boolean()) return ToText(value.get<bool>());
    // Integers are tested before numbers in general, because `is_number` is true for them as well.
    // As a double, an integer above 2^53 could lose digits.
    if (value.is_number_integer()) return ToText(value.get<int64_t>());
    if (value.is_number()) return ToText(value.get<double>());
    // Null, arrays and objects end here. The excerpt is cut to 60 characters to keep the message
    // short.
    throw BadRecord("a text or number is expected, not " + WriteJson(value).substr(0, 60));
}

std::string TextAt(const Json& record, std::string_view key) {
    if (!record.is_object() || !record.contains(key)) throw BadRecord(fmt::format("'{}' is missing", key));
    return TextOf(record[key]);
}

std::string TextAt(const Json& record, std::string_view key, std::string_view orElse) {
    // Only a missing key gives `orElse`. A key that is present with null still throws in `TextOf`.
    return record.contains(key) ? TextOf(record[key]) : std::string(orElse);
}

int IntAt(const Json& record, std::string_view key, int orElse) {
    if (!record.contains(key)) return orElse;
    int number = 0;
    const std::string text = TextOf(record[key]);
    // A value that is present but malformed throws instead of falling back to `orElse`, so a
    // typing mistake can't pass as the default.
    if (!ReadNumber(text, number)) throw BadRecord(fmt::format("'{}' is '{}', which is no whole number", key, text));
    return number;
}

// ---- Documents ----

std::string DefinitionProblem::Text() const {
    std::string text;
    // Empty parts are left out together with their comma. A problem with only a file reads
    // "hulls.json: reason".
    for (const std::string* part : {&File, &Record, &Key})
        if (!part->empty()) text.append(text.empty() ? "" : ", ").append(*part);
    return text.append(": ").append(Reason);
}

void DefinitionParser::Report(std::string_view reason, std::string_view key) {
    // File and record are copied from the current state, so a problem has to be reported while
    // `mRecord` still names its record.
    mProblems.push_back({mFile, mRecord, std::string(key), std::string(reason)});
}

void DefinitionParser::Try(std::string_view record, const std::function<void()>& piece) {
    // The old name is kept because calls can be nested: `ParseDocument` wraps the whole document,
    // and `ForRecords` wraps each record in it.
    const std::string outer = std::exchange(mRecord, std::string(record));
    try {
        piece();
    } catch (const std::exception& error) {
        // This comes before `mRecord` is restored. If `piece` got as far as `ParseRecord`, the
        // problem names the node's path instead of the position in the list. Values written before
        // the exception stay in the node.
        Report(error.what());
    }
    mRecord = outer;
}

std::string_view DefinitionParser::ValidateKey(std::string_view key) {
    constexpr std::string_view ALLOWED = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789_-";
    if (key.empty() || key.find_first_not_of(ALLOWED) != std::string_view::npos)
        Report(fmt::format("Invalid format of key. Alpha Numeric, underscores and dashes only: {}", key));
    return key;
}

void DefinitionParser::ParseDocument(std::string_view file, std::string_view text) {
    mFile = file;
    Json document;
    std::string problem;
    if (!ParseJson(text, document, &problem)) return Report(problem);
    // The empty name means that an exception outside any record is reported with the file alone.
    Try("", [&] { ParseData(document); });
}

void DefinitionParser::ParseGameText(std::string_view file, std::string_view text) {
    mFile = file;
    Json document;
    std::string problem;
    if (!ParseJson(text, document, &problem)) return Report(problem);
    if (!document.is_object()) return Report("an object of texts is expected");
    const Ref<StringsContext> texts = Context::Root().Get<StringsContext>("s");
    // Written before the loop, so an entry with this key in the document comes later.
    texts->SetItem("empty_str", "");
    for (const auto& [key, value] : document.items()) {
        Try(key, [&] {
            // Strings are taken directly because `TextOf` would trim them, and spaces at the ends
            // of a game text must stay.
            std::string shown = value.is_string() ? value.get<std::string>() : TextOf(value);
            // Removes letters that aren't ASCII from placeholders such as [a.b]. No path has such letters.
            bool isInside = false;
            // Bytes of UTF-8 letters outside ASCII are 0x80 or more, thus negative as signed char.
            // The cast is needed because the sign of plain char depends on the platform. For
            // example, "é[a.é]é" becomes "é[a.]é". Without a closing bracket, the rest of the text
            // counts as inside.
            std::erase_if(shown, [&](char letter) {
                if (letter == '[' || letter == ']') isInside = letter == '[';
                return isInside && static_cast<signed char>(letter) < 0;
            });
            texts->SetItem(ValidateKey(key), shown);
        });
    }
}

// Calls `parse` for each record of a section. `list` may also be a single record.
void DefinitionParser::ForRecords(
    const Section& section, const Json& list, const std::function<void(const Json& record)>& parse) {
    // `ParseProperty` needs this to accept the id key silently where the schema doesn't have it.
    mIdKey = section.IdKey;
    if (!list.is_array()) return Try(section.Name, [&] { parse(list); });
    for (size_t i = 0; i < list.size(); ++i) Try(fmt::format("{} {}", section.Name, i), [&] { parse(list[i]); });
}

// ---- Records ----

void DefinitionParser::ParseObjects(const Section& section, const Json& list) {
    // Counts only the nodes that this call creates. If the second of three records has a node
    // already, the first gets 0 and the third gets 1.
    int order = 0;
    ForRecords(section, list, [&](const Json& record) {
        const std::string id = TextAt(record, section.IdKey);
        ParseRecord(fmt::format("{}.{}", section.Path, ValidateKey(id)), id, record, section.Schema, &order);
    });
}

// Creates the definition's node if it doesn't exist yet. The new node gets the number `order` as "objectorder", and
// `order` is increased. Without `order`, the node gets no number.
Context* DefinitionParser::ParseRecord(
    std::string_view path, std::string_view id, const Json& record, std::string_view schema, int* order) {
    // From here on, problems name the path, and `ParseDescriptor` takes the module's id from it.
    // `Try` puts the former name back.
    mRecord = path;
    Context& root = Context::Root();
    Ref<Context> node = root.Exists(path);
    if (!node) {
        node = CreateDefinition(record, id, schema);
        root.SetItem(path, node);
        // Done only on creation, so the origin stays the first document, even if later ones change
        // the node.
        mOrigins.emplace(path, mFile);
        if (order && !dynamic_cast<IContextList*>(node.Get())) node->SetItem("objectorder", (*order)++);
    }
    ParseObject(*node, record);
    if (order && !dynamic_cast<IContextList*>(node.Get())) node->SetItem("cb", 0);
    // Runs last, when the record's own values have been written to the node.
    if (auto* object = dynamic_cast<ObjectContext*>(node.Get())) DeriveFromRecord(*object, record);
    return node.Get();
}

void DefinitionParser::ParseObject(Context& node, const Json& record) {
    // `AddDependencies` appends to what the node has, so the old list is emptied first. A record
    // without the key keeps the node's list.
    if (record.contains("dependsOn")) node.SetItem("dependsOn", "");
    for (const auto& [name, value] : record.items()) {
        // Each key has its own try block, so a bad value costs only that key, and the problem can
        // name it.
        try {
            // An object with "item" is a list. Other objects, and arrays, go to `TextOf`, which
            // throws.
            if (value.is_object() && value.contains("item")) ParseList(node, name, value["item"], record);
            else ParseProperty(node, name, TextOf(value), record);
        } catch (const std::exception& error) {
            Report(error.what(), name);
        }
    }
}

std::string DefinitionParser::Modified(std::string value, const std::function<ContextValue()>& current) const {
    // The default iterator only fills the other branch. The null check in the next line comes
    // first, so it is never compared.
    const auto modifier = mModifiers ? mModifiers->find(value) : Modifiers::const_iterator();
    if (!mModifiers || modifier == mModifiers->end()) return value;
    // `current` is called only once a modifier is found. If the node has no value yet, the
    // modifier receives its own name as the value.
    const ContextValue present = current();
    return modifier->second(present ? present : ContextValue(value));
}

// Whether this key is only for the parser. Such keys aren't written to the node.
static bool IsForParser(std::string_view name) {
    static constexpr std::string_view KEYS[] = {"costSubCats", "enableVersion", "enabled", "isUnlockItem", "tag",
        "factions", "fleetTheme", "shipTemplateString"};
    // The name is cut at its first digit, so "ship12" is compared as "ship". What follows that
    // digit isn't looked at, and "ship" without a digit doesn't count.
    const size_t digits = name.find_first_of("0123456789");
    const std::string_view numbered = name.substr(0, digits);
    return std::ranges::find(KEYS, name) != std::end(KEYS)
        || (digits != std::string_view::npos
            && (numbered == "ship" || numbered == "part" || numbered == "Ship" || numbered == "Box"));
}

void DefinitionParser::ParseProperty(Context& node, std::string_view name, std::string value, const Json& record) {
    const auto* object = dynamic_cast<const ObjectContext*>(&node);
    if (Schema::IsIgnored(name)) return;
    // "showMeta" is split into two other keys below, so the schema is asked for one of those.
    // Nodes without a schema skip this check.
    if (object && object->GetSchema().SlotOf(name == "showMeta" ? "fleetShowType" : name) < 0) {
        if (name != mIdKey && !IsForParser(name))
            Report(fmt::format("a {} has no such key", object->GetSchema().Name()), name);
        return;
    }
    // The modifier works on the plain value, before a prefix or file name is added.
    value = Modified(value, [&] { return node.Item(name); });

    // The stored text is `Before` followed by the value: "upgradesTo" with HUL_B becomes
    // ">!/objects.HUL_B".
    static constexpr struct {
        std::string_view Name, Before;
    } REDIRECTS[] = {
        {"upgradeStats", ">!/dialog.stats."},
        {"upgradesTo", ">!/objects."},
        {"boostType", ">!/objects."},
        {"shield_resistance", ">!/damage.matrix."},
        {"phaseScreen_resistance", ">!/damage.matrix."},
        {"weaponBoost_damageMatrix", ">!/damage.matrix."},
    };

    for (const auto& redirect : REDIRECTS)
        if (redirect.Name == name) return node.SetItem(name, std::string(redirect.Before) + value);
    if (name == "rotateddescriptor") return node.SetItem(name, value + "/descriptor.txt");
    // Stored as text, past the type checks of `WriteTyped`.
    if (name == "stats") return node.SetItem(name, value);
    if (name == "descriptor") return ParseDescriptor(node, value, record);
    if (name != "showMeta") return WriteTyped(node, name, value);
    if (value.empty()) return;
    // "A:3" gives the type "A" and the target 3. Without a colon, the whole value is the type and
    // the target is 0. A bad number throws before either key is written.
    const size_t colon = value.find(':');
    int target = 0;
    if (colon != std::string::npos && !FromText(std::string_view(value).substr(colon + 1), target))
        throw BadRecord("'" + value + "' has no number behind the colon");
    node.SetItem("fleetShowTarget", target);
    node.SetItem("fleetShowType", value.substr(0, colon));
}

// Returns the type that a key's value usually has. It is used for objects without a schema, and for values whose
// type in the schema is NODE.
static Kind UsualKind(std::string_view name) {
    // Built once, on the first call. `emplace` keeps the first entry, so where schemas disagree
    // about a key, the earlier one in `Schema::All` decides. Slots from NODE on are left out, so
    // the result is never NODE.
    static const auto& kinds = *new std::unordered_map<std::string_view, Kind>([] {
        std::unordered_map<std::string_view, Kind> found;
        for (const Schema& schema : Schema::All())
            for (int slot = 0; slot < schema.Begin(Kind::NODE); ++slot)
                found.emplace(schema.KeyAt(slot), schema.KindOf(slot));
        // These come after the schemas and so count only for keys that no schema has with a plain
        // type.
        for (std::string_view key :
            {"stasisAmount", "combatSpeed", "armour", "shields", "cargo", "basemass", "currHealth", "accelall"})
            found.emplace(key, Kind::INT);
        return found;
    }());
    const auto found = kinds.find(name);
    return found == kinds.end() ? Kind::TEXT : found->second;
}

void DefinitionParser::WriteTyped(Context& node, std::string_view name, std::string_view value) {
    // Lists take only keys that start with "row"; others are dropped without a report.
    if (dynamic_cast<const IContextList*>(&node) && !name.starts_with("row")) return;
    const auto* object = dynamic_cast<const ObjectContext*>(&node);
    // For an object, the key must be in its schema, which `ParseProperty` has checked. The -1
    // stands for nodes without a schema, and `isPlain` keeps it away from `KindOf`.
    const int slot = object ? object->GetSchema().SlotOf(name) : -1;
    // A technology's own level isn't written, because lists show the level of the item that the technology unlocks.
    if (name == "level" && object && object->Is("TechObjectContext")) return;
    const bool isPlain = object && object->GetSchema().KindOf(slot) != Kind::NODE;
    const Kind kind = isPlain ? object->GetSchema().KindOf(slot) : UsualKind(name);

    // The order matters: the first two are written as yes or no, the others as true or false. The
    // code below tells them apart by position.
    static constexpr std::string_view FLAGS[] = {"fireAtWill", "expTargetRange", "sequentialPrizes", "consumePoints",
        "splitPoints", "showInfoPopup", "repeatable", "showBreadcrumbOnModule",
        "contextMenuIconIgnoresModuleRestriction", "useGenericName"};
    const auto flag = std::ranges::find(FLAGS, name);
    int whole = 0;
    int64_t wide = 0;
    double real = 0;
    bool fits = true;
    // A flag is stored as 1 or 0, whatever its case in the document. If its type is TEXT, the text
    // itself is stored.
    if (kind != Kind::TEXT && flag != std::end(FLAGS)) {
        const std::string_view yes = flag < FLAGS + 2 ? "yes" : "true", no = flag < FLAGS + 2 ? "no" : "false";
        fits = EqualIgnoringCase(value, yes) || EqualIgnoringCase(value, no);
        if (fits) node.SetItem(name, EqualIgnoringCase(value, yes) ? 1 : 0);
    } else if (kind == Kind::INT) {
        fits = ReadNumber(value, whole);
        if (fits) node.SetItem(name, whole);
    } else if (kind == Kind::LONG) {
        fits = ReadNumber(value, wide);
        if (fits) node.SetItem(name, wide);
    } else if (kind == Kind::FLOAT) {
        fits = ReadNumber(value, real);
        if (fits) node.SetItem(name, static_cast<float>(real));
    } else {
        node.SetItem(name, value);
    }
    // Indexed by `Kind`, so the order must match that type. NODE can't occur here, and a text
    // always fits. When a value doesn't fit, the node keeps its old one.
    constexpr std::string_view KINDS[] = {"a text", "a whole number", "a whole number", "a number"};
    if (!fits)
        Report(fmt::format(
                   "'{}' isn't {}", value, flag != std::end(FLAGS) ? "yes or no" : KINDS[static_cast<size_t>(kind)]),
            name);
}

// ---- Lists of ids, some with an amount ----

static std::string DiscountPath(const Json& record) {
    const std::string tag = TextAt(record, "tag", ""), techType = TextAt(record, "techType", "");
    if (tag.empty()) return "/modifiers";
    std::string path = "/modifiers";
    // A module of level 1 without "costSubCats" gives "/modifiers.build.NONE", and one of a higher
    // level "/modifiers.upgrade.NONE". A module without a level throws. The tech type is joined
    // without a dot, so "X" gives "/modifiers.researchX.NONE".
    if (IsModuleTag(tag)) path += TextAt(record, "level") == "1" ? ".build" : ".upgrade";
    else if (tag == "Recipe") path += ".craft";
    else if (!techType.empty()) path += ".research" + techType;
    return path + "." + TextAt(record, "costSubCats", "NONE");
}

static void AddDependencies(Context& node, const Json& items) {
    std::string list = node.GetValueOrElse("dependsOn", "");
    for (const Json& item : items) {
        const std::string id = "objects." + TextAt(item, "@id");
        // Split again for each item, so an id that is repeated within the record is also added
        // only once.
        const auto known = Split(list, ',');
        if (std::ranges::find(known, id) == known.end()) list.append(list.empty() ? "" : ",").append(id);
    }
    // Written after the loop, so an item without an id throws before the node is changed.
    node.SetItem("dependsOn", list);
}

static void FillConditions(Context& node, const Json& items) {
    const Ref<ContextList> list = node.Get<ContextList>("conditions");
    // Conditions from an earlier document are dropped, not merged. All items of this list then go
    // into a single entry.
    list->Clear();
    const Ref<Context> conditions = list->Get("NEW");
    for (const Json& item : items) {
        const std::string text = TextAt(item, "@id");
        const auto parts = Split(text, ':');
        // Only the first two parts are used: "A:1:2" sets A to 1.
        if (parts.size() < 2) throw BadRecord("'" + text + "' isn't of the form NAME:VALUE");
        conditions->SetItem(parts[0], parts[1]);
    }
}

void DefinitionParser::ParseList(Context& node, std::string_view name, const Json& value, const Json& record) {
    // A single item may stand without an array around it.
    const Json items = value.is_array() ? value : Json::array({value});
    const auto* object = dynamic_cast<const ObjectContext*>(&node);
    if (object && object->GetSchema().SlotOf(name) < 0)
        return Report(fmt::format("a {} has no such list", object->GetSchema().Name()), name);
    if (name == "dependsOn") return AddDependencies(node, items);
    if (name == "conditions") return FillConditions(node, items);

    static constexpr std::string_view BY_DAMAGE_TYPE[] = {"damageResist_resistance", "armor_resistance",
        "shield_damageratio", "passiveBonus_boost", "lifeStealArmor_healBonus", "statusEffect_shieldDamageSplit",
        "phaseScreen_damageratio", "shield_resistance", "phaseScreen_resistance"};
    // These lists hold real numbers, stored as float. The amounts of the others must be whole.
    const bool isFraction = std::ranges::find(BY_DAMAGE_TYPE, name) != std::end(BY_DAMAGE_TYPE);
    std::string_view schema;
    if (isFraction) schema = "DamageTypeContext";
    else if (name == "repair") schema = "TimeOnlyCostContext";
    else if (name == "refund") schema = "CostContext";
    else if (name == "cost") schema = "CostMulContext";
    if (schema.empty()) throw BadRecord("a list is not expected here");
    const std::string discount = name == "cost" ? DiscountPath(record) : "";
    if (name == "cost") node.SetItem("discount", discount);
    // An existing node is reused, so ids that the record doesn't list keep their amounts.
    Ref<Context> amounts = node.Exists(name);
    if (!amounts) {
        if (name == "cost") amounts = New<CostMulContext>(discount);
        else amounts = New<ObjectContext>(schema);
        node.AddValue(ContextKey(name), amounts);
        // Gives each new cost a time. It is set before the loop, so an item "Time" replaces it.
        if (name == "cost") amounts->SetItem("Time", 0);
    }
    for (const Json& item : items) {
        const std::string id = TextAt(item, "@id");
        const std::string amount = Modified(TextAt(item, "@amount"), [&] { return amounts->GetRawValue(id); });
        double number = 0;
        // For whole amounts, 3.0 passes and 2.5 is refused. A refused amount is only reported, and
        // the loop goes on. A missing "@id" or "@amount" throws and ends the list.
        if (!ReadNumber(amount, number) || (!isFraction && number != ToInt(number)))
            Report(fmt::format("Failed parsing \"{}\" for key {}", amount, id), name);
        else if (isFraction) amounts->SetItem(id, static_cast<float>(number));
        else amounts->SetItem(id, ToInt(number));
    }
}

// ---- What follows from the folder of an object's assets ----

void DefinitionParser::ParseDescriptor(Context& node, std::string_view folder, const Json& record) {
    const std::string tag = TextAt(record, "tag", ""), path(folder);
    node.SetItem("rootPath", path);
    node.SetItem("descriptor", path + "/descriptor.txt");
    node.SetItem("cur", 0);
    const bool isHull = tag == "Hull", isModule = IsModuleTag(tag),
               isItem = tag == "Component" || tag == "Weapon" || tag == "PersistentComponent";
    // Objects with other tags get only the paths and "cur".
    if (!isHull && !isModule && !isItem) return;
    std::string sprite = path;
    // The folder "units/gun" gives the sprite "units_gun_icon".
    std::ranges::replace(sprite, '/', '_');
    node.SetItem("iconAtlas", isItem ? "GameAtlas_uiequip" : "GameAtlas_uigame");
    node.SetItem("iconSprite", sprite + "_icon");
    node.SetItem("blueprinticonSprite", sprite + "_iconbp");
    // Only hulls have a small icon of their own; the others use the normal one again.
    node.SetItem("miniIconSprite", sprite + (isHull ? "_miniicon" : "_icon"));
    if (!isModule) return;
    // `mRecord` must still be the path from `ParseRecord`: "objects.MOD_A" gives MOD_A. The entry
    // written next points back to that path.
    const std::string id = mRecord.substr(mRecord.rfind('.') + 1);
    Context::Root().SetItem("objects.dialog.edit.modules." + id + ".type", ">!/" + mRecord);
    // The other sprite names are already set and keep "module_"; only the large icon goes without
    // it. "units_module_gun" becomes "units_gun_largeicon". The 7 is the length of "module_", and
    // the loop ends because each pass shortens the name.
    for (size_t at; (at = sprite.find("module_")) != std::string::npos;) sprite.erase(at, 7);
    node.SetItem("largeIconAtlas", "UIAssets/Atlas/modules/" + tag);
    node.SetItem("largeIconSprite", sprite + "_largeicon");
    // Read from the node, not from the record, so only a type that the node has by now counts.
    const std::string type = node.GetValueOrElse("type", "");
    if (tag == "Minefield" && !type.empty()) node.SetItem("finalItemType", Definition(type));
}

}  // namespace qd
