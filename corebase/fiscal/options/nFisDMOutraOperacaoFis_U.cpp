/*
 * Guards the entries of other fiscal operations, so that they can't change a period whose tax is
 * already assessed. The form's events give early checks on the accounting table and the date;
 * ValidarDado then repeats the date check where there is a screen and adds the operation, the
 * amounts, the user's limit and the assessment. Deleting goes through a shorter path with the
 * limit and the assessment. The regime is looked up through shared caches, which are set to the
 * entry's company and month before they are asked.
 */
#include "nFisDMOutraOperacaoFis_U.h"
#include "nCampoNaTela.h"
#include "nDMControleUsuario_U.h"
#include "nDateUtil.h"
#include "nExcecoes.h"
#include "nFisDMControleApuracao_U.h"
#include "nFisDMControleEstab_U.h"
#include "nFisSfuncoesBloqueios_U.h"
#include "nFisSfuncoesCampos_U.h"
#include "nFisSfuncoesContabilizacao_U.h"
#include "nSelecao.h"
#include "nUtilLucroPresumido_U.h"
#include "nUtilLucroReal_U.h"

using nDMControleUsuario_U::ControleUsuario;
using nFisDMControleApuracao_U::ControleApuracao;

namespace nFisDMOutraOperacaoFis_U {
namespace {

constexpr char TabelaCtb[] = "CODIGOTABCTBFIS", Operacao[] = "CODIGOOPERACAOFIS", DataLcto[] = "DATALCTOFIS";
// Both ends belong to a range: 2007 is taken, 2008 to 2010 are not, and 2011 is again.
constexpr std::pair<int, int> OperacoesDoSPED[] = {{2000, 2007}, {2011, 2053}, {2060, 2064}, {2067, 2088}, {2100, 2128}, {2300, 2307},
                                                   {2311, 2353}, {2360, 2364}, {2367, 2388}, {2400, 2427}, {8000, 8012}, {8126, 8141}};

TDateTime OpcaoEmVigor(auto &cache, int64_t empresa, TDateTime data)
{
    // The cache is shared, so its company and dates must be set before each search, or it would
    // answer for whoever asked last. For 15 March the window is 1 to 31 March.
    cache.CodigoEmpresa = empresa;
    cache.DataInicial = StartOfTheMonth(data);
    cache.DataFinal = EndOfTheMonth(data).Data();
    return cache.ProcurarDataOpcao(data);
}

}

std::vector<TField *> TnFisDMOutraOperacaoFis::CamposCom(const char *parte) const
{
    std::vector<TField *> campos;
    // Matches any part of the name without regard to case, so "VALOR" also finds
    // VALOROUTRAOPERACAOFIS2. The pointers belong to the dataset and must not be deleted or kept
    // beyond its fields.
    for (int i = 0; i < nClientDataSet.FieldCount(); ++i)
        if (TField &campo = nClientDataSet.Fields(i); !campo.Descreve && campo.FieldName.contains(parte, Qt::CaseInsensitive))
            campos.push_back(&campo);
    return campos;
}

bool TnFisDMOutraOperacaoFis::ApuradoEm(TDateTime data) const
{
    const int64_t imposto = GetTipoImposto();
    const auto apurado = [&](int64_t estab) { return ControleApuracao().ProcurarApuracao(Empresa(), estab, imposto, data, true); };
    // Without a tax nothing counts as assessed. A tax of the whole company is also looked up at
    // establishment 1, so its assessment there closes an entry of establishment 3.
    return imposto != 0 && (apurado(Estab()) || (nFisDMControleApuracao_U::EhImpostoDaEmpresa(imposto) && apurado(1)));
}

QString TnFisDMOutraOperacaoFis::GetSiglaEstado() const
{
    // Without a row, and outside editing, there is no establishment to read, so the one in the
    // global variables is used.
    const bool temLinha = nClientDataSet.Active() && (!nClientDataSet.IsEmpty() || nClientDataSet.Editando());
    return nFisDMControleEstab_U::ControleEstab().AsString(temLinha ? Empresa() : VarToIntDef(ExternalVar("gCodigoEmpresa")),
                                                           temLinha ? Estab() : VarToIntDef(ExternalVar("gCodigoEstab")), "SiglaEstado");
}

TDateTime TnFisDMOutraOperacaoFis::GetDataOpcaoLP() const
{
    return OpcaoEmVigor(nUtilLucroPresumido_U::ControleLucroPresumido(), Empresa(), Data());
}

TDateTime TnFisDMOutraOperacaoFis::GetDataOpcaoLR() const { return OpcaoEmVigor(nUtilLucroReal_U::ControleLucroReal(), Empresa(), Data()); }

bool TnFisDMOutraOperacaoFis::OperFisSPEDPisCofins() const
{
    const int64_t codigo = Campo(Operacao).AsInteger();
    return std::ranges::any_of(OperacoesDoSPED, [=](const auto &faixa) { return codigo >= faixa.first && codigo <= faixa.second; });
}

bool TnFisDMOutraOperacaoFis::ApuracaoPorSPEDPisCofins() const
{
    auto &real = nUtilLucroReal_U::ControleLucroReal();
    // Asks for the option in force on the first of the month, so that entries of the 2nd and the
    // 20th get the same answer even if an option starts in between.
    return real.TipoApuracao(OpcaoEmVigor(real, Empresa(), StartOfTheMonth(Data()))) == 2;
}

void TnFisDMOutraOperacaoFis::ConfigurarTabela()
{
    TnDMClientDataSet::ConfigurarTabela();
    for (TField *campo : CamposCom(TabelaCtb))
        campo->Definicao.ValidChars.clear(); // a part of the description will do
}

void TnFisDMOutraOperacaoFis::AntesConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::AntesConfigurar(form);
    for (TField *campo : CamposCom(TabelaCtb))
        campo->OnSetText = [this](TField &tabela, const QString &texto) { DoCODIGOTABCTBFISSetText(tabela, texto); };
    PegarDefinicao(DataLcto).OnExit = [this](TField &) { DoDATALCTOFISOnExit(); };
}

