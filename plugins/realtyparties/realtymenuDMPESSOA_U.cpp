/*
 * Keeps the registry of persons for two products. TnMobDMPESSOA holds what they share: the federal
 * number with its kind, mask and checks, the lookup of registration data, and the shown status.
 * TnMobDMPESSOAImobiliaria adds writing off by button and the SPC query; TnMobDMPESSOAFinanceira
 * adds sequences, copying from an establishment, the write-off of services and the link to an
 * outside system. The base class calls back into InscricaoRepetida, ValidarEnderecos and Detalhes,
 * which differ by product. Its DepoisConfigurar ends with a full ConfigurarCampo, so buttons of
 * the derived classes have to exist before it is called.
 */
#include "realtymenuDMPESSOA_U.h"
#include "nConfirma.h"
#include "nConsultar.h"
#include "nDireitoModulo.h"
#include "nDMPowerParam.h"
#include "nFinSFuncoes_U.h"
#include "nPrograma.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include "nUtilMascara.h"
#include "realtymenuDCPESSOA_U.h"
#include "realtymenuEntidadePessoaEndereco.h"
#include "zIriEntidadeSpc.h"
#include "zIriIntegracaoClientes_U.h"
#include "zIriSFuncoes_U.h"
#include "zIriTipos.h"
#include "zIriUtils.h"
#include <QScopeGuard>

using namespace zIriTipos;
using Integracao = zIriIntegracaoClientes_U::TnIntegracaoClientesOutrosSistemas;

namespace realtymenuDMPESSOA_U {
namespace {

constexpr int TipoCEI = 3; ///< older persons and imports have it; it can't be chosen any more
// Colours have blue in the high byte and red in the low one, the reverse of the usual RGB
// notation.
constexpr int Azul = 0xFF0000, Vermelho = 0x0000FF;

// Whatever is neither CNPJ nor CEI comes out as CPF, the foreign kind included. Callers therefore
// sort out ifExterior before they ask.
TnTipoInscrFederal TipoDoNumero(int64_t tipo) { return tipo == ifCNPJ ? nifCNPJ : tipo == TipoCEI ? nifCEI : nifCPF; }

}

// ---- in both products

void TnMobDMPESSOA::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    realtymenuDCPESSOA_U::CifrarNomes(*this);
    // A number of one kind says nothing as another one. It may have been typed before its kind was chosen.
    PegarDefinicao("TIPOINSCFEDERAL").OnChange = [this](TField &tipo) {
        // A number survives the change only if it is valid as the new kind. A valid CPF is cleared
        // when the kind becomes CNPJ, but stays if it was typed first and CPF is chosen
        // afterwards.
        if (TField &numero = Campo("INSCFEDERAL");
            tipo.AsInteger() == ifExterior || !ValidarInscrFederal(TipoDoNumero(tipo.AsInteger()), numero.AsString()))
            numero.Clear();
        ConfigurarCampo(nullptr);
    };
    // BAIXADO is derived from the date, so the two can't drift apart when the date is typed: no
    // date gives "0", a date gives "1".
    Campo("DATABAIXA").OnChange = [this](TField &data) { Campo("BAIXADO") = data.AsDateTime() == TDateTime() ? "0" : "1"; };
}

void TnMobDMPESSOA::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    Campo("DTCADASTRO") = PegarDataServidor(true);
}

void TnMobDMPESSOA::nClientDataSetAfterPost()
{
    TnDMClientDataSet::nClientDataSetAfterPost();
    // The main window names the chosen office, which goes by the name of its person.
    if (Selecao().ConfigurarVisual && VarToIntDef(Selecao().Param("CodigoEscrit"), 0) == Campo("CODIGOPESSOAFIN").AsInteger())
        Selecao().ConfigurarVisual();
}

void TnMobDMPESSOA::DepoisConfigurar(TnFormulario &form)
{
    if (TemPaginaRFB())
        form.CriarToolButton(
            "Busca Dados Cadastrais site RFB", "Busca Dados Cadastrais site RFB", "F6", [this] { BuscarDadosSiteRFB(); }, "buscar");
    if (TemDadosOrvalo())
        form.CriarToolButton(
            "Buscar dados cadastrais da Receita Federal BETA", "Buscar dados cadastrais da Receita Federal BETA", "Alt+F6",
            [this] { BuscarDadosRFB(); }, "buscar");
    TnDMClientDataSet::DepoisConfigurar(form);
    if (!ModoTeste())
        for (const QString &classe : Detalhes())
            CriarDetalhe(classe, "CODIGOPESSOAFIN");
    // Comes last, since it shows or hides details that were created just above.
    ConfigurarCampo(nullptr);
}

