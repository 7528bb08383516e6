/*
 * Turns a month's asset movements into accounting entries by the formulas of the company's rule
 * tables. Iniciar keeps the run's settings and chart of accounts, and GerarTabelas then takes the
 * tables one by one. PercorrerRegras loads a table's rows and goes through its lines, and for each
 * line the rows are valued and made into entries. These steps share FTabela, FLcto, the row cursor
 * and bem, so they depend on that order. Amounts keep their fractions until like entries are
 * merged, and are rounded to cents last.
 */
#include "nPatServicoContabilizacao.h"
#include "nControleMensagem.h"
#include "nDateUtil.h"
#include "nPatDMControles_U.h"
#include "nPatServicoContabilizacaoCalvessa.h"
#include "nPatVarianteCliente.h"
#include "nProgresso.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include <QScopeGuard>
#include <cmath>

using namespace nPatRepositorioContabilizacao;
using namespace nPatTabelaCtb;
using nPatDMControles_U::ControleEstab;

namespace nPatServicoContabilizacao {
namespace {

constexpr int Debito = 1, Credito = -1;

// The parser is filled once per load and then executed on row after row, so it works on the fields
// themselves, and the dataset has to outlive its use.
void RegistrarCampos(TnMathParser &parser, const TnClientDataSet &dados)
{
    for (int i = 0; i < dados.FieldCount(); ++i)
        parser.RegisterField(dados.Fields(i).FieldName, dados.Fields(i));
}

/// The binary rest of a difference would make an entry of 0.00, or keep two equal sides apart.
double SemRuido(double valor) { return RoundValor(valor, 8); }

/// The largest cost centre of a side takes what the others' cents leave of the entry.
void ArredondarGerenciais(nContabilizacao::TLancamentoBase &lancamento, double antes)
{
    // Debits and credits close separately. Three splits of a third of 100.00 round to 99.99
    // together, and the first becomes 33.34, since only a larger value displaces `maior`.
    for (const int lado : {Debito, Credito}) {
        double soma = 0, arredondada = 0;
        nContabilizacao::TLancamentoGerencialBase *maior = nullptr;
        for (const auto &gerencial : lancamento.Gerenciais) {
            if (gerencial->Natureza != lado)
                continue;
            soma += gerencial->Valor;
            arredondada += gerencial->Valor = RoundValor(gerencial->Valor);
            if (!maior || gerencial->Valor > maior->Valor)
                maior = gerencial.get();
        }
        // Splits that made up the whole entry must meet its rounded value. Others keep their own
        // rounded sum: an entry of 70 may have splits of 100 on one side and 30 on the other, or
        // rows without a cost centre.
        const bool inteiro = SemRuido(soma) == SemRuido(antes);
        if (maior)
            maior->Valor = RoundValor(maior->Valor + (inteiro ? lancamento.Valor : RoundValor(soma)) - arredondada);
    }
}

/// Lines that part an amount give it in fractions of a cent. The books have cents: the largest line of a side takes what its others
/// leave of the day's total, and the sides stay as far apart as the rules had them.
void Arredondar(nContabilizacao::TGrupoLancamento &grupo)
{
    struct TnLado {
        double Exato = 0, Arredondado = 0;
        nContabilizacao::TLancamentoBase *Maior = nullptr;

        // Const because it changes the entry and not the side, which the closing loop reaches
        // through a const map.
        void Fechar(double total) const
        {
            if (Maior)
                Maior->Valor = RoundValor(Maior->Valor + total - Arredondado);
        }
    };
    std::map<std::pair<TDateTime, QString>, std::array<TnLado, 2>> dias;
    std::vector<double> antes;
    for (const auto &lancamento : grupo.Lancamentos) {
        const double exato = antes.emplace_back(lancamento->Valor);
        lancamento->Valor = RoundValor(exato);
        if (!lancamento->PartidaSimples())
            continue;
        // Credits are at index 0 and debits at 1, the order in which the loop below unpacks them.
        // Each day and type is balanced by itself.
        TnLado &lado = dias[{lancamento->DataLcto, dynamic_cast<const nPatContabilizacao::TnPatLancamento &>(*lancamento).TipoLancamento}]
                           [lancamento->ContaCtbDebito != 0];
        lado.Exato += exato;
        lado.Arredondado += lancamento->Valor;
        if (!lado.Maior || lancamento->Valor > lado.Maior->Valor)
            lado.Maior = lancamento.get();
    }
    for (const auto &[chave, lados] : dias) {
        const auto &[creditos, debitos] = lados;
        // With credits of 10.004 and debits of 10.006, the credits close at 10.00. The difference
        // of 0.002 rounds to nothing, so the debits close at 10.00 too, where rounding them alone
        // would give 10.01.
        const double total = RoundValor(SemRuido(creditos.Exato));
        creditos.Fechar(total);
        debitos.Fechar(total + RoundValor(SemRuido(debitos.Exato - creditos.Exato)));
    }
    // Follows the closing of the sides, which may still move an entry by cents, and precedes the
    // erasing, which would shift the entries against `antes`.
    for (size_t i = 0; i < antes.size(); ++i)
        ArredondarGerenciais(*grupo.Lancamentos[i], antes[i]);
    // An amount that rounds to nothing, such as 0.004, leaves no entry unless it took the cents of
    // its side.
    std::erase_if(grupo.Lancamentos, [](const auto &lancamento) { return lancamento->Valor == 0; });
}

}

std::unique_ptr<TnPatServicoContabilizacao> TnPatFactoryContabilizacao::NovoServicoContabilizacao()
{
    if (nPatSfuncoes_U::EhCalvessa())
        return std::make_unique<nPatServicoContabilizacaoCalvessa::TnPatServicoContabilizacaoCalvessa>();
    return std::make_unique<TnPatServicoContabilizacao>();
}

// ---- a run

void TnPatServicoContabilizacao::GerarLancamentos(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo,
                                                  const QString &tipos, bool contabilizaItem, TnFraProgresso *progresso)
{
    Iniciar(grupo, empresa, estab, periodo, tipos, contabilizaItem);
    GerarTabelas(TnPatRepositorioTabelaCtb::TabelasCtb(empresa), [&] {
        if (progresso)
            progresso->IncProgressoTotal(QString("Processando Tabela %1").arg(FTabela->ContaCtb));
    });
    // Works on merged amounts in cents, while the call after each line in GerarLancamentosTabela
    // comes before merging and rounding.
    grupo.GerarPartidasDobradas();
}

void TnPatServicoContabilizacao::Iniciar(TGrupoLancamento &grupo, int64_t empresa, int64_t estab, TDateTime periodo, const QString &tipos,
                                         bool contabilizaItem)
{
    // Only the address is kept: the caller's group has to live until the run is over.
    FGrupoLancamento = &grupo;
    FCodigoEmpresa = empresa;
    FCodigoEstab = estab;
    FPeriodo = periodo;
    FTiposGerar = SepararNomes(tipos);
    FContabilizaItem = contabilizaItem;
    FUsaGerencial = ControleEstab().AsBoolean(empresa, estab, "UsaCentroCusto");
    FUsaRateioGerencial = ControleEstab().AsBoolean(empresa, estab, "UTILIZARATEIOGERENCIAL");
    // The same object may run for another company, whose accounts must not mix with the earlier
    // ones.
    plano.clear();
    const auto contas = ExecutarSQL("select CONTACTB, CLASSIFCONTA, DESCRCONTA from PLANOESPEC where CODIGOEMPRESA = :EMPRESA", {empresa});
    for (; !contas->Eof(); contas->Next())
        plano.insert(contas->Fields(0).AsInteger(), {contas->Fields(1).AsString(), contas->Fields(2).AsString()});
}

void TnPatServicoContabilizacao::GerarTabelas(const TnTabelas &tabelas, const std::function<void()> &avancar)
{
    // Runs on an exception too. A later run would otherwise find the charges of this month, or the
    // apportionment of this company. The parser goes before the dataset that it reads.
    const auto liberar = qScopeGuard([this] {
        parser.reset();
        cdsDados.reset();
        cdsRateio.reset();
        TnPatRespositorioContabilizacao::DestruirSQLS();
    });
    for (const TnPatTabelaCtb &tabela : tabelas) {
        // Points into the caller's list, so it is valid only while this method runs.
        FTabela = &tabela;
        avancar();
        GerarLancamentosTabela();
    }
    // Merging comes first so that fractions add up: two like parts of 0.004 make 0.008 and round
    // to 0.01, while each alone rounds to 0.00. It also removes the emptied entries, which
    // Arredondar would dereference.
    AgruParLancamentosSemelhantes(*FGrupoLancamento);
    Arredondar(*FGrupoLancamento);
}

void TnPatServicoContabilizacao::PercorrerRegras(bool porLocal, const std::function<void()> &gerar)
{
    // The rows are loaded once per table and serve all its lines. The parser is made anew, since
    // its fields belonged to the previous dataset.
    cdsDados = TnPatRespositorioContabilizacao::CarregarDadosPeriodo(FCodigoEmpresa, FCodigoEstab, FTabela->ContaCtb, FPeriodo, porLocal);
    RegistrarCampos(parser.emplace(), *cdsDados);
    for (const TnPatTabelaCtbLcto &regra : FTabela->Lancamentos) {
        FLcto = &regra;
        // Comes before the establishment test, so faulty formulas of lines for other
        // establishments are reported as well.
        VerificarRegraContabil();
        if (!LancamentoPertenceAoEstabelecimento())
            continue;
        // The previous line left the cursor at the end, and `gerar` has to take it there again.
        cdsDados->First();
        gerar();
    }
}

void TnPatServicoContabilizacao::GerarLancamentosTabela()
{
    // The asset's own type goes before the line's: with code 2 an "LN" line makes an "LS" entry.
    // Any other code leaves the type of the line.
    static const QHash<int64_t, QString> tiposDoBem = {{1, "LN"}, {2, "LS"}, {3, "LF"}};
    PercorrerRegras(false, [this] {
        while (!cdsDados->Eof()) {
            TnGerenciais gerenciais;
            // Has to be a statement of its own before CriarLancamento: it fills `bem` and the
            // splits, and leaves the cursor on the next entry's row.
            const double valor = GerarLancamentoGerencialTabela(gerenciais);
            CriarLancamento(tiposDoBem.value(bem.TipoLancamento, FLcto->TipoLancamento), valor, gerenciais);
        }
        FGrupoLancamento->GerarPartidasDobradas();
    });
}

void TnPatServicoContabilizacao::VerificarRegraContabil() const
{
    try {
        validador.ValidarFormula(FLcto->RegraValorLctoCtb, FLcto->TipoLancamento);
    } catch (const nPatValidadorRegraContabil_U::ERegraInvalida &erro) {
        const QString titulo = "ERRO_REGRA";
        auto &mensagens = nControleMensagem::ControleMensagem();
        // The heading is added once, and the messages of all faulty lines hang under it.
        if (!mensagens.EncontrarNode(titulo))
            mensagens.AddErro("Regras contábeis com problemas", QString(), titulo);
        mensagens.AddErro(
            QString("Tabela: %1 Sequência: %2 Mensagem Original: %3").arg(FTabela->ContaCtb).arg(FLcto->Seq).arg(erro.Message()), titulo);
    } catch (const std::exception &erro) {
        // Unlike an unsuitable formula, any other failure ends the run.
        throw Exception("Falha ao verificar regra contábil: " + MensagemDe(erro));
    }
}

// ---- one entry

TnMapperInfoContabil &TnPatServicoContabilizacao::Linha() const { return cdsDados->PegarMapper<TnMapperInfoContabil>(); }

// A formula such as 0.3 - 0.1 - 0.2 leaves about -0.00000000000000003, which becomes 0 here, so
// that callers can compare with 0 exactly.
double TnPatServicoContabilizacao::ValorDaLinha() { return SemRuido(parser->Execute(FLcto->RegraValorLctoCtb)); }

// Uses a parser of its own, so it needs no run and doesn't disturb the one bound to cdsDados.
double TnPatServicoContabilizacao::PegarValorLancamento(const TnPatTabelaCtbLcto &regra, const TnClientDataSet &dados) const
{
    TnMathParser avulso;
    RegistrarCampos(avulso, dados);
    return SemRuido(avulso.Execute(regra.RegraValorLctoCtb));
}

void TnPatServicoContabilizacao::LerBem()
{
    const TnMapperInfoContabil &linha = Linha();
    // The list is positional and follows the declaration of TnBem. Two texts or two accounts in
    // the wrong order would still compile.
    bem = {linha.CodigoBem.AsInteger(),
           linha.TIPOLANCAMENTOCONTABIL.AsInteger(),
           linha.Data.AsDateTime(),
           linha.SUMARIA.AsString(),
           linha.DescrisaoBem.AsString(),
           linha.NumeroBem.AsString(),
           linha.Adicao.AsString(),
           linha.CONTACTBENCARGO.AsInteger(),
           linha.CONTACTBENCARGOSOC.AsInteger(),
           linha.CONTACTBENCARGOJUS.AsInteger()};
}

double TnPatServicoContabilizacao::GerarLancamentoGerencialTabela(TnGerenciais &gerenciais)
{
    LerBem();
    if (!FUsaGerencial) {
        const double valor = ValorDaLinha();
        cdsDados->Next();
        return valor;
    }

    // With cost centres an asset has one entry, and its rows are the splits. The first one with a value gives day and texts.
    double total = 0;
    // Relies on the rows being ordered by asset. Rows of 60 and 40 for two centres give one entry
    // of 100, and rows that cancel out give 0, for which no entry is made.
    for (bool primeira = true; !cdsDados->Eof() && Linha().CodigoBem.AsInteger() == bem.Codigo; cdsDados->Next()) {
        const double valor = ValorDaLinha();
        if (valor == 0)
            continue;
        if (std::exchange(primeira, false))
            LerBem();
        // Needs the current row's centre and day, so it can't wait until the loop has moved on.
        if (!FUsaRateioGerencial)
            CriarGerencialNormal(valor, gerenciais);
        total = SemRuido(total + valor);
    }
    // The apportionment divides the asset's total, which is known only now. Its day comes from
    // `bem`, as the cursor is already past the asset.
    if (FUsaRateioGerencial)
        CriarGerencialRateio(total, gerenciais);
    return total;
}

// The asset's account counts only if the formula is the variable alone, in any case: "VlrEnc * 2"
// stays on the line's account, as does an asset whose account is 0. The line's nature decides, so
// a negative value still uses the asset's account, on the other side.
int64_t TnPatServicoContabilizacao::GetContaContabil() const
{
    if (FContabilizaItem && FLcto->Natureza == Debito)
        for (const auto &[formula, conta] :
             {std::pair{"VlrEnc", bem.ContaEncargo}, {"VlrEncSoc", bem.ContaEncargoSoc}, {"VlrEncJus", bem.ContaEncargoJus}})
            if (conta != 0 && !Trim(FLcto->RegraValorLctoCtb).compare(QLatin1String(formula), Qt::CaseInsensitive))
                return conta;
    return FLcto->ContaCtbLcto;
}

// Takes the asset from `bem` and not from the row, which is already the next one. The answer
// points into the group, which owns the entry.
nPatContabilizacao::TnPatLancamento *TnPatServicoContabilizacao::CriarLancamento(const QString &tipo, double valor,
                                                                                 const TnGerenciais &gerenciais)
{
    if (valor == 0 || !FTiposGerar.contains(tipo))
        return nullptr;
    auto &lancamento = FGrupoLancamento->AddLancamento<TnPatLancamento>();
    lancamento.CodigoEmpresa = FTabela->CodigoEmpresa;
    lancamento.CodigoEstab = FCodigoEstab;
    lancamento.TipoLancamento = tipo;
    // Entries have no negative amounts: -50 on a debit line becomes a credit of 50. The account of
    // the other side stays 0.
    const int64_t lado = valor < 0 ? -FLcto->Natureza : FLcto->Natureza;
    lancamento.ContaCtbDebito = lado == Debito ? GetContaContabil() : 0;
    lancamento.ContaCtbCredito = lado == Credito ? GetContaContabil() : 0;
    lancamento.DataLcto = bem.DataLcto;
    lancamento.Valor = std::abs(valor);
    lancamento.CodigoHistCtb = FLcto->CodigoHistCtb;
    lancamento.OrigemLcto = "IM";
    lancamento.ComplHistCtb = FLcto->ComplHistCtb;
    lancamento.AddBenRelac(
        {.CodigoBem = bem.Codigo, .TabelaCtb = FTabela->ContaCtb, .Seq = FLcto->Seq, .Periodo = bem.DataLcto, .Valor = lancamento.Valor});
    // Reads the first related asset and the history text, so both have to be set before.
    GerComplementoHistorico(lancamento);
    for (const auto &gerencial : gerenciais)
        lancamento.AddGerencial(gerencial);
    return &lancamento;
}

// The first two markers are found in any case, the others only in capitals. The finished text is
// part of the entry's identification, so a marker that differs by asset keeps their entries apart.
void TnPatServicoContabilizacao::GerComplementoHistorico(TnPatLancamento &lancamento) const
{
    nPatContabilizacao::PreencherDatas(lancamento);
    lancamento.ComplHistCtb.replace("[DESCRBEM]", bem.Descricao, Qt::CaseInsensitive)
        .replace("[DESCRCONTACTB]", PegarDescrConta(FTabela->ContaCtb), Qt::CaseInsensitive)
        .replace("[CHAVELANCAMENTO]", QString::number(lancamento.GetBenRelac(0).CodigoBem))
        .replace("[NUMEROBEM]", bem.Numero)
        .replace("[ADICAOBEM]", bem.Adicao)
        .replace("[DESCRSUMARIA]", bem.Sumaria);
}

// ---- cost centres

bool TnPatServicoContabilizacao::PodeGerarLancamentoGerencial(const TnPatTabelaCtbLcto &regra) const
{
    // GetContaContabil works on FLcto, so `regra` has to be the current line. The start date is
    // compared with the date given for the run, not with the end of its month.
    return FUsaGerencial && regra.Natureza == Debito
        && ControleEstab().AsDateTime(FCodigoEmpresa, FCodigoEstab, "InicioUtilCentroCusto") <= FPeriodo
        && ControleEstab().LancaGerencial(PegarClassifConta(GetContaContabil()));
}

void TnPatServicoContabilizacao::AddGerencial(TnGerenciais &gerenciais, int64_t conta, int64_t centro, TDateTime data, double valor) const
{
    auto &gerencial = gerenciais.emplace_back();
    // The side follows each part's own sign. On a debit line, 100 and -30 give a debit split of
    // 100 and a credit split of 30 under an entry of 70.
    gerencial.Natureza = (FLcto->Natureza == Debito) == (valor >= 0) ? Debito : Credito;
    gerencial.ContaCtb = conta;
    gerencial.CodigoCentroCusto = centro;
    gerencial.DataLcto = data.Data();
    gerencial.Valor = std::abs(valor);
}

void TnPatServicoContabilizacao::CriarGerencialNormal(double valor, TnGerenciais &gerenciais) const
{
    // A row without a centre adds to the entry but gives no split, so the splits may come to less
    // than the entry.
    if (const int64_t centro = Linha().CentroCusto.AsInteger(); centro != 0 && PodeGerarLancamentoGerencial(*FLcto))
        AddGerencial(gerenciais, GetContaContabil(), centro, Linha().Data.AsDateTime(), valor);
}

void TnPatServicoContabilizacao::CriarGerencialRateio(double valor, TnGerenciais &gerenciais)
{
    if (valor == 0 || !PodeGerarLancamentoGerencial(*FLcto))
        return;
    // Read when a line first needs it, and kept for the rest of the run. The range below needs the
    // order by CONTACTB.
    if (!cdsRateio)
        cdsRateio = ExecutarSQL("select CONTACTB, CODIGOCENTROCUSTO, PERCRATEIO from RATCENTROCUSTO where CODIGOEMPRESA = :EMPRESA "
                                "order by CONTACTB, CODIGOCENTROCUSTO",
                                {FCodigoEmpresa});
    TnClientDataSet &rateio = *cdsRateio;
    const int64_t conta = GetContaContabil();
    rateio.SetRange({conta});
    // Only percentages that make 100 let the last centre take the rest: 1.00 at 33.4, 33.3 and
    // 33.3 gives 0.33, 0.33 and 0.34. With 60 in all, 40 percent stays without a centre.
    const bool inteiro = RoundValor(rateio.Agregar("SUM(PERCRATEIO)").AsFloat()) == 100;
    double resta = valor;
    for (rateio.First(); !rateio.Eof(); rateio.Next()) {
        const double parte =
            RoundValor(inteiro && rateio.RecNo() == rateio.RecordCount() ? resta : rateio["PERCRATEIO"].AsFloat() * valor / 100);
        resta -= parte;
        if (parte != 0)
            AddGerencial(gerenciais, conta, rateio["CODIGOCENTROCUSTO"].AsInteger(), bem.DataLcto, parte);
    }
}

// ---- merging

QString TnPatServicoContabilizacao::GetIdentificacaoLancamento(const TLancamentoBase &lancamento) const
{
    // Neither asset nor amount is part of it, so entries of several assets merge when day, texts,
    // type and accounts agree. The day goes without its time.
    return Format("%d;%d;%d;%d;%s;%d;%s;%d",
                  {lancamento.CodigoEmpresa, lancamento.CodigoEstab, lancamento.DataLcto.Trunc(), lancamento.CodigoHistCtb,
                   lancamento.ComplHistCtb, lancamento.ContaCtbDebito, dynamic_cast<const TnPatLancamento &>(lancamento).TipoLancamento,
                   lancamento.ContaCtbCredito});
}

void TnPatServicoContabilizacao::AgruParLancamentosSemelhantes(TGrupoLancamento &grupo) const
{
    QHash<QString, TLancamentoBase *> primeiros;
    for (auto &lancamento : grupo.Lancamentos) {
        // The first entry with an identification keeps its place in the group, and later ones are
        // added to it.
        TLancamentoBase *&primeiro = primeiros[GetIdentificacaoLancamento(*lancamento)];
        if (!primeiro) {
            primeiro = lancamento.get();
            continue;
        }
        primeiro->Valor = SemRuido(primeiro->Valor + lancamento->Valor);
        primeiro->TransferirGerenciais(*lancamento);
        primeiro->TransferirRelac(*lancamento);
        // Its splits and assets have to be handed over before this destroys it. The empty place is
        // erased after the loop, which would otherwise lose its position.
        lancamento.reset();
    }
    std::erase(grupo.Lancamentos, nullptr);
}

// ---- clearing

int64_t TnPatServicoContabilizacao::LimparContabilizacao(int64_t empresa, int64_t estab, TDateTime de, TDateTime ate)
{
    TnTransacao transacao;
    // An entry has a row for each related asset, hence the distinct. Dates from 10 March to 5
    // April cover 1 March to 30 April.
    const auto linhas = ExecutarSQL("select distinct R.CHAVELCTOCTB from PATTABELACTBLCTOCTB R "
                                    "join LCTOCTB L on L.CODIGOEMPRESA = R.CODIGOEMPRESA and L.CHAVELCTOCTB = R.CHAVELCTOCTB "
                                    "where R.CODIGOEMPRESA = :EMPRESA and L.CODIGOESTAB = :ESTAB and R.PERIODO between :DE and :ATE",
                                    {empresa, estab, StartOfTheMonth(de), EndOfTheMonth(ate).Data()});
    std::vector<int64_t> chaves;
    linhas->ForEach([&] { chaves.push_back(linhas->Fields(0).AsInteger()); });
    try {
        // The keys may be parted among several filters. One transaction holds all the deletions,
        // and a failure leaves before the commit.
        for (const QString &filtro : FiltrosDosCodigos("CHAVELCTOCTB", chaves))
            LimpaRegistro("LCTOCTB", "CODIGOEMPRESA = :EMPRESA and " + filtro, {empresa});
    } catch (const std::exception &erro) {
        throw Exception("Problemas ao limpar contabilização:" + MensagemDe(erro));
    }
    transacao.Commit();
    return std::ssize(chaves);
}

}
