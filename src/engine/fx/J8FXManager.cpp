#include "engine/fx/J8FXManager.h"

#include "base/Unbuilt.h"

void CJ8FXManager::Tick()
{
    UNBUILT();
}
