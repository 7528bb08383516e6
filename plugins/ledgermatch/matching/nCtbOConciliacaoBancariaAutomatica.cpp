/*
 * Pairs open bank statement lines with open ledger entries, and books entries for lines that have
 * none. ConciliarAutomaticamente locks the company, reads both sides, tests entries with Criterio
 * and queues the links in a TBlockCommand, run before the commit. Lines left without an entry can
 * then go to the generator, Gerar, which opens its own transaction, checks each line against the
 * table again and books it with the history and counterpart that TnRelacoes finds for its text.
 * Relations learned in matching thus feed the booking that follows.
 */
#include "nCtbDMLctoCtb_U.h"
#include "nCtbOConciliacaoBancariaLinha.h"
#include "nNumerosLctoCtb.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilSPEDContabil_U.h"
#include <QRegularExpression>
#include <list>
#include <unordered_map>

namespace nCtbOConciliacaoBancaria_U {

namespace {

using nCtbDMLctoCtb_U::TnCtbDMLctoCtb;

template <class Carga> std::unique_ptr<TnClientDataSet> Abertos(int64_t empresa, int64_t contaBancaria, TDateTime de, TDateTime ate)
{
    return Container().Resolve<Carga>()->SetParams({{}, empresa, contaBancaria, de, ate, 0}).AbrirLancamentos();
}

// Valor is rounded so that it can be compared with == to a line's rounded amount; TextoSimples
// saves simplifying the text again for each line.
struct TnLctoAberto {
    int64_t Chave, Historico;
    bool Debito;
    TDateTime Data;
    double Valor;
    QString Texto, TextoSimples, Documento;
};

QString Simples(const QString &texto) { return LimparAcentuacao(Trim(texto)).toUpper(); }

/// Banks write zeros in front, and "0" for none.
bool MesmoDocumento(const QString &um, const QString &outro)
{
    // Takes zeros and blanks off the front together: "000 0123" and "123" agree, while "0" and
    // "000" become empty and agree with nothing, not even each other.
    static const QRegularExpression zeros("^[0\\s]+");
    const QString numero = Trim(um).remove(zeros);
    return !numero.isEmpty() && numero == Trim(outro).remove(zeros);
}

// An entry linked to several lines comes back in several rows, so the set lets its key in once.
// The list keeps the query's order, by date first, which makes the earliest fitting entry win, and
// a matched one can be erased cheaply.
std::list<TnLctoAberto> LerAbertos(TnClientDataSet &lidos)
{
    std::list<TnLctoAberto> abertos;
    std::set<int64_t> chaves;
    const auto &l = lidos.PegarMapper<TCurLctosContabeisMap>();
    lidos.ForEach([&] {
        if (chaves.insert(l.CHAVELCTOCTB.AsInteger()).second)
            abertos.push_back({l.CHAVELCTOCTB.AsInteger(), l.CODIGOHISTCTB.AsInteger(), l.ORIGEM.AsString() == "D",
                               l.DATALCTOCTB.AsDateTime(), RoundValor(l.VALORLCTOCTB.AsFloat()), l.COMPLHIST.AsString(),
                               Simples(l.COMPLHIST.AsString()), l.NUMERODCTO.AsString()});
    });
    return abertos;
}

/// Histories that say themselves what of a line their entries have to agree with.
std::map<int64_t, QStringList> CamposPorHistorico()
{
    std::map<int64_t, QStringList> campos;
    const auto lidos = ExecutarSQL("select CODIGOHISTCTB, CAMPOEXTRATO from CONCBANCDEF");
    // A value of "1;3" becomes the fields 1 and 3, which Criterio reads as date and description; 2
    // is the document number.
    lidos->ForEach([&] { campos[(*lidos)["CODIGOHISTCTB"].AsInteger()] = (*lidos)["CAMPOEXTRATO"].AsString().split(';'); });
    return campos;
}

/// The test of an entry for a line. Money that comes in stands on the debit side; without a configuration nothing fits.
auto Criterio(const TCdsCfgConciliacaoBancariaMap &cfg, const std::map<int64_t, QStringList> &porHistorico, const TRecLctoBancario &linha)
{
    // The lambda holds linha and porHistorico by reference, so it must not outlive them. A line of
    // -50 looks for an entry of 50 on the credit side when VALOR is 1; otherwise the amount is not
    // compared.
    return [&linha, &porHistorico, configurada = !cfg.DATA.IsNull(), daEmpresa = cfg.DATA.AsInteger() == 1,
            porValor = cfg.VALOR.AsInteger() == 1, comparacao = cfg.DESCRICAOBANCARIA.AsInteger(),
            valor = RoundValor(std::abs(linha.Valor)), simples = Simples(linha.DescricaoBancaria)](const TnLctoAberto &lcto) {
        if (!configurada || lcto.Debito != (linha.Valor >= 0) || (porValor && lcto.Valor != valor))
            return false;
        bool porData = daEmpresa, porDocumento = false;
        int64_t descricao = comparacao;
        // A history with fields of its own replaces the company's choice of date and description,
        // and it alone can ask for the document. With DATA 1, DESCRICAOBANCARIA 0 and fields
        // "2;3", the date is dropped, the document must agree and the description is compared in
        // mode 1.
        if (const auto proprios = porHistorico.find(lcto.Historico); proprios != porHistorico.end()) {
            porData = proprios->second.contains("1");
            porDocumento = proprios->second.contains("2");
            descricao = proprios->second.contains("3") ? std::max<int64_t>(comparacao, 1) : 0;
        }
        // Mode 0 ignores the text, 1 wants the line's simplified description inside the entry's,
        // and 2 wants the texts equal to the letter. Mode 1 rules out an empty description, which
        // contains would find in any entry.
        return (!porData || lcto.Data == linha.DataLctoBanc) && (!porDocumento || MesmoDocumento(lcto.Documento, linha.Documento))
            && (descricao == 0 || (descricao == 1 && !simples.isEmpty() && lcto.TextoSimples.contains(simples))
                || (descricao == 2 && lcto.Texto == linha.DescricaoBancaria));
    };
}

/// What an account's lines are booked as, by their texts. Offices learn ten thousand of them, which are read once for a whole statement.
class TnRelacoes {
public:
    /// History, counterpart and, where only a piece of the description is known, that piece. The whole one comes first, as the bank writes
    /// it or else in other letters, then the longest piece.
    struct TnRelacao {
        int64_t Historico = 0, Contrapartida = 0;
        QString Trecho;
    };

