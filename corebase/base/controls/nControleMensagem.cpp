#include "nControleMensagem.h"
#include "nUtil.h"
#include "nUtilDB.h"
#include "nUtilitarios.h"

namespace nControleMensagem {
namespace {

QString NomeDoTipo(TnTipoMensagem tipo)
{
    static const std::map<TnTipoMensagem, QString> nomes = {{ntMsgErro, "erro"},
                                                            {ntMsgAviso, "aviso"},
                                                            {ntMsgIncosistencia, "Inconsistência"},
                                                            {ntMsgInformacao, "Informação"},
                                                            {ntMsgConfirmacao, "confirmação"}};
    return nomes.at(tipo);
}

QString Codigo(int64_t codigo) { return PreencherEsquerda(QString::number(codigo), 4) + "  "; }

QString PegarDescrisaoEmpresa(int64_t empresa)
{
    return Codigo(empresa) + PegarValorCampo("EMPRESA", "NOMEEMPRESA", "CODIGOEMPRESA = :EMPRESA", {empresa}).AsString();
}

QString PegarDescrisaoEstab(int64_t empresa, int64_t estab)
{
    const Variant nomes =
        PegarValorCampo("ESTAB", "NOMEESTAB, APELIDOESTAB", "CODIGOEMPRESA = :EMPRESA and CODIGOESTAB = :ESTAB", {empresa, estab});
    return Codigo(estab) + nomes[0].AsString() + " - " + nomes[1].AsString();
}

}

TnControleMensagem &ControleMensagem() { return TnSingleton<TnControleMensagem>::GetInstance(); }

void TnControleMensagem::SetFraListaMensagemTree(TnListaMensagem *nova)
{
    lista = nova;
    limpezas = nova ? nova->Limpezas() : std::weak_ptr<const int>();
    limpezasVistas = nova ? *limpezas.lock() : 0;
    Clear();
}

TnListaMensagem *TnControleMensagem::nFraListaMensagemTree()
{
    if (const auto vezes = limpezas.lock(); !vezes || *vezes != limpezasVistas)
        SetFraListaMensagemTree(vezes ? lista : nullptr);
    return lista;
}

TnControleMensagem::TnNodes &TnControleMensagem::nNodeMensagenList()
{
    nFraListaMensagemTree();
    return nodes;
}

TnTreeNode *TnControleMensagem::EncontrarNode(const QString &identificacao)
{
    const auto achado = nNodeMensagenList().find(identificacao);
    return achado == nodes.end() ? nullptr : achado->second;
}

void TnControleMensagem::Registrar(const QString &identificacao, TnTreeNode &node)
{
    if (!Trim(identificacao).isEmpty() && !nodes.try_emplace(identificacao, &node).second)
        throw Exception(QString("A identificação \"%1\" já está em uso.").arg(identificacao));
}

TnTreeNode *TnControleMensagem::Add(TnTipoMensagem tipo, const QString &mensagem, TnTreeNode *pai, const QString &identificacao)
{
    if (!nFraListaMensagemTree())
        return nullptr;
    try {
        TnTreeNode &node = lista->Add(tipo, mensagem, pai);
        Registrar(identificacao, node);
        return &node;
    } catch (const Exception &erro) {
        throw Exception(QString("nControleMensagem: Erro ao incluir mensagem de %1: %2").arg(NomeDoTipo(tipo), erro.Message()));
    }
}

TnTreeNode *TnControleMensagem::AddErro(const QString &mensagem, const QString &identificacaoPai, const QString &identificacao)
{
    return Add(ntMsgErro, mensagem, EncontrarNode(identificacaoPai), identificacao);
}

TnTreeNode *TnControleMensagem::AddAviso(const QString &mensagem, const QString &identificacaoPai, const QString &identificacao)
{
    return Add(ntMsgAviso, mensagem, EncontrarNode(identificacaoPai), identificacao);
}

TnTreeNode *TnControleMensagem::AddInconsistencia(const QString &mensagem, const QString &identificacaoPai, const QString &identificacao)
{
    return Add(ntMsgIncosistencia, mensagem, EncontrarNode(identificacaoPai), identificacao);
}

TnTreeNode *TnControleMensagem::AddInformacao(const QString &mensagem, const QString &identificacaoPai, const QString &identificacao)
{
    return Add(ntMsgInformacao, mensagem, EncontrarNode(identificacaoPai), identificacao);
}

TnTreeNode *TnControleMensagem::AddConfirmacao(const QString &mensagem, const QString &identificacaoPai, const QString &identificacao)
{
    TnTreeNode *existente = EncontrarNode(identificacao);
    return existente ? existente : AddConfirmacao(mensagem, EncontrarNode(identificacaoPai), identificacao);
}

TnTreeNode *TnControleMensagem::AddMesagemImageIndex(const QString &mensagem, int imageIndex, const QString &identificacaoPai,
                                                     const QString &identificacao)
{
    TnTreeNode *node = AddInformacao(mensagem, identificacaoPai);
    if (node) {
        node->ImageIndex = imageIndex;
        Registrar(identificacao, *node);
    }
    return node;
}

TnTreeNode *TnControleMensagem::AddErro(const QString &mensagem, TnTreeNode *pai, const QString &identificacao)
{
    return Add(ntMsgErro, mensagem, pai, identificacao);
}

TnTreeNode *TnControleMensagem::AddConfirmacao(const QString &mensagem, TnTreeNode *pai, const QString &identificacao)
{
    return Add(ntMsgConfirmacao, mensagem, pai, identificacao);
}

TnTreeNode *TnControleMensagem::AddErro(const QString &mensagem, const std::exception &erro, TnTreeNode *pai, const QString &identificacao)
{
    TnTreeNode *node = AddErro(mensagem + ' ' + MensagemDe(erro), pai, identificacao);
    const auto *link = dynamic_cast<const EnLink *>(&erro);
    if (!node || !link)
        return node;
    if (dynamic_cast<const EnLinkDP *>(link))
        node->AddLinkDP(link->ClassLink, link->Filtrar, link->Sugerir);
    else
        node->AddLinkDM(link->ClassLink, link->Filtrar, link->Sugerir);
    return node;
}

TnTreeNode *TnControleMensagem::AddErro(const QString &mensagem, const std::exception &erro, const QString &identificacaoPai,
                                        const QString &identificacao)
{
    return AddErro(mensagem, erro, EncontrarNode(identificacaoPai), identificacao);
}

TnTreeNode *TnControleMensagem::CriarNoEmpresa(int64_t empresa)
{
    const QString chave = QString::number(empresa);
    TnTreeNode *existente = EncontrarNode(chave);
    return existente || !lista ? existente : AddConfirmacao(PegarDescrisaoEmpresa(empresa), QString(), chave);
}

TnTreeNode *TnControleMensagem::CriarNoEstab(int64_t empresa, int64_t estab)
{
    const QString chave = QString("%1;%2").arg(empresa).arg(estab);
    TnTreeNode *existente = EncontrarNode(chave);
    return existente || !lista ? existente : AddConfirmacao(PegarDescrisaoEstab(empresa, estab), QString::number(empresa), chave);
}

void TnControleMensagem::LimparListaMensagem()
{
    Clear();
    if (nFraListaMensagemTree())
        lista->Clear();
}

void TnControleMensagem::ExpandAll()
{
    if (nFraListaMensagemTree())
        lista->Expandir(true);
}

void TnControleMensagem::ColapseAll()
{
    if (nFraListaMensagemTree())
        lista->Expandir(false);
}

}
