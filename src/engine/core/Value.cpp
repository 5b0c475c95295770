/*
 * Copies, compares, clears and prints values known just by a TypeInfo and an address. The
 * functions ask in much the same order: plain bytes, text, shared record, reference, list, and at
 * last the fields one by one, where they call themselves again. Value joins a type to shared
 * storage; New makes that storage, CopyOf fills it, and AssignTo goes through Assign, which
 * decides what fits where. A new kind has to find its place in each of these chains.
 */
#include "engine/core/Value.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/TypeText.hpp"
#include <typeindex>

const TypeInfo& TypeFor<void>::Get() {
    static constinit TypeInfo info{.name = "Void"};
    return info;
}

// Handled as a number of one byte, so 'A' prints as 65.
const TypeInfo& TypeFor<char>::Get() {
    static constinit TypeInfo info{.name = "Char",
                                   .kind = eKind::UInt8,
                                   .size = 1,
                                   .make = &MakeOne<char>,
                                   .destroy = &DestroyOne<char>};
    return info;
}

const TypeInfo& TypeFor<Mat4>::Get() {
    // The matrix shows its columns as four fields, each of four floats and thus 16 bytes after the
    // last.
    constexpr TypeGetter COLUMN = &TypeOf<Vec4>;
    static constexpr Field columns[] = {
        {"x", COLUMN, 0}, {"y", COLUMN, 16}, {"z", COLUMN, 32}, {"w", COLUMN, 48}};
    static constinit TypeInfo info{.name = "Mat4",
                                   .size = sizeof(Mat4),
                                   .fields = columns,
                                   .make = &MakeOne<Mat4>,
                                   .destroy = &DestroyOne<Mat4>};
    return info;
}

const TypeInfo& TypeFor<Routine>::Get() {
    static constinit TypeInfo info{.name = "Routine",
                                   .size = sizeof(Routine),
                                   .make = &MakeOne<Routine>,
                                   .destroy = &DestroyOne<Routine>};
    return info;
}

// Rests on the order of eKind: what owns memory must come after Bounds, with Text as the one
// exception.
bool IsBytes(const TypeInfo& type) { return type.kind <= eKind::Bounds && type.kind != eKind::Text; }
static const std::string& TextAt(const void* value) { return *static_cast<const std::string*>(value); }
static void* EntryOf(const TypeInfo& type, const void* list, size_t i) {
    return type.list->at(const_cast<void*>(list), i);
}

// `turn` is handed down through lists and fields to the references in them. It does not reach into
// shared records, as those are not copied themselves.
void CopyValue(const TypeInfo& type, const void* from, void* to, Object* (*turn)(Object*)) {
    if (from == to) return;
    if (IsBytes(type)) {
        std::memcpy(to, from, type.size);
    } else if (type.kind == eKind::Text) {
        *static_cast<std::string*>(to) = TextAt(from);
    } else if (type.ptr) {
        // Both sides hold the same record afterwards.
        type.ptr->copy(from, to);
    } else if (type.ref) {
        Object* object = type.ref->get(from);
        // `turn` is not asked about a reference to nothing.
        type.ref->set(to, turn && object ? turn(object) : object);
    } else if (type.list) {
        const size_t size = type.list->size(from);
        const TypeInfo& element = type.element();
        type.list->resize(to, size);
        // Entries of plain bytes lie one after another, so one copy moves them all. An empty list
        // has no entry 0 to take the address of.
        if (IsBytes(element) && size > 0)
            std::memcpy(EntryOf(type, to, 0), EntryOf(type, from, 0), size * element.size);
        else
            for (size_t i = 0; i < size; ++i)
                CopyValue(element, EntryOf(type, from, i), EntryOf(type, to, i), turn);
    } else {
        ForEachField(
            type, [&](const Field& field) { CopyValue(field.type(), field.In(from), field.In(to), turn); });
    }
}

