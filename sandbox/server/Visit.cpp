#include "sandbox/server/Visit.h"

namespace stand_in
{

Visit::Visit(Server& host, Session& peer)
    : server(host), session(peer), character(host.CharacterOf(peer)), scene(peer.scene)
{}

uint16_t Visit::Sid() const
{
    return session.GetRole() == Role::Game ? 7 : 8;
}

uint16_t Visit::PetSid() const
{
    constexpr uint16_t kFirstPet = 2500;
    return kFirstPet + Sid();
}

void Visit::After(double seconds, std::function<void(Visit&)> action) const
{
    server.After(seconds, session,
                 [&host = server, &peer = session, number = session.sceneNumber, action = std::move(action)] {
                     if (peer.sceneNumber != number || !host.account.Find(peer.characterId))
                         return;
                     Visit visit(host, peer);
                     action(visit);
                 });
}

}  // namespace stand_in
