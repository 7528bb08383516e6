#include "nCtbDPImportExtratoConciliacao_U.h"
#include "nControleMensagem.h"
#include "nCtbSConsts.h"
#include "nDateUtil.h"
#include "nDireitoUsuario.h"
#include "nFprTipos.h"
#include "nTransacao.h"
#include "nUtil.h"
#include "nUtilArquivo.h"
#include "nUtilDB.h"
#include <QFileInfo>
#include <QScopeGuard>
#include <deque>

using nControleMensagem::ControleMensagem;
using nCtbExtrato::TnTransacaoExtrato;

namespace nCtbDPImportExtratoConciliacao_U {

namespace {

constexpr auto nCtbSTipoContaInvalida = "A conta não existe ou é sintética, e não aceita lançamentos!";

/// What makes two lines the same movement. The grid has cut its texts as the table does.
QString Movimento(const TnClientDataSet &linha)
{
    QStringList partes{QString::number(linha["VALORLCTO"].AsFloat(), 'f', 2)};
    for (const char *campo : {"DATALCTOBANC", "NUMERODCTO", "IDENTIFLCTOBANC", "NATURLCTO", "DESCRBANCO"})
        partes << Trim(linha[campo].AsString());
    return partes.join('\n');
}

/// Without leading zeros where it is a number; none is "0".
QString NumeroDcto(const QString &texto)
{
    QString numero = Trim(texto.left(30));
    if (numero != LimparStrToInteger(numero))
        return numero;
    while (numero.startsWith('0'))
        numero.remove(0, 1);
    return numero.isEmpty() ? "0" : numero;
}

Variant OuNulo(const TField &campo) { return campo.AsString().isEmpty() ? Variant() : campo.AsVariant(); }

}

void TnCtbDPImportExtratoConciliacao::DataModuleCreate()
{
    TnDMPowerParamGrid::DataModuleCreate();
    MsgTreeExibir = true;
}

VariantList TnCtbDPImportExtratoConciliacao::Destino() const
{
    return {Param("pCodigoEmpresa").AsInteger(-1), Param("pCodigoEstab").AsInteger(1), Param("pContaCtb").AsInteger(-1)};
}

bool TnCtbDPImportExtratoConciliacao::ValidaSaldos() const
{
    return PegarValorCampo("CFGCONCILIACAOBANCARIA", "VALIDARSALDO", "CODIGOEMPRESA = ?", {Destino()[0]}).AsInteger() == 1;
}

void TnCtbDPImportExtratoConciliacao::ValidarDado()
{
    extrato = {};
    primeiro = ultimo = {};
    TnDMPowerParamGrid::ValidarDado();
    const VariantList destino = Destino();
    if (DireitoUsuario().PegarDireito("DireitoLctoCtb") != "8"
        && PegarValorCampo("CFGEMPRESACTB", "DATAINICIALLCTOUSU", "CODIGOEMPRESA = ?", {destino[0]}).IsNull())
        throw Exception(nCtbSConsts::nCtbSPeriodoLancUsuNaoEspecificado);
    if (VarToIntDef(PegarValorCampo("PLANOESPEC", "TIPOCONTA", "CODIGOEMPRESA = ? and CONTACTB = ?", {destino[0], destino[2]}), 1) == 1)
        throw EnParam("pContaCtb", nCtbSTipoContaInvalida);
    if (ValidaSaldos() && Param("pCodigoContaBancaria").AsInteger() == 0)
        throw EnParam("pCodigoContaBancaria", "Informe a conta bancária: a empresa valida os saldos dos extratos.");
}

void TnCtbDPImportExtratoConciliacao::Executar()
{
    TnDMPowerParamGrid::Executar();
    const bool sozinho = !ControleMensagem().nFraListaMensagemTree();
    if (sozinho)
        ControleMensagem().SetFraListaMensagemTree(&Mensagens);
    nClientDataSet.DisableControls();
    const auto fim = qScopeGuard([&] {
        nClientDataSet.EnableControls();
        if (sozinho)
            ControleMensagem().SetFraListaMensagemTree(nullptr);
    });
    Progresso().MostrarTexto("Importando extrato bancário...");
    LimparCDS(nClientDataSet);
    Ler();
    if (ValidaSaldos())
        ProcessarSaldos();
    const QString no = AdicionarMensagemArquivo();
    GravarLctosBancarios(no);
    nClientDataSet.First();
    ControleMensagem().AddConfirmacao("Importação dos lançamentos bancários concluída!", no);
}

void TnCtbDPImportExtratoConciliacao::Ler()
{
    QString texto = Param("pConteudoArquivo").AsString();
    if (Param("pArquivo").AsString().isEmpty() && !texto.contains('\n') && !texto.contains('<'))
        texto = LerArquivo(texto);
    extrato = nCtbExtrato::LerExtrato(int(Param("pTipoArquivo").AsInteger()), texto);
    for (const TnTransacaoExtrato &transacao : extrato.Transacoes)
        if (transacao.Data) {
            primeiro = primeiro ? std::min(primeiro, transacao.Data) : transacao.Data;
            ultimo = std::max(ultimo, transacao.Data);
        }
    if (primeiro && (!extrato.DataInicial || extrato.DataFinal < extrato.DataInicial)) {
        extrato.DataInicial = primeiro;
        extrato.DataFinal = ultimo;
    }
}

void TnCtbDPImportExtratoConciliacao::ProcessarSaldos() const
{
    if (!extrato.DataInicial) // neither a period nor lines
        return;
    TnCtbGerenteSaldo saldo;
    saldo.SaldoInicial = extrato.SaldoInicial;
    saldo.SaldoFinal = extrato.SaldoFinal;
    for (const TnTransacaoExtrato &transacao : extrato.Transacoes)
        (transacao.Valor.value_or(0) < 0 ? saldo.Creditos : saldo.Debitos) += std::abs(transacao.Valor.value_or(0));
    saldo.DataSaldoInicial = extrato.DataInicial;
    saldo.DataSaldoFinal = extrato.DataFinal;
    saldo.CodigoContaBancaria = Param("pCodigoContaBancaria").AsInteger();
    // The balance of an OFX file may be that of the day on which it was fetched.
    saldo.DeveValidarSaldo = Param("pTipoArquivo").AsInteger() != nFprTipos::acOFX || extrato.DataFinal == extrato.DataSaldo;
    saldo.ProcessarSaldos();
}

/// Answers the key of the file's node.
QString TnCtbDPImportExtratoConciliacao::AdicionarMensagemArquivo() const
{
    const QString raiz = "CONCILIACAOBANCARIA_MANUAL", arquivo = Param("pArquivo").AsString(), chave = QFileInfo(arquivo).fileName();
    const Variant codigo = Destino()[0];
    const QString empresa = codigo.AsString() + " - " + PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = ?", {codigo}).AsString();
    ControleMensagem().AddConfirmacao("Importação do(s) arquivo(s):", QString(), raiz);
    ControleMensagem().AddConfirmacao(empresa, raiz, empresa);
    if (!arquivo.isEmpty())
        ControleMensagem().AddConfirmacao(arquivo, empresa, chave);
    return chave;
}

/// The row stays in edition.
void TnCtbDPImportExtratoConciliacao::IncluirLctoBancario(const TnTransacaoExtrato &transacao)
{
    TnClientDataSet &linha = nClientDataSet;
    const VariantList destino = Destino();
    linha["CODIGOEMPRESA"] = destino[0];
    linha["CODIGOESTAB"] = destino[1];
    linha["CONTACTB"] = destino[2];
    linha["DATALCTOBANC"] = transacao.Data;
    linha["SEQLCTOBANC"] = 0;
    linha["NUMERODCTO"] = NumeroDcto(transacao.Documento);
    linha["IDENTIFLCTOBANC"] = transacao.Identificador;
    linha["NATURLCTO"] = transacao.Valor.value_or(0) < 0 ? -1 : 1;
    if (transacao.Valor)
        linha["VALORLCTO"] = std::abs(*transacao.Valor);
    linha["DESCRBANCO"] = transacao.Descricao;
    linha["CONCILLCTOCTB"] = "0";
    linha["ORIGEMDADO"] = 3;
    linha["CODIGOCATLAN"] = transacao.Categoria;
}

void TnCtbDPImportExtratoConciliacao::MostrarExistente(const TnClientDataSet &existente)
{
    TnClientDataSet &linha = nClientDataSet;
    for (const char *campo : {"SEQLCTOBANC", "CONCILLCTOCTB", "CODIGOHISTCTB", "COMPLHIST", "DEBITO", "CREDITO"})
        linha[campo] = existente[campo];
    linha["CONTRAPARTIDA"] = existente[linha["NATURLCTO"].AsInteger() == 1 ? "CREDITO" : "DEBITO"];
    linha["OBS"] = "Lançamento Bancário já Existente";
}

void TnCtbDPImportExtratoConciliacao::GravarLctoBancario()
{
    TnClientDataSet &linha = nClientDataSet;
    const TDateTime data = linha["DATALCTOBANC"].AsDateTime();
    if (!data || linha["VALORLCTO"].IsNull())
        throw EConvertError("A data ou o valor não pode ser lido.");
    VariantList valores = Destino();
    valores.push_back(data);
    int64_t &sequencia = sequencias[data];
    sequencia = sequencia ? sequencia + 1
                          : PegarProximoCodigo("CONCBANCLCTO", "SEQLCTOBANC",
                                               "CODIGOEMPRESA = ? and CODIGOESTAB = ? and CONTACTB = ? and DATALCTOBANC = ?", valores);
    valores.push_back(sequencia);
    for (const char *campo : {"NUMERODCTO", "IDENTIFLCTOBANC", "NATURLCTO", "VALORLCTO", "DESCRBANCO", "CONCILLCTOCTB", "ORIGEMDADO"})
        valores.push_back(OuNulo(linha[campo]));
    valores.push_back(linha["CODIGOCATLAN"].AsInteger() ? linha["CODIGOCATLAN"].AsVariant() : Variant());
    InsertRegistro("CONCBANCLCTO",
                   "CODIGOEMPRESA, CODIGOESTAB, CONTACTB, DATALCTOBANC, SEQLCTOBANC, NUMERODCTO, IDENTIFLCTOBANC, NATURLCTO, VALORLCTO, "
                   "DESCRBANCO, CONCILLCTOCTB, ORIGEMDADO, CODIGOCATLAN",
                   valores);
    linha["SEQLCTOBANC"] = sequencia;
}

void TnCtbDPImportExtratoConciliacao::GravarLctosBancarios(const QString &no)
{
    VariantList valores = Destino();
    valores.insert(valores.end(), {primeiro, ultimo});
    const auto gravadas = ExecutarSQL(
        "select C.DATALCTOBANC, C.SEQLCTOBANC, C.NUMERODCTO, C.IDENTIFLCTOBANC, C.NATURLCTO, C.VALORLCTO, C.DESCRBANCO, C.CONCILLCTOCTB, "
        "L.CONTACTBDEB DEBITO, L.CONTACTBCRED CREDITO, L.CODIGOHISTCTB, L.COMPLHIST from CONCBANCLCTO C "
        "left join LCTOCTB L on L.CODIGOEMPRESA = C.CODIGOEMPRESA and L.CHAVELCTOCTB = (select min(V.CHAVELCTOCTB) from CONCBANCLCTOBANC V "
        "where V.CODIGOEMPRESA = C.CODIGOEMPRESA and V.CODIGOESTAB = C.CODIGOESTAB and V.CONTACTB = C.CONTACTB "
        "and V.DATALCTOBANC = C.DATALCTOBANC and V.SEQLCTOBANC = C.SEQLCTOBANC) "
        "where C.CODIGOEMPRESA = ? and C.CODIGOESTAB = ? and C.CONTACTB = ? and C.DATALCTOBANC between ? and ? "
        "order by C.DATALCTOBANC, C.SEQLCTOBANC",
        valores);
    std::map<QString, std::deque<TnClientDataSet::TBookmark>> livres; // each stored line answers for one of the file
    gravadas->ForEach([&] { livres[Movimento(*gravadas)].push_back(gravadas->GetBookmark()); });

    sequencias.clear();
    int importados = 0, existentes = 0, falhas = 0;
    for (const TnTransacaoExtrato &transacao : extrato.Transacoes) {
        TnEdicao edicao(nClientDataSet, TnEdicao::Nova);
        IncluirLctoBancario(transacao);
        if (transacao.SoSaldo) {
            nClientDataSet["OBS"] = "Saldo informado pelo banco, sem movimento";
        } else if (auto &iguais = livres[Movimento(nClientDataSet)]; transacao.Valor && !iguais.empty()) {
            gravadas->GotoBookmark(iguais.front());
            iguais.pop_front();
            MostrarExistente(*gravadas);
            ++existentes;
        } else {
            try {
                GravarLctoBancario();
                ++importados;
            } catch (const Exception &) {
                nClientDataSet["OBS"] = "Erro ao Gravar o Lançamento Bancário";
                ++falhas;
            }
        }
        edicao.Post();
    }

    auto &mensagens = ControleMensagem();
    mensagens.AddInformacao(QString("Quantidade de lançamentos no extrato entre %1 a %2: %3")
                                .arg(Variant(extrato.DataInicial).AsString(), Variant(extrato.DataFinal).AsString())
                                .arg(nClientDataSet.RecordCount()),
                            no);
    if (importados)
        mensagens.AddConfirmacao(QString("Quantidade de lançamentos bancários importados: %1").arg(importados), no);
    if (existentes)
        mensagens.AddInformacao(QString("Quantidade de lançamentos bancários ignorados, existentes: %1").arg(existentes), no);
    if (falhas)
        mensagens.AddErro(QString("Quantidade de lançamentos bancários com problemas: %1").arg(falhas), no);
}

N_CLASSE(TnCtbDPImportExtratoConciliacao);

}
