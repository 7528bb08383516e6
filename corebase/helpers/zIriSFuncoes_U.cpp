/*
 * Answers questions about a property from the database, runs the processes that change it, and
 * holds the helpers the real-estate screens share for photos, keys, accounts and short inputs.
 * Most functions are free-standing and keep no state: they read through PegarValorCampo,
 * PegarTemRegistro or ExecutarSQL on every call, so an answer holds only for the moment it was
 * given. Whatever has a window or changes a property goes through a process that CriarProcesso
 * makes by class name and fills with parameters before it is run or shown. Bad input mostly ends
 * in an Exception whose text is meant for the person. Fixed value lists feed both the single
 * descriptions and the pick lists, so the two agree.
 */
#include "zIriSFuncoes_U.h"
#include "nConsultar.h"
#include "nDMPowerParamGrid.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nNomesValores.h"
#include "nOrgSFuncoesAgenda_U.h"
#include "nPrograma.h"
#include "nProgresso.h"
#include "nSelecao.h"
#include "nSQLTexto.h"
#include "nSenha.h"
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

// The values for a condition are handed over as a plain list in the order in which the
// placeholders appear, so callers that use this text start theirs with the office and then the
// property.
const QString DoImovel = "CODIGOESCRIT = :ESCRIT and CODIGOIMOVEL = :IMOVEL";

// The aliases VE and VI are part of the contract with DoImovelReservado, whose conditions name
// them.
const QString ReservasDoImovel = "VENDA VE join VENDAIMOVEL VI on VI.CODIGOESCRIT = VE.CODIGOESCRIT and VI.CODIGOVENDA = VE.CODIGOVENDA";
// Open reservations are those without a cancellation date and of one of the two reservation types;
// other sales in the same table are left out. Its two placeholders come first, so a caller that
// appends conditions appends its values as well.
QString DoImovelReservado()
{
    return "VE.CODIGOESCRIT = :ESCRIT and VI.CODIGOIMOVEL = :IMOVEL and VE.DATACANCELAMENTO is null"
        + FilterInterval("VE.TIPOVENDA", MontarInclusao({veReservaLocacao, veReservaVenda}), true);
}

// In these tables the text is what the person sees and the constant is what the database stores.
// NomeDoValor looks up one text, NomesValores makes the whole pick list.
constexpr TnNomeValor TiposEmpreendimento[] = {{u"Edifício ", teEdificio}, {u"Condomínio", teCondominio}, {u"Lançamento", teLancamento}};
constexpr TnNomeValor Negociacoes[] = {
    {u"Venda", tnVenda}, {u"Locação", tnLocacao}, {u"Venda e Locação", tnVendaLocacao}, {u"Outros", tnOutros}};
constexpr TnNomeValor TiposConstrucao[] = {{u"Alvenaria", tcAlvenaria}, {u"Madeira", tcMadeira}, {u"Mista", tcMista}};
constexpr TnNomeValor EstadosImovel[] = {{u"Novo", tiNovo}, {u"Reformado", tiReformado}, {u"Semi Novo", tiSemiNovo}, {u"Usado", tiUsado}};
constexpr TnNomeValor TiposObservacao[] = {{u"Aviso", tnObsAviso}, {u"Alerta", tnObsAlerta}, {u"Negociação", tnObsNegociacao}};
// These texts are more than labels: NomeCampoImposto drops the blanks and puts them in capitals to
// get the beginning of field names, so "ISS Retido" becomes "ISSRETIDO". Rewording an entry here
// changes which fields are looked for.
constexpr TnNomeValor Impostos[] = {{u"IRRF", ipIrrf}, {u"PIS", ipPis}, {u"COFINS", ipCofins},
                                    {u"CSLL", ipCsll}, {u"ISS", ipIss}, {u"ISS Retido", ipIssRetido}};

// Length in pixels that the longer side of a small photo gets.
constexpr int LadoFotoPequena = 160;

/// A new process with these parameters.
template <class T = TnDMPowerParam>
TnDMPtr<T> CriarProcesso(const QString &classe, std::initializer_list<std::pair<const char *, Variant>> valores)
{
    // The class is found by its name at run time, so T has to fit the class that the name stands
    // for. The returned pointer owns the process, and callers keep it until the window has closed.
    TnDMPtr<T> processo = ExigirDMNovo<T>(classe);
    for (const auto &[alias, valor] : valores)
        processo->Param(QString(alias)) = valor;
    return processo;
}

// Code 0 stands for "nothing chosen" in either number. It is called before a process is created,
// so no window opens without a property.
void ExigirImovel(int64_t codigoEscrit, int64_t codigoImovel)
{
    if (codigoEscrit == 0 || codigoImovel == 0)
        throw Exception("Selecione um imóvel antes!");
}

}

// ---- A property now

