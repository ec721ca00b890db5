/*
 * Keeps the homing shots and drops each one whose Update returns false.
 */
#include "world/flight/HomingShotList.h"

CHomingShotList::CHomingShotList()
{
    g_pHomingShotList = this;
}

CHomingShotList::~CHomingShotList()
{
    g_pHomingShotList = nullptr;
}

void CHomingShotList::Add(int attackerSid, const Vector3& start, int targetSid,
                          std::optional<uint8_t> hitNumber, int32_t flightEffect, int32_t hitEffect,
                          float speed)
{
    m_shots.emplace_back(attackerSid, start, targetSid, hitNumber, flightEffect, hitEffect, speed);
}

void CHomingShotList::Tick()
{
    // Erasing a shot also stops its effect, through its destructor. A list keeps the iterator
    // valid should Add be called during Update.
    for (auto shot = m_shots.begin(); shot != m_shots.end();)
        shot = shot->Update() ? std::next(shot) : m_shots.erase(shot);
}
