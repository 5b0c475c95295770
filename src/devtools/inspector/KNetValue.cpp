#include "devtools/inspector/KNetValue.hpp"

bool KNetValue::IsPlain(const TypeInfo& type) {
    return type.kind <= eKind::Bounds || &type == &TypeOf<Mat4>();
}

const TypeInfo& KNetValue::Held(const TypeInfo& declared) {
    return declared.element && declared.kind != eKind::List ? Held(declared.element()) : declared;
}

KNetValue::KNetValue(const Value& value) {
    if (!value) return;
    *this = KNetValue(*value.Type(), [value] { return value.Data(); });
    isStructure = type == value.Type() && type->kind == eKind::Record;
}

KNetValue::KNetValue(const TypeInfo& declared, std::function<void*()> place) {
    void* const at = place();
    if (!at) return;
    if (declared.ref) {
        const Ref<Object> object = declared.ref->get(at);
        if (!object) return;
        type = &object->Type();
        find = [object] { return object.Get(); };
    } else if (declared.ptr) {
        const std::shared_ptr<void> record = declared.ptr->share(at);
        if (!record) return;
        type = &RealTypeOf(declared.element(), record.get());
        find = [weak = std::weak_ptr(record)] { return weak.lock().get(); };
    } else if (declared.kind == eKind::Optional) {
        *this = KNetValue(declared.element(), [place, list = declared.list] {
            void* optional = place();
            return optional && list->size(optional) ? list->at(optional, 0) : nullptr;
        });
    } else if (IsPlain(declared)) {
        type = &declared;
        find = [copy = Value::CopyOf(declared, at)] { return copy.Data(); };
    } else {
        type = &declared;
        find = std::move(place);
        countWhenTaken = Count();
    }
}

KNetValue KNetValue::Part(const TypeInfo& declared, Step step) const {
    if (!find) return {};
    return {declared, [findOwner = find, step = std::move(step)] {
                void* owner = findOwner();
                return owner ? step(owner) : nullptr;
            }};
}

int KNetValue::Count() const {
    const void* list = IsList() ? Get() : nullptr;
    return list ? int(type->list->size(list)) : 0;
}

bool KNetValue::AreEqual(const KNetValue& a, const KNetValue& b) {
    if (a.type != b.type || a.countWhenTaken != b.countWhenTaken) return false;
    const bool byContent = a && b && (IsPlain(*a.type) || a.IsList() || a.isStructure);
    return a.Get() == b.Get() || (byContent && ValuesEqual(*a.type, a.Get(), b.Get()));
}
