#include "content/KivRes.hpp"
#include "content/BundleCache.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivLogger.hpp"
#include "core/RoutineHost.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eAssetBundleType, chests, music, soundfx, voicecallouts, fx, store, defaults, dailyrewards, count)
KV_ENUM(eAssetState, NotLoaded, Loading, Loaded)

using Bundles = std::array<KivBundle, size_t(eAssetBundleType::count)>;

static Bundles EmptyBundles() {
    Bundles bundles;
    for (size_t i = 0; i < bundles.size(); ++i) {
        bundles[i].type = eAssetBundleType(i);
        bundles[i].name = NameOf(bundles[i].type);
    }
    return bundles;
}

static Bundles& TheBundles() {
    static Bundles bundles = EmptyBundles();
    return bundles;
}

std::string KivBundle::ToString() const {
    return Formatted("State={0}, Value={1}", state, content ? name : "");
}

void KivRes::Initialize() {
    TheBundles() = EmptyBundles();
    BundleCache::InitBundleCache();
}

KivBundle& KivRes::GetBundle(eAssetBundleType type) { return TheBundles()[size_t(type)]; }
bool KivRes::AreAllBundlesLoaded() { return std::ranges::all_of(TheBundles(), &KivBundle::IsLoaded); }

// What was taken out before, also when it is of another type.
static std::shared_ptr<Asset> FindTaken(const KivBundle& bundle, std::string_view name) {
    const auto taken = bundle.assets.find(name);
    return taken == bundle.assets.end() ? nullptr : taken->second;
}

static std::shared_ptr<Asset> TakeOut(KivBundle& bundle, const TypeInfo& type, std::string_view name) {
    auto asset = Assets::Load(type, bundle.name + ':' + std::string(name));
    if (asset) bundle.assets.insert_or_assign(std::string(name), asset);
    return asset;
}

std::shared_ptr<Asset> KivRes::LoadFromBundle(const TypeInfo& type, eAssetBundleType from,
                                              std::string_view name) {
    KivBundle& bundle = GetBundle(from);
    if (name.empty()) {
        KivLogger::LogError("[KivRes] ==>  Bundle[{0}] AssetName null/empty: {0}", bundle.name);
        return nullptr;
    }
    if (bundle.IsUnloaded())
        KivLogger::LogError("[KivRes] ==>  Bundle[{0}] Not loaded nor currently loading: ", bundle.name);
    if (!bundle.IsLoaded()) return nullptr;
    const auto taken = FindTaken(bundle, name);
    return taken ? taken : TakeOut(bundle, type, name);
}

Ptr<Texture> KivRes::LoadTex2DFromBundleOrDefault(eAssetBundleType type, std::string_view name) {
    return LoadResFromBundleOrDefault<Texture>(type, name, "default_tex");
}

Routine KivRes::LoadFromBundleCR(const TypeInfo* type, eAssetBundleType from, std::string name,
                                 AssetCallback onLoad) {
    auto asset = FindTaken(GetBundle(from), name);
    if (!asset && IsBundleLoaded(from) && !name.empty()) {
        co_yield NextFrame{};   // whoever asks for many things at once gets them after its own frame
        if (IsBundleLoaded(from)) asset = TakeOut(GetBundle(from), *type, name);
    }
    onLoad(asset);
}

void KivRes::StartLoad(Routine load) { RoutineHost::StartCR(std::move(load)); }

void KivRes::DestroyIt(const Ref<SceneObject>& object) {
    if (object) object->Destroy();
}

void KivRes::DestroyIt(const Ref<Component>& component) {
    if (component) component->Destroy();
}

std::string KivRes::GetMD5Hash(ByteView bytes) { return Cipher::Md5(bytes); }

void KivRes::UnloadBundle(eAssetBundleType type) {
    KivBundle& bundle = GetBundle(type);
    if (!bundle.IsLoaded()) return;
    bundle.assets.clear();
    bundle.state = eAssetState::NotLoaded;
    if (const auto content = std::exchange(bundle.content, nullptr)) content->Unload();
}

void KivRes::UnloadAllBundles() {
    for (const KivBundle& bundle : TheBundles()) UnloadBundle(bundle.type);
}
