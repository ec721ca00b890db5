#pragma once

#include "world/flight/BoomObject.h"

#include <map>

// The fireworks in the air. The server only starts them.
class CBoomObjectMgr
{
public:
    CBoomObjectMgr();
    CBoomObjectMgr(const CBoomObjectMgr&) = delete;
    CBoomObjectMgr& operator=(const CBoomObjectMgr&) = delete;
    ~CBoomObjectMgr();

    // Takes one that has been launched. Beyond 9999 at a time, it is dropped.
    void Add(std::unique_ptr<CBoomObject> object);
    void Tick();
    void Render();
    size_t GetCount() const { return m_objects.size(); }

private:
    std::map<int, std::unique_ptr<CBoomObject>> m_objects;  // by a random key
};

inline CBoomObjectMgr* g_pBoomObjectMgr = nullptr;
