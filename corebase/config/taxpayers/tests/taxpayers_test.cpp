/*
 * Checks the reading of the states' taxpayer files, the guessing of a federal number's kind and
 * the search for grantees. The taxpayer tests write small files into a temporary folder, let a
 * TGerenteContribuinte read them and compare a short text made from the result. The grantee test
 * fills tables instead and goes through the one shared TnUtilOutorga, so its steps build on each
 * other: which company was set last and what is still in memory decide the later answers.
 */
#include "nContabilDeTeste.h"
#include "nUtilArquivo.h"
#include "nUtilContribuinte.h"
#include "nUtilFormatarInscricaoFederal_U.h"
#include "nUtilOutorga_U.h"
#include <QFile>

using namespace nUtilContribuinte;
using namespace nUtilOutorga_U;

namespace {

class Taxpayers : public ContabilDeTeste {
protected:
    void SetUp() override
    {
        ContabilDeTeste::SetUp();
        // One mask for all states lets the expected registrations look alike, whatever length each
        // layout gives them.
        Executar("update ESTADO set MASCINSCRESTAD = '999.999.999'");
        gerente.SetDiretorio(pasta.path());
    }
    /// <A> and <B> are two CNPJs, <P> a CPF.
    void Gravar(const QString &nome, const QStringList &linhas) const
    {
        // WriteOnly empties an existing file, so a second call with the same name replaces the
        // first. The marks are replaced before writing, and columns therefore count with 14 digits
        // for <A> and <B> and 11 for <P>.
        QFile arquivo(pasta.filePath(nome + ".txt"));
        ASSERT_TRUE(arquivo.open(QFile::WriteOnly));
        arquivo.write(CodificarWin1252(QString(linhas.join("\r\n") + "\r\n")
                                           .replace("<A>", "11222333000181")
                                           .replace("<B>", "11444777000161")
                                           .replace("<P>", "52998224725")));
    }
    /// "A 123.456.789 0 1": who, registration, status, regime.
    QString Ativos(const QString &estado)
    {
        QStringList ativos;
        for (const auto &[numero, c] : gerente.GetUFContribuintes(estado))
            ativos << QString("%1 %2 %3 %4").arg(numero, c.InscrEstad).arg(int(c.Situacao)).arg(int(c.Regime));
        // The map has no order of its own. Sorting comes before the letters are put in, so it goes
        // by the masked numbers, which gives A, B, P.
        ativos.sort();
        return ativos.join(u';').replace("11.222.333/0001-81", "A").replace("11.444.777/0001-61", "B").replace("529.982.247-25", "P");
    }
    QTemporaryDir pasta;
    TGerenteContribuinte gerente;
};

QString Brancos(int quantos) { return QString(quantos, u' '); }

}

