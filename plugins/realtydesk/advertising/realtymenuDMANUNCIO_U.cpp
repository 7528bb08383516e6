/*
 * Holds the rules of an advertisement: what its linked fields offer, which fields its medium
 * demands, and how its dates, property and development must agree. The period is checked as soon
 * as a date changes, the fields of a medium follow TIPOANUNCIO, and ValidarDado checks property
 * and development together.
 */
#include "realtymenuDMANUNCIO_U.h"
#include "nExcecoes.h"
#include "nSQLTexto.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

using namespace zIriTipos;

namespace realtymenuDMANUNCIO_U {

void TnMobDMANUNCIO::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    for (const char *data : {"DATAINICIO", "DATAFIM"})
        Campo(data).OnChange = [this](TField &mudado) { ValidarPeriodo(mudado); };
}

void TnMobDMANUNCIO::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    PegarDefinicao("CODIGOIMOVEL").OnFiltrarLink = [this](const TField &, QString &condicao) {
        // Read anew at each search, so a development that was just typed narrows the units, and
        // without one they are not narrowed.
        if (const TField &empreendimento = Campo("CODIGOEMPREEND"); !empreendimento.IsNull())
            Add(condicao, ValorParaSQL("t_t.CODIGOEMPREEND", "=", empreendimento.AsVariant()), " and ");
    };
    PegarDefinicao("CODIGOPESSOAFIN").OnFiltrarLink = [](const TField &, QString &condicao) {
        Add(condicao,
            QString("t_t.CODIGOPESSOAFIN IN (SELECT CODIGOPESSOAFIN FROM PESSOAGRUPO WHERE TIPOGRUPOPESSOA = %1)")
                .arg(gpVeiculoComunicacao),
            " and ");
    };
    PegarDefinicao("TEXTOANUNCIO").OnDigitar = [this](TField &campo, const QString &texto) {
        zIriSFuncoes_U::ContarCaracteres(*Form(), campo, texto);
    };
}

void TnMobDMANUNCIO::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (!Trata(campo, "TIPOANUNCIO"))
        return;
    const int64_t midia = Campo("TIPOANUNCIO").AsInteger();
    const bool noAr = midia == taRadio || midia == taTV;
    // Radio and TV require both fields. For another medium they are disabled and emptied, so no
    // time of a former medium is left behind.
    for (const char *nome : {"HORARIOINICIO", "TEMPO"})
        if (EdRequiredField(nome, noAr); !EdEnabledField(nome, noAr))
            EdClearField(nome);
}

void TnMobDMANUNCIO::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    const TField &imovel = Campo("CODIGOIMOVEL"), &empreendimento = Campo("CODIGOEMPREEND");
    // The search filter alone isn't enough, as the development can be changed after the unit was
    // chosen. If either is empty there is nothing to compare.
    if (!imovel.IsNull() && !empreendimento.IsNull()
        && !PegarTemRegistro("IMOVEL", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL and CODIGOEMPREEND = :EMPREEND",
                             {Campo("CODIGOESCRIT").AsInteger(), imovel.AsInteger(), empreendimento.AsInteger()}))
        throw EnField(imovel, "O imóvel não faz parte do empreendimento do anúncio.");
}

void TnMobDMANUNCIO::nClientDataSetAfterScroll()
{
    TnDMClientDataSet::nClientDataSetAfterScroll();
    if (Form())
        Form()->Anotar("TEXTOANUNCIO", {}); // the count was that of another text
}

void TnMobDMANUNCIO::ValidarPeriodo(const TField &mudado) const
{
    const TField &fim = Campo("DATAFIM");
    // Setting a date to the value it had is no change, so a stored record with a wrong period can
    // still have its text edited.
    const bool novo = nClientDataSet.State() == dsInsert || !(mudado.OldValue() == mudado.NewValue());
    // An open end passes, and so does an end on the first day.
    if (novo && !fim.IsNull() && fim.AsDateTime() < Campo("DATAINICIO").AsDateTime())
        throw EnField(mudado, "Data inicial do anúncio não pode ser maior que a data final. Verifique!");
}

N_CLASSE(TnMobDMANUNCIO);

}
