#pragma once

#include "base/Unbuilt.h"

// Guild names and emblems, kept between runs.
class CMunpaDataMgr
{
public:
    void SaveToFile() { UNBUILT(); }
};
