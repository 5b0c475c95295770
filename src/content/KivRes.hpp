#pragma once
#include "engine/core/Assets.hpp"
#include "engine/core/Routine.hpp"
#include <map>

class Bundle;
class Component;
class SceneObject;
class Texture;

// The bundles of art and sound. Their names are those of the files.
enum class eAssetBundleType {
    chests,
    music,
    soundfx,
    voicecallouts,
    fx,
    store,
    defaults,
    dailyrewards,
    count
};

enum class eAssetState { NotLoaded, Loading, Loaded };

struct KivBundle {
    eAssetBundleType type = eAssetBundleType::count;
    std::string name;
    eAssetState state = eAssetState::NotLoaded;
    Ptr<Bundle> content;   // none unless loaded
    // Taken out already; they stay until the bundle is unloaded.
    std::map<std::string, std::shared_ptr<Asset>, std::less<>> assets;

    bool IsUnloaded() const { return state == eAssetState::NotLoaded; }
    bool IsLoading() const { return state == eAssetState::Loading; }
    bool IsLoaded() const { return state == eAssetState::Loaded; }
    std::string ToString() const;
};

// Everything that the game loads: packaged resources by their path, assets of a bundle by its type and their name.
// GameRes fills the bundles.
class KivRes {
public:
    using BundleCallback = std::function<void(KivBundle&)>;

    // Empty bundles, and the list of what the device has downloaded. For the start of the application.
    static void Initialize();

    static KivBundle& GetBundle(eAssetBundleType type);
    static bool IsBundleLoaded(eAssetBundleType type) { return GetBundle(type).IsLoaded(); }
    static bool AreAllBundlesLoaded();

    // None while the bundle is loading, when it lacks the asset, and after an error line when it is not loaded.
    template <class T> static Ptr<T> LoadResFromBundleDirect(eAssetBundleType type, std::string_view name) {
        return std::dynamic_pointer_cast<T>(LoadFromBundle(TypeOf<T>(), type, name));
    }
    template <class T> static Ptr<T> LoadResFromBundle(eAssetBundleType type, std::string_view name) {
        return LoadResFromBundleDirect<T>(type, name);
    }
    // The fallback is an asset of the bundle `defaults`.
    template <class T> static Ptr<T> LoadResFromBundleOrDefault(eAssetBundleType type, std::string_view name,
                                                                std::string_view fallback) {
        const Ptr<T> asset = LoadResFromBundle<T>(type, name);
        return asset || fallback.empty() ? asset : LoadResFromBundle<T>(eAssetBundleType::defaults, fallback);
    }
    static Ptr<Texture> LoadTex2DFromBundleOrDefault(eAssetBundleType type, std::string_view name);

    // `onLoad` is called once in every case, during this call or in a later frame, with none when there is no such
    // asset.
    template <class T> static void LoadResFromBundleAsync(eAssetBundleType type, std::string name,
                                                          std::function<void(Ptr<T>)> onLoad) {
        StartLoad(LoadResFromBundleAsyncCR<T>(type, std::move(name), std::move(onLoad)));
    }
    template <class T> static Routine LoadResFromBundleAsyncCR(eAssetBundleType type, std::string name,
                                                               std::function<void(Ptr<T>)> onLoad) {
        return LoadFromBundleCR(&TypeOf<T>(), type, std::move(name),
                                [onLoad = std::move(onLoad)](const auto& asset) {
                                    if (onLoad) onLoad(std::dynamic_pointer_cast<T>(asset));
                                });
    }

    template <class T> static Ptr<T> LoadRes(std::string_view path) { return Assets::Load<T>(path); }
    // Lets go of it; it is freed, and read again when it is next asked for, unless somebody else still holds it.
    template <class T> static void UnloadRes(Ptr<T>& asset) {
        if (asset) Assets::Unload(std::exchange(asset, nullptr));
    }
    // At the end of the frame. Nothing happens to none.
    static void DestroyIt(const Ref<SceneObject>& object);
    static void DestroyIt(const Ref<Component>& component);
    static std::string GetMD5Hash(ByteView bytes);   // 32 lower-case hexadecimal digits

    static void UnloadBundle(eAssetBundleType type);   // with its assets; one that is still loading goes on
    static void UnloadAllBundles();
    static void UnloadUnused() { Assets::UnloadUnused(); }

private:
    using AssetCallback = std::function<void(const std::shared_ptr<Asset>&)>;
    static std::shared_ptr<Asset> LoadFromBundle(const TypeInfo& type, eAssetBundleType from,
                                                 std::string_view name);
    static Routine LoadFromBundleCR(const TypeInfo* type, eAssetBundleType from, std::string name,
                                    AssetCallback onLoad);
    static void StartLoad(Routine load);
};
