/*
 * Loads the import set chosen for an establishment and keeps it until company or establishment
 * changes. Lookups first pass through VerificarCarregarDados, which reads the set's number, the
 * ICMS and IPI rows, whatever a derived class adds, and at last the row "Outros". Kinds with a
 * menu action raise when the set or that row is lacking; the others go on without it.
 */
#include "nUtilCFGImp_U.h"
#include "nAction.h"
#include "nUtilDB.h"
#include "nUtilRelacAnexoRS_U.h"

using namespace nUtilGetters_U;

namespace nUtilCFGImp_U {

namespace {

/// The tables of all kinds; each has some of these columns.
struct TMapCST : TnMapa {
    N_CAMPO(CST);
    N_CAMPO(TIPOTRIBUTCST);
    N_CAMPO(ICMSVALORENT);
    N_CAMPO(ICMSVALORSAI);
    N_CAMPO(ICMSVALORENTST);
    N_CAMPO(ICMSVALORSAIST);
    N_CAMPO(OPERACAOESTADUAL);
    N_CAMPO(OPEFISESTADUAL);
    N_CAMPO(OPERACAOINTERESTADUAL);
    N_CAMPO(OPEFISINTERESTADUAL);
    N_CAMPO(OPERACAOSTENTRADA);
    N_CAMPO(IPIVALOR);
    N_CAMPO(IPIVALORENT);
    N_CAMPO(IPIVALORSAI);
};

// Chooses by whether the column exists, not by its value: a null in the first column doesn't fall
// back to the second.
int64_t UmDos(const TnCampoMapa &um, const TnCampoMapa &outro) { return (um.Existe() ? um : outro).AsInteger(); }

// Makes "00" and "0" the same key; text that isn't a number becomes -1.
int64_t NumeroCST(const QString &cst)
{
    int64_t numero;
    return TryStrToInt(cst, numero) ? numero : -1;
}

nUtilRelacAnexoRS_U::TConfigAnexo Anexos(const TnUtilCFGImp &cfg, TDateTime data, int64_t cfop, int64_t produto)
{
    // Company and establishment must be set before the search, as the object otherwise keeps those
    // of an earlier caller.
    auto &anexos = nUtilRelacAnexoRS_U::ControleRelacAnexoRS();
    anexos.CodigoEmpresa = cfg.CodigoEmpresa;
    anexos.CodigoEstab = cfg.CodigoEstab;
    return anexos.BuscarConfig(data, cfop, produto);
}

}

// Select() reads tabelas, so tabelas must be initialized before outros, which depends on the
// declaration order in the class.
TnUtilCFGImp::TnUtilCFGImp(const TnTabelasImp &tabelas) : tabelas(tabelas), outros(Select("OUTROS")) {}

int64_t TnUtilCFGImp::AnexoVA(TDateTime data, int64_t cfop, int64_t produto) const { return Anexos(*this, data, cfop, produto).AnexoVa; }
int64_t TnUtilCFGImp::AnexoVB(TDateTime data, int64_t cfop, int64_t produto) const { return Anexos(*this, data, cfop, produto).AnexoVb; }

QString TnUtilCFGImp::Select(const char *sufixo) const
{
    return QString("select * from %1%2 where CODIGOEMPRESA = :EMPRESA and %3 = :SEQ").arg(tabelas.Prefixo, sufixo, tabelas.Seq);
}

int64_t TnUtilCFGImp::LerSeq() const
{
    return VarToIntDef(PegarValorCampo("CFGESTABFIS", tabelas.Escolha, DoEstab, {CodigoEmpresa, CodigoEstab}), Nenhum);
}

void TnUtilCFGImp::VerificarCarregarDados()
{
    const std::pair chave(CodigoEmpresa, CodigoEstab);
    if (carregada == chave)
        return;
    Limpar();
    outros.Close();
    // Asked once and kept, because the NF-e's override clears its CF-e flag on reading.
    const QString documento = Documento();
    const auto recusar = [&](const char *texto) { throw Exception(QString(texto).arg(documento, GetMenuAction(tabelas.Action))); };

    seq = LerSeq();
    if (tabelas.Action && seq == Nenhum)
        recusar("A tabela de configuração para importação da %1 não foi definida, acesse o menu \"%2\" para realizar a configuração.");
    CarregarCSTs();
    CarregarMais(seq);
    Carregar(outros, true, CodigoEmpresa, seq);
    if (tabelas.Action && outros.IsEmpty())
        recusar("A configuração da aba \"Outros\" na importação da %1 não foi definida, acesse o menu \"%2\"  e realize a configuração.");
    // Set only at the end: after a refusal the next question tries to load again, and raises
    // again, instead of answering from half a set.
    carregada = chave;
}

void TnUtilCFGImp::CarregarCSTs()
{
    icms.clear();
    for (const auto linhas = ExecutarSQL(Select("ICMS"), {CodigoEmpresa, seq}); !linhas->Eof(); linhas->Next()) {
        const TMapCST &l = linhas->PegarMapper<TMapCST>();
        icms.insert({l.CST.AsInteger(), l.TIPOTRIBUTCST.AsString()},
                    {l.ICMSVALORENT.AsInteger(), l.ICMSVALORSAI.AsInteger(), l.ICMSVALORENTST.AsString(), l.ICMSVALORSAIST.AsString(),
                     UmDos(l.OPERACAOESTADUAL, l.OPEFISESTADUAL), UmDos(l.OPERACAOINTERESTADUAL, l.OPEFISINTERESTADUAL),
                     l.OPERACAOSTENTRADA.AsInteger()});
    }
    // Emptied even for kinds without IPI, whose lookups then find nothing.
    ipi.clear();
    if (!tabelas.TemIPI)
        return;
    for (const auto linhas = ExecutarSQL(Select("IPI"), {CodigoEmpresa, seq}); !linhas->Eof(); linhas->Next()) {
        const TMapCST &l = linhas->PegarMapper<TMapCST>();
        // A table with the single column IPIVALOR gives the same value for entry and exit.
        ipi.emplace(l.CST.AsInteger(), TnCstIPI{UmDos(l.IPIVALORENT, l.IPIVALOR), UmDos(l.IPIVALORSAI, l.IPIVALOR)});
    }
}

bool TnUtilCFGImp::Posicionar()
{
    VerificarCarregarDados();
    // False only for kinds without a menu action; the others have already raised.
    return !outros.IsEmpty();
}

int64_t TnUtilCFGImp::Seq()
{
    VerificarCarregarDados();
    return seq;
}

const TnCstICMS &TnUtilCFGImp::ICMS(const QString &cst, const QString &tipoTribut)
{
    // Static, so that the reference returned for an unknown CST stays valid after the call.
    static const TnCstICMS semLinha;
    VerificarCarregarDados();
    const auto linha = icms.constFind({NumeroCST(cst), tipoTribut});
    return linha == icms.cend() ? semLinha : *linha;
}

// Null for a CST without a row, which leaves the default to the caller. The next load clears the
// map, so the pointer mustn't be kept.
const TnCstIPI *TnUtilCFGImp::IPI(const QString &cst)
{
    VerificarCarregarDados();
    return Achar(ipi, NumeroCST(cst));
}

// Null until a set has been loaded, and also after a load that was refused for want of a set,
// since outros is closed before that check.
Variant TnUtilCFGImp::OutrosCarregado(const QString &coluna) const { return outros.Active() ? outros[coluna].AsVariant() : Variant(); }

}