TEST_F(Taxpayers, EveryLayoutGivesItsActiveTaxpayers)
{
    Gravar("BA", {"0000011CABECALHO", "0000022123456789ME<A>", "0000033987654321NO<B>"});
    // The federal number starts after 59 characters in both GO files: 9 + 4 + 46 here, 9 + 50 in
    // the next. Windows-1252 keeps "Ã" at one byte. The three zeros bring the CPF to 14 digits.
    Gravar("GOfisica", {"INSCRICAONOME", "111111111JOÃO" + Brancos(46) + "000<P>01012020"});
    Gravar("GOjuridica", {"INSCRICAONOME", "123456789" + Brancos(50) + "<A>"});
    // The file decides the status: taxpayers from this one are expected with 2, those from the
    // next with 0.
    Gravar("MAcomrestricoes", {"", "<A>", "123456789", " FIM"});
    // <B> has no registration line of its own and is expected with 222222222, the one read before
    // it.
    Gravar("MAsemrestricoes", {" ", "<P>", "222222222", " ", "<B>", " "});
    // The 13 digits are cut to the mask's nine by dropping zeros on the left. Only the line ending
    // in R counts.
    Gravar("MG", {"0000123456789 <A>" + Brancos(63) + "R", "0000987654321 <B>" + Brancos(63) + "N"});
    // The digit before the date tells them apart: 0 for <A>, which is expected, and 1 for <B>,
    // which isn't. The empty line between them does no harm.
    Gravar("MS", {"<A>123456789     020200101MS", "", "<B>987654321     120200101MS"});
    Gravar("PA", {"<A>123456789PA104711301P20200101Aurora", "<B>987654321PA004711301120200101Boreal"});
    // An empty regime gives rDesconhecido, and a line without a federal number is passed over.
    Gravar("PB",
           {"123456789;<A>;Aurora;SIMPLES NACIONAL;Patos;PB", "987654321;<B>;Boreal;;Patos;PB", "555555555;;Sem número;NORMAL;Patos;PB"});
    Gravar("PE", {"20240101", "<A>123456789ATIVO", "<B>987654321SUSPENSO  2020-01-012", "<P>   111111111"});
    // Both lines have the same CNPJ, so the later one stays; its eight digits get a zero on the
    // left, 023.456.789.
    Gravar("PR", {"111111111;<A>;202001;1;7535;4711301", "23456789;<A>;202001;1;7535;4711301"});
    Gravar("RO", {"<A>00000123456789Aurora"});
    Gravar("RS", {"123456789;<A>;S NAC;01/01/2020;4711301;RS;1"});
    Gravar("SCfisica",
           {"Contribuintes", "", "CPF;IE;UF;M;I;A;C;COD SIT  ;D", "<P>;111111111;SC;1;;;1;1;ATIVO", "<B>;2;SC;1;;;1;2;BAIXADO"});
    // The two SC files differ in separator, in the lines before the heading and in the code of an
    // active taxpayer: 1 with semicolons above, 0 with commas here.
    Gravar("SCjuridica",
           {"1", "2", "3", "4", "5", "CNPJ,IE,UF,M,I,A,C,COD SIT,D,REGIME APURACAO  ", "<A>,123456789,SC,1,,,1,0,ATIVO,9-SIMEI",
            "<B>,987654321,SC,1,,,1,9,BAIXADO,2-NORMAL"});
    Gravar("SE",
           {"IE\tCNPJ\tSituação                 \tData\tTipo", "123456789\t<A>\tHabilitado c/ Restrições \t01012020\tSUBSTITUTO",
            "987654321\t<B>\tInabilitado              \t01012020\tNORMAL"});
    const std::map<QString, QString> esperados{{"BA", "A 123.456.789 0 14"},
                                               {"GO", "A 123.456.789 0 0;P 111.111.111 0 0"},
                                               {"MA", "A 123.456.789 2 0;B 222.222.222 0 0;P 222.222.222 0 0"},
                                               {"MG", "A 123.456.789 0 0"},
                                               {"MS", "A 123.456.789 0 0"},
                                               {"PA", "A 123.456.789 0 10"},
                                               {"PB", "A 123.456.789 0 2;B 987.654.321 0 0"},
                                               {"PE", "A 123.456.789 0 0"},
                                               {"PR", "A 023.456.789 0 0"},
                                               {"RO", "A 123.456.789 0 0"},
                                               {"RS", "A 123.456.789 0 2"},
                                               {"SC", "A 123.456.789 0 7;P 111.111.111 0 0"},
                                               {"SE", "A 123.456.789 2 8"}};
    // A state added to the implemented ones without a line in the table fails here instead of
    // going untested.
    ASSERT_EQ(size_t(gerente.ListaUFImplementados().size()), esperados.size());
    for (const auto &[estado, ativos] : esperados)
        EXPECT_EQ(Ativos(estado), ativos) << qPrintable(estado);

    EXPECT_EQ(gerente.GetUFContribuintes("SC").TipoInscrFederalValidas(), (TnTipoInscrFederals{nifCPF, nifCNPJ}));
    EXPECT_EQ(gerente.GetUFContribuintes("RS").TipoInscrFederalValidas(), TnTipoInscrFederals{nifCNPJ});
    EXPECT_EQ(gerente.GetUFContribuintes("RS").FormatarInscrEstad("0"), "000.000.000");
    EXPECT_TRUE(gerente.EhAtivo("SC", "11.222.333/0001-81"));
    EXPECT_FALSE(gerente.EhAtivo("SC", "11.444.777/0001-61"));
}

