/*
 * A screen panel that is given one character's data and then draws and updates itself through the
 * hooks of CJ8UIBase. SetCharacter and SetSelected change what it shows, and ShowsCountdown lets
 * the owner ask about its state.
 */
#pragma once

#include "procedures/select/CharacterList.h"
#include "ui/J8UIBase.h"

class CJ8Chr;
class CJ8UIImage;
class CJ8UIString;
struct HouseTableRow;

// The panel of one listed character, with its house and the countdown of a pending deletion.
class CUICharSelectName : public CJ8UIBase
{
public:
    CUICharSelectName();
    // Defined out of line, because unique_ptr can only destroy a CJ8Chr where that type is
    // complete, and here it is just declared.
    ~CUICharSelectName() override;

    void Release() override;
    bool Load(LoadContext& file) override;
    void Tick() override;
    void Render() override;

    void SetCharacter(const CharSelectInfo& character);
    void SetSelected(bool selected);
    bool ShowsCountdown() const;

private:
    void ShowMinutesLeft();
    void SetHouse(const HouseTableRow* house);
    void ShowTaxMark(CharSelectInfo::TaxState state);
    void RenderHouse();

    // The control pointers start null and do not own by type, unlike m_pModel.
    CJ8UIImage* m_pBack = nullptr;
    CJ8UIImage* m_pSelected = nullptr;
    CJ8UIImage* m_pCancelDelete = nullptr;
    CJ8UIString* m_pTextName = nullptr;
    CJ8UIString* m_pTextLevel = nullptr;
    CJ8UIString* m_pTextClass = nullptr;
    CJ8UIString* m_pTextJob = nullptr;
    CJ8UIString* m_pTaxMark = nullptr;
    std::array<CJ8UIString*, 4> m_pLabels{};

    uint8_t m_bySlot = 0;
    int m_iDeleteMinutes = 0;
    float m_fMinuteTimer = 0;  // seconds left of the running minute
    std::unique_ptr<CJ8Chr> m_pModel;
};
