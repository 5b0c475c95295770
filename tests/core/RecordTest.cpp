/*
 * Looks at a class through its type description: finding fields by name, writing a private one and
 * filling a list whose entries are pointers.
 */
#include "engine/core/Record.hpp"
#include <doctest/doctest.h>

// No is the third name but has the value 5, so mixing up position and value would show.
enum class eVote { Abstain = 0, Yes = 1, No = 5 };
KV_ENUM(eVote, Abstain, Yes, No)

struct Ballot {
    int id = 7;
};
KV_RECORD(Ballot, void, id)

class SignedBallot : public Ballot {
    std::string name;
    std::vector<Ptr<Ballot>> earlier;
    eVote vote = eVote::Yes;
    uint64_t mask = 0;

public:
    eVote Vote() const { return vote; }
};
KV_RECORD(SignedBallot, Ballot, name, earlier, (mask, NotSaved, Hidden), vote)

TEST_CASE("a record line lists the fields of a class, private ones and those of its base included") {
    const TypeInfo& type = *TypeInfo::Find("SignedBallot");
    CHECK(type.IsA(TypeOf<Ballot>()));
    // The four are the class's own; id is found through the base and is the very Field object of
    // Ballot.
    REQUIRE(type.fields.size() == 4);
    CHECK(type.FindField("id") == &TypeOf<Ballot>().fields[0]);
    CHECK(type.FindField("mask")->Has(NotSaved));
    CHECK(type.FindField("mask")->Has(Hidden));
    CHECK_FALSE(type.FindField("vote")->Has(NotSaved));

    SignedBallot ballot;
    // The enum has int beneath it, so the 5 of No can be written through an int pointer, past the
    // private access.
    const Field& vote = *type.FindField("vote");
    *static_cast<int*>(vote.In(&ballot)) = int(*vote.type().ValueOf("No"));
    CHECK(ballot.Vote() == eVote::No);
    CHECK(NameOf(ballot.Vote()) == "No");
    CHECK(NameOf(eVote(4)).empty());

    const Field& list = *type.FindField("earlier");
    const TypeInfo& listType = list.type();
    listType.list->resize(list.In(&ballot), 1);
    void* entry = listType.list->at(list.In(&ballot), 0);
    const TypeInfo& entryType = listType.element();
    // The entry gets a Ballot made from the type description alone; its constructor has run, as
    // the id of 7 shows.
    entryType.ptr->set(entry, entryType.element().MakeShared());
    CHECK(static_cast<Ballot*>(entryType.ptr->get(entry))->id == 7);
}
