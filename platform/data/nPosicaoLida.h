#pragma once

class TnClientDataSet;

/// The position whose row TnClientDataSet::NaPosicao() shows at this moment; -1 when there is none. What has to be read for it can be
/// read for the next ones too.
int PosicaoLida(const TnClientDataSet &dados);
