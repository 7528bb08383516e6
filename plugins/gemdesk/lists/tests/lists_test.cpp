/*
 * Works the office's lists and batch processes through their data modules and checks messages,
 * rows and tables. Abrir puts a module in dm, on which Incluir, Gravar and Coluna then act, while
 * Rodar keeps a process apart in processo. Incluir and Gravar return the refusal as text, so an
 * empty text means the record was stored. Steps build on earlier rows and on records left in
 * editing by a refusal, so their order matters. The dates are set around 15 June 2024, which is
 * today for the fixture.
 */
#include "nCertificadosDeTeste.h"
#include "nCores.h"
#include "nEscritorioContabil.h"
#include "nUtilCFGPadraoProduto_U.h"
#include "nZovDPEstabCertificadoDigital_U.h"

using testing::HasSubstr;

namespace {

struct OfficeLists : EscritorioContabil {
    void SetUp() override
    {
        EscritorioContabil::SetUp();
        Selecao().SetParam("CodigoEmpresa", 1);
        Selecao().SetParam("CodigoEstab", 1);
    }
    static TDateTime Dia(int mes, int dia) { return EncodeDate(2024, mes, dia); }
    QString Coluna(const char *campo) const
    {
        QStringList textos;
        // Text() passes through OnGetText, so the result shows what such a handler makes of the
        // value.
        dm->nClientDataSet.ForEach([&] { textos << dm->Campo(campo).Text(); });
        return textos.join("|");
    }
    /// Its messages, or the refusal.
    QString Rodar(const char *classe, const Valores &parametros)
    {
        // The process stays after the run, so that a test can look into its messages and data
        // sets. The next call replaces it, which ends any reference taken from it.
        processo = ExigirDMNovo<TnDMPowerParam>(classe);
        for (const auto &[nome, valor] : parametros)
            processo->Param(nome) = valor;
        try {
            processo->Executar();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return processo->Mensagens.Texto();
    }
    void TearDown() override
    {
        processo.reset();
        EscritorioContabil::TearDown();
    }
    TnDMPtr<TnDMPowerParam> processo;
};

}

TEST_F(OfficeLists, TheSystemsSPEDCodesAreLocked)
{
    TnClientDataSet &codigos = Abrir("TnZovDMTABELASPED");
    EXPECT_EQ(dm->Form()->Nota("CODIGOTABSPED").Texto, "Bloqueado");
    EXPECT_FALSE(dm->ActionFormLigada(nActFExcluir));
    EXPECT_THROW(codigos.Delete(), Exception);
    EXPECT_EQ(Gravar({{"DESCRTABSPED", "Outra"}}), "Esse código não pode ser alterado ou excluído");
    EXPECT_THAT(Incluir({{"CODIGOTABSPED", "4.3.10.1"}, {"DESCRTABSPED", "Gasolina"}, {"CODIGOTABSPEDGRUPO", "4.3.06"}}).toStdString(),
                HasSubstr("Grupo inválido"));
    EXPECT_TRUE(dm->ActionFormLigada(nActFGravar));
    // The refused record is still in editing with its other values, so correcting the group is
    // enough to store it.
    EXPECT_EQ(Gravar({{"CODIGOTABSPEDGRUPO", "4.3.10"}}), "");
    EXPECT_TRUE(dm->Form()->Detalhes.at(0).Visible);
    EXPECT_EQ(Gravar({{"TIPOREGISTRO", 1}}), "");
    EXPECT_FALSE(dm->Form()->Detalhes.at(0).Visible);
}

TEST_F(OfficeLists, PeriodsOfACodeNeverOverlap)
{
    TnClientDataSet &periodos = Abrir("TnZovDMTABELASPEDVIGENCIA");
    const QString ocupado = "ESCRITURACAOFIM: Já existe uma vigência no período informado!";
    // Accepted rows stay and decide the later cases. February is taken, so a period from the 29th
    // fails on that single day, and one from January to March fails by enclosing it. The open
    // period from May refuses July, March to April fits exactly between, and the last row passes
    // because its code differs.
    const std::tuple<const char *, TDateTime, Variant, bool> casos[] = {
        {"4.3.05.01", Dia(2, 1), Dia(2, 29), true}, {"4.3.05.01", Dia(2, 29), {}, false},       {"4.3.05.01", Dia(1, 1), Dia(3, 1), false},
        {"4.3.05.01", Dia(5, 1), {}, true},         {"4.3.05.01", Dia(7, 1), Dia(7, 2), false}, {"4.3.05.01", Dia(3, 1), Dia(4, 30), true},
        {"4.3.05.51", Dia(2, 1), {}, true}};
    for (const auto &[codigo, de, ate, aceito] : casos)
        EXPECT_EQ(Incluir({{"CODIGOTABSPED", codigo}, {"ESCRITURACAOINI", de}, {"ESCRITURACAOFIM", ate}}), aceito ? "" : ocupado)
            << DayOf(de);
    periodos.First();
    // A period must not clash with itself, so saving the first row with its own dates passes. Its
    // end can't reach 1 March, where the next period starts, nor fall before its own start.
    EXPECT_EQ(Gravar({{"ALIQPIS", 1.65}}), "");
    EXPECT_EQ(Gravar({{"ESCRITURACAOFIM", Dia(3, 1)}}), ocupado);
    EXPECT_THAT(Gravar({{"ESCRITURACAOFIM", Dia(1, 1)}}).toStdString(), HasSubstr("não pode ser menor"));

    Abrir("TnZovDCTabelaSPEDDMProdutoTipoDebito");
    // Code 01 appears three times, once for each period accepted above, and 51 once.
    EXPECT_EQ(Coluna("CODIGOTABSPED"), "|00|01|01|01|51");
    // The first row has no code to choose, so closing on it is refused. One row further the same
    // call passes.
    EXPECT_THROW(dm->Form()->OnCloseQuery(), Exception);
    dm->nClientDataSet.Next();
    dm->Form()->OnCloseQuery();
    Abrir("TnZovDCTabelaSPEDControle");
    EXPECT_TRUE(Coluna("GRUPOTABSPED").endsWith("4.3.05.51||4.3.07|4.3.07.00|4.3.07.01"));
}

TEST_F(OfficeLists, AnNCMHasOneStandardForEachExtension)
{
    Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA) values (1)");
    TnClientDataSet &padroes = Abrir("TnZovDMCFGPADRAOPRODUTO");
    auto &cache = nUtilCFGPadraoProduto_U::ControleCFGPadraoProduto();
    cache.CodigoEmpresa = 1;
    // The cache has now answered no for this NCM, so the yes after saving proves that storing a
    // standard renews it.
    EXPECT_FALSE(cache.PossuiCFGCodigoNCM("0101.21.00"));
    padroes.Append();
    // Typed without points and looked up below with them, so SetText has to apply the mask.
    dm->Campo("CODIGONCM").SetText("01012100");
    EXPECT_EQ(Gravar({{"DACONTIPORECEITA", 47}, {"CSTSAIDA", 10}}), "CSTSAIDA: Código da situação tributária inválido para PIS/COFINS!");
    EXPECT_EQ(Gravar({{"CSTSAIDA", 5}}), "");
    EXPECT_TRUE(cache.PossuiCFGCodigoNCM("0101.21.00"));

