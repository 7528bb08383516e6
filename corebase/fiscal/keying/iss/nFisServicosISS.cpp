/*
 * Builds a form in memory for the ISS values of one entry, from field definitions that the
 * database holds. TnPedido carries one showing and must be used in order: the constructor makes
 * the host module, CriarCampos adds the fields and opens the dataset, and Mostrar fills it, runs
 * the form and answers a copy. ExibirCadastroISS puts reading and storing around that, while
 * PedirValoresISS leaves storing to its caller. The last posted codes pass from one showing to the
 * next through the INI settings.
 */
#include "nFisServicosISS.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nDicionario.h"
#include "nFisCamposISS.h"
#include "nFisDMLctoFisCabecalho_U.h"
#include "nFisFactoryCampoISS.h"
#include "nPrograma.h"
#include "nSecaoUsuario.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFisDMLctoFisCabecalho_U;
using namespace nFisFactoryCampoISS;
using namespace nFisRepositorioISS_U;

namespace nFisServicosISS {
namespace {

using TnRepositorio = TnFisReopositorioISS;
// The text under this key has the form FIELD=value; for each field, written by GuardarUltimos and
// split by RepetirUltimos.
constexpr auto ChaveCopiar = "CopiarValorISS";
// A field with this Definicao.Tag is excepted when the header's handler turns empty amounts into
// zeros, so a blank there can be told from a 0.
constexpr int NaoZerar = 99;

// Only a combo box limits its values. The second part of each choice is the stored one, and it is
// compared without outer blanks, so "D " finds "D".
bool Oferece(const TField &campo, const QString &valor)
{
    return campo.Definicao.TipoControle != ntcComboBox
        || std::ranges::any_of(campo.Definicao.NomesValores, [&](const auto &opcao) { return Trim(opcao.second) == Trim(valor); });
}

/// A registry that no class declares, with rows in memory only.
template <class Base> class TnHospede final : public Base {
public:
    // Base is complete by now, so both calls work on a finished module and fields can be added as
    // soon as it is constructed.
    TnHospede()
    {
        this->Iniciar();
        this->DataModuleCreate();
    }
    // Read anew at each call, because CriarCampos sets the dataset's caption after the module
    // exists.
    QString Caption() const override { return this->nClientDataSet.Caption; }
};

TnDMPtr<TnDMClientDataSet> CriarDMFake(TTipoCadastro tipo, bool criarCabecalho)
{
    // A retained entry gets no header module, even when one is asked for. The cast in Mostrar then
    // gives null and the header's settings are skipped.
    if (!criarCabecalho || tipo == ttpRetido)
        return TnDMPtr<TnDMClientDataSet>(new TnHospede<TnDMClientDataSet>);
    if (tipo == ttpEntrada)
        return TnDMPtr<TnDMClientDataSet>(new TnHospede<TnFisDMLctoFisEntCabecalho>);
    return TnDMPtr<TnDMClientDataSet>(new TnHospede<TnFisDMLctoFisSaiCabecalho>);
}

/// One showing of the form.
class TnPedido {
public:
    // The members are set in the order of their declaration: Lido needs lancamento, and dados
    // refers into hospede, so those must come first.
    TnPedido(TTipoCadastro tipo, const TnClientDataSet &lancamento, bool criarCabecalho)
        : tipo(tipo), lancamento(lancamento), tabelas(TnRepositorio::GetRecInfoTabelasISS(tipo)),
          versao(TnRepositorio::CarregarVersao(Lido("CodigoEmpresa").AsInteger(), Lido("CodigoEstab").AsInteger())),
          hospede(CriarDMFake(tipo, criarCabecalho)), dados(hospede->nClientDataSet)
    {
        // System 7 in version 3 gives nDMDadosAdicionaisISS73. Secao makes the INI section from
        // this name, so a change to it leaves the remembered values behind.
        hospede->Name = QString("nDMDadosAdicionaisISS%1%2").arg(versao.Sistema).arg(versao.Versao);
        acao.Name = QString("actnFisDMAdicionaisISS_%1_%2_%3").arg(tipo == ttpSaida ? "Sai" : "Ent").arg(versao.Sistema).arg(versao.Versao);
        hospede->Action = &acao;
        hospede->SetIgnorarLookup(true); // municipalities add codes sooner than anybody registers them
        dados.nLogChanges = false;
        if (criarCabecalho)
            CriarCamposCabecalho();
    }