TEST_F(Taxpayers, ANumberThatIsRightAsBothKindsIsFoundAsEither)
{
    // The digits 00000123456797 have right check digits both as a CPF and as a CNPJ. This GO file
    // lists CPFs, so only that reading is found.
    Gravar("GOfisica", {"INSCRICAONOME", "111111111JOÃO" + Brancos(46) + "0000012345679701012020"});
    Gravar("GOjuridica", {"INSCRICAONOME", "123456789" + Brancos(50) + "<A>"});
    EXPECT_TRUE(gerente.EhAtivo("GO", "001.234.567-97"));
    EXPECT_FALSE(gerente.EhAtivo("GO", "00.000.123/4567-97"));
    // The MS file doesn't say the kind, so 00000000000191 has to be found under both masks.
    Gravar("MS", {"<A>123456789     020200101MS", "00000000000191222222222     020200101MS"});
    EXPECT_TRUE(gerente.EhAtivo("MS", "00.000.000/0001-91") && gerente.EhAtivo("MS", "000.000.001-91"));
    EXPECT_EQ(gerente.GetUFContribuintes("MS").TipoInscrFederalValidas(), TnTipoInscrFederals{nifCNPJ});
}

TEST_F(Taxpayers, AStateIsKeptOnlyWhenItWasReadWhole)
{
    EXPECT_THROW(Ativos("RS"), Exception);
    Gravar("RS", {"123456789;<A>;GERAL", "987654321;<B>;NOVO"});
    // The second round shows that the failed reading left nothing behind: with <A> from the good
    // first line kept, it would raise no error.
    for (int vez = 0; vez < 2; ++vez)
        EXPECT_EQ(ErroDe([&] { Ativos("RS"); }), "Regime: NOVO\r\nItem não encontrado");
    // Only the third heading differs from the SE file above; the line is then taken for data and
    // "Estado" for a status.
    Gravar("SE", {"IE\tCNPJ\tEstado\tData\tTipo"});
    EXPECT_TRUE(ErroDe([&] { Ativos("SE"); }).starts_with("Situacao: Estado"));

    Gravar("RS", {"123456789;<A>;GERAL"});
    EXPECT_EQ(Ativos("RS"), "A 123.456.789 0 1");
    // The new file goes unnoticed while the state is in memory; Remove makes the next question
    // read it.
    Gravar("RS", {"987654321;<B>;EPP"});
    EXPECT_EQ(Ativos("RS"), "A 123.456.789 0 1");
    gerente.Remove("RS");
    EXPECT_EQ(Ativos("RS"), "B 987.654.321 0 11");
}

TEST_F(Taxpayers, TheFolderIsCheckedStateByState)
{
    // The file holds nothing but a line break, which is enough because ValidarArquivo looks only
    // at whether it exists.
    Gravar("SCfisica", {});
    EXPECT_TRUE(gerente.Diretorio().endsWith(u'/'));
    EXPECT_EQ(gerente.ValidarArquivo("SC"), "SCfisica.txt encontrado;SCjuridica.txt não encontrado");
    // SP is a known state that publishes no files: checking it raises, while asking for its
    // taxpayers gives an empty list. XX is no state at all.
    EXPECT_EQ(ErroDe([&] { gerente.ValidarArquivo("SP"); }), "Não encontrado no site do estado.");
    EXPECT_EQ(gerente.GetUFContribuintes("SP").Count(), 0);
    EXPECT_EQ(ErroDe([&] { gerente.ValidarArquivo("XX"); }), "Estado XX não registrado Item não encontrado");
    EXPECT_THROW(gerente.EhAtivo("sc", ""), Exception);
}

TEST(FederalNumbers, WrongCheckDigitsMakeItTheOtherKind)
{
    // 52998224726 fails as a CPF and becomes a CNPJ with zeros on the left, without a check of
    // that kind. The CPF in its punctuation has 14 characters, like a bare CNPJ, and must still be
    // recognised.
    const std::tuple<const char *, TnTipoInscrFederal, const char *> casos[] = {{"11222333000181", nifCNPJ, "11.222.333/0001-81"},
                                                                                {"52998224725", nifCPF, "529.982.247-25"},
                                                                                {"529.982.247-25", nifCPF, "529.982.247-25"},
                                                                                {"52998224726", nifCNPJ, "00.052.998/2247-26"},
                                                                                {"00052998224725", nifCPF, "529.982.247-25"}};
    for (const auto &[numero, tipo, formatado] : casos) {
        const nUtilFormatarInscricaoFederal_U::TnUtilFormatarInscricaoFederal inscricao(numero);
        EXPECT_EQ(std::pair(inscricao.GetTipoInscricaoFederal(), inscricao.GetInscricaoFederalFormatada()),
                  std::pair(tipo, QString(formatado)));
    }
}

