#pragma once
#include "core/ListPool.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"

struct KivDataMessage;

// One rule or piece of content: a card, a chest, an arena. Definitions arrive as files and are found by their
// type and id from everywhere. They are dropped when the game loads itself again, and so must be whatever
// remembers one.
class KivDefinition {
public:
    int id = 0;              // unique within its type
    std::string niceName;    // for editors and logs
    bool verified = false;   // passed its checks
    bool enabled = false;
    bool dirty = false;   // edited since it was verified; not saved

    virtual ~KivDefinition() = default;
    virtual std::string ToString() const;                                // Id: 7 (Knight)
    virtual bool NotifyLOC() const { return false; }                     // whether the next one is called
    virtual void OnLOCChanged() {}                                       // the language is another one now
    virtual std::vector<std::string> ErrorCheck() const { return {}; }   // problems
    virtual bool IsEnabled() const { return verified && enabled; }
    std::vector<std::string> Verify();   // checks a record that is enabled and dirty

    // The record of exactly this type, enabled or not; none when there is no such id.
    template <class T> static Ptr<T> LookupDefinition(int id) {
        return std::static_pointer_cast<T>(Find(TypeOf<T>(), id));
    }
    // In the order of the files. The registry's own list: only to be read.
    template <class T> static const std::vector<Ptr<T>>& GetDefs() {
        const void* list = ListOf(TypeOf<std::vector<Ptr<T>>>());
        return list ? *static_cast<const std::vector<Ptr<T>>*>(list) : Empty::List<Ptr<T>>;
    }
    template <class T> static int GetEnabledCount() {
        int count = 0;
        for (const auto& def : GetDefs<T>()) count += def->enabled;
        return count;
    }

    // Adds an error when an id that something refers to is unknown or switched off.
    template <class T> static void CheckIfDefExistsAndEnabled(std::string_view errorPrefix, int defId,
                                                              std::vector<KivDataMessage>& messages,
                                                              std::string_view propertyName) {
        Check(TypeOf<T>(), LookupDefinition<T>(defId).get(), errorPrefix, defId, messages, propertyName);
    }

    // Under its own type, whatever T is. Within a type the first record with an id wins.
    template <class T> static void AddDef(const Ptr<T>& def) { Add(TypeOf<T>(), def); }
    // Adds every record in the lists of a file. Throws std::runtime_error at a list that holds them by value.
    template <class T> static void ProcessAndAddDefs(const T& file) { AddLists(&file, TypeOf<T>()); }

    // The file of that type, read and registered; none when there is no text for it. Throws std::runtime_error
    // when the text is broken.
    using Texts = std::unordered_map<std::string, std::string>;   // by the name of the file's type
    template <class T> static Ptr<T> LoadJSONFile(const Texts& texts) {
        auto file = std::static_pointer_cast<T>(Read(TypeOf<T>(), texts));
        if (!file) return nullptr;
        try {
            file->OnEnabled();
        } catch (const std::exception& problem) {
            Refuse(TypeOf<T>(), problem);
        }
        return file;
    }

    // Data assets register once, when they are loaded, and stay as long as they are.
    static void AddAsset(const void* asset, const TypeInfo& type);
    static void RemoveAsset(const void* asset);

    // Drops what the definition files brought.
    static void FlushAllDefs();
    static void StaticCleanup() { FlushAllDefs(); }
    static void NotifyLOCChanged();

private:
    static void Check(const TypeInfo& type, const KivDefinition* def, std::string_view errorPrefix, int defId,
                      std::vector<KivDataMessage>& messages, std::string_view propertyName);
    static std::shared_ptr<KivDefinition> Find(const TypeInfo& type, int id);
    static const void* ListOf(const TypeInfo& listType);
    static void Add(const TypeInfo& declared, const std::shared_ptr<KivDefinition>& def);
    static void AddLists(const void* file, const TypeInfo& type);
    static std::shared_ptr<void> Read(const TypeInfo& type, const Texts& texts);
    [[noreturn]] static void Refuse(const TypeInfo& type, const std::exception& problem);
};

// Loads definition files as a whole: from here on only the new records are found, and unless Keep is called the
// ones of before come back.
class DefinitionLoad {
public:
    DefinitionLoad();
    ~DefinitionLoad();
    void Keep();

private:
    std::unique_ptr<struct DefinitionRegistry> before;
};
