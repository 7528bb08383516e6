/*
 * Reads one bank statement, shows its lines in a grid and inserts into CONCBANCLCTO those not
 * stored there yet. Executar sets the order: read, match against the stored lines, check balances
 * where the company asks for it, then store, with all but the reading in one transaction. The
 * steps talk through the grid: a null OBS marks a line still to be inserted, and a SEQLCTOBANC
 * other than 0 one that is in the table. The lists linhas and extrato.Transacoes run in parallel,
 * so one index means the same line in both.
 */
#include "nCtbDPImportExtratoConciliacao_U.h"
#include "nControleMensagem.h"
#include "nCtbContaDoExtrato.h"
#include "nCtbSConsts.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nNumerosLctoCtb.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>
#include <deque>

using nControleMensagem::ControleMensagem;
using nCtbExtrato::TnTransacaoExtrato;

namespace nCtbDPImportExtratoConciliacao_U {

namespace {

constexpr auto nCtbSTipoContaInvalida = "A conta não existe ou é sintética, e não aceita lançamentos!";

/// What makes two lines the same movement. The grid has cut its texts as the table does. Some banks number the lines of each file
/// anew.
QString Movimento(const TnClientDataSet &linha, bool comNumeros)
{
    // Two fixed decimals make equal amounts equal texts. The sign is in NATURLCTO, so a payment of
    // 35.5 gives "35.50" and "-1".
    QStringList partes{QString::number(linha["VALORLCTO"].AsFloat(), 'f', 2)};
    for (const char *campo : {"DATALCTOBANC", "NATURLCTO", "DESCRBANCO"})
        partes << Trim(linha[campo].AsString());
    if (comNumeros)
        partes << Trim(linha["NUMERODCTO"].AsString()) << Trim(linha["IDENTIFLCTOBANC"].AsString());
    return partes.join('\n');
}

/// Whether both lines have a number of their own, and not the same one. Some banks count the lines of each day anew in each file.
bool OutroNumero(const TnClientDataSet &linha, const TnClientDataSet &gravada)
{
    // An empty text, "0", or the line's date with one to six digits after it counts as no number:
    // on 5 March 2024, "202403050012" is a mere counter. The date of the new line serves for both,
    // since lines compared here already share a Movimento key.
    const QRegularExpression semNumero("^0?$|^" + FormatDateTime("yyyymmdd", linha["DATALCTOBANC"].AsDateTime()) + "[0-9]{1,6}$");
    return std::ranges::any_of(std::initializer_list<const char *>{"NUMERODCTO", "IDENTIFLCTOBANC"}, [&](const char *campo) {
        const QString novo = Trim(linha[campo].AsString()), antigo = Trim(gravada[campo].AsString());
        return novo != antigo && !novo.contains(semNumero) && !antigo.contains(semNumero);
    });
}

/// Without leading zeros where it is a number; none is "0".
QString NumeroDcto(const QString &texto)
{
    // The cut comes before the trim, so leading spaces count towards the 30 characters.
    QString numero = Trim(texto.left(30));
    if (numero != LimparStrToInteger(numero))
        return numero;
    // "000123" becomes "123". "000" loses all its digits and ends as "0", which OutroNumero takes
    // for no number.
    while (numero.startsWith('0'))
        numero.remove(0, 1);
    return numero.isEmpty() ? "0" : numero;
}

// Lets the insert store null instead of an empty text; a "0" is not empty and stays.
Variant OuNulo(const TField &campo) { return campo.AsString().isEmpty() ? Variant() : campo.AsVariant(); }

}

void TnCtbDPImportExtratoConciliacao::DataModuleCreate()
{
    TnDMPowerParamGrid::DataModuleCreate();
    MsgTreeExibir = true;
    auto &tipos = PegarDefinicao("pTipoArquivo").NomesValores;
    // Cleared first so that the choices are exactly the layouts the reader knows. The number kept
    // with each name is what Ler hands to LerExtrato.
    tipos.clear();
    for (const nCtbExtrato::TnLeiaute &leiaute : nCtbExtrato::Leiautes())
        tipos.emplace_back(leiaute.Nome, QString::number(leiaute.Tipo));
}

// Company, establishment and ledger account, in that order. Callers pick them by index and append
// further values for their queries, so the order must match the "?" marks there.
VariantList TnCtbDPImportExtratoConciliacao::Destino() const
{
    return {Param("pCodigoEmpresa").AsInteger(-1), Param("pCodigoEstab").AsInteger(1), Param("pContaCtb").AsInteger(-1)};
}

bool TnCtbDPImportExtratoConciliacao::ValidaSaldos() const
{
    return PegarValorCampo("CFGCONCILIACAOBANCARIA", "VALIDARSALDO", "CODIGOEMPRESA = ?", {Destino()[0]}).AsInteger() == 1;
}

void TnCtbDPImportExtratoConciliacao::ValidarDado()
{
    // Emptied before the first check that can raise, so a refused run doesn't leave the period of
    // the previous one behind.
    extrato = {};
    TnDMPowerParamGrid::ValidarDado();
    const VariantList destino = Destino();
    if (DireitoUsuario().PegarDireito("DireitoLctoCtb") != "8"
        && PegarValorCampo("CFGEMPRESACTB", "DATAINICIALLCTOUSU", "CODIGOEMPRESA = ?", {destino[0]}).IsNull())
        throw Exception(nCtbSConsts::nCtbSPeriodoLancUsuNaoEspecificado);
    // The default of 1 makes an account without a row in PLANOESPEC fail the same test as one of
    // type 1.
    if (VarToIntDef(PegarValorCampo("PLANOESPEC", "TIPOCONTA", "CODIGOEMPRESA = ? and CONTACTB = ?", {destino[0], destino[2]}), 1) == 1)
        throw EnParam("pContaCtb", nCtbSTipoContaInvalida);
    if (ValidaSaldos() && Param("pCodigoContaBancaria").AsInteger() == 0)
        throw EnParam("pCodigoContaBancaria", "Informe a conta bancária: a empresa valida os saldos dos extratos.");
}

void TnCtbDPImportExtratoConciliacao::Executar()
{
    TnDMPowerParamGrid::Executar();
    // A tree already set by a caller is used as it is and stays set afterwards; only a tree set
    // here is taken away again.
    const bool sozinho = !ControleMensagem().nFraListaMensagemTree();
    if (sozinho)
        ControleMensagem().SetFraListaMensagemTree(&Mensagens);
    nClientDataSet.DisableControls();
    // Runs on an exception too, so the grid's controls come back and the message control keeps no
    // pointer to this object's list.
    const auto fim = qScopeGuard([&] {
        nClientDataSet.EnableControls();
        if (sozinho)
            ControleMensagem().SetFraListaMensagemTree(nullptr);
    });
    Progresso().MostrarTexto("Importando extrato bancário...");
    LimparCDS(nClientDataSet);
    // Reading stays outside the transaction, so a failure here happens before the company is
    // locked.
    Ler();
    // All of it or nothing, and no other station imports the same file meanwhile.
    TnTransacao transacao;
    // The lock must come before the stored lines are read. Otherwise two imports could both find a
    // line missing and both insert it.
    TravarEmpresaCtb(Destino()[0].AsInteger());
    MostrarLctosBancarios();
    // Needs the marks set by the matching, and must precede the storing: lines inserted first
    // would count as stored already. An exception here leaves before anything is inserted or
    // committed.
    if (ValidaSaldos())
        ProcessarSaldos();
    const QString no = AdicionarMensagemArquivo();
    GravarLctosBancarios(no);
    transacao.Commit();
    nClientDataSet.First();
    ControleMensagem().AddConfirmacao("Importação dos lançamentos bancários concluída!", no);
}

void TnCtbDPImportExtratoConciliacao::Ler()
{
    QString texto = Param("pConteudoArquivo").AsString();
    // With no name in pArquivo, a text without line breaks or "<" is taken for a path, such as
    // "maio.ofx", and the file is read. The test for "<" keeps a statement of tags on one single
    // line from being mistaken for a path.
    if (Param("pArquivo").AsString().isEmpty() && !texto.contains('\n') && !texto.contains('<'))
        texto = LerArquivo(texto);
    const VariantList destino = Destino();
    // A text with several accounts is narrowed to the one being imported. This precedes
    // EhDeCartao, which therefore judges that account alone.
    if (const auto contas = nCtbExtrato::SepararContas(texto); contas.size() > 1)
        texto = nCtbContaDoExtrato::TextoDaConta(
            contas, {destino[0].AsInteger(), destino[1].AsInteger(), destino[2].AsInteger(), Param("pCodigoContaBancaria").AsInteger()});
    extrato = nCtbExtrato::LerExtrato(int(Param("pTipoArquivo").AsInteger()), texto);
    deCartao = nCtbExtrato::EhDeCartao(texto);
}

void TnCtbDPImportExtratoConciliacao::ProcessarSaldos()
{
    if (!extrato.DataInicial) // neither a period nor lines
        return;
    TnCtbGerenteSaldo saldo;
    saldo.SaldoInicial = extrato.SaldoInicial;
    saldo.SaldoFinal = extrato.SaldoFinal;
    // Lines of 100, -30 and -20 give Debitos 100 and Creditos 50. A missing amount adds nothing.
    for (const TnTransacaoExtrato &transacao : extrato.Transacoes)
        if (!transacao.SoSaldo)
            (transacao.Valor.value_or(0) < 0 ? saldo.Creditos : saldo.Debitos) += std::abs(transacao.Valor.value_or(0));
    saldo.DataSaldoInicial = extrato.PrimeiroDia();
    saldo.DataSaldoFinal = extrato.UltimoDia();
    saldo.CodigoContaBancaria = Param("pCodigoContaBancaria").AsInteger();
    // The balance may be that of the day on which the file was fetched. It closes a month that wasn't over yet; one that was may have
    // moved since. Some banks give that day as the whole period.
    const TDateTime dia = extrato.DataSaldo.Data();
    // For a period of 1 to 31 May with its last line on the 28th, a balance of the 30th is
    // accepted and becomes the closing day. One of the 27th or of 2 June is not, and a dated
    // balance outside these bounds is not checked.
    const bool noPeriodo = dia && dia >= std::max(extrato.Ultimo, extrato.DataInicial).Data() && dia <= extrato.DataFinal.Data();
    if (extrato.SaldoDatado && noPeriodo)
        saldo.DataSaldoFinal = dia;
    // True for a period of one day when the last line belongs to an earlier month: a line of 30
    // April in a period of 2 May gives 1 May <= 2 May. A last line of 2 May gives 1 June, so the
    // check remains.
    const bool deMesPassado = extrato.Ultimo && extrato.DataInicial.Data() == extrato.DataFinal.Data()
        && IncMonth(StartOfTheMonth(extrato.Ultimo)) <= extrato.DataInicial;
    saldo.DeveValidarSaldo = !deMesPassado && (!extrato.SaldoDatado || noPeriodo);
    int novas = 0, gravadas = 0;
    // Splits the stored amounts at DataSaldoFinal, which must have its final value by now. Faulty
    // and balance-only lines have an OBS and sequence 0, so they count neither as new nor as
    // stored.
    nClientDataSet.ForEach([&] {
        novas += nClientDataSet["OBS"].IsNull();
        if (nClientDataSet["SEQLCTOBANC"].AsInteger() == 0)
            return;
        ++gravadas;
        const double valor = nClientDataSet["NATURLCTO"].AsInteger() * nClientDataSet["VALORLCTO"].AsFloat();
        (nClientDataSet["DATALCTOBANC"].AsDateTime() < saldo.DataSaldoFinal.Data() ? saldo.JaGravado : saldo.JaGravadoNoFim) += valor;
    });
    // A statement without any stored line is not known, even when it has no new ones either.
    saldo.Conhecido = gravadas != 0 && novas == 0;
    saldo.ProcessarSaldos();
}

/// Answers the key of the file's node.
QString TnCtbDPImportExtratoConciliacao::AdicionarMensagemArquivo() const
{
    const QString raiz = "CONCILIACAOBANCARIA_MANUAL", arquivo = Param("pArquivo").AsString(), chave = QFileInfo(arquivo).fileName();
    const Variant codigo = Destino()[0];
    const QString empresa = codigo.AsString() + " - " + PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = ?", {codigo}).AsString();
    ControleMensagem().AddConfirmacao("Importação do(s) arquivo(s):", QString(), raiz);
    ControleMensagem().AddConfirmacao(empresa, raiz, empresa);
    // Without a file name no node is added, and the key answered is empty.
    if (!arquivo.isEmpty())
        ControleMensagem().AddConfirmacao(arquivo, empresa, chave);
    return chave;
}

/// The row stays in edition.
void TnCtbDPImportExtratoConciliacao::IncluirLctoBancario(const TnTransacaoExtrato &transacao)
{
    TnClientDataSet &linha = nClientDataSet;
    const VariantList destino = Destino();
    linha["CODIGOEMPRESA"] = destino[0];
    linha["CODIGOESTAB"] = destino[1];
    linha["CONTACTB"] = destino[2];
    linha["DATALCTOBANC"] = transacao.Data;
    // Stays 0 until the line is found in the table or inserted into it.
    linha["SEQLCTOBANC"] = 0;
    linha["NUMERODCTO"] = NumeroDcto(transacao.Documento);
    linha["IDENTIFLCTOBANC"] = transacao.Identificador;
    // An amount of -35.5 is kept as -1 and 35.5. Without an amount the sign is 1 and VALORLCTO
    // stays null, not zero.
    linha["NATURLCTO"] = transacao.Valor.value_or(0) < 0 ? -1 : 1;
    if (transacao.Valor)
        linha["VALORLCTO"] = std::abs(*transacao.Valor);
    linha["DESCRBANCO"] = transacao.Descricao;
    linha["CONCILLCTOCTB"] = "0";
    linha["ORIGEMDADO"] = 3;
    linha["CODIGOCATLAN"] = transacao.Categoria;
}

void TnCtbDPImportExtratoConciliacao::MostrarExistente(const TnClientDataSet &existente)
{
    TnClientDataSet &linha = nClientDataSet;
    for (const char *campo : {"SEQLCTOBANC", "CONCILLCTOCTB", "CODIGOHISTCTB", "COMPLHIST", "DEBITO", "CREDITO"})
        linha[campo] = existente[campo];
    // Money in debits the bank's ledger account, so the other side of the entry is its credit
    // account; for money out it is the debit account.
    linha["CONTRAPARTIDA"] = existente[linha["NATURLCTO"].AsInteger() == 1 ? "CREDITO" : "DEBITO"];
    linha["OBS"] = "Lançamento Bancário já Existente";
}

void TnCtbDPImportExtratoConciliacao::GravarLctoBancario()
{
    TnClientDataSet &linha = nClientDataSet;
    const TDateTime data = linha["DATALCTOBANC"].AsDateTime();
    VariantList valores = Destino();
    valores.push_back(data);
    int64_t &sequencia = sequencias[data];
    // Only the first line of a day asks the table; if that gives 5, the next gets 6 without a
    // query. The query has four marks, so it must run before the sequence joins valores.
    sequencia = sequencia ? sequencia + 1
                          : PegarProximoCodigo("CONCBANCLCTO", "SEQLCTOBANC",
                                               "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC = ?", valores);
    valores.push_back(sequencia);
    // The order must follow the column list of the insert below.
    for (const char *campo : {"NUMERODCTO", "IDENTIFLCTOBANC", "NATURLCTO", "VALORLCTO", "DESCRBANCO", "CONCILLCTOCTB", "ORIGEMDADO"})
        valores.push_back(OuNulo(linha[campo]));
    valores.push_back(linha["CODIGOCATLAN"].AsInteger() ? linha["CODIGOCATLAN"].AsVariant() : Variant());
    InsertRegistro("CONCBANCLCTO",
                   "CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, NUMERODCTO, IDENTIFLCTOBANC, NATURLCTO, VALORLCTO, "
                   "DESCRBANCO, CONCILLCTOCTB, ORIGEMDADO, CODIGOCATLAN",
                   valores);
    // Set only once the insert has succeeded, so a refused line keeps 0.
    linha["SEQLCTOBANC"] = sequencia;
}

void TnCtbDPImportExtratoConciliacao::MostrarLctosBancarios()
{
    linhas.clear();
    for (const TnTransacaoExtrato &transacao : extrato.Transacoes) {
        TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
        IncluirLctoBancario(transacao);
        if (transacao.SoSaldo)
            nClientDataSet["OBS"] = "Saldo informado pelo banco, sem movimento";
        else if (!transacao.Problema.isEmpty())
            nClientDataSet["OBS"] = "Erro ao Gravar o Lançamento Bancário: " + transacao.Problema;
        edicao.Post();
        // Added for every line, balance-only and faulty ones included, to keep the indexes in step
        // with extrato.Transacoes.
        linhas.push_back(nClientDataSet.GetBookmark());
    }

    VariantList valores = Destino();
    // Of two bank accounts behind one ledger account, an equal fee of the same day is another one.
    const bool umaConta = PegarQtdRegistro("BANCOCONTA", "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ?", valores) < 2;
    valores.insert(valores.end(), {extrato.Primeiro, extrato.Ultimo});
    // The left join keeps stored lines that have no ledger entry. Where a line is linked to
    // several, min picks one, so the links don't repeat the line.
    const auto gravadas = ExecutarSQL( // "+ 0": the index of the keys would be read from its beginning for each line
        "select C.DATALCTOBANC, C.SEQLCTOBANC, C.NUMERODCTO, C.IDENTIFLCTOBANC, C.NATURLCTO, C.VALORLCTO, C.DESCRBANCO, C.CONCILLCTOCTB, "
        "L.CONTACTBDEB DEBITO, L.CONTACTBCRED CREDITO, L.CODIGOHISTCTB, L.COMPLHIST from CONCBANCLCTO C "
        "left join LCTOCTB L on L.CODIGOEMPRESA = C.CODIGOEMPRESA and L.CHAVELCTOCTB = (select min(V.CHAVELCTOCTB + 0) "
        "from CONCBANCLCTOBANC V where V.CODIGOEMPRESA = C.CODIGOEMPRESA and V.CODIGOESTAB = C.CODIGOESTAB and V.CONTACTB = C.CONTACTB "
        "and V.DATALCTOBANC = C.DATALCTOBANC and V.SEQLCTOBANC = C.SEQLCTOBANC) "
        "where C.CODIGOEMPRESA = ? and C.CODIGOESTAB = ? and C.CONTACTB = ? and C.DATALCTOBANC between ? and ? "
        "order by C.DATALCTOBANC, C.SEQLCTOBANC",
        valores);
    std::set<TnClientDataSet::TBookmark> usadas; // each stored line answers for one of the file
    // Exact matches go first, so that a looser one can't take their stored line. With equal fees
    // stored as 7 and 8 and a file holding 8 and 9, 8 finds 8 and then 9 takes 7; without the
    // first pass, 8 would take 7.
    for (const bool comNumeros : {true, false}) {
        if (!comNumeros && !umaConta)
            break;
        // Equal movements queue in the order of the query, so the earliest sequence is used first.
        std::map<QString, std::deque<TnClientDataSet::TBookmark>> livres;
        gravadas->ForEach([&] {
            if (!usadas.contains(gravadas->GetBookmark()))
                livres[Movimento(*gravadas, comNumeros)].push_back(gravadas->GetBookmark());
        });
        for (size_t i = 0; i < linhas.size() && !livres.empty(); ++i) {
            nClientDataSet.GotoBookmark(linhas[i]);
            // Passes over balance-only and faulty lines, and those the first pass has matched.
            if (!nClientDataSet["OBS"].IsNull())
                continue;
            const auto iguais = livres.find(Movimento(nClientDataSet, comNumeros));
            if (iguais == livres.end())
                continue;
            // Banks number an account's lines anew whenever the file is fetched. On a card's bill equal ones may be those of several cards.
            const auto achada = std::ranges::find_if(iguais->second, [&](const TnClientDataSet::TBookmark &gravada) {
                // Moves the cursor of gravadas as well. The search stops at the accepted line, so
                // the cursor still stands on it when MostrarExistente copies from there.
                gravadas->GotoBookmark(gravada);
                return !deCartao || !OutroNumero(nClientDataSet, *gravadas);
            });
            if (achada == iguais->second.end())
                continue;
            // Must precede the erase, which makes achada invalid.
            usadas.insert(*achada);
            iguais->second.erase(achada);
            TnEdicao edicao(nClientDataSet);
            MostrarExistente(*gravadas);
            edicao.Post();
        }
    }
}

void TnCtbDPImportExtratoConciliacao::GravarLctosBancarios(const QString &no)
{
    // Numbers kept from an earlier run may be outdated, so each day asks the table again.
    sequencias.clear();
    int importados = 0, existentes = 0;
    QStringList falhas;
    for (size_t i = 0; i < linhas.size(); ++i) {
        const TnTransacaoExtrato &transacao = extrato.Transacoes[i];
        nClientDataSet.GotoBookmark(linhas[i]);
        QString problema = transacao.SoSaldo ? QString() : transacao.Problema;
        if (nClientDataSet["OBS"].IsNull()) {
            // Opened before the insert because GravarLctoBancario writes the new sequence into the
            // grid row.
            TnEdicao edicao(nClientDataSet);
            try {
                GravarLctoBancario();
                ++importados;
            } catch (const Exception &erro) {
                // Caught line by line, so the loop goes on to the next one. The problem is listed
                // below, and the sequence number already drawn is not given out again in this run.
                problema = erro.Message();
                nClientDataSet["OBS"] = "Erro ao Gravar o Lançamento Bancário";
            }
            edicao.Post();
        } else if (nClientDataSet["SEQLCTOBANC"].AsInteger() != 0) {
            ++existentes;
        }
        // Both texts go into one arg call, so a "%3" inside a bank's description is not replaced.
        if (!problema.isEmpty())
            falhas << QString("Linha %1 do arquivo (%2): %3.").arg(transacao.Linha).arg(Trim(transacao.Descricao), problema);
    }

    auto &mensagens = ControleMensagem();
    // Counts all grid rows, balance-only and faulty ones too, so it can exceed the sum of the
    // counts that follow. The dates are the statement's own period, not the one widened to its
    // lines.
    mensagens.AddInformacao(QString("Quantidade de lançamentos no extrato entre %1 a %2: %3")
                                .arg(Variant(extrato.DataInicial).AsString(), Variant(extrato.DataFinal).AsString())
                                .arg(nClientDataSet.RecordCount()),
                            no);
    if (importados)
        mensagens.AddConfirmacao(QString("Quantidade de lançamentos bancários importados: %1").arg(importados), no);
    if (existentes)
        mensagens.AddInformacao(QString("Quantidade de lançamentos bancários ignorados, existentes: %1").arg(existentes), no);
    if (falhas.isEmpty())
        return;
    TnTreeNode *grupo = mensagens.AddErro(QString("Quantidade de lançamentos bancários com problemas: %1").arg(falhas.size()), no);
    for (const QString &falha : falhas)
        mensagens.AddErro(falha, grupo);
}

N_CLASSE(TnCtbDPImportExtratoConciliacao);

}
