#pragma once

// The messenger's connection.
class CIrcClient
{
public:
    void Close();
};
