/*
 * Gives each object a slot whose generation tells a Ref whether its object still lives. Kill
 * empties the slot and queues the object; FreeKilled deletes it later, or leaves that to the last
 * Pin.
 */
#include "engine/core/Object.hpp"
#include <string>
#include <string_view>

// Never destroyed: objects may end with the program.
static std::vector<uint32_t>& spareSlots = *new std::vector<uint32_t>;
static std::vector<Object*>& killed = *new std::vector<Object*>;
// Slot 0 is firstSlot, so both begin at 1.
static uint32_t slotCount = 1, slotSpace = 1;
static int lastInstanceId = 0;

void ThrowNone(const char* where) {
    // "T* Ref<T>::operator->() const [with T = KivLabel]"
    std::string_view text = where;
    const size_t with = text.rfind("T = ");
    if (with != text.npos) text = text.substr(with + 4, text.find_first_of(";]", with) - with - 4);
    throw NoneError("There is no " + std::string(text));
}

Object::Object() : instanceId(--lastInstanceId) {
    if (spareSlots.empty()) {
        if (slotCount == slotSpace) {
            Slot* larger = new Slot[slotSpace *= 2];
            std::copy(slots, slots + slotCount, larger);
            // The first table is a static member, not from the heap.
            if (slots != &firstSlot) delete[] slots;
            slots = larger;
        }
        slot = slotCount++;
        slots[slot] = {this, 1};
    } else {
        slot = spareSlots.back();
        spareSlots.pop_back();
        slots[slot].object = this;
    }
}

void Object::Kill() {
    if (!alive) return;
    alive = false;
    slots[slot].object = nullptr;
    // A Ref made at generation 1 no longer matches 2, even when a new object moves into the slot.
    ++slots[slot].generation;
    spareSlots.push_back(slot);
    killed.push_back(this);
}

void Object::FreeKilled(size_t from) {
    // An index, since the growing vector may move its elements.
    for (size_t i = from; i < killed.size(); ++i) {   // a destructor may kill more
        killed[i]->freed = true;
        if (killed[i]->pins == 0) delete killed[i];
    }
    killed.resize(from);
}

size_t Object::KilledCount() { return killed.size(); }

// Slot 0 holds no object and is taken off.
int Object::LivingCount() { return int(slotCount - 1 - spareSlots.size()); }

Pin::~Pin() {
    if (object && --object->pins == 0 && object->freed) delete object;
}
