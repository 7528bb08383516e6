/*
 * Plays April 2025 at a letting and building office through the program's own forms and checks
 * grids, accounting entries and reports against amounts worked out by hand. Passos pairs each
 * piece of work with its undoing; the first test does them in order, reads the reports and undoes
 * them backwards, comparing the database with what it held before. The other tests reuse the same
 * helpers for corrected sales, messages and a visit to the menu. Records are addressed by the
 * numbers they get in order of entry, such as property 3 or sale 1, so changing the order of entry
 * changes what later steps touch.
 */
#include "nDeclaracoesDoPrograma.h"
#include "nImpressao.h"
#include "nNaImobiliaria.h"
#include "nVisitaAoMenu.h"
#include "zIriTipos.h"
#include <QLabel>

namespace {

/// April 2025 at Imobiliária Sol, when the rents of March fall due.
class LettingOffice : public NaImobiliaria {
protected:
    // The values are the codes typed for these persons, so Sol is 1 and Deposito is 6.
    enum Pessoa { Sol = 1, Ana, Ivo, Bia, Caio, Deposito };
    // The tens digit is the group and the units digit the place within it: Vendas is 34, the
    // fourth account of group 3. The expected entries below show these numbers as plain text.
    enum Conta { Caixa = 11, Terceiros = 21, Fornecedores, Taxas = 31, Multas, Juros, Vendas, Servicos, Material = 41 };
    // Starts at 2 because the synthetic event above them is entered first, without a code.
    enum Evento { Aluguel = 2, Repasse, Bonificacao, Taxa, Irrf, Rescisao };
    static TDateTime Abril(int dia) { return EncodeDate(2025, 4, dia); }
    // The month that the receipts refer to; they fall due on 10 April.
    const TDateTime Marco = EncodeDate(2025, 3, 1);
    const TnValores OMes{{"pDataInicial", Abril(1)}, {"pDataFinal", Abril(30)}};

