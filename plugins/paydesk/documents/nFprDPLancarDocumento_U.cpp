/*
 * Enters a document to pay or receive in two steps. Propor splits the value into instalments in an
 * editable grid; Gravar checks what the person left there, asks about a likely duplicate, and
 * stores header and titles in one transaction. The header goes first, because each title carries
 * its number.
 */
#include "nCodigoOuNulo.h"
#include "nDPRevisao_U.h"
#include "nDateUtil.h"
#include "nDialogos.h"
#include "nFprEntidadeTitulo.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "zIriSFuncoes_U.h"

using namespace nFprEntidadeTitulo;
using namespace nFprTipos;

namespace nFprDPLancarDocumento_U {

/// Proposes equal instalments, whose days and values the person may change, and stores them with their document.
class TnFprDPLancarDocumento : public nDPRevisao_U::TnDPRevisao {
public:
    TnFprDPLancarDocumento() : TnDPRevisao("Parcelas") {}

protected:
    void DataModuleCreate() override
    {
        TnDPRevisao::DataModuleCreate();
        // The person may correct the proposal, which is why Gravar checks the values again.
        nDBGrid.ReadOnly = false;
        Param("pData") = PegarDataServidor(true);
    }

    bool Propor() override
    {
        zIriSFuncoes_U::ValidarContaAnalitica(Param("pCodigoConta").AsInteger());
        const TDateTime primeiro = Param("pVencimento").AsDate();
        const int dias = int(Param("pDias").AsInteger());
        // Each date is counted from the first one, not from the one before. From 10 January, 30
        // days give 9 February and, in a year of 365 days, 11 March; with 0 days the steps are
        // months, giving 10 February and 10 March.
        for (int i = 0; const double valor : DivisaoMonetaria(Param("pValor").AsFloat(), int(Param("pParcelas").AsInteger()))) {
            nClientDataSet.AppendRecord({i + 1, dias > 0 ? primeiro + i * dias : IncMonth(primeiro, i), valor});
            ++i;
        }
        return true;
    }

    void Gravar() override
    {
        // Posts a row still being edited, or the sums below would miss its new value.
        nClientDataSet.CheckBrowseMode();
        const double soma = nClientDataSet.Agregar("SUM(VALOR)").AsFloat();
        if (RoundValor(soma - Param("pValor").AsFloat()) != 0)
            throw Exception(QString("As parcelas somam %1, e não o valor do documento.").arg(Dinheiro(soma)));
        // The sum alone would let 150 and -50 pass for a document of 100.
        if (nClientDataSet.Agregar("MIN(VALOR)").AsFloat() <= 0)
            throw Exception("Toda parcela deve ter um valor acima de zero.");

        TnListaTitulos lista;
        lista.TipoDocumento = TTipoTitulo(Param("pTipo").AsInteger());
        lista.CodigoEscrit = Escritorio();
        lista.CodigoPessoaFin = Param("pCodigoPessoaFin").AsInteger();
        lista.GerarNotaPromissoria = Param("pPromissoria").AsBoolean();
        lista.ConfigBoleto = lista.GerarNotaPromissoria ? 0 : Param("pConfigBoleto").AsInteger();
        // Asked before the transaction begins, so that none stays open while the person thinks.
        ConfirmarRepetido(lista);
        TnTransacao transacao;
        lista.Cabecalho = GravarCabecalho(lista);
        nClientDataSet.ForEach([&] { AddTitulo(lista); });
        lista.SalvarTitulos();
        // SalvarTitulos reports failure as text; throwing before the commit keeps the header from
        // being stored without its titles.
        if (!lista.Mensagem.isEmpty())
            throw Exception(lista.Mensagem);
        transacao.Commit();
        Descartar();
        AtualizarDM(lista.TipoDocumento == ttReceber ? "TnFprDMFprContaReceberCab" : "TnFprDMFprContaPagarCab");
        Msg(ntMsgConfirmacao, QString("Documento nº %1 gravado.").arg(lista.Cabecalho));
    }

private:
    /// A bill that is typed twice is paid twice.
    void ConfirmarRepetido(const TnListaTitulos &lista) const
    {
        const QString palavra = lista.TipoDocumento == ttReceber ? "RECEBER" : "PAGAR";
        const bool comNota = Param("pNumeroNF").AsInteger() > 0;
        // The values must follow the order of the parameters in the condition below: office,
        // person, then either the note or value and due date. Without a note number, only
        // documents that have none either are compared.
        VariantList valores{lista.CodigoEscrit, lista.CodigoPessoaFin};
        if (comNota)
            valores.push_back(PegarValor("pNumeroNF"));
        else
            valores.insert(valores.end(), {PegarValor("pValor"), PegarValor("pVencimento")});
        // Tables and keys use the whole word, but value and date columns only its first three
        // letters: FPRCONTARECEBERCAB has VALORRECCAB.
        const Variant outro = PegarValorCampo(
            QString("FPRCONTA%1CAB").arg(palavra), QString("CODIGO%1CAB").arg(palavra),
            "CODIGOESCRIT = :ESCRIT and CODIGOPESSOAFIN = :PESSOA and "
                + (comNota ? QString("NUMERONF = :NOTA")
                           : QString("NUMERONF is null and VALOR%1CAB = :VALOR and DATAVENCTO%1CAB = :VENCIMENTO").arg(palavra.left(3))),
            valores);
        // The second text has an empty %1 at its end, so that both take the same two arguments and
        // %2 is the document in each.
        if (!outro.IsNull()
            && nMessageDlg(QString(comNota ? "A nota %1 desta pessoa já está no documento nº %2. Lançar outra vez?"
                                           : "O documento nº %2 é da mesma pessoa, com o mesmo valor e vencimento. Lançar outro?%1")
                               .arg(comNota ? PegarValor("pNumeroNF").AsString() : QString(), outro.AsString()),
                           mtConfirmation, {"Sim", "Não"}, 1)
                != 0)
            Abort();
    }

