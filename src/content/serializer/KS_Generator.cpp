/*
 * Writes C++ source text that serializes reflected types. GenerateTypesCode first collects the
 * given types and all they hold, then declares four functions for each, then defines them, so that
 * they can call one another in any order. The generated code goes through KS_SerializedValue in
 * both directions: ConvertToData and ConvertFromData differ by kind of type, while the binary and
 * readable forms are thin wrappers around them. All writing goes to one shared indented writer, so
 * the order of calls is the order of the text.
 */
#include "content/serializer/KS_Generator.hpp"
#include "content/serializer/KivSerializer.hpp"
#include "core/SequenceExtensions.hpp"

static KS_IndentedWriter& out = KS_Generator::Indent;

// These get no generated code, as ResolveTypeDependency leaves them out. They are compared by
// address, which relies on one TypeInfo for each type.
static bool IsBaseType(const TypeInfo& type) {
    static const TypeList BaseTypes{&TypeOf<int>(),         &TypeOf<float>(), &TypeOf<double>(),
                                    &TypeOf<std::string>(), &TypeOf<bool>(),  &TypeOf<uint64_t>()};
    return Contains(BaseTypes, &type);
}

static bool IsEnum(const TypeInfo& type) { return type.kind == eKind::Enum || type.kind == eKind::Flags; }
// Relies on the order of eKind: whatever stands between Vec2 and Bounds is treated as a record
// with fields.
static bool IsRecord(const TypeInfo& type) {
    return type.kind == eKind::Record || (type.kind >= eKind::Vec2 && type.kind <= eKind::Bounds);
}

static void ResolveTypeDependency(const TypeInfo& type, TypeList& result, const std::string& place) {
    // The type is added before its parts are visited, which ends the recursion for a record that
    // holds a list of itself. Numbers and enums are added too, since they need code, but have no
    // parts. `place` names the owner for the error, such as `Hero.items`.
    if (IsBaseType(type) || !AddIfNotExists(result, &type) || IsNumeric(type) || IsEnum(type)) return;
    if (type.kind == eKind::List || type.kind == eKind::Ptr)
        return ResolveTypeDependency(type.element(), result, place);
    if (!IsRecord(type))
        throw TypeError(Formatted("{0} holds a {1}, which cannot be serialized", place, NiceName(type)));
    for (const MemberInfo* field : KS_Generator::GetTypeFields(type))
        ResolveTypeDependency(field->type(), result, Formatted("{0}.{1}", type.name, field->name));
}

TypeList KS_Generator::ResolveTypeDependencies(const TypeList& userTypes) {
    TypeList result;
    for (const TypeInfo* type : userTypes) ResolveTypeDependency(*type, result, "The list of types");
    return result;
}

// Both the search for dependencies and GenerateObjectCode use this choice, so every field that is
// written has had its type resolved.
MemberList KS_Generator::GetTypeFields(const TypeInfo& type) {
    return Filter(GetTypeMembers(type, KivBindingFlags::InstancePublic), [](const MemberInfo* m) {
        return m->field && m->field->isPublic && !m->Has(NotSaved) && !HasAttribute<KS_IgnoreAttribute>(*m);
    });
}

// The four stubs serve twice, as declaration with a semicolon and as the head of the definition,
// so that the two cannot drift apart.
std::string KS_Generator::GetSerializeStub(const std::string& typeName) {
    return Formatted("inline void Serialize(BinaryWriter& writer, const {0}& value)", typeName);
}
std::string KS_Generator::GetDeserializeStub(const std::string& typeName) {
    return Formatted("inline KS_Result Deserialize(BinaryReader& reader, {0}& output)", typeName);
}
std::string KS_Generator::GetConvertToDataStub(const std::string& typeName) {
    return Formatted("inline KS_SerializedValue ConvertToData(const {0}& value)", typeName);
}
std::string KS_Generator::GetConvertFromDataStub(const std::string& typeName) {
    return Formatted("inline void ConvertFromData({0}& output, const KS_SerializedValue& data)", typeName);
}

using Lines = std::vector<std::string>;

static void WriteRoutine(const std::string& header, const Lines& body) {
    // The block is open for as long as this object lives, so it needs a name: a temporary would
    // close before the body is written.
    const auto routine = out.BlockNL(header);
    for (const std::string& line : body) out.Write(line);
}

