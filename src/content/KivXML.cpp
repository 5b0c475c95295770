#include "content/KivXML.hpp"
#include "core/Formatted.hpp"
#include "core/StringCipher.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/TypeText.hpp"
#include "engine/core/Utf8.hpp"
#include <pugixml.hpp>
#include <sstream>

using namespace std::string_view_literals;

constexpr int MOST_DEPTH = 64;   // of elements; records that hold each other end there, too
constexpr std::string_view UTF8_MARK = "\xEF\xBB\xBF";
// Texts come back as they were written: with their line ends, and also when they are all blanks.
constexpr unsigned PARSE_OPTIONS = (pugi::parse_default & ~pugi::parse_eol) | pugi::parse_ws_pcdata_single;

static bool IsOneText(const TypeInfo& type) { return type.kind <= eKind::Date || type.kind == eKind::Asset; }
static bool IsStored(const Field& field) { return !field.Has(NotSaved) && field.type().kind != eKind::Ref; }
static std::string ElementName(const TypeInfo& type) {
    return Replaced(std::string((type.ptr ? type.element() : type).name), "::", ".");
}

static void CheckDepth(int depth) {
    if (depth > MOST_DEPTH) throw XmlError("The document is nested too deeply");
}

static void Write(pugi::xml_node node, const TypeInfo& type, void* value, int depth) {
    CheckDepth(depth);
    if (IsOneText(type)) {
        node.text() = PrintValue(type, value).c_str();
    } else if (type.ref || (type.ptr && !type.ptr->get(value)) ||
               (type.kind == eKind::Optional && !type.list->size(value))) {
        node.append_attribute("nil") = true;
    } else if (type.ptr) {
        const TypeInfo& real = RealTypeOf(type.element(), type.ptr->get(value));
        if (&real != &type.element()) node.append_attribute("type") = std::string(real.name).c_str();
        Write(node, real, type.ptr->get(value), depth);
    } else if (type.kind == eKind::Optional) {
        Write(node, type.element(), type.list->at(value, 0), depth);
    } else if (type.list) {
        const std::string name = ElementName(type.element());
        for (size_t i = 0; i < type.list->size(value); ++i)
            Write(node.append_child(name.c_str()), type.element(), type.list->at(value, i), depth + 1);
    } else {
        ForEachField(type, [&](const Field& field) {
            if (IsStored(field) && !field.Has(Obsolete))
                Write(node.append_child(std::string(field.name).c_str()), field.type(), field.In(value),
                      depth + 1);
        });
    }
}

static const TypeInfo& RecordTypeAt(pugi::xml_node node, const TypeInfo& declared) {
    const TypeInfo* named =
        node.attribute("type") ? TypeInfo::Find(node.attribute("type").value()) : &declared;
    if (!named || !named->IsA(declared) || !named->make)
        throw XmlError(Formatted("{0} is no {1}", node.path(), declared.name));
    return *named;
}

// Unknown elements are passed over, and fields without one stay as they are.
static void Read(pugi::xml_node node, const TypeInfo& type, void* value, int depth) {
    CheckDepth(depth);
    if (type.ref || node.attribute("nil").as_bool()) {
        ZeroValue(type, value);
    } else if (IsOneText(type)) {
        if (!ParseValue(node.text().get(), type, value))
            throw XmlError(Formatted("{0} is no {1}", node.path(), type.name));
    } else if (type.ptr) {
        const TypeInfo& real = RecordTypeAt(node, type.element());
        type.ptr->set(value, real.MakeShared());
        Read(node, real, type.ptr->get(value), depth);
    } else if (type.kind == eKind::Optional) {
        type.list->resize(value, 1);
        Read(node, type.element(), type.list->at(value, 0), depth);
    } else if (type.list) {
        type.list->resize(value, 0);
        for (size_t count = 0; const pugi::xml_node entry : node.children()) {
            if (entry.type() != pugi::node_element) continue;
            type.list->resize(value, ++count);
            Read(entry, type.element(), type.list->at(value, count - 1), depth + 1);
        }
    } else {
        for (const pugi::xml_node child : node.children())
            if (const Field* field = type.FindField(child.name()); field && IsStored(*field))
                Read(child, field->type(), field->In(value), depth + 1);
    }
}

