#include "Lib/Core/Process/WeakCall.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Why such a call can't be made; empty when it can. The results come first, and are tested when they are there.
static std::string WhyNot(const ZelObject* target, std::string_view method, std::span<const Value> values, size_t resultCount) {
    if (!target) return "Unable to create weak call for null target";
    const TypeInfo& type = target->GetTypeInfo();
    const std::string place = " function '" + std::string(method) + "' in target: " + std::string(type.Name);
    const Member* member = type.Find(method);
    if (!member || !member->Call) return "Unable to find" + place;
    if (member->ParameterCount != resultCount + values.size()) return "Invalid number of arguments for" + place;
    if (resultCount == 0 && !member->Call(nullptr, values)) return "Arguments cannot be assigned to the parameters of" + place;
    return {};
}

WeakTarget::WeakTarget(ZelObject* target, std::string_view method, std::vector<Value> values, size_t resultCount) {
    static constexpr Logger log{"WeakCallUtil"};
    if (const std::string problem = WhyNot(target, method, values, resultCount); !problem.empty()) {
        log.Remote("CRITICAL.WeakCallUtil.Validate", problem);
        return;
    }
    mTarget = target;
    mMethod = method;
    mValues = std::move(values);
}

void WeakTarget::Process(std::vector<Value> results) {
    static constexpr Logger log{"WeakCallUtil"};
    const Ref<ZelObject> target = std::exchange(mTarget, nullptr).Hold();
    if (!target || !target->TakesCalls()) return;
    results.insert(results.end(), mValues.begin(), mValues.end());
    if (!CallMethod(*target, mMethod, results))
        log.Remote("CRITICAL.WeakCallUtil.ProcessInternal", "Unable to call function '", mMethod, "' on type '", target->GetTypeInfo().Name, "'");
}

std::string WeakTarget::TextForm() const { return ToText(mTarget.Hold()) + ":" + mMethod + "()"; }

}  // namespace qd