TEST_F(Taxpayers, TheGranteeInForceIsFoundGroupByGroup)
{
    // Code 5 is inserted before 3, so a search that followed the order of insertion would give the
    // wrong grantee below.
    Incluir("CERTIFICADOOUTORGA", "CODIGOCERTIFICADOOUTORGA, CERTIFDIGITAL", {{5, "5A"}, {3, "3F"}});
    const TDateTime inicio = Dia("01/01/2023"), fim = Dia("31/12/2023");
    Incluir("OUTORGADO", "CODIGOEMPRESA, CODIGOCERTIFICADOOUTORGA, INICIOVIGENCIA, FINALVIGENCIA, GRUPOS",
            {{1, 5, inicio, fim, "1;x; 3"}, {1, 3, inicio, Dia("30/06/2023"), "3;7"}, {2, 3, inicio, Dia("31/12/2030"), "1"}});
    // Both certificates hold group 3 on this day, and the lower code, 3, wins. The next question
    // gives 5, because group 1 is asked for first and only 5 holds it.
    EXPECT_EQ(nUtilOutorga(1).Outorgado({goPreliminar}, inicio).CertificadoDigital, "3F");
    EXPECT_EQ(nUtilOutorga().Outorgado({goDesligamento, goEFDReinf}, inicio).CodigoOutorgado, 5);
    EXPECT_EQ(nUtilOutorga().Outorgado({goPreliminar}, fim + 0.5).Grupos, (TGruposOutorga{goDesligamento, goNenhum, goPreliminar}));
    EXPECT_THROW(nUtilOutorga().Outorgado({goPreliminar}, fim + 1), Exception);

    // The last day is that of the company asked for, although another one was read since.
    const TDateTime depois = Dia("15/03/2024");
    EXPECT_TRUE(nUtilOutorga(2).EventoTemOutorgadoVigente({goDesligamento}, depois));
    // Company 2 has a grant until 2030. Had its last day been used, 15/03/2024 would stay as it is
    // and company 1 would get false.
    EXPECT_TRUE(nUtilOutorga(1).GerarEventoOutorgadoConsiderandoUltimaVigenciaVencida({goDesligamento}, depois));
    // Group 7 ended on 30/06/2023, and the company's last day, 31/12/2023, doesn't bring it back.
    EXPECT_FALSE(nUtilOutorga().GerarEventoOutorgadoConsiderandoUltimaVigenciaVencida({goEFDReinf}, depois));
    EXPECT_FALSE(nUtilOutorga(3).GerarEventoOutorgadoConsiderandoUltimaVigenciaVencida({goDesligamento}, depois));

    Executar("update OUTORGADO set GRUPOS = '9'");
    // SQL run directly gives no notice of the change. Only company 1 is forgotten, so company 2
    // still answers with its old group 1.
    nUtilOutorga().LimparEmpresa(1);
    EXPECT_TRUE(nUtilOutorga(1).EventoTemOutorgadoVigente({goSimplesNacional}, inicio));
    EXPECT_FALSE(nUtilOutorga(2).EventoTemOutorgadoVigente({goSimplesNacional}, inicio));

    // What is saved in this program, a renewed certificate too, counts from the next time that a company is set.
    AvisarTabelaGravada("OUTORGADO");
    EXPECT_TRUE(nUtilOutorga(2).EventoTemOutorgadoVigente({goSimplesNacional}, inicio));
    Executar("update CERTIFICADOOUTORGA set CERTIFDIGITAL = '7B'");
    AvisarTabelaGravada("CERTIFICADOOUTORGA");
    EXPECT_EQ(nUtilOutorga(2).Outorgado({goSimplesNacional}, inicio).CertificadoDigital, "7B");
}