    // The extension is part of what makes a standard unique, so the same NCM passes with extension
    // 1.
    EXPECT_EQ(Incluir({{"CODIGONCM", "0101.21.00"}, {"DACON", "0"}, {"CODIGOEXNCM", 1}}), "");
    EXPECT_FALSE(dm->EdEnabledField("DACONTIPORECEITA"));
    // A repeated NCM without extension raises a question. "Não" drops the new record, while "Sim"
    // moves to the stored one for editing, which is why CSTSAIDA reads 5 there.
    Incluir({{"CODIGONCM", "0101.21.00"}, {"DACON", "0"}}, {"Não"});
    EXPECT_FALSE(padroes.Editando());
    Incluir({{"CODIGONCM", "0101.21.00"}, {"DACON", "0"}}, {"Sim"});
    EXPECT_EQ(padroes.State(), dsEdit);
    EXPECT_EQ(Texto("CSTSAIDA"), "5");
    padroes.Cancel();
    // Deleting has to renew the cache as well, or it would go on answering yes.
    while (!padroes.IsEmpty())
        padroes.Delete();
    EXPECT_FALSE(cache.PossuiCFGCodigoNCM("0101.21.00"));
}

TEST_F(OfficeLists, StandardsAreCopiedOnceInEachCompanysMask)
{
    for (const int empresa : {2, 3}) {
        CriarEmpresa(empresa);
        Executar("update or insert into CFGEMPRESAGEM (CODIGOEMPRESA, MASCCLASSIFFISCALPROD) values (:E, '99.99.9999')", {empresa});
    }
    const auto padrao = [](int empresa, const char *ncm, int seq) {
        InsertRegistro("CFGPADRAOPRODUTO", "CODIGOEMPRESA, CODIGONCM, SEQ, TIPOCREDITO, TIPODEBITO",
                       {empresa, ncm, seq, "4.3.07.00", "4.3.05.00"});
    };
    for (const char *ncm : {"0101", "0101.21.00", "0202.10.00"})
        padrao(1, ncm, 1);
    // Company 2 already has this NCM under another SEQ and in its own mask. The copy of 0101.21.00
    // must recognise it as 01.01.2100 and not add it twice.
    padrao(2, "01.01.2100", 7);
    const auto copiar = [&](const char *alterar) {
        // An answer is used up by its question, so each run queues its own.
        respostas.Fila = {"Sim"};
        return Rodar(
            "TnZovDPDuplicarCFGPadraoProduto",
            {{"pCodigoEmpresaOrigem", 1}, {"pCodigoEmpresaDestino", "2..3"}, {"pClassifProduto", "01"}, {"pAlterarExistentes", alterar}});
    };
    const QString primeira = copiar("0");
    EXPECT_FALSE(processo->Mensagens.Itens().at(0)->TemErro());
    // One count is reported for each of the two target companies. 0202.10.00 stays behind because
    // only classification 01 is copied.
    EXPECT_EQ(primeira.count("Inseridos"), 2);
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, CODIGONCM from CFGPADRAOPRODUTO where CODIGOEMPRESA > 1 order by 1, 2"),
              "2,01.01; 2,01.01.2100; 3,01.01; 3,01.01.2100");
    Executar("update CFGPADRAOPRODUTO set CSTSAIDA = 6 where CODIGOEMPRESA = 1");
    EXPECT_THAT(copiar("0").simplified().toStdString(), HasSubstr("Inseridos: 0 Não Alterados: 2"));
    // Only the three source rows have the new value, so existing copies were left alone. With "1"
    // the two rows of each target company follow, and 3 + 4 gives 7.
    EXPECT_EQ(PegarQtdRegistro("CFGPADRAOPRODUTO", "CSTSAIDA = 6"), 3);
    copiar("1");
    EXPECT_EQ(PegarQtdRegistro("CFGPADRAOPRODUTO", "CSTSAIDA = 6"), 7);
}