void TnMobDMPESSOA::BuscarDadosRFB()
{
    if (Campo("TIPOINSCFEDERAL").AsInteger() != ifCNPJ || !ValidarCNPJ(Campo("INSCFEDERAL").AsString()))
        throw EnField(Campo("INSCFEDERAL"), "Informe o CNPJ da pessoa.");
    AtualizarDadosPessoaRFB(PegarDadosOrvalo(Campo("INSCFEDERAL").AsString()));
}

void TnMobDMPESSOA::BuscarDadosSiteRFB()
{
    const TField &numero = Campo("INSCFEDERAL");
    Form()->Focar(Campo("INSCFEDERAL"));
    const int64_t tipo = Campo("TIPOINSCFEDERAL").AsInteger();
    // The site wants the date of birth along with a CPF. For a CNPJ the date is passed on without
    // being required.
    if (tipo == ifCPF && Campo("DATANASC").IsNull())
        throw EnField(Campo("DATANASC"), "Necessário o preenchimento da informação da Data de Nascimento.");
    if ((tipo != ifCPF && tipo != ifCNPJ) || !ValidarInscrFederal(TipoDoNumero(tipo), numero.AsString()))
        throw EnField(numero, "Informe o CPF ou o CNPJ da pessoa.");
    AtualizarDadosPessoaRFB(PegarDadosRFB(TipoDoNumero(tipo), numero.AsString(), Campo("DATANASC").AsDateTime()));
}

// Puts the fetched data into the current record, opening it for editing if need be. For a person
// who isn't a company only the name changes and the record stays open, so the user still has to
// save it. For a company the record is posted and the address follows.
void TnMobDMPESSOA::AtualizarDadosPessoaRFB(const TnDadosPessoaRFB &dados)
{
    if (!nClientDataSet.Editando())
        nClientDataSet.Edit();
    Campo("NOME") = dados.RazaoSocial;
    if (Campo("TIPOINSCFEDERAL").AsInteger() != ifCNPJ)
        return; // only companies have the rest
    Campo("APELIDO") = dados.NomeFantasia;
    nClientDataSet.Post(); // the address needs its person
    AtualizarEnderecoRFB(dados);
}

// First finds or creates the street address as such, then ties it to the person through the detail
// of addresses, as the default one. A false result from the first step ends the work quietly; a
// true result without a code means that the data were not enough, and is reported.
void TnMobDMPESSOA::AtualizarEnderecoRFB(const TnDadosPessoaRFB &dados)
{
    realtymenuEntidadeEndereco::TnEndereco endereco;
    endereco.SetDescrTipoLograd(dados.DescrTipoLograd);
    endereco.DescrLograd = dados.Endereco;
    endereco.NomeBairro = dados.Bairro;
    endereco.SiglaEstado = dados.SiglaEstado;
    endereco.CodigoMunic = dados.CodigoMunic;
    endereco.Cep = dados.CEP;
    if (!endereco.AtualizarOuInserirEndereco())
        return;
    if (endereco.CodigoEndereco == 0)
        throw Exception(QString("O endereço não está completo ou o seu município não está cadastrado: %1 %2, %3 - %4, %5 - %6.")
                            .arg(dados.DescrTipoLograd, dados.Endereco)
                            .arg(dados.Numero)
                            .arg(dados.Bairro, dados.Municipio, dados.SiglaEstado));
    TnDMClientDataSet &enderecos = *GetDetalhes(0);
    enderecos.nClientDataSetOpen();
    // One address is the default, and one gets the mail: these may be two.
    const bool temCorrespondencia = enderecos.nClientDataSet.Locate("CORRESPODENCIA", "1");
    enderecos.nClientDataSet.Locate("PADRAO", "1");
    enderecos.nClientDataSet.IsEmpty() ? enderecos.nClientDataSet.Append() : enderecos.nClientDataSet.Edit();
    enderecos.Campo("CODIGOENDERECO") = endereco.CodigoEndereco;
    // A fetched number of 0 stands for an address without one and is stored as null, not as "0".
    enderecos.Campo("NRENDERECO") = dados.Numero != 0 ? Variant(QString::number(dados.Numero)) : Variant();
    enderecos.Campo("COMPLEMENTO") = dados.Complemento;
    for (const char *campo : {"PADRAO", "TIPOENDERECO"})
        enderecos.Campo(campo) = "1";
    // An existing mail address keeps its role. If A is the default and B gets the mail, A is
    // updated and B still gets the mail; only when no address had the mark does this one take it.
    if (!temCorrespondencia)
        enderecos.Campo("CORRESPODENCIA") = "1";
    // A refused address must not leave the detail in the middle of an edit, so it is cancelled
    // before the error goes on to the caller.
    try {
        enderecos.nClientDataSet.Post();
    } catch (...) {
        enderecos.nClientDataSet.Cancel();
        throw;
    }
}

