#pragma once

#include <cstdint>

class CJ8FXBundle;

// Remembers an effect of the effect manager without owning it. It reads as empty once the effect is gone:
//
//     m_aura = g_pFXManager->TriggerFX(kAura, position);
//     if (CJ8FXBundle* aura = m_aura.Get())
//         aura->SetPosition(position);
class FXRef
{
public:
    FXRef(const CJ8FXBundle* bundle = nullptr);

    CJ8FXBundle* Get() const;
    explicit operator bool() const { return Get() != nullptr; }

    // Stops the effect, if it is still there, and forgets it.
    void Stop(bool immediate = false);

private:
    int32_t m_handle;
};