bool EhImovelBaixado(int64_t codigoEscrit, int64_t codigoImovel)
{
    return PegarTemRegistro("IMOVEL", DoImovel + " and BAIXADO = '1'", {codigoEscrit, codigoImovel});
}

// Only the flag of the contract counts, not its dates: a contract past its end still makes the
// property let while BAIXADO is '0'.
bool EHImovelLocado(int64_t codigoEscrit, int64_t codigoImovel)
{
    return PegarTemRegistro("CONTRATO", DoImovel + " and BAIXADO = '0'", {codigoEscrit, codigoImovel});
}

TDateTime DataFinalContratoLocacao(int64_t codigoEscrit, int64_t codigoImovel)
{
    // The two maxima are taken apart from each other and may come from different contracts; the
    // later one wins. With a contract end of 31 March and an extension to 30 September, the answer
    // is 30 September.
    const Variant fins = PegarValorCampo(
        "CONTRATOLOCACAO CL join CONTRATO CO on CL.CODIGOESCRIT = CO.CODIGOESCRIT and CL.CODIGOCONTRATO = CO.CODIGOCONTRATO",
        "max(CL.DTCONTRATOFIM), max(CL.DTVIGFIM)", "CO.CODIGOESCRIT = :ESCRIT and CO.CODIGOIMOVEL = :IMOVEL and CO.BAIXADO = '0'",
        {codigoEscrit, codigoImovel});
    return std::max(fins[0].AsDateTime(), fins[1].AsDateTime());
}

bool EHImovelReservado(int64_t codigoEscrit, int64_t codigoImovel, TDateTime data)
{
    // An aggregate returns a row even when nothing matches, so a property without open
    // reservations shows up as Null here and not as a missing row. The comparison is strict: with
    // an end on the 10th, asking for the 9th gives true and for the 10th false.
    const Variant fim = PegarValorCampo(ReservasDoImovel, "max(VE.DATAVENDAFIM)", DoImovelReservado(), {codigoEscrit, codigoImovel});
    return !fim.IsNull() && fim.AsDateTime() > data;
}

bool EHImovelReservado(int64_t codigoEscrit, int64_t codigoImovel, TDateTime inicio, TDateTime fim)
{
    // Two periods overlap when each begins no later than the other ends. Both borders count, so a
    // reservation from the 5th to the 10th collides with a period that starts on the 10th, unlike
    // in the overload for a single day. FIM stands before INICIO in the text, hence the same order
    // in the values.
    return PegarTemRegistro(ReservasDoImovel, DoImovelReservado() + " and VE.DATAVENDA <= :FIM and VE.DATAVENDAFIM >= :INICIO",
                            {codigoEscrit, codigoImovel, fim, inicio});
}

// Mind the negation: true means that no link of the owner kind is marked as responsible. Owners
// without that mark aren't enough.
bool ImovelNaoTemProprietarioValido(int64_t codigoEscrit, int64_t codigoImovel)
{
    return !PegarTemRegistro("IMOVELPESSOA", DoImovel + " and TIPOVINCULO = :VINCULO and RESPONSAVEL = '1'",
                             {codigoEscrit, codigoImovel, gpProprietario});
}

TTipoNegociacao PegarNegociacaoImovel(int64_t codigoEscrit, int64_t codigoImovel)
{
    // The default serves a missing property as well as an empty column.
    return TTipoNegociacao(VarToIntDef(PegarValorCampo("IMOVEL", "NEGOCIACAO", DoImovel, {codigoEscrit, codigoImovel}), tnOutros));
}

// This test and the next each exclude just the opposite business. "Both" and "other" pass the two
// of them, and so does an unknown property, which reads as tnOutros.
bool EHNegociacaoLocacaoValida(int64_t codigoEscrit, int64_t codigoImovel)
{
    return PegarNegociacaoImovel(codigoEscrit, codigoImovel) != tnVenda;
}
bool EHNegociacaoVendaValida(int64_t codigoEscrit, int64_t codigoImovel)
{
    return PegarNegociacaoImovel(codigoEscrit, codigoImovel) != tnLocacao;
}

namespace {

/// The last word of a process that ran.
QString Resposta(const QString &processo, std::initializer_list<std::pair<const char *, Variant>> parametros)
{
    // The process runs without a window here, so its messages are the only trace of the outcome.
    // Only the last is passed on, and a process that said nothing gives an empty text.
    const auto rodado = CriarProcesso(processo, parametros);
    rodado->Executar();
    const auto &mensagens = rodado->Mensagens.Itens();
    return mensagens.empty() ? QString() : Trim(mensagens.back()->Texto);
}

}