    bool CriarCampos(const QString &tituloComplementar)
    {
        // Counted before the new fields come, so it is the position of the first ISS field, behind
        // those of the header.
        const int primeiro = dados.FieldCount();
        if (!TnFisServicosISS::CriarCamposISS(dados, Lido("CodigoEmpresa").AsInteger(), Lido("CodigoEstab").AsInteger(), tipo, false,
                                              false))
            return false;
        dados.CreateDataSet();
        dados.Caption = "Dados adicionais ISS " + (tituloComplementar.isEmpty() ? versao.DescrisaoSistema : tituloComplementar);
        // The title goes before the separator that the field's definition may bring. Where every
        // field was there already, none was added and no title is set.
        if (primeiro < dados.FieldCount()) {
            QString &separador = dados.Fields(primeiro).Definicao.CaptionSeparador;
            separador =
                Trim("Dados adicionais ISS - " + versao.DescrisaoSistema + ' ' + tituloComplementar) + TemDados(": ", Trim(separador));
        }
        return true;
    }

    std::unique_ptr<TnClientDataSet> Mostrar(const TValoresISS *valores)
    {
        if (auto *cabecalho = dynamic_cast<TnFisDMLctoFisCabecalho *>(hospede.get()))
            ConfigurarExibirNF(*cabecalho);
        // The order counts. The row of stored values needs the entry's key too, so this handler
        // comes before InserirDadosLancamento. RepetirUltimos is attached after it, so that a row
        // of stored values doesn't begin with remembered ones.
        Estender(dados.OnNewRecord, [this] { PertencerAoLancamento(); });
        if (valores)
            InserirDadosLancamento(*valores);
        Estender(dados.AfterInsert, [this] { RepetirUltimos(); });
        Estender(dados.AfterPost, [this] {
            Gravou = true;
            GuardarUltimos();
        });
        TnFormulario &form = hospede->CriarForm();
        form.FecharAfterPost = true;
        if (TnAcaoForm *auditar = form.FindAction("actAuditarNotaFiscal"))
            auditar->SetVisible(false);
        hospede->ConfigurarActionForm(
            {nActFInserir, nActFExcluir, nActFConsultar, nActFAtualizar, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo}, false);
        dados.Edit(); // a new row, where nothing is stored
        nFisCamposISS::AplicarRegras(dados);
        ShowModal(*hospede);
        // Drops what was typed but not posted; a posted row stays. The rows alone therefore don't
        // tell whether the person confirmed, but Gravou does. The answer is a copy because the
        // dataset goes away with this object.
        dados.Cancel();
        return CloneCDS(dados);
    }

    bool Gravou = false; ///< the person posted

private:
    // The former handler is copied into the new one and runs first, so the addition finds its work
    // done.
    static void Estender(TnClientDataSet::Evento &evento, std::function<void()> mais)
    {
        evento = [anterior = evento, mais](TnClientDataSet &dados) {
            anterior(dados);
            mais();
        };
    }
    // A column that the entry's dataset lacks gives an empty Variant, so one like SUBSERIENF may
    // be absent.
    Variant Lido(const QString &nome) const
    {
        const TField *campo = lancamento.FindField(nome);
        return campo ? campo->AsVariant() : Variant();
    }
    QString Secao() const { return PegarSectionUsuario("frm" + hospede->Name); }

    void CriarCamposCabecalho()
    {
        TField &chave = dados.AddField(tabelas.CampoChave, ftLargeint);
        chave.DisplayLabel = "Lançamento";
        chave.Definicao.Dicionario = tabelas.CampoChave;
        Dicionario().Configurar(chave);
        chave.Required = true;
        chave.Definicao.Enabled = tipo != ttpRetido;
        // Hidden, yet present in the row, where PertencerAoLancamento fills them.
        for (TField *oculto :
             {&TnFisFactoryCampoISS::CriarCampoInteiro(dados, "CodigoEmpresa"),
              &TnFisFactoryCampoISS::CriarCampoInteiro(dados, "CodigoEstab"), &TnFisFactoryCampoISS::CriarCampoData(dados, "DataLctoFis")})
            oculto->Visible = oculto->Definicao.Visible = false;
    }