void TnMobDMPESSOA::ConfigurarAutoFormato(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoFormato(campo);
    if (!Trata(campo, "TIPOINSCFEDERAL"))
        return;
    // Numbers of other countries have no form of ours, and a CNPJ may have letters.
    const int64_t tipo = Campo("TIPOINSCFEDERAL").AsInteger();
    QString mascara = tipo == ifExterior ? QString() : MascaraEspeciais(TipoDoNumero(tipo));
    // Each 9 in the mask becomes c, which opens these places to letters too; the signs between
    // them stay as they are.
    if (tipo == ifCNPJ)
        mascara.replace(u'9', u'c');
    TField &numero = Campo("INSCFEDERAL");
    // The exchange stores the new mask and hands back the old one. Only a real difference is
    // announced, so repeated calls don't disturb the form.
    if (std::exchange(numero.Definicao.EditMask, mascara) != mascara)
        nClientDataSet.AvisarConfiguracao(numero);
}

void TnMobDMPESSOA::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (Trata(campo, "TIPOINSCFEDERAL")) {
        // Every kind but CPF counts as not natural here: CNPJ, CEI and foreign numbers all show
        // the detail of legal persons and lock the date of birth.
        const bool fisica = Campo("TIPOINSCFEDERAL").AsInteger() == ifCPF;
        EdEnabledField("DATANASC", fisica);
        EdVisibleDetalhe("TnMobDMPESSOAFISICA", fisica);
        EdVisibleDetalhe("TnMobDMPESSOAJURIDICA", !fisica);
    }
    MostrarSituacao();
}

void TnMobDMPESSOA::MostrarSituacao()
{
    // Validation and field changes also get here when the data module works without a form.
    if (!Form())
        return;
    const bool baixada = Campo("BAIXADO").AsBoolean();
    Form()->Anotar("CODIGOPESSOAFIN", Campo("NOME").IsNull() ? QString() : baixada ? "Baixada" : "Ativa", baixada ? Vermelho : Azul);
}

// The order matters. The number is first brought into its written form, because the search for
// duplicates compares texts; only then is the search made. InscricaoRepetida may return, if the
// user accepts the duplicate, and validation goes on. Imports skip the search and the check of
// addresses, but their number is formatted and checked in FormatarInscricaoImportada.
void TnMobDMPESSOA::ValidarDado()
{
    const TField &tipo = Campo("TIPOINSCFEDERAL");
    TField &numero = Campo("INSCFEDERAL");
    const bool nova = nClientDataSet.State() == dsInsert;
    // Numbers are compared as texts: one that other code wrote needs its signs too. An incomplete one must not be filled up.
    if (!Importacao() && !tipo.IsNull() && tipo.AsInteger() != ifExterior
        && ValidarInscrFederal(TipoDoNumero(tipo.AsInteger()), numero.AsString()))
        if (const QString escrito = FormatarInscrFederal(TipoDoNumero(tipo.AsInteger()), numero.AsString()); escrito != numero.AsString())
            numero = escrito;
    // Only a new person or a changed number is looked up, so editing something else in a person
    // with an accepted duplicate doesn't ask again. A number without digits is no number and may
    // repeat.
    if (!Importacao() && !ModoTeste() && (nova || !(numero.OldValue() == numero.AsVariant()))
        && !LimparStrToInteger(numero.AsString()).isEmpty()
        && PegarTemRegistro("PESSOAFINANCEIRO", "INSCFEDERAL = :NUMERO and CODIGOPESSOAFIN <> :PESSOA",
                            {numero.AsString(), Campo("CODIGOPESSOAFIN").AsInteger()}))
        InscricaoRepetida();
    if (tipo.IsNull())
        throw EnField(tipo, "Não foi escolhido nem um Tipo de Inscrição Federal.");
    TnDMClientDataSet::ValidarDado();
    if (Importacao()) {
        FormatarInscricaoImportada();
        return;
    }
    // Only crossing the border between foreign and domestic matters, since it would leave
    // addresses of the wrong sort behind. From CPF to CNPJ nothing is checked. The old kind is
    // passed on because it tells which sort the existing addresses are.
    const bool eraExterior = tipo.OldValue().AsInteger() == ifExterior, ehExterior = tipo.AsInteger() == ifExterior;
    if (!nova && eraExterior != ehExterior)
        ValidarEnderecos(eraExterior);
    if (!ehExterior && !ValidarInscrFederal(TipoDoNumero(tipo.AsInteger()), numero.AsString()))
        throw EnField(numero, "Inscrição Federal inválida. Favor re-digitar.\r\n" + numero.AsString());
    ConfigurarCampo(nullptr);
}