    // AVALIARDESCR 1 marks a whole description and 2 a piece; rows with other values are passed
    // over. Where two texts meet, try_emplace keeps the first one read.
    TnRelacoes(int64_t empresa, int64_t conta)
    {
        TnSQLPreparado lidas = nDMConexao.Preparar("select DESCRICAOBANCARIA, AVALIARDESCR, CODIGOHISTCTB, CONTACTBCPART "
                                                   "from RELACAOEXTRATOLCTO where CODIGOEMPRESA = :EMPRESA and CONTACTB = :CONTA");
        for (lidas.Params({empresa, conta}).Abrir(); lidas.Buscar();) {
            const QString texto = Trim(lidas.Valor(0).AsString());
            const TnRelacao relacao{lidas.Valor(2).AsInteger(), lidas.Valor(3).AsInteger(), texto};
            if (lidas.Valor(1).AsInteger() == 2) {
                trechos.emplace_back(Simples(texto), relacao);
            } else if (lidas.Valor(1).AsInteger() == 1) {
                exatas.try_emplace(texto, relacao);
                inteiras.try_emplace(Simples(texto), relacao);
            }
        }
        // With the longest first, find_if stops at the closest piece: "TARIFA PIX 12" meets
        // "TARIFA PIX" before "TARIFA".
        std::ranges::stable_sort(trechos, std::greater(), [](const auto &trecho) { return trecho.first.size(); });
    }

