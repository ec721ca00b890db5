// What is made of items.

#include "sandbox/server/Script.h"

namespace stand_in
{

Script CraftingScript()
{
    return {.answers = {{kCrafting, Unscripted}, {kItemChange, Unscripted}, {kSecondItemChange, Unscripted}}};
}

}  // namespace stand_in
