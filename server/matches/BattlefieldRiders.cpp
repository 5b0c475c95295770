// Some troops carry another. Nobody can reach the rider, who shoots from up there and falls with its mount.
#include "definitions/TeamFighterDef.hpp"
#include "server/matches/Battlefield.hpp"

void Battlefield::Mount(const MatchUnit& mount, const MatchEffect& carry) {
    const auto def = KivDefinition::LookupDefinition<TeamFighterDef>(int(carry.troop));
    MatchUnit* rider = def ? Summon(def, mount.level, mount.team, mount.position) : nullptr;
    if (!rider) return;
    rider->mountId = mount.id;
    rider->seat = {carry.distance, carry.height};
}

void Battlefield::Ride(MatchUnit& rider) {
    const MatchUnit* mount = Find(rider.mountId);
    if (!mount) return Kill(rider);
    rider.position = rider.destination = mount->position;
    if (rider.busy > 0) return;
    rider.facing = mount->facing;
    MatchUnit* enemy =
        mount->Changes().Holds() ? nullptr : Nearest(rider, rider.Get(Attrib::AutoAttackRange));
    if (!enemy || !Attack(rider, *enemy)) Show(rider, eRiridArivationType::Idle);
}
