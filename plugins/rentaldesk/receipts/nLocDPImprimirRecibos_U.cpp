/*
 * Prints the tenants' receipts of one month as a single report. Executar reads the receipts and
 * their lines with two queries that share one filter, walks through the receipts, narrows the
 * lines to the current one and hands both to TnFolha. One TnFolha serves the whole run and gathers
 * the pages in its report, which goes out once at the end. Its texts pass through Escrever, which
 * fills the parameters of a section's labels and prints the section as often as the text needs
 * lines.
 */
#include "nDateUtil.h"
#include "nDesenhoPagina.h"
#include "nImpressao.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilInclusao.h"
#include "nrwReport.h"
#include <QTextLayout>

namespace nLocDPImprimirRecibos_U {

namespace {

// Ends inside the where clause, because Executar appends the filter as further conditions. RECIBO
// is called R here and in the next query, since the same filter text goes to both.
constexpr char Recibos[] = R"(
    select R.*, I.NRENDERECO, I.COMPLEMENTO, V.ENDERECO1, V.ENDERECO2
    from RECIBO R
        left join IMOVEL I on I.CODIGOESCRIT = R.CODIGOESCRIT and I.CODIGOIMOVEL = R.CODIGOIMOVEL
        left join VENDERECO V on V.CODIGOENDERECO = I.CODIGOENDERECO
    where R.CODIGOESCRIT = :ESCRIT and R.DTREFERENCIA = :MES)";
// The condition on L also drops the receipts that the left join would keep without a line. VALOR
// carries its sign: an OPERACAO of -1 with 50.00 gives -50.00.
constexpr char LinhasDosInquilinos[] = R"(
    select L.CODIGORECIBO, L.SEQ, P.NOME, P.INSCFEDERAL, E.DSEVENTO, L.OBSERVACAO, L.OPERACAO * L.VLRLANC VALOR
    from RECIBO R
        left join RECIBOEVENTO L on L.CODIGOESCRIT = R.CODIGOESCRIT and L.CODIGORECIBO = R.CODIGORECIBO
        left join EVENTO E on E.CODIGOEVENTO = L.CODIGOEVENTO
        left join PESSOAFINANCEIRO P on P.CODIGOPESSOAFIN = L.CODIGOPESSOAFIN
    where R.CODIGOESCRIT = :ESCRIT and R.DTREFERENCIA = :MES and L.TIPOPESSOA = 2)";

/// The tenant's receipt, a page each: lines of a text on the left and a value on the right.
class TnFolha {
public:
    TnFolha()
    {
        // These three sections get a text label and a value label side by side; both widths and
        // both margins add up to Menor, so the value ends at the right margin. The fourth section,
        // espaco, has no labels and is printed only as a gap.
        for (const auto &[secao, tamanho] : {std::pair{titulo, 17}, {linha, 12}, {destaque, 12}}) {
            const int margem = int(TnPagina::Margem), valor = 170, texto = int(TnPagina::Menor) - 2 * margem - valor;
            for (TnrwLabel *label : {&report.AddLabel(secao, Nome("pTexto", secao), margem, 0, texto, tamanho + 6),
                                     &report.AddLabel(secao, Nome("pValor", secao), margem + texto, 0, valor, tamanho + 6)}) {
                // Left tells the two apart, as only the text label begins at the margin.
                label->Alinhamento = label->Left == margem ? Qt::AlignLeft : Qt::AlignRight;
                label->Tamanho = tamanho;
                label->Negrito = secao != linha;
            }
        }
    }

    void Imprimir(const TnClientDataSet &r, TnClientDataSet &linhas)
    {
        const auto valor = [](const TField &campo) { return Dinheiro(campo.AsFloat()); };
        Escrever(titulo, "Recibo de Aluguel", "Nº " + r["CODIGORECIBO"].AsString());
        Escrever(destaque, report.Relatorio.Emitente, "Competência " + FormatDateTime("mm/yyyy", r["DTREFERENCIA"].AsDateTime()));
        // Read from the current line, so the caller must pass a dataset that isn't empty, stands
        // on its first line and is limited to this receipt.
        Escrever(linha, "Inquilino: " + linhas["NOME"].AsString(), linhas["INSCFEDERAL"].AsString());
        Escrever(linha,
                 QString("Imóvel %1: %2, %3%4 - %5")
                     .arg(r["CODIGOIMOVEL"].AsString(), r["ENDERECO1"].AsString(), r["NRENDERECO"].AsString(),
                          TemDados(" ", r["COMPLEMENTO"].AsString()), r["ENDERECO2"].AsString()),
                 "Contrato " + r["CODIGOCONTRATO"].AsString());
        report.RepPrintSection(espaco);

        Escrever(destaque, "Lançamentos", "R$");
        linhas.ForEach([&] {
            Escrever(linha, linhas["DSEVENTO"].AsString() + TemDados(" - ", LimparString(linhas["OBSERVACAO"].AsString())),
                     valor(linhas["VALOR"]));
        });
        report.RepPrintSection(espaco);

        // Equal amounts mean that there is no bonus to offer, and the line is left out. The fine
        // further down is handled in the same way.
        if (r["VLRBONIFICADO"].AsFloat() != r["VLRALUGUEL"].AsFloat()) {
            // The due day itself has no bonus.
            const TDateTime ate = r["DTVENCBONIF"].AsDateTime();
            // With the due date on the 10th, a bonus date on the 10th too has one day taken off
            // and is printed as the 9th; a bonus date on the 5th stays as it is.
            Escrever(destaque,
                     "Total com bonificação, até " + FormatDateTime("dd/mm/yyyy", ate - int(ate == r["DTVENCIMENTO"].AsDateTime())),
                     valor(r["VLRBONIFICADO"]));
        }
        Escrever(destaque, "Total no vencimento, em " + r["DTVENCIMENTO"].AsString(), valor(r["VLRALUGUEL"]));
        if (r["VLRMULTA"].AsFloat() != r["VLRALUGUEL"].AsFloat()) {
            // … nor a fine.
            const TDateTime de = std::max(r["DTVENCMULT"].AsDateTime(), r["DTVENCIMENTO"].AsDateTime() + 1);
            // With the due date on the 10th, a fine date on the 10th or earlier is printed as the
            // 11th, and one on the 15th stays the 15th.
            Escrever(linha, "Total com multa, sem os juros, a partir de " + FormatDateTime("dd/mm/yyyy", de), valor(r["VLRMULTA"]));
        }
        report.RepPrintSection(espaco);
        report.RepPrintSection(espaco);
        Escrever(linha, "Recebemos R$ ______________ em ____/____/________", "_______________________");
        // Comes after the last line of this receipt, so that the next one starts on another page.
        report.SetCSLIsPageEnd(true);
    }

