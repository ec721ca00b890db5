#pragma once

class CJ8UIBase;

// Opens the window beside the bag, which is opened too if need be.
void OpenWithBag(CJ8UIBase& window);

// For a window that is opening: closes the others, but leaves the bag as it is.
void CloseAllButBag(const CJ8UIBase& window);
