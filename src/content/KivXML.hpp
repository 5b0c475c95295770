#pragma once
#include "engine/core/Value.hpp"

struct XmlError : std::runtime_error {
    using runtime_error::runtime_error;
};

// A record as an XML file: the root is named after its type and holds an element for each field, a list one for each
// entry. Nothing is caught: FileError, XmlError and CipherError reach the caller.
struct KivXML {
    // The file is replaced at once, and an enciphered one is never on the disk in the clear.
    template <class T>
    static void SaveXMLAs(const T& item, const std::string& path, bool encryptXML = false) {
        Save(TypeOf<T>(), &item, path, encryptXML);
    }
    // Both answer none for a document of another type. A missing file is made, and as an empty one gives a new
    // record; a missing resource gives none.
    template <class T> static Ptr<T> LoadXMLAs(const std::string& path, bool decryptXML = false) {
        return std::static_pointer_cast<T>(Load(TypeOf<T>(), path, decryptXML).Shared());
    }
    template <class T> static Ptr<T> LoadXMLAsFromResources(std::string_view path, bool decryptXML = false) {
        return std::static_pointer_cast<T>(LoadResource(TypeOf<T>(), path, decryptXML).Shared());
    }

    static void EncryptXML(const std::string& path);
    static void DecryptXML(const std::string& path);
    // As UTF-8 without a mark; empty when it is missing.
    static std::string ReadAllText(const std::string& path);
    static void WriteAllText(const std::string& path, std::string_view content);

private:
    static void Save(const TypeInfo& type, const void* item, const std::string& path, bool encrypt);
    static Value Load(const TypeInfo& type, const std::string& path, bool decrypt);
    static Value LoadResource(const TypeInfo& type, std::string_view path, bool decrypt);
};
