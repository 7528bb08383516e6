// The posting process: single-sided rows become double entries.
#include "nDPContabiliza_U.h"
#include "nTransacao.h"
#include "nUtil.h"

using namespace nDMLctoCtb_U;
using namespace nRegistrosLcto;

namespace nDPContabiliza_U {
namespace {

using TnMarca = TnClientDataSet::TBookmark;

/// Rows that can be paired: company, origin, history, cents and, where it counts, the establishment.
struct TnChavePar {
    int64_t Empresa, Historico, Centavos, Estab;
    QString Origem;
    bool operator==(const TnChavePar &) const = default;
};
size_t qHash(const TnChavePar &chave, size_t semente)
{
    return qHashMulti(semente, chave.Empresa, chave.Historico, chave.Centavos, chave.Estab, chave.Origem);
}

/// Rows that were kept. Only one that is alone can be a partner, so the others are just counted.
struct TnCandidatas {
    int Quantas = 0;
    TnMarca Marca = 0;
    int64_t Seq = 0, Conta = 0; ///< the account of a single-sided row
    QString Complemento;

    void Add(TnMarca marca, const TMapLctoCtb &linha)
    {
        if (Quantas++ == 0)
            *this = {1, marca, linha.Seq.AsInteger(), linha.ContaCtbDeb.AsInteger() + linha.ContaCtbCred.AsInteger(),
                     linha.ComplHist.AsString()};
    }
    /// The bars that part a complement count only where the later row has some. An account isn't its own partner.
    bool Serve(const QString &complemento, int64_t conta) const
    {
        return Quantas == 1 && (conta == 0 || conta != Conta)
            && !complemento.compare(complemento.contains('|') ? Complemento : QString(Complemento).remove('|'), Qt::CaseInsensitive);
    }
};
struct TnGrupo {
    TnCandidatas Todas, SemDebito, SemCredito;
};

struct TnPar {
    TnMarca Fica, Sai;
    int Lado; ///< that the absorbed row brings; 0 when it has no account
    Variant Conta, Fixa;
};

struct TnPlanoPares {
    std::vector<TnPar> Pares;
    std::map<nDMLctoGer_U::TnGerenciais::TnChave, int64_t> NovaSeq; ///< of the splits of absorbed rows
};

TnPlanoPares Parear(TnClientDataSet &linhas, const TMapLctoCtb &lcto, bool porEstab)
{
    TnPlanoPares plano;
    QHash<TnChavePar, TnGrupo> grupos;
    QHash<std::pair<int64_t, QString>, QSet<int64_t>> contas; ///< of each company and origin
    grupos.reserve(linhas.RecordCount());
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        TnGrupo &grupo = grupos[{lcto.CodigoEmpresa.AsInteger(), lcto.CodigoHistCtb.AsInteger(), Round(lcto.ValorLctoCtb.AsFloat() * 100),
                                 porEstab ? lcto.CodigoEstab.AsInteger() : 0, lcto.ChaveOrigem.AsString()}];
        const bool debito = lcto.ContaCtbDeb.AsInteger() != 0, credito = lcto.ContaCtbCred.AsInteger() != 0;
        for (const int lado : {ldDebito, ldCredito})
            if (const int64_t conta = lcto.Conta(lado).AsInteger(); conta != 0)
                contas[{lcto.CodigoEmpresa.AsInteger(), lcto.ChaveOrigem.AsString()}] << conta;
        TnCandidatas &candidatas = debito ? grupo.SemDebito : credito ? grupo.SemCredito : grupo.Todas;
        if (!(debito && credito)
            && candidatas.Serve(lcto.ComplHist.AsString(), lcto.ContaCtbDeb.AsInteger() + lcto.ContaCtbCred.AsInteger())) {
            const int lado = debito - credito;
            plano.Pares.push_back(
                {candidatas.Marca, linhas.GetBookmark(), lado, lcto.Conta(lado).AsVariant(), lcto.ContaFixa(lado).AsVariant()});
            plano.NovaSeq[lcto.Chave()] = candidatas.Seq;
            if (lado != 0)
                candidatas = {}; // it has that side now
            continue;
        }
        grupo.Todas.Add(linhas.GetBookmark(), lcto);
        if (!debito)
            grupo.SemDebito.Add(linhas.GetBookmark(), lcto);
        if (!credito)
            grupo.SemCredito.Add(linhas.GetBookmark(), lcto);
    }
    // An account that met nobody but itself comes from a wrong posting table, which the write then refuses. Beside others it may have
    // been settled at once, such as that of a supplier who is paid on sight.
    for (auto grupo = grupos.cbegin(); grupo != grupos.cend(); ++grupo)
        if (const auto &[todas, semDebito, semCredito] = *grupo; semDebito.Quantas == 1 && semDebito.Conta != 0
            && semDebito.Conta == semCredito.Conta && semCredito.Serve(semDebito.Complemento, 0)
            && contas[{grupo.key().Empresa, grupo.key().Origem}].size() == 1)
            plano.Pares.push_back({semCredito.Marca, semDebito.Marca, -1, semDebito.Conta, {}});
    return plano;
}

void JuntarLinhas(TnClientDataSet &linhas, const std::vector<TnPar> &pares)
{
    const TMapLctoCtb &lcto = linhas.PegarMapper<TMapLctoCtb>();
    for (const TnPar &par : pares) {
        if (par.Lado != 0 && linhas.GotoBookmark(par.Fica)) {
            TnEdicao edicao(linhas);
            lcto.Conta(par.Lado) = par.Conta;
            lcto.ContaFixa(par.Lado) = par.Fixa;
            edicao.Post();
        }
        if (linhas.GotoBookmark(par.Sai))
            linhas.Delete();
    }
}

void MoverGerenciais(TnClientDataSet &linhas, const TnPlanoPares &plano)
{
    auto &gerencial = linhas.PegarMapper<nDMLctoGer_U::TMapLctoGer>();
    for (linhas.First(); !linhas.Eof(); linhas.Next()) {
        const auto nova =
            plano.NovaSeq.find({gerencial.CodigoEmpresa.AsInteger(), gerencial.ChaveOrigem.AsString(), gerencial.Seq.AsInteger()});
        if (nova == plano.NovaSeq.end())
            continue;
        TnEdicao edicao(linhas);
        gerencial.Seq = nova->second;
        edicao.Post();
    }
}

}

void TnDPContabiliza::AgruparLcto()
{
    TnDMLctoCtb &modulo = DMLcto();
    auto &gerenciais = DMLctoGer();
    RemoverFiltrosCDS(modulo.nClientDataSet);
    RemoverFiltrosCDS(gerenciais.nClientDataSet);
    const nDMDigitacaoCtb::TnImportando importando(modulo), importandoGer(gerenciais);
    const TnPlanoPares plano = Parear(modulo.nClientDataSet, modulo.Lcto, ConsideraEstabAoAgrupar);
    modulo.nClientDataSet.First();
    JuntarLinhas(modulo.SemRegras(), plano.Pares);
    MoverGerenciais(gerenciais.SemRegras(), plano);
}

}
