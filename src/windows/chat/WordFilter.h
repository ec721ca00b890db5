#pragma once

// Finds banned words in what players write.
class CWordFilter
{
public:
    void LoadFromResource();
};