TEST_F(OfficeLists, CertificatesAreGrantedAndCopied)
{
    TnCertificadosDeTeste loja;
    // Both ends are at midnight, so A ended yesterday and B is already over today. They are
    // missing from the list but keep their places in the numbering, which is why it starts at 3.
    loja.Adicionar(CriarCertificadoDeTeste("CN=A ONTEM:11222333000181", Dia(1, 1), Dia(6, 14)));
    loja.Adicionar(CriarCertificadoDeTeste("CN=B HOJE:11222333000181", Dia(1, 1), Dia(6, 15)));
    const TnCertificado valido = loja.Adicionar(CriarCertificadoDeTeste("CN=C AURORA:11222333000181", Dia(1, 1), Dia(12, 1)));
    const TnCertificado renovado = loja.Adicionar(CriarCertificadoDeTeste("CN=D AURORA:11222333000181", Dia(1, 1), Dia(12, 2)));
    Abrir("TnZovDCCertificadoDigital");
    dm->Refresh();
    EXPECT_EQ(Coluna("SEQUENCIAL") + Coluna("NOME"), "3|4C AURORA|D AURORA");

    Abrir("TnZovDMCertificadoOutorga");
    EXPECT_EQ(Incluir({{"CERTIFDIGITAL", valido.SerialNumber}}), "");
    EXPECT_EQ(Linhas("select NOMEOUTORGADO, TIPOINSCR, INSCRFEDERAL from CERTIFICADOOUTORGA"), "C AURORA,1,11.222.333/0001-81");
    // C and D carry the same CNPJ, and a holder may have one grant, even with a renewed
    // certificate.
    EXPECT_EQ(Incluir({{"CERTIFDIGITAL", renovado.SerialNumber}}), "Outorga já cadastrada para este CPF/CNPJ!");
    dm->nClientDataSet.Cancel();
    dm->nClientDataSet.First();
    Executar("update CERTIFICADOOUTORGA set CERTIFDIGITAL = '0FF'"); // another station has it
    dm->Refresh();
    // The serial now stored isn't among the certificates here, so the holder can't be read again.
    // Saving must keep the name and registration already stored.
    EXPECT_EQ(Gravar(), "");
    EXPECT_EQ(Linhas("select NOMEOUTORGADO, TIPOINSCR, INSCRFEDERAL from CERTIFICADOOUTORGA"), "C AURORA,1,11.222.333/0001-81");
    EXPECT_EQ(Gravar({{"CERTIFDIGITAL", valido.SerialNumber}}), "");

    CriarEmpresa(2);
    const auto outorgar = [&](TDateTime fim, const char *empresas) {
        return Rodar("TnZovDPOutorgaLote",
                     {{"pCodigoCertificadoOutorga", 1},
                      {"pInicioVigenciaOutorga", Dia(1, 1)},
                      {"pFinalVigenciaOutorga", fim},
                      {"pGruposOutorga", "1;4"},
                      {"pCodigoEmpresaDestino", empresas}})
            .toStdString();
    };
    // The end must lie after today, so the 15th is refused and the 16th passes. Company 9 doesn't
    // exist, so that run changes nothing.
    EXPECT_THAT(outorgar(Dia(6, 15), "1"), HasSubstr("data de Hoje"));
    EXPECT_THAT(outorgar(Dia(6, 16), "9"), HasSubstr("Não houve Atualização"));
    outorgar(Dia(6, 16), "1;2");
    // A second grant for company 2 moves the end of the first from the 16th to the 17th instead of
    // adding a row.
    outorgar(Dia(6, 17), "2");
    Executar("insert into CERTIFICADOOUTORGA (CODIGOCERTIFICADOOUTORGA, CERTIFDIGITAL) values (2, 'b')");
    Executar("insert into EMPRESA (CODIGOEMPRESA, NOMEEMPRESA) values (3, 'Outra')");
    // Company 3 holds group 4 through another certificate from 17 June on. The run below asks for
    // groups 1 and 4 up to that same day, so one shared group and one shared day are enough to
    // refuse it.
    Executar("insert into OUTORGADO values (3, 2, ?, ?, '4;7')", {Dia(6, 17), Dia(12, 1)});
    EXPECT_THAT(outorgar(Dia(6, 17), "2;3"), HasSubstr("Empresa 3 não outorgada: O grupo \"Rotinas\" já possui uma vigência"));
    // Removes the row inserted by hand, so that what remains was written by the runs.
    Executar("delete from OUTORGADO where CODIGOEMPRESA = 3");
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, FINALVIGENCIA from OUTORGADO order by 1"), "1,16/06/2024; 2,17/06/2024");
    Abrir("TnZovDMCertificadoOutorga");
    respostas.Fila = {"Não"};
    // The question names the two companies still granted, and "Não" aborts the deletion.
    EXPECT_THROW(dm->nClientDataSet.Delete(), EAbort);
    EXPECT_TRUE(respostas.Perguntas.last().contains("2 empresa(s)"));

    CriarEstabelecimento(1, 2);
    const Valores copia{
        {"pCodigoEmpresaOrigem", 1}, {"pCodigoEstabOrigem", 1}, {"pCodigoEmpresaDestino", "1;2"}, {"pCodigoEstabDestino", "1"}};
    // The source has no certificate yet. The same parameters work further down, once one is
    // stored.
    EXPECT_EQ(Rodar("TnZovDPDuplicaEstabCertificadoDigitalLote", copia), "Estabelecimento de origem não possui certificado informado!");
    Abrir("TnZovDMEstabCertificadoDigital");
    // Part of a subject isn't enough, since the certificate is identified by its whole subject
    // name.
    EXPECT_EQ(Gravar({{"CERTIFICADO", "cn=C"}}), "Certificado Digital não é valido..");
    EXPECT_EQ(Gravar({{"CERTIFICADO", valido.SubjectName}}), "");
    Rodar("TnZovDPDuplicaEstabCertificadoDigitalLote", copia);

    // On the 17th the grant of company 1 has ended and that of company 2 is on its last day, which
    // still counts. Hence -1 for both establishments of company 1 and 1 for company 2.
    FixarRelogio(Dia(6, 17));
    EXPECT_EQ(Rodar("TnZovDPEstabCertificadoDigital", {{"pCodigoEmpresa", "1..2"}, {"pCodigoEstab", "1..2"}}), "");
    auto &situacao = static_cast<nZovDPEstabCertificadoDigital_U::TnZovDPEstabCertificadoDigital &>(*processo);
    // Establishment 2 of company 1 wasn't among the targets of the copy, so it alone lacks a
    // certificate.
    EXPECT_EQ(GetFieldRecordValues(situacao.Estab, "STATUS"), (VariantList{1, -1, 1}));
    EXPECT_EQ(GetFieldRecordValues(situacao.Outorga, "STATUS"), (VariantList{-1, -1, 1}));
    // Values come as pairs of company and establishment. Option 2 leaves just 1/2, the one without
    // a certificate, and option 3 gives 1/1, 2/1 and 1/2.
    for (const auto &[configurada, filiais] : {std::pair{2, VariantList{1, 2}}, {3, {1, 1, 2, 1, 1, 2}}}) {
        EXPECT_EQ(Rodar("TnZovDPEstabCertificadoDigital",
                        {{"pCodigoEmpresa", "1..2"},
                         {"pApresentaEmpresaConfigurada", configurada},
                         {"pApresentarCertificadosOutorga", 0},
                         {"pOrdenar", 2}}),
                  "");
        auto &lista = static_cast<nZovDPEstabCertificadoDigital_U::TnZovDPEstabCertificadoDigital &>(*processo);
        EXPECT_EQ(GetFieldRecordValues(lista.Estab, "CODIGOEMPRESA;CODIGOESTAB"), filiais);
        EXPECT_TRUE(lista.Outorga.IsEmpty());
    }
}

