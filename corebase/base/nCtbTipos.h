#pragma once
#include <QStringList>

/// What the accounting modules share.
namespace nCtbTipos {

enum TTipoEmpresa { teControladora, teControlada };
enum TTipoAgrupamento { taNenhuma, taDiario, taMensal };
enum TModeloBalanco { mbPadrao, mbDuasColunas };
enum TEventosSocietarios {
    esNaoSeAplica,
    esAquisicao,
    esAlienacao,
    esFusao,
    esCisaoParcial,
    esCisaoTotal,
    esIncorporacao,
    esExtincao,
    esConstituicao
};
/// Block K, the consolidation, of the digital bookkeeping file.
enum TRegistroECD { ecdK030, ecdK100, ecdK110, ecdK115, ecdK200, ecdK210, ecdK300, ecdK310, ecdK315 };
/// The rate that an account is converted at: its TIPOCOTACAO.
enum TTipoCotacaoConta { tccNenhuma = 1, tccCompra = 2, tccVenda = 3 };
enum TTipoDemonstracao : uint8_t { tdDRE = 1, tdDFCD = 2, tdDFCI = 3 };

/// Both are empty for a number that is no kind of statement.
struct TTipoDemonstracaoHelper {
    static QString Descricao(TTipoDemonstracao tipo)
    {
        return QStringList{"Demonstrativo de Resultados do Exercicío", "Demonstrativo de Fluxo de Caixa Direto",
                           "Demonstrativo de Fluxo de Caixa Indireto"}
            .value(tipo - 1);
    }
    static QString Siglas(TTipoDemonstracao tipo) { return QStringList{"DRE", "DFCD", "DFCI"}.value(tipo - 1); }
};

}
