#include "Game/Comms/Phone/ZelAgeVerification.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Process/ThreadManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Platform/Device/Phone.h"

namespace qd {
namespace {

constexpr Logger ageLog{"ZelAgeVerification"};

enum class AgeSignalsVerificationStatus {
    VERIFIED,
    SUPERVISED,
    SUPERVISED_APPROVAL_PENDING,
    SUPERVISED_APPROVAL_DENIED,
    UNKNOWN
};

// One question to the phone. The phone may answer on any thread and more than once; only the first answer counts.
class PhoneAgeQuery : public Disposable {
public:
    PhoneAgeQuery(Ref<Call> onAllowed, Ref<CallWith<std::string_view>> onRefused)
        : mOnAllowed(std::move(onAllowed)), mOnRefused(std::move(onRefused)) {}

    void Ask() {
        Wait();
        Phone::Invoke(PhoneClass::AGE_VERIFICATION, "getUserAgeSignalsAsync",
            {CallWith<const ValueMap&>::Make<&PhoneAgeQuery::OnResult>(this),
                CallWith<int>::Make<&PhoneAgeQuery::OnError>(this)});
    }

    void Allow() { Answer({}); }
private:
    // Waits for half of the time limit, and later for the other half. If the device sleeps during the first half, the
    // phone can still answer during the second one.
    void Wait() {
        mTimeout = New<ScheduledCall>(
            Call::Make<&PhoneAgeQuery::OnNoAnswer>(this), ZelAgeVerification::ANSWER_SECONDS / 2);
    }

    void OnResult(const ValueMap& result) {
        int status = static_cast<int>(AgeSignalsVerificationStatus::UNKNOWN);
        if (const Value* value = result.Find("userStatus")) (void)value->Read(status);
        ThreadManager::RunInMainThread(
            [self = Ref(this), status] { self->Decide(static_cast<AgeSignalsVerificationStatus>(status)); });
    }

    void OnError(int code) {
        ThreadManager::RunInMainThread([self = Ref(this), code] {
            ageLog.Error("The age can't be asked for: ", code);
            self->Allow();
        });
    }

    void OnNoAnswer() {
        if (!mOnAllowed) return;
        if (!std::exchange(mIsHalfOver, true)) return Wait();
        ageLog.Error("The phone doesn't answer how old the player is");
        Allow();
    }

    void Decide(AgeSignalsVerificationStatus status) {
        if (status == AgeSignalsVerificationStatus::SUPERVISED_APPROVAL_PENDING)
            return Answer("pre_android_age_verification_approval_pending");
        if (status == AgeSignalsVerificationStatus::SUPERVISED_APPROVAL_DENIED)
            return Answer("pre_android_age_verification_approval_denied");
        if (EnumName(status).empty())
            ageLog.Error(
                "AgeSignalsResult User status code received from Play Age Signals API that doesn't match any known values of AgeSignalsVerificationStatus: ",
                static_cast<int>(status));
        Allow();
    }

    void Answer(std::string_view refusal) {
        const auto onAllowed = std::exchange(mOnAllowed, nullptr);
        if (!onAllowed) return;
        mTimeout = nullptr;
        if (refusal.empty()) onAllowed->Process();
        else mOnRefused->Process(refusal);
    }

    Ref<Call> mOnAllowed;
    Ref<CallWith<std::string_view>> mOnRefused;
    RunningTimer mTimeout;
    bool mIsHalfOver = false;
};

}  // namespace

void ZelAgeVerification::ValidateUserAgeRangeAsync(Ref<Call> onAllowed, Ref<CallWith<std::string_view>> onRefused) {
    const auto question = New<PhoneAgeQuery>(std::move(onAllowed), std::move(onRefused));
    try {
        static constexpr bool USES_FAKE_MANAGER = false;
        if (Phone::Invoke(PhoneClass::AGE_VERIFICATION, "initialize", {Value(), USES_FAKE_MANAGER}) == Value(true))
            return question->Ask();
        ageLog.Error("No platform implementation available, skipping age verification");
    } catch (const std::exception& error) {
        ageLog.Error("Exception during initialization: ", error.what());
    }
    question->Allow();
}

}  // namespace qd
