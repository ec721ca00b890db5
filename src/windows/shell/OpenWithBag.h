#pragma once

class CJ8UIBase;

// Opens the window beside the bag, which is opened too if need be.
void OpenWithBag(CJ8UIBase& window);
// Puts a window beside the open bag if it covers that, and otherwise leaves it where it is.
void KeepOffBag(CJ8UIBase& window);