void TnFisDMOutraOperacaoFis::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    FControleOperacao.SetCodigoOperacao(Campo(Operacao));
    FControleOperacao.CriarControleOperacao();
}

void TnFisDMOutraOperacaoFis::nClientDataSetAfterOpen()
{
    TnDMClientDataSet::nClientDataSetAfterOpen();
    FControleOperacao.SetCodigoOperacao(Campo(Operacao));
}

void TnFisDMOutraOperacaoFis::DoCODIGOTABCTBFISSetText(TField &campo, const QString &texto)
{
    nFisSfuncoes_U::CODIGOTABCTBFISSetText(campo, texto);
    // Text that leads to no table leaves the field null, and Abort stops there without a message.
    // Empty text is let through, so that the user can clear the field.
    if (!texto.isEmpty() && campo.IsNull())
        Abort();
}

void TnFisDMOutraOperacaoFis::DoDATALCTOFISOnExit()
{
    // Who stores from within it is refused for that anyway.
    if (nClientDataSet.Editando() && !DmMaster() && Data() && CampoComFoco() != &Campo(DataLcto))
        ValidarPeriodoSelecionado();
}

void TnFisDMOutraOperacaoFis::nClientDataSetBeforeDelete()
{
    TnDMClientDataSet::nClientDataSetBeforeDelete();
    ControleApuracao().Refresh(); // another station may have assessed the period
    ControleUsuario().ChecarLimiteUsuarioLctoFis(Empresa(), Estab(), Data(), Data());
    if (ExisteApuracao())
        throw EnField(Operacao, "Não é possível excluir registros em períodos já apurados.");
}

