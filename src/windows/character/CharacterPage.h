#pragma once

// Whom the character window and its preview show.
enum class CharacterPage
{
    Character = 0,
    Pet = 1,
};
