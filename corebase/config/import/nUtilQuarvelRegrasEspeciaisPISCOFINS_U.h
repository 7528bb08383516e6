#pragma once
#include "nUtilGetters_U.h"

namespace nUtilQuarvelRegrasEspeciaisPISCOFINS_U {

/// A rule of an entry has the credit and the account of expenses, one of an exit the debit and that of revenue.
struct TRecRegraEspecial {
    int64_t CODIGOCST = 0;
    double ALIQPIS = 0, ALIQCOFINS = 0;
    QString TIPOCREDITO, TIPODEBITO, CONTACTBEFDDES, CONTACTBEFDREC;
    bool PossuirRegra = false;
    QString CODIGONCM;
};

/// The rules for PIS and COFINS that the tax analysis made for single products. An establishment's rules are read once.
class TnUtilQuarvelRegrasEspeciaisPISCOFINS {
public:
    TnUtilQuarvelRegrasEspeciaisPISCOFINS() = default;
    TnUtilQuarvelRegrasEspeciaisPISCOFINS(int64_t empresa, int64_t estab) : CodigoEmpresa(empresa), CodigoEstab(estab) {}

    int64_t CodigoEmpresa = 0, CodigoEstab = 0, CodigoProduto = 0, CodigoPessoa = 0, CodigoCFOP = 0;
    TDateTime DataVigencia;
    void LimparDadosCache() { carregada.reset(); }

    /// The rule for the person, else that for everybody.
    TRecRegraEspecial DadosRegrasEspeciais();
    TRecRegraEspecial GetDadosRegrasEspeciais() { return DadosRegrasEspeciais(); }

private:
    /// One version of the rule with this sequence.
    struct TnVersao {
        int64_t Seq, Pessoa; ///< 0 is everybody
        TDateTime De, Ate;   ///< none: still open
        TRecRegraEspecial Regra;
    };
    void VerificarCarregarDados();
    void Ler(const char *lado, const char *colunas);
    const TRecRegraEspecial *EmVigor(const std::vector<TnVersao> &versoes, int64_t pessoa) const;

    std::optional<std::pair<int64_t, int64_t>> carregada;
    nUtilGetters_U::TnPorCodigos<2, std::vector<TnVersao>> regras; ///< by product and CFOP; the latest version of each sequence first
    TnAoGravarTabela aoGravar{{"AUDITORREGRAPISCOFINS"}, [this] { LimparDadosCache(); }};
};

TnUtilQuarvelRegrasEspeciaisPISCOFINS &ControleRegrasEspeciaisPISCOFINS();
void ControleRegrasEspeciaisPISCOFINSDestroy();

}
