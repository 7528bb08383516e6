#pragma once

/// Enters the control modules of fiscal keying, for those who find them by their class names. A plug-in calls it beside
/// pacote.Incluir("corebase_fiscal").
void RegistrarControlesFiscais();
