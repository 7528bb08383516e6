/*
 * Runs the form of a property: its buttons, its tabs, the dependent fields and the checks before
 * saving. Changes of the option's dates and of the development act through handlers attached at
 * creation, and a flag keeps the dates from triggering each other. A new property gets its code as
 * reference, which is followed up on leaving the code and once more at saving. Saving first
 * settles code and reference, then checks the period, the base's rules, reference, account and
 * development in that order.
 */
#include "realtymenuDMIMOVEL_U.h"
#include "nDialogos.h"
#include "nPrograma.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "npqUtil.h"
#include "realtymenuSSql_U.h"
#include "zIriSFuncoes_U.h"
#include "zIriUtils.h"
#include <QScopedValueRollback>

using namespace realtymenuSSql_U;
using namespace zIriSFuncoes_U;
using namespace zIriUtils;

namespace realtymenuDMIMOVEL_U {

namespace {

constexpr const char *PeriodoOpcao[] = {"DTOPCAOINICIO", "DTOPCAODIAS", "DTOPCAOFIM"};

/// The values come first: ConfigurarCampo finds them there.
constexpr std::pair<const char *, const char *> Abas[] = {
    {"TnMobDMIMOVELVALORES", "Valores"},
    {"TnMobDMIMOVELDOC", "Documentos"},
    {"TnMobDMImovelImagem", "Documentos Diversos"},
    {"TnMobDMIMOVELCOMODOS", "Cômodos"},
    {"TnMobDMIMOVELINFRAESTRU", "Infraestruturas"},
    {"TnMobDMIMOVELAREA", "Áreas "},
    {"TnMobDMIMOVELMETRAGEM", "Áreas "},
    {"TnMobDMIMOVELPISCOFINS", "PIS/COFINS - F200/205/210"},
    {"TnMobDMIMOVELCONFRONTACAO", "Confrontações "},
    {"TnMobDMIMOVELPESSOAProp", "Proprietário(s)"},
    {"TnMobDMIMOVELPESSOAAng", "Angariador(es)"},
    {"TnMobDMIMOVELOBS", "Observações"},
    {"TnMobDMIMOVELCHAVE", "Chaves"},
    {"TnMobDMIMOVELFOTO", "Fotos"},
};

// Finds sales with a payment received in a month that was assessed for the office. Month and year
// are both compared, otherwise a payment of one March would match the assessment of another.
constexpr const char *VendasApuradas =
    "VENDAAPURACAO VA JOIN VENDAPARCELARECEBERBAIXA B ON B.CODIGOESCRIT=VA.CODIGOESCRIT "
    "AND {EXTRACT(MONTH, B.DATABAIXA)}={EXTRACT(MONTH, VA.COMPETENCIA)} AND {EXTRACT(YEAR, B.DATABAIXA)}={EXTRACT(YEAR, VA.COMPETENCIA)} "
    "JOIN VENDA V ON V.CODIGOESCRIT=B.CODIGOESCRIT AND V.CODIGOVENDA=B.CODIGOVENDA "
    "JOIN VENDAIMOVEL VI ON VI.CODIGOESCRIT=V.CODIGOESCRIT AND VI.CODIGOVENDA=V.CODIGOVENDA";

}

void TnMobDMIMOVEL::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    sugestoes.Adiar = true;
    sugestoes.Seguir("CODIGOENDERECO", {"CODIGOEMPREEND"}, [this] { return EnderecoDoEmpreendimento(); });
    Campo("CODIGOEMPREEND").OnChange = [this](TField &) { SugerirEnderecoEmpreend(); };
    for (const char *campo : PeriodoOpcao)
        Campo(campo).OnChange = [this](TField &mudado) { AcertarPeriodo(mudado); };
    // Covers a code that is typed by hand, after one was already proposed on insert.
    PegarDefinicao("CODIGOIMOVEL").OnExit = [this](TField &) { ProporReferencia(); };
}

bool TnMobDMIMOVEL::Mudou(const char *campo) const
{
    // A row that is being inserted has no stored value to compare with, so each of its fields
    // counts as changed.
    return nClientDataSet.State() == dsInsert || !(Campo(campo).OldValue() == Campo(campo).NewValue());
}

// ---- the form