template <class F> static void InSerializer(F write) {
    // An indented writer is taken to be inside the namespace already. Thus the public generators
    // work alone as well as within GenerateTypesCode, which opens it once.
    if (out.IndentLevel > 0) return write();
    const auto space = out.Block("namespace KivSerializer");
    write();
}

static void WriteBinaryPair(const std::string& name) {
    WriteRoutine(KS_Generator::GetSerializeStub(name), {"SerializeData(writer, ConvertToData(value));"});
    // The output is changed only after the data has been read successfully.
    WriteRoutine(KS_Generator::GetDeserializeStub(name),
                 {"KS_SerializedValue data;", "const KS_Result result = DeserializeData(reader, data);",
                  "if (result.IsSuccessful) ConvertFromData(output, data);", "return result;"});
}

static void WriteReadables(const TypeInfo& type, const std::string& name) {
    if (!KS_Generator::HasOption(KS_GeneratorOptions::GenerateReadable)) return;
    WriteRoutine(Formatted("inline std::string WriteReadable(const {0}& value)", name),
                 {"return ConvertSerializedValueToString(ConvertToData(value));"});
    WriteRoutine(
        Formatted("inline void ReadFromText({0}& output, std::string_view dataText)", name),
        {"KS_SerializedValue data;", "ParseData(data, dataText);", "ConvertFromData(output, data);"});
    if (!IsRecord(type)) return;

    const auto routine = out.BlockNL(
        "inline void ReadFromText(std::vector<{0}>& outputList, std::string_view dataText)", name);
    out.Write("KS_SerializedList dataList;");
    out.Write("ParseData(dataList, dataText);");
    // Declared after `routine`, so it is closed first. The records are appended, and what
    // outputList held before stays.
    const auto loop = out.Block("for (size_t i = 0; i < dataList.size(); ++i)");
    out.Write("{0} record{};", name);
    out.Write("ConvertFromData(record, dataList[i]);");
    // Only this reading of lists calls OnAfterParse; with a parameter it gets the index of the
    // row, counted from 0.
    if (HasAttribute<KS_ParseCallbackAttribute>(type)) {
        const MemberInfo* callback = CachedGetMember(type, "OnAfterParse");
        if (!callback) throw TypeError(name + " names no OnAfterParse among its members");
        out.Write("record.OnAfterParse({0});", callback->parameters.empty() ? "" : "int(i)");
    }
    out.Write("outputList.push_back(std::move(record));");
}

static void WriteNumberCode(const TypeInfo& type, const std::string& name) {
    // A UInt32 such as 3000000000 does not fit an int, so it travels as uint64_t like the types of
    // 8 bytes. A negative one survives this: -5 wraps to 2^64 - 5, and the cast back to a signed
    // type of 8 bytes gives -5 again.
    const bool isLarge = type.size == 8 || type.kind == eKind::UInt32;
    WriteRoutine(KS_Generator::GetConvertToDataStub(name),
                 {isLarge ? "return uint64_t(value);" : "return int(value);"});
    // A text has no other whole numbers than Int.
    const char* number =
        isLarge ? "data.Type == KS_SerializedType::Int ? uint64_t(data.AsInt()) : data.AsUInt64()"
                : "data.AsInt()";
    WriteRoutine(KS_Generator::GetConvertFromDataStub(name), {Formatted("output = {0}({1});", name, number)});
}

// An array takes the length of the data; a list keeps what it holds beyond that.
static void WriteListCode(const TypeInfo& type, const std::string& name) {
    const char* kind = type.isArray ? "Array" : "List";
    WriteRoutine(KS_Generator::GetConvertToDataStub(name),
                 {Formatted("KS_Serialized{0} elements;", kind), "elements.reserve(value.size());",
                  "for (const auto& element : value) elements.push_back(ConvertToData(element));",
                  "return elements;"});
    const auto routine = out.BlockNL(KS_Generator::GetConvertFromDataStub(name));
    out.Write("const auto* elements = data.As{0}();", kind);
    out.Write("if (!elements) return output.clear();");
    // With 5 elements in the output and 3 in the data, a list stays at 5 and has its first 3
    // replaced, while an array shrinks to 3.
    out.Write(type.isArray ? "output.resize(elements->size());"
                           : "output.resize(std::max(output.size(), elements->size()));");
    const auto loop = out.Block("for (size_t i = 0; i < elements->size(); ++i)");
    // Each element is built afresh, so fields that the data lacks get their defaults and not the
    // values of the old element. It also suits std::vector<bool>, whose elements cannot be bound
    // to a bool&.
    out.Write("{0} element{};", SourceName(type.element()));
    out.Write("ConvertFromData(element, (*elements)[i]);");
    out.Write("output[i] = std::move(element);");
}