// Formats first and validates the result, so imported numbers may come without their signs. CEI is
// still accepted here, and a foreign number is left as it came.
void TnMobDMPESSOA::FormatarInscricaoImportada()
{
    TField &numero = Campo("INSCFEDERAL");
    const int64_t tipo = Campo("TIPOINSCFEDERAL").AsInteger();
    if (tipo == ifExterior)
        return;
    numero = FormatarInscrFederal(TipoDoNumero(tipo), numero.AsString());
    if (!ValidarInscrFederal(TipoDoNumero(tipo), numero.AsString()))
        throw EnField(numero, QString("%1 inválido: %2").arg(tipo == ifCNPJ ? "CNPJ" : tipo == TipoCEI ? "CEI" : "CPF", numero.AsString()));
}

// ---- the real-estate product

QStringList TnMobDMPESSOAImobiliaria::Detalhes() const
{
    // The addresses must stay first, here and in the enterprise list: AtualizarEnderecoRFB takes
    // detail 0 to be them.
    return {"TnMobDMPESSOAENDERECO",  "TnMobDMPESSOAJURIDICA",     "TnMobDMPESSOAFISICA",     "TnMobDMPESSOACONTATO",
            "TnMobDMPESSOACONTABANC", "TnMobDMPESSOARELACAO",      "TnMobDMPESSOAREFERENCIA", "TnMobDMPESSOAGRUPO",
            "TnMobDMPESSOACONSULTA",  "TnMobDMPESSOAFINANCEIRODOC"};
}

void TnMobDMPESSOAImobiliaria::DataModuleCreate()
{
    TnMobDMPESSOA::DataModuleCreate();
    EdVisibleField("SEQUENCIA", false);
    // The date isn't typed in this product; writing off goes through BaixarOuReativar.
    EdVisibleField("DATABAIXA", false);
}

void TnMobDMPESSOAImobiliaria::DepoisConfigurar(TnFormulario &form)
{
    // Both buttons depend on a class being registered, so either pointer may stay null and is
    // tested before use. This one starts without caption or hint: the inherited call below ends in
    // ConfigurarCampo, which sets them according to the person's status.
    if (ProcurarClasse("TnMobDPBaixaPessoa"))
        botaoBaixa = &form.CriarToolButton({}, {}, "Ctrl+A", [this] { BaixarOuReativar(); }, "ativo");
    if (ProcurarClasse("TnMobDPConsultaSPC"))
        botaoSPC = &form.CriarToolButton(
            "Consultar Dados Cadastrais SPC", "Consultar Dados Cadastrais no distribuidor Serasa Experian", "Ctrl+Shift+S",
            [this] { ConsultarSPC(); }, "buscar");
    TnMobDMPESSOA::DepoisConfigurar(form);
}

void TnMobDMPESSOAImobiliaria::DoFormDestroy()
{
    TnMobDMPESSOA::DoFormDestroy();
    // The form owned what these point to. ConfigurarCampo may run again without a form and must
    // find null.
    botaoBaixa = botaoSPC = nullptr;
}

void TnMobDMPESSOAImobiliaria::nClientDataSetNewRecord()
{
    TnMobDMPESSOA::nClientDataSetNewRecord();
    Campo("SEQUENCIA") = 0;
}

// Works from the widest to the narrowest: a full pass enables every field, the inherited step then
// locks what the kind of number forbids, and a person written off has everything locked at the
// end. In another order the general enabling would undo the locks.
void TnMobDMPESSOAImobiliaria::ConfigurarCampo(TField *campo)
{
    if (!campo)
        EdEnabledFields(true);
    TnMobDMPESSOA::ConfigurarCampo(campo);
    if (Baixada())
        EdEnabledFields(false);
    if (botaoSPC)
        botaoSPC->SetEnabled(Campo("CODIGOPESSOAFIN").AsInteger() > 0);
    if (!botaoBaixa)
        return;
    botaoBaixa->Hint = Baixada() ? "Ativa o cadastro atual." : "Desativa o cadastro atual.";
    botaoBaixa->SetCaption(Baixada() ? "Ativar Pessoa" : "Desativar Pessoa");
}

void TnMobDMPESSOAImobiliaria::nClientDataSetBeforeDelete()
{
    TnMobDMPESSOA::nClientDataSetBeforeDelete();
    // An office has the same code as its person, so the person's code is enough to find it.
    if (!ExecutarSQL("select CODIGOESCRIT from ESCRITORIO where CODIGOESCRIT = :PESSOA", {Campo("CODIGOPESSOAFIN").AsVariant()})->IsEmpty())
        throw Exception("Esta pessoa é uma empresa do sistema. Para excluí-la, exclua antes a empresa.");
}

