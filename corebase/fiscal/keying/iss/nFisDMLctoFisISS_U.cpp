#include "nFisDMLctoFisISS_U.h"
#include "nConsultar.h"
#include "nDialogos.h"
#include "nFisCamposISS.h"
#include "nSQLTexto.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include <QMap>

using namespace nFisCamposISS;
using namespace nFisSistemasISS;

namespace nFisDMLctoFisISS_U {
namespace {

const QString DoMunicipio = "SIGLAESTADO = :ESTADO and CODIGOMUNIC = :MUNICIPIO";

/// What a layout may be for, by the end of its name.
constexpr std::pair<const char *, const char *> Documentos[] = {
    {"", "Saída/Entrada/Entrada Retida"}, {"Sai", "Saída"}, {"Ent", "Entrada"}, {"EntRet", "Entrada - Retida"}};

bool EhVersao(int tag) { return tag >= 1 && tag <= 9; }

void RegraDoPrestador(TField &campo) { Habilitar(campo, "AliqSN", campo.AsString() == "S"); }

void RegraDaEscrituracao(TField &campo)
{
    Habilitar(campo, "DeducaoPassagem;DeducaoDiaria", campo.AsString() == "3");
    Habilitar(campo, "PercRedBaseCalc", campo.AsString() == "15");
}

void RegraDoLancamento(TField &campo)
{
    const QString tipo = TextoDe(campo, "TipoLancamento");
    Habilitar(campo, "PercRedBaseCalc", tipo == "15N");
    Habilitar(campo, "TipoServico", tipo == "2P" || tipo == "17P");
    Habilitar(campo, "ValorDedutivel;ValorMatSubempr;ValorTercSubEmpr;ImpPagTerceirizadas", tipo == "11S");
}

void SugerirAtividade(TField &campo)
{
    if (campo.DataSet().Editando() && campo.AsString().isEmpty())
        campo = TnFisDMLctoFisISS::GetCodigoAtivMunic();
}

void RecusarSeparador(TField &campo)
{
    if (campo.AsString().contains('|'))
        throw EnField(campo, QString("O campo \"%1\" não aceita o caractere \"|\".").arg(campo.Caption()));
}

void CriarChave(TnClientDataSet &dados, const QString &nome, TnFieldType tipo, const Variant &valor = {})
{
    TField &campo = dados.AddField(nome, tipo);
    campo.Required = true;
    campo.Visible = campo.Definicao.Visible = false;
    campo.DefaultExpression = valor.AsString();
}

void CopiarCampos(const TnClientDataSet &layout, TnClientDataSet &dados)
{
    for (int i = 0; i < layout.FieldCount(); ++i) {
        const TField &modelo = layout.Fields(i);
        TField &campo = dados.AddField(modelo.FieldName, modelo.DataType, modelo.Size, modelo.DecimalCount);
        campo.Definicao = modelo.Definicao;
        campo.DisplayLabel = modelo.DisplayLabel;
        campo.DisplayFormat = modelo.DisplayFormat;
        campo.DefaultExpression = modelo.DefaultExpression;
        campo.Required = modelo.Required;
        campo.Visible = campo.Definicao.Visible = modelo.Visible && modelo.Definicao.Visible;
        campo.OnValidate = RecusarSeparador;
    }
}

/// The values may be of another system or version: what doesn't fit is left for the person to fill in.
void Preencher(const TnClientDataSet &layout, TnClientDataSet &dados, const QString &valores)
{
    const QStringList partes = valores.split('|');
    for (int i = 0; i < layout.FieldCount(); ++i) {
        TField &campo = dados[layout.Fields(i).FieldName];
        campo.Clear();
        try {
            if (!partes.value(i).isEmpty())
                campo = partes[i];
        } catch (const EnField &) {
        }
    }
    try {
        dados.Post();
    } catch (const EnField &) { // the row stays in edition, and the form asks for the field
    }
}

QString Juntar(const TnClientDataSet &layout, const TnClientDataSet &dados)
{
    QString texto;
    for (int i = 0; i < layout.FieldCount(); ++i)
        texto += (layout.Fields(i).Visible ? dados[layout.Fields(i).FieldName].AsString() : QString()) + '|';
    return texto.size() > layout.FieldCount() ? texto : QString();
}

}

// ---- systems

int64_t TnFisDMLctoFisISS::PegarSistemaISS(const QString &estado, int64_t municipio)
{
    return SistemaQueConta(estado, municipio, PegarValorCampo("MUNICIPIO", "SISTEMAISS", DoMunicipio, {estado, municipio}).AsInteger());
}

QString TnFisDMLctoFisISS::PegarChaveMun(const QString &estado, int64_t municipio) { return ChaveDoMunicipio(estado, municipio); }

QString TnFisDMLctoFisISS::GetCodigoAtivMunic()
{
    return PegarValorCampo("ESTAB", "CODIGOATIVMUNIC", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB",
                           {VarToIntDef(ExternalVar("gCodigoEmpresaAtiva")), VarToIntDef(ExternalVar("gCodigoEstabAtiva"))})
        .AsString();
}

int64_t TnFisDMLctoFisISS::GetCodigoRAIS() const
{
    return PegarValorCampo("PESSOA P join MUNICIPIO M on M.SIGLAESTADO = P.SIGLAESTADO and M.CODIGOMUNIC = P.CODIGOMUNIC", "M.CODIGORAIS",
                           "P.CODIGOPESSOA = :PESSOA", {CodigoPessoa})
        .AsInteger();
}

QString TnFisDMLctoFisISS::Posicionar(const QString &estado, int64_t municipio)
{
    atual = {estado, municipio, PegarSistemaISS(estado, municipio),
             PegarValorCampo("MUNICIPIO", "VERSAOISS", DoMunicipio, {estado, municipio}).AsInteger()};
    return RaizDoLayout();
}

QString TnFisDMLctoFisISS::RaizDoLayout() const
{
    if (atual.Sistema == Especifico || atual.Sistema > UltimoSistema)
        return "cds" + PegarChaveMun(atual.Estado, atual.Municipio);
    return "cds" + PegarNomeSistemaISS(atual.Sistema, true)
        + (atual.Sistema == EBARIS && (atual.Versao == 1 || atual.Versao == 4) ? "1" : "");
}

// ---- layouts

TnClientDataSet *TnFisDMLctoFisISS::Layout(const QString &nome)
{
    const auto [guardado, novo] = layouts.try_emplace(nome);
    if (novo)
        for (const TnCampo &campo : CamposDoLayout(nome)) {
            if (!guardado->second)
                (guardado->second = std::make_unique<TnClientDataSet>())->Caption = nome;
            CriarCampo(*guardado->second, campo);
        }
    return guardado->second.get();
}

void TnFisDMLctoFisISS::CriarCampo(TnClientDataSet &layout, const TnCampo &definido)
{
    TField &campo = layout.AddField(definido.Nome, definido.Tipo.Tipo, definido.Tipo.Tamanho, definido.Tipo.Decimais);
    TnFieldDefinicao &definicao = campo.Definicao;
    campo.DisplayLabel = definido.Label;
    campo.DisplayFormat = definido.Formato;
    campo.Required = definido.Requerido;
    if (definido.Padrao)
        campo.DefaultExpression = ValorParaSQL(definido.Padrao);
    definicao.Hint = definido.Hint ? definido.Hint : QString("Informe o campo \"%1\"").arg(campo.Caption());
    definicao.Visible = !definido.Oculto;
    definicao.Tag = definido.Tag;
    if (campo.DataType == ftFMTBcd)
        definicao.MaxLength = campo.Size + campo.DecimalCount + 4; // with its points and its comma
    if (definido.Consulta == Municipios) {
        Ligar(campo, "nZovDCMunicipio", "CODIGORAIS", "NOMEMUNIC");
        definicao.ValidChars = "0123456789";
    } else if (definido.Consulta != SemConsulta) {
        Ligar(campo, definido.Consulta == Servicos ? "nZovDCServicoMunicipal" : "nZovDCServicoMunicipalSPonto", "CODIGO", "DESCRICAO");
    }
    for (const QString &opcao : definido.Lista) {
        definicao.TipoControle = ntcComboBox;
        definicao.NomesValores.emplace_back(opcao.section('=', 0, -2), opcao.section('=', -1));
    }
    LigarRegra(definicao, definido.Regra);
}

void TnFisDMLctoFisISS::LigarRegra(TnFieldDefinicao &definicao, TnRegra regra)
{
    switch (regra) {
    case SemRegra: break;
    case BotaoMunicipio: definicao.OnButtonClick = [this](TField &campo) { ExibirConsultaMunicipio(campo); }; break;
    case AtividadeDoEstab: definicao.OnEnter = SugerirAtividade; break;
    case PrestadorOptante: definicao.OnChange = definicao.OnEnter = RegraDoPrestador; break;
    case EscrituracaoDaSaida: definicao.OnChange = definicao.OnEnter = RegraDaEscrituracao; break;
    case EscrituracaoRetida: definicao.OnEnter = RegraDoLancamento; break;
    case LancamentoRetido: definicao.OnChange = RegraDoLancamento; break;
    }
}

void TnFisDMLctoFisISS::ExibirConsultaMunicipio(TField &campo) const
{
    const bool federal = atual.Sistema == IPM && atual.Versao == 3;
    const Variant codigo = Escolher("TnZovDCMunicipio", federal ? "CODIGOFEDERAL" : "CODIGORAIS");
    if (codigo.IsNull())
        return;
    campo.DataSet().Edit();
    campo = codigo.AsInteger() / (federal ? 10 : 1); // without its check digit
}

TnClientDataSet *TnFisDMLctoFisISS::EscolherLayout(const TRecOrigemISS &origem, const QStringList &sufixos)
{
    const QString raiz = Posicionar(origem.SiglaEstado, origem.CodigoMunic);
    for (const QString &sufixo : QStringList{""} + sufixos)
        if (TnClientDataSet *layout = Layout(raiz + sufixo))
            return layout;
    return nullptr;
}

TnClientDataSet *TnFisDMLctoFisISS::GetCdsSistemaISS(const TRecOrigemISS &origem)
{
    return EscolherLayout(origem, SepararNomes(origem.Origem == "A" ? "Ent;EntRet" : origem.Origem == "C" ? "EntRet" : "Sai"));
}

void TnFisDMLctoFisISS::DesabilitarCampos(TnClientDataSet &layout, int64_t versao)
{
    for (int i = 0; i < layout.FieldCount(); ++i) {
        TField &campo = layout.Fields(i);
        campo.Visible = !(EhVersao(campo.Definicao.Tag) && campo.Definicao.Tag > versao);
    }
}

void TnFisDMLctoFisISS::DesabilitarCamposCds(TnClientDataSet &layout, int64_t versao)
{
    if (layout.Caption == "cdsDEIISS")
        layout["AliquotaSimples"].Visible = true;
    else if (layout.Caption == "cdsDDSEnt")
        layout[versao == 3 ? "TipoDocumento" : "TipoDocumentoV3"].Visible = false;
    else if (layout.Caption == "cdsDiUnoEnt" && versao == 3)
        layout["CodigoAtividade"].Visible = layout["ServicoPrestado"].Visible = false;
}

int TnFisDMLctoFisISS::VisibleFieldsCount(const TnClientDataSet &layout)
{
    int visiveis = 0;
    for (int i = 0; i < layout.FieldCount(); ++i)
        visiveis += layout.Fields(i).Visible;
    return visiveis;
}

// ---- the services that a field offers

QString TnFisDMLctoFisISS::DoDepoisCriarFiltroConta(int64_t tipo) const
{
    const QString filtro = ServicosDoTipo(EhVersao(int(tipo)) ? atual.Sistema : tipo);
    return atual.Sistema == DDS && filtro != "Tipo = 0"
        ? filtro + " AND SIGLAESTADO = " + ValorParaSQL(atual.Estado) + " AND CODIGOMUNIC = " + QString::number(atual.Municipio)
        : filtro;
}

void TnFisDMLctoFisISS::DesabilitarConsultaAtividade(const TnClientDataSet &layout, TnClientDataSet &dados) const
{
    for (const TnCampo &campo : CamposDoLayout(layout.Caption))
        if (campo.Consulta == Servicos || campo.Consulta == ServicosSemPonto)
            FiltrarServicos(dados[campo.Nome], DoDepoisCriarFiltroConta(campo.TipoServico ? campo.TipoServico : campo.Tag));
}

// ---- the forms

QString TnFisDMLctoFisISS::ExibirLctoFisEntISS(const TRecOrigemISS &origem, const QString &valores)
{
    return Exibir({"TnFisDMLctoFisEntISS", "ChaveLctoFisEnt", {"Ent", "EntRet"}}, origem, valores);
}

QString TnFisDMLctoFisISS::ExibirLctoFisSaiISS(const TRecOrigemISS &origem, const QString &valores)
{
    return Exibir({"TnFisDMLctoFisSaiISS", "ChaveLctoFisSai", {"Sai"}}, origem, valores);
}

QString TnFisDMLctoFisISS::ExibirLctoFisEntRetidoISS(const TRecOrigemISS &origem, const QString &valores)
{
    return Exibir({"TnFisDMLctoFisEntRetidoISS", "ChaveLctoFisEntRetido", {"EntRet"}}, origem, valores);
}

QString TnFisDMLctoFisISS::ExibirLctoFinISS(const TRecOrigemISS &origem, const QString &valores)
{
    static const QMap<QString, QString> sufixos = {{"A", "Ent"}, {"C", "EntRet"}, {"D", "SaiRet"}};
    return Exibir({"TnFinDMLctoISS", nullptr, {sufixos.value(origem.Origem, "Sai"), "Ret"}}, origem, valores);
}

QString TnFisDMLctoFisISS::Exibir(const TnDigitacao &digitacao, const TRecOrigemISS &origem, const QString &valores)
{
    TnClientDataSet *layout = EscolherLayout(origem, digitacao.Sufixos);
    if (!layout)
        return {};
    DesabilitarCampos(*layout, atual.Versao);
    DesabilitarCamposCds(*layout, atual.Versao);
    if (VisibleFieldsCount(*layout) == 0)
        return {};

    const auto modulo = ExigirDMNovo<TnDMClientDataSet>(digitacao.Classe);
    TnClientDataSet &dados = modulo->nClientDataSet;
    modulo->SetIgnorarLookup(true);
    CriarChave(dados, "CodigoEmpresa", ftInteger, origem.CodigoEmpresa);
    if (digitacao.Chave) {
        CriarChave(dados, "CodigoEstab", ftInteger, origem.CodigoEstab);
        CriarChave(dados, digitacao.Chave, ftLargeint, origem.ChaveLctoFis);
        CriarChave(dados, "DataLctoFis", ftDate);
    }
    CopiarCampos(*layout, dados);
    DesabilitarConsultaAtividade(*layout, dados);
    dados.CreateDataSet();
    dados.Append();
    if (!valores.isEmpty())
        Preencher(*layout, dados, valores);
    AplicarRegras(dados);

    const QString lado = digitacao.Chave ? " " : origem.Origem == "A" ? " - Entradas " : origem.Origem == "B" ? " - Saídas " : " ";
    TnFormulario &form = modulo->CriarForm();
    form.Caption += lado + '(' + PegarNomeSistemaISS(atual.Sistema, false) + ')';
    form.FecharAfterPost = true;
    modulo->ConfigurarActionForm({nActFAtualizar, nActFInserir, nActFConsultar, nActFPrimeiro, nActFAnterior, nActFProximo, nActFUltimo},
                                 false);
    // Values that could not be posted as they were aren't lost by giving up.
    const bool incompletos = !valores.isEmpty() && dados.IsEmpty();
    dados.Edit();
    ShowModal(*modulo);
    dados.Cancel();
    return !dados.IsEmpty() ? Juntar(*layout, dados) : incompletos ? valores : QString();
}

// ---- the list

void TnFisDMLctoFisISS::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    IgnorarPrepararSQL = true;
    SetIgnorarLookup(true);
    const std::tuple<const char *, const char *, int> colunas[] = {{"Index", "Posição", 0},           {"FieldName", "Nome", 30},
                                                                   {"DisplayLabel", "Descrição", 60}, {"Hint", "Dica", 100},
                                                                   {"FieldType", "Tipo", 15},         {"Tamanho", "Tamanho", 0}};
    for (const auto &[nome, label, tamanho] : colunas)
        cdsCampo.AddField(nome, tamanho ? ftString : ftInteger, tamanho).DisplayLabel = label;
    cdsCampo.CreateDataSet();
}

