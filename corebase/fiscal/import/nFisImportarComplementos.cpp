// The writers of records that only need their place.
#include "nFisDPImportarLctoFis_U.h"
#include "nFisImportarLinha.h"
#include "nUtil.h"

namespace nFisDPImportarLctoFis_U {

using TnValores = std::initializer_list<std::pair<const char *, Variant>>;

/// A row that belongs to no document.
template <class Registro> static void IncluirAvulso(TnClientDataSet &dados, const Registro &registro, TnValores outros = {})
{
    // The record's columns go in first and the fixed ones after them. An F100 row, for example,
    // takes its amounts from the record, then CODIGOEMPRESA and CODIGOESTAB from the importer.
    // Post comes last, once the row is complete.
    TnLinhaImportada linha(dados);
    linha.Copiar(registro);
    linha.Gravar(outros);
    linha.Post();
}

// Vincular ties the row to the current document of that side before the record's columns are
// copied, and outros follows. That order lets C111, C114 and C116 put in the key their own record
// names. The body has to be visible where the template is instantiated, so the macros that use it
// stay below it in the same source file.
template <class Registro>
void TnFisDPImportarLctoFis::Incluir(const TnLado &lado, TnClientDataSet &dados, const Registro &registro, TnValores outros)
{
    TnLinhaImportada linha(dados);
    Vincular(linha, lado);
    linha.Copiar(registro);
    linha.Gravar(outros);
    linha.Post();
}

// clang-format off
#define N_AVULSO(nome, Registro, dados, ...) \
    void TnFisDPImportarLctoFis::nome(const Registro &r) { IncluirAvulso(dados, r, {__VA_ARGS__}); }
// The trailing arguments are pasted into the member function's body, so r, DataLctoReducaoZ and
// the like are read at each call. The preprocessor splits {"CHAVELCTOFISENT", r.CHAVELCTOFIS} at
// its comma, and __VA_ARGS__ joins it again. With no trailing arguments the list is just {}.
#define N_PARTE(nome, Registro, lado, dados, ...) \
    void TnFisDPImportarLctoFis::nome(const Registro &r) { Incluir(lado, dados, r, {__VA_ARGS__}); }

// The writer, its record, its dataset, and the columns that the record's own table doesn't fill.
N_AVULSO(ProcessarImpressoraFiscal, TnInsImpressoraFiscal, cdsImpressoraFiscal)
N_AVULSO(ProcessarUnidadeImobiliaria, TnInsUnidadeImobiliaria, cdsUnidadeImobiliaria)
N_AVULSO(ProcessarUnidadeImobVendida, TnInsUnidadeImobVendida, cdsUnidadeImobVendida, {"CONSIDERAPROPORC", "1"}, {"APURAECF", "0"})
N_AVULSO(ProcessarUnidadeImobCustoInc, TnInsUnidadeImobCustoInc, cdsUnidadeImobCustoInc)
N_AVULSO(ProcessarUnidadeImobCustoOrc, TnInsUnidadeImobCustoOrc, cdsUnidadeImobCustoOrc)
N_AVULSO(ProcessarLucroPresIncorpImobRet, TnInsLucroPresIncorpImobRet, cdsLucroPresIncorpImobRet,
         {"CODIGOIMPOSTO", 4095}, {"VARIACAOIMPOSTO", 1})
N_AVULSO(ProcessarEFDF100DemaisDoc, TnInsEFDF100DemaisDoc, cdsEFDF100DemaisDoc,
         {"CODIGOEMPRESA", CodigoEmpresa}, {"CODIGOESTAB", CodigoEstab})

N_PARTE(ProcessarLctoFisSaiCompl, TnInsLctoFisComplementar, saidas, cdsLctoFisSaiCompl)
N_PARTE(ProcessarLctoFisEntDifal, TnInsLctoFisDifal, entradas, cdsLctoFisEntDIFAL)
N_PARTE(ProcessarLctoFisSaiDifal, TnInsLctoFisDifal, saidas, cdsLctoFisSaiDIFAL)
N_PARTE(ProcessarLctoFisEntProdutoProdep, TnInsProdutoProdep, entradas, cdsLctoFisEntProdutoProdep)
N_PARTE(ProcessarLctoFisSaiProdutoProdep, TnInsProdutoProdep, saidas, cdsLctoFisSaiProdutoProdep)
N_PARTE(ProcessarSpedFisEntC111, TnInsLctoFisSPEDC111, entradas, cdsLctoFisEntSPEDC111, {"CHAVELCTOFISENT", r.CHAVELCTOFIS})
N_PARTE(ProcessarSpedFisSaiC111, TnInsLctoFisSPEDC111, saidas, cdsLctoFisSaiSPEDC111, {"CHAVELCTOFISSAI", r.CHAVELCTOFIS})
N_PARTE(ProcessarSpedFisEntC114, TnInsLctoFisSPEDC114, entradas, cdsLctoFisEntSPEDC114, {"CHAVELCTOFISENT", r.CHAVELCTOFIS})
N_PARTE(ProcessarSpedFisSaiC114, TnInsLctoFisSPEDC114, saidas, cdsLctoFisSaiSPEDC114, {"CHAVELCTOFISSAI", r.CHAVELCTOFIS})
N_PARTE(ProcessarSpedFisEntC116, TnInsLctoFisSPEDC116, entradas, cdsLctoFisENTSPEDC116, {"CHAVELCTOFISENT", r.ChaveLctoFis})
N_PARTE(ProcessarSpedFisSaiC116, TnInsLctoFisSPEDC116, saidas, cdsLctoFisSAISPEDC116, {"CHAVELCTOFISSAI", r.ChaveLctoFis})
N_PARTE(ProcessarSpedFisEntC120, TnInsLctoFisEntSPEDC120, entradas, cdsLctoFisEntSPEDC120)
N_PARTE(ProcessarSpedFisSaiC160, TnInsLctoFisSaiSPEDC160, saidas, cdsLctoFisSaiSPEDC160)
N_PARTE(ProcessarSpedFisEntProdC173, TnInsLctoFisProdSPEDC173, entradas, cdsLctoFisEntProdSPEDC173)
N_PARTE(ProcessarSpedFisSaiProdC173, TnInsLctoFisProdSPEDC173, saidas, cdsLctoFisSaiProdSPEDC173)
N_PARTE(ProcessarLctoFisSaiConFrete, TnInsLctoFisSaiConFrete, saidas, cdsLctoFisSaiConFrete)
N_PARTE(ProcessarLctoFisSaiDetPessoaCupom, TnInsLctoFisSaiDetPessoaCupom, saidas, cdsLctoFisSaiDetPessoaCupom)
N_PARTE(ProcessarLctoFisSaiValorISS, TnInsLctoFisValorISS, saidas, cdsLctoFisSaiValorISS)
N_PARTE(ProcessarFisSaiECF, TnInsLctoFisSaiECF, saidas, cdsLctoFisSaiECF)
N_PARTE(ProcessarFisSaiECFICMS, TnInsLctoFisSaiECFICMS, saidas, cdsLctoFisSaiECFICMS, {"DATALCTOFIS", DataLctoReducaoZ})
N_PARTE(ProcessarFisSaiECFISSQN, TnInsLctoFisSaiECFISSQN, saidas, cdsLctoFisSaiECFISSQN, {"DATALCTOFIS", DataLctoReducaoZ})
N_PARTE(ProcessarLctoFisEntAnexoRS, TnInsLctoFisEntAnexoRS, entradas, cdsLctoFisEntAnexoRS,
        {"DATALCTOFIS", DataLctoFisSaiEnt ? DataLctoFisSaiEnt : DataLctoFis})

void TnFisDPImportarLctoFis::ProcessarSpedFisEntC113(const TnInsLctoFisSPEDC113 &r) { ProcessarC113(entradas, cdsLctoFisEntSPEDC113, r); }
// C113 can't go through N_PARTE: its row needs a direction before the copy and a check of the
// reference keys after it.
void TnFisDPImportarLctoFis::ProcessarSpedFisSaiC113(const TnInsLctoFisSPEDC113 &r) { ProcessarC113(saidas, cdsLctoFisSaiSPEDC113, r); }
// clang-format on

void TnFisDPImportarLctoFis::ProcessarC113(const TnLado &lado, TnClientDataSet &dados, const TnInsLctoFisSPEDC113 &referencia)
{
    TnLinhaImportada linha(dados);
    Vincular(linha, lado);
    // The direction is that of the referenced document, not of lado. An exit that refers to an
    // entry has IndOper "0" and gets tmEntrada, yet keeps the exit's key and sequence columns. It
    // is set before Copiar because the record marks its reference fields DeEntrada or DeSaida. Any
    // other IndOper, even an empty one, counts as an exit.
    linha.Movimento = referencia.IndOper == "0" ? tmEntrada : tmSaida;
    linha.Copiar(referencia);
    // The key comes from the record, so the row can belong to a document other than the current
    // one. It has to come after Vincular to have the last word.
    linha[lado.CampoChave] = referencia.ChaveLctoFis;
    // The side is part of the column's name: a Sufixo of "SAI" gives SEQSAISPEDC113. That is why
    // Seq is left out of the record's own copy.
    linha["SEQ" + lado.Sufixo + "SPEDC113"] = referencia.Seq;
    // A document that isn't in the books is described without a key.
    for (const char *chave : {"CHAVELCTOFISENTREF", "CHAVELCTOFISSAIREF"})
        if (linha[chave].AsInteger() == 0)
            linha[chave].Clear();
    linha.Post();
}

void TnFisDPImportarLctoFis::ProcessarLctoFisSaiAnexoRS(const TnInsLctoFisSaiAnexoRS &anexo)
{
    // Looks for a row with these five values first, so a document that hands over the same annex
    // and CFOP again meets its earlier row. The other writers here open their rows without a key.
    TnLinhaImportada linha(cdsLctoFisSaiAnexoRS, "CODIGOEMPRESA;CHAVELCTOFISSAI;TIPOANEXO;CODIGOANEXO;CODIGOCFOP",
                           {CodigoEmpresa, ChaveLctoFisSai, anexo.TipoAnexo, anexo.CodigoAnexo, anexo.CodigoCFOP});
    Vincular(linha, saidas);
    // Only a new row takes this date, and only when it is set; otherwise the date stays as
    // Vincular left it.
    if (linha.Nova && DataLctoFisSaiEnt)
        linha["DATALCTOFIS"] = DataLctoFisSaiEnt;
    linha.Copiar(anexo);
    linha.Post();
}

// Duplicates and their instalments share this padding so that their numbers match as text: "123"
// becomes 22 blanks and "123" in both tables.
static QString NumeroDaDuplicata(const QString &numero) { return PreencherEsquerda(numero, 25, u' '); }

void TnFisDPImportarLctoFis::ProcessarDuplicata(const TnLado &lado, const TnInsDuplicata &duplicata)
{
    TnLinhaImportada linha(lado.Duplicatas);
    Vincular(linha, lado);
    linha.Copiar(duplicata);
    linha["CHAVEDUPLICATA" + lado.Sufixo] = duplicata.ChaveDuplicata;
    linha["NUMERODUPLICATA" + lado.Sufixo] = NumeroDaDuplicata(duplicata.NumeroDuplicata);
    linha.Gravar("SERIEDUPLICATA" + lado.Sufixo, duplicata.SerieDuplicata);
    // The person is that of the document being imported, so CodigoPessoaLctoFis must already be
    // set when its duplicates arrive.
    linha["CODIGOPESSOA"] = CodigoPessoaLctoFis;
    linha.Carimbar();
    linha.Post();
}

void TnFisDPImportarLctoFis::ProcessarParcela(const TnLado &lado, const TnInsDuplicataParcela &parcela)
{
    // There is no Vincular here: an instalment hangs on its duplicate by key and number.
    // Cancellation, company and establishment therefore have to be set by hand.
    TnLinhaImportada linha(lado.Parcelas);
    linha.Cancelada = NotaCanc;
    linha.Copiar(parcela);
    linha["CHAVEDUPLICATA" + lado.Sufixo] = parcela.ChaveDuplicata;
    linha["NUMERODUPLICATA" + lado.Sufixo] = NumeroDaDuplicata(parcela.NumeroDuplicata);
    // The instalment's number is stored as text filled to three places, so 2 sorts before 10.
    // DATAHORALCTOFIS is the moment of the import; the document's date comes from the record.
    linha.Gravar({{"CODIGOEMPRESA", CodigoEmpresa},
                  {"CODIGOESTAB", CodigoEstab},
                  {"NUMEROPARCELA", PreencherEsquerda(QString::number(parcela.NumeroParcela), 3)},
                  {"SITUACAO", 1},
                  {"DATAHORALCTOFIS", Now()}});
    // Entries need the person, exits the gross value. VALORBRUTO is read back from the row, so
    // this must follow Copiar: an instalment of 150 on an exit gets 150 in both columns.
    if (lado.Movimento == tmEntrada)
        linha["CODIGOPESSOA"] = CodigoPessoaLctoFis;
    else
        linha["VALORBRUTO"] = linha["VALORPARCELA"];
    linha.Post();
}

}