// Saves the form first, so that the separate module doesn't work on a record with pending changes.
// A save that fails, or a refused confirmation, ends it before anything is written off.
void TnMobDMPESSOAImobiliaria::BaixarOuReativar()
{
    ExigirDireitoEm(*this, ndAlterar);
    if (Campo("CODIGOPESSOAFIN").IsNull() || !Form()->Gravar())
        return;
    if (!ConfirmaSemVolta(QString("Deseja %1 o cadastro de %2?").arg(Baixada() ? "ativar" : "desativar", Campo("NOME").AsString())))
        return;
    const Variant pessoa = Campo("CODIGOPESSOAFIN").AsVariant();
    const auto baixa = ExigirDMNovo<TnDMPowerParam>("TnMobDPBaixaPessoa");
    baixa->Param("pCodigoPessoafin") = pessoa;
    // This is the status as it stands before the change, not the one wanted: true asks for
    // reactivation.
    baixa->Param("pBaixado") = Baixada();
    baixa->ExecutarPeloUsuario();
    // The change was made by another module, so the record is read again before ConfigurarCampo
    // looks at it. Otherwise the button would go on offering what was just done.
    FetchRegistros("t_t.CODIGOPESSOAFIN = :PESSOA", {pessoa});
    ConfigurarCampo(nullptr);
    AtualizarDM("TnMobDCPESSOA");
}

// Needs a saved person and a chosen office. The query object is a single shared instance that is
// filled field by field and then run.
void TnMobDMPESSOAImobiliaria::ConsultarSPC()
{
    if (!Form()->Gravar() || !Selecao().Exigir("CodigoEscrit"))
        return;
    zIriEntidadeSpc::TnConsultaSPC &consulta = zIriEntidadeSpc::TnConsultaSPC::GetInstance();
    // The shared instance is destroyed on every way out, exceptions included, so no data of this
    // person remain for the next query.
    const auto fim = qScopeGuard(zIriEntidadeSpc::TnConsultaSPC::Destruir);
    consulta.CodigoEscrit = zIriSFuncoes_U::PegarCodigoEscritSelecao();
    consulta.CodigoPessoaFin = Campo("CODIGOPESSOAFIN").AsInteger();
    consulta.Documento = RetornarCnpjLimpo(Campo("INSCFEDERAL").AsString());
    consulta.TipoDoc = TTipoInscFederal(Campo("TIPOINSCFEDERAL").AsInteger());
    consulta.ConsultarSPC();
    // All details are read again, so that whatever the query stored for the person shows up.
    for (int i = 0; i < DetalheCount(); ++i)
        GetDetalhes(i)->Refresh();
}

void TnMobDMPESSOAImobiliaria::InscricaoRepetida()
{
    throw EnField(Campo("INSCFEDERAL"),
                  "Já existe uma pessoa com a mesma inscrição federal, não é possível cadastrar novamente. Verifique!");
}

void TnMobDMPESSOAImobiliaria::ValidarEnderecos(bool internacional)
{
    // Any address at all blocks the change here; the enterprise product looks only at the default
    // one.
    if (PegarTemRegistro("PESSOAENDERECO", "CODIGOPESSOAFIN = :PESSOA", {Campo("CODIGOPESSOAFIN").AsInteger()}))
        throw EnField(Campo("INSCFEDERAL"),
                      QString("Não é possível selecionar este tipo da inscrição federal pois a pessoa possui endereços %1 cadastrados.")
                          .arg(internacional ? "internacionais" : " brasileiros"));
}

// ---- the enterprise product

void TnMobDMPESSOAFinanceira::DataModuleCreate()
{
    TnMobDMPESSOA::DataModuleCreate();
    EdRequiredField("NOME", true);
    for (const char *campo : {"TIPOINSCFEDERAL", "INSCFEDERAL"})
        Campo(campo).OnChange = [this](TField &) { CalcularSequencia(); };
    PegarDefinicao("CODIGOESTAB").OnExit = [this](TField &) { CopiarEstabelecimento(); };
}

void TnMobDMPESSOAFinanceira::DepoisConfigurar(TnFormulario &form)
{
    const QString caption = "Atualizar dados de cliente na Hulmo";
    // Created before the inherited call, whose closing ConfigurarCampo decides whether the button
    // is enabled.
    if (Integracao::EhBaseInterna())
        botaoHulmo = &form.CriarToolButton(caption, caption, "Ctrl+Shift+Q", [this] { AtualizarNaHulmo(); }, "atualizar");
    TnMobDMPESSOA::DepoisConfigurar(form);
}

void TnMobDMPESSOAFinanceira::DoFormDestroy()
{
    TnMobDMPESSOA::DoFormDestroy();
    botaoHulmo = nullptr;
}

void TnMobDMPESSOAFinanceira::ConfigurarCampo(TField *campo)
{
    TnMobDMPESSOA::ConfigurarCampo(campo);
    EdEnabledField("DATABAIXA", nClientDataSet.State() != dsInsert);
    EdEnabledField("CODIGOPESSOA", !GetFormInsercao());
    // Left to the full pass, since the answer depends on the person and not on the field that
    // changed.
    if (!campo && botaoHulmo)
        botaoHulmo->SetEnabled(Integracao::EhClienteInterno(Campo("CODIGOPESSOAFIN").AsInteger()));
}

