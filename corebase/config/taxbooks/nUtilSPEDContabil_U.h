#pragma once
#include "nUtilCache_U.h"

namespace nUtilSPEDContabil_U {

enum TTipoEscrituracao { teAmbos = 0, teCentralizada = 1, teDescentralizada = 2 };

#define N_OPCAOSPEDCTBDET(COLUNA) \
    COLUNA(int64_t, CodigoEstab) \
    COLUNA(QString, FormaEscrituracao) \
    COLUNA(TDateTime, DataIniGer) \
    COLUNA(TDateTime, DataFimGer) \
    COLUNA(bool, UtilizaCadParticip) \
    COLUNA(bool, UtilizaRegDuplic) \
    COLUNA(bool, UtilizaCentCusto) \
    COLUNA(bool, UtilizaRelPlanoRef) \
    COLUNA(int, EntManuPlanoRef) \
    COLUNA(int64_t, CodigoPlanoRefer) \
    COLUNA(int64_t, ContadorRespSPED) \
    COLUNA(int64_t, SocioRespSPED) \
    COLUNA(QString, ListaRelatorioGer) \
    COLUNA(int, NumOrdEscritDiaGer) \
    COLUNA(QString, NaturEscritDiaGer) \
    COLUNA(int, NumOrdEscritDiaRes) \
    COLUNA(QString, NaturEscritDiaRes) \
    COLUNA(int, NumOrdEscritDiaAux) \
    COLUNA(QString, NaturEscritDiaAux) \
    COLUNA(int, NumOrdEscritBalDia) \
    COLUNA(QString, NaturEscritBalDia) \
    COLUNA(int, NumOrdEscritSCP) \
    COLUNA(QString, NaturEscritSCP) \
    COLUNA(bool, BloquearLcto) \
    COLUNA(TDateTime, DataHoraGer) \
    COLUNA(int64_t, CodigoUsuario) \
    COLUNA(int, PeriodoDemonstr) \
    COLUNA(int, HouveMudancaPlanoConta) \
    COLUNA(int, FormaGeracaoDRE) \
    COLUNA(int, FormaGeracaoPlanoConta)

/// How an establishment keeps its books.
struct TOpcaoSPEDDetRec {
    N_RECORD(N_OPCAOSPEDCTBDET)
};
#undef N_OPCAOSPEDCTBDET

struct TOpcaoSPEDDet : TOpcaoSPEDDetRec {
    int64_t CodigoEmpresa = 0;
    TDateTime DataOpcao;
};

/// An ECD option with its establishments.
struct TOpcaoSPED {
    int64_t CodigoEmpresa = 0;
    TDateTime DataOpcao;
    int TipoEscrituracao = 0;
    std::vector<TOpcaoSPEDDet> LstOpcaoSPEDDet;

    void Add(const TOpcaoSPEDDetRec &detalhe) { LstOpcaoSPEDDet.push_back({detalhe, CodigoEmpresa, DataOpcao}); }
    /// The establishment keeps its HouveMudancaPlanoConta, FormaGeracaoDRE and FormaGeracaoPlanoConta.
    void Update(TOpcaoSPEDDetRec detalhe);
    void Delete(int64_t codigoEstab);
    void Clear() { LstOpcaoSPEDDet.clear(); }
    /// The position of an establishment, or -1.
    int GetItem(int64_t codigoEstab) const;
    /// Nothing when it has none. It holds until the list changes.
    TOpcaoSPEDDet *GetItemDet(int64_t codigoEstab);
};

/// Whether a company keeps the digital books (ECD) on a day. An option is never left.
class TnUtilSPEDContabil {
public:
    int64_t CodigoEmpresa = 0;
    TDateTime DataFinal;
    TTipoEscrituracao TipoEscrituracao = teAmbos; ///< only options of this kind count

    bool EhOptanteSPEDContabil();
    bool GetEhOpSPEDCtb() { return EhOptanteSPEDContabil(); }
    /// The option that the last question found; company, date and kind are -1 when it found none.
    TOpcaoSPED &DadosOpcao() { return dados; }

    /// The next question reads again.
    void LimparChaveOld();

private:
    void Procurar();

    nUtilCache_U::TnDadosChave<int64_t> opcoes{
        "select DATAOPCAO, TIPOESCRITURACAO from OPCAOSPEDCTB where CODIGOEMPRESA = :EMPRESA order by DATAOPCAO"};
    nUtilCache_U::TnDadosChave<int64_t> detalhes{
        "select * from OPCAOSPEDCTBDET where CODIGOEMPRESA = :EMPRESA order by DATAOPCAO, CODIGOESTAB"};
    std::optional<std::tuple<int64_t, TDateTime, TTipoEscrituracao>> respondida;
    bool optante = false;
    TOpcaoSPED dados;
    TnAoGravarTabela aoGravar{{"OPCAOSPEDCTB"}, [this] { LimparChaveOld(); }};
};

TnUtilSPEDContabil &ControleSPEDContabil();

/// The synthetic accounts of a company that are defined as being of one nature.
class TnContasPorNatureza {
public:
    TnContasPorNatureza(int64_t codigoEmpresa, int natureza) : empresa(codigoEmpresa), natureza(natureza) {}
    /// Whether the classification, or one above it, is among them.
    bool TemClassifAncestral(QString classificacao);

private:
    int64_t empresa, natureza;
    nUtilCache_U::TnDadosChave<int64_t, int64_t> contas{
        "select P.CLASSIFCONTA from PLANOESPEC P join DEFPLANOESPEC D on D.CODIGOEMPRESA = P.CODIGOEMPRESA and D.CONTACTB = P.CONTACTB "
        "where D.CODIGOEMPRESA = :EMPRESA and P.TIPOCONTA = 1 and D.TIPOCONTA = :NATUREZA"};
};

}
