#pragma once

#include "ui/QuestionWnd.h"

class CJ8UIString;

// Offers the officials of a guild to rent a storehouse. The greater the guild, the higher the price.
class CUIMunpaInvenRental : public QuestionWnd
{
public:
    // Shows the window, or says why the player may not rent.
    void Open();

    bool Load(LoadContext& file) override;

private:
    void Rent();

    CJ8UIString* m_guild = nullptr;
    CJ8UIString* m_grade = nullptr;
    CJ8UIString* m_cost = nullptr;
    int64_t m_price = 0;
};