QString BaixarImovel(int64_t codigoEscrit, int64_t codigoImovel, TnTipoBaixa motivo)
{
    // The date comes from the server, so a wrong clock on the workstation doesn't get into the
    // record.
    return Resposta("TnMobDPBaixaImovel",
                    {{"pCODIGOESCRIT", codigoEscrit},
                     {"pCodigoImovel", codigoImovel},
                     {"pMotivoBaixa", motivo},
                     {"pDataBaixa", PegarDataServidor(true)}});
}

QString BaixarImovelVendido(int64_t codigoEscrit, int64_t codigoImovel) { return BaixarImovel(codigoEscrit, codigoImovel, baVendido); }

QString ReativarImovel(int64_t codigoEscrit, int64_t codigoImovel, const QString &motivo)
{
    // The reason code is always reOutros; the caller's own words travel as the observation.
    return Resposta("TnMobDPReativarImovel",
                    {{"pCodigoEscrit", codigoEscrit},
                     {"pCodigoImovel", codigoImovel},
                     {"pMotivoReativacao", reOutros},
                     {"pObservacao", motivo},
                     {"pDataReativacao", PegarDataServidor(true)}});
}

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

int64_t PegarCodigoEscritSelecao() { return int(VarToIntDef(Selecao().Param("CODIGOESCRIT"))); }

// Callers can test for 0, which is what a person without a registered interest gives.
int PegarInteressado(int64_t codigoPessoaFin)
{
    return PegarValorCampo("INTERESSADO", "CODIGOINTERESSADO", "CODIGOPESSOAFIN = :PESSOA", {codigoPessoaFin}).AsInteger();
}

Variant PegarCodigoUsuarioByLogin(const QString &nome, const QString &senha)
{
    const Variant usuario = PegarValorCampo("USUARIO", "CODIGOUSUARIO, SENHAUSUARIO", "NOMEUSUARIO = :NOME", {nome});
    const QString guardada = usuario[1].AsString();
    // An enciphered password of earlier versions is told as it was stored.
    return SenhaConfere(senha, guardada) || (SenhaDeAntes(guardada) && senha == guardada) ? usuario[0] : Variant();
}

// This and the next only forward to the agenda unit, where the access rule itself is kept.
bool TemDireitoTotalInteressado() { return nOrgSFuncoesAgenda_U::TemDireitoTotalInteressadoImobiliario(); }
QString FiltroAcessoInteressado(const QString &alias) { return nOrgSFuncoesAgenda_U::FiltroAcessoInteressadoImobiliario(alias); }

QString TipoNegociacaoCHByModulo()
{
    // Equal answers mean that both modules are active or neither is; then there is nothing to
    // narrow down and the list stays empty.
    if (ModuloAtivo(npmnVen) == ModuloAtivo(npmnLoc))
        return {};
    // Offers for both businesses and "other" ones belong to either module. With only npmnVen
    // active the list holds tnVendaLocacao, tnOutros and tnVenda, and pure rentals drop out.
    return MontarInclusao({tnVendaLocacao, tnOutros, ModuloAtivo(npmnVen) ? tnVenda : tnLocacao});
}

// Joins two independent restrictions, what the user may see and what the program deals in. Either
// can be empty, and the result is empty when both are, so callers must not put a bare "where" or
// "and" before it. The alias is needed here, because it is set before the column with a dot.
QString FiltroInteressados(const QString &alias)
{
    QString condicao = FiltroAcessoInteressado(alias);
    if (const QString tipo = TipoNegociacaoCHByModulo(); !tipo.isEmpty())
        Add(condicao, ValorParaSQL(alias + ".TIPONEGOCIACAOCH", "=", tipo), " and ");
    return condicao;
}

void AbrirDadosImovel(int64_t codigoEscrit, int64_t codigoImovel, int tipoPessoa, int64_t codigoPessoaFin)
{
    ExigirImovel(codigoEscrit, codigoImovel);
    const auto dados = CriarProcesso("TnMobDPDadosImovel",
                                     {{"pCODIGOESCRIT", codigoEscrit},
                                      {"pCodigoImovel", codigoImovel},
                                      {"pTipoPessoa", tipoPessoa},
                                      {"pCODIGOPESSOAFIN", codigoPessoaFin}});
    // The form has to exist before its state can be set, which is why it is created here and not
    // left to ShowModal.
    dados->CriarForm().Maximizado = true;
    ShowModal(*dados);
}

bool PesquisarInteressado(int64_t codigoEscrit, int64_t codigoImovel)
{
    ExigirImovel(codigoEscrit, codigoImovel);
    // The answer is the index of the button, so 0 is "Sim". Putting another button in front would
    // turn the meaning round; any other result searches exactly.
    const bool aproximada = nMessageDlg("Pesquisa Aproximada?", mtInformation, {"Sim", "Não"}) == 0;
    const auto pesquisa =
        CriarProcesso("TnMobDPPesquisaInteressado",
                      {{"pCODIGOESCRIT", codigoEscrit}, {"pCodigoImovel", codigoImovel}, {"pPesquisaAproximada", aproximada}});
    pesquisa->CriarForm().Maximizado = true;
    // A process that runs on opening is left to do so; running it here too would do the search
    // twice.
    if (!pesquisa->ExecutaAoAbrir())
        pesquisa->Executar();
    return ShowModal(*pesquisa);
}

