/*
 * Looks the effect up by its handle on each use, so no pointer is kept that could outlive it.
 */
#include "engine/fx/FXRef.h"

#include "engine/fx/J8FXManager.h"

FXRef::FXRef(const CJ8FXBundle* bundle) : m_handle(bundle ? bundle->GetHandle() : kNoEffect) {}

CJ8FXBundle* FXRef::Get() const
{
    return m_handle != kNoEffect && g_pFXManager ? g_pFXManager->GetFX(m_handle) : nullptr;
}

void FXRef::Stop(bool immediate)
{
    if (g_pFXManager)
        g_pFXManager->StopFX(m_handle, immediate);
    m_handle = kNoEffect;
}
