#pragma once
#include <functional>
#include <vector>

// Only the first is served; Auto takes the first that is ready.
enum class eAdNetwork { EngineAds, AdMob, Auto };
enum class BannerPosition { Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight, Center };

// The phones' videos: those that pay when they are watched to the end, and those between two screens.
class MobileAds {
public:
    explicit MobileAds(bool isIOS);
    void SetNetworks(std::vector<eAdNetwork> video, std::vector<eAdNetwork> interstitial);

    // The completion comes on every path, and is true only for a video that was watched to its end.
    void ShowVideo(std::function<void(bool)> completion, eAdNetwork network);
    // The completion comes only when it was watched to its end.
    void ShowInterstitial(eAdNetwork network, std::function<void()> completion);
    bool IsVideoReady(eAdNetwork network = eAdNetwork::Auto) const;
    bool IsInterstitialReady(eAdNetwork network = eAdNetwork::Auto) const;
    bool IsShowingInterstitial() const { return showingInterstitial; }

private:
    eAdNetwork GetNetwork() const;
    eAdNetwork GetInterstitialNetwork() const;
    bool BeginRequest();   // false: the last one was a moment ago

    std::vector<eAdNetwork> VideoNetworks, InterstitialNetworks;
    double busyUntil = -1;   // scaled time
    bool showingInterstitial = false;
};
