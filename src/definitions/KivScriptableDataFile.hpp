#pragma once
#include "content/KivDataMessage.hpp"
#include "content/KivDefinition.hpp"
#include "engine/core/Asset.hpp"

// Base of data that ships inside the game as an asset: class GameDef : public KivScriptableDataFile<GameDef>
// Its records are found like those of the definition files, until definitions are loaded after it has gone.
template <class T> class KivScriptableDataFile : public Asset {
public:
    ~KivScriptableDataFile() override { KivDefinition::RemoveAsset(this); }
    void OnLoaded() override {
        KivDefinition::AddAsset(static_cast<const T*>(this), TypeOf<T>());
        OnEnabled();
    }
    virtual void OnEnabled() {}
    virtual KivDataValidationResults Validate() const { return KivDataValidationResults({}); }
};
