/*
 * Defines the word filter's loader, which only runs UNBUILT.
 */
#include "windows/chat/WordFilter.h"

#include "base/Unbuilt.h"

void CWordFilter::LoadFromResource()
{
    UNBUILT();
}
