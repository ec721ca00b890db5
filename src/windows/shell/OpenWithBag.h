#pragma once

class CJ8UIBase;

// Opens the window beside the bag, which is opened too if need be.
void OpenWithBag(CJ8UIBase& window);
