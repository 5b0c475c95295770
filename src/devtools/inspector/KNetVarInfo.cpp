/*
 * Decides which members of a type the console sees, and reads, writes and calls them. GetVarsInfo
 * takes the list for a type from a cache or builds it: GetShownMembers picks the members, IsValid
 * and IsValidType sift them, and Wrap describes what is left. GetValue, SetValue and Invoke apply
 * such a description to a target, through the accessors in MetaInfo or, for entries of a list, by
 * Index. Their exceptions end in the log, whereas ExpectNoStructure throws to its caller.
 */
#include "devtools/inspector/KNetVarInfo.hpp"
#include "core/SerializableDictionary.hpp"
#include "core/StringExtensions.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "devtools/inspector/KNetExtensions.hpp"
#include "devtools/inspector/KNetHelper.hpp"

KV_RECORD(KNetVarInfo, void)
KV_MEMBERS(KNetVarInfo, KNetIgnore())

// Of these classes of the engine, and not of those derived from them, just the named members are shown.
static std::optional<std::string_view> GetCustomMemberNames(const TypeInfo& type) {
    // The names are parted by single spaces, where GetShownMembers splits them. One that the class
    // lacks or that IsValid refuses is left out without a message.
    static const std::unordered_map<std::string_view, std::string_view> names{
        {"SceneObject", "name tag layer"},
        {"Transform", "localPosition localEulerAngles localScale"},
        {"MeshFilter", "mesh"},
        {"MeshRenderer", "materials"},
        {"TrailRenderer", "materials lifeTime startWidth endWidth"},
        {"Camera",
         "fieldOfView orthographicSize isOrthographic nearPlane farPlane background clear viewport depth"},
        {"AudioSource", "clip volume pitch loop"},
        {"Animator", "clips states"},
        {"BoxCollider", "center size"},
        {"MeshCollider", "mesh"},
        {"BoxCollider2D", "offset size"},
        {"CircleCollider2D", "offset radius"},
        {"PolygonCollider2D", "points"},
        {"EdgeCollider2D", "points"},
        {"Body2D", "mass gravityScale"},
        {"Light", "kind range color intensity"},
        {"Material", "texture textureOffset textureScale"},
        {"Texture", "name width height filterMode"},
        {"SpriteRenderer", "color flipX flipY spriteName"},
    };
    const auto found = names.find(type.name);
    return found == names.end() ? std::nullopt : std::optional(found->second);
}

bool KNetVarInfo::IsValidType(const TypeInfo& type) {
    // The leading :: is needed: inside the class the plain name means the member function without
    // parameters.
    if (::IsStatic(type) || type.kind == eKind::Int8 || &type == &TypeOf<Routine>()) return false;
    if (IsSubclassOfRawGeneric(type, SERIALIZABLE_DICTIONARY) || IsDefined<KNetIgnore>(type, true))
        return false;
    // The parts go through this same function, so a list of lists of Routine is refused at its
    // innermost type. A type without parts passes, as all_of is true for nothing.
    const TypeList parts = type.element ? TypeList{&type.element()} : GetGenericArguments(type);
    return std::ranges::all_of(parts, [](const TypeInfo* part) { return IsValidType(*part); });
}

// With needsMark, properties and methods must carry the mark that IsNetFun looks for, while fields
// do without. Members named in the table need none.
static bool IsValid(const MemberInfo& member, bool needsMark) {
    const bool isMarked = !needsMark || KNetHelper::IsNetFun(member);
    if (member.Has(Hidden | NotSaved) || KNetHelper::IsObsolete(member) || HasAttribute<KNetIgnore>(member))
        return false;
    // Methods leave here, so neither being static nor the type they return counts against them.
    if (member.kind == eMemberKind::Method) return isMarked && member.parameters.empty();
    if (member.isStatic || !KNetVarInfo::IsValidType(member.type())) return false;
    if (member.field) return true;   // also the property that stands for it
    // A property that can be written needs a public setter. One that can only be read is shown
    // unless it is a struct.
    return isMarked && member.get && (member.set ? member.isSetterPublic : !IsStruct(member.type()));
}