void TnFisDMOutraOperacaoFis::ValidarDado()
{
    TnDMClientDataSet::ValidarDado();
    if (Campo(Operacao).AsInteger() == 0)
        throw EnField(Operacao, "Código da Operação inválido!");
    // The steps run from the form of the entry to its effect on other data, and the first failure
    // ends them. Where no screen can be configured the selected period isn't checked.
    if (PodeConfigurarVisual())
        ValidarPeriodoSelecionado();
    if (!FControleOperacao.ValidarOperacaoGrupo())
        throw EnField(Operacao,
                      "Código de Operação inválido para Outras Operações! Utilize a consulta para ver os códigos de operações válidos.");
    if (OperFisSPEDPisCofins() && ApuracaoPorSPEDPisCofins())
        throw EnField(Operacao, "A apuração desta competência está configurada para apurar por Detalhamento Pis Cofins conforme SPED!");
    if (!EhLucroReal && !EhSSimples && !EhLalur)
        ValidarValores();
    ControleUsuario().ChecarLimiteUsuarioLctoFis(Empresa(), Estab(), Data(), Data());
    // An import skips the comparison with assessed periods, though not the user's limit just
    // above.
    if (!Importacao())
        ValidarApurado();
}

void TnFisDMOutraOperacaoFis::ValidarPeriodoSelecionado() const
{
    const TDateTime de = Selecao().Param("DataLctoFis_MAIORIGUAL").AsDateTime(),
                    ate = Selecao().Param("DataLctoFis_MENORIGUAL").AsDateTime();
    // Without a start date in the selection there is no limit. PassarAoMes is called last, and so
    // only for a date outside the period; when it returns true the entry is accepted.
    if (de && (Data() < de || Data() > ate) && !nFisSfuncoes_U::PassarAoMes(Data()))
        throw EnField(DataLcto,
                      QString("A data de lançamento está fora do período selecionado, para selecionar novo período pressione F8!\r\n"
                              "O mesmo compreende de %1 a %2.")
                          .arg(FormatDateTime("dd/mm/yyyy", de), FormatDateTime("dd/mm/yyyy", ate)));
}

void TnFisDMOutraOperacaoFis::ValidarValores() const
{
    for (const char *nome : {"VALOROUTRAOPERACAOFIS", "VALOROUTRAOPERACAOFIS2", "VALOROUTRAOPERACAOFIS3"})
        if (const TField *valor = nClientDataSet.FindField(nome); !valor || valor->AsFloat() != 0)
            return;
    throw EnField("VALOROUTRAOPERACAOFIS", "O valor deve ser diferente de ZERO!");
}

void TnFisDMOutraOperacaoFis::ValidarApurado() const
{
    ControleApuracao().Refresh(); // another station may have assessed the period
    const bool apurado = ExisteApuracao();
    // A new date or operation would take the amount out of an assessment, or into one.
    const TDateTime antes = Campo(DataLcto).OldValue().AsDateTime();
    const bool mudou = antes != Data() || Campo(Operacao).OldValue() != Campo(Operacao).NewValue();
    // Both the old and the new date are tested: with March assessed, an entry can be moved neither
    // from March to April nor from April to March.
    if (nClientDataSet.State() == dsEdit && mudou && (apurado || ApuradoEm(antes)))
        throw EnField(DataLcto, "Não é possível alterar o valor das outras operações em períodos já apurados.");
    if (apurado && nClientDataSet.State() == dsInsert)
        throw EnField(DataLcto, "Não é possível inserir novos registros em períodos já apurados.");
    for (const TField *campo : CamposCom(TabelaCtb)) {
        // The table is verified whether or not the period is assessed; what an assessment forbids
        // is changing it.
        if (!campo->IsNull())
            nFisSfuncoes_U::VerificarTabelaCtbVariavel(Empresa(), campo->AsInteger(), "vlrContabil");
        if (apurado && campo->NewValue() != campo->OldValue())
            throw EnField(*campo, "Não é possível alterar o código da tabela contábil em períodos já apurados.");
    }
    // By now a new row in an assessed period has been refused, and so has an edit with another
    // date or operation. What remains is an edit in place, where fields other than amounts and
    // tables may still change.
    for (const TField *campo : CamposCom("VALOR"))
        if (apurado && campo->NewValue() != campo->OldValue())
            throw EnField(*campo, "Não é possível alterar o valor das outras operações em períodos já apurados.");
}

}
