#pragma once
#include "nDateTime.h"
#include <QStringList>
#include <map>
#include <vector>

// The portal on which an office hands documents to its clients (Pelvo) and payslips to their employees (Dorvik). Every call
// goes to OPCAOSISTEMA.PELVOURL with the key of the login, and raises when it fails; no error text holds that key.
namespace nUtilPelvo {

struct TnEnvioPelvo {
    QString Cnpj, Titulo, Observacao, Categoria, Contatos;
    QString Arquivo; ///< its path
    TDateTime Data;
    QString Tipo;
    QString Atributos; ///< a JSON object, or empty
    bool Dorvik = false;
    QString Funcionario; ///< "name;e-mail", for Dorvik
};

class IPortalPelvo {
public:
    virtual ~IPortalPelvo() = default;
    /// Raises when the portal didn't take it.
    virtual void Enviar(const TnEnvioPelvo &envio) = 0;
};
/// The caller keeps it. nullptr gives the usual one back, which posts to OPCAOSISTEMA.PELVOURL with the user's key.
void SetPortalPelvo(IPortalPelvo *portal);

/// Raises when it was not sent.
void EnviarPelvo(const QString &cnpj, const QString &titulo, const QString &observacao, const QString &categoria, const QString &contatos,
                 const QString &arquivo, TDateTime data, const QString &tipo, const QString &atributos, bool dorvik,
                 const QString &funcionario);

/// The kind of integration: 1 the older one, which takes the users of each person, 2 the newer one, which numbers contacts.
int PegarPelvo();
/// For whatever the portal said and is to be shown or logged.
QString SemChave(QString texto);
/// Where a person sees a filed document.
QString PegarURLPelvo(const QString &documento, const QString &chave);

// ---- categories

/// As JSON: groups with "Descricao" and "Categorias".
QString ApresentarCategoriasPelvo(const QString &chave, bool relatorios, bool dorvik);
struct TnCategoriaPelvo {
    QString Codigo, Categoria, TipoDoc;
    QStringList Atributos;
    bool ArquivoMorto = false;
};
std::vector<TnCategoriaPelvo> LerCategorias(const QString &json);
/// Description and code, as a field's list of choices.
std::vector<std::pair<QString, QString>> PegarTipos(bool relatorios, bool dorvik);
/// The descriptions by code.
std::map<QString, QString> PegarTiposDic(bool relatorios, bool dorvik);
/// The key of a menu action in PELVOCATEGORIA; that of a report is named "act" and the report's name.
int64_t CodigoObjetoPelvo(const QString &acao);

// ---- contacts and users

/// A company's establishment or a person, as the portal knows it.
struct pessoa {
    QString Nome, TipoInscr, InscFederal, Ddd, Fone, Endereco, Numero, Complemento, Bairro, Estado, Municipio;
    QString NomeEmpresa, Email, PaginaInternet, Cep;
    bool Inativo = false;
    TDateTime DataEncerramento;
    QString CodigoEstab, CodigoEmpresa, InscFederalOld, TipoInscrOld, CodigoAtividade, DescrAtividade;
    int Regime = 0;
    TDateTime DataRegime;
    bool EnviaTolvena = false;
    QString InscrMunic, InscrEstad;

    void setInscfederal(const QString &inscricao) { InscFederal = inscricao; }
    void setInscFederalOld(const QString &inscricao) { InscFederalOld = inscricao; }
};
/// The portal's answer, "contactId=…"; empty when it integrated nothing.
QString EnviarPessoa(const pessoa &contato, TDateTime data);
void EnviarUsuario(const pessoa &contato, const QString &nome, const QString &email);
/// The present partners of a company that has an establishment in one of these states ("0;2"). Answers what went wrong, one a line.
QString EnviarSocios(int64_t empresa, bool tolvena, const QString &status);
/// A user of the office. Answers the access key, which may be blank.
QString EnviarSoUsuario(const QString &nome, const QString &email, const std::vector<int64_t> &perfis, bool tolvena);
/// An employee of a client. Answers JSON: "Status", "SynchWithTolvena", "Message", "Errors".
QString PostUserCreate(const QString &inscricao, const QString &email, const QString &nome, const std::vector<int64_t> &perfis,
                       bool tolvena);

// ---- what clients fill in; requests and answers are JSON

QString BuscarTiposDocumento();
QString BuscarRegistrosIntegracao(const QByteArray &pedido);
QString ConfirmarRegistrosIntegracao(const QByteArray &documentos);
void BaixarArquivoPelvo(const QString &id, const QString &arquivo);

}