static Value Parse(const TypeInfo& type, const std::string& path, bool decrypt) {
    const std::string stored = KivXML::ReadAllText(path), text = decrypt ? DecryptString(stored) : stored;
    pugi::xml_document document;
    const auto parsed = document.load_buffer(text.data(), text.size(), PARSE_OPTIONS, pugi::encoding_utf8);
    if (!parsed) throw XmlError(Formatted("{0} is no XML: {1}", path, parsed.description()));
    if (document.document_element().name() != ElementName(type)) return {};
    const Value record = Value::New(type);
    Read(document.document_element(), type, record.Data(), 0);
    return record;
}

void KivXML::Save(const TypeInfo& type, const void* item, const std::string& path, bool encrypt) {
    pugi::xml_document document;
    Write(document.append_child(ElementName(type).c_str()), type, const_cast<void*>(item), 0);
    std::ostringstream text;
    text << "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";
    document.save(text, "  ", pugi::format_indent | pugi::format_no_declaration);
    WriteAllText(path, encrypt ? EncryptString(text.str()) : std::string(UTF8_MARK) + text.str());
}

Value KivXML::Load(const TypeInfo& type, const std::string& path, bool decrypt) {
    if (!Files::Exists(path)) WriteAllText(path, "");
    return ReadAllText(path).empty() ? Value::New(type) : Parse(type, path, decrypt);
}

Value KivXML::LoadResource(const TypeInfo& type, std::string_view path, bool decrypt) {
    const std::string file = Files::FindResource(path, {".xml", ".txt"});
    return file.empty() ? Value() : Parse(type, file, decrypt);
}

void KivXML::EncryptXML(const std::string& path) { WriteAllText(path, EncryptString(ReadAllText(path))); }
void KivXML::DecryptXML(const std::string& path) { WriteAllText(path, DecryptString(ReadAllText(path))); }
void KivXML::WriteAllText(const std::string& path, std::string_view content) { Files::Write(path, content); }

// UTF-16 or UTF-32 that begins with its mark, which is as long as a unit.
static std::string FromWide(std::string_view bytes, size_t unit) {
    const bool lowFirst = bytes[0] == '\xFF';
    const auto at = [&](size_t start) {
        char32_t code = 0;
        for (size_t i = 0; i < unit && start + unit <= bytes.size(); ++i)
            code = code << 8 | uint8_t(bytes[start + (lowFirst ? unit - 1 - i : i)]);
        return code;
    };
    std::string text;
    for (size_t i = unit; i + unit <= bytes.size(); i += unit) {
        char32_t code = at(i);
        if (code >> 10 == 0xD800 >> 10 && at(i + unit) >> 10 == 0xDC00 >> 10)
            code = 0x10000 + ((code & 0x3FF) << 10 | (at(i += unit) & 0x3FF));
        Utf8::Append(text, code);
    }
    return text;
}

std::string KivXML::ReadAllText(const std::string& path) {
    if (!Files::Exists(path)) return "";
    const Bytes file = Files::ReadBytes(path);
    const std::string_view bytes = AsText(file);
    for (const std::string_view mark : {"\xFF\xFE\0\0"sv, "\0\0\xFE\xFF"sv, "\xFF\xFE"sv, "\xFE\xFF"sv})
        if (bytes.starts_with(mark)) return Utf8::Repaired(FromWide(bytes, mark.size()));
    return Utf8::Repaired(bytes.substr(bytes.starts_with(UTF8_MARK) ? UTF8_MARK.size() : 0));
}
