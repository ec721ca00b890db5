#include "engine/fx/FXRef.h"

#include "engine/fx/J8FXManager.h"

FXRef::FXRef(const CJ8FXBundle* bundle) : m_handle(bundle ? bundle->GetHandle() : kNoEffect) {}

CJ8FXBundle* FXRef::Get() const
{
    return m_handle != kNoEffect && g_pFXManager ? g_pFXManager->GetFX(m_handle) : nullptr;
}

void FXRef::Stop(bool immediate)
{
    if (CJ8FXBundle* bundle = Get())
        bundle->Stop(immediate);
    m_handle = kNoEffect;
}
