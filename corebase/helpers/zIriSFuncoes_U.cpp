#include "zIriSFuncoes_U.h"
#include "nDialogos.h"
#include "nNomesValores.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nSelecao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nVenTipos.h"
#include <QBuffer>
#include <QFile>
#include <QFileInfo>
#include <QImageReader>
#include <QScopeGuard>
#include <QUrl>

using namespace zIriTipos;
using namespace nVenTipos;

namespace zIriSFuncoes_U {

namespace {

const QString DoImovel = QStringLiteral("CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL");

QString Reservas(const QString &coluna)
{
    return FilterInterval(coluna, MontarInclusao({veReservaLocacao, veReservaVenda}), true);
}

constexpr TnNomeValor TiposEmpreendimento[] = {{u"Edifício ", teEdificio}, {u"Condomínio", teCondominio}, {u"Lançamento", teLancamento}};
constexpr TnNomeValor Negociacoes[] = {{u"Venda", tnVenda}, {u"Locação", tnLocacao}, {u"Venda e Locação", tnVendaLocacao}, {u"Outros", tnOutros}};
constexpr TnNomeValor TiposConstrucao[] = {{u"Alvenaria", tcAlvenaria}, {u"Madeira", tcMadeira}, {u"Mista", tcMista}};
constexpr TnNomeValor EstadosImovel[] = {{u"Novo", tiNovo}, {u"Reformado", tiReformado}, {u"Semi Novo", tiSemiNovo}, {u"Usado", tiUsado}};
constexpr TnNomeValor TiposObservacao[] = {{u"Aviso", tnObsAviso}, {u"Alerta", tnObsAlerta}, {u"Negociação", tnObsNegociacao}};
constexpr TnNomeValor Impostos[] = {{u"IRRF", ipIrrf}, {u"PIS", ipPis}, {u"COFINS", ipCofins}, {u"CSLL", ipCsll}, {u"ISS", ipIss}, {u"ISS Retido", ipIssRetido}};

constexpr int LadoFotoPequena = 160;

}

// ---- A property now

bool EhImovelBaixado(int codigoEscrit, int codigoImovel)
{
    return PegarTemRegistro(QStringLiteral("IMOVEL"), DoImovel + QStringLiteral(" and BAIXADO = '1'"), {codigoEscrit, codigoImovel});
}

bool EHImovelLocado(int codigoEscrit, int codigoImovel)
{
    return PegarTemRegistro(QStringLiteral("CONTRATO"), DoImovel + QStringLiteral(" and BAIXADO = '0'"), {codigoEscrit, codigoImovel});
}

TDateTime DataFinalContratoLocacao(int codigoEscrit, int codigoImovel)
{
    const Variant fins = PegarValorCampo(
        QStringLiteral("CONTRATOLOCACAO CL join CONTRATO CO on CL.CODIGOESCRIT = CO.CODIGOESCRIT and CL.CODIGOCONTRATO = CO.CODIGOCONTRATO"),
        QStringLiteral("max(CL.DTCONTRATOFIM), max(CL.DTVIGFIM)"),
        QStringLiteral("CO.CODIGOESCRIT = :ESCRIT and CO.CODIGOIMOVEL = :IMOVEL and CO.BAIXADO = '0'"),
        {codigoEscrit, codigoImovel});
    return std::max(fins[0].AsDateTime(), fins[1].AsDateTime());
}

bool EHImovelReservado(int codigoEscrit, int codigoImovel, TDateTime data)
{
    const Variant fim = PegarValorCampo(
        QStringLiteral("VENDA VE join VENDAIMOVEL VI on VI.CODIGOESCRIT = VE.CODIGOESCRIT and VI.CODIGOVENDA = VE.CODIGOVENDA"),
        QStringLiteral("max(VE.DATAVENDAFIM)"),
        QStringLiteral("VE.CODIGOESCRIT = :ESCRIT and VI.CODIGOIMOVEL = :IMOVEL and VE.DATACANCELAMENTO is null") + Reservas(QStringLiteral("VE.TIPOVENDA")),
        {codigoEscrit, codigoImovel});
    return !fim.IsNull() && fim.AsDateTime() > data;
}

bool EHImovelReservado(int codigoEscrit, int codigoImovel, TDateTime inicio, TDateTime fim)
{
    const Variant reserva = PegarValorCampo(
        QStringLiteral("VENDA"), QStringLiteral("DATAVENDA, DATAVENDAFIM"),
        QStringLiteral("CODIGOESCRIT = :ESCRIT and CODIGOVENDA = (select max(VE.CODIGOVENDA) from VENDA VE "
            "join VENDAIMOVEL VI on VI.CODIGOESCRIT = VE.CODIGOESCRIT and VI.CODIGOVENDA = VE.CODIGOVENDA "
            "where VE.CODIGOESCRIT = :ESCRIT and VI.CODIGOIMOVEL = :IMOVEL and VE.DATACANCELAMENTO is null") + Reservas(QStringLiteral("VE.TIPOVENDA")) + u')',
        {codigoEscrit, codigoImovel});
    if (reserva[0].IsNull())
        return false;
    const TDateTime de = reserva[0].AsDateTime(), ate = reserva[1].AsDateTime();
    return (de <= inicio && inicio <= ate) || (inicio <= de && de <= fim);
}

bool ImovelNaoTemProprietarioValido(int codigoEscrit, int codigoImovel)
{
    return !PegarTemRegistro(QStringLiteral("IMOVELPESSOA"), DoImovel + QStringLiteral(" and TIPOVINCULO = :VINCULO and RESPONSAVEL = '1'"),
        {codigoEscrit, codigoImovel, gpProprietario});
}

TTipoNegociacao PegarNegociacaoImovel(int codigoEscrit, int codigoImovel)
{
    return TTipoNegociacao(VarToIntDef(PegarValorCampo(QStringLiteral("IMOVEL"), QStringLiteral("NEGOCIACAO"), DoImovel, {codigoEscrit, codigoImovel}), tnOutros));
}

bool EHNegociacaoLocacaoValida(int codigoEscrit, int codigoImovel) { return PegarNegociacaoImovel(codigoEscrit, codigoImovel) != tnVenda; }
bool EHNegociacaoVendaValida(int codigoEscrit, int codigoImovel) { return PegarNegociacaoImovel(codigoEscrit, codigoImovel) != tnLocacao; }

// ---- Texts and pick lists

QString DescricaoTipoEmpreendimento(TTipoEmpreendimento tipo) { return NomeDoValor(TiposEmpreendimento, tipo); }
QString DescricaoTipoNegociacaoImovel(TTipoNegociacao negociacao) { return NomeDoValor(Negociacoes, negociacao, u"Outros"); }
QString DescricaoTipoConstrucaoImovel(TTipoConstrucao tipo) { return NomeDoValor(TiposConstrucao, tipo); }
QString DescricaoEstadoDoImovel(TTipoEstadoImovel estado) { return NomeDoValor(EstadosImovel, estado); }
QString PegarListaTipoNegociacao() { return NomesValores(Negociacoes); }
QString PegarListaTipoConstrucao() { return NomesValores(TiposConstrucao); }
QString PegarListaEstadoDoImovel() { return NomesValores(EstadosImovel); }
QString PegarListaTipoObservacao() { return NomesValores(TiposObservacao); }

// ---- Who and where

int PegarCodigoEscritSelecao() { return int(VarToIntDef(Selecao().Param(QStringLiteral("CODIGOESCRIT")))); }

int PegarInteressado(int codigoPessoaFin)
{
    return int(PegarValorCampo(QStringLiteral("INTERESSADO"), QStringLiteral("CODIGOINTERESSADO"), QStringLiteral("CODIGOPESSOAFIN = :PESSOA"), {codigoPessoaFin}).AsInteger());
}

Variant PegarCodigoUsuarioByLogin(const QString &nome, const QString &senha)
{
    return PegarValorCampo(QStringLiteral("USUARIO"), QStringLiteral("CODIGOUSUARIO"), QStringLiteral("NOMEUSUARIO = :NOME and SENHAUSUARIO = :SENHA"), {nome, senha});
}

bool TemDireitoTotalInteressado() { return nOrgSFuncoesAgenda_U::TemDireitoTotalInteressadoImobiliario(); }
QString FiltroAcessoInteressado(const QString &alias) { return nOrgSFuncoesAgenda_U::FiltroAcessoInteressadoImobiliario(alias); }

QString TipoNegociacaoCHByModulo()
{
    switch (PegarModuloAtual()) {
    case npmnVen: return MontarInclusao({tnVendaLocacao, tnOutros, tnVenda});
    case npmnLoc: return MontarInclusao({tnVendaLocacao, tnOutros, tnLocacao});
    default: return {};
    }
}

void MostrarImovelGoogleMaps(int codigoEndereco, const QString &numero)
{
    const auto endereco = ExecutarSQL(
        QStringLiteral("SELECT TL.DSTIPOLOGRADORO ,L.NOMELOGRADORO ,M.NOMEMUNIC ,B.NOMEBAIRRO ,ES.NOMEESTADO ,E.COMPLEMENTO "
            "FROM ENDERECO E "
            "JOIN TIPOLOGRADORO TL ON TL.CODIGOTIPOLOGRADORO=E.CODIGOTIPOLOGRADORO "
            "JOIN LOGRADORO L ON L.CODIGOLOGRADORO=E.CODIGOLOGRADORO "
            "JOIN BAIRRO B ON B.CODIGOBAIRRO=E.CODIGOBAIRRO "
            "JOIN MUNICIPIO M ON M.CODIGOMUNICIPIO=E.CODIGOMUNICIPIO "
            "JOIN ESTADO ES ON ES.SIGLAESTADO=M.SIGLAESTADO "
            "WHERE E.CODIGOENDERECO=:pCODIGOENDERECO "),
        {codigoEndereco});
    if (endereco->IsEmpty())
        return;
    const auto campo = [&](const char *nome) { return endereco->FieldByName(QLatin1String(nome)).AsString(); };
    const QString texto = campo("DSTIPOLOGRADORO") + u' ' + campo("NOMELOGRADORO") + TemDados(QStringLiteral(" - "), campo("COMPLEMENTO"))
        + QStringLiteral(", ") + LimparStrToInteger(numero) + QStringLiteral(" - ") + campo("NOMEBAIRRO") + QStringLiteral(" - ") + campo("NOMEMUNIC")
        + QStringLiteral(" - ") + campo("NOMEESTADO");
    const QByteArray busca = QUrl::toPercentEncoding(texto, " ").replace(' ', '+');
    AbrirPagina(EnderecoServico(QStringLiteral("Mapas"), QStringLiteral("https://www.google.com"))
        + QStringLiteral("/maps?oe=utf-8&rls=org.mozilla:pt-BR:official&client=firefox-a&q=") + QLatin1String(busca));
}

void MostrarImovelGoogleMaps(int codigoEscrit, int codigoImovel)
{
    const Variant imovel = PegarValorCampo(QStringLiteral("IMOVEL"), QStringLiteral("CODIGOENDERECO, NRENDERECO"), DoImovel, {codigoEscrit, codigoImovel});
    MostrarImovelGoogleMaps(int(imovel[0].AsInteger()), imovel[1].AsString());
}

QString PegarCriarPastaTemp() { return PegarDirTemp(); }

QString TiraNivel(const QString &classificacao)
{
    return classificacao.endsWith(u'.') ? QString() : classificacao.left(std::max<qsizetype>(classificacao.lastIndexOf(u'.'), 0));
}

// ---- Service invoices

QString NomeCampoImposto(TnTipoImposto imposto) { return NomeDoValor(Impostos, imposto).remove(u' ').toUpper(); }
QString NomesValoresTipoImposto() { return NomesValores(Impostos); }

void ValidarEscritorioPodeGerarNotaFiscal(int codigoEscrit)
{
    if (PegarTemRegistro(QStringLiteral("EMPRESACONFIGURACAO"), QStringLiteral("CODIGOESCRIT = :ESCRIT and EMITIRNOTALOCACAO <> '0'"), {codigoEscrit}))
        return;
    nMessageDlg(QStringLiteral("Empresa configurada para não emitir nota fiscal, verifique as configurações em: Configurações / Gerais da Empresa"), mtError, {QStringLiteral("OK")});
    Abort();
}

// ---- Photos

void CriarFotoPequena(TnClientDataSet &fotos)
{
    try {
        TField &pequena = fotos.FieldByName(QStringLiteral("FotoPequena"));
        pequena.Clear();
        QByteArray grande = fotos.FieldByName(QStringLiteral("FotoGrande")).AsBytes();
        QBuffer entrada(&grande);
        QImageReader leitor(&entrada, "jpg");
        const QSize tamanho = leitor.size();
        if (!tamanho.isEmpty()) {
            const int maior = std::max(tamanho.width(), tamanho.height());
            const auto reduzir = [&](int lado) { return std::max(1, int((int64_t(LadoFotoPequena) * lado + maior / 2) / maior)); };
            leitor.setScaledSize({reduzir(tamanho.width()), reduzir(tamanho.height())});
        }
        const QImage foto = leitor.read();
        QBuffer saida;
        if (foto.isNull() || !foto.convertToFormat(QImage::Format_RGB888).save(&saida, "jpg", 80))
            throw Exception(QStringLiteral("A foto não pode ser lida. Ela precisa ser um arquivo JPG."));
        pequena = saida.data();
    } catch (...) {
        fotos.Cancel();
        throw;
    }
}

namespace {

void InserirFoto(const QString &nome, TField &fotoGrande)
{
    TnClientDataSet &fotos = fotoGrande.DataSet();
    QFile arquivo(nome);
    if (!arquivo.open(QIODevice::ReadOnly))
        throw Exception(arquivo.errorString());
    const QByteArray foto = arquivo.readAll();
    if (!arquivo.seek(0) || !QImageReader(&arquivo, "jpg").canRead())
        throw Exception(QStringLiteral("O arquivo não é uma foto JPG."));
    if (fotos.State() != dsInsert)
        fotos.Append();
    fotoGrande = foto;
    fotos.Post();
}

}

void InserirFotos(const QStringList &arquivos, TField &fotoGrande, TnFraProgresso *progresso)
{
    QStringList recusadas;
    {
        const auto esconder = qScopeGuard([&] { if (progresso) progresso->SetProgressoVisivel(0); });
        if (progresso) {
            progresso->SetProgressoVisivel(2);
            progresso->ConfigurarProgressoTotal(0, int(arquivos.size()), QStringLiteral("Carregando Imagens..."));
        }
        for (const QString &nome : arquivos) {
            if (QFileInfo(nome).suffix().toUpper() != u"JPG") {
                recusadas << nome;
                continue;
            }
            if (progresso)
                progresso->IncProgressoTotal(QStringLiteral("Carregando Imagem: ") + nome);
            try {
                InserirFoto(nome, fotoGrande);
            } catch (const std::exception &erro) {
                fotoGrande.DataSet().Cancel();
                recusadas << nome + u'\n' + MensagemDe(erro);
            }
        }
    }
    if (!recusadas.isEmpty())
        nMessageDlg(QStringLiteral("Não foi possível inserir: \n%1\n\nFoto ou extensão inválida. Verifique a extensão das fotos, aceita somente jpg.").arg(recusadas.join(u'\n')), mtError);
}

void SelecionarMultiplasFotosClick(TField &fotoGrande, TnFraProgresso *progresso)
{
    const QStringList arquivos = SelecionarArquivoMultiplo(QStringLiteral("Abrir Arquivo"), QStringLiteral("*.jpg"));
    if (!arquivos.isEmpty())
        InserirFotos(arquivos, fotoGrande, progresso);
}

// ---- Keys

QString SelectChaveDisponivel()
{
    return QStringLiteral("select ic.CODIGOCHAVE, IM.TIPOMOVIMENTO, MAX(im.DATAMOVIMENTO) MAXDATAMOVIMENTO, MAX(im.SEQ) MAXSEQ "
        "from IMOVELCHAVE ic "
        "left join IMOVELCHAVEMOVIMENTO im on ic.CODIGOESCRIT = im.CODIGOESCRIT and ic.CODIGOIMOVEL = im.CODIGOIMOVEL and ic.CODIGOCHAVE = im.CODIGOCHAVE "
        "where ((im.TipoMovimento is null) or (im.TIPOMOVIMENTO IN (%1, %2))) "
        "and ic.DATABAIXA IS NULL "
        "and ic.CODIGOESCRIT = :pCODIGOESCRIT "
        "and ic.CODIGOIMOVEL = :pCodigoImovel "
        "GROUP BY ic.CODIGOCHAVE, IM.TIPOMOVIMENTO "
        "ORDER BY ic.CODIGOCHAVE, IM.TIPOMOVIMENTO").arg(mvSaida).arg(mvRetorno);
}

QString PegarChaveDisponivel(int codigoEscrit, int codigoImovel, bool todas)
{
    if (codigoImovel == 0)
        return {};
    const auto linhas = ExecutarSQL(SelectChaveDisponivel(), {codigoEscrit, codigoImovel});
    if (linhas->IsEmpty())
        return QStringLiteral("~");
    const TnMapperChave &linha = linhas->PegarMapper<TnMapperChave>();
    QStringList disponiveis;
    int64_t emprestada = 0;
    std::pair<TDateTime, int64_t> saida;
    for (; !linhas->Eof() && (todas || disponiveis.isEmpty()); linhas->Next()) {
        const std::pair movimento(linha.MaxDataMovimento.AsDateTime(), linha.MaxSeq.AsInteger());
        if (linha.TipoMovimento.AsInteger() == mvSaida) {
            emprestada = linha.CodigoChave.AsInteger();
            saida = movimento;
        } else if (linha.TipoMovimento.IsNull() || (linha.CodigoChave.AsInteger() == emprestada && movimento > saida)) {
            disponiveis << linha.CodigoChave.AsString();
        }
    }
    return disponiveis.join(QStringLiteral("; "));
}

}