    void ConfigurarExibirNF(TnFisDMLctoFisCabecalho &cabecalho) const
    {
        cabecalho.Tag = 1;
        cabecalho.AcessoMenu = false;
        cabecalho.OnZerarCamposFloatNull = [](TnClientDataSet &dados) {
            ZerarCamposFloatNull(dados, [](const TField &campo) { return campo.Definicao.Tag == NaoZerar; });
        };
        cabecalho.ChaveLctoFis = Lido(tabelas.CampoChave).AsInteger();
        cabecalho.CodigoPessoa = Lido("CODIGOPESSOA").AsInteger();
        cabecalho.DataLctoFis = Lido("DATALCTOFIS").AsDateTime();
        cabecalho.NumeroNF = Lido("NUMERONF").AsString();
        cabecalho.EspecieNF = Lido("ESPECIENF").AsString();
        cabecalho.SerieNF = Lido("SERIENF").AsString();
        cabecalho.SubSerieNF = Lido("SUBSERIENF").AsString();
        cabecalho.ValorContabil = Lido("VALORCONTABIL").AsFloat();
        cabecalho.CodigoEstab = Lido("CODIGOESTAB").AsInteger();
        cabecalho.CodigoEmpresa = Lido("CODIGOEMPRESA").AsInteger();
        cabecalho.CodigoModelo = Lido("CDMODELO").AsString();
    }

    void PertencerAoLancamento()
    {
        // The columns exist only if the header fields were made, so each is looked up first.
        for (const QString &nome : {QString("CodigoEmpresa"), QString("CodigoEstab"), QString("DataLctoFis"), tabelas.CampoChave})
            if (TField *campo = dados.FindField(nome))
                *campo = Lido(nome);
    }

    /// What is stored is no change: no check, question or mark of a post is due.
    void InserirDadosLancamento(const TValoresISS &valores)
    {
        const auto gravado = [](const TValorISS &valor) { return !Trim(valor.VALOR).isEmpty(); };
        // The dataset then stays empty, and the Edit in Mostrar begins a new row with the last
        // values.
        if (std::ranges::none_of(valores, gravado))
            return;
        const auto antes = std::exchange(dados.BeforePost, nullptr), depois = std::exchange(dados.AfterPost, nullptr);
        dados.Append();
        for (const TValorISS &valor : valores)
            if (gravado(valor))
                TnFisServicosISS::SetarValorCampo(dados[valor.NOME], valor.VALOR);
            else
                dados[valor.NOME].Clear(); // a default that nobody chose
        dados.Post();
        dados.BeforePost = antes;
        dados.AfterPost = depois;
    }

    void RepetirUltimos()
    {
        // From "TipoNF=1;Serie=A=B;" come TipoNF with 1 and Serie with A=B, as only the first
        // equals sign divides. The empty piece behind the last semicolon has no value and is
        // passed over. Oferece is asked first, so a code that the list lacks is dropped without
        // the message of SetarValorCampo.
        for (const QString &item : CriarINIModuloCfg().Ler(Secao(), ChaveCopiar).split(';')) {
            const QString valor = item.section('=', 1);
            // It was keyed for any municipality and kind of entry of this system.
            if (TField *campo = dados.FindField(item.section('=', 0, 0)); campo && !valor.isEmpty() && Oferece(*campo, valor))
                TnFisServicosISS::SetarValorCampo(*campo, valor);
        }
    }

    void GuardarUltimos()
    {
        QString texto;
        // Each field goes in front of the earlier ones: A and B give "B=2;A=1;", and
        // RepetirUltimos sets B first.
        for (int i = 0; i < dados.FieldCount(); ++i)
            if (const TField &campo = dados.Fields(i); campo.Definicao.CopiarValor && !campo.IsNull())
                texto.prepend(campo.FieldName + '=' + campo.AsString() + ';');
        // The key is removed when there is nothing to remember, or the values of an earlier post
        // would come back.
        if (texto.isEmpty())
            CriarINIModuloCfg().Apagar(Secao(), ChaveCopiar);
        else
            CriarINIModuloCfg().Gravar(Secao(), ChaveCopiar, texto);
    }