void MostrarImovelGoogleMaps(int64_t codigoEndereco, const QString &numero)
{
    // All joins are inner ones: an address that lacks its street, district or municipality gives
    // no row, and then nothing opens and no message appears.
    const auto endereco = ExecutarSQL("SELECT TL.DSTIPOLOGRADORO ,L.NOMELOGRADORO ,M.NOMEMUNIC ,B.NOMEBAIRRO ,ES.NOMEESTADO ,E.COMPLEMENTO "
                                      "FROM ENDERECO E "
                                      "JOIN TIPOLOGRADORO TL ON TL.CODIGOTIPOLOGRADORO=E.CODIGOTIPOLOGRADORO "
                                      "JOIN LOGRADORO L ON L.CODIGOLOGRADORO=E.CODIGOLOGRADORO "
                                      "JOIN BAIRRO B ON B.CODIGOBAIRRO=E.CODIGOBAIRRO "
                                      "JOIN MUNICIPIO M ON M.CODIGOMUNICIPIO=E.CODIGOMUNICIPIO "
                                      "JOIN ESTADO ES ON ES.SIGLAESTADO=M.SIGLAESTADO "
                                      "WHERE E.CODIGOENDERECO=:pCODIGOENDERECO ",
                                      {codigoEndereco});
    if (endereco->IsEmpty())
        return;
    const auto campo = [&](const char *nome) { return endereco->FieldByName(QString(nome)).AsString(); };
    // With a complement the text reads like "Rua das Flores - Bloco B, 120 - Centro - Curitiba -
    // Paraná".
    const QString texto = campo("DSTIPOLOGRADORO") + u' ' + campo("NOMELOGRADORO") + TemDados(" - ", campo("COMPLEMENTO")) + ", "
        + LimparStrToInteger(numero) + " - " + campo("NOMEBAIRRO") + " - " + campo("NOMEMUNIC") + " - " + campo("NOMEESTADO");
    // Blanks are spared from the encoding and turned into '+' afterwards. A real '+' in the
    // address has become %2B by then, so the two can't be confused: "São João" ends as
    // "S%C3%A3o+Jo%C3%A3o".
    const QByteArray busca = QUrl::toPercentEncoding(texto, " ").replace(' ', '+');
    AbrirPagina(EnderecoServico("Mapas", "https://www.google.com")
                + QString("/maps?oe=utf-8&rls=org.mozilla:pt-BR:official&client=firefox-a&q=") + QString(busca));
}

// Finds the address code and house number of the property and leaves the rest to the overload
// above.
void MostrarImovelGoogleMaps(int64_t codigoEscrit, int64_t codigoImovel)
{
    const Variant imovel = PegarValorCampo("IMOVEL", "CODIGOENDERECO, NRENDERECO", DoImovel, {codigoEscrit, codigoImovel});
    MostrarImovelGoogleMaps(int(imovel[0].AsInteger()), imovel[1].AsString());
}

QString PegarCriarPastaTemp() { return PegarDirTemp(); }

QString TiraNivel(const QString &classificacao)
{
    // For "1.01.002" the last dot is at index 4, and the four characters before it are "1.01". A
    // top level such as "1" has no dot and gives -1, which max raises to 0, because left would
    // return the whole text for a negative length. A text that ends in a dot gives an empty
    // result.
    return classificacao.endsWith(u'.') ? QString() : classificacao.left(std::max<qsizetype>(classificacao.lastIndexOf(u'.'), 0));
}

// ---- Service invoices

QString NomeCampoImposto(TnTipoImposto imposto) { return NomeDoValor(Impostos, imposto).remove(u' ').toUpper(); }
QString NomesValoresTipoImposto() { return NomesValores(Impostos); }

void ValidarEscritorioPodeGerarNotaFiscal(int64_t codigoEscrit)
{
    // An office without a configuration row, or with the column still Null, isn't matched by this
    // condition and counts as not issuing invoices.
    if (PegarTemRegistro("EMPRESACONFIGURACAO", "CODIGOESCRIT = :ESCRIT and EMITIRNOTALOCACAO <> '0'", {codigoEscrit}))
        return;
    nMessageDlg("Empresa configurada para não emitir nota fiscal, verifique as configurações em: Configurações / Gerais da Empresa",
                mtError, {"OK"});
    // Callers rely on not getting control back: code after this call runs only for offices that
    // may issue invoices.
    Abort();
}

// ---- Photos

