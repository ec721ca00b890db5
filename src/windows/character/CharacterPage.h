#pragma once

// Whom the character window and its preview show.
enum class CharacterPage
{
    Character = 0,
    Pet = 1,
    Transient = 2,  // the window never opens on it
};
