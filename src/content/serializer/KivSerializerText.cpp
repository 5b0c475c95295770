/*
 * Turns text into data trees by recursive descent and prints trees for people. ParseData looks for
 * outermost braces and hands over to ParseObject, which, like the array and list parsers, asks
 * ValueFrom for literals and nested containers and NamedValues for names. All of them move one
 * shared tokenizer, so each leaves it behind its own closing token. Names of enumeration members
 * and constants resolve through global maps, which AddEnums and AddStaticTypes must fill before a
 * text that uses them is parsed.
 */
#include "content/serializer/KS_Tokenizer.hpp"
#include "content/serializer/KivSerializer.hpp"
#include "core/ReflectionExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/TypeText.hpp"

KV_RECORD(KS_IgnoreAttribute, void)
KV_RECORD(KS_ParseCallbackAttribute, void)
KV_RECORD(KS_IncludeAttribute, void)

namespace KivSerializer {

using Token = KS_TokenType;

void Error(std::string_view message) { Log::Error(message); }

// Only logs; the caller goes on and has to cope with the failed condition itself.
void Assert(bool expression) {
    if (!expression) Error("Assertion failure");
}

// Drops the namespaces and joins without a dot: game::Tag and Fast give TagFast. NamedValues
// builds its keys in the same way, so the two must change together. Without a colon rfind gives
// npos, and adding 1 wraps to 0, which keeps the whole name.
static std::string FullName(const TypeInfo& type, std::string_view member) {
    return Formatted("{0}{1}", type.name.substr(type.name.rfind(':') + 1), member);
}

void AddEnums(std::initializer_list<const TypeInfo*> types) {
    for (const TypeInfo* type : types)
        for (const EnumValue& member : type->values)
            EnumValues[FullName(*type, member.name)] = int(member.value);
}

void AddStaticTypes(std::initializer_list<const TypeInfo*> types) {
    for (const TypeInfo* type : types) {
        // Instance fields are asked for as well, so that the assertion below can report them; they
        // are not stored.
        for (const MemberInfo* field :
             GetTypeMembers(*type, KivBindingFlags::StaticPublic | KivBindingFlags::Instance)) {
            if (field->kind != eMemberKind::Field) continue;
            const bool isText = field->type().kind == eKind::Text;
            Assert(field->isStatic && isText);
            if (field->isStatic)
                ConstantValues[FullName(*type, field->name)] = isText ? field->get(nullptr).ToString() : "";
        }
    }
}

// Follows the names in a container: members of enumerations are summed up, a constant is a value by itself.
class NamedValues {
public:
    // Returns a value for a constant only; members of enumerations gather in the sum until
    // TakeSum. With Fast = 1 and Small = 4, Tag.Fast + Tag.Small first sets the prefix Tag, then
    // finds TagFast and holds 1, passes over the plus, and finds TagSmall and holds 5.
    std::optional<KS_SerializedValue> Take(const KS_Token& token) {
        if (token.Type == Token::Dot) afterDot = true;
        if (token.Type != Token::Identifier) return {};
        // The old prefix must be taken out before the name is built, as prefix already holds the
        // new identifier by then.
        const std::string before = std::exchange(prefix, token.Content), name = before + prefix;
        // A name without a dot before it is only remembered, as it may be the type of a member
        // that follows.
        if (!std::exchange(afterDot, false)) return {};
        Assert(!before.empty());
        if (EnumValues.contains(name))
            sum = int(int64_t(sum.value_or(0)) + EnumValues[name]);
        else if (ConstantValues.contains(name))
            return ConstantValues[name];
        else
            Error("Parse error: Expected enum or constant. Got an unknown: " + name);
        return {};
    }
    // Empties the sum for the next element. An empty optional means that no member was named,
    // which differs from a member whose value is 0.
    std::optional<int> TakeSum() { return std::exchange(sum, std::nullopt); }

private:
    std::string prefix;
    bool afterDot = false;
    std::optional<int> sum;
};

template <class T> static T NumberOf(const KS_Token& token) {
    T number{};
    // The tokenizer logs a malformed number but still returns its token, so the text may fail to
    // convert here, and the exception then ends the whole parse.
    if (!ParseValue(token.Content, number)) throw std::invalid_argument("No number: " + token.Content);
    return number;
}

// The value that begins with the token, if one does.
static std::optional<KS_SerializedValue> ValueFrom(const KS_Token& token, KS_Tokenizer& tokenizer,
                                                   int depth) {
    // Checked for the container that holds the token; the outermost has depth 1. One at depth 65
    // thus fails at the first token it passes here, before it can nest further.
    if (depth > MOST_DEPTH) throw std::invalid_argument("The text is nested too deeply");
    switch (token.Type) {
    case Token::Int: return NumberOf<int>(token);
    case Token::Float: return NumberOf<float>(token);
    case Token::Bool: return token.Content == "true";
    case Token::String: return token.Content;
    case Token::LBracket: return ParseArray(tokenizer, depth + 1);
    case Token::LAngleBracket: return ParseList(tokenizer, depth + 1);
    case Token::LBrace: return ParseObject(tokenizer, depth + 1);
    default: return {};
    }
}

// The first identifier becomes the key, and later ones belong to the value until the key is
// cleared. In Speed = 1.5f; the name sets the key, the equals sign is only checked, the number is
// stored and clears the key, and the semicolon finds nothing left to do.
KS_SerializedValue ParseObject(KS_Tokenizer& tokenizer, int depth) {
    KS_SerializedObject object;
    NamedValues names;
    std::string key;
    const auto store = [&](const KS_SerializedValue& value) {
        // A value without a key is logged and dropped.
        Assert(!key.empty());
        if (!key.empty()) object.Set(key, value);
    };
    for (KS_Token token; (token = GetToken(tokenizer)).Type != Token::RBrace && token.Type != Token::EOS;) {
        if (token.Type == Token::Identifier && key.empty()) {
            key = token.Content;
        } else if (const auto value = ValueFrom(token, tokenizer, depth)) {
            store(*value);
            // Without that semicolon the next name is taken as part of a value and not as a key.
            if (token.Type != Token::LBrace)
                key.clear();   // that of a nested object stays until the semicolon
        } else if (const auto constant = names.Take(token)) {
            store(*constant);
        } else if (token.Type == Token::Semicolin) {
            // Only now is the sum complete, as a plus and a further member could follow each name.
            if (const auto sum = names.TakeSum()) store(*sum);
            key.clear();
        } else if (token.Type == Token::Equals) {
            Assert(!key.empty());
        } else if (token.Type == Token::Unknown) {
            Error("Unknown token: " + token.Content);
        }
    }
    return object;
}

template <class Elements> static Elements ParseElements(KS_Tokenizer& tokenizer, Token closing, int depth) {
    Elements elements;
    NamedValues names;
    // The closing token still runs through the body, so that a sum pending before it is added.
    // Commas matter only to sums: [Tag.Fast, Tag.Small] gives two elements, <Tag.Fast + Tag.Small>
    // one.
    for (bool ends = false; !ends;) {
        const KS_Token token = GetToken(tokenizer);
        ends = token.Type == closing || token.Type == Token::EOS;
        if (const auto value = ValueFrom(token, tokenizer, depth))
            elements.push_back(*value);
        else if (const auto constant = names.Take(token))
            elements.push_back(*constant);
        else if (const auto sum = ends || token.Type == Token::Comma ? names.TakeSum() : std::nullopt)
            elements.push_back(*sum);
    }
    return elements;
}

KS_SerializedValue ParseArray(KS_Tokenizer& tokenizer, int depth) {
    return ParseElements<KS_SerializedArray>(tokenizer, Token::RBracket, depth);
}
KS_SerializedValue ParseList(KS_Tokenizer& tokenizer, int depth) {
    return ParseElements<KS_SerializedList>(tokenizer, Token::RAngleBracket, depth);
}

void ParseData(KS_SerializedList& dataList, std::string_view dataText) {
    KS_Tokenizer tokenizer{dataText};
    for (Token type; (type = GetToken(tokenizer).Type) != Token::EOS;)
        if (type == Token::LBrace) dataList.push_back(ParseObject(tokenizer));
}

void ParseData(KS_SerializedValue& data, std::string_view text) {
    KS_SerializedList objects;
    ParseData(objects, text);
    // A text without an object leaves the data as it was.
    if (!objects.empty()) data = objects.back();
}

std::string ConvertSerializedValueToString(const KS_SerializedValue& value) {
    const std::string elements =
        value.Elements() ? JoinString(*value.Elements(), ", ", ConvertSerializedValueToString) : "";
    switch (value.Type) {
    case KS_SerializedType::Int: return std::to_string(value.AsInt());
    case KS_SerializedType::UInt64:
    case KS_SerializedType::Float64: return value.ToString();
    // Narrowed back to float before formatting, as the node holds it as a double.
    case KS_SerializedType::Float32: return Formatted("{0}", value.AsFloat32());
    case KS_SerializedType::Bool: return Formatted("{0}", value.AsBool());
    case KS_SerializedType::String: return value.AsString() ? *value.AsString() : "";
    case KS_SerializedType::Array: return "[" + elements + "]";
    case KS_SerializedType::List: return "<" + elements + ">";
    case KS_SerializedType::Object:
        // An absent object prints like an empty one.
        if (!value.AsObject() || value.AsObject()->Entries().empty()) return "{\n}\n";
        const auto line = [](const auto& e) {
            return "\t" + e.first + " = " + ConvertSerializedValueToString(e.second);
        };
        return "{\n" + JoinString(value.AsObject()->Entries(), ",\n", line) + "\n}\n";
    }
    return "";
}

}   // namespace KivSerializer