void CriarFotoPequena(TnClientDataSet &fotos)
{
    // Everything lies inside the try, so any failure, even a missing field, gives up the pending
    // row before the error goes on. Callers must not go on editing that row after an exception.
    try {
        TField &pequena = fotos.FieldByName("FotoPequena");
        pequena.Clear();
        QByteArray grande = fotos.FieldByName("FotoGrande").AsBytes();
        QBuffer entrada(&grande);
        QImageReader leitor(&entrada, "jpg");
        leitor.setAutoTransform(true); // after it was made smaller
        // This reads the size from the header without decoding the photo, and it is the size
        // before any rotation. The scaled size is applied before the rotation too, so width and
        // height match; a turned photo still fits, as both sides have the same limit.
        const QSize tamanho = leitor.size();
        // An unreadable header gives an empty size. Skipping the scaling avoids a division by zero
        // and leaves the refusal to the read below.
        if (!tamanho.isEmpty()) {
            const int maior = std::max(tamanho.width(), tamanho.height());
            // Scales by the longer side, with half the divisor added to round. A photo of 4000 x
            // 3000 gives 160 and (480000 + 2000) / 4000 = 120. A strip of 4000 x 10 would come to
            // 0, so 1 is the least. Photos below the limit grow: 80 x 60 also becomes 160 x 120.
            const auto reduzir = [&](int lado) { return std::max(1, int((int64_t(LadoFotoPequena) * lado + maior / 2) / maior)); };
            leitor.setScaledSize({reduzir(tamanho.width()), reduzir(tamanho.height())});
        }
        const QImage foto = leitor.read();
        QBuffer saida;
        // Reading, converting and writing are tested together, so a damaged photo and a failed
        // encoding end in the same message. The 80 is the JPEG quality.
        if (foto.isNull() || !foto.convertToFormat(QImage::Format_RGB888).save(&saida, "jpg", 80))
            throw Exception("A foto não pode ser lida. Ela precisa ser um arquivo JPG.");
        pequena = saida.data();
    } catch (...) {
        fotos.Cancel();
        throw;
    }
}

namespace {

// Adds one file as one row and raises on any trouble. It may leave the row unfinished, which
// InserirFotos then cancels.
void InserirFoto(const QString &nome, TField &fotoGrande)
{
    TnClientDataSet &fotos = fotoGrande.DataSet();
    QFile arquivo(nome);
    if (!arquivo.open(QIODevice::ReadOnly))
        throw Exception(arquivo.errorString());
    const QByteArray foto = arquivo.readAll();
    // Reading the bytes has moved the position to the end of the file, so without going back the
    // reader would find nothing to recognise.
    if (!arquivo.seek(0) || !QImageReader(&arquivo, "jpg").canRead())
        throw Exception("O arquivo não é uma foto JPG.");
    // A row that is already being inserted takes the photo instead of being left empty beside a
    // new one. Post ends that state, so later files of the same run append their own rows.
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
        // The inner block exists for this guard: the progress display is gone before the message
        // at the end opens, and also when an exception leaves the loop.
        const auto esconder = qScopeGuard([&] {
            if (progresso)
                progresso->SetProgressoVisivel(0);
        });
        if (progresso) {
            progresso->SetProgressoVisivel(2);
            progresso->ConfigurarProgressoTotal(0, int(arquivos.size()), "Carregando Imagens...");
        }
        for (const QString &nome : arquivos) {
            // The comparison ignores case, so "casa.jpg" and "casa.JPG" pass while "casa.jpeg" is
            // refused. Such files are only listed and never opened.
            if (QFileInfo(nome).suffix().toUpper() != "JPG") {
                recusadas << nome;
                continue;
            }
            if (progresso)
                progresso->IncProgressoTotal("Carregando Imagem: " + nome);
            // Each file has its own try, so rows posted before a failure stay and the loop goes
            // on.
            try {
                InserirFoto(nome, fotoGrande);
            } catch (const std::exception &erro) {
                // Without this the next file would find the data set still inserting and fill the
                // failed row. The reason is kept under the file name for the message.
                fotoGrande.DataSet().Cancel();
                recusadas << nome + u'\n' + MensagemDe(erro);
            }
        }
    }
    if (!recusadas.isEmpty())
        nMessageDlg(
            QString("Não foi possível inserir: \n%1\n\nFoto ou extensão inválida. Verifique a extensão das fotos, aceita somente jpg.")
                .arg(recusadas.join(u'\n')),
            mtError);
}

void SelecionarMultiplasFotosClick(TField &fotoGrande, TnFraProgresso *progresso)
{
    const QStringList arquivos = SelecionarArquivoMultiplo("Abrir Arquivo", "*.jpg");
    // Giving up the selection yields an empty list; then neither progress nor message appears.
    if (!arquivos.isEmpty())
        InserirFotos(arquivos, fotoGrande, progresso);
}