QStringList TnMobDMPESSOAFinanceira::Detalhes() const
{
    QStringList detalhes{"TnMobDMPESSOAENDERECO", "TnMobDMPESSOACONTATO", "TnMobDMPESSOACONTABANC", "TnFinDMPessoaFinCliente"};
    if (Integracao::EhBaseInterna())
        detalhes << "TnFinDMPessoaFinanceiroPreContrato";
    return detalhes << "TnMobDMPESSOAFINANCEIRODOC";
}

// Numbers the persons that share the same kind and number. The first one gets 0, because MAX over
// no rows is null; if the highest is 2, the next gets 3. While kind or number is missing the
// sequence stays as it is.
void TnMobDMPESSOAFinanceira::CalcularSequencia()
{
    const TField &tipo = Campo("TIPOINSCFEDERAL"), &numero = Campo("INSCFEDERAL");
    TField &sequencia = Campo("SEQUENCIA");
    if (tipo.IsNull() || numero.IsNull())
        return;
    // Without this case an unchanged person would count its own row: the holder of 2 would become
    // 3 after typing the number anew.
    if (nClientDataSet.State() != dsInsert && tipo.OldValue() == tipo.AsVariant() && numero.OldValue() == numero.AsVariant())
        sequencia = sequencia.OldValue(); // its own number again
    else
        sequencia = PegarValorCampo("PESSOAFINANCEIRO", "COALESCE(MAX(SEQUENCIA) + 1, 0)",
                                    "TIPOINSCFEDERAL = :TIPO and INSCFEDERAL = :NUMERO", {tipo.AsInteger(), numero.AsString()});
}

void TnMobDMPESSOAFinanceira::CopiarEstabelecimento()
{
    // An earlier copy no longer counts once another establishment is entered, even if this one
    // turns out to be incomplete or unknown.
    copiado = false;
    if (!nClientDataSet.Editando() || Campo("CODIGOEMPRESA").IsNull() || Campo("CODIGOESTAB").IsNull())
        return;
    // The aliases are the names of the person's own fields, which is what lets the values be
    // carried over by name.
    const auto estab = ExecutarSQL(
        "select M.NOMEEMPRESA NOME, E.NOMEFANTASIA APELIDO, E.TIPOINSCR TIPOINSCFEDERAL, E.INSCRFEDERAL INSCFEDERAL from ESTAB E "
        "join EMPRESA M on M.CODIGOEMPRESA = E.CODIGOEMPRESA where E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB",
        {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger()});
    copiado = !estab->IsEmpty();
    if (copiado)
        SincronizeDataSetValues(*estab, nClientDataSet);
}

void TnMobDMPESSOAFinanceira::nDataSetProviderAfterUpdateRecord(TnDelta &linha)
{
    TnMobDMPESSOA::nDataSetProviderAfterUpdateRecord(linha);
    if (linha.Kind == ukDelete)
        return;
    const int64_t pessoa = linha.NewValue("CODIGOPESSOAFIN").AsInteger();
    BaixarServicos(linha, pessoa);
    // The copy from the establishment has a second half that needs the saved person: a new one
    // gets address and contacts, an existing one only the client category, so its own addresses
    // are not touched.
    if (copiado)
        linha.Kind == ukInsert ? CopiarEndereco(pessoa) : CopiarCategoria(pessoa);
}

// Carries the write-off to the person's services. A changed date or note is written to the
// contracts, and a cleared date clears theirs as well. If nothing changed and there is no date,
// nothing is done. If nothing changed but there is a date, only the fixed services are gone
// through again.
void TnMobDMPESSOAFinanceira::BaixarServicos(const TnDelta &linha, int64_t pessoa)
{
    const Variant baixa = linha.NewValue("DATABAIXA");
    if (linha.Mudou("DATABAIXA") || linha.Mudou("OBSERVBAIXACLIENTE"))
        ExecutarSQLDireto(
            "update SERVICOCONTRATO set DATABAIXACLIENTE = :DATA, OBSERVBAIXACLIENTE = :OBSERVACAO where CODIGOCLIENTE = :CLIENTE",
            {baixa, linha.NewValue("OBSERVBAIXACLIENTE"), pessoa});
    else if (baixa.IsNull())
        return;
    DepoisDeGravar([] { AtualizarDM(QString("TnFinDMServicoContrato")); });
    // The result lists the services that could not be closed and is empty when there were none.
    // They don't stop the save; the user is told afterwards.
    if (const QString abertos = nFinSFuncoes_U::DarBaixaServicosFixos(pessoa, baixa.AsDateTime()); !abertos.isEmpty())
        AvisarDepois("Não foi possível dar baixa no(s) seguinte(s) Serviço(s) Fixo(s):\r\n"
                     "(data da baixa do cliente é menor que a data de início do contrato)\r\n\r\n"
                     + abertos);
}

