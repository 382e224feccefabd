#pragma once
#include "Game/Data/ObjectContext.h"
#include "Platform/Base/JsonForward.h"
#include <functional>
#include <map>

namespace qd {

// A mistake in a document of definitions. The parser goes on after a mistake, so that one run finds all of them.
struct DefinitionProblem {
    std::string File, Record, Key, Reason;
    std::string Text() const;  // "hulls.json, objects.HUL_A, level: ..."
};

// Turns documents of definitions into nodes of the data tree: {"root": {"objects": [{"type": "HUL_A", "tag": "Hull",
// ...}], ...}}. Each object in such a list is a record, which describes one definition. If the node of a definition
// exists already, only the values that the record has are changed. Main thread.
class DefinitionParser {
public:
    // Calculates a new value from the present one. A document of an A/B test can name a modifier in place of a value.
    using Modifier = std::function<std::string(ContextValue current)>;
    using Modifiers = std::map<std::string, Modifier, std::less<>>;

    explicit DefinitionParser(const Modifiers* modifiers = nullptr) : mModifiers(modifiers) {}
    // Reads the sections that the document has, in the order of `SECTIONS`.
    void ParseDocument(std::string_view file, std::string_view text);
    // Reads a document with the game's texts, which are listed by their keys: {"s": {"base": "Base"}}.
    void ParseGameText(std::string_view file, std::string_view text);
    const std::vector<DefinitionProblem>& Problems() const { return mProblems; }
    // The document that defines each node, by the node's path.
    const std::map<std::string, std::string>& Origins() const { return mOrigins; }

private:
    struct Section {
        std::string_view Name, Path, IdKey, Schema;
        void (DefinitionParser::*Parse)(const Section& section, const Json& value) = &DefinitionParser::ParseObjects;
    };
    static const Section SECTIONS[];

    // ---- Records and their properties ----
    void ParseData(const Json& document);
    void ParseObjects(const Section& section, const Json& list);
    Context* ParseRecord(
        std::string_view path, std::string_view id, const Json& record, std::string_view schema, int* order);
    void ParseObject(Context& node, const Json& record);
    void ParseProperty(Context& node, std::string_view name, std::string value, const Json& record);
    void ParseList(Context& node, std::string_view name, const Json& items, const Json& record);
    void ParseDescriptor(Context& node, std::string_view folder, const Json& record);
    void WriteTyped(Context& node, std::string_view name, std::string_view value);
    std::string Modified(std::string value, const std::function<ContextValue()>& current) const;

    // ---- Sections with a form of their own ----
    void ParseDamageMatrix(const Section& section, const Json& list);
    void ParseGlobalVars(const Section& section, const Json& list);
    void ParseMissions(const Section& section, const Json& list);
    void ParseThresholds(const Section& section, const Json& record);
    void ParseLoot(const Section& section, const Json& tables);
    void ParseLootProperties(const Section& section, const Json& list);
    void ParseMysteryBoxLoot(const Section& section, const Json& boxes);
    void ParsePrizes(const Section& section, const Json& groups);
    void ParseScriptTriggers(const Section& section, const Json& list);
    void ParseTimedSales(const Section& section, const Json& list);
    void ParseEventCurrency(const Section& section, const Json& list);
    void ParseSkins(const Section& section, const Json& list);

    // Runs `piece`. If it throws, that is reported as a problem of the record, and the rest is still parsed.
    void Try(std::string_view record, const std::function<void()>& piece);
    void Report(std::string_view reason, std::string_view key = {});
    std::string_view ValidateKey(std::string_view key);  // reports an invalid id, and returns it all the same
    void ForRecords(const Section& section, const Json& list, const std::function<void(const Json& record)>& parse);

    const Modifiers* mModifiers;
    std::vector<DefinitionProblem> mProblems;
    std::map<std::string, std::string> mOrigins;
    std::string mFile, mRecord;
    std::string_view mIdKey;  // the key that holds a record's id in this section
};

}  // namespace qd