void AbrirAlbumFotos(const QString &sqlFotoPequena, const QString &sqlFotoGrande, const QString &separador)
{
    const auto album = CriarProcesso(
        "TnMobDPAlbumFotos", {{"pSqlFotoPequena", sqlFotoPequena}, {"pSqlFotoGrande", sqlFotoGrande}, {"pLabelSeparador", separador}});
    album->CriarForm().Tamanho = {930, 750};
    ShowModal(*album);
}

void AmpliarFoto(const QString &sqlFotoGrande, int idFoto)
{
    // The process is a temporary that lives until the end of this statement, which is after the
    // window has closed.
    ShowModal(*CriarProcesso("TnMobDPAmpliarFotos", {{"pSqlFotoGrande", sqlFotoGrande}, {"pIdFoto", idFoto}}));
}

// ---- Keys

QString SelectChaveDisponivel()
{
    // The left join keeps keys that never moved, with a Null type. The "not exists" leaves, for
    // each key and type, only the movements of the latest date, so MAXSEQ is the highest number of
    // that date. Key 7, lent on the 3rd and the 10th and returned on the 5th, gives a lending row
    // of the 10th and a return row of the 5th. PegarChaveDisponivel depends on the order by key
    // and then type.
    return QString(
               "select ic.CODIGOCHAVE, IM.TIPOMOVIMENTO, MAX(im.DATAMOVIMENTO) MAXDATAMOVIMENTO, MAX(im.SEQ) MAXSEQ "
               "from IMOVELCHAVE ic "
               "left join IMOVELCHAVEMOVIMENTO im on ic.CODIGOESCRIT = im.CODIGOESCRIT and ic.CODIGOIMOVEL = im.CODIGOIMOVEL and ic.CODIGOCHAVE = im.CODIGOCHAVE "
               "where ((im.TipoMovimento is null) or (im.TIPOMOVIMENTO IN (%1, %2))) "
               "and not exists (select 1 from IMOVELCHAVEMOVIMENTO o where o.CODIGOESCRIT = im.CODIGOESCRIT and o.CODIGOIMOVEL = im.CODIGOIMOVEL "
               "and o.CODIGOCHAVE = im.CODIGOCHAVE and o.TIPOMOVIMENTO = im.TIPOMOVIMENTO and o.DATAMOVIMENTO > im.DATAMOVIMENTO) "
               "and ic.DATABAIXA IS NULL "
               "and ic.CODIGOESCRIT = :pCODIGOESCRIT "
               "and ic.CODIGOIMOVEL = :pCodigoImovel "
               "GROUP BY ic.CODIGOCHAVE, IM.TIPOMOVIMENTO "
               "ORDER BY ic.CODIGOCHAVE, IM.TIPOMOVIMENTO")
        .arg(mvSaida)
        .arg(mvRetorno);
}

// Three results need telling apart by callers: a list of codes, "~" when the query finds no key,
// and an empty text when there are keys but none is in the office, or no property was given.
QString PegarChaveDisponivel(int64_t codigoEscrit, int64_t codigoImovel, bool todas)
{
    if (codigoImovel == 0)
        return {};
    const auto linhas = ExecutarSQL(SelectChaveDisponivel(), {codigoEscrit, codigoImovel});
    if (linhas->IsEmpty())
        return "~";
    // The mapper is fetched once and follows the current row, so its fields change with each Next.
    const TnMapperChave &linha = linhas->PegarMapper<TnMapperChave>();
    QStringList disponiveis;
    int64_t emprestada = 0;
    std::pair<TDateTime, int64_t> saida;
    // When only one key is wanted, the loop ends as soon as the first is found.
    for (; !linhas->Eof() && (todas || disponiveis.isEmpty()); linhas->Next()) {
        // Pairs compare the date first and the sequence number second. A lending with number 4 and
        // a return with number 5 on the same date therefore count as returned.
        const std::pair movimento(linha.MaxDataMovimento.AsDateTime(), linha.MaxSeq.AsInteger());
        // A lending row is only remembered; the return row of the same key, which comes next,
        // decides. The key is free if that return is later than the remembered lending. A key
        // without movements is free at once.
        if (linha.TipoMovimento.AsInteger() == mvSaida) {
            emprestada = linha.CodigoChave.AsInteger();
            saida = movimento;
        } else if (linha.TipoMovimento.IsNull() || (linha.CodigoChave.AsInteger() == emprestada && movimento > saida)) {
            disponiveis << linha.CodigoChave.AsString();
        }
    }
    return disponiveis.join("; ");
}