TEST_F(OfficeLists, CategoriesFormATree)
{
    TnClientDataSet &categorias = Abrir("TnZovDMCategoriaEmpresaCliente");
    const auto incluir = [&](const char *classificacao, int tipo) {
        return Incluir({{"CLASSIFCATEGORIA", classificacao}, {"TIPOCATEGORIA", tipo}, {"DESCRCATEGORIA", "X"}}).toStdString();
    };
    // A first level must be a title, and 1.1 needs its title stored before it. Once both exist,
    // the title can't be deleted.
    EXPECT_THAT(incluir("1", 2), HasSubstr("devem ser Título"));
    EXPECT_THAT(incluir("1.1", 2), HasSubstr("Falta conta título"));
    EXPECT_EQ(incluir("1", 1) + incluir("1.1", 2), "");
    categorias.First();
    EXPECT_THROW(categorias.Delete(), EnField);
    Abrir("TnZovDCCategoriaEmpresaCliente");
    EXPECT_EQ(Coluna("DESCRCATEGORIA"), "1     X|1.1     X");
}

TEST_F(OfficeLists, SegmentsHaveTheirOwnColourAndChangePlacesWhole)
{
    TnClientDataSet &segmentos = Abrir("TnZovDMSegmentoEmpresaCliente");
    EXPECT_EQ(Incluir({{"DESCRSEGMENTO", "A"}, {"CORSEGMENTO", "clRed"}}) + Incluir({{"DESCRSEGMENTO", "B"}, {"CORSEGMENTO", "clBlue"}}),
              "");
    // Stands in for the colour dialog and returns 255, the red that A already has. The real dialog
    // is put back right after the click.
    const auto dialogo = std::exchange(EscolherCor, [](int) { return 255; });
    TField &cor = dm->Campo("CORSEGMENTO");
    EXPECT_THROW(cor.Definicao.OnButtonClick(cor), EnField);
    EscolherCor = dialogo;
    TnAcaoForm &aumentar = *dm->Form()->FindAction("actAumentarOrdem"), &reduzir = *dm->Form()->FindAction("actReduzirOrdem");
    // The refused colour has left B in editing, and a move is not allowed until that is cancelled.
    EXPECT_THROW(reduzir.OnExecute(), Exception);
    segmentos.Cancel();
    // B is already last, so moving it up finds no neighbour and changes nothing.
    aumentar.OnExecute();
    EXPECT_EQ(Coluna("ORDEMSEGMENTO"), "1|2");
    reduzir.OnExecute();
    // B now comes first, and the cursor has followed it, as the last letter shows.
    EXPECT_EQ(Coluna("DESCRSEGMENTO") + Texto("DESCRSEGMENTO"), "B|AB");
    // With orders 2 and 3, counting rows would propose 3, which is taken. The next order has to
    // come from the highest one.
    Executar("update SEGMENTOEMPRESACLIENTE set ORDEMSEGMENTO = ORDEMSEGMENTO + 1");
    segmentos.Append();
    dm->Campo("DESCRSEGMENTO") = "C";
    dm->ConfigurarAutoValor(&dm->Campo("DESCRSEGMENTO"));
    EXPECT_EQ(Texto("ORDEMSEGMENTO"), "4") << "3 is taken";
    segmentos.Cancel();
    Executar("update SEGMENTOEMPRESACLIENTE set ORDEMSEGMENTO = ORDEMSEGMENTO - 1");
    dm->Refresh();
    // Leaves a gap between 1 and 7. A move must swap with the nearest order that exists instead of
    // adding one.
    Executar("update SEGMENTOEMPRESACLIENTE set ORDEMSEGMENTO = 7 where ORDEMSEGMENTO = 2"); // others were deleted
    dm->Refresh();
    aumentar.OnExecute();
    reduzir.OnExecute();
    EXPECT_EQ(Linhas("select ORDEMSEGMENTO from SEGMENTOEMPRESACLIENTE order by 1"), "1; 7");
    Executar("update SEGMENTOEMPRESACLIENTE set ORDEMSEGMENTO = 2 where ORDEMSEGMENTO = 7");
    nDMConexao.EsquecerComandos();
    // Lets the first update of a move pass and the second fail: A may take 1, but B may not take
    // 2. Without the rollback both rows would be left with 1.
    Executar("alter table SEGMENTOEMPRESACLIENTE add check (DESCRSEGMENTO = 'A' or ORDEMSEGMENTO = 1)");
    EXPECT_THROW(aumentar.OnExecute(), EDatabaseError);
    EXPECT_EQ(Linhas("select ORDEMSEGMENTO from SEGMENTOEMPRESACLIENTE order by 1"), "1; 2");
}

