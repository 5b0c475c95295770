#include "engine/core/Object.hpp"
#include <string>
#include <string_view>

static std::vector<uint32_t> spareSlots;
static std::vector<Object*> killed;
static int lastInstanceId = 0;

void ThrowNone(const char* where) {
    // "T* Ref<T>::operator->() const [with T = KivLabel]"
    std::string_view text = where;
    const size_t with = text.rfind("T = ");
    if (with != text.npos) text = text.substr(with + 4, text.find_first_of(";]", with) - with - 4);
    throw NoneError("There is no " + std::string(text));
}

Object::Object() : instanceId(--lastInstanceId) {
    auto& slots = Slots();
    if (spareSlots.empty()) {
        slot = uint32_t(slots.size());
        slots.push_back({this, 1});
    } else {
        slot = spareSlots.back();
        spareSlots.pop_back();
        slots[slot].object = this;
    }
}

void Object::Kill() {
    if (!alive) return;
    alive = false;
    Slots()[slot].object = nullptr;
    ++Slots()[slot].generation;
    spareSlots.push_back(slot);
    killed.push_back(this);
}

void Object::FreeKilled() {
    for (size_t i = 0; i < killed.size(); ++i) {   // a destructor may kill more
        killed[i]->freed = true;
        if (killed[i]->pins == 0) delete killed[i];
    }
    killed.clear();
}

int Object::LivingCount() { return int(Slots().size() - 1 - spareSlots.size()); }

Pin::~Pin() {
    if (object && --object->pins == 0 && object->freed) delete object;
}