void MovimentoChaveSaida(int64_t codigoEscrit, int64_t codigoImovel)
{
    // Asking for one key only keeps the text a single number; a list such as "3; 5" wouldn't
    // convert. Both "~" and an empty answer become 0 and lead to the same message.
    const int64_t chave = VarToIntDef(PegarChaveDisponivel(codigoEscrit, codigoImovel, false));
    if (chave == 0) {
        nShowMessage("Imóvel não tem chave disponível!");
        return;
    }
    TnpqPowerParam pedido;
    pedido.AddParam("pCODIGOESCRIT", {{"Dicionario", "CODIGOESCRIT"}, {"Visible", false}}) = codigoEscrit;
    pedido.AddParam("pCodigoImovel", {{"Dicionario", "CODIGOIMOVEL"}, {"DisplayLabel", "Imóvel"}, {"ReadOnly", true}}) = codigoImovel;
    pedido.AddParam("pCodigoChave", {{"Dicionario", "CODIGOCHAVE"}, {"DisplayLabel", "Chave"}, {"ReadOnly", true}}) = chave;
    // The items returned by AddParam are kept because the answers are read through them after the
    // dialog has closed.
    const TnpqParamItem usuario = pedido.AddParam("pCodigoUsuario",
                                                  {{"Dicionario", "CODIGOUSUARIO"},
                                                   {"DicListaProperty", "DisplayLabel"},
                                                   {"DisplayLabel", "Usuário / Corretor"},
                                                   {"Required", true}});
    // Suggests the user who is logged in; the field stays open to change, unlike property and key.
    usuario = nDMConexao.CodigoUsuario;
    const TnpqParamItem pessoa = pedido.AddParam("pCODIGOPESSOAFIN", {{"Dicionario", "CODIGOPESSOAFIN"}, {"DisplayLabel", "Pessoa"}});
    const TnpqParamItem nome = pedido.AddParam("pNomePessoa", {{"DisplayLabel", "Nome Pessoa"}, {"MaxLength", 100}});
    const TnpqParamItem observacao =
        pedido.AddParam("pObservacao", {{"DisplayLabel", "Observação"}, {"TipoControle", "ntcMemo"}, {"MaxLength", 250}});
    if (!SolicitarParametros(pedido, "Movimento de Saída de Chave em " + FormatDateTime("dd/mm/yyyy", Date())))
        return;

    // Created only after the person has confirmed, so giving up leaves nothing behind. It has to
    // be the Tab kind, as the row is added through its nClientDataSet.
    const auto movimento = CriarProcesso<TnDMPowerParamTab>("TnMobDPMovimentoChave",
                                                            {{"pTipoMovimento", mvSaida}, {"pDataMovimento", PegarDataServidor(true)}});
    // The form is created but not shown: the process runs, one row is filled in by code, and
    // GravarPeloUsuario saves it.
    movimento->CriarForm();
    movimento->Executar();
    TnClientDataSet &linhas = movimento->nClientDataSet;
    linhas.Append();
    linhas["CODIGOESCRIT"] = codigoEscrit;
    linhas["CodigoImovel"] = codigoImovel;
    linhas["CodigoChave"] = chave;
    linhas["CodigoUsuario"] = usuario.AsInteger();
    // The person is optional. Without one the column is left unset instead of getting code 0, and
    // the typed name is recorded either way.
    if (pessoa.AsInteger() != 0)
        linhas["CODIGOPESSOAFIN"] = pessoa.AsInteger();
    linhas["NomePessoa"] = nome.AsString();
    linhas["Observacao"] = observacao.AsString();
    linhas.Post();
    movimento->GravarPeloUsuario();
}

// ---- Accounts of the financial module

namespace {

// The field text goes into the select list, so it may name several columns, which are then read by
// index. An unknown account gives Null, which each caller has to deal with.
Variant LerConta(int64_t codigoConta, const QString &campo)
{
    return PegarValorCampo("FPRCONTA", campo, "CODIGOCONTA = :CONTA", {codigoConta});
}

}

void ValidarContaAnalitica(int64_t codigoConta)
{
    constexpr int Analitica = 2;
    const Variant conta = LerConta(codigoConta, "CODIGOCONTA, TIPOCONTA");
    // The code is selected along with the type just for this test: it separates an account that
    // doesn't exist from one of the wrong type, and each has its own message.
    if (conta[0].IsNull())
        throw Exception("Conta não localizada!");
    if (conta[1].AsInteger() != Analitica)
        throw Exception("Conta inválida!\n\rA conta de contra partida informada deve ser do tipo analítica!");
}

void ValidarContaPlanoEspec(int64_t codigoEscrit, int64_t codigoConta)
{
    const int64_t dono = LerConta(codigoConta, "CODIGOESCRITORIO").AsInteger();
    // An owner below 1 means that the account belongs to no single office and is open to all. For
    // office 3, the owners 0 and 3 pass and 5 raises. An account that isn't found reads as 0 and
    // passes too, so its existence has to be checked with ValidarContaAnalitica.
    if (dono >= 1 && dono != codigoEscrit)
        throw Exception("Conta não localizada!");
}

