#include "nArqSFuncoesRegistro_U.h"
#include "nDateUtil.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include "nUtilInscr.h"
#include <QIODevice>
#include <QRegularExpression>

namespace nArqSFuncoes_U {
namespace {

QString ComDecimais(double valor, int decimais) { return QString::number(RoundValor(valor, decimais) + 0.0, 'f', decimais); }

struct TnMedida {
    int Tamanho, Decimais;
};

TnMedida Medida(const TField &campo)
{
    if (campo.DataType != ftFloat && campo.DataType != ftFMTBcd)
        return {campo.Size, 0};
    constexpr int SemMedida = 32;
    const TnFieldDefinicao &definicao = campo.Definicao;
    if (definicao.DadoPrecisao == 0 && (definicao.DadoEscala == 0 || definicao.DadoEscala == SemMedida))
        return {campo.Size, campo.DecimalCount};
    return {definicao.DadoEscala ? definicao.DadoEscala : campo.Size, definicao.DadoPrecisao};
}

QString Formatar(const TField &campo, bool comBrancos)
{
    const auto [tamanho, decimais] = Medida(campo);
    // A query gives its numbers no width. Cut to none they would be lost, and the file would look whole.
    const bool numero = std::ranges::count(std::array{ftSmallint, ftInteger, ftLargeint, ftFloat, ftFMTBcd}, campo.DataType);
    if (numero && tamanho == 0 && !comBrancos)
        throw Exception(QString("O campo \"%1\" não tem tamanho no arquivo.").arg(campo.FieldName));
    switch (campo.DataType) {
    case ftSmallint:
    case ftInteger:
    case ftLargeint:
        if (!comBrancos && campo.AsInteger() < 0)
            return '-' + FmtNumero(campo.AsString().remove('-'), tamanho - 1);
        return (comBrancos ? FmtNumeroBranco : FmtNumero)(campo.AsString(), tamanho);
    case ftFloat:
    case ftFMTBcd:
        if (comBrancos)
            return FmtDecimalBranco(campo.AsFloat(), tamanho, decimais);
        return FmtDecimal(campo.AsFloat(), tamanho, decimais);
    case ftDate:
    case ftTimeStamp: return (comBrancos ? FmtDataBranco : FmtData)(campo.AsDateTime());
    default: return FmtTexto(campo.AsString(), tamanho);
    }
}

QString QuatroDigitos(const Variant &codigo) { return FormatFloat("0000", codigo.AsFloat()); }
QString Inscricao(const Variant &numero) { return FormatarInscricaoEstadual(LimparStrToInteger(numero.AsString())); }

}

QString FmtTexto(const QString &texto, int tamanho) { return PreencherDireita(Trim(texto), tamanho).left(tamanho); }
QString FmtNumero(const QString &digitos, int tamanho) { return PreencherEsquerda(Trim(digitos), tamanho).left(tamanho); }
QString FmtNumeroBranco(const QString &texto, int tamanho) { return PreencherEsquerda(Trim(texto), tamanho, ' '); }

QString FmtDecimal(double valor, int inteiros, int decimais)
{
    const QString numero = ComDecimais(std::abs(valor), decimais), inteiro = numero.section('.', 0, 0);
    const bool negativo = RoundValor(valor, decimais) < 0;
    // Cut, it would be another amount.
    if (inteiro != "0" && inteiro.size() + negativo > inteiros)
        throw Exception(QString("O valor %1 não cabe em %2 dígitos inteiros.").arg(ComDecimais(valor, decimais)).arg(inteiros));
    const QString preenchido = FmtNumero(inteiro, inteiros);
    return (negativo ? '-' + preenchido.mid(1) : preenchido) + numero.section('.', 1);
}

QString FmtDecimalBranco(double valor, int tamanho, int decimais)
{
    return FmtNumeroBranco(ComDecimais(valor, decimais).remove('.'), tamanho);
}
QString FmtData(TDateTime data) { return data ? FormatDateTime("ddmmyyyy", data) : "00000000"; }
QString FmtDataBranco(TDateTime data) { return data ? FormatDateTime("dd/mm/yyyy", data) : QString(10, ' '); }

QString MontarReg(const TnClientDataSet &dados, int primeiroCampo, bool brancoSeNulo, bool comBrancos)
{
    QString registro;
    for (int i = primeiroCampo; i < dados.FieldCount(); ++i) {
        QString texto = Formatar(dados.Fields(i), comBrancos);
        // As wide as a value would be, or the fields behind it would leave their columns.
        registro += brancoSeNulo && dados.Fields(i).IsNull() ? texto.fill(' ') : texto;
    }
    return registro;
}

void CDStoArquivo(TnClientDataSet &dados, QIODevice &arquivo)
{
    for (dados.First(); !dados.Eof(); dados.Next())
        if (const QByteArray linha = CodificarWin1252(MontarReg(dados)) + "\r\n"; arquivo.write(linha) != linha.size())
            throw Exception("O arquivo não pôde ser gravado: " + arquivo.errorString());
}

void TNomeArquivo::CarregarDados()
{
    if (std::exchange(empresaLida, CodigoEmpresa) != CodigoEmpresa)
        doEstab = doFuncionario = daEmpresa = {};
    if (CodigoEstab < 1)
        doEstab = {};
    if (CodigoFuncContr < 1)
        doFuncionario = {};
    if (CodigoEmpresa < 1)
        return;
    if (CodigoEstab >= 1) {
        const Variant linha = PegarValorCampo(
            "EMPRESA E join ESTAB F on F.CODIGOEMPRESA = E.CODIGOEMPRESA",
            "E.CODIGOEMPRESA, E.NOMEEMPRESA, F.INSCRFEDERAL, F.CODIGOESTAB, F.NOMEESTAB, F.APELIDOESTAB, F.INSCRESTAD, F.INSCRMUNIC",
            "F.CODIGOEMPRESA = :pCodigoEmpresa and F.CODIGOESTAB = :pCodigoEstab", {CodigoEmpresa, CodigoEstab});
        doEstab = {{"[CodigoEmpresa]", QuatroDigitos(linha[0])},
                   {"[NomeEmpresa]", linha[1].AsString()},
                   {"[InscrFederal]", RetornarCnpjLimpo(linha[2].AsString())},
                   {"[CodigoEstab]", QuatroDigitos(linha[3])},
                   {"[NomeEstab]", linha[4].AsString()},
                   {"[ApelidoEstab]", linha[5].AsString()},
                   {"[InscrEstadual]", Inscricao(linha[6])},
                   {"[InscrMunicipal]", Inscricao(linha[7])}};
    }
    if (CodigoFuncContr >= 1) {
        const Variant linha =
            PegarValorCampo("FUNCIONARIO", "CODIGOFUNCCONTR, NOMEFUNC",
                            "CODIGOEMPRESA = :pCodigoEmpresa and CODIGOFUNCCONTR = :pCodigoFuncContr", {CodigoEmpresa, CodigoFuncContr});
        doFuncionario = {{"[CodigoFuncContr]", linha[0].AsString()}, {"[NomeFunc]", linha[1].AsString()}};
    }
    if (CodigoEstab == 0) {
        const Variant linha = PegarValorCampo("EMPRESA", "CODIGOEMPRESA, NOMEEMPRESA", "CODIGOEMPRESA = :pCodigoEmpresa", {CodigoEmpresa});
        daEmpresa = {{"[CodigoEmpresa]", QuatroDigitos(linha[0])},
                     {"[NomeEmpresa]", linha[1].AsString()},
                     {"[CodigoEstab]", ""},
                     {"[NomeEstab]", ""}};
    }
}

TNomeArquivo::TnTrocas TNomeArquivo::DoPeriodo() const
{
    return {{"[Compet]", FormatDateTime("mmyyyy", Compet)},
            {"[TipoPeriodo]", TipoPeriodo == "1" ? "2" : "1"},
            {"[Ano]", FormatDateTime("yyyy", Compet)},
            {"[AnoMes]", FormatDateTime("yyyymm", Compet)},
            {"[AnoMesDia]", FormatDateTime("yyyymmdd", Compet)},
            {"[SitEspecial]", "NORMAL"},
            {"[DataSitEspecial]", ""},
            {"[Desenq]", "2"}};
}

QString TNomeArquivo::MontarNomeArquivo()
{
    CarregarDados();
    QString nome = CfgNome;
    for (const TnTrocas &trocas : {doEstab, DoPeriodo(), doFuncionario, daEmpresa})
        for (const auto &[marca, valor] : trocas)
            nome.replace(marca, valor, Qt::CaseInsensitive);
    static const QRegularExpression outros("[^A-Za-z0-9 _-]");
    return LimparAcentuacao(nome).remove(outros);
}

QString TNomeArquivo::MontarNomeArquivo(const QString &cfgNome)
{
    CfgNome = cfgNome;
    return MontarNomeArquivo();
}

}
