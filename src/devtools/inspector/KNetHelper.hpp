#pragma once
#include "core/BinaryStream.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "devtools/inspector/KNetValue.hpp"

class KNetGraph;
struct MemberInfo;

enum class KNetColor { Red, Green, Blue, Cyan, Yellow1, Yellow2, Orange, Purple, Magenta, Count };

struct KNetHelper {
    // A text travels as its length plus one, then its UTF-8; 0 is no text at all. One that is too long is cut.
    using Text = std::optional<std::string>;
    static constexpr uint32_t STRING_NULL_ID = 0;
    static void WriteString16(BinaryWriter& writer, std::optional<std::string_view> text);
    static void WriteString32(BinaryWriter& writer, std::optional<std::string_view> text);
    static Text ReadString16(BinaryReader& reader) {
        return ReadStringInternal(reader, reader.Read<uint16_t>());
    }
    static Text ReadString32(BinaryReader& reader) {
        return ReadStringInternal(reader, reader.Read<uint32_t>());
    }
    static uint16_t TruncateSafeU16(int64_t value) {
        return uint16_t(std::clamp<int64_t>(value, 0, UINT16_MAX));
    }
    static bool IsDoneReading(const BinaryReader& reader) { return reader.Left() == 0; }
    static int StringHash(std::string_view text);   // of clients and types, over UTF-16

    // "pos&x|scale": alternatives of terms that must all be in the name, whatever their case. An empty one takes all.
    static bool GrepMatch(std::string_view name, std::string_view grep);
    static bool Contains(std::string_view text, std::string_view needle);   // never an empty one
    // The active scene objects, then their components, as far as their GetEngineObjectGrep matches.
    static std::vector<Ref<Object>> Grep(std::string_view search);
    static std::string GetEngineObjectGrep(const Object& object);   // Transform PlayButton
    static std::string Query(std::string_view search);              // what those take of the memory
    static Ptr<KNetGraph> Inspect(const KNetValue& target,
                                  std::string_view grep);   // none after an error line
    // Ends it and loads the game again. In KNetCommands.cpp, for the fuzzer links this class without the game.
    static void HardReset(const Ref<SceneObject>& object);

    static Text GetString(const KNetValue& value);
    static std::string GetSizeText(int64_t bytes);   // 512b, 1.5kb
    static std::string GetMachineIP();
    static std::string_view COLORIZE(std::string_view text, KNetColor) {
        return text;
    }   // the console has no markup

    static bool IsNetFun(const MemberInfo& member);
    static bool IsObsolete(const MemberInfo& member);
    static bool IsSubclassOfRawGeneric(const TypeInfo& type, const TypeInfo& other);

    // Outside the list there is none, and nothing is written.
    static KNetValue GetAtSafeNonGeneric(const KNetValue& list, int index);
    static void SetAtSafe(const KNetValue& list, int index, const Value& value);
    template <class T> static T GetAtSafe(const std::vector<T>& list, int index) {
        return ValueOrDefault(list, index);
    }
    // Appends while there is room; then the last one makes way for a new first one.
    template <class T> static void AddWrapped(std::vector<T>& list, Like<T> value, int max) {
        if (int(list.size()) < max) return list.push_back(std::move(value));
        Pop(list);
        Insert(list, std::move(value));
    }
    static bool IsNull(const KNetValue& value) { return !value; }
    static bool GenericEquals(const KNetValue& a, const KNetValue& b) { return KNetValue::AreEqual(a, b); }
    static int CombineHashCodes(const auto& a, const auto& b) { return KivUtils::CombineHashCodes(a, b); }

private:
    static Text ReadStringInternal(BinaryReader& reader, uint32_t prefix);
};