bool ValuesEqual(const TypeInfo& type, const void* a, const void* b) {
    // For the same reason 0 and -0 differ.
    if (IsBytes(type))
        return std::memcmp(a, b, type.size) == 0;   // so a value that is no number equals itself
    if (type.kind == eKind::Text) return TextAt(a) == TextAt(b);
    if (type.ptr) return type.ptr->get(a) == type.ptr->get(b);
    if (type.ref) return type.ref->get(a) == type.ref->get(b);
    // Lists of different length are unequal before an entry is looked at, so the loop cannot run
    // past the end of `b`.
    bool equal = !type.list || type.list->size(a) == type.list->size(b);
    for (size_t i = 0; equal && type.list && i < type.list->size(a); ++i)
        equal = ValuesEqual(type.element(), EntryOf(type, a, i), EntryOf(type, b, i));
    // ForEachField cannot be stopped, so after the first difference the remaining calls just do
    // nothing.
    ForEachField(type, [&](const Field& field) {
        equal = equal && ValuesEqual(field.type(), field.In(a), field.In(b));
    });
    return equal;
}

void ZeroValue(const TypeInfo& type, void* value) {
    if (type.kind == eKind::Date) {
        CopyValue(type, Value::New(type).Data(), value);   // never set, not 1970
    } else if (IsBytes(type)) {
        std::memset(value, 0, type.size);
    } else if (type.kind == eKind::Text) {
        static_cast<std::string*>(value)->clear();
    } else if (type.ptr) {
        type.ptr->set(value, nullptr);
    } else if (type.ref) {
        type.ref->set(value, nullptr);
    } else if (type.list) {
        type.list->resize(value, 0);
    } else {
        // Goes by the fields and not by a new record, whose constructor might set something else.
        ForEachField(type, [&](const Field& field) { ZeroValue(field.type(), field.In(value)); });
    }
}

// The record must not be null. Where its class is not registered, or is not known to derive from
// the declared one, the declared type is the answer, so the result can always be used in its
// place.
const TypeInfo& RealTypeOf(const TypeInfo& declared, const void* record) {
    if (declared.kind == eKind::Object) return static_cast<const Object*>(record)->Type();
    if (!declared.realType) return declared;
    const std::type_info& real = declared.realType(record);
    if (real == *declared.cppType) return declared;
    // Built at the first call that needs it; types that join the list later are not found.
    static const auto known = [] {
        std::unordered_map<std::type_index, const TypeInfo*> types;
        for (const TypeInfo* t = TypeInfo::First(); t; t = t->next)
            if (t->cppType) types.emplace(*t->cppType, t);
        return types;
    }();
    const auto found = known.find(real);
    return found != known.end() && found->second->IsA(declared) ? *found->second : declared;
}

// Pointers and references are followed to what they hold, under its real type, so a derived class
// answers with its own text.
std::string TextOfValue(const TypeInfo& type, const void* value) {
    if (type.ptr || type.ref) {
        const void* held = type.ptr ? type.ptr->get(value) : type.ref->get(value);
        return held ? TextOfValue(RealTypeOf(type.element(), held), held) : "null";
    }
    if (type.kind == eKind::Optional)
        return type.list->size(value) ? TextOfValue(type.element(), EntryOf(type, value, 0)) : "null";
    // Asked before the kinds below, so a type's own text wins over the general one.
    if (type.toString) return type.toString(value);
    // In capitals, unlike PrintValue, whose "true" is meant to be read again.
    if (type.kind == eKind::Bool) return *static_cast<const bool*>(value) ? "True" : "False";
    return type.kind <= eKind::Bounds ? PrintValue(type, value) : std::string(type.name);
}

int64_t ReadEnum(const TypeInfo& type, const void* value) {
    int64_t number = 0;
    std::memcpy(&number, value, type.size);   // little-endian, like every machine this runs on
    const auto isNegative = [](const EnumValue& v) { return v.value < 0; };
    // The bytes do not tell whether they are signed. Enumerations of four bytes or more count as
    // signed, others only if one of their values is negative.
    const bool isSigned =
        (type.kind == eKind::Enum && type.size >= 4) || std::ranges::any_of(type.values, isNegative);
    const uint32_t unused = 64 - 8 * type.size;
    // Shifting up and back down repeats the sign bit: a byte of 0xFF reads as 255, and with 56
    // unused bits becomes -1.
    return isSigned ? number << unused >> unused : number;
}