    int64_t GravarCabecalho(const TnListaTitulos &lista) const
    {
        constexpr int OutroDocumento = 99;
        const bool recebe = lista.TipoDocumento == ttReceber;
        const QString palavra = recebe ? "RECEBER" : "PAGAR", tabela = "FPRCONTA" + palavra + "CAB", chave = "CODIGO" + palavra + "CAB";
        const int64_t dias = Param("pDias").AsInteger();
        QString colunas = chave
            + QString(
                  ", CODIGOESCRIT, CODIGOPESSOAFIN, DATALANCAMENTO%1CAB, DATAENTRADA%1CAB, NUMERONF, TIPODOCCAB, DESCRTIPODOCCAB, "
                  "PARCELASCAB, VALOR%1CAB, DATAVENCTO%1CAB, DIASVENCTOCAB, TIPOVENCTOCAB, CODIGOCONTA, CODIGOHISTCTB, HISTORICOCAIXACAB, ORIGEM%1")
                  .arg(palavra.left(3));
        // The order is that of the columns above, so a new column needs its value at the same
        // place. The 0 in front only holds the place of the key.
        VariantList valores{0,
                            lista.CodigoEscrit,
                            lista.CodigoPessoaFin,
                            PegarValor("pData"),
                            PegarValor("pData"),
                            PegarValor("pNumeroNF"),
                            OutroDocumento,
                            PegarValor("pDescricao"),
                            nClientDataSet.RecordCount(),
                            PegarValor("pValor"),
                            PegarValor("pVencimento"),
                            dias,
                            dias > 0 ? tdDataVariavel : tdDataFixa,
                            PegarValor("pCodigoConta"),
                            PegarValor("pCodigoHist"),
                            PegarValor("pComplemento"),
                            ogLancamento};
        // The boleto setting is a column of receivables alone, so name and value are added
        // together at the end of both lists.
        if (recebe) {
            colunas += ", CODIGOEMPRESACFGBOLETO";
            valores.push_back(CodigoOuNulo(lista.ConfigBoleto));
        }
        // The code is known only inside the callback, which puts it in the first place and inserts
        // the row; the same code is returned as the document's number.
        return IncluirComProximoCodigo(tabela, chave, "CODIGOESCRIT = :ESCRIT", {lista.CodigoEscrit}, [&](int64_t codigo) {
            valores[0] = codigo;
            InsertRegistro(tabela, colunas, valores);
        });
    }

    void AddTitulo(TnListaTitulos &lista) const
    {
        TnTitulosFinanceiro &titulo = lista.AddTitulo();
        titulo.CodigoEscrit = lista.CodigoEscrit;
        titulo.Cabecalho = lista.Cabecalho;
        // The new title is already in the list, so its size numbers them 1, 2, 3 in the order of
        // the grid.
        titulo.CodigoTitulo = titulo.Parcela = int(lista.ListaTitulos.size());
        titulo.CodigoPessoaFin = lista.CodigoPessoaFin;
        titulo.CodigoConta = Param("pCodigoConta").AsInteger();
        titulo.Documento = Param(Param("pNumeroNF").AsInteger() > 0 ? "pNumeroNF" : "pDescricao").AsString();
        titulo.Historico = Param("pComplemento").AsString();
        titulo.DataLcto = Param("pData").AsDate();
        titulo.DataVencto = nClientDataSet["DATAVENCIMENTO"].AsDateTime();
        // Nothing is paid yet, so the balance and the nominal value start equal to the instalment.
        titulo.Valor = titulo.Saldo = titulo.Nominal = nClientDataSet["VALOR"].AsFloat();
    }
};
N_CLASSE(TnFprDPLancarDocumento);

}