void TnFisDMLctoFisISS::nClientDataSetAfterOpen()
{
    TnDMClientDataSet::nClientDataSetAfterOpen();
    RegistrarProgramasISS();
}

void TnFisDMLctoFisISS::RegistrarProgramasISS()
{
    if (!nClientDataSet.Active())
        return nClientDataSetOpen();
    nClientDataSet.EmptyDataSet();
    const auto lidos =
        ExecutarSQL("select M.SIGLAESTADO, M.CODIGOMUNIC, M.NOMEMUNIC, M.SISTEMAISS, M.VERSAOISS, S.DESCRISAO from MUNICIPIO M "
                    "left join SISTEMAISS S on S.CODIGOSISTEMA = M.SISTEMAISS where M.SISTEMAISS > 0");
    for (const TnClientDataSet &linha = *lidos; !lidos->Eof(); lidos->Next()) {
        const QString estado = linha["SIGLAESTADO"].AsString();
        const int64_t municipio = linha["CODIGOMUNIC"].AsInteger();
        atual = {estado, municipio, SistemaQueConta(estado, municipio, linha["SISTEMAISS"].AsInteger()), linha["VERSAOISS"].AsInteger()};
        const QString nome = PegarNomeSistemaISS(atual.Sistema, false);
        const bool temCampos =
            std::ranges::any_of(Documentos, [&](const auto &documento) { return Layout(RaizDoLayout() + documento.first); });
        RegistrarISS({estado, municipio, linha["NOMEMUNIC"].AsString(), nome.isEmpty() ? linha["DESCRISAO"].AsString() : nome,
                      linha["VERSAOISS"].AsString(), temCampos});
    }
    nClientDataSet.SetIndexFieldNames("SiglaEstado;CodigoMunic");
    nClientDataSet.First();
}

