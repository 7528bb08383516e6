/*
 * Takes a copy of an establishment's data before its row is posted and writes it to ESTABHISTORICO
 * afterwards. For a new establishment the copy waits in incluido; for a change, novo and antigo
 * are compared, and only a difference leads to a date. That date waits in dataInicialAlteracao,
 * and an empty one means that there is nothing to write. Both paths end in Incluir, which also
 * makes the shared reader forget what it holds.
 */
#include "nEstabHistoricoControle_U.h"
#include "nDataHistorico.h"
#include "nEstabHistoricoConsulta_U.h"
#include "nPrograma.h"
#include "nTransacao.h"
#include "nUtilDB.h"

using namespace nEstabHistorico_U;

namespace nEstabHistoricoControle_U {
namespace {

// Ties a column's name to its member in the record and its field in the dataset, so that Incluir
// and Preencher go through the same list.
struct TnTexto {
    const char *Coluna;
    QString TEstabHistoricoDados::*NoRegistro;
    TnCampoMapa TMapCdsEstab::*NoEstab;
};
#define TEXTO(nome) {#nome, &TEstabHistoricoDados::nome, &TMapCdsEstab::nome}
// Only text columns belong here; the numbers and dates are named one by one in Incluir and
// Preencher, and a new one must be added to both.
constexpr TnTexto Textos[] = {TEXTO(NOMEESTABCOMPLETO), TEXTO(NOMEFANTASIA),      TEXTO(INSCRFEDERAL),    TEXTO(ENDERECOESTAB),
                              TEXTO(COMPLENDERESTAB),   TEXTO(BAIRROENDERESTAB),  TEXTO(SIGLAESTADO),     TEXTO(CEPENDERESTAB),
                              TEXTO(CODIGOATIVFEDERAL), TEXTO(DESCRATIVFEDESTAB), TEXTO(NUMEROREGIST),    TEXTO(INSCRESTAD),
                              TEXTO(CODIGOATIVESTAD),   TEXTO(DESCRATIVESTESTAB), TEXTO(CODIGOATIVMUNIC), TEXTO(DESCRATIVMUNESTAB)};
#undef TEXTO

void Incluir(const TEstabHistorico &r)
{
    // The two dates are never null here: none is day zero.
    QString colunas = "DATAHISTORICO, DATAREGIST, CODIGOEMPRESA, CODIGOESTAB, TIPOINSCR, CODIGOTIPOLOGRAD, NUMENDERESTAB, CODIGOMUNIC";
    // Eight places for the eight columns above, the two dates first because arg puts the coalesce
    // into both %1. Names, places and values must keep the same order.
    QString lugares = QString("%1, %1, ?, ?, ?, ?, ?, ?").arg("coalesce(cast(? as date), DATE '1899-12-30')");
    VariantList valores{*r.DATAHISTORICO, *r.DATAREGIST,       *r.CODIGOEMPRESA, *r.CODIGOESTAB,
                        *r.TIPOINSCR,     *r.CODIGOTIPOLOGRAD, *r.NUMENDERESTAB, *r.CODIGOMUNIC};
    for (const TnTexto &texto : Textos) {
        colunas += QString(", ") + texto.Coluna;
        lugares += ", ?";
        const QString &valor = r.*texto.NoRegistro;
        // Empty text is stored as null, which the reader then treats by column: some fall back to
        // the present value, others stay empty.
        valores.push_back(valor.isEmpty() ? Variant() : Variant(valor));
    }
    ExecutarSQLDireto(QString("insert into ESTABHISTORICO (%1) values (%2)").arg(colunas, lugares), valores);
    // The reader watches ESTAB only, so it would go on answering with the row from before this
    // insert.
    nEstabHistoricoConsulta_U::EstabHistoricoConsulta().LimparChave();
}

}

// The member pointer selects Value, NewValue or OldValue, so one body fills the record for all
// three. DATAHISTORICO is left to the caller.
void TEstabHistoricoControle::Preencher(TEstabHistorico &registro, Variant (TField::*valor)() const) const
{
    const TMapCdsEstab &estab = cdsEstab->PegarMapper<TMapCdsEstab>();
    // A column that the dataset lacks reads as null instead of failing.
    const auto ler = [&](const TnCampoMapa &campo) { return campo.Existe() ? (campo.Field().*valor)() : Variant(); };
    // Checked before any member is set; a dataset without the column is refused as well.
    if (ler(estab.CODIGOTIPOLOGRAD).IsNull())
        throw EConvertError("O estabelecimento não tem um tipo de logradouro.");
    registro.CODIGOEMPRESA = CodigoEmpresa;
    registro.CODIGOESTAB = CodigoEstab;
    registro.TIPOINSCR = VarToIntDef(ler(estab.TIPOINSCR), 2);
    registro.CODIGOTIPOLOGRAD = ler(estab.CODIGOTIPOLOGRAD).AsInteger();
    registro.NUMENDERESTAB = ler(estab.NUMENDERESTAB).AsInteger();
    registro.CODIGOMUNIC = ler(estab.CODIGOMUNIC).AsInteger();
    registro.DATAREGIST = ler(estab.DATAREGIST).AsDateTime();
    for (const TnTexto &texto : Textos)
        registro.*texto.NoRegistro = ler(estab.*texto.NoEstab).AsString();
}

// ---- the date

TDateTime TEstabHistoricoControle::RetornarDataInicialAlteracao() const
{
    // Only a new establishment gets a proposal, its DATAINICIOATIV; for a change the question
    // starts without a date.
    if (!EhCloud())
        return PerguntarDataHistorico(incluido && cdsEstab ? cdsEstab->PegarMapper<TMapCdsEstab>().DATAINICIOATIV.AsDateTime()
                                                           : TDateTime());
    return cdsEstab ? cdsEstab->PegarMapper<TMapCdsEstab>().DATAHISTORICO.AsDateTime() : TDateTime();
}

bool TEstabHistoricoControle::ValidarDataInicialAlteracao(TDateTime data)
{
    const TnHistoricoDatado historico{
        "ESTABHISTORICO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {CodigoEmpresa, CodigoEstab}, "estabelecimento"};
    // The cloud has no dialog to ask again with: a refusal is raised, and dataInicialAlteracao
    // stays as the caller set it.
    if (EhCloud()) {
        if (const QString recusa = historico.Recusa(data); !recusa.isEmpty())
            throw Exception(recusa);
        return true;
    }
    const bool aceita = historico.Validar(data);
    // Validar may have put another date in place of the first, or none when the person gave up.
    dataInicialAlteracao = data;
    return aceita;
}

// ---- a new establishment

void TEstabHistoricoControle::CriarEstabHistoricoInserir(TnClientDataSet &estab)
{
    cdsEstab = &estab;
    SetarValueCdsEstabHistorico(incluido.emplace());
}

bool TEstabHistoricoControle::VerificarEstabHistoricoInserir(TnClientDataSet &estab)
{
    cdsEstab = &estab;
    if (!incluido)
        return true;
    incluido->DATAHISTORICO = Importacao ? estab["DATAINICIAL"].AsDateTime() : RetornarDataInicialAlteracao();
    // An import and the cloud go on even without a date; elsewhere its absence stops the post.
    return Importacao || EhCloud() || *incluido->DATAHISTORICO;
}

void TEstabHistoricoControle::InserirEstabHistorico(TnClientDataSet &estab)
{
    if (!incluido)
        return;
    if (!incluido->DATAHISTORICO)
        VerificarEstabHistoricoInserir(estab);
    incluido->CODIGOESTAB = CodigoEstab; // it may have got another one when it was written
    // Emptied before the insert runs, so a second call writes nothing.
    Incluir(*std::exchange(incluido, {}));
}

// ---- a changed one

void TEstabHistoricoControle::CriarEstabHistoricoAlterar(TnClientDataSet &estab)
{
    cdsEstab = &estab;
    dataInicialAlteracao = {};
    const TField *logradouro = estab.FindField("CODIGOTIPOLOGRAD");
    if (Importacao && (!logradouro || logradouro->NewValue().IsNull() || logradouro->OldValue().IsNull()))
        return; // no history could be written, which an import doesn't wait for
    SetarNewValueCdsEstabHistorico(novo.emplace());
    SetarOldValueCdsEstabHistorico(antigo.emplace());
}

bool TEstabHistoricoControle::TeveValorAlteradoCamposEstab(const TEstabHistorico &novo, const TEstabHistorico &antigo)
{
    // Only the base part is compared: the codes and DATAHISTORICO belong to the derived type and
    // don't count as a change.
    return static_cast<const TEstabHistoricoDados &>(novo) != static_cast<const TEstabHistoricoDados &>(antigo);
}

bool TEstabHistoricoControle::VerificarEstabHistoricoAlterar(TnClientDataSet &estab)
{
    cdsEstab = &estab;
    dataInicialAlteracao = {};
    // True lets the post go on. The date stays empty, and so AlterarEstabHistorico writes no row.
    if (!novo || !antigo || !TeveValorAlteradoCamposEstab(*novo, *antigo))
        return true;
    if (Importacao) { // nobody says from when on: the latest row becomes what is true now
        dataInicialAlteracao = PegarValorCampo("ESTABHISTORICO", "max(DATAHISTORICO)", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                                               {CodigoEmpresa, CodigoEstab})
                                   .AsDateTime();
        return true;
    }
    // Stored before it is validated because in the cloud the validation doesn't store it.
    dataInicialAlteracao = RetornarDataInicialAlteracao();
    return ValidarDataInicialAlteracao(dataInicialAlteracao);
}

void TEstabHistoricoControle::AlterarEstabHistorico(TnClientDataSet &estab)
{
    cdsEstab = &estab;
    // The waiting state is taken out first, so that neither an early return nor a failure leaves
    // it to the next change.
    const TDateTime data = std::exchange(dataInicialAlteracao, {});
    std::optional<TEstabHistorico> registro = std::exchange(novo, {});
    antigo.reset();
    if (!data || !registro)
        return;
    registro->DATAHISTORICO = data;
    // The old row of that date goes and the new one comes in one transaction, committed after
    // both.
    TnTransacao transacao;
    LimpaRegistro("ESTABHISTORICO", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB and DATAHISTORICO = :DATA",
                  {*registro->CODIGOEMPRESA, *registro->CODIGOESTAB, data});
    Incluir(*registro);
    transacao.Commit();
}

}
