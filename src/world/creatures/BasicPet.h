#pragma once

#include "world/creatures/Pet.h"

// A pet that does only what the server reports. It has neither plate nor mind, and never walks.
class CBasicPet : public CPet
{};