void TnFisDMLctoFisISS::RegistrarISS(const TRecProgramaISS &programa)
{
    TnClientDataSet semRegras; // nobody needs the right to insert for this
    semRegras.CloneCursor(nClientDataSet);
    semRegras.AppendRecord({programa.SiglaEstado, programa.CodigoMunic, programa.DescrMunic, programa.DescrPrograma,
                            programa.VersaoPrograma, programa.DadosAdicionais});
}

bool TnFisDMLctoFisISS::ChecarProgramaISS(const QString &estado, int64_t municipio)
{
    nClientDataSetOpen();
    return nClientDataSet.Locate("SiglaEstado;CodigoMunic", VariantList{estado, municipio});
}

void TnFisDMLctoFisISS::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    ConfigurarActionForm({nActFInserir, nActFExcluir, nActFAlterar, nActFGravar, nActFCancelar, nActFAtualizar}, false);
    EdEnabledFields(false);
    form.CriarToolButton("Exibir Campos Adicionais", "Exibir campos dos dados adicionais do ISS", "F6", [this] { actExibirCampos(); });
    if (TemProcesso())
        form.CriarToolButton("Gerar Arquivo", "Gerar arquivo", "Ctrl+F7", actAbrirProcesso);
}

static constexpr auto GerarArquivo = "TnArqDPGerarArquivoISS";

