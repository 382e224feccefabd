#include "Game/UIControllers/Common/RemotePicture.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Workers.h"
#include "Platform/Http/Address.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Images/ImageUpTo.h"
#include "Platform/Widgets/TextureWidget.h"
#include <map>
#include <set>

namespace qd {

DESCRIBE(RemotePicture)

// ---- All pictures from the web ----

// Keeps the pictures that are visible somewhere, and the calls that wait for pictures to load. Main thread.
class RemotePictures {
public:
    using Found = CallWith<Ref<Texture>, std::string_view>;

    static RemotePictures& Inst() {
        static RemotePictures all;
        return all;
    }

    void Load(const std::string& address, Ref<Found> call) {
        if (const auto shown = mShown.find(address); shown != mShown.end() && shown->second)
            return call->Process(Ref<Texture>(shown->second.Get()), address);
        std::vector<Ref<Found>>& calls = mWaiting[address];
        calls.push_back(std::move(call));
        if (calls.size() == 1) HttpTransfer::Start({.Address = address, .MaxBytes = MOST_BYTES}, &Decode);
    }
private:
    static constexpr size_t MOST_BYTES = 4 << 20;
    static constexpr int LONGEST_SIDE = 2048;
    static constexpr Logger log = Log::GetLoggerForClass<RemotePicture>();

    static void Decode(HttpTransfer& transfer) {
        const std::string address = transfer.Request().Address;
        if (!transfer.Error().empty()) {
            if (!Inst().mFailedOnce.insert(address).second) return Inst().Finish(address, nullptr, transfer.Error());
            HttpTransfer::Start({.Address = address, .MaxBytes = MOST_BYTES}, &Decode);
            return;
        }
        Workers::Run([address, file = FileIn(transfer.TakeBody())] {
            const auto picture = std::make_shared<Image>();
            std::string problem;
            if (!ReadImageUpTo(LONGEST_SIDE, file, *picture, &problem)) picture->Pixels.clear();
            MainThread::Post([address, picture, problem] {
                const bool isGood = !picture->Pixels.empty();
                Inst().Finish(address, isGood ? New<PixelTexture>(*picture, MipMaps::MADE) : nullptr, problem);
            });
        });
    }

    // Returns the picture's file from a server's answer. Players' portraits are sent as Base64 text, some with a type
    // and a comma before it.
    static std::string FileIn(std::string answer) {
        constexpr size_t LONGEST_BEGINNING = 100;
        const size_t comma = answer.substr(0, LONGEST_BEGINNING).find(',');
        std::string file;
        const auto text = std::string_view(answer).substr(comma == answer.npos ? 0 : comma + 1);
        return FromBase64(Trimmed(text), file) ? file : answer;
    }

    void Finish(const std::string& address, const Ref<Texture>& picture, std::string_view problem) {
        if (!picture) log.Warn("No picture from ", AddressForLog(address), ": ", problem);
        std::erase_if(mShown, [](const auto& entry) { return !entry.second; });
        if (picture) mShown[address] = picture.Get();
        mFailedOnce.erase(address);
        const auto calls = mWaiting.extract(address);
        if (calls.empty()) return;
        for (const Ref<Found>& call : calls.mapped()) call->Process(picture, address);
    }

    std::map<std::string, WeakRef<Texture>> mShown;
    std::map<std::string, std::vector<Ref<Found>>> mWaiting;
    std::set<std::string> mFailedOnce;  // addresses whose first request has failed; they are requested a second time
};

// ---- Showing one picture ----

void RemotePicture::UpdateValue(Context& context) {
    if (!m_Address.empty()) Show(context.Process(m_Address));
}

void RemotePicture::Show(std::string_view address) {
    const size_t from = address.find_first_not_of(' '), to = address.find_last_not_of(' ');
    std::string wanted(from == address.npos ? "" : address.substr(from, to - from + 1));
    if (!wanted.empty() && wanted.find("://") == wanted.npos)
        wanted.insert(0, "https://");  // some servers send addresses without "https://"
    if (wanted == mAddress) return;
    mAddress = wanted;
    SetTexture(nullptr);
    if (wanted.empty()) return;
    RemotePictures::Inst().Load(wanted, RemotePictures::Found::Make<&RemotePicture::ResponseOnLoaded>(this));
}

void RemotePicture::ResponseOnLoaded(Ref<Texture> picture, std::string_view address) {
    if (address != mAddress) return;
    SetTexture(picture);
    OnShown.Raise(picture != nullptr);
}

void RemotePicture::SetTexture(Ref<Texture> picture) {
    auto* widget = Object().Get<TextureWidget>();
    if (!widget || (!picture && !mIsShown)) return;
    if (!mIsShown) mOwn = widget->GetTexture();
    mIsShown = picture != nullptr;
    widget->SetTexture(mIsShown ? picture : std::exchange(mOwn, nullptr));
}

}  // namespace qd
