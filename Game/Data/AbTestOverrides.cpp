/*
 * Downloads the documents of the chosen A/B test variants and parses them as changes to the
 * definitions. A variant may come with a second document of operations, from which the named
 * modifiers for its parser are read first. `Load` sends the requests, and success and failure both
 * lower the shared count `mWaiting`. The answer that brings it to 0 parses the documents in the
 * order of the tests, whatever order they arrived in, and then disposes of the callback.
 */
#include "Game/Data/AbTestOverrides.h"
#include "Game/Data/GameState.h"
#include "Game/Data/Records.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Process/MultiStageCallback.h"

namespace qd {

// ---- Changing values ----

static std::string Multiply(ContextValue current, float factor, bool rounds) {
    double number = 0;
    const std::string text = ToText(current);
    if (!ReadNumber(text, number)) throw BadRecord("'" + text + "' can't be multiplied");
    const float product = static_cast<float>(number) * factor;
    // A whole number stays whole even if no rounding is asked for: an INT of 5 times 1.5 is 7.5
    // and becomes 8. Other kinds keep their fraction unless `rounds` is set.
    const bool isWhole = current.GetKind() == ContextValue::Kind::INT || current.GetKind() == ContextValue::Kind::LONG;
    // `nearbyint` rounds halves to even numbers: 2.5 to 2, and 3.5 to 4
    return rounds || isWhole ? ToText(ToLong(std::nearbyint(product))) : ToText(product);
}

static void ReadModifier(const Json& record, DefinitionParser::Modifiers& modifiers) {
    const std::string type = TextAt(record, "type", ""), command = TextAt(record, "command", ""),
                      factor = TextAt(record, "arg1", "");
    float number = 0;
    if (type.empty()) return;
    if (command != "Multiply" && command != "MultiplyAndRound")
        return GameState::log.Error("Unknown modifier command: ", command);
    if (!ReadNumber(factor, number))
        return GameState::log.Error("Failed parsing modifier: ", type, ". Arg was not a valid float: ", factor);
    const auto modifier = [number, rounds = command == "MultiplyAndRound"](
                              ContextValue current) { return Multiply(current, number, rounds); };
    // `emplace` doesn't replace, so the first modifier of a name stays and later ones are dropped.
    if (!modifiers.emplace(type, modifier).second) GameState::log.Error("Two modifiers are called ", type);
}

// Searches nested objects at any depth for the key "objects", whose value may be one record or a
// list of them. Lists under other keys aren't searched.
static void FindModifiers(const Json& json, DefinitionParser::Modifiers& modifiers) {
    if (!json.is_object()) return;
    for (const auto& [name, value] : json.items()) {
        if (name != "objects") FindModifiers(value, modifiers);
        else if (value.is_object()) ReadModifier(value, modifiers);
        else
            for (const Json& record : value)
                if (record.is_object()) ReadModifier(record, modifiers);
    }
}

DefinitionParser::Modifiers ReadAbTestModifiers(std::string_view text) {
    DefinitionParser::Modifiers modifiers;
    Json json;
    std::string problem;
    if (ParseJson(text, json, &problem)) FindModifiers(json, modifiers);
    else GameState::log.Error("The modifiers of a test can't be read: ", problem);
    return modifiers;
}

// ---- Loading ----

// Waits for the documents of all A/B tests, then applies them in order.
class AbTestOverrides final : public ZelObject {
public:
    explicit AbTestOverrides(Ref<MultiStageCallback> onComplete) : mOnComplete(std::move(onComplete)) {}

    void Load(const DefinitionLists& lists, const std::vector<std::pair<std::string, std::string>>& tests) {
        // `mWaiting` begins at 1, for this function. Otherwise it could reach 0 before all documents were requested,
        // since some requests are answered at once.
        mWaiting = 1;
        for (const auto& [test, variant] : tests) {
            const auto files = lists.ABTestOverrideFiles.find(test);
            // `OPERATIONS` is the key of the operations document, so it can't be chosen as a
            // variant.
            if (files == lists.ABTestOverrideFiles.end() || !files->second.contains(variant) || variant == OPERATIONS)
                continue;
            mVariants.push_back({files->second.at(variant), {}, files->second.contains(std::string(OPERATIONS)), {}});
            // Requests get an index rather than a pointer, since a later `push_back` can move the
            // variants.
            const int place = static_cast<int>(mVariants.size()) - 1;
            Request(files->second.at(variant), place, false);
            if (mVariants[place].HasOperations) Request(files->second.at(std::string(OPERATIONS)), place, true);
        }
        // Gives up this function's own count. With one test that has operations, `mWaiting` goes
        // from 1 to 3, and two answers and this call bring it to 0. Without tests, this call alone
        // completes the loading.
        Answered();
    }
private:
    static constexpr std::string_view OPERATIONS = "Ops";

    struct Variant {
        std::string Url, Document;
        bool HasOperations;
        std::string Operations;  // empty if the document couldn't be loaded
    };

    void Request(const std::string& url, int place, bool isOperations) {
        // Counted before `Load`, which may answer at once.
        ++mWaiting;
        DataManager::Inst().Load(url,
            DataManager::LoadedCall::Make<&AbTestOverrides::ResponseOnLoaded>(this, place, isOperations),
            DataManager::ErrorCall::Make<&AbTestOverrides::ResponseOnFailed>(this));
    }

    void ResponseOnLoaded(Ref<ZelObject> file, int place, bool isOperations) {
        if (const auto* bytes = dynamic_cast<const BytesAsset*>(file.Get()))
            (isOperations ? mVariants[place].Operations : mVariants[place].Document) = bytes->Bytes;
        Answered();
    }

    void ResponseOnFailed(std::string_view url) {
        GameState::log.Error("A test's document can't be loaded: ", url);
        // A failure counts as an answer too, or `mWaiting` would stay above 0 and the callback
        // would not be disposed of.
        Answered();
    }

    void Answered() {
        if (--mWaiting > 0) return;
        for (const Variant& variant : mVariants) {
            // A variant is used whole or not at all: its document may name modifiers that the lost
            // operations would have defined.
            if (variant.Document.empty() || (variant.HasOperations && variant.Operations.empty())) continue;
            const DefinitionParser::Modifiers modifiers = ReadAbTestModifiers(
                variant.HasOperations ? variant.Operations : "{}");
            DefinitionParser parser(&modifiers);
            parser.ParseDocument(variant.Url, variant.Document);
            for (const DefinitionProblem& problem : parser.Problems()) GameState::log.Error(problem.Text());
        }
        mOnComplete->Dispose();
    }

    Ref<MultiStageCallback> mOnComplete;
    std::vector<Variant> mVariants;
    int mWaiting = 0;
};

void GameState::LoadABTestOverrides(
    std::vector<std::pair<std::string, std::string>> tests, Ref<MultiStageCallback> onComplete) {
    New<AbTestOverrides>(std::move(onComplete))->Load(mLists, tests);
}

}  // namespace qd
