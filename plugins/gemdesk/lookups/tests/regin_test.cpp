/*
 * Runs the import of a company registration XML from the establishment form and checks the rows
 * and messages it leaves. The fixture writes a sample, with pieces of text swapped, to a file,
 * queues the answers the dialogs will get and executes the form's action. One string comes back,
 * whether the import raised or finished. The first test creates a company, adds a branch and then
 * updates, so its imports depend on their order; the second goes through refusals and failures and
 * then lets the import succeed.
 */
#include "nEscritorioContabil.h"
#include <QFile>

using testing::ElementsAre;

namespace {

// The values are raw on purpose: the name is padded with spaces, the postal code 1310100 and the
// activity 111301 lack their leading zero, and the capital counts cents, so 500000000050 is
// 5000000000.5. "GrÃ£os" is "Grãos" encoded twice, which the import must undo.
const QString Arquivo = R"(<?xml version="1.0" encoding="ISO-8859-1"?>
<Ruc><ROWSET>
  <RUC_GENERAL num="1"><RGE_CGC_CPF>11444777000161</RGE_CGC_CPF><RGE_NOMB> São João Ltda </RGE_NOMB><RGE_RUC/>
    <RGE_FEC_INI_ACT_EC>20240201</RGE_FEC_INI_ACT_EC><RGE_TAE_COD_ACTVD>111301</RGE_TAE_COD_ACTVD></RUC_GENERAL>
  <RUC_COMP><RCO_FEC_CONST_NASC>20240115</RCO_FEC_CONST_NASC><RCO_NUM_REG_MERC>4220</RCO_NUM_REG_MERC><RCO_TNC_COD_NATUR>2062</RCO_TNC_COD_NATUR>
    <RCO_FEC_INCORP>20240120</RCO_FEC_INCORP><RCO_VAL_CAP_SOC>500000000050</RCO_VAL_CAP_SOC><RCO_TES_COD_ESTADO>SC</RCO_TES_COD_ESTADO>
    <RCO_ZONA_POSTAL>1310100</RCO_ZONA_POSTAL><RCO_TMU_COD_MUN>80470</RCO_TMU_COD_MUN></RUC_COMP>
  <RUC_ESTAB><RES_NOM_ESTAB>Arrozal</RES_NOM_ESTAB><RES_TTL_TIP_LOGRADORO>RUA</RES_TTL_TIP_LOGRADORO><RES_DIRECCION>Sete</RES_DIRECCION>
    <RES_NUME>7</RES_NUME><RES_URBANIZACION>Centro</RES_URBANIZACION></RUC_ESTAB>
  <GROUPTAB_ACTV_ECON><TAB_ACTV_ECON><TAE_DESC>GrÃ£os</TAE_DESC></TAB_ACTV_ECON><TAB_ACTV_ECON><TAE_DESC>Outra</TAE_DESC></TAB_ACTV_ECON>
  </GROUPTAB_ACTV_ECON>
</ROWSET></Ruc>)";
const QString Data = "pData=01/03/2024";

class Regin : public EscritorioContabil {
protected:
    void SetUp() override
    {
        EscritorioContabil::SetUp();
        // The file says 80470 without the leading zero, so the municipality is found only if both
        // forms are matched.
        Executar("update MUNICIPIO set CODIGOESTAD = '080470'");
        Abrir("TnZovDMEstab");
    }
    /// What it raised, or what it said last.
    QString Importar(std::deque<QString> ditas, const std::vector<std::pair<QString, QString>> &trocas = {})
    {
        // The global constant needs its scope here, because the inherited method Arquivo() hides
        // it.
        QString texto = ::Arquivo;
        // Each swap changes every occurrence, in order. "Ruc>" thus renames the opening and the
        // closing tag together and the XML stays well formed.
        for (const auto &[antigo, novo] : trocas)
            texto.replace(antigo, novo);
        QFile arquivo(Arquivo() + ".xml");
        EXPECT_TRUE(arquivo.open(QIODevice::WriteOnly));
        // The bytes must agree with the ISO-8859-1 that the XML declares.
        arquivo.write(texto.toLatin1());
        arquivo.close();
        // The file name is the answer to the first dialog, ahead of those the test gives.
        ditas.push_front(arquivo.fileName());
        respostas.Fila = ditas;
        try {
            dm->Form()->FindAction("actCadastrarAtualizarDadosREGIN")->Execute();
        } catch (const Exception &erro) {
            return erro.Message();
        }
        return respostas.Perguntas.last();
    }
};

}

