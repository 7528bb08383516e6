#pragma once
#include "nDateTime.h"
#include "nTipos.h"

/// What the federal revenue knows of a company, as its registries take it over.
struct TnDadosPessoaRFB {
    QString RazaoSocial, NomeFantasia;
    QString DescrTipoLograd, Endereco, Complemento, Bairro, Municipio, SiglaEstado, CEP;
    int Numero = 0;
    int64_t CodigoMunic = 0;      ///< within the state; 0: the municipality isn't registered here
    int64_t CodigoTipoLograd = 0; ///< in TIPOLOGRADOURO; 0: it isn't there
    QString CodigoAtivFederal;    ///< "6201-5/01"
    QString NaturezaJuridica;     ///< the code, where it is registered here
    QString DDD, Telefone, Email;
    TDateTime DataAbertura;
};

/// A process that looks a company up and keeps what it found.
class InDadosPessoaRFBHolder {
public:
    virtual ~InDadosPessoaRFBHolder() = default;
    virtual TnDadosPessoaRFB GetDados() const = 0;
};

/// A row of TIPOLOGRADOURO.
struct TnLogradouro {
    int64_t Codigo = 0;
    QString Descricao;
};
/// The kind of street with the longest abbreviation that this one begins with: "AVN" finds "AV". Code 0 when there is none.
TnLogradouro TipoLogradouroPorSigla(QString sigla);

/// The code of a municipality by its name, whatever its case and accents; 0: the state has none of that name.
int CODIGOMUNICPegar(const QString &estado, const QString &nome);     ///< within the state
int CODIGOMUNICIPIOPegar(const QString &estado, const QString &nome); ///< among all

/// Whether the installation has the data service: "Orvalo" among the addresses of its settings.
bool TemDadosOrvalo();
/// Asks the data service for a company by its CNPJ. Raises a readable exception when the service fails or doesn't know it.
TnDadosPessoaRFB PegarDadosOrvalo(const QString &cnpj);

/// Whether the pages of the federal revenue can be opened here.
bool TemPaginaRFB();
/// Asks the service for CNPJs, where it is set; else lets the person open the revenue's page about a CPF or CNPJ. Of a CPF that
/// only tells the name, and only to who knows the date of birth. Raises EAbort when the person closes it before it has told anything.
TnDadosPessoaRFB PegarDadosRFB(TnTipoInscrFederal tipo, const QString &numero, TDateTime nascimento);
