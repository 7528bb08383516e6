/*
 * Plays three years of random work on assets and checks that posting holds together. Each month
 * some assets in use are changed, new ones are bought, and the month is posted into a ledger kept
 * in memory, with a snapshot of its charges. At the end the remaining assets are written off in
 * full and posted. By then the snapshots must still match the database, and the accounts of cost
 * and charges must be back at zero. The month being played is shared by the methods, which take
 * their dates from it.
 */
#include "nBensDeTeste.h"
#include "nDateUtil.h"
#include "nPatRepositorios.h"
#include "nPatServicoContabilizacao.h"
#include "nPatServicos.h"
#include "nPatServicosBaixa.h"
#include "nPatServicosDesmembramento.h"
#include "nPatServicosTransferencia.h"
#include "nUtil.h"
#include "nUtilControleContabilizacaoPat.h"
#include "nutilCFGPat_U.h"
#include <random>

using namespace nPatRepositorios;
using namespace nPatServicos::TnPatServicos;
using nPatContabilizacao::TnPatLancamento;
using nPatServicosBaixa::TnPatServicosBaixa::EfetuarBaixa;

namespace {

/// Some hundred assets, of which every month some are corrected, reviewed, sold in part, moved or split before it is posted. Accounts
/// 100 and 101 hold them; for each and each book the ledger has what they cost, and what was charged of that.
struct AssetYears : Bens {
    // Sufixo takes the place of "$" in the formulas and Compra that of "COMPRA"; Contas is added
    // to the asset's account to give the book's own ledger accounts.
    struct TnLivro {
        int Metodo, Tipo;
        const char *Sufixo, *Compra;
        int Contas;
    };
    static constexpr TnLivro Livros[] = {{1, 1, "", "VlrBem", 10000}, {2, 1, "Soc", "VlrSocBem", 20000}, {2, 2, "Jus", "VlrJusBem", 30000}};
    // Takes the other side of every line, so its balance is left out of the final check.
    static constexpr int Contrapartida = 900;

    // Gives both accounts the same table: three books with two formulas, and a debit and a credit
    // line for each formula, which makes twelve lines.
    void SetUp() override
    {
        Bens::SetUp();
        IniciarExercicio();
        CriarConta(Contrapartida);
        for (const int conta : {100, 101}) {
            Linha("PATTABELACTB", "CONTACTB", {conta});
            int seq = 0;
            // The first formula follows cost: purchase and transfers in, less transfers out and
            // disposals. The second follows charges, with the signs reversed. For an asset that is
            // wholly gone, both have to add up to zero over the months.
            for (const TnLivro &livro : Livros)
                for (QString formula : {"COMPRA + VlrEntTransf$ - VlrSaiTransf$ - VlrVenda$ - VlrPerda$ - VlrDevol$",
                                        "VlrEncVenda$ + VlrEncPerda$ + VlrEncDevol$ + VlrSaiTransfEnc$ - VlrEntTransfEnc$ - VlrEnc$"}) {
                    // For the second book and account 101, cost goes to 20101 and charges to
                    // 21101. This has to come before the replacement below, while the formula
                    // still starts with "COMPRA".
                    const int destino = livro.Contas + conta + (formula.startsWith("COMPRA") ? 0 : 1000);
                    CriarConta(destino);
                    formula.replace("COMPRA", livro.Compra).replace("$", livro.Sufixo);
                    // The sequence runs on through the books and formulas, so the lines of a table
                    // keep distinct numbers.
                    for (const auto &[lado, razao] : {std::pair{1, destino}, {-1, Contrapartida}})
                        Linha("PATTABELACTBLCTO", "CONTACTB, SEQ, CODIGOESTAB, TIPOLANCAMENTO, NATUREZA, CONTACTBLCTO, REGRAVALORLCTOCTB",
                              {conta, ++seq, 0, "LF", lado, razao, formula});
                }
        }
    }
    static void CriarConta(int conta)
    {
        Linha("PLANOESPEC", "CONTACTB, CLASSIFCONTA, TIPOCONTA, DESCRCONTA", {conta, QString::number(conta), 2, "Conta"});
    }
    // Called at the start and again in January, so that the exercise begins with the month being
    // played.
    void IniciarExercicio() const
    {
        Executar("update CFGEMPRESAPAT set DATAINICIALEXERC = ?", {mes});
        nutilCFGPat_U::ControlePat().SetCodigoEmpresa(0);
    }