TEST_F(OfficeLists, OnlyParticipantsInBrazilHaveRegistrations)
{
    Abrir("TnZovDMParticipante");
    EXPECT_EQ(Incluir({{"CODIGOEMPRESA", 1},
                       {"NOME", "Alfa"},
                       {"TIPO", 2},
                       {"SIGLAESTADO", "SC"},
                       {"INSCRFEDERAL", "11.222.333/0001-80"},
                       {"INSCRESTAD", "ISENTO"},
                       {"INSCRESTADSUBST", "123456780"},
                       {"INSCRMUNIC", "1"},
                       {"DATAINICIAL", Dia(1, 1)}}),
              "INSCRFEDERAL: CNPJ inválido!");
    // Every attempt corrects one field of the same record, so the next refusal names the next
    // wrong field.
    EXPECT_TRUE(Gravar({{"INSCRFEDERAL", "11.222.333/0001-81"}}).startsWith("INSCRESTADSUBST: "));
    EXPECT_EQ(Gravar({{"TIPO", 3}}), "");
    // Type 3 empties both registrations on saving, so the wrong INSCRESTADSUBST no longer stands
    // in the way.
    EXPECT_EQ(Linhas("select CODIGOPART, INSCRFEDERAL, INSCRESTADSUBST from PARTICIPANTE"), "1,,");
}

