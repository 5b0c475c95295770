/*
 * Checks helpers for lists, pooled lists, callbacks, events and boxes, above all where they meet
 * empty input or something that changes during a call. Each case builds its own data; only the
 * list pool keeps something between blocks, and its case depends on that.
 */
#include "core/BoundsExtensions.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/Event.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/ListPool.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Record.hpp"
#include <doctest/doctest.h>

TEST_CASE("reading a list never runs off its ends") {
    const std::vector<int> tens{10, 20, 30}, none;
    struct Case {
        int index, clamped, orDefault;
        bool inside;
    };
    // The valid indexes are 0 to 2. Clamping turns -5 into 0 and 3 into 2, while the other lookup
    // answers -1 for both.
    const Case cases[] = {{-5, 10, -1, false}, {0, 10, 10, true}, {2, 30, 30, true}, {3, 30, -1, false}};
    for (const Case& c : cases) {
        CAPTURE(c.index);
        CHECK(GetValueClampedAt(tens, c.index) == c.clamped);
        CHECK(GetValueOrDefaultAt(tens, c.index, -1) == c.orDefault);
        CHECK(InBounds(tens, c.index) == c.inside);
    }
    // An empty list has no nearest element, so the default value of the type comes back.
    CHECK(GetValueClampedAt(none, 0) == 0);
    CHECK(ClampedElement(none, 0) == 0);
    CHECK(RandElement(none) == 0);
    CHECK(RandElement(std::vector{7}) == 7);

    std::vector<std::string> queue{"a", "b"};
    CHECK(Dequeue(queue) == "a");
    CHECK(Dequeue(queue) == "b");
    // Taking from an empty queue gives an empty text and doesn't throw.
    CHECK(Dequeue(queue) == "");

    std::vector<int> cards(50);
    for (int i = 0; i < 50; ++i) cards[size_t(i)] = i;
    auto shuffled = cards;
    Shuffle(shuffled);
    // That 50 cards keep their order by chance is practically impossible. Sorting then proves that
    // none was lost or doubled.
    CHECK(shuffled != cards);
    std::sort(shuffled.begin(), shuffled.end());
    CHECK(shuffled == cards);
}

TEST_CASE("pooled lists keep their room and are lent again") {
    const int* first;
    {
        auto a = ListPool::Get<int>(8), b = ListPool::Get<int>(4);
        // Five values fit in the 8 reserved, so the list doesn't reallocate and the address stays
        // valid for the comparison below.
        a.assign({1, 2, 3, 4, 5});
        first = a.data();
        // If the emptied a were given back as well, one buffer could be lent to two users.
        const auto moved = std::move(a);   // goes back once, at the end of the block
        CHECK(moved.size() == 5);
        b.clear();
    }
    auto a = ListPool::Get<int>(2), b = ListPool::Get<int>(2);
    CHECK(a.empty());
    // Which of the two returned lists comes first is left open, so either may hold the old buffer.
    CHECK((a.data() == first || b.data() == first));
    CHECK(std::max(a.capacity(), b.capacity()) == 8);
}

TEST_CASE("optional callbacks") {
    std::function<int(int)> twice;
    CHECK(SafeInvoke(twice, 4) == 0);
    twice = [&](int v) {
        // This destroys the function while it runs, so SafeInvoke must call something that
        // outlives twice.
        twice = nullptr;   // a callback may end what it came from
        return v * 2;
    };
    CHECK(SafeInvoke(twice, 4) == 8);

    int calls = 0;
    // The result is an empty text on purpose: it must count as remembered, too.
    auto once = Memoize([&] { return ++calls, std::string(); });
    once();
    once();
    CHECK(calls == 1);
    auto squares = Memoize<int>([&](int v) { return ++calls, v * v; });
    // 9 + 9 + 16 = 34. The second 3 comes from memory, so only two calls join the one above.
    CHECK(squares(3) + squares(3) + squares(4) == 34);
    CHECK(calls == 3);
}

// The weights show who was called: 1 for Hear, 100 for HearOnce.
struct Listener : Object {
    int heard = 0;
    Event<int>* event = nullptr;
    void Hear(int value) { heard += value; }
    void HearOnce(int value) {
        heard += value * 100;
        event->Remove(this, &Listener::HearOnce);
    }
    void Fail(int) { throw std::runtime_error("on purpose"); }
};
KV_RECORD(Listener, Object)

TEST_CASE("an event reaches those who listen and still exist") {
    Event<int> event;
    Listener &a = *NewObject<Listener>(), &b = *NewObject<Listener>();
    a.event = &event;
    // Fail is first in line, so its exception must not keep the others from hearing.
    event.Add(&a, &Listener::Fail);
    event.Add(&a, &Listener::HearOnce);
    event.Add(&a, &Listener::Hear);
    event.Add(&b, &Listener::Hear);
    CHECK(event.HasHandler(&b, &Listener::Hear));
    event(1);
    event(1);
    // The first event adds 100 + 1, the second only 1. HearOnce removes itself in the middle of a
    // call without making Hear miss its turn.
    CHECK(a.heard == 102);
    event.Remove(&a, &Listener::Hear);
    CHECK_FALSE(event.HasHandler(&a, &Listener::Hear));
    // A killed listener hears nothing more although it never unsubscribed. Its memory stays until
    // FreeKilled, so b can still be read below.
    b.Kill();
    event(1);
    CHECK(a.heard == 102);
    CHECK(b.heard == 2);
    a.Kill();
    Object::FreeKilled();
}

TEST_CASE("boxes and points") {
    // Centre and half sizes: x runs from 0 to 2 and y from -2 to 2.
    const Bounds box{{1, 0, 0}, {1, 2, 3}};
    CHECK(Contains2D(box, {0, -2, 99}));   // the lower left corner belongs to it, the upper right does not
    CHECK_FALSE(Contains2D(box, {2, 0, 0}));
    // With false the corners are relative to the centre.
    CHECK(GetCorners(box, false)[1] == Vec3(-1, -2, 3));
    // Padding is the total per axis, so 2 adds 1 on each side.
    CHECK(AddPadding(box, {2, 0, 0}).extents == Vec3(2, 2, 3));
    CHECK(glm::distance(MidPointRandOffset({0, 0}, {2, 0}, 1, 90), Vec2(1, 1)) < 1e-6f);
    // Starts at 17 and multiplies by 31 per value: 17 * 31 * 31 = 16337, and once more 506447.
    // Zeros therefore still change the hash.
    CHECK(KivUtils::CombineHashCodes(0, 0) == 16337);
    CHECK(KivUtils::CombineHashCodes(0, 0, 0) == 506447);
}