void TnMobDMIMOVEL::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    CriarBotoes(form);
    EdReadOnlyField("DTCADASTRO", !Importacao());
    for (const auto &[classe, caption] : Abas)
        CriarDetalhe(classe, "CODIGOESCRIT;CODIGOIMOVEL", caption);
}

void TnMobDMIMOVEL::CriarBotoes(TnFormulario &form)
{
    const auto criar = [&](const char *caption, const char *tecla, const char *icone, std::function<void()> acao) {
        form.CriarToolButton(caption, caption, tecla, std::move(acao), icone);
    };
    criar("Álbum de Fotos", "F6", "abrir", [this] { AbrirAlbum(); });
    criar("Visualizar Baixas / Reativações", "Shift+Ctrl+E", "imprimir", [this] { VisualizarBaixas(); });
    if (ModuloAtivo(npmnLoc) || ModuloAtivo(npmnVen))
        criar("Buscar Interessados", "Shift+Ctrl+F", "buscar", [this] { PesquisarInteressado(Escritorio(), Imovel()); });
    criar("Mostrar localização do imóvel no Google Maps", "F8", "abrir", [this] { MostrarNoMapa(); });
}

void TnMobDMIMOVEL::AbrirAlbum()
{
    const int64_t empreendimento = Campo("CODIGOEMPREEND").AsInteger();
    AbrirAlbumFotos(SelectFotoPequenaImovelEmpreend(Escritorio(), Imovel(), empreendimento),
                    SelectFotoGrandeImovelEmpreend(Escritorio(), Imovel(), empreendimento), {});
}

void TnMobDMIMOVEL::VisualizarBaixas()
{
    if (Campo("CODIGOIMOVEL").IsNull())
        throw Exception("Selecione um imóvel antes!");
    ShowReport("realtymenuRRImoveisBaixaReativacao", {{"pCodigoEscrit", Escritorio()}, {"pCodigoImovel", Imovel()}});
}

void TnMobDMIMOVEL::MostrarNoMapa()
{
    for (const char *campo : {"CODIGOENDERECO", "NRENDERECO"})
        if (Campo(campo).IsNull())
            throw EnField(
                Campo(campo),
                "Para mostrar a localização no Google Maps, é necessário informar o endereço e o número deste imóvel no cadastro.");
    MostrarImovelGoogleMaps(Campo("CODIGOENDERECO").AsInteger(), Campo("NRENDERECO").AsString());
}

void TnMobDMIMOVEL::MostrarSituacao()
{
    // The colours have blue in the highest byte and red in the lowest.
    constexpr int Vermelho = 0x0000FF, Azul = 0xFF0000;
    const bool baixado = Campo("BAIXADO").AsBoolean();
    if (Form())
        Form()->Anotar("CODIGOIMOVEL", baixado ? "Baixado" : "Ativo", baixado ? Vermelho : Azul);
}

// ---- rules of the fields

void TnMobDMIMOVEL::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (!Importacao()) {
        if (Trata(campo, "OPCAO"))
            ConfigurarOpcao();
        // The details are created along with the form, so there may be none yet. Null makes the
        // values tab go through all its fields again.
        if (Trata(campo, "NEGOCIACAO") && DetalheCount() > 0)
            GetDetalhes(0)->ConfigurarCampo(nullptr);
        // The structure is queried only when the whole row is configured, not after each change of
        // a field.
        if (!campo)
            ConfigurarCampoCodigoEmpreend();
    }
    MostrarSituacao();
}