void TnMobDMPESSOAFinanceira::CopiarCategoria(int64_t pessoa)
{
    const Variant categoria = PegarValorCampo("ESTAB", "CODIGOCATEGEMPRESACLIENTE", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                                              {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger()});
    // The registry of clients is refreshed only if a row was really updated; a person without a
    // client record has none.
    if (!categoria.IsNull()
        && UpDateValorCampo("PESSOAFINCLIENTE", "CODIGOCATEGEMPRESACLIENTE", categoria, "CODIGOPESSOAFIN = :PESSOA", {pessoa}) > 0)
        DepoisDeGravar([] { AtualizarDM(QString("TnFinDMPessoaFinCliente")); });
}

void TnMobDMPESSOAFinanceira::nClientDataSetAfterPost()
{
    TnMobDMPESSOA::nClientDataSetAfterPost();
    // One copied establishment serves one save. If the mark stayed, the next edit of the person
    // would overwrite the category again.
    copiado = false;
}

void TnMobDMPESSOAFinanceira::AvisarDepois(const QString &aviso)
{
    // The text is captured by value, since the function has long returned when the message is
    // shown. Where no visual work is allowed, it is dropped.
    DepoisDeGravar([this, aviso] {
        if (PodeConfigurarVisual())
            nMessageDlg(aviso, mtWarning);
    });
}

void TnMobDMPESSOAFinanceira::nClientDataSetAfterCancel()
{
    TnMobDMPESSOA::nClientDataSetAfterCancel();
    copiado = false;
}

void TnMobDMPESSOAFinanceira::AtualizarNaHulmo()
{
    if (!Form()->Gravar())
        return;
    Integracao integracao;
    integracao.FDeveIntegrarHulmo = true;
    integracao.FCodigoClienteIncl = Campo("CODIGOPESSOAFIN").AsString();
    integracao.Integrar();
    // Errors come first, then warnings, then successes, each in a box of its own; an empty list
    // shows none.
    for (const auto &[linhas, tipo] :
         {std::pair{integracao.FErros, mtError}, {integracao.FWarnings, mtWarning}, {integracao.FSucessos, mtConfirmation}})
        if (!linhas.isEmpty())
            nMessageDlg(linhas.join("\r\n") + "\r\n", tipo);
}

void TnMobDMPESSOAFinanceira::nClientDataSetBeforeDelete()
{
    TnMobDMPESSOA::nClientDataSetBeforeDelete();
    const int64_t pessoa = Campo("CODIGOPESSOAFIN").AsInteger();
    // Looked up while the person still exists, for use after the delete. 0 means that there is
    // nobody to deactivate in the other system.
    chaveHulmo = Integracao::EhClienteInterno(pessoa) ? Integracao::PegarChavePessoa(pessoa) : 0;
}

void TnMobDMPESSOAFinanceira::nClientDataSetAfterDelete()
{
    TnMobDMPESSOA::nClientDataSetAfterDelete();
    // The key is taken and reset in one step, so that it can't serve a later delete, even if the
    // call below fails.
    const int64_t chave = std::exchange(chaveHulmo, 0);
    if (chave == 0)
        return;
    try {
        Integracao::AtualizarStatusCliente(chave, false);
        nShowMessage(QString("Cliente %1 desativado com sucesso.").arg(chave));
    } catch (const std::exception &erro) {
        nShowException(erro); // the person is gone all the same
    }
}

void TnMobDMPESSOAFinanceira::nClientDataSetBeforePost()
{
    TnMobDMPESSOA::nClientDataSetBeforePost();
    if (GetFormInsercao() && !LimparStrToInteger(Campo("INSCFEDERAL").AsString()).isEmpty())
        LigarCliente();
}

// Links a new person to the client with the same number. Without a match the link stays empty, a
// single match is taken without asking, and among several the user chooses from a list filtered by
// the number. Leaving that list without a choice sets no link.
void TnMobDMPESSOAFinanceira::LigarCliente()
{
    const QString numero = Campo("INSCFEDERAL").AsString();
    const auto clientes = ExecutarSQL("select CODIGOPESSOA from PESSOA where INSCRFEDERAL = :NUMERO order by CODIGOPESSOA", {numero});
    if (clientes->IsEmpty())
        return;
    Variant cliente = clientes->Fields(0).AsVariant();
    const bool varios = clientes->RecordCount() > 1;
    if (!varios
        || Consultar("realtymenuDCFORNECEDORCLIENTE", "CODIGOPESSOA", cliente,
                     {.Filtrar = "t_t.INSCRFEDERAL = " + ValorParaSQL(numero, ftString)}))
        Campo("CODIGOPESSOA") = cliente;
}

