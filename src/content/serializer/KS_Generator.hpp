#pragma once
#include "content/serializer/KS_IndentedWriter.hpp"
#include "core/KivUtils.hpp"
#include "core/ReflectionExtensions.hpp"

enum class KS_GeneratorOptions { Default = 0, GenerateReadable = 1 };   // bits

// Writes a header that continues KivSerializer for records: Serialize, Deserialize, ConvertToData and ConvertFromData
// for each, and for all that they hold. For tools; the game never calls it.
//
// Small whole numbers travel as Int, larger ones as UInt64, vectors and colours as records. Any other field that is no
// number, text, enumeration, list or record throws TypeError, which names it.
struct KS_Generator {
    static constexpr const char* KS_GeneratedCodeDirectory = "Assets\\Scripts\\Generated";
    static inline KS_GeneratorOptions Options = KS_GeneratorOptions::Default;
    static inline KS_IndentedWriter Indent;   // never emptied: each call adds to it

    static bool HasOption(KS_GeneratorOptions option) { return (int(option) & int(Options)) != 0; }
    static const std::string& GeneratedCode() { return Indent.Content; }

    // `customUsings` are the headers that declare the types.
    static std::string GenerateTypesCode(const TypeList& userTypes,
                                         const std::vector<std::string>& customUsings = {});
    static TypeList ResolveTypeDependencies(const TypeList& userTypes);   // each once, before those it holds
    static MemberList GetTypeFields(const TypeInfo& type);

    // Parts of that text. What they call must have been written before.
    static void GenerateTypeCode(const TypeInfo& type);
    static void GenerateObjectCode(const TypeInfo& record);
    template <class T> static void GenerateObjectCode() { GenerateObjectCode(TypeOf<T>()); }
    static void GenerateFromToString(const std::string& typeName);   // SerializeToString and back, as Base64
    template <class T> static void GenerateFromToString() { GenerateFromToString(SourceName(TypeOf<T>())); }

    static std::string GetSerializeStub(const std::string& typeName);
    static std::string GetDeserializeStub(const std::string& typeName);
    static std::string GetConvertToDataStub(const std::string& typeName);
    static std::string GetConvertFromDataStub(const std::string& typeName);

    template <class T0, class T1> static int CombineHashCodes(const T0& item0, const T1& item1) {
        return KivUtils::CombineHashCodes(item0, item1);
    }
};