TEST_F(OfficeLists, RelationsThatAreThereAreSkipped)
{
    CriarEmpresa(2);
    // Company 2 already has person 7 from January. That relation is reported and skipped, the one
    // from February is still copied, and person 8 isn't asked for.
    for (const auto &[empresa, pessoa, mes] : {std::tuple{1, 7, 1}, {1, 7, 2}, {1, 8, 1}, {2, 7, 1}})
        InsertRegistro("PESSOARELACIONADA", "CODIGOEMPRESA, CODIGOESTAB, CODIGOPESSOA, DATAINICIAL", {empresa, 1, pessoa, Dia(mes, 1)});
    EXPECT_THAT(Rodar("TnZovDpDuplicarPessoaRelac",
                      {{"pCodigoEmpresaOrigem", 1},
                       {"pCodigoFilialOrigem", 1},
                       {"pCodigoEmpresaDestino", "2"},
                       {"pCodigoFilialDestino", "1..9"},
                       {"pCodigoPessoa", "7"}})
                    .toStdString(),
                HasSubstr("Já existe Configuração para  Empresa Destino: 0002 ,Filial Destino: 1 ,Pessoa Destino: 7"));
    EXPECT_EQ(Linhas("select CODIGOPESSOA, DATAINICIAL from PESSOARELACIONADA where CODIGOEMPRESA = 2 order by 2"),
              "7,01/01/2024; 7,01/02/2024");
}