void TnMobDMPESSOAFinanceira::CopiarEndereco(int64_t pessoa)
{
    const auto dados =
        ExecutarSQL("select E.*, T.DESCRTIPOLOGRAD from ESTAB E left join TIPOLOGRADOURO T on T.CODIGOTIPOLOGRAD = E.CODIGOTIPOLOGRAD "
                    "where E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB",
                    {Campo("CODIGOEMPRESA").AsInteger(), Campo("CODIGOESTAB").AsInteger()});
    const TnClientDataSet &estab = *dados;
    realtymenuEntidadePessoaEndereco::TnPessoaEndereco endereco(pessoa, 0, teComercial);
    endereco.Endereco.SetDescrTipoLograd(estab["DESCRTIPOLOGRAD"].AsString());
    endereco.Endereco.DescrLograd = estab["ENDERECOESTAB"].AsString();
    endereco.Endereco.Numero = int(estab["NUMENDERESTAB"].AsInteger());
    endereco.Endereco.Complemento = estab["COMPLENDERESTAB"].AsString();
    endereco.Endereco.NomeBairro = estab["BAIRROENDERESTAB"].AsString();
    endereco.Endereco.SiglaEstado = estab["SIGLAESTADO"].AsString();
    endereco.Endereco.CodigoMunic = estab["CODIGOMUNIC"].AsInteger();
    endereco.Endereco.Cep = estab["CEPENDERESTAB"].AsString();
    endereco.AtualizarOuInserirEndereco();

    // A number that can't be one must not keep the person from being registered.
    try {
        // The contacts have a transaction of their own. If one is refused, the Commit is skipped
        // and the error becomes a later warning, while person and address go on being saved.
        TnTransacao transacao;
        CopiarContatos(estab, pessoa);
        transacao.Commit();
    } catch (const Exception &erro) {
        AvisarDepois("Os contatos do estabelecimento não foram copiados:\r\n" + erro.Message());
    }
}

// Numbers the contacts from 1, which fits because it runs only for a person just inserted. Empty
// values use up no number: a fax, a phone and the e-mail text "x;;y" give the numbers 1 to 4.
void TnMobDMPESSOAFinanceira::CopiarContatos(const TnClientDataSet &estab, int64_t pessoa)
{
    int contatos = 0;
    const auto incluir = [&](TTipoContato tipo, const QString &valor) {
        if (!valor.trimmed().isEmpty())
            InsertRegistro("PESSOACONTATO", "CODIGOPESSOAFIN, CODIGOPESSOACONTATO, TIPOCONTATO, VALOR, MSN, PELVO",
                           {pessoa, ++contatos, tipo, valor.trimmed(), "0", "0"});
    };
    // Numbers from before the eighth digit get the one that they were given then.
    const auto telefone = [&](const char *ddd, const char *numero) {
        const QString area = estab[ddd].AsString();
        const int64_t resto = estab[numero].AsInteger();
        // The number is filled up on the left to eight digits: area 11 with 5551234 becomes
        // 1135551234, and one that has eight already stays as it is. A number of 0 means none, and
        // only the area code is formatted.
        return resto == 0 ? zIriUtils::SetMascaraTelefone(ttDDD, area)
                          : zIriUtils::SetMascaraTelefone(ttNumeroFone, area + QString::number(resto).rightJustified(8, u'3'));
    };
    incluir(tcFax, telefone("DDDFAX", "NUMEROFAX"));
    incluir(tcFoneComercial, telefone("DDDFONE", "NUMEROFONE"));
    for (const QString &email : estab["EMAIL"].AsString().split(u';'))
        incluir(tcEmailEmpresa, email);
}

// Here a duplicate is allowed if the user says so: returning means yes, and validation continues.
// Any other answer ends the save with EAbort, which by convention shows no further message.
void TnMobDMPESSOAFinanceira::InscricaoRepetida()
{
    if (nMessageDlg("Inscrição Federal já está em uso por outra pessoa!\r\nConfirma?", mtConfirmation, {"Sim", "Não"}) != 0)
        throw EAbort();
}

void TnMobDMPESSOAFinanceira::ValidarEnderecos(bool internacional)
{
    if (nFinSFuncoes_U::PessoaFinTemEnderecoPadrao(Campo("CODIGOPESSOAFIN").AsInteger()))
        throw EnField(Campo("INSCFEDERAL"),
                      QString("Não é possível selecionar este tipo da inscrição federal pois o endereço padrão da pessoa é %1")
                          .arg(internacional ? "internacional" : "brasileiro"));
}

}
