/*
 * Formats and shortens CFOP codes and classifies them against the lists of nFisSConsts. The
 * classifying functions first reduce a code to its four digits through ExtrairCFOP, so 5102001 is
 * judged as 5102.
 */
#include "nFisSfuncoesCFOP_U.h"
#include "nConsta.h"
#include "nFisSConstsCFOP.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilDB.h"

using namespace nFisSConsts;

namespace nFisSfuncoes_U {
namespace {

int64_t QuatroDigitos(int64_t cfop) { return ExtrairCFOP(QString::number(cfop)); }

}

QString FormatarCFOP(const QString &codigo)
{
    const QString texto = QString(codigo).remove('.');
    // Three or six digits mean an old code, alone or with a complement: "511001" splits into 511
    // and 001 and gives "0.511.001".
    const int tamanho = texto.size() == 3 || texto.size() == 6 ? 3 : 4;
    QString formatado = PreencherEsquerda(QString::number(texto.left(tamanho).toInt()), 4).insert(1, '.');
    // A code without a complement leaves an empty text here, which doesn't convert, so nothing is
    // appended.
    if (int64_t complemento; TryStrToInt(texto.mid(tamanho), complemento) && complemento >= 0)
        formatado += "." + PreencherEsquerda(QString::number(complemento), 3);
    return formatado;
}

int64_t ExtrairCFOP(const QString &codigo) { return QString(codigo).remove('.').left(4).toInt(); }

void AjustarCFOPcom7para4(TnClientDataSet &cfops)
{
    TField &codigo = cfops["CODIGOCFOP"], &descricao = cfops["DESCRCFOP"];
    // The missing codes are gathered before a row is added, so that the walk doesn't run over a
    // list that is growing. try_emplace keeps the first description met for each code.
    std::map<int64_t, QString> acima;
    cfops.ForEach([&] {
        if (codigo.AsString().size() == 7)
            acima.try_emplace(ExtrairCFOP(codigo.AsString()), descricao.AsString());
    });
    for (const auto &[cfop, texto] : acima)
        if (!cfops.Locate("CODIGOCFOP", cfop)) {
            TnEdicao edicao(cfops, TnEdicao::Nova);
            codigo = cfop;
            descricao = texto;
            edicao.Post();
        }
}

bool EhCFOPExportacao(int64_t cfop) { return Consta(LstCFOPExportacao, QuatroDigitos(cfop)); }
bool EhCFOPDevolucao(int64_t cfop) { return Consta(LstCFOPDevolucao, QuatroDigitos(cfop)); }
bool EhCFOPDevolucaoComprasVendas(int64_t cfop) { return Consta(LstCFOPDevolucaoComprasVendas, QuatroDigitos(cfop)); }
bool EhCFOPZonaFranca(int64_t cfop) { return Consta(LstCFOPZonaFranca, QuatroDigitos(cfop)); }

bool DeveInserirAtivoImobilizado(int64_t operacao, const QString &cfop)
{
    return Consta(LstCFOPDifAliqAtivoImob, ExtrairCFOP(cfop)) && Consta(LstOperacaoCFOPAtivoImobilizado, operacao);
}

}
