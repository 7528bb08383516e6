/*
 * Connects a field with the search for an account in the chart. A typed text or the button leads
 * to ProcurarConta, which has CriarConsulta build the list form and Listar fill it, and hands the
 * chosen row to Atribuir. Numbers skip the search and go straight into the field.
 * CriarControleConta must run first, since it hooks the handlers, and these hold a pointer to the
 * control.
 */
#include "nControleContaCtb_U.h"
#include "nControleConsulta_U.h"
#include "nUtilDB.h"
#include "nUtilMascara.h"

namespace nControleContaCtb_U {
namespace {

constexpr int Sintetica = 1;
constexpr char OrdemDoPlano[] = "CLASSIFCONTA;TIPOCONTA;CONTACTB";

/// The form on which the field stands, if there is one.
TnFormulario *FormDe(const TField &campo)
{
    // A module owns the field if its data set is the very same object; modules of other kinds are
    // passed over.
    for (TnDM *modulo : DMsAbertos())
        if (auto *campos = dynamic_cast<TnDMCampos *>(modulo); campos && &campos->Dados() == &campo.DataSet())
            return modulo->Form();
    return nullptr;
}

}

void TnControleContaCtb::CriarControleConta()
{
    TField *const campo = EhProcesso ? ContaCtbProcesso : ContaCtb;
    if (!campo)
        throw Exception(QString("É ncessário informar o TnControleContaCtb.FContaCtb%1!").arg(EhProcesso ? "Processo" : ""));
    if (!UtilizarConsultaTec)
        campo->Definicao.OnButtonClick = [this](TField &) { nSpeedButtonContaClick(); };
    // The tag marks a field that already has the handler. Without it a second call would store the
    // control's own handler as the earlier one, which would then call itself without end.
    if (ContaCtb && std::exchange(ContaCtb->Definicao.Tag, 1) != 1)
        onSetText = std::exchange(ContaCtb->OnSetText, [this](TField &conta, const QString &texto) { FContaCtbOnSetText(conta, texto); });
}

void TnControleContaCtb::FContaCtbOnSetText(TField &campo, const QString &texto)
{
    int64_t numero = 0;
    // An empty text and 0 both clear the field, "1101" is stored as a number, and anything else is
    // searched for.
    if (const QString digitado = texto.trimmed(); digitado.isEmpty() || TryStrToInt(digitado, numero))
        campo = numero ? Variant(numero) : Variant();
    else if (ProcurarConta(digitado) != 1)
        if (TnFormulario *form = FormDe(campo))
            form->Focar(campo);
    // The earlier handler gets the text as typed, not the account found. It doesn't run when the
    // search raises.
    if (onSetText)
        onSetText(campo, texto);
}

std::unique_ptr<TnFrmConGridRapida> TnControleContaCtb::CriarConsulta()
{
    // No row lacks its code: a group can be chosen too.
    auto consulta = std::make_unique<nControleConsulta_U::TnFrmListaAgrupada>("Consulta: Plano de Contas Específico", "CONTACTB", "");
    consulta->PosicionarPrimeiroRegistro = true;
    consulta->Coluna("CONTACTB", ftLargeint, 0, "Conta");
    consulta->Coluna("TIPOCONTASTR", ftString, 1, "S/A");
    consulta->Coluna("TIPOCONTA", ftSmallint);
    consulta->Coluna("DESCRCONTA", ftString, 100, "Classificação / Descrição");
    consulta->Coluna("APELIDOCONTA", ftString, 20, "Apelido");
    consulta->Coluna("CLASSIFCONTA", ftString, 30);
    consulta->Coluna("CONTAIMOB", ftString, 1);
    TnClientDataSet &lista = consulta->nClientDataSet;
    lista.CreateDataSet();
    // The reference stays valid after the return, because only the pointer to the form moves, not
    // the form with its rows.
    consulta->OnDrawColumnCell = [&lista](const TField &, TnEstiloCelula &estilo) {
        estilo.Negrito = lista["TIPOCONTA"].AsInteger() == Sintetica;
    };
    return consulta;
}

int TnControleContaCtb::Listar(const QString &texto, TnClientDataSet &lista) const
{
    const auto modulo = ExigirDMNovo<TnDMClientDataSet>("TnCtbDCPlanoEspec");
    modulo->nClientDataSetOpen();
    TnClientDataSet &plano = modulo->nClientDataSet;
    plano.FetchAll();
    plano.SetIndexFieldNames(OrdemDoPlano);
    const TField &classificacao = plano["CLASSIFCONTA"], &tipo = plano["TIPOCONTA"];
    const TField &descricao = plano["DESCRCONTA"], &apelido = plano["APELIDOCONTA"];

    // From the end, so that the groups above an account come after it.
    int achadas = 0;
    QString ultima;
    const bool filtrada = !texto.isEmpty() || EhControlePatrimonial;
    // With the text "caixa" and the accounts 1, 1.1, 1.1.01 Caixa and 1.1.02 Bancos, 1.1.02 is
    // skipped, 1.1.01 counts as found, and 1.1 and 1 are added as its groups. The answer is 1,
    // though the list has three rows.
    for (int linha = plano.RecordCount(); linha > 0; --linha) {
        plano.SetRecNo(linha);
        const bool grupo = tipo.AsInteger() == Sintetica;
        if (!(filtrada && achadas > 0 && grupo && PertenceAoGrupo(ultima, classificacao.AsString()))) {
            if (!texto.isEmpty() && !descricao.Contem(texto) && !apelido.Contem(texto))
                continue;
            if (EhControlePatrimonial && (grupo || !plano["CONTAIMOB"].AsBoolean()))
                continue;
            // Groups added for their members don't change this, so each higher group is still
            // compared with the account itself.
            ultima = classificacao.AsString();
            ++achadas;
        }
        lista.Append();
        SincronizeDataSetValues(plano, lista);
        lista["TIPOCONTASTR"] = grupo ? "S" : " ";
        lista.Post();
    }
    // The rows were added bottom up; the index puts the groups above their accounts again.
    lista.SetIndexFieldNames(OrdemDoPlano);
    return achadas;
}

int TnControleContaCtb::ProcurarConta(const QString &texto)
{
    const auto consulta = CriarConsulta();
    TnClientDataSet &lista = consulta->nClientDataSet;
    const int achadas = Listar(texto, lista);
    if (achadas == 0)
        throw Exception("Nenhuma conta encontrada.");
    lista.Last(); // a single account stands below its groups
    if (achadas == 1 || consulta->ShowModal())
        Atribuir(lista);
    // The count is the same whether the person chose or closed the list, so a caller can't tell
    // the two apart by it.
    return achadas;
}

void TnControleContaCtb::Atribuir(const TnClientDataSet &conta) const
{
    if (!EhProcesso) {
        ContaCtb->DataSet().Edit();
        ContaCtb->SetText(conta["CONTACTB"].AsString());
        return;
    }
    TnpqParamItem(*ContaCtbProcesso).SetValue(conta["CONTACTB"].AsVariant());
    if (TnFormulario *form = FormDe(*ContaCtbProcesso)) {
        if (ContaCtbProcesso->Definicao.LinkLookupDataSetNome.isEmpty()) // a link shows the description by itself
            form->Anotar(ContaCtbProcesso->FieldName, conta["DESCRCONTA"].AsString());
        form->Focar(*ContaCtbProcesso);
    }
}

}