    // Both ends are included, and ate must not be below de. The numbers of mt19937 are fixed by
    // the standard while those of the library's distributions are not, so the remainder is taken
    // directly.
    int Sortear(int de, int ate) { return de + int(acaso() % unsigned(ate - de + 1)); }
    bool Acontece(int porCento) { return Sortear(1, 100) <= porCento; }
    // Drawn in whole cents, from 100.00 to 20000.00.
    double Valor() { return Sortear(100'00, 20'000'00) / 100.0; }
    // Relies on mes being the first day of its month: in a month of 31 days, 0 to 30 are added.
    TDateTime DiaDoMes() { return mes + Sortear(0, DayOf(EndOfTheMonth(mes)) - 1); }
    // Reads the row that is still open, the asset's present account, establishment and value.
    static Variant DoBem(const char *coluna, int64_t bem)
    {
        return PegarValorCampo("PATBEMCONTACONTABIL", coluna, "CODIGOBEM = ? and DATAFINAL is null", {bem});
    }
    // Returns a finished list, so the caller can sell, move or split assets while going through
    // it.
    static std::vector<int64_t> EmUso()
    {
        std::vector<int64_t> bens;
        for (const auto linhas = ExecutarSQL("select CODIGOBEM from PATBEMCONTACONTABIL where DATAFINAL is null order by 1");
             !linhas->Eof(); linhas->Next())
            bens.push_back(linhas->Fields(0).AsInteger());
        return bens;
    }
    /// Of all assets together: a split gives each part its share.
    static QString EncargosDoMes(TDateTime mes)
    {
        // Charges of depreciation type 1 are put under configuration 0, whatever their own. The
        // sums are rounded to cents, because the texts are compared as they stand and a smaller
        // fraction would count as a change.
        return Linhas(QString("select CODIGOESTAB, CONTACTB, TIPOENCARGO, case TIPODEPRECIACAO when 1 then 0 else TIPOCONFIGURACAO end, "
                              "cast(sum(VALOR) as numeric(18,2)) from PATENCCONTACONTABIL where DATAINICIAL between '%1' and '%2' "
                              "group by 1, 2, 3, 4 order by 1, 2, 3, 4")
                          .arg(FormatDateTime("yyyy-mm-dd", mes), FormatDateTime("yyyy-mm-dd", EndOfTheMonth(mes))));
    }

    void Comprar();
    void Corrigir(int64_t bem);
    void Rever(int64_t bem);
    void Transferir(int64_t bem);
    void Baixar(int64_t bem, bool tudo);
    void Desmembrar(int64_t bem);
    void Contabilizar();

    TDateTime mes = Compra;
    std::mt19937 acaso;
    // Balance by account, with debits added and credits subtracted.
    std::map<int64_t, double> razao;
    // The charges of each month as they were when it was posted.
    std::map<TDateTime, QString> contabilizados;
};

// The account is set and the configurations are stored before the charges are generated, as these
// depend on them.
void AssetYears::Comprar()
{
    const TDateTime dia = DiaDoMes();
    const double valor = Valor();
    const int64_t bem = CriarBem(valor, 0, dia);
    Executar("update PATBEMCONTACONTABIL set CONTACTB = ? where CODIGOBEM = ?", {Sortear(100, 101), bem});
    if (Acontece(90)) // land has no rate
        Configurar(bem, 1, 1, dia, "PERCENTUALENCARGO", {Sortear(4, 9) * 10});
    // Starts from the purchase value, with a residual value of 0 or 50.
    if (Acontece(40))
        Configurar(bem, Sortear(2, 3), 1, dia, "VIDAUTIL, VALORSOCIETARIO, VALORRESIDUAL", {Sortear(6, 24), valor, Sortear(0, 1) * 50});
    // This book gets a value of its own, unrelated to the purchase.
    if (Acontece(20))
        Configurar(bem, 2, 2, dia, "VIDAUTIL, VALORSOCIETARIO", {Sortear(6, 24), Valor()});
    RegerarEncargos(bem, mes);
}

// Changes the open configurations in place, unlike a review, which adds one. The charges are made
// again from the current month on, so the posted months before it must stay as they were.
void AssetYears::Corrigir(int64_t bem)
{
    Executar("update PATCFGBEM set PERCENTUALENCARGO = ?, VIDAUTIL = ? where CODIGOBEM = ? and DATAFINAL is null",
             {Sortear(1, 9) * 10, Sortear(6, 24), bem});
    RegerarEncargos(bem, mes);
}

void AssetYears::Rever(int64_t bem)
{
    const TnLivro &livro = Livros[Sortear(0, 2)];
    // For the third book this reads TIPOCONFIGURACAO = 2 and TIPODEPRECIACAO <> 1, so types 2 and
    // 3 both count as not being type 1.
    const QString doLivro =
        QString("CODIGOBEM = ? and TIPOCONFIGURACAO = %1 and TIPODEPRECIACAO %2 1").arg(livro.Tipo).arg(livro.Metodo == 1 ? "=" : "<>");
    // An asset without a configuration for the drawn book has nothing to review.
    if (!PegarTemRegistro("PATCFGBEM", doLivro, {bem}))
        return;
    const double novo = Valor();
    Configurar(bem, livro.Metodo, livro.Tipo, mes, "PERCENTUALENCARGO, VIDAUTIL, VALORSOCIETARIO",
               {Sortear(3, 9) * 10, Sortear(6, 24), novo});
    // The new configuration starts beside the older one, so the end dates are put in order before
    // charges are made from them.
    AtualizarDataFinalCFGs(bem);
    RegerarEncargos(bem, mes);
    // Outside type 1, the charges from this month on must use up the new value to the cent.
    if (livro.Metodo != 1)
        EXPECT_EQ(RoundValor(PegarValorCampo("PATENCCONTACONTABIL", "sum(VALOR)", doLivro + " and TIPOENCARGO = 1 and DATAINICIAL >= ?",
                                             {bem, mes})
                                 .AsFloat()),
                  novo)
            << bem;
}

void AssetYears::Transferir(int64_t bem)
{
    // The date may not come before the start of the asset's open row. The destination is drawn
    // freely, so it can be the place where the asset already is.
    const TDateTime dia = std::max(DiaDoMes(), DoBem("DATAINICIAL", bem).AsDateTime());
    nPatServicosTransferencia::TnPatServicosTransferencia::EFetuarTranferencia(
        bem,
        std::make_shared<TTransferenciaInfo>(TTransferenciaInfo{dia, 1, Sortear(1, 2), Sortear(100, 101), 0, 0, false,
                                                                TControleOperacaoFactory::NovoControleOperacao(dia)}));
}

void AssetYears::Baixar(int64_t bem, bool tudo)
{
    const TDateTime dia = std::max(DiaDoMes(), DoBem("DATAINICIAL", bem).AsDateTime());
    // A full disposal is told by the flag and passes 0; a partial one takes 10 to 90 percent of
    // the present value.
    const double valor = tudo ? 0 : RoundValor(DoBem("VALOR", bem).AsFloat() * Sortear(10, 90) / 100);
    // Sales make up 70 percent; the other 30 are shared equally by losses and returns.
    EfetuarBaixa(bem,
                 std::make_shared<TBaixaInfo>(TBaixaInfo{dia, 1, valor,
                                                         Acontece(70)       ? nteVenda
                                                             : Acontece(50) ? ntePerda
                                                                            : nteDevolucao,
                                                         tudo, "", TControleOperacaoFactory::NovoControleOperacao(dia)}),
                 nPatServicosBaixa::TnPatServicosBaixa::SemDocumento);
}

void AssetYears::Desmembrar(int64_t bem)
{
    // An asset that already has movements is not split.
    if (PossuiMovimentoAposData(bem, {}))
        return;
    TnClientDataSet partes;
    partes.FieldDefs = {{"Quantidade", ftInteger},   {"ContaContabil", ftLargeint}, {"CentroCusto", ftLargeint},
                        {"LocalFisico", ftLargeint}, {"Descrisao", ftString, 50},   {"NovoCodigo", ftLargeint},
                        {"DataUltimoEnc", ftDate}};
    partes.CreateDataSet();
    // The records fill five of the seven fields. NovoCodigo stays blank here and is read after the
    // split, which has to supply it.
    for (const int quantidade : {3, 7})
        partes.AppendRecord({quantidade, DoBem("CONTACTB", bem), 0, 0, "Parte"});
    nPatServicosDesmembramento::TnPatServicosDesmembramento::DesmembrarBemsAutomaticamente(bem, partes);
    partes.ForEach([&] { RegerarEncargos(partes["NovoCodigo"].AsInteger(), mes); });
}

// Posts the month for both establishments. It must run after the month's changes, since the
// snapshot taken at its end is what later months may not alter.
void AssetYears::Contabilizar()
{
    auto &meses = nUtilControleContabilizacaoPat::ControleContabilizacaoPat();
    meses.SetCodigoEmpresa(1);
    for (const int estab : {1, 2}) {
        nContabilizacao::TGrupoLancamento grupo(nContabilizacao::NovoLancamento<TnPatLancamento>);
        nPatServicoContabilizacao::TnPatFactoryContabilizacao::NovoServicoContabilizacao()->GerarLancamentos(
            grupo, 1, estab, EndOfTheMonth(mes).Data(), "LF", false);
        for (const auto &lancamento : grupo.Lancamentos) {
            // The two sides cancel out, so the balances of all accounts together stay at zero.
            razao[lancamento->ContaCtbDebito] += lancamento->Valor;
            razao[lancamento->ContaCtbCredito] -= lancamento->Valor;
        }
        meses.InserirContabilizacaoData(estab, mes);
    }
    contabilizados[mes] = EncargosDoMes(mes);
}

TEST_F(AssetYears, NoPostedMonthChangesAndEveryAccountEndsAtNothing)
{
    constexpr int Anos = 3;
    const int semente = testing::UnitTest::GetInstance()->random_seed(); // 0, unless another one is tried with --gtest_shuffle
    acaso.seed(unsigned(semente));
    // The parity of the seed chooses the mode of control, so the default seed, 0, runs with mode 2
    // and an odd one with mode 1.
    const bool ateOFim = semente % 2 == 0;
    Executar("update CFGEMPRESAPAT set CONTROLEENCARGO = ?", {ateOFim ? 2 : 1});
    for (; mes < IncMonth(Compra, 12 * Anos); mes = IncMonth(mes)) {
        if (MonthOf(mes) == 1)
            IniciarExercicio();
        // Five of the 45 numbers do something, so about one asset in nine is touched in a month.
        // Purchases come afterwards and are first drawn from in the next month.
        for (const int64_t bem : EmUso())
            switch (Sortear(1, 45)) {
            case 1: Corrigir(bem); break;
            case 2: Rever(bem); break;
            case 3: Transferir(bem); break;
            case 4: Baixar(bem, Acontece(30)); break;
            case 5: Desmembrar(bem); break;
            default: break;
            }
        for (int novos = 0; novos < 3; ++novos)
            Comprar();
        Contabilizar();
    }
    // The loop has left mes at the month after the last one posted, and the final disposals fall
    // in it.
    for (const int64_t bem : EmUso()) {
        if (ateOFim && PossuiConfiguracaoFiscal(bem)) // by the date of acquisition it may end before
            EXPECT_EQ(TnPatRepositorioEncargo::EncargosContabeisBem(bem).ValorTotal(TConfiguracaoFiscal({})), DoBem("VALOR", bem).AsFloat())
                << bem;
        Baixar(bem, true);
    }
    // Without this posting the final disposals would not reach the ledger and the balances would
    // stay open.
    Contabilizar();
    for (const auto &[contabilizado, encargos] : contabilizados)
        EXPECT_EQ(EncargosDoMes(contabilizado), encargos) << FormatDateTime("mm/yyyy", contabilizado).toStdString();
    // The balances are sums of many binary fractions, hence the tolerance.
    for (const auto &[conta, saldo] : razao)
        if (conta != Contrapartida)
            EXPECT_NEAR(saldo, 0, 0.001) << conta;
}

}
