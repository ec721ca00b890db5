#pragma once

class CJ8UIBase;

// Opens the window beside the bag, which is opened too if need be.
void OpenWithBag(CJ8UIBase& window);
// In the middle of a small screen it would cover a column of the open bag, out of which it is filled.
void KeepOffBag(CJ8UIBase& window);
