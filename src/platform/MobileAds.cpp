/*
 * Plays rewarded videos and interstitials through the engine's ad service. A show request must
 * first pass BeginRequest, then Auto is resolved to a network, that network is checked for
 * readiness, and the service reports the result to a callback. FirstReady resolves Auto by walking
 * the list for that kind of ad and asking the public readiness methods about concrete networks.
 * Both kinds share one busy time, so a video request also holds back an interstitial that follows
 * closely.
 */
#include "platform/MobileAds.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/Event.hpp"
#include "core/KivLogger.hpp"
#include "core/ListPool.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Services.hpp"

KV_ENUM(eAdNetwork, EngineAds, AdMob, Auto)

constexpr const char* REWARDED_PLACEMENT = "rewardedStoreAd";
constexpr const char* INTERSTITIAL_PLACEMENT = "interstitialVideo";
constexpr eAdNetwork FALLBACK = eAdNetwork::EngineAds;
constexpr double BUSY_SECONDS = 1.66;   // after a request, in which another one is refused

MobileAds::MobileAds(bool isIOS) {
    VideoNetworks = InterstitialNetworks = {eAdNetwork::EngineAds, eAdNetwork::AdMob};
    Services::Ads().Start(Settings::Get(isIOS ? "ads-game-ios" : "ads-game-android"));
}

void MobileAds::SetNetworks(std::vector<eAdNetwork> video, std::vector<eAdNetwork> interstitial) {
    VideoNetworks = std::move(video);
    InterstitialNetworks = std::move(interstitial);
}

bool MobileAds::IsVideoReady(eAdNetwork network) const {
    if (network == eAdNetwork::Auto) network = GetNetwork();
    // Networks other than EngineAds count as not ready, wherever they stand in the list: with
    // AdMob listed first, Auto still goes on to EngineAds.
    const bool ready = network == eAdNetwork::EngineAds && Services::Ads().IsReady(REWARDED_PLACEMENT);
    KivLogger::Log("[AdsManager] ==> IsVideoReady({0}): {1}", network, ready);
    return ready;
}

bool MobileAds::IsInterstitialReady(eAdNetwork network) const {
    if (network == eAdNetwork::Auto) network = GetInterstitialNetwork();
    const bool ready = network == eAdNetwork::EngineAds && Services::Ads().IsReady(INTERSTITIAL_PLACEMENT);
    KivLogger::Log("[AdsManager] ==> IsInterstitialTypeReady({0}): {1}", network, ready);
    return ready;
}

template <class Test> static eAdNetwork FirstReady(const std::vector<eAdNetwork>& networks, Test isReady,
                                                   const char* noneListed, const char* found) {
    if (networks.empty()) KivLogger::LogError(noneListed, FALLBACK);
    for (const eAdNetwork network : networks) {
        // Auto inside a list must be skipped: asking whether it is ready would walk this same list
        // again, without end.
        if (network == eAdNetwork::Auto || !isReady(network)) continue;
        KivLogger::Log(found, network);
        return network;
    }
    // Also reached when networks are listed but none is ready. The result is therefore no promise
    // of readiness, and the show methods check it again.
    return FALLBACK;
}

eAdNetwork MobileAds::GetNetwork() const {
    return FirstReady(
        VideoNetworks, [this](eAdNetwork network) { return IsVideoReady(network); },
        "[AdsManager] ads network arrays are null/empty. Using fallback network: {0}",
        "[AdsManager] Found Video Network: {0}");
}

eAdNetwork MobileAds::GetInterstitialNetwork() const {
    return FirstReady(
        InterstitialNetworks, [this](eAdNetwork network) { return IsInterstitialReady(network); },
        "[AdsManager] ads network arrays are null/empty. Using fallback network Interstitial: {0}",
        "[AdsManager] Found Interstitial Network: {0}");
}

bool MobileAds::BeginRequest() {
    if (Clock::time < busyUntil) {
        KivLogger::Log("[AdsManager] Already trying to watch an ad, you spammer!");
        return false;
    }
    // Counted from the request, even if no ad turns out to be ready. A request at 10 s refuses
    // others until 11.66 s, and the refused ones do not extend the wait.
    busyUntil = Clock::time + BUSY_SECONDS;
    return true;
}

void MobileAds::ShowVideo(std::function<void(bool)> completion, eAdNetwork network) {
    if (!BeginRequest()) return SafeInvoke(completion, false);
    if (network == eAdNetwork::Auto) network = GetNetwork();
    // Catches the fallback too, which GetNetwork returns when nothing was ready.
    if (!IsVideoReady(network)) {
        KivLogger::Log("[AdsManager] Couldn't play {0}Ad", network);
        return SafeInvoke(completion, false);
    }
    // A skipped or failed video reaches the completion as well, with false, so the caller can go
    // on without paying.
    Services::Ads().Show(REWARDED_PLACEMENT, [completion](eAdResult result) {
        const bool finished = result == eAdResult::Finished;
        KivLogger::Log("[AdsManager] The video has {0}", finished                       ? "finished"
                                                         : result == eAdResult::Skipped ? "been skipped"
                                                                                        : "failed");
        SafeInvoke(completion, finished);
    });
}

void MobileAds::ShowInterstitial(eAdNetwork network, std::function<void()> completion) {
    if (!BeginRequest()) return;
    if (network == eAdNetwork::Auto) network = GetInterstitialNetwork();
    if (!IsInterstitialReady(network))
        return KivLogger::Log("[AdsManager] Couldn't play Interstitial {0}Ad", network);
    // Set before Show, so that a result delivered at once can clear it and it does not stay set
    // afterwards.
    showingInterstitial = true;
    // The callback writes to this object, which must therefore live until the result arrives.
    Services::Ads().Show(INTERSTITIAL_PLACEMENT, [this, network, completion](eAdResult result) {
        // Cleared whatever the result, and before the completion, which already finds no
        // interstitial showing.
        showingInterstitial = false;
        KivLogger::Log("[AdsManager] => Finished Watching interstitial type: {0}", network);
        if (result == eAdResult::Finished) SafeInvoke(completion);
    });
}