TEST_F(Regin, AFileBringsItsCompanyAndActivityAndLaterItsChanges)
{
    // What was typed before the import must not reach any row, as the list below shows.
    Preencher({{"NOMEESTAB", "Digitado"}});
    ASSERT_EQ(Importar({"Sim", "Sim", Data}), "Estabelecimento \"São João Ltda\" criado com sucessso.");
    EXPECT_EQ(Linhas("select CODIGOEMPRESA, CODIGOESTAB, NOMEESTAB from ESTAB order by 1"), "1,1,Aurora; 2,1,São João Ltda");
    EXPECT_EQ(
        Linhas(
            "select APELIDOESTAB, INSCRFEDERAL, CEPENDERESTAB, CODIGOATIVFEDERAL, DESCRATIVFEDESTAB, CAPITALSOCIAL, DATAALTERENDER, DATAREGIST "
            "from ESTAB where CODIGOEMPRESA = 2"),
        "Matriz,11.444.777/0001-61,01.310-100,0111-3/01,Grãos,5000000000.5,20/01/2024,15/01/2024");

    // The number becomes 11444777001214: the same root, so the same company 2, with branch 0012.
    // The description is encoded once this time and must come out the same.
    EXPECT_EQ(Importar({"Sim", Data}, {{"000161", "001214"}, {"111301", "111302"}, {"GrÃ£os", "Grãos"}, {"São João", "SÃO JOÃO"}}),
              QString("Estabelecimento \"SÃO JOÃO Ltda\" criado com sucessso."));
    EXPECT_TRUE(respostas.Perguntas.join('|').contains("deseja cadastrar o mesmo na empresa 2 - São João Ltda?"));
    // Read as company 2, establishment 2, "Filial 12" and "Grãos".
    EXPECT_EQ(Texto("CODIGOEMPRESA") + Texto("CODIGOESTAB") + Texto("APELIDOESTAB") + Texto("DESCRATIVFEDESTAB"), "22Filial 12Grãos");

    dm = ExigirDMNovo<TnDMClientDataSet>("TnZovDMEstab"); // the page of another company
    dm->Filtrar = "t_t.CODIGOEMPRESA = 1";
    dm->nClientDataSetOpen();
    dm->CriarForm();
    // The form shows company 1, yet the number in the file leads to company 2. The new street is
    // taken, while the start of activity already recorded, 01/02/2024, is kept.
    EXPECT_EQ(Importar({Data}, {{"Sete", "Oito"}, {"20240201", "20200101"}}), "Estabelecimento \"São João Ltda\" atualizado com sucesso.");
    EXPECT_EQ(Linhas("select ENDERECOESTAB, DATAINICIOATIV from ESTAB where CODIGOEMPRESA = 2 order by CODIGOESTAB"),
              "Oito,01/02/2024; Sete,01/02/2024");
}

TEST_F(Regin, WhatGoesWrongIsSaidAndANewCompanyStays)
{
    const QString erro = "Erro ao inserir/Atualizar estabelecimento: ";
    EXPECT_EQ(Importar({}, {{"Ruc>", "Outro>"}}), "Arquivo mal formatado ou com formato inválido!");
    EXPECT_TRUE(Importar({}, {{"</RUC_COMP>", ""}}).startsWith("O arquivo não é um XML"));
    EXPECT_EQ(Importar({"Não"}), "Importação cancelada pelo usuário.");
    EXPECT_EQ(Importar({"Sim", "Não"}), "Importação cancelada pelo usuário.");
    EXPECT_EQ(Importar({"Sim"}, {{">RUA<", "><"}}), erro + "O campo \"Tipo Logradouro\" deve ser informado!");
    // 31 February can't become a date.
    EXPECT_TRUE(Importar({"Sim"}, {{"20240201", "20240231"}}).startsWith(erro));

    CriarMunicipio(2, "São Paulo", "SP");
    const std::vector<std::pair<QString, QString>> paulista{{">SC<", ">SP<"}};
    // The code 80470 was given to the first municipality alone, and a file for SP must not take it
    // from there.
    EXPECT_EQ(Importar({"Sim"}, paulista), erro + "Munícipio não encontrado.\r\nCódigo: 80470\r\nCep: 1310100");
    EXPECT_EQ(dm->nClientDataSet.State(), dsInsert);
    // Three imports have failed after the first "Sim", but one company was added at most, and no
    // establishment.
    EXPECT_EQ(Linhas("select count(*) from EMPRESA union all select count(*) from ESTAB"), "2; 1");
    // The postal code is the second way to a municipality: 01.310-100 of the file finds
    // 01.310-000.
    Executar("update MUNICIPIO set CEPMUNIC = '01.310-000'");
    Importar({"Sim", Data}, paulista);
    EXPECT_EQ(Linhas("select CODIGOMUNIC from ESTAB where CODIGOEMPRESA = 2"), "2");
}
