#include "platform/KivPlatform.hpp"
#include "account/KivApiServer.hpp"
#include "account/LoginRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Record.hpp"
#include "platform/LocalFiles.hpp"

KV_RECORD(KivPlatformData, void, guid, linked, isNew)

KivPlatform& KivPlatform::Instance() {
    static KivPlatform desktop;
    return desktop;
}

void KivPlatform::InitPlatform() {
    saveData = LocalFiles::LoadDataFile<KivPlatformData>(LocalFiles::GetSaveFilepath(), true);
}

void KivPlatform::SocialLogin(std::function<void()> completion) { SafeInvoke(completion); }   // there is none here

void KivPlatform::ServerLogin(LoginCallback completed, std::function<void()> failed) {
    const auto request = Ptr<EditorLoadPlayerRequest>::Make();
    request->guid = GetGuid();
    request->language = KivLoc::currentLanguage;
    KivApiServer::SendRequest<LoadPlayerResponse>(
        "editor/login", request,
        [completed = std::move(completed), failed](LoadPlayerResponse& answer) {
            const bool known = answer.success && answer.playerData->id != 0;
            if (known) completed(answer.playerData, answer.newAccountData);
            else SafeInvoke(failed);
        },
        failed);
}

void KivPlatform::CreateNewSaveFile(const std::string& guid, bool linked) {
    saveData = Ptr<KivPlatformData>::Make(KivPlatformData{guid, linked, false});
    LocalFiles::SaveDataFile(LocalFiles::GetSaveFilepath(), *saveData, true);
}