static void WriteSharedCode(const std::string& name) {
    WriteRoutine(
        KS_Generator::GetConvertToDataStub(name),
        {"return value ? ConvertToData(*value) : KS_SerializedValue::Default(KS_SerializedType::Object);"});
    // An object that is there already is filled in place, so others that share it see the new
    // values.
    WriteRoutine(KS_Generator::GetConvertFromDataStub(name),
                 {"if (!data.AsObject()) return output.reset();",
                  Formatted("if (!output) output = {0}::Make();", name), "ConvertFromData(*output, data);"});
}

void KS_Generator::GenerateObjectCode(const TypeInfo& record) {
    const std::string name = SourceName(record);
    Lines write{"KS_SerializedObject object;"}, read{"KS_SerializedValue field;"};
    // Fields are matched by name. One that the data lacks keeps its value in the output, and a
    // renamed one no longer finds its old data.
    for (const MemberInfo* field : GetTypeFields(record)) {
        write.push_back(Formatted("object.Set(\"{0}\", ConvertToData(value.{0}));", field->name));
        read.push_back(Formatted("if (data.TryGetValue(\"{0}\", field)) ConvertFromData(output.{0}, field);",
                                 field->name));
    }
    // Without fields, `read` has just its first line; the casts to void keep the generated
    // functions free of unused parameters.
    if (read.size() == 1) write.push_back("(void)value;"), read = {"(void)output, (void)data;"};
    InSerializer([&] {
        WriteBinaryPair(name);
        WriteReadables(record, name);
        WriteRoutine(GetConvertToDataStub(name), AddAndGet(write, "return object;"));
        WriteRoutine(GetConvertFromDataStub(name), read);
    });
}

void KS_Generator::GenerateTypeCode(const TypeInfo& type) {
    if (IsRecord(type)) return GenerateObjectCode(type);
    const std::string name = SourceName(type);
    InSerializer([&] {
        WriteBinaryPair(name);
        // Lists and pointers get no readable form of their own.
        if (IsEnum(type)) WriteReadables(type, name);
        type.list  ? WriteListCode(type, name)
        : type.ptr ? WriteSharedCode(name)
                   : WriteNumberCode(type, name);
    });
}

void KS_Generator::GenerateFromToString(const std::string& typeName) {
    InSerializer([&] {
        WriteRoutine(
            Formatted("inline std::string SerializeToString(const {0}& value)", typeName),
            {"BinaryWriter writer;", "Serialize(writer, value);", "return Cipher::ToBase64(writer.bytes);"});
        WriteRoutine(
            Formatted("inline KS_Result DeserializeFromString(std::string_view text, {0}& result)", typeName),
            {"const Bytes bytes = Cipher::FromBase64(text);", "BinaryReader reader(bytes);",
             "return Deserialize(reader, result);"});
    });
}

std::string KS_Generator::GenerateTypesCode(const TypeList& userTypes,
                                            const std::vector<std::string>& customUsings) {
    // Comes before the first write, so a type that cannot be serialized throws while the writer is
    // still untouched.
    const TypeList types = ResolveTypeDependencies(userTypes);
    Lines headers{"content/serializer/KivSerializer.hpp", "engine/core/Cipher.hpp"};
    AddMultiple(headers, customUsings);
    for (const std::string& header : headers) out.Write("#include \"{0}\"", header);
    out.Write();
    InSerializer([&] {
        for (const TypeInfo* type : types)   // they call each other
            for (const auto stub :
                 {GetSerializeStub, GetDeserializeStub, GetConvertToDataStub, GetConvertFromDataStub})
                out.Write(stub(SourceName(*type)) + ";");
        out.Write();
        for (const TypeInfo* type : types) GenerateTypeCode(*type);
    });
    return GeneratedCode();
}
