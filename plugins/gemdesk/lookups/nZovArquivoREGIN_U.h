#pragma once
#include "nClientDataSet.h"
#include <QHash>

namespace nZovArquivoREGIN_U {

/// Brings the file that the states' company registry REGIN delivers into the registry of establishments: the one with its CNPJ
/// is brought up to date, else the person may have it added, with its company.
///
/// Everything goes through the registries and their rules, one save each: a company or an activity that was added stays when
/// the establishment is refused, and the establishment stays in edition then.
class TImportadorRegin {
public:
    TImportadorRegin(QString arquivo, TnClientDataSet &estab) : arquivo(std::move(arquivo)), estab(estab) {}
    void Importar();

private:
    void Ler();
    QString Texto(const char *elemento) const;
    int64_t Numero(const char *elemento) const;
    TDateTime ConverterData(const char *elemento) const;
    QString Nome() const { return Texto("RUC_GENERAL/RGE_NOMB"); }
    QString Cep() const;
    QString Frase(const char *inicio, const QString &fim) const;
    bool Confirmar(const char *inicio, const QString &fim) const;

    int64_t PegarEmpresa(const QString &cnpj) const;
    int64_t CadastrarEmpresa() const;
    QString PegarAtividadeFederal() const;
    Variant PegarTipoLogradouro() const;
    Variant PegarMunicipio() const;
    QString PegarApelido() const;

    void InserirEstabelecimento(int64_t empresa, const QString &cnpj);
    void PreencherEstabelecimento();

    QString arquivo;
    TnClientDataSet &estab;
    QHash<QString, QString> textos; ///< by their path below ROWSET; of equal ones the first
};

}