TEST_F(OfficeLists, SmallListsLeaveOutWhatIsNotTheirs)
{
    for (const auto &[id, tipo, codigo] : {std::tuple{1, 0, "01.05"}, {2, 0, "14.01.01"}, {3, 1, "77"}})
        InsertRegistro("SERVICOMUNICIPAL", "ID, TIPO, CODIGO", {id, tipo, codigo});
    for (const int tabela : {1, 2}) {
        InsertRegistro("TABELACTBCTR", "CODIGOEMPRESA, CODIGOTABCTBCTR, DESCRTABCTBCTR", {1, tabela, "T"});
    }
    InsertRegistro("TABELACTBCTRLCTOCTB", "CODIGOEMPRESA, CODIGOTABCTBCTR, SEQ", {1, 1, 1});
    Executar("insert into TABELASPED values ('4.3.08.01', 'Judicial', '4.3.08', 3, 1)");
    // The same service codes read differently in each list: 01.05 becomes 105 or 0105, and
    // 14.01.01 becomes 1401 or 140101. Code 77 has another type and is left out, as is table 1,
    // which has an entry, from the second list of tables.
    const std::tuple<const char *, const char *, const char *> listas[] = {
        {"TnZovDCServicoMunicipalLei116", "CODIGO", "105|1401"},     {"TnZovDCServicoMunicipalSPonto", "CODIGO", "0105|140101"},
        {"TnCtrDCTabelaCtbCtr", "CODIGOTABCTBCTR", "1|2"},           {"TnCtrDCTabelaCtbCtrSemAInformar", "CODIGOTABCTBCTR", "2"},
        {"TnZovDCAjusteReinf", "CODIGO", "1|2|3|4|5|6|7|8|9|10|11"}, {"TnZovDCTABELASPEDAjusteContribuicao", "CODIGOTABSPED", "4.3.08.01"}};
    for (const auto &[classe, campo, linhas] : listas) {
        // Closing and opening again shows that a list filled by code, such as the eleven
        // adjustments, isn't doubled.
        Abrir(classe).Close();
        dm->nClientDataSetOpen();
        EXPECT_EQ(Coluna(campo), linhas) << classe;
    }
    Abrir("TnZovDMOrgaoEmissor");
    EXPECT_EQ(Incluir({{"CODIGOORGAOEMISSOR", 10000}, {"SIGLAORGAOEMISSOR", "SSP"}, {"DESCRORGAOEMISSOR", "S"}}),
              "CODIGOORGAOEMISSOR: Código do Orgão Emissor Inválido!");
}
