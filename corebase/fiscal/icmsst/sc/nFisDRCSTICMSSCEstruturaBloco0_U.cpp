/*
 * Describes the records of block 0 as data and builds them from it. One table gives each record
 * type its fields in line order, DeclararCampos walks it to create them on a record, and the
 * factory turns a four-digit name into the class whose type number selects the table entry. A new
 * record therefore needs an entry in the table, an alias in the header and a line in the factory.
 */
#include "nFisDRCSTICMSSCEstruturaBloco0_U.h"
#include "nExcecoes.h"
#include <map>

namespace nFisDRCSTICMSSCEstruturaBloco0_U {

namespace {

enum TnEspecie { Texto, Numero, DataHora, Data, Decimal };
struct TnCampo {
    const char *Nome;
    TnEspecie Especie;
    // Handed on as the field's size. For a Decimal it comes with six decimals, which
    // DeclararCampos sets and the table can't change.
    int Largura;
};

// clang-format off
const std::map<int, std::vector<TnCampo>> Leiautes = {
    {0, {{"COD_VER", Numero, 3}, {"COD_FIN", Numero, 1}, {"DT_INI", DataHora, 19}, {"DT_FIN", DataHora, 19}, {"NOME", Texto, 100},
         {"CNPJ", Texto, 14}, {"CPF", Texto, 11}, {"UF", Texto, 2}, {"IE", Texto, 14}, {"COD_MUN", Numero, 3}, {"IM", Texto, 30},
         {"SUFRAMA", Texto, 9}, {"IND_PERFIL", Texto, 1}, {"IND_ATIV", Numero, 1}}},
    {1, {{"IND_MOV", Numero, 1}}},
    {5, {{"FANTASIA", Texto, 60}, {"CEP", Numero, 8}, {"END", Texto, 60}, {"NUM", Texto, 10}, {"COMPL", Texto, 60}, {"BAIRRO", Texto, 60},
         {"FONE", Texto, 11}, {"FAX", Texto, 11}, {"EMAIL", Texto, 60}}},
    {100, {{"NOME ", Texto, 100}, {"CPF ", Texto, 11}, {"CRC ", Texto, 15}, {"CNPJ ", Texto, 14}, {"CEP", Numero, 8}, {"END", Texto, 60},
         {"NUM", Texto, 10}, {"COMPL", Texto, 60}, {"BAIRRO", Texto, 60}, {"FONE", Texto, 11}, {"FAX", Texto, 11}, {"EMAIL", Texto, 60},
         {"COD_MUN", Numero, 7}}},
    {150, {{"COD_PART", Texto, 4}, {"NOME", Texto, 100}, {"COD_PAIS", Numero, 4}, {"CNPJ", Texto, 14}, {"CPF", Texto, 11},
         {"IE", Texto, 25}, {"COD_MUN", Numero, 7}, {"SUFRAMA", Texto, 9}, {"END", Texto, 60}, {"NUM", Texto, 10}, {"COMPL", Texto, 50},
         {"BAIRRO", Texto, 60}}},
    {190, {{"UNID ", Texto, 6}, {"DESCR", Texto, 80}}},
    {200, {{"COD_ITEM", Texto, 60}, {"DESCR_ITEM", Texto, 120}, {"COD_BARRA", Texto, 20}, {"COD_ANT_ITEM", Texto, 60},
         {"UNID_INV", Texto, 6}, {"TIPO_ITEM", Numero, 2}, {"COD_NCM", Texto, 8}, {"EX_IPI", Texto, 3}, {"COD_GEN", Numero, 2},
         {"COD_LST", Texto, 5}, {"ALIQ_ICMS", Texto, 6}, {"CEST", Texto, 10}}},
    {205, {{"DESCR_ANT_ITEM ", Texto, 120}, {"DT_INI", Texto, 8}, {"DT_FIM", Data, 8}, {"COD_ANT_ITEM", Texto, 60}}},
    {206, {{"COD_COMB", Texto, 20}}},
    {220, {{"UNID_CONV", Texto, 6}, {"FAT_CONV", Decimal, 15}}},
    {990, {{"QTD_LIN_0", Texto, 11}}},
};
// clang-format on

}

// Creation order is the order of the fields in the record, so moving an entry in the table moves
// the field. Type 990, for example, becomes Ini, REG, QTD_LIN_0, Fim. A type that the table lacks
// raises std::out_of_range from at().
void DeclararCampos(TRecord &registro, int tipo)
{
    registro.CreateFieldToString("Ini", 0);
    registro.CreateFieldToString("REG", 4);
    for (const auto &[nome, especie, largura] : Leiautes.at(tipo))
        switch (especie) {
        case Texto: registro.CreateFieldToString(nome, largura); break;
        case Numero: registro.CreateFieldToNumeric(nome, largura); break;
        case DataHora: registro.CreateFieldToDateTime(nome, "ddmmyyyy", largura); break;
        case Data: registro.CreateFieldToDate(nome, "ddmmyyyy", largura); break;
        case Decimal: registro.CreateFieldToCurrency(nome, largura, 6); break;
        }
    registro.CreateFieldToString("Fim", 0);
}

TnRecord &TnRecordBloco0::CriarRecord(TRecords &colecao, const QString &nome)
{
    // Built once, on the first call. The keys keep their leading zeros, unlike the numbers in
    // Leiautes: type 190 is found as "0190", and asking for "190" raises.
    static const std::map<QString, TnRecord &(*)(TRecords &, const QString &)> classes = {
        {"0000", TnRecord::Create<TRecordB0000>}, {"0001", TnRecord::Create<TRecordB0001>}, {"0005", TnRecord::Create<TRecordB0005>},
        {"0100", TnRecord::Create<TRecordB0100>}, {"0150", TnRecord::Create<TRecordB0150>}, {"0190", TnRecord::Create<TRecordB0190>},
        {"0200", TnRecord::Create<TRecordB0200>}, {"0205", TnRecord::Create<TRecordB0205>}, {"0206", TnRecord::Create<TRecordB0206>},
        {"0220", TnRecord::Create<TRecordB0220>}, {"0990", TnRecord::Create<TRecordB0990>},
    };
    const auto classe = classes.find(nome);
    if (classe == classes.end())
        throw Exception("Record " + nome + " inexistente para fabrica TnRecordBloco0");
    return classe->second(colecao, nome);
}

}
