#pragma once
#include "nVariant.h"
#include <QStringList>

class QIODevice;
class TnClientDataSet;

// Files of fixed widths, and their names.
namespace nArqSFuncoes_U {

// Trimmed and filled up. The first two cut what is too long, and keep its left end.
QString FmtTexto(const QString &texto, int tamanho);
QString FmtNumero(const QString &digitos, int tamanho);
QString FmtNumeroBranco(const QString &texto, int tamanho);
/// So many whole digits, of which a sign takes the first, and then the decimals: -12.5 is "-001250" with 5 and 2. An amount that
/// has more raises.
QString FmtDecimal(double valor, int inteiros, int decimais);
/// Here the width is that of the whole field.
QString FmtDecimalBranco(double valor, int tamanho, int decimais);
/// "ddmmyyyy", or zeros for no date.
QString FmtData(TDateTime data);
/// "dd/mm/yyyy", or blanks.
QString FmtDataBranco(TDateTime data);

/// The current row from a field on. Each is as wide as its Size, also a number; for those with decimals DadoEscala and DadoPrecisao
/// of the definition hold over Size and DecimalCount. A number that would be cut to no width raises.
QString MontarReg(const TnClientDataSet &dados, int primeiroCampo = 0, bool brancoSeNulo = false, bool comBrancos = false);
/// A line for each row, in the Windows code page.
void CDStoArquivo(TnClientDataSet &dados, QIODevice &arquivo);
inline void AddLstFichas(const QStringList &fichas, QStringList &lista) { lista += fichas; }

/// Makes a file's name of a pattern such as "[NomeEmpresa]_[AnoMes]". Only letters without accents, digits, blanks, "-" and "_" are
/// left of it.
class TNomeArquivo {
public:
    TNomeArquivo() = default;
    TNomeArquivo(int64_t empresa, int64_t estab, TDateTime compet) : CodigoEmpresa(empresa), CodigoEstab(estab), Compet(compet) {}
    TNomeArquivo(int64_t empresa, TDateTime compet, QString tipoPeriodo)
        : CodigoEmpresa(empresa), CodigoEstab(1), Compet(compet), TipoPeriodo(std::move(tipoPeriodo))
    {}

    int64_t CodigoEmpresa = 0;
    int64_t CodigoEstab = 0; ///< 0: the company alone
    TDateTime Compet;
    QString CfgNome, TipoPeriodo;
    int64_t CodigoFuncContr = 0;

    QString MontarNomeArquivo();
    QString MontarNomeArquivo(const QString &cfgNome);

private:
    using TnTrocas = std::vector<std::pair<const char *, QString>>;
    void CarregarDados();
    TnTrocas DoPeriodo() const;

    int64_t empresaLida = 0;
    TnTrocas doEstab, doFuncionario, daEmpresa;
};

}
