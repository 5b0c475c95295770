#pragma once
#include "engine/core/Asset.hpp"
#include "engine/core/Bytes.hpp"
#include "engine/core/Type.hpp"
#include <string_view>

// Everything loaded by path. Packaged resources are named by their path without extension
// ("UI/PopupOptions"), assets of a bundle by its name and theirs ("fx:HitSpark"). The type asked for decides
// which file is read.
struct Assets {
    // None when there is no such file, and after an error line when it cannot be read.
    static std::shared_ptr<Asset> Load(const TypeInfo& type, std::string_view path);
    template <class T> static Ptr<T> Load(std::string_view path) {
        return std::static_pointer_cast<T>(Load(TypeOf<T>(), path));
    }

    // What was loaded stays until this is called and nobody else holds it.
    static void UnloadUnused();
    static void Unload(std::shared_ptr<Asset> asset);   // the same for one alone
    static void ForgetAll();   // whoever holds one keeps it; the next load reads its file again
    static int LoadedCount();

private:
    friend class Bundle;
    template <class T> friend struct AssetLoader;
    using Loader = std::function<std::shared_ptr<Asset>(Bytes file, const std::string& path)>;
    static void AddLoader(const TypeInfo& type, std::vector<const char*> extensions, Loader loader);
    static void Forget(std::string_view bundle);
};

// Stands in the .cpp of an asset class, beside its record line:
//
//     static const AssetLoader<Texture> loader({".png", ".jpg"}, [](Bytes file, const std::string& path) {
//         return Ptr<Texture>::Make(DecodePicture(file));
//     });
//
// It returns none or throws when the file is broken. Types without a loader are read from ".json" by their
// record line.
template <class T> struct AssetLoader {
    template <class F> AssetLoader(std::vector<const char*> extensions, F load) {
        Assets::AddLoader(TypeOf<T>(), std::move(extensions), std::move(load));
    }
};