    TnRelacao Procurar(const QString &descricao) const
    {
        const QString simples = Simples(descricao);
        // A whole match is answered without a piece, so that Lancar uses the line's own
        // description if the relation has no history.
        for (const auto &[textos, texto] : {std::pair(&exatas, Trim(descricao)), {&inteiras, simples}})
            if (const auto achada = textos->find(texto); achada != textos->end())
                return {achada->second.Historico, achada->second.Contrapartida, {}};
        const auto trecho = std::ranges::find_if(trechos, [&](const auto &cada) { return simples.contains(cada.first); });
        return trecho == trechos.end() ? TnRelacao() : trecho->second;
    }

private:
    std::unordered_map<QString, TnRelacao> exatas, inteiras;
    std::vector<std::pair<QString, TnRelacao>> trechos;
};

TnDMPtr<TnCtbDMLctoCtb> AbrirLctos(int64_t empresa)
{
    auto cadastro = ExigirDMNovo<TnCtbDMLctoCtb>("TnCtbDMLctoCtb");
    cadastro->ApplyUpdatesManual = cadastro->Automatico = true;
    cadastro->SetImportacao(true);
    cadastro->SetEscolha("CodigoEmpresa", empresa);
    cadastro->SetVerificaSelecaoManual("CodigoEmpresa");
    cadastro->PerfCadNaoTrazNadaManual = nmfDemanda;
    cadastro->nClientDataSetOpen();
    return cadastro;
}

/// Whether nobody has booked or reconciled the line since it was read. The company's lock is held.
bool ComoFoiLida(const TRecLctoBancario &linha)
{
    // Reads the table again because the list was made before Gerar took its lock. A line without
    // an entry carries 0 as its key, hence the coalesce.
    return PegarTemRegistro(
        "CONCBANCLCTO",
        "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC = ? and SEQLCTOBANC = ? "
        "and CONCILLCTOCTB <> '1' and coalesce(CHAVELCTOCTB, 0) = ?",
        {linha.CodigoEmpresa, linha.CodigoEstab, linha.ContaCtb, linha.DataLctoBanc, linha.SeqLctoBanc, linha.ChaveLctoCtb});
}

/// Answers the entry's key.
int64_t Lancar(TnCtbDMLctoCtb &cadastro, const TRecLctoBancario &linha, const TnRelacoes::TnRelacao &relacao)
{
    const Variant contrapartida = relacao.Contrapartida ? Variant(relacao.Contrapartida) : Variant();
    auto &lcto = cadastro.Lcto;
    TnEdicao edicao(cadastro.nClientDataSet, TnEdicao::Nova);
    lcto.CHAVELCTOCTB.Clear();
    lcto.CODIGOEMPRESA = linha.CodigoEmpresa;
    lcto.CODIGOESTAB = linha.CodigoEstab;
    lcto.VALORLCTOCTB = std::abs(linha.Valor);
    lcto.DATALCTOCTB = linha.DataLctoBanc;
    lcto.TIPOLANCAMENTO = "LN";
    lcto.CODIGOORIGLCTOCTB = "IP";
    lcto.NUMERODCTO = linha.Documento;
    // A known history goes in by its code. Without one, the recognised piece becomes the text, or
    // else the bank's description.
    if (relacao.Historico)
        lcto.CODIGOHISTCTB = relacao.Historico;
    else
        lcto.COMPLHIST = relacao.Trecho.isEmpty() ? linha.DescricaoBancaria : relacao.Trecho;
    // The amount has no sign, the sides carry it: a line of -120 on account 11 with counterpart 42
    // debits 42 and credits 11.
    lcto.CONTACTBDEB = linha.Valor >= 0 ? Variant(linha.ContaCtb) : contrapartida;
    lcto.CONTACTBCRED = linha.Valor >= 0 ? contrapartida : Variant(linha.ContaCtb);
    auto &sped = nUtilSPEDContabil_U::ControleSPEDContabil();
    // Company and date are set for each line before GetEhOpSPEDCtb is asked, as the object is
    // shared.
    sped.CodigoEmpresa = linha.CodigoEmpresa;
    sped.DataFinal = linha.DataLctoBanc;
    if (sped.GetEhOpSPEDCtb())
        lcto.TRANSCTB = PegarProximaTransacao(int(linha.CodigoEmpresa));
    edicao.Post();
    return lcto.CHAVELCTOCTB.AsInteger();
}

}

// Answers how many lines were booked. The lines must belong to one company, as the data module and
// the lock are taken for that of the first.
int TnConciliacaoBancariaGerarLctoContabil::Gerar()
{
    if (!linhas || linhas->empty())
        return 0;
    const auto progresso = CriarProgresso();
    progresso->MostrarMultiplo();
    progresso->ConfigurarProgressoTotal(0, 2, "Gerando lançamentos contábeis...");
    progresso->ConfigurarProgressoParcial(0, int(linhas->size()), "Preparando lançamentos contábeis...");
    const auto cadastro = AbrirLctos(linhas->front().CodigoEmpresa);
    TnTransacao transacao;
    TravarEmpresaCtb(linhas->front().CodigoEmpresa);
    TBlockCommand bloco;
    int gerados = 0;
    // One TnRelacoes per account: try_emplace builds it, and so runs its query, just when the
    // account is new to the map.
    std::map<int64_t, TnRelacoes> relacoes;
    for (const TRecLctoBancario &linha : *linhas) {
        progresso->IncProgressoParcial();
        if (linha.Valor == 0 || !ComoFoiLida(linha))
            continue;
        const auto daConta = relacoes.try_emplace(linha.ContaCtb, linha.CodigoEmpresa, linha.ContaCtb).first;
        const int64_t chave = Lancar(*cadastro, linha, daConta->second.Procurar(linha.DescricaoBancaria));
        // The key written here keeps a later run from booking the line again, as both callers
        // above and below pick lines where it is null.
        AlterarLinha(bloco, linha, "CHAVELCTOCTB = ?", {chave});
        if (conciliar)
            Vincular(bloco, linha, chave, linha.Valor >= 0);
        ++gerados;
    }
    progresso->IncProgressoTotal();
    if (conciliar)
        progresso->ConfigurarProgressoParcial(0, 1, "Conciliando lançamentos contábeis x bancários...");
    bloco.ExecutarComTransacao();
    progresso->IncProgressoTotal();
    transacao.Commit();
    return gerados;
}

// Books the period's open lines that have no entry yet, without matching them first; CONCBANCAUTO
// 1 also reconciles them with the new entries.
IConciliacaoBancariaGerarLctoContabilAuto &TnConciliacaoBancariaGerarLctoContabilAuto::Gerar()
{
    gerados = 0;
    const auto lidas = Abertos<IConciliacaoBancariaLctosBancarios>(empresa, contaBancaria, dataInicial, dataFinal);
    const auto &lida = lidas->PegarMapper<TCurLctosBancariosMap>();
    std::vector<TRecLctoBancario> linhas;
    lidas->ForEach([&] {
        if (lida.CHAVELCTOCTB.IsNull())
            linhas.push_back(LinhaDe(lida));
    });
    const bool conciliar = VarToIntDef(PegarValorCampo("CFGCONCILIACAOBANCARIA", "CONCBANCAUTO", "CODIGOEMPRESA = ?", {empresa})) == 1;
    gerados = Container().Resolve<IConciliacaoBancariaGerarLctoContabil>()->SetLstLctoBancario(linhas).SetConciliarLcto(conciliar).Gerar();
    return *this;
}

void TnConciliacaoBancariaAutomatica::ConciliarAutomaticamente()
{
    naoConciliados = gerados = 0;
    TnTransacao transacao;
    TravarEmpresaCtb(empresa); // what is open stays so until it is matched
    const auto lidas = Abertos<IConciliacaoBancariaLctosBancarios>(empresa, contaBancaria, dataInicial, dataFinal);
    auto abertos = LerAbertos(*Abertos<IConciliacaoBancariaLctosContabeis>(empresa, contaBancaria, dataInicial, dataFinal));
    const auto configuracao =
        ExecutarSQL("select DATA, VALOR, GERARLCTOAUTO, DESCRICAOBANCARIA from CFGCONCILIACAOBANCARIA where CODIGOEMPRESA = ?", {empresa});
    const auto &cfg = configuracao->PegarMapper<TCdsCfgConciliacaoBancariaMap>();
    const auto &lida = lidas->PegarMapper<TCurLctosBancariosMap>();

    const auto porHistorico = CamposPorHistorico();
    TBlockCommand bloco;
    const auto relacoes = Container().Resolve<IConciliacaoBancariaRelacaoExtratoLctoSqlInsert>();
    relacoes->SetBlockCommand(bloco);
    std::set<std::pair<int64_t, QString>> aprendidas; // the table gets them only when the block runs
    std::vector<TRecLctoBancario> aLancar;
    lidas->ForEach([&] {
        const TRecLctoBancario linha = LinhaDe(lida);
        const auto lcto = std::ranges::find_if(abertos, Criterio(cfg, porHistorico, linha));
        if (lcto == abertos.end()) {
            ++naoConciliados;
            if (cfg.GERARLCTOAUTO.AsInteger() == 1 && lida.CHAVELCTOCTB.IsNull())
                aLancar.push_back(linha);
            return;
        }
        Vincular(bloco, linha, lcto->Chave, lcto->Debito);
        // A refused text is not remembered, so that a later line with the same description can
        // still teach it from another entry.
        if (const std::pair chave(linha.ContaCtb, linha.DescricaoBancaria); !aprendidas.contains(chave)
            && relacoes->Inserir({empresa, linha.CodigoEstab, linha.DescricaoBancaria, linha.ContaCtb, lcto->Chave, lcto->Historico,
                                  lida.CODIGOCATLAN.AsInteger(), contaBancaria}))
            aprendidas.insert(chave);
        // Comes last, because erasing ends the iterator. Once gone, the entry cannot be given to a
        // second line of the same amount.
        abertos.erase(lcto);
    });
    bloco.ExecutarComTransacao();
    transacao.Commit();
    // Runs after the commit, so that TnRelacoes finds the relations just learned in the table.
    gerados = Container().Resolve<IConciliacaoBancariaGerarLctoContabil>()->SetLstLctoBancario(aLancar).Gerar();
    // With 10 lines, 6 matched and 3 booked, the count goes from 4 to 1.
    naoConciliados -= gerados;
}

}