// Keeps the lowest bytes and drops the rest: 300 in one byte becomes 44.
void WriteEnum(const TypeInfo& type, void* value, int64_t number) { std::memcpy(value, &number, type.size); }

Value Value::New(const TypeInfo& type) {
    // Eight bytes serve an enumeration of any width, as ReadEnum and WriteEnum touch just the
    // first type.size of them.
    if (type.kind == eKind::Enum || type.kind == eKind::Flags) return {type, std::make_shared<int64_t>(0)};
    if (!type.make) throw TypeError(std::string(type.name) + " has no constructor without parameters");
    if (type.kind != eKind::Object) return {type, type.MakeShared()};
    Object* object = type.MakeObject();
    // The last copy of the Value kills the object. The Ref is asked first, as the object may have
    // gone before that.
    return {type, std::shared_ptr<void>(object, [held = Ref(object)](void*) {
                if (held) held->Kill();
            })};
}

// Throws like New when the type cannot be made.
Value Value::CopyOf(const TypeInfo& type, const void* value) {
    Value copy = New(type);
    CopyValue(type, value, copy.Data());
    return copy;
}

// Tries the cases from the closest fit to the loosest. Each check comes before the first write, so
// `place` is unchanged when the result is false.
static bool Assign(const Value& value, const TypeInfo& wanted, void* place) {
    if (!value) {
        const bool canBeNone = wanted.ptr || wanted.ref || wanted.list || wanted.kind == eKind::Text;
        if (canBeNone) ZeroValue(wanted, place);
        return canBeNone;
    }
    const TypeInfo& type = *value.Type();
    if (type.IsA(wanted)) {
        // Copies by the wanted type: of a derived record only the fields of that base arrive.
        CopyValue(wanted, value.Data(), place);
    } else if ((wanted.kind == eKind::Enum || wanted.kind == eKind::Flags) && type.kind == eKind::Int32) {
        WriteEnum(wanted, place, value.As<int>());
    } else if (wanted.kind == eKind::Optional) {
        // Filled aside first, so that a value that does not fit leaves the old content. The call
        // to itself lets the same conversions work inside, such as a whole number for an optional
        // enumeration.
        const Value content = Value::New(wanted.element());
        if (!Assign(value, wanted.element(), content.Data())) return false;
        wanted.list->resize(place, 1);
        CopyValue(wanted.element(), content.Data(), wanted.list->at(place, 0));
    } else if (wanted.ref && type.ref) {
        Object* object = type.ref->get(value.Data());
        // The object's real class counts and not the declared one, so a Ref to a base fits if it
        // points to the right kind. None fits as well.
        if (object && !object->Type().IsA(wanted.element())) return false;
        wanted.ref->set(place, object);
    } else if (wanted.ptr) {
        // A plain record is not copied: the Ptr then shares it with the Value, and changes show on
        // both sides.
        const auto record = type.ptr ? type.ptr->share(value.Data()) : value.Shared();
        if (record && !RealTypeOf(type.ptr ? type.element() : type, record.get()).IsA(wanted.element()))
            return false;
        wanted.ptr->set(place, record);
    } else {
        return false;
    }
    return true;
}

void Value::AssignTo(const TypeInfo& wanted, void* place) const {
    if (!Assign(*this, wanted, place))
        throw TypeError(std::string(type ? type->name : "null") + " is no " + std::string(wanted.name));
}

bool Value::operator==(const Value& other) const {
    // The types must be the very same, so equal numbers of different types differ. Two that hold
    // none are equal.
    return type == other.type && (!type || ValuesEqual(*type, Data(), other.Data()));
}