    const TTipoCadastro tipo;
    // Only referred to, and read again for each new row, so it must outlive this object and stay
    // on the same row.
    const TnClientDataSet &lancamento;
    const TRecInfoTabelasISS tabelas;
    const TRecInfoVersao versao;
    // Declared before hospede, which holds a pointer to it, so that it is destroyed later.
    TnAction acao{.ControlaDireito = false};
    const TnDMPtr<TnDMClientDataSet> hospede;
    TnClientDataSet &dados;
};

}

void TnFisServicosISS::ExibirCadastroISS(TTipoCadastro tipo, const TnClientDataSet &lancamento)
{
    const TRecInfoTabelasISS tabelas = TnRepositorio::GetRecInfoTabelasISS(tipo);
    const int64_t empresa = lancamento["CodigoEmpresa"].AsInteger(), chave = lancamento[tabelas.CampoChave].AsInteger();
    const TRecInfoVersao versao = TnRepositorio::CarregarVersao(empresa, lancamento["CodigoEstab"].AsInteger());
    // One list serves twice: it fills the form, and GravarValores compares the posted row with it.
    const TValoresISS valores = TnRepositorio::CarregarValoresParaLcto(lancamento, versao.Versao, tabelas);
    TnPedido pedido(tipo, lancamento, true);
    if (!pedido.CriarCampos({}))
        return;
    const auto digitados = pedido.Mostrar(&valores);
    if (pedido.Gravou)
        TnRepositorio::GravarValores(valores, *digitados, empresa, chave, tabelas);
}

std::unique_ptr<TnClientDataSet> TnFisServicosISS::PedirValoresISS(TTipoCadastro tipo, const TnClientDataSet &lancamento,
                                                                   const TValoresISS *valores, bool criarCabecalho,
                                                                   const QString &tituloComplementar)
{
    TnPedido pedido(tipo, lancamento, criarCabecalho);
    return pedido.CriarCampos(tituloComplementar) ? pedido.Mostrar(valores) : nullptr;
}

bool TnFisServicosISS::CriarCamposISS(TnClientDataSet &dados, int64_t empresa, int64_t estab, TTipoCadastro tipo, bool criarDataSet,
                                      bool comBotao)
{
    const TRecInfoTabelasISS tabelas = TnRepositorio::GetRecInfoTabelasISS(tipo);
    const auto campos =
        ExecutarSQL(QString("select C.*, V.TAMANHO, V.CODIGOVERSAO, E.SIGLAESTADO, E.CODIGOMUNIC, '%1' ORIGEMDADO from CAMPOISS C "
                            "join CAMPOVERSAOISS V on V.CODIGOCAMPO = C.CODIGOCAMPO "
                            "join ESTAB E on E.CODIGOEMPRESA = :EMPRESA and E.CODIGOESTAB = :ESTAB "
                            "where V.CODIGOVERSAO = :VERSAO and V.%2 = '1' order by V.ORDEM")
                        .arg(tabelas.OrigemDado, tabelas.CampoChecagem),
                    {empresa, estab, TnRepositorio::CarregarVersao(empresa, estab).Versao});
    // Checked before the dataset is touched, so it stays open and unchanged when there is nothing
    // to add.
    if (campos->IsEmpty())
        return false;
    dados.Close();
    campos->ForEach([&] { TnFisFactoryCampoISS::CriarCampoISS(dados, campos->PegarMapper<TMapCampoISS>(), true, comBotao); });
    if (criarDataSet) {
        // Lookup fields must be added while the dataset is still closed.
        AddFieldLookup(dados);
        dados.CreateDataSet();
    }
    return true;
}

void TnFisServicosISS::SetarValorCampo(TField &campo, const QString &valor)
{
    try {
        // The throw is caught just below and becomes a message, so a caller that sets many fields
        // goes on with the next one.
        if (!Oferece(campo, valor)) {
            campo.Clear();
            throw Exception("Valor " + valor + " não encontrado na lista do combo!");
        }
        switch (campo.DataType) {
        case ftSmallint:
        case ftInteger:
        case ftLargeint: campo = VarToIntDef(valor); break;
        case ftFMTBcd:
        case ftFloat: campo = VarToFloatDef(valor); break;
        case ftDate:
        case ftTimeStamp: campo = StrToDateDef(valor); break;
        default: campo = valor;
        }
    } catch (const Exception &erro) {
        nShowMessage(
            QString(
                "Erro ao setar o valor \"%1\" para o campo \"%2\"\r\nMensagem Original: %3\r\nO valor do campo será zerado, corrija o mesmo!")
                .arg(valor, campo.FieldName, erro.Message()));
    }
}

}