static MemberList GetShownMembers(const TypeInfo& type) {
    MemberList shown;
    if (const auto names = GetCustomMemberNames(type)) {
        for (const std::string_view name : SplitAt(*names, ' ')) {
            const MemberInfo* member = GetMemberFromAll(type, name, nullptr, KivBindingFlags::AllMembers);
            if (member && IsValid(*member, false)) shown.push_back(member);
        }
    } else {
        AddRange(shown, GetAllMembers(type, &TypeOf<Component>()),
                 [](const MemberInfo* m) { return IsValid(*m, true); });
        // Puts the methods last and keeps the order within both groups. A list made from names
        // keeps the order of the table instead.
        std::ranges::stable_partition(shown,
                                      [](const MemberInfo* m) { return m->kind != eMemberKind::Method; });
    }
    if (&type == &TypeOf<Transform>()) return shown;   // a component, but none that can be switched off
    // Held unwraps the parameter, so an extension that takes a Ptr to Component is offered for
    // classes derived from Component.
    AddRange(shown, CachedGetMembers(TypeOf<KNetExtensions>()), [&](const MemberInfo* m) {
        return KNetHelper::IsNetFun(*m) && m->parameters.size() == 1 &&
               type.IsA(KNetValue::Held(m->parameters[0].type()));
    });
    return shown;
}

const std::vector<KNetVarInfo>& KNetVarInfo::GetVarsInfo(const TypeInfo& type) {
    static std::unordered_map<const TypeInfo*, std::vector<KNetVarInfo>> CachedInfo;
    // The empty list goes in first, so a type with nothing to show is remembered too. References
    // handed out stay good while the map grows, because unordered_map does not move its elements.
    const auto [entry, isNew] = CachedInfo.try_emplace(&type);
    if (isNew)
        for (const MemberInfo* member : GetShownMembers(type)) entry->second.push_back(Wrap(*member));
    return entry->second;
}

KNetVarInfo KNetVarInfo::Wrap(const MemberInfo& member) {
    const KNetGrep* grep = GetAttribute<KNetGrep>(member);
    // MetaInfo points to the member, which must therefore outlive the result. A static extension
    // gets the flags 1 | 2 = 3.
    return {.Name = member.name,
            .MetaType = &member.type(),
            .MetaInfo = &member,
            .MetaGrep = grep                ? std::string_view(grep->Value)
                        : member.marks.text ? member.marks.text
                                            : "",
            .Flags = KVarFlags((member.isStatic ? int(KVarFlags::Static) : 0) |
                               (member.isExtension ? int(KVarFlags::Extension) : 0))};
}

KNetValue KNetVarInfo::GetValue(const KNetValue& target) const try {
    if (!MetaInfo) return KNetHelper::GetAtSafeNonGeneric(target, Index);
    if (!MetaInfo->get || (!IsStatic() && !target)) return {};
    // A field of an object becomes a step that finds its address anew at each use. The step copies
    // the field pointer and not this, so it does not need the KNetVarInfo to live on.
    if (IsField() && !IsStatic())
        return target.Part(*MetaType, [field = MetaInfo->field](void* owner) { return field->In(owner); });
    return MetaInfo->get(target.Get());
} catch (const std::exception& error) {
    Log::Error(Formatted("Error getting member value: {0} in: {1} {2}", Name,
                         KNetHelper::GetString(target).value_or(""), error.what()));
    return {};
}

void KNetVarInfo::SetValue(const KNetValue& target, const Value& value) const try {
    const uint8_t* byte =
        MetaType == &TypeOf<char>() ? value.GetIf<uint8_t>() : nullptr;   // characters travel so
    // A byte of 65 for a char member becomes 'A'; other values go on unchanged.
    const Value fitting = byte ? Value::Of(char(*byte)) : value;
    if (!MetaInfo) return KNetHelper::SetAtSafe(target, Index, fitting);
    if (!MetaInfo->set || (!IsStatic() && !target)) return;
    MetaInfo->set(target.Get(), fitting);
    // A property runs its setter, but a field is simply overwritten, so the component is told
    // here, once the new value is in place.
    if (Component* component = target.GetIf<Component>(); component && IsField())
        component->OnFieldsWritten();
} catch (const std::exception& error) {
    Log::Error(Formatted("Error setting member value: {0} to: {1} {2}", Name, value, error.what()));
}

Value KNetVarInfo::Invoke(const KNetValue& target) const try {
    // IsMethod also rules out entries of a list, so MetaInfo can be followed below.
    if (!IsMethod() || (!IsStatic() && !target)) return {};
    if (!IsExtension()) return ::Invoke(*MetaInfo, target.Get());
    // An extension takes its object as the only argument, which is why GetShownMembers asks for
    // exactly one parameter.
    const Value ThisArg = Value::Of(Ref(target.GetIf<Object>()));
    return MetaInfo->invoke(nullptr, {&ThisArg, 1});
} catch (const std::exception& error) {
    Log::Error(Formatted("Failed invoke method: {0} {1}", Name, error.what()));
    return {};
}

void KNetVarInfo::ExpectNoStructure(const Value& received) const {
    if (!received && !IsMethod() && IsValueType(*MetaType) && MetaType->kind != eKind::Optional)
        throw TypeError(Formatted("{0} cannot be none, and structures cannot be sent", ToString()));
}
