#pragma once

#include "ui/UIPtr.h"
#include "ui/UITypes.h"

// A new control of a type that layouts may hold; null for any other number.
UIPtr<CJ8UIBase> CreateControl(UIType type);