TDateTime DataInicioFpr(int64_t codigoEscrit)
{
    return PegarValorCampo("FPRCFGFINANCEIRO", "DATAINICIOUTILFPR", "CODIGOESCRIT = :ESCRIT", {codigoEscrit}).AsDateTime();
}

// ---- Short questions

QString SolicitarDado(const QString &nomeCampo, const QString &caption, const QString &valorInicial, bool variosCodigos)
{
    const auto pedido = ExigirDMNovo<TnDMPowerParam>("TnMobDPSolicitarDado");
    TnPropriedades propriedades = {{"Dicionario", nomeCampo}, {"Required", true}};
    if (variosCodigos)
        propriedades.push_back({"LinkLookupMultiSelecao", true});
    // The parameter is named after the field, "pCodigoConta" for "CodigoConta", while label, type
    // and lookup come from the dictionary entry.
    const TnpqParamItem dado = pedido->AddParam(u'p' + nomeCampo, propriedades);
    if (!Trim(valorInicial).isEmpty())
        dado = valorInicial;
    // Giving up returns the initial value, so callers can't tell it from confirming without a
    // change.
    return SolicitarParametros(*pedido, caption) ? dado.AsString() : valorInicial;
}

int SolicitarConta(const QString &caption)
{
    // Giving up isn't handled apart: the answer then reads as code 0 and goes through the same
    // check as a typed account.
    const int conta = int(VarToIntDef(SolicitarDado("CodigoConta", caption)));
    ValidarContaAnalitica(conta);
    return conta;
}

TnCaixaConta SolicitarCaixaConta(const QString &numeroTitulo)
{
    TnpqPowerParam pedido;
    const TnpqParamItem conta = pedido.AddParam(
        "pCodigoCaixaConta",
        {{"Dicionario", "CODIGOCAIXACONTA"}, {"Tipo", "TnIntegerField"}, {"DisplayLabel", "Conta Caixa"}, {"Required", true}});
    const TnpqParamItem aplicar = pedido.AddParam("pAplicarContaTodosTitulos",
                                                  {{"DisplayLabel", "Aplicar aos demais títulos"},
                                                   {"TipoControle", "ntcComboBox"},
                                                   {"NomesValores", VariantList{"Sim=1", "Não=0"}},
                                                   {"Required", true}});
    // "Não" is preset, so the choice spreads to the other titles only when the person asks for it.
    aplicar = 0;
    // The default result has account 0, which callers must test before using it.
    if (!SolicitarParametros(pedido, QString("Selecione uma conta caixa para o título \"%1\"").arg(numeroTitulo)))
        return {};
    return {int(conta.AsInteger()), aplicar.AsBoolean()};
}

// ---- What is typed into a field

void DOSetTextCodigoMunicipioND(TField &campo, const QString &texto)
{
    // The four texts are in a fixed order: two class names, then the column with the name and the
    // column with the code. The handlers below differ only in these, and a new one needs the same
    // order.
    ConsultaAvancada(campo, texto, {"TnMobDMMUNICIPIO", "TnMobDCMUNICIPIO", "NOMEMUNIC", "CODIGOMUNICIPIO"});
}
void DOSetTextCodigoBairroND(TField &campo, const QString &texto)
{
    ConsultaAvancada(campo, texto, {"TnMobDMBairro", "TnMobDCBairro", "NOMEBAIRRO", "CODIGOBAIRRO"});
}
void DOSetTextCodigoTPImovelND(TField &campo, const QString &texto)
{
    ConsultaAvancada(campo, texto, {"TnMobDMTPIMOVEL", "TnMobDCTPIMOVEL", "DSTPIMOVEL", "CODIGOTPIMOVEL"});
}
void DOSetTextCodigoEmpreendND(TField &campo, const QString &texto)
{
    ConsultaAvancada(campo, texto, {"TnMobDMEMPREENDIMENTO", "TnMobDCEMPREENDIMENTO", "NOMEEMPRE", "CODIGOEMPREEND"});
}
void DOSetTextCodigoTPInfraEstND(TField &campo, const QString &texto)
{
    ConsultaAvancada(campo, texto, {"TnMobDMTPINFRAESTRU", "TnMobDCTPINFRAESTRU", "DSINFRAESTRU", "CODIGOTPINFRAEST"});
}

void ContarCaracteres(TnFormulario &form, const TField &campo, const QString &texto)
{
    // The length is taken from the text handed in, not from the field, whose value may lag behind
    // the typing; the field only tells where the note goes. QString counts UTF-16 units, so an
    // emoji usually counts as 2.
    form.Anotar(campo.FieldName, u' ' + QString::number(texto.size()));
}

}