bool TnFisDMLctoFisISS::TemProcesso() { return ProcurarClasse(GerarArquivo) != nullptr; }
void TnFisDMLctoFisISS::actAbrirProcesso() { ShowForm(ExigirDM(GerarArquivo)); }

void TnFisDMLctoFisISS::ListarCampos(const QString &titulo, const TnClientDataSet *layout)
{
    static const QMap<TnFieldType, std::pair<const char *, int>> tipos = {{ftString, {"Texto", 0}},    {ftSmallint, {"Inteiro curto", 4}},
                                                                          {ftInteger, {"Inteiro", 9}}, {ftFMTBcd, {"Decimal", 0}},
                                                                          {ftFloat, {"Real", 0}},      {ftDate, {"Data", 10}}};
    if (!layout)
        return;
    cdsCampo.AppendRecord({{}, titulo});
    for (int i = 0; i < layout->FieldCount(); ++i) {
        const TField &campo = layout->Fields(i);
        const auto [tipo, tamanho] = tipos[campo.DataType];
        cdsCampo.AppendRecord({i, campo.FieldName, campo.DisplayLabel, campo.Definicao.Hint, tipo, tamanho ? tamanho : campo.Size});
    }
}

void TnFisDMLctoFisISS::actExibirCampos()
{
    cdsCampo.EmptyDataSet();
    const QString raiz = Posicionar(Campo("SiglaEstado").AsString(), Campo("CodigoMunic").AsInteger());
    for (const auto &[sufixo, titulo] : Documentos)
        ListarCampos(titulo, Layout(raiz + sufixo));
    if (cdsCampo.IsEmpty())
        return;
    TnFrmConGridRapida lista("Campos adicionais para o município de " + Campo("DescrMunic").AsString() + '/'
                             + Campo("SiglaEstado").AsString());
    CopyDataCDS(cdsCampo, lista.nClientDataSet);
    lista.OnDrawColumnCell = [&](const TField &, TnEstiloCelula &estilo) {
        if (lista.Campo("Index").IsNull())
            estilo = {.Fundo = 0xF0F0F0, .Negrito = true};
    };
    lista.CriarForm().Maximizado = true;
    lista.ShowModal();
}

N_CLASSE(TnFisDMLctoFisISS);

// ---- the office's invoices

void TnFinDMLctoISS::DataModuleCreate()
{
    TnDMClientDataSet::DataModuleCreate();
    IgnorarPrepararSQL = true;
    SetIgnorarLookup(true);
    nClientDataSet.AutoInsert = nClientDataSet.nLogChanges = false;
}

void TnFinDMLctoISS::DepoisConfigurar(TnFormulario &form)
{
    TnDMClientDataSet::DepoisConfigurar(form);
    form.FecharAfterPost = true;
    ConfigurarActionForm({nActFAtualizar}, false);
}

void TnFinDMLctoISS::ConfigurarCampo(TField *campo)
{
    TnDMClientDataSet::ConfigurarCampo(campo);
    if (!campo && nClientDataSet.Active())
        ConfigurarActionForm({nActFInserir}, nClientDataSet.IsEmpty());
}

N_CLASSE(TnFinDMLctoISS);

}
