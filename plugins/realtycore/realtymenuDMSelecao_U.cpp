/*
 * Reduces the requested keys to the one office key before the base class asks for it, then spreads
 * the chosen office to its other names and to the context values. The selection shared through
 * Selecao() holds the choice, and each override adds its part around the call to the base class.
 */
#include "realtymenuDMSelecao_U.h"
#include "nSelecao.h"
#include "nUtilDB.h"

namespace realtymenuDMSelecao_U {
namespace {

const QString Escrit = "CodigoEscrit", Empreend = "CODIGOEMPREEND";
/// Other names of the office, which follow it.
const QStringList Copias = {"CODIGOESCRITORIO", "CODIGOESCRITORIO_ISNULL"};

}

bool TnMobDMSelecao::ShowSelecionar(const QStringList &pedidas)
{
    // {"CodigoEscrit", "CODIGOESCRITORIO", "CODIGOEMPREEND"} becomes just {"CodigoEscrit"}. If
    // nothing is left, as with CODIGOEMPREEND alone, the answer is true without asking.
    QStringList chaves;
    for (const QString &chave : pedidas) {
        const QString propria = Copias.contains(chave, Qt::CaseInsensitive) ? Escrit : chave;
        if (propria.compare(Empreend, Qt::CaseInsensitive) != 0 && !chaves.contains(propria, Qt::CaseInsensitive))
            chaves << propria;
    }
    return chaves.isEmpty() || TnDMSelecao::ShowSelecionar(chaves);
}

bool TnMobDMSelecao::Atualizar(TnFormulario &form, const QString &nomes)
{
    // The copies are set before the base class runs, so whoever it tells about the change already
    // finds the new office under each name.
    for (const QString &copia : Copias)
        Selecao().SetParam(copia, Selecao().Param(Escrit));
    // The copies are announced only together with the office: "CodigoEscrit" goes on as
    // "CodigoEscrit;CODIGOESCRITORIO;CODIGOESCRITORIO_ISNULL".
    const bool escritorio = nomes.split(u';').contains(Escrit, Qt::CaseInsensitive);
    return TnDMSelecao::Atualizar(form, escritorio ? nomes + u';' + Copias.join(u';') : nomes);
}

void TnMobDMSelecao::DepoisConfirmacao(TnFormulario &form)
{
    TnDMSelecao::DepoisConfirmacao(form);
    QStringList nomes = Copias;
    nomes << Escrit << Empreend;
    for (int i = 0; i < Dados().FieldCount(); ++i)
        nomes << Dados().Fields(i).FieldName;
    // "g" and "p" before a name mean the choice itself.
    for (const QString &nome : nomes) {
        const QString valor = Selecao().Param(nome).AsString();
        SetExternalVar(QString("p%1_Pad").arg(nome), valor);
        SetExternalVar(QString("g%1Ativa").arg(nome), valor);
    }
}

void TnMobDMSelecao::CarregarExternalVal(TnFormulario &form)
{
    TnDMSelecao::CarregarExternalVal(form);
    // The left joins keep the row of an office without person or address, with nulls for what is
    // lacking.
    const Variant lidos = PegarValorCampo(
        "ESCRITORIO E left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = E.CODIGOESCRIT "
        "left join PESSOAENDERECO PE on PE.CODIGOPESSOAFIN = P.CODIGOPESSOAFIN left join ENDERECO EN on EN.CODIGOENDERECO = PE.CODIGOENDERECO "
        "left join LOGRADORO L on L.CODIGOLOGRADORO = EN.CODIGOLOGRADORO left join BAIRRO B on B.CODIGOBAIRRO = EN.CODIGOBAIRRO",
        "P.NOME, L.NOMELOGRADORO, B.NOMEBAIRRO", "E.CODIGOESCRIT = :pCodigoEscrit", {VarToIntDef(Selecao().Param(Escrit), 0)});
    // The names below must stay in the order of the selected columns, as they are paired by
    // position.
    size_t coluna = 0;
    for (const char *nome : {"pNOMEEMPRESA_Pad", "pLOGRADEMPRE_Pad", "pBAIRROEMPRE_Pad"})
        SetExternalVar(QString::fromLatin1(nome), lidos[coluna++]);
}

}
