#pragma once
#include "core/BinaryStream.hpp"
#include "devtools/inspector/KNetGraph.hpp"

// Values as the console reads and writes them: a tag, then the content. An object or list is written once, and by its id
// from then on. Reading, in KNetSerializerReading.cpp, trusts nothing.
class KNetSerializer {
public:
    enum class eNetType : uint8_t {
        Invalid,
        Byte,
        Int16,
        Int32,
        Int64,
        UInt16,
        UInt32,
        UInt64,
        Float,
        Double,
        Bool,
        String,
        DateTime,
        Array,
        List,
        Object,
        Vector2,
        Vector3,
        Vector4,
        Color,
        Matrix,
        Quaternion,
        Function,
        IntPtr,
        UIntPtr,
        Bounds,
        Rect
    };

    // The ids of one serialisation; the first is 2.
    struct KNetRefMarker {
        static constexpr int NULL_ID = 0, START_ID = 1;
        int NextRefId = START_ID;
        std::map<KNetValue::Identity, int> written;
        std::map<int, Value> read;   // none while it is being read
    };

    static constexpr int MOST_DEPTH = 128;   // of objects and lists within each other

    KNetRefMarker Marker;
    KNetGraph SerializationGraph;
    std::string ContextGrep;   // chooses the members of every object
    std::string Log;           // a line for each value, for the report of a failure

    // Throws std::runtime_error at what cannot be written, such as a number that is missing.
    void Serialize(BinaryWriter& writer, const TypeInfo* type, const KNetValue& value,
                   std::string_view grep = {});
    Ptr<KNetGraph> GetGraphClone() const { return Ptr<KNetGraph>::Make(SerializationGraph); }

    // An object in the slot is filled in; all else is replaced. False after an unknown tag, which is logged. Throws
    // std::runtime_error at too few bytes, an unknown type, an object of the scene to be made, or one that holds itself.
    bool Deserialize(BinaryReader& reader, Value& slot);

    static Value
    CreateEmptyInstance(const TypeInfo& type);   // whatever its constructor sets is 0 or empty again
    static const KNetVarInfo* FindVar(const std::vector<KNetVarInfo>& members, std::string_view name);

    // Calls `call` with the tag and a value of each type that travels as its own bytes.
    template <class F> static void ForEachRawType(F call) {
        using Tag = eNetType;
        call(Tag::Byte, uint8_t()), call(Tag::Int16, int16_t()), call(Tag::Int32, int32_t()),
            call(Tag::Int64, int64_t());
        call(Tag::UInt16, uint16_t()), call(Tag::UInt32, uint32_t()), call(Tag::UInt64, uint64_t());
        call(Tag::Float, float()), call(Tag::Double, double()), call(Tag::Color, Color());
        call(Tag::Vector2, Vec2()), call(Tag::Vector3, Vec3()), call(Tag::Vector4, Vec4());
    }

private:
    void Clear();
    void SerializeInternal(BinaryWriter& writer, const TypeInfo& declared, const KNetValue& value, int depth,
                           std::string_view memberGrep = {});
    void SerializeIList(BinaryWriter& writer, const TypeInfo& type, const KNetValue& list, int depth);
    void SerializeObject(BinaryWriter& writer, const TypeInfo& type, const KNetValue& object, int depth,
                         std::string_view memberGrep);
    void SerializeVariables(BinaryWriter& writer, const KNetObject& object, int depth);
    std::vector<KNetVar> GetVarsToSerialize(const TypeInfo& type, std::string_view memberGrep) const;
    KNetObject& RegisterInGraph(const KNetValue& value, const TypeInfo& type, std::vector<KNetVar> members);

    bool DeserializeInternal(BinaryReader& reader, Value& slot, int depth);
    bool DeserializeReferenced(BinaryReader& reader, bool isList, Value& slot, int depth);
    bool DeserializeElements(BinaryReader& reader, const TypeInfo& type, int count, Value& slot, int depth);
    bool DeserializeMembers(BinaryReader& reader, const TypeInfo& type, int count, Value& slot, int depth);
};