    // Desfazer has to bring the database back to what it held before Fazer; Nome only labels a
    // failure.
    struct TnPasso {
        const char *Nome;
        std::function<void()> Fazer, Desfazer;
    };
    // The order matters both ways: a step builds on records of those before it, and it can be
    // undone only after the later ones are gone. The functions hold this fixture, so the list must
    // not outlive it.
    std::vector<TnPasso> Passos()
    {
        return {
            {"persons and properties", [this] { CadastrarPessoasEImoveis(); }, [this] { ExcluirPessoasEImoveis(); }},
            {"contracts", [this] { Contratar(); }, [this] { Excluir("TnLocDMCONTRATO", "CODIGOCONTRATO", {1, 2}); }},
            {"receipts", [this] { EmitirRecibos(); }, [this] { ExcluirGravados("TnLocDPGerarRecibos", {{"pReferencia", Marco}}); }},
            {"rent in part", [this] { ReceberEmParte(); }, [this] { Estornar(Abril(10)); }},
            {"late rent", [this] { ReceberComAtraso(); }, [this] { Estornar(Abril(20)); }},
            {"owner", [this] { PagarProprietaria(); }, [this] { Estornar(Abril(25)); }},
            {"development", [this] { CadastrarObra(); }, [this] { ExcluirObra(); }},
            {"sale", [this] { Vender(); }, [this] { ExcluirVenda(); }},
            {"instalments", [this] { Parcelar(); }, [this] { ExcluirGravados("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}}); }},
            {"first instalment", [this] { ReceberParcela(); },
             [this] { GravarPrimeira(Rodar("TnVenDPCancelarRecebimentoParcelas", OMes)); }},
            {"material", [this] { Comprar(); }, [this] { CancelarCompra(); }},
            {"supplier", [this] { PagarFornecedor(); }, [this] { GravarPrimeira(Rodar("TnIncDPCancelarPagamentos", OMes)); }},
            {"service", [this] { CobrarAvaliacao(); }, [this] { Excluir("TnFprDMFprContaReceberCab", "CODIGORECEBERCAB", {1}); }},
        };
    }

    // ---- once

    void Instalar()
    {
        // The office is itself a person. It is entered first, then made a company under the same
        // code and selected, before the rest is entered for it.
        NovaPessoa(Sol, "Imobiliária Sol", "11.222.333/0001-81");
        Novo("TnMobDMEMPRESA", {{"CODIGOESCRIT", Sol}});
        Selecao().SetParam("CODIGOESCRIT", Sol);
        Alterar(Mostrar("TnMobDMOPCAOSISTEMA"),
                {{"MASCEVENTO", "9.99"}, {"SUGESTAOVALORESPAGAMENTO", 1}, {"VENPARCELATAXAMULTA", 0}, {"VENPARCELATAXAJURO", 0}});
        // The accounts come before the events and the settings below, which all refer to them by
        // code.
        CadastrarContas();
        CadastrarEventos();
        Novo("TnLocDMFPRCFGLOCACAO", {{"CONTAMULTADEB", Multas}, {"CONTAJUROSDEB", Juros}});
        Novo("TnVenDMFPRCFGVENDA", {{"CONTAMULTAPARCCRED", Multas}, {"CONTAJUROPARCCRED", Juros}});
        // Here fines and interest are paid rather than received, so both go to the cost account.
        Novo("TnIncDMFPRCFGINCORPORACAO", {{"CONTAMULTADEB", Material}, {"CONTAJURODEB", Material}});
        Novo("TnFprDMFprCfgFinanceiro", {{"CONTAMULTACRED", Multas}, {"CONTAJUROSCRED", Juros}});

        Novo("TnMobDMMUNICIPIO", {{"SIGLAESTADO", "SC"}, {"NOMEMUNIC", "Blumenau"}});
        Novo("TnMobDMBairro", {{"NOMEBAIRRO", "Centro"}});
        Novo("TnMobDMTIPOLOGRADORO", {{"DSTIPOLOGRADORO", "Rua"}});
        Novo("TnMobDMLOGRADORO", {{"NOMELOGRADORO", "XV de Novembro"}});
        // Each 1 is the first record of its table, entered just above. The address can therefore
        // come only after its four parts.
        Novo("TnMobDMENDERECO", {{"CODIGOMUNICIPIO", 1}, {"CODIGOBAIRRO", 1}, {"CODIGOTIPOLOGRADORO", 1}, {"CODIGOLOGRADORO", 1}});
        Novo("TnMobDMTPIMOVEL", {{"DSTPIMOVEL", "Apartamento"}, {"TIPOIMOVEL", 0}});
        Novo("TnIncDMUnidadeMedida", {{"DESCRUNIDADE", "Saco"}, {"ABREVIATURA", "SC"}});
        Novo("TnIncDMInsumoGrupo", {{"CLASSIFGRUPO", "1"}, {"DESCRGRUPO", "Básicos"}});
        Novo("TnIncDMInsumo", {{"DESCRINSUMO", "Cimento"}, {"CODIGOINSUMOGRUPO", 1}, {"CODIGOUNIDADEMEDIDA", 1}});
    }
    // A slash occurs only in the company numbers used here, so "11.222.333/0001-81" gives type 2
    // and "111.444.777-35" gives type 1. The module is returned so that callers can go on to its
    // tabs.
    TnDMClientDataSet &NovaPessoa(int codigo, const char *nome, const QString &inscricao)
    {
        return Novo("TnMobDMPESSOA",
                    {{"CODIGOPESSOAFIN", codigo},
                     {"TIPOINSCFEDERAL", inscricao.contains(u'/') ? 2 : 1},
                     {"INSCFEDERAL", inscricao},
                     {"NOME", nome}});
    }
    /// A code's digits are its classification: 21 is "2.01", under the group 2.
    void CadastrarContas()
    {
        // Each group precedes its accounts, so the parent is there when a child is entered.
        const std::pair<int, const char *> contas[] = {{1, "Ativo"},
                                                       {Caixa, "Caixa"},
                                                       {2, "Passivo"},
                                                       {Terceiros, "Aluguéis de Terceiros"},
                                                       {Fornecedores, "Fornecedores"},
                                                       {3, "Receitas"},
                                                       {Taxas, "Taxas de Administração"},
                                                       {Multas, "Multas"},
                                                       {Juros, "Juros"},
                                                       {Vendas, "Vendas de Unidades"},
                                                       {Servicos, "Serviços"},
                                                       {4, "Custos"},
                                                       {Material, "Material"}};
        // The signs agree with NATURSALDO below: groups 1 and 4 grow by debit, groups 2 and 3 by
        // credit.
        Novo("TnFprDMFprCfgConta", {{"NATURGRUPO1", 1}, {"NATURGRUPO2", -1}, {"NATURGRUPO3", -1}, {"NATURGRUPO4", 1}});
        auto &plano = Mostrar("TnFprDMFprConta");
        for (const auto &[codigo, nome] : contas) {
            // A one-digit code is its own group. 34 gives group 3, type 2, classification "3.04"
            // and the sign -1, while 3 gives type 1 and plain "3".
            const int grupo = codigo < 10 ? codigo : codigo / 10;
            Incluir(plano,
                    {{"CODIGOCONTA", codigo},
                     {"TIPOCONTA", codigo == grupo ? 1 : 2},
                     {"CLASSIFCONTA", QString::number(grupo) + (codigo == grupo ? "" : QString(".0%1").arg(codigo % 10))},
                     {"DESCRCONTA", nome},
                     {"NATURSALDO", grupo == 1 || grupo == 4 ? 1 : -1},
                     {"MODALIDADECONTA", codigo == Caixa ? 1 : 0}});
        }
    }
    void CadastrarEventos()
    {
        auto &eventos =
            Novo("TnMobDMEVENTO", {{"TIPOCLASSIFICACAO", zIriTipos::tcSintetico}, {"CLASSIFICACAO", "1"}, {"DSEVENTO", "Locação"}});
        // The two numbers are the signs for the tenant and for the owner. The rent adds to what
        // the tenant owes, the fee takes from what the owner gets, and 0 leaves that side out,
        // with a null account.
        const std::tuple<Evento, const char *, int, int> analiticos[] = {{Aluguel, "Aluguel", 1, 0},
                                                                         {Repasse, "Repasse", 0, 1},
                                                                         {Bonificacao, "Bonificação", -1, 0},
                                                                         {Taxa, "Taxa de Administração", 0, -1},
                                                                         {Irrf, "IRRF", -1, -1},
                                                                         {Rescisao, "Rescisão", 1, 0}};
        // The classification is one behind the code because the numbering starts at 2: the fee,
        // code 5, becomes "1.04". It is also the one event whose owner side goes to the revenue
        // account instead of the third parties' account.
        for (const auto &[codigo, nome, inquilino, proprietario] : analiticos)
            Incluir(eventos,
                    {{"CODIGOEVENTO", codigo},
                     {"TIPOCLASSIFICACAO", zIriTipos::tcAnalitico},
                     {"CLASSIFICACAO", QString("1.0%1").arg(codigo - 1)},
                     {"DSEVENTO", nome},
                     {"INQUILINO", inquilino},
                     {"PROPRIETARIO", proprietario},
                     {"CODIGOCONTAINQ", inquilino ? Variant(Terceiros) : Variant()},
                     {"CODIGOCONTAPRO", proprietario ? Variant(codigo == Taxa ? Taxas : Terceiros) : Variant()}});
        // Ties each event to its role in the letting processes. The default fine is 0 since the
        // contracts bring their own 10 %, and the default interest of 1 is the 1 % a month charged
        // on the late rent.
        Novo("TnMobDMEMPRESACONFIGURACAO",
             {{"CODIGOEVENTOPROP", Repasse},
              {"CODIGOEVENTOINQUI", Aluguel},
              {"CODIGOEVENTOBONIF", Bonificacao},
              {"CODIGOEVENTOADMIN", Taxa},
              {"CODIGOEVENTOIRRF", Irrf},
              {"CODIGOEVENTORESCCONT", Rescisao},
              {"DATAVCTOIMOVEL", 1},
              {"COBRANCATAXAADM", 0},
              {"DIASOPCAO", "1"},
              {"COBRANCATAXAADMPROG", 0},
              {"CALCULOJUROMULTALOC", 0},
              {"TAXAMULTAPADRAO", 0},
              {"TAXAJUROPADRAO", 1},
              {"TARIFABANCARIAPADRAO", 0}});
    }

    // ---- rents

    /// One step, since whoever has had a property stays in the group of owners.
    void CadastrarPessoasEImoveis()
    {
        NovaPessoa(Ana, "Ana Lima", "111.444.777-35");
        NovaPessoa(Ivo, "Ivo Prado", "529.982.247-25");
        NovaPessoa(Bia, "Bia Torres", "123.456.789-09");
        // The account of a person's group is the one that its entries use. Caio's instalment is
        // thus credited to 34 and the purchase from Deposito to 22.
        Incluir(Aba(NovaPessoa(Caio, "Caio Nunes", "987.654.321-00"), "TnMobDMPESSOAGRUPO"),
                {{"TIPOGRUPOPESSOA", zIriTipos::gpCliente}, {"CODIGOCONTA", Vendas}});
        Incluir(Aba(NovaPessoa(Deposito, "Depósito Vale", "11.444.777/0001-61"), "TnMobDMPESSOAGRUPO"),
                {{"TIPOGRUPOPESSOA", zIriTipos::gpFornecedor}, {"CODIGOCONTA", Fornecedores}});
        // These become properties 1 and 2, both wholly Ana's. NEGOCIACAO is 1 here and 0 for the
        // units that are sold.
        for (const char *numero : {"10", "12"})
            Incluir(Aba(Novo("TnMobDMIMOVEL", {{"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", numero}, {"NEGOCIACAO", 1}}),
                        "TnMobDMIMOVELPESSOAProp"),
                    {{"CODIGOPESSOAFIN", Ana}, {"PORCENTAGEM", 100}});
    }
    void ExcluirPessoasEImoveis()
    {
        // Properties go before persons, because their owner rows refer to Ana. Sol stays, as it
        // belongs to the installation.
        Excluir("TnMobDMIMOVEL", "CODIGOIMOVEL", {1, 2});
        Excluir("TnMobDMPESSOA", "CODIGOPESSOAFIN", {Ana, Ivo, Bia, Caio, Deposito});
    }
    void Contratar()
    {
        // Property, tenant, rent and fee; the fee is 8 % of the rent, so 1500 gives 120 and 900
        // gives 72.
        for (const auto &[imovel, inquilino, aluguel, taxa] : {std::tuple{1, Ivo, 1500, 120}, {2, Bia, 900, 72}}) {
            auto &contrato = Novo("TnLocDMCONTRATO", {{"CODIGOIMOVEL", imovel}, {"CODIGOPESSOAFIN", inquilino}});
            Incluir(Aba(contrato, "TnLocDMCONTRATOLOCACAO"),
                    {{"DTVIGINI", EncodeDate(2025, 1, 1)},
                     {"DTVIGFIM", EncodeDate(2025, 12, 31)},
                     {"VLRALUGUEL", aluguel},
                     {"PERCMULTA", 10},
                     {"VLRTAXADMIN", taxa}});
            // These days shape the month: a rent paid on the 10th bears no fine, one paid on the
            // 20th is ten days late, and the owner is paid on the 25th.
            Alterar(Aba(contrato, "TnLocDMCONTRATOCONFIGURACAO"), {{"DTVENCIMENTO", 10}, {"DTVENCMULTA", 11}, {"DTREPASSE", 25}});
        }
    }
    void EmitirRecibos()
    {
        // With the fine of 10 %, and less the fee: 1500 + 150, 1500 - 120; 900 + 90, 900 - 72.
        EXPECT_EQ(Grade(Rodar("TnLocDPGerarRecibos", {{"pReferencia", Marco}}), "VLRALUGUEL VLRMULTA VLREPASSE"),
                  "1500 1650 1380|900 990 828");
        EXPECT_EQ(Gravar(), "Recibos gravados: 2.");
        // Has to exist before the key that prints, since it collects the reports shown from then
        // on.
        TnRelatoriosMostrados mostrados;
        Tecla(Qt::Key_F6, Qt::ControlModifier);
        QString impresso;
        // Texts are joined with a bar, so a sought piece such as "em 10/04/2025|1.500,00" also
        // proves that the due date and the amount stand next to each other.
        for (const auto &pagina : mostrados.Relatorios.at(0).Paginas)
            for (const auto &texto : pagina.Textos)
                impresso += texto.Texto + u'|';
        for (const char *trecho :
             {"Inquilino: Ivo Prado", "em 10/04/2025|1.500,00", "1.650,00", "Inquilino: Bia Torres", "em 10/04/2025|900,00"})
            EXPECT_TRUE(impresso.contains(trecho)) << trecho << " in " << impresso.toStdString();
    }
    // Lists the open receipts of one person as tenant or owner, settled on the given day through
    // the cash account. Nothing is saved yet, so the caller can check or change the rows first.
    // The person goes in as text because the parameter takes a list of codes.
    TnDMPowerParamTab &Abertos(zIriTipos::TTipoGrupoPessoa grupo, Pessoa pessoa, int dia)
    {
        return Rodar("TnLocDPBaixarRecibos",
                     {{"pGrupo", grupo}, {"pCodigoPessoaFin", QString::number(pessoa)}, {"pData", Abril(dia)}, {"pCodigoConta", Caixa}});
    }
    void ReceberEmParte()
    {
        // Lowering NOMINAL in the row is what makes the payment partial. Paid on the due date, it
        // bears neither fine nor interest.
        GravarPrimeira(Abertos(zIriTipos::gpInquilino, Bia, 10), {{"NOMINAL", 500}});
        EXPECT_EQ(Lancado(10), "11 21 500");
        EXPECT_EQ(Grade(Abertos(zIriTipos::gpInquilino, Bia, 10), "TOTAL"), "400"); // 900 - 500
    }
    void ReceberComAtraso()
    {
        auto &receber = Abertos(zIriTipos::gpInquilino, Ivo, 20);
        EXPECT_EQ(Grade(receber, "MULTA JUROS TOTAL"), "150 5 1655"); // 10 days at 1 % a month: 1500 * 0.01 * 10 / 30
        GravarPrimeira(receber);
        // A dash is an empty side. The single debit of 1655 to cash is matched by three credits:
        // 1500 of rent, 150 of fine and 5 of interest.
        EXPECT_EQ(Lancado(20), "- 21 1500|- 32 150|- 33 5|11 - 1655");
    }
    /// She gets the rent that came in whole.
    void PagarProprietaria()
    {
        auto &pagar = Abertos(zIriTipos::gpProprietario, Ana, 25);
        // Both receipts are listed, although Bia has paid only part of hers. Only the first row is
        // saved, so the 828 stays open and appears again in the cash flow.
        EXPECT_EQ(Grade(pagar, "TOTAL"), "1380|828");
        GravarPrimeira(pagar);
        // The 1500 owed to third parties is cleared by 1380 leaving cash and 120 kept as the fee.
        EXPECT_EQ(Lancado(25), "- 11 1380|- 31 120|21 - 1500");
    }
    // Reverses the first settlement found on that one day. The steps settle on the 10th, 20th and
    // 25th, so the day alone picks the right one.
    void Estornar(TDateTime dia) { GravarPrimeira(Rodar("TnLocDPEstornarBaixas", {{"pDataInicial", dia}, {"pDataFinal", dia}})); }
    // Runs the generating process again with the same parameters, which lists what it had saved,
    // and then deletes that with F8 and a confirmation.
    void ExcluirGravados(const QString &classe, const TnValores &parametros)
    {
        Rodar(classe, parametros);
        Confirmar(Qt::Key_F8);
    }

    // ---- a development with the units 3 and 4

    void CadastrarObra()
    {
        Novo("TnMobDMEMPREENDIMENTO", {{"NOMEEMPRE", "Residencial Aurora"}, {"CODIGOENDERECO", 1}, {"NENDERECO", "200"}});
        // These become units 3 and 4. Their areas decide how costs are shared, so 1000 splits into
        // 600 and 400.
        for (const int area : {60, 40}) {
            auto &unidade =
                Novo("TnMobDMIMOVEL",
                     {{"CODIGOEMPREEND", 1}, {"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", "200"}, {"NEGOCIACAO", 0}});
            Incluir(Aba(unidade, "TnMobDMIMOVELAREA"), {{"TOTALMQUADRADO", area}, {"TOTALMUTIL", area}});
        }
        // Builds the structure from the units, which therefore have to be there already.
        Mostrar<TnDMPowerParam>("TnIncDPGerarEstrutEmpreendimento").Param("pCodigoEmpreend") = 1;
        Tecla(Qt::Key_F9);
        Novo("TnIncDMEstoque", {{"DESCRESTOQUE", "Canteiro"}, {"CODIGOEMPREEND", 1}});
        auto &fases = Aba(Novo("TnIncDMObra", {{"DESCROBRA", "Torre"}, {"CODIGOEMPREEND", 1}}), "TnIncDMObraFase");
        Incluir(fases, {{"CLASSIFICACAO", "1"}, {"DESCRFASE", "Torre"}, {"TIPO", 1}});
        // The second phase entered, hence the phase code 2 used when the material is put into
        // stock.
        Incluir(fases, {{"CLASSIFICACAO", "1.1"}, {"DESCRFASE", "Fundação"}, {"PERCENTPARTICIPACAO", 100}});
    }
    void ExcluirObra()
    {
        Excluir("TnIncDMObra", "CODIGOOBRA", {1});
        Excluir("TnIncDMEstoque", "CODIGOESTOQUE", {1});
        TnClientDataSet &estrutura =
            Aba(Achar("TnMobDMEMPREENDIMENTO", "CODIGOEMPREEND", 1), "TnIncDMEmpreendimentoEstrutura").nClientDataSet;
        // Goes from the last row to the first, so the units are deleted before the root above
        // them. The cursor is put on the last row again after each deletion until none is left.
        for (estrutura.Last(); !estrutura.IsEmpty(); estrutura.Last())
            estrutura.Delete();
        // The units go before the development that they refer to.
        Excluir("TnMobDMIMOVEL", "CODIGOIMOVEL", {3, 4});
        Excluir("TnMobDMEMPREENDIMENTO", "CODIGOEMPREEND", {1});
    }
    void Vender()
    {
        auto &venda = Novo("TnVenDMVenda", {{"DATAVENDA", Abril(2)}, {"VALORTOTALVENDA", 240000}});
        // Queued before the property is added, since adding it raises the question.
        respostas->Fila = {"Manter"};
        Incluir(Aba(venda, "TnVenDMVendaImovel"), {{"CODIGOIMOVEL", 3}, {"VALORVENDA", 240000}});
        Incluir(Aba(venda, "TnVenDMVendaVendedor"), {{"CODIGOPESSOAFIN", Sol}, {"PARTICIPACAO", 100}});
        Incluir(Aba(venda, "TnVenDMVendaComprador"), {{"CODIGOPESSOAFIN", Caio}});
        Incluir(Aba(venda, "TnVenDMVendaParcelaReceberCab"), {{"CODIGOPESSOAFIN", Caio}});
        // Stores only the plan for the instalments; Parcelar creates them from it as a step of its
        // own, with its own undoing.
        Incluir(Aba(venda, "TnVenDMVendaParcelaReceberCabGerar"),
                {{"VALORPARCELAR", 240000}, {"QTDPARCELA", 24}, {"PRIMEIROVENCIMENTO", Abril(15)}});
    }
    void ExcluirVenda()
    {
        Excluir("TnVenDMVenda", "CODIGOVENDA", {1});
        // Deleting the sale adds a third status instead of removing the second, so the history
        // keeps growing until the unit itself is deleted.
        EXPECT_EQ(Linhas("select STATUSESTRUTURA from IMOVELSTATUS where CODIGOIMOVEL = 3 order by SEQ"), "0|3|0"); // free, sold, free
    }
    void Parcelar()
    {
        Rodar("TnVenDPGerarParcelaReceber", {{"pCodigoVenda", 1}});
        EXPECT_EQ(Gravar(), "Títulos gravados: 24.");
        // 240000 / 24, the last one 23 months after the first.
        EXPECT_EQ(Linhas("select min(VALOR) MENOR, max(VALOR) MAIOR, max(DATAVENCIMENTO) from VENDAPARCELARECEBER"),
                  "10000 10000 15/03/2027");
    }
    void ReceberParcela()
    {
        GravarPrimeira(Rodar("TnVenDPReceberParcelas", {{"pData", Abril(15)}, {"pCodigoConta", Caixa}}));
        // Cash is debited and the account of Caio's group credited.
        EXPECT_EQ(Lancado(15), "11 34 10000");
    }
    /// 30 sacks at 32.50 and 25 of freight are 1000.
    void Comprar()
    {
        auto &nota = Novo("TnIncDMNotaEntrada",
                          {{"CODIGOPESSOAFIN", Deposito},
                           {"NUMERONOTA", 501},
                           {"DATAEMISSAONOTA", Abril(7)},
                           {"DATAENTRADANOTA", Abril(8)},
                           {"CODIGOCONTA", Material},
                           {"VALORFRETE", 25},
                           {"VALORTOTALNOTA", 1000}});
        Incluir(Aba(nota, "TnIncDMNotaEntradaItem"), {{"CODIGOINSUMO", 1}, {"QUANTIDADE", 30}, {"VALORUNITARIO", 32.5}});
        // Together they make the note's 1000. Only the 600 is paid later, so the 400 is still open
        // when the reports are read.
        for (const auto &[dia, valor] : {std::pair{22, 600}, {29, 400}})
            Incluir(Aba(nota, "TnIncDMNotaEntradaParcela"), {{"DATAVENCIMENTOPARC", Abril(dia)}, {"VALORPARC", valor}});
        LancarEstoque();
    }
    // Separate from Comprar because CancelarCompra enters the same note a second time.
    void LancarEstoque()
    {
        Rodar("TnIncDPLancarEstoque", {{"pCodigoNotaEnt", 1}, {"pCodigoEstoque", 1}, {"pCodigoObra", 1}, {"pCodigoFase", 2}});
        EXPECT_EQ(Gravar(), "Itens lançados: 1.");
        EXPECT_EQ(Lancado(8), "41 22 1000");
        EXPECT_EQ(Ver("TnIncDPBalanceteCustos", OMes, "SALDO"), "1000|600|400"); // by 60 and 40 m²
    }
    /// The items keep the costs that were spread over them. That does no harm: a second entry comes out as the first.
    void CancelarCompra()
    {
        // An empty ledger for the 8th shows that cancelling also takes back the accounting entry.
        // The note can be deleted only after the last call.
        const auto cancelar = [this] {
            Rodar("TnIncDPCancelarEstoque", {{"pCodigoNotaEnt", 1}});
            Gravar();
            EXPECT_EQ(Lancado(8), "");
        };
        cancelar();
        LancarEstoque();
        cancelar();
        Excluir("TnIncDMNotaEntrada", "CODIGONOTAENT", {1});
    }
    void PagarFornecedor()
    {
        GravarPrimeira(Rodar("TnIncDPPagarParcelas", {{"pData", Abril(22)}, {"pCodigoConta", Caixa}}));
        // The debt to the supplier is debited and cash credited. The purchase was already charged
        // to the costs on the 8th.
        EXPECT_EQ(Lancado(22), "22 11 600");
    }

    // ---- the books

    void CobrarAvaliacao()
    {
        // Ana is charged 300, due on the 28th. As it stays unpaid, it shows in her statement and
        // in the cash flow but not in the trial balance, which has no line for this account.
        Rodar("TnFprDPLancarDocumento",
              {{"pCodigoPessoaFin", Ana},
               {"pData", Abril(3)},
               {"pDescricao", "Avaliação"},
               {"pValor", 300},
               {"pVencimento", Abril(28)},
               {"pCodigoConta", Servicos}});
        EXPECT_EQ(Gravar(), "Documento nº 1 gravado.");
    }
    /// Debit, credit and amount of the day's accounting entries.
    static std::string Lancado(int dia)
    {
        // Matches the day of any month, so it suits tests whose entries lie within one month.
        // Entries without a debit account sort first.
        return Linhas(QString("select CONTACTBDEB, CONTACTBCRED, VALORLCTOCTB from FPRLCTOCTB where extract(day from DATALCTOCTB) = %1 "
                              "order by 1, 2")
                          .arg(dia));
    }
    static void ConferirPartidas()
    {
        // An entry with both accounts counts as 1 - 1 = 0, and one with a single side counts with
        // the sign of that side. The late rent gives 1655 - 1500 - 150 - 5 = 0; any other sum
        // means a lost or doubled half.
        EXPECT_EQ(
            Valor(
                "select coalesce(sum(VALORLCTOCTB * (sign(coalesce(CONTACTBDEB, 0)) - sign(coalesce(CONTACTBCRED, 0)))), 0) from FPRLCTOCTB")
                .AsFloat(),
            0);
        // The cash movements, signed by their direction, have to cancel out in the same way.
        EXPECT_EQ(Valor("select coalesce(sum(TIPOMOVCAIXA * VALORCAIXA), 0) from FPRCAIXA").AsFloat(), 0);
    }
    void LerRelatorios()
    {
        // The opening balance is dated the day before the period.
        EXPECT_EQ(Ver("TnFprDPExtrato", OMes, "NOME DATA VALOR SALDO"), "Ana Lima 31/03/2025 0 0|Ana Lima 03/04/2025 300 300");
        // To receive, received, to pay, paid, and the balance that all of them would leave.
        EXPECT_EQ(Ver("TnFprDPFluxoCaixa", OMes, "DATA RECEBER RECEBIDO PAGAR PAGO SALDOSEMLIMITE"),
                  "31/03/2025 - - - - 0|"
                  "10/04/2025 400 - - - 400|"
                  "10/04/2025 - 500 - - 900|"
                  "15/04/2025 - 10000 - - 10900|"
                  "20/04/2025 - 1655 - - 12555|"
                  "22/04/2025 - - - 600 11955|"
                  "25/04/2025 - - 828 - 11127|"
                  "25/04/2025 - - - 1380 9747|"
                  "28/04/2025 300 - - - 10047|"
                  "29/04/2025 - - 400 - 9647");
        // Cash: 500 + 1655 + 10000 in, 1380 + 600 out. Of the rents, Bia's 500 wait for Ana. Debits and credits are both 14255.
        EXPECT_EQ(Ver("TnFprDPBalancete", OMes, "DESCRICAO DEBITO CREDITO SALDO"),
                  "1 Ativo 12155 1980 10175|1.01 Caixa 12155 1980 10175|"
                  "2 Passivo 1500 2000 500|2.01 Aluguéis de Terceiros 1500 2000 500|"
                  "3 Receitas 0 10275 10275|3.01 Taxas de Administração 0 120 120|3.02 Multas 0 150 150|3.03 Juros 0 5 5|"
                  "3.04 Vendas de Unidades 0 10000 10000|"
                  "4 Custos 600 0 600|4.01 Material 600 0 600");
        // Up to the 20th, 12155 came in; after it the 1980 went out.
        EXPECT_TRUE(
            Ver("TnFprDPBalancete", {{"pDataInicial", Abril(21)}}, "SALDOANTERIOR SALDO").starts_with("12155 10175|12155 10175|2000 500|"));
    }
};

TEST_F(LettingOffice, RunsItsMonthAndUndoesEachStep)
{
    Instalar();
    const std::vector<TnPasso> passos = Passos();
    // Entry i holds the database as it was just before step i.
    std::vector<std::set<std::string>> antes;
    for (const TnPasso &passo : passos) {
        SCOPED_TRACE(passo.Nome);
        antes.push_back(Conteudo());
        // Reading the messages also discards them, so those of an earlier step are not blamed on
        // this one.
        Dito();
        passo.Fazer();
        ConferirPartidas();
    }
    // Has to run here, while all the steps are in place; the expected amounts include every one of
    // them.
    LerRelatorios();
    // The index is unsigned, so it is tested before it is lowered: it runs from the last step down
    // to 0 and stops without wrapping round.
    for (size_t i = passos.size(); i-- > 0;) {
        SCOPED_TRACE(std::string("undoing ") + passos[i].Nome);
        // Makes sure that the step is still visible in the database; otherwise the comparison
        // after the undoing would prove nothing.
        EXPECT_NE(Rastro(antes[i]), "");
        passos[i].Desfazer();
        EXPECT_EQ(Rastro(antes[i]), "") << Dito();
    }
    EXPECT_EQ(Linhas("select * from IMOVELSTATUS"), "") << "the history goes with its unit";
}

/// Two blocks on Ana's land, of which she gets 40 %. What is keyed wrong or agreed anew is corrected on the way; all amounts at the end
/// were worked out by hand.
TEST_F(LettingOffice, BuildsAndSellsTwoBlocksThatAreCorrectedAfterwards)
{
    Instalar();
    CadastrarPessoasEImoveis();
    // Ana is in the owners' group already, because she has properties. The group needs an account
    // here, since her shares of the sales are to be booked.
    auto &daAna = Aba(Achar("TnMobDMPESSOA", "CODIGOPESSOAFIN", Ana), "TnMobDMPESSOAGRUPO");
    ASSERT_TRUE(daAna.nClientDataSet.Locate("TIPOGRUPOPESSOA", zIriTipos::gpProprietario));
    Alterar(daAna, {{"CODIGOCONTA", Terceiros}});
    // Bia is only a tenant so far; as a buyer she needs the customers' group with the sales
    // account.
    Incluir(Aba(Achar("TnMobDMPESSOA", "CODIGOPESSOAFIN", Bia), "TnMobDMPESSOAGRUPO"),
            {{"TIPOGRUPOPESSOA", zIriTipos::gpCliente}, {"CODIGOCONTA", Vendas}});

    Novo("TnMobDMEMPREENDIMENTO", {{"NOMEEMPRE", "Residencial Aurora"}, {"CODIGOENDERECO", 1}, {"NENDERECO", "200"}});
    for (const int area : {60, 40, 50, 50}) { // the properties 3 to 6
        auto &unidade =
            Novo("TnMobDMIMOVEL",
                 {{"CODIGOEMPREEND", 1}, {"CODIGOTPIMOVEL", 1}, {"CODIGOENDERECO", 1}, {"NRENDERECO", "200"}, {"NEGOCIACAO", 0}});
        Incluir(Aba(unidade, "TnMobDMIMOVELAREA"), {{"TOTALMQUADRADO", area}, {"TOTALMUTIL", area}});
    }
    Mostrar<TnDMPowerParam>("TnIncDPGerarEstrutEmpreendimento").Param("pCodigoEmpreend") = 1;
    Tecla(Qt::Key_F9);
    const auto estrutura = [this]() -> TnDMClientDataSet & {
        return Aba(Achar("TnMobDMEMPREENDIMENTO", "CODIGOEMPREEND", 1), "TnIncDMEmpreendimentoEstrutura");
    };
    const auto unidade = [&](int imovel, const TnValores &valores) {
        // The row found here has to be current still when the next line asks for the structure
        // again, as the change goes to the current row.
        ASSERT_TRUE(estrutura().nClientDataSet.Locate("CODIGOIMOVEL", imovel));
        Alterar(estrutura(), valores);
    };
    // The blocks get their keys when they are saved. They are kept here, since the purchases below
    // name their block by key.
    std::array<Variant, 2> blocos;
    for (int bloco : {0, 1}) {
        const QString lugar = QString("1.10%1").arg(bloco + 1);
        Incluir(estrutura(), {{"CLASSIFESTRUTURA", lugar}, {"DESCRESTRUTURA", "Bloco"}, {"TIPOESTRUTURA", 1}});
        blocos[size_t(bloco)] = estrutura().Campo("CODIGOESTRUTURA").AsVariant();
        // Units 3 and 4 go to the first block, 5 and 6 to the second. With bloco 1, imovel 3 means
        // property 5, which is placed at 1.102.001.
        for (const int imovel : {3, 4})
            unidade(imovel + 2 * bloco, {{"CLASSIFESTRUTURA", lugar + QString(".00%1").arg(imovel - 2)}});
    }
    // Stocks 1 and 2. Purchases enter the first, and a transfer goes to the second.
    for (const char *nome : {"Canteiro", "Depósito"})
        Novo("TnIncDMEstoque", {{"DESCRESTOQUE", nome}, {"CODIGOEMPREEND", 1}});
    auto &fases = Aba(Novo("TnIncDMObra", {{"DESCROBRA", "Blocos"}, {"CODIGOEMPREEND", 1}}), "TnIncDMObraFase");
    Incluir(fases, {{"CLASSIFICACAO", "1"}, {"DESCRFASE", "Blocos"}, {"TIPO", 1}});
    // These two become phases 2 and 3, after the synthetic one.
    for (const auto &[classificacao, percentual] : {std::pair{"1.1", 40}, {"1.2", 60}})
        Incluir(fases, {{"CLASSIFICACAO", classificacao}, {"DESCRFASE", classificacao}, {"PERCENTPARTICIPACAO", percentual}});

    // ---- material

    const auto comprar = [&](int nota, int sacos, int preco, const Variant &lugar) {
        // The number of the note also serves as its code when the stock is entered, so the calls
        // have to use 1, 2, 3 in that order.
        auto &compra = Novo("TnIncDMNotaEntrada",
                            {{"CODIGOPESSOAFIN", Deposito},
                             {"NUMERONOTA", nota},
                             {"DATAEMISSAONOTA", Abril(1)},
                             {"DATAENTRADANOTA", Abril(1)},
                             {"CODIGOCONTA", Material},
                             {"VALORTOTALNOTA", sacos * preco}});
        Incluir(Aba(compra, "TnIncDMNotaEntradaItem"), {{"CODIGOINSUMO", 1}, {"QUANTIDADE", sacos}, {"VALORUNITARIO", preco}});
        // An empty place spreads the costs over the whole development, as the third purchase does.
        Rodar("TnIncDPLancarEstoque", {{"pCodigoNotaEnt", nota}, {"pCodigoEstoque", 1}, {"pCodigoEstrutura", lugar}});
        EXPECT_EQ(Gravar(), "Itens lançados: 1.");
    };
    const auto mover = [&](int operacao, int sacos, const TnValores &fase = {}) {
        TnValores celulas{{"QUANTIDADE", sacos}};
        // Adds the phase cells for material that is used up; a transfer or a return changes the
        // quantity alone.
        celulas.insert(celulas.end(), fase.begin(), fase.end());
        auto &processo = Rodar("TnIncDPMovimentarEstoque",
                               {{"pOperacao", operacao}, {"pData", Abril(5)}, {"pCodigoEstoque", 1}, {"pCodigoEstoqueDestino", 2}});
        EXPECT_EQ(GravarPrimeira(processo, celulas), "Posições movimentadas: 1.");
    };
    comprar(1, 100, 10, blocos[0]);
    mover(1, 20); // to the other stock, for the same block
    mover(2, 30, {{"CODIGOOBRA", 1}, {"CODIGOFASE", 2}});
    mover(2, 20, {{"CODIGOOBRA", 1}, {"CODIGOFASE", 3}});
    mover(-3, 10); // of what was taken last
    comprar(2, 50, 20, blocos[1]);
    unidade(6, {{"TOTALMQUADRADO", 100}}); // not 50 m², as was thought
    comprar(3, 25, 10, {});
    // 1000 by 60 and 40 m², 1000 by 50 and 50, and 250 by 60, 40, 50 and 100.
    EXPECT_EQ(Ver("TnIncDPBalanceteCustos", OMes, "SALDO"), "2250|1100|660|440|1150|550|600");
    // At 10 a sack, phase 2 took 30 sacks, which is 300. Phase 3 took 20 and gave 10 back, which
    // leaves 100.
    EXPECT_EQ(Linhas("select CODIGOFASE, sum(VALORRATEIO) from OBRAFASERATEIO group by 1"), "2 300|3 100");

    // ---- sales

    const auto vender = [&](int imovel, Pessoa comprador, int valor, int parcelas, const TnValores &condicoes) {
        auto &venda = Novo("TnVenDMVenda", {{"DATAVENDA", Abril(2)}, {"VALORTOTALVENDA", valor}});
        respostas->Fila = {"Manter"};
        Incluir(Aba(venda, "TnVenDMVendaImovel"), {{"CODIGOIMOVEL", imovel}, {"VALORVENDA", valor}});
        // The 40 here is the source of all the shares that Ana is paid below.
        for (const auto &[dono, parte] : {std::pair{Sol, 60}, {Ana, 40}})
            Incluir(Aba(venda, "TnVenDMVendaVendedor"), {{"CODIGOPESSOAFIN", dono}, {"PARTICIPACAO", parte}});
        Incluir(Aba(venda, "TnVenDMVendaComprador"), {{"CODIGOPESSOAFIN", comprador}});
        // Conditions are given only for a sale with interest; they switch TIPOPARCELAMENTO to 1
        // and are added to the plan below.
        Incluir(Aba(venda, "TnVenDMVendaParcelaReceberCab"),
                {{"CODIGOPESSOAFIN", comprador}, {"TIPOPARCELAMENTO", condicoes.empty() ? 0 : 1}});
        TnValores plano{{"VALORPARCELAR", valor}, {"QTDPARCELA", parcelas}, {"PRIMEIROVENCIMENTO", Abril(15)}};
        plano.insert(plano.end(), condicoes.begin(), condicoes.end());
        Incluir(Aba(venda, "TnVenDMVendaParcelaReceberCabGerar"), plano);
    };
    // The instalments come first, because the owners' shares are taken from them. The count in the
    // message differs between calls, so only its wording is checked.
    const auto gerar = [&](int venda) {
        for (const char *classe : {"TnVenDPGerarParcelaReceber", "TnVenDPGerarRepasseProprietario"}) {
            Rodar(classe, {{"pCodigoVenda", venda}});
            const std::string dito = Gravar();
            EXPECT_NE(dito.find("Títulos gravados: "), std::string::npos) << classe << ": " << dito;
        }
    };
    // Due date and payment date are the same 15th, which selects one instalment and keeps it free
    // of charges for delay.
    const auto pagar = [&](const char *classe, int venda, int mes) {
        const TDateTime dia = EncodeDate(2025, mes, 15);
        GravarPrimeira(Rodar(classe, {{"pCodigoVenda", venda}, {"pVencimento", dia}, {"pData", dia}, {"pCodigoConta", Caixa}}));
    };
    // Instalments of 10000 with 1 % of the balance still owed: 1200 on the first, 1100 on the
    // second, down to 700 on the sixth, which makes 5700 in the six paid below.
    vender(3, Caio, 120000, 12, {{"TIPOACRESCIMO", 1}, {"JUROSACRESCIMO", 1}});
    vender(5, Bia, 50000, 5, {});
    for (const int venda : {1, 2})
        gerar(venda);
    for (int mes = 4; mes < 10; ++mes)
        pagar("TnVenDPReceberParcelas", 1, mes);
    for (const int mes : {4, 5})
        pagar("TnVenDPReceberParcelas", 2, mes);
    // Ana receives her share of the first instalment only: 40 % of 10000 is 4000.
    pagar("TnVenDPPagamentoRepasse", 2, 4);

    // Six of twelve instalments are paid, so 60000 remain and are spread over three from October.
    GravarPrimeira(
        Rodar("TnVenDPRenegociar", {{"pCodigoVenda", 1}, {"pQuantidade", 3}, {"pPrimeiroVencimento", EncodeDate(2025, 10, 15)}}));
    // Renegotiating changes the plan; the instalments and the shares that follow from it still
    // have to be generated.
    gerar(1);
    // Empties the messages, so that the next reading begins with the one about the cancellation.
    Dito();
    // Bia has paid two instalments of 10000. Ana's part of them is 8000, of which 4000 is paid out
    // and the other 4000 is cancelled.
    Alterar(Achar("TnVenDMVenda", "CODIGOVENDA", 2), {{"DATACANCELAMENTO", EncodeDate(2025, 7, 1)}});
    EXPECT_TRUE(Dito().starts_with("O comprador já pagou 20.000,00 desta venda. Foram cancelados os repasses em aberto dessas parcelas, "
                                   "de 4.000,00. Os proprietários já receberam 4.000,00."));

    // An empty sale and a far due date list everything still open, so the absence of sale 2 shows
    // that its cancellation left nothing behind. The payment date is no later than the due dates,
    // so no charge for delay is added.
    const auto emAberto = [&](const char *classe) {
        return Grade(
            Rodar(classe, {{"pCodigoVenda", {}}, {"pVencimento", EncodeDate(2026, 12, 31)}, {"pData", Abril(15)}, {"pCodigoConta", Caixa}}),
            "CodigoVenda Nominal");
    };
    // Caio has paid 60000 with 5700 of interest. He owes the other half, in 3 instalments with 1 % of 60000, 40000 and 20000.
    EXPECT_EQ(emAberto("TnVenDPReceberParcelas"), "1 20600|1 20400|1 20200");
    // Ana gets 40 % of all that he has paid and will pay.
    EXPECT_EQ(emAberto("TnVenDPPagamentoRepasse"), "1 4480|1 4440|1 4400|1 4360|1 4320|1 4280|1 8240|1 8160|1 8080");
    ConferirPartidas();
}

TEST_F(LettingOffice, IsToldOfARentThatCountsWholeButCameInPart)
{
    Instalar();
    CadastrarPessoasEImoveis();
    Alterar(Achar("TnMobDMEMPRESA", "CODIGOESCRIT", Sol), {{"CODIGORESPPESSOAJURRFB", Caio}});
    Alterar(Achar("TnMobDMEVENTO", "CODIGOEVENTO", Aluguel), {{"VLRALUGUEL", 1}});
    Contratar();
    Dito();
    EmitirRecibos();
    ReceberEmParte();
    ReceberComAtraso();
    // The values are the same in both calls, whole rents in either case; only the message depends
    // on what was paid.
    const auto informe = [&] {
        auto &processo = Rodar("TnLocDPInformeRendimentos", {{"pAno", 2025}});
        EXPECT_EQ(Grade(processo, "VALOR"), "1500|900");
        return processo.Mensagens.Texto().trimmed().toStdString();
    };
    // The number at the end is Bia's receipt, with 500 of its 900 paid.
    EXPECT_EQ(informe(), "Estes recibos contam por inteiro, mas o inquilino pagou só uma parte: 2.");
    // The row is saved unchanged and so settles the remaining 400, after which there is nothing to
    // report.
    GravarPrimeira(Abertos(zIriTipos::gpInquilino, Bia, 10));
    EXPECT_EQ(informe(), "");
}

TEST_F(LettingOffice, ExplainsLettersInAListOfCodes)
{
    Instalar();
    Mostrar<TnDMPowerParam>("TnLocDPBaixarRecibos").Param("pCodigoPessoaFin") = "Ana";
    // Lets the form react to the new value before its labels are read.
    QCoreApplication::processEvents();
    QStringList dicas;
    // Gathers the hints of all labels, so the test does not depend on which one carries the
    // explanation, and a failure prints them all.
    for (const QLabel *rotulo : form->findChildren<QLabel *>())
        dicas << rotulo->toolTip();
    EXPECT_TRUE(dicas.contains("não é um código; F4 pesquisa")) << qPrintable(dicas.join(u'|'));
}

TEST_F(LettingOffice, HasDeclarationsThatHoldWithItsOwnPlugIns) { ConferirDeclaracoesDoPrograma(); }

TEST_F(LettingOffice, OpensEveryEntryAfterItsMonth)
{
    Instalar();
    // Nothing is undone here, so the entries open over the records of a full month.
    for (const TnPasso &passo : Passos()) {
        Dito();
        passo.Fazer();
    }
    // Closes the form left by the last step before the menu opens its own.
    form.reset();
    // The pairs name the entries that are expected to answer with a message, each with a part of
    // its text.
    const QStringList abertas = VisitarMenu("realtymenu", {"CodigoEscrit=1"},
                                            {{"Configurações > Pelvo > Categorias Pelvo", "Informe o endereço do portal"},
                                             {"Ajuda > Suporte Online", "não está configurada"},
                                             {"Ajuda > Projeto", "não está configurada"}});
    // Guards against a visit that passes because it opened too little: these three entries have to
    // be among those opened.
    for (const char *entrada :
         {"Cadastros > Tabelas > Eventos", "Movimentos > Locação > Contratos de Locação", "Movimentos > Vendas > Vendas"})
        EXPECT_TRUE(abertas.contains(entrada)) << entrada;
}

}
