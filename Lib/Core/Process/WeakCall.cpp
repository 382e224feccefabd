/*
 * Checks the method name when a weak call is made, and the target again when it is processed. A
 * null target or a missing method leaves the reference empty, so `IsDisposed` is true from the
 * start and `Process` returns without a call.
 */
#include "Lib/Core/Process/WeakCall.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr Logger weakCallLog{"WeakCallUtil"};

WeakTarget::WeakTarget(ZelObject* target, std::string_view method, std::vector<Value> values)
    : mMethod(method), mValues(std::move(values)) {
    if (!target) {
        weakCallLog.Remote("CRITICAL.WeakCallUtil.Validate", "Unable to create weak call for null target");
        return;
    }
    const TypeInfo& type = target->GetTypeInfo();
    const Member* member = type.Find(method);
    if (member && member->Call) mTarget = target;
    else
        weakCallLog.Remote(
            "CRITICAL.WeakCallUtil.Validate", "Unable to find function '", method, "' in target ", type.Name);
}

void WeakTarget::Process(std::vector<Value> results) {
    // Emptying the member first makes a second or nested `Process` stop at the next line. The
    // local `Ref` keeps the target alive until the method has returned.
    const Ref<ZelObject> target = std::exchange(mTarget, nullptr).Hold();
    if (!target || !target->TakesCalls()) return;
    // The results come before the stored values: the result 7 and the stored value "a" are passed
    // as (7, "a").
    results.insert(results.end(), mValues.begin(), mValues.end());
    if (!CallMethod(*target, mMethod, results))
        weakCallLog.Remote("CRITICAL.WeakCallUtil.ProcessInternal",
            "Arguments cannot be assigned to the parameters of function '", mMethod, "' on type '",
            target->GetTypeInfo().Name, "'");
}

std::string WeakTarget::TextForm() const { return ToText(mTarget.Hold()) + ":" + mMethod + "()"; }

}  // namespace qd