    TnRelatorio &Relatorio() { return report.Relatorio; }

private:
    // The constructor and Escrever both build the names here, which is how Escrever finds the
    // labels again by the section number.
    static QString Nome(const char *label, int secao) { return label + QString::number(secao); }
    /// A long text goes on in the next lines.
    void Escrever(int secao, const QString &texto, const QString &valor)
    {
        // Takes the size and weight from the label, since the breaks are right only for the font
        // that is printed. Needs a section that has labels, so espaco must not be passed.
        const TnrwLabel &lugar = report.LabelByName(Nome("pTexto", secao));
        QTextLayout linhas(texto, FonteRelatorio(lugar.Tamanho, lugar.Negrito));
        QTextOption opcoes;
        opcoes.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        linhas.setTextOption(opcoes);
        linhas.beginLayout();
        for (QTextLine parte = linhas.createLine(); parte.isValid(); parte = linhas.createLine()) {
            // The layout decides how much text fits only when the width is set, so this has to
            // come before textLength() is read.
            parte.setLineWidth(lugar.Width - 2);
            // Both parameters are filled before the section is printed. A text of three parts
            // prints the section three times, with the value beside the first part only; trimmed()
            // drops the space left at a break.
            report.GetParams().Param(Nome("pTexto", secao)) = texto.mid(parte.textStart(), parte.textLength()).trimmed();
            report.GetParams().Param(Nome("pValor", secao)) = parte.textStart() == 0 ? valor : QString();
            report.RepPrintSection(secao);
        }
        linhas.endLayout();
    }

    // Must stay declared ahead of the section numbers: members are initialised in the order of
    // declaration, and the numbers come from report.AddSection.
    TnrwReport report{"Recibos de Aluguel"};
    const int titulo = report.AddSection(36), linha = report.AddSection(20), destaque = report.AddSection(22),
              espaco = report.AddSection(20);
};

}

class TnLocDPImprimirRecibos : public TnDMPowerParam {
public:
    void Executar() override
    {
        TnDMPowerParam::Executar();
        // In the order of :ESCRIT and :MES. The queries compare DTREFERENCIA for equality, so any
        // day of the month is first turned into its first day.
        const VariantList doMes{Param("pCodigoEscrit").AsInteger(), StartOfTheMonth(Param("pReferencia").AsDate())};
        const QString filtro = FiltroInclusion("R.CODIGOIMOVEL", Param("pCodigoImovel").AsString())
            + FiltroInclusion("R.CODIGORECIBO", Param("pCodigoRecibo").AsString());
        const auto recibos = ExecutarSQL(Recibos + filtro + " order by R.CODIGORECIBO", doMes);
        // Reads the lines of all the receipts at once, in place of a query for each receipt in the
        // loop.
        const auto linhas = ExecutarSQL(LinhasDosInquilinos + filtro, doMes);
        // SetRange below is given a receipt number, so CODIGORECIBO has to lead the index; SEQ
        // keeps the lines in order within the receipt.
        linhas->SetIndexFieldNames("CODIGORECIBO;SEQ");
        TnFolha folha;
        Progresso().ConfigurarProgressoTotal(*recibos, "Montando os recibos...");
        recibos->ForEach([&] {
            linhas->SetRange({(*recibos)["CODIGORECIBO"].AsVariant()});
            linhas->First();
            // A receipt without tenant lines gets no page, as Imprimir would have no name to read.
            if (!linhas->IsEmpty())
                folha.Imprimir(*recibos, *linhas);
            Progresso().IncProgressoTotal();
        });
        Progresso().SetProgressoVisivel(0);
        // Covers both cases: no receipt was found, or those found had no tenant lines and were
        // passed over.
        if (folha.Relatorio().Paginas.empty())
            throw Exception("Não há recibos de inquilinos para estes parâmetros.");
        EmitirRelatorio(folha.Relatorio());
    }
};
N_CLASSE(TnLocDPImprimirRecibos);

}