void TnMobDMIMOVEL::ConfigurarCampoCodigoEmpreend()
{
    // A row that is not stored yet cannot stand in a structure, which spares the query.
    const bool naEstrutura = nClientDataSet.State() != dsInsert
        && PegarTemRegistro("EMPREENDIMENTOESTRUTURA", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", {Escritorio(), Imovel()});
    EdEnabledField("CODIGOEMPREEND", !naEstrutura);
}

Variant TnMobDMIMOVEL::EnderecoDoEmpreendimento() { return EdFindValueDataSetLookup("CODIGOEMPREEND", "CODIGOENDERECO"); }

void TnMobDMIMOVEL::SugerirEnderecoEmpreend() { sugestoes.Sugerir("CODIGOENDERECO"); }

void TnMobDMIMOVEL::ConfigurarAutoValor(TField *campo)
{
    TnDMClientDataSet::ConfigurarAutoValor(campo);
    if (campo || !nClientDataSet.Editando())
        return;
    // Only new properties get today's date; a stored one without a date stays without.
    if (nClientDataSet.State() == dsInsert && Campo("DTANGARIACAO").IsNull())
        Campo("DTANGARIACAO") = PegarDataServidor(true);
    // Unlike the date above, this also fills stored rows once they are edited.
    if (Campo("OPCAO").IsNull())
        Campo("OPCAO") = "0";
}

void TnMobDMIMOVEL::ConfigurarOpcao()
{
    // Clearing the fields below fires their OnChange. Without the flag AcertarPeriodo would run on
    // a half cleared period; the rollback resets it even when an exception leaves the method.
    const QScopedValueRollback acertando(acertandoPeriodo, true);
    for (const char *campo : PeriodoOpcao)
        if (EdRequiredField(campo, TemOpcao()); !EdEnabledField(campo, TemOpcao()))
            EdClearField(campo);
}

void TnMobDMIMOVEL::AcertarPeriodo(const TField &mudado)
{
    if (acertandoPeriodo)
        return;
    const QScopedValueRollback acertando(acertandoPeriodo, true);
    TField &inicio = Campo("DTOPCAOINICIO"), &dias = Campo("DTOPCAODIAS"), &fim = Campo("DTOPCAOFIM");
    // A start alone determines nothing yet.
    if (&mudado == &inicio && dias.IsNull() && fim.IsNull())
        return;
    // Days and end are both reckoned from the start, so with an option neither can be entered
    // first.
    if (TemOpcao() && inicio.IsNull())
        throw EnField(inicio, "Informe a data de inicio do período de exclusividade.");
    // The days win over the end: when the start moves and the days are known, they stay and the
    // end moves along.
    if (&mudado == &dias || (&mudado == &inicio && !dias.IsNull())) {
        fim = inicio.IsNull() ? Variant() : Variant(CalculaFimIntervalo(inicio.AsDateTime(), dias.AsInteger(), Escritorio()));
        return;
    }
    // What remains is a changed end, or a start entered while only the end is known. The days are
    // counted only if the end is not before the start; otherwise they are emptied, and ValidarDado
    // names the reason at saving.
    const bool emOrdem = !inicio.IsNull() && fim.AsDateTime() >= inicio.AsDateTime();
    const int64_t contados = emOrdem ? CalculaDiasPeriodo(inicio.AsDateTime(), fim.AsDateTime(), Escritorio()) : 0;
    dias = contados < 1 ? Variant() : Variant(contados);
}

// ---- the reference

void TnMobDMIMOVEL::ProporReferencia()
{
    TField &ref = Campo("REF");
    // Only an empty reference or the last proposal is replaced. After code 12 has proposed "12",
    // code 15 turns it into "15", but a typed "A7" stays.
    if (nClientDataSet.State() != dsInsert || !(ref.IsNull() || ref.AsString() == proposta))
        return;
    proposta = Campo("CODIGOIMOVEL").AsString(); // codes count within an office, references are unique over all
    // If another property has this reference, the proposal becomes empty and so does the field.
    if (PegarTemRegistro("IMOVEL", "REF = :REF", {proposta}))
        proposta.clear();
    // Assigns only on a difference, so that an unchanged reference is not written again.
    if (ref.AsString() != proposta)
        ref = proposta.isEmpty() ? Variant() : Variant(proposta);
}

void TnMobDMIMOVEL::AcompanharCodigo()
{
    // A typed reference does not depend on the code, so there is nothing to move on.
    if (nClientDataSet.State() != dsInsert || proposta.isEmpty() || Campo("REF").AsString() != proposta)
        return;
    // Between the proposal and saving another property may have been stored under this code.
    if (TField &codigo = Campo("CODIGOIMOVEL");
        PegarTemRegistro("IMOVEL", "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL", {Escritorio(), Imovel()})) {
        codigo.Clear(); // another station took it
        // Calls the base directly, which gives the emptied code a new value without running this
        // class's own defaults again.
        TnDMClientDataSet::ConfigurarAutoValor(nullptr);
    }
    ProporReferencia();
}

// ---- saving

void TnMobDMIMOVEL::nClientDataSetNewRecord()
{
    TnDMClientDataSet::nClientDataSetNewRecord();
    // Otherwise the proposal of the previous new row could be mistaken for one of this row.
    proposta.clear();
}

void TnMobDMIMOVEL::nClientDataSetAfterInsert()
{
    TnDMClientDataSet::nClientDataSetAfterInsert();
    if (Form()) // on leaving the code it would look like something that was typed
        ProporReferencia();
}

void TnMobDMIMOVEL::ValidarDado()
{
    // Comes first, as it can change both the code and the reference that are checked below.
    AcompanharCodigo();
    // Before the required fields: such a period has no days, and asking for them would hide the reason.
    if (const TField &fim = Campo("DTOPCAOFIM"); !fim.IsNull() && fim.AsDateTime() < Campo("DTOPCAOINICIO").AsDateTime())
        throw EnField(fim, "A data final do período de exclusividade não pode ser anterior à data inicial.");
    TnDMClientDataSet::ValidarDado();
    // An unchanged reference must not be checked, since the query does not leave out the
    // property's own row and would report it as the duplicate.
    if (Mudou("REF"))
        ValidarReferencia();
    if (!Campo("CODIGOCONTA").IsNull())
        ValidarConta();
    // From here on everything concerns a changed development.
    if (!Mudou("CODIGOEMPREEND"))
        return;
    ValidarEmpreendimento();
    if (!EnderecoDoEmpreendimento().IsNull()) // one that only leaves its development stands where it stood
        sugestoes.Oferecer();
}

void TnMobDMIMOVEL::ValidarReferencia() const
{
    const TField &ref = Campo("REF");
    // Any number of properties may have a blank reference.
    if (Trim(ref.AsString()).isEmpty())
        return;
    const Variant outro = PegarValorCampo("IMOVEL", "CODIGOESCRIT, CODIGOIMOVEL", "REF = :REF", {ref.AsString()});
    if (!outro[0].IsNull())
        throw EnField(ref,
                      QString("Valor informado para a referência é inválido, já está sendo utilizado pelo Imóvel %1 empresa %2. Verifique!")
                          .arg(outro[1].AsString(), outro[0].AsString()));
}

void TnMobDMIMOVEL::ValidarConta() const
{
    constexpr int Sintetica = 1;
    const TField &campo = Campo("CODIGOCONTA");
    const Variant conta = PegarValorCampo("FPRCONTA", "TIPOCONTA, CODIGOESCRITORIO", "CODIGOCONTA = :CONTA", {campo.AsInteger()});
    // An account with no office, or with office 0, passes for every office.
    if (conta[1].AsInteger() > 0 && conta[1].AsInteger() != Escritorio())
        throw EnField(campo, "Conta inválida!\n\rA conta informada não pertence ao escritório selecionado!");
    // An account that is not found yields null, which counts as Sintetica and is refused as well.
    if (VarToIntDef(conta[0], Sintetica) == Sintetica)
        throw EnField(campo, "Conta inválida!\n\rA conta informada deve ser do tipo analítica!");
}

void TnMobDMIMOVEL::ValidarEmpreendimento() const
{
    const TField &campo = Campo("CODIGOEMPREEND");
    // Taking the property out of its development passes here, but the question below is still
    // asked.
    if (!campo.IsNull()
        && PegarTemRegistro("EMPREENDIMENTOESTRUTURA", "CODIGOESCRIT = :ESCRIT and CODIGOEMPREEND = :EMPREEND",
                            {Escritorio(), campo.AsInteger()}))
        throw EnField(campo, "Não é possível associar um imóvel a um empreendimento que já tenha estrutura gerada.");
    // The dialog returns the position of the button, so 0 is "Sim"; any other answer aborts the
    // saving.
    if (PegarTemRegistro(VendasApuradas, "VA.CODIGOESCRIT = :ESCRIT and VI.CODIGOIMOVEL = :IMOVEL", {Escritorio(), Imovel()})
        && nMessageDlg(
               "Empreendimento do imóvel foi alterado, porém a apuração dos impostos já foi efetivada.\r\nDeseja prosseguir com a alteração ?",
               mtConfirmation, {"Sim", "Não"})
            != 0)
        Abort();
}

void TnMobDMIMOVEL::nClientDataSetBeforePost()
{
    TnDMClientDataSet::nClientDataSetBeforePost();
    Campo("DATAHORAALTER") = Now();
}

N_CLASSE(TnMobDMIMOVEL);

}
