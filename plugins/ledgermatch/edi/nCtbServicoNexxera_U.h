#pragma once
#include "nDateTime.h"
#include "nUrlBuilder.h"
#include <memory>
#include <vector>

/// The service that collects the statement files of an office's clients from their banks.
namespace nCtbServicoNexxera_U {

struct TRecEmpresaEstab {
    int64_t CodigoEmpresa = 0, CodigoEstab = 0;
};

/// A file on offer. Its name says whose it is: CNPJ_BANCO_AGENCIA_CONTA_DDMMAAAA.
struct TnCtbFileExtrato {
    QString CNPJ;
    int64_t Banco = 0, Agencia = 0, Conta = 0;
    TDateTime DataGerArqu;
    QString FileName;
    TRecEmpresaEstab Estab; ///< zeros when nobody has the CNPJ
};

/// Where a download lies, in the temporary folder.
QString ArquivoBaixado(const QString &nome);

struct IApiRestNexxera {
    virtual ~IApiRestNexxera() = default;
    virtual QString GetJSONFiles(TDateTime inicial, TDateTime final) = 0;
    virtual QString GetJSONRequestDownload(const QString &nome) = 0;
    virtual void DownloadFile(const QString &endereco, const QString &nome) = 0;
    virtual QString GetJSONRequestUploadFile(const QString &nome) = 0;
    virtual QString UploadFile(const QString &endereco, const QString &arquivo) = 0;
};
struct IServicoEstab {
    virtual ~IServicoEstab() = default;
    virtual TRecEmpresaEstab EncontrarEstabPeloCNPJ(const QString &cnpj) = 0;
};
struct IDAOFileExtrato {
    virtual ~IDAOFileExtrato() = default;
    virtual void SaveFile(const TnCtbFileExtrato &arquivo) = 0;
};

/// Each request is tried up to four times, unless the token is refused.
class TnCtbApiRestNexxera : public IApiRestNexxera {
public:
    explicit TnCtbApiRestNexxera(const QString &token);
    QString GetJSONFiles(TDateTime inicial, TDateTime final) override;
    QString GetJSONRequestDownload(const QString &nome) override;
    void DownloadFile(const QString &endereco, const QString &nome) override;
    QString GetJSONRequestUploadFile(const QString &nome) override;
    QString UploadFile(const QString &endereco, const QString &arquivo) override;

private:
    QString Pedir(const QString &endereco, const QByteArray &corpo = {}) const;
    const TnUrlBuilder base;
    const QString token;
};
using TnCbtApiRestNexxera = TnCtbApiRestNexxera;

struct TServicoEstab : IServicoEstab {
    TRecEmpresaEstab EncontrarEstabPeloCNPJ(const QString &cnpj) override;
};
/// Keeps a downloaded file in the database until it is imported.
struct TDatabaseDAOFileExtrato : IDAOFileExtrato {
    void SaveFile(const TnCtbFileExtrato &arquivo) override;
};

class TnCtbJsonConverterNexxera {
public:
    explicit TnCtbJsonConverterNexxera(IServicoEstab &estabs) : estabs(estabs) {}
    static QString JsonDownloadRequestUrl(const QString &json);
    /// The files that wait in the mailbox.
    std::vector<TnCtbFileExtrato> JsonListToObjectList(const QString &json);
    QStringList ErrorList; ///< of the last list

private:
    IServicoEstab &estabs;
};

class TnServicoNexxera {
public:
    TnServicoNexxera(IApiRestNexxera &api, IDAOFileExtrato &dao, IServicoEstab &estabs) : api(api), dao(dao), conversor(estabs) {}
    /// Answers the files that were downloaded and stored; what went wrong with the others is in ErrorList.
    std::vector<TnCtbFileExtrato> DownloadAllFiles(TDateTime inicial, TDateTime final);
    QStringList ErrorList;

private:
    IApiRestNexxera &api;
    IDAOFileExtrato &dao;
    TnCtbJsonConverterNexxera conversor;
};

}
