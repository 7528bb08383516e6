#pragma once
#include "nDateTime.h"
#include <deque>

/// Boletos, the banks' payment slips: their numbers and check digits. Nothing is printed here.
namespace nBoleto {

/// Beneficiary or payer.
struct TPessoaBoleto {
    int TipoInscricao = 0;
    QString Inscricao, Nome;
    QString Rua, Numero, Complemento, Bairro, Cidade, Estado, CEP;
};

struct TContaBancaria {
    QString CodigoBanco; ///< three digits
    QString Agencia, DigitoAgencia, Conta, DigitoConta, Titular;
};

struct TCedente : TPessoaBoleto {
    QString CodigoCedente, DigitoCodigoCedente;
    TContaBancaria ContaBancaria;
};

struct TSacado : TPessoaBoleto {
    int64_t CodigoConfiguracao = 0, CodigoPessoa = 0;
};

/// Fill it in, call Gerar, read the members at the end.
struct TBoleto {
    int64_t Codigo = 0;
    QString SeuNumero, NumeroDocumento, NossoNumero;
    TCedente Cedente;
    TSacado Sacado;
    int Carteira = 0, EspecieTitulo = 0, TipoCobranca = 0, EmissaoBoleto = 0;
    QString Convenio, Instrucoes, LocalPagamento;
    double ValorDocumento = 0;
    TDateTime DataVencimento, DataMoraJuros, DataDesconto, DataDocumento, DataProcessamento;

    /// Raises for a bank or portfolio whose rule isn't known here, and for a number that has no room in the code.
    void Gerar();

    QString CodigoBarra, LinhaDigitavel;
    QString AgenciaCodigoCedente, CodigoBancoComDigito, NomeBanco;
    QString NumeroBancario; ///< the "nosso número" as the bank prints it
    QString DigitoNossoNumero;
};

/// The boletos of one run.
class TBoletoList {
public:
    /// A new one, which lives as long as the list.
    TBoleto &FactoryBoleto() { return boletos.emplace_back(); }

private:
    std::deque<TBoleto> boletos;
};

struct TFactoryBoleto {
    /// The letters of a kind of title, by the bank's own number for it; empty when it has none.
    static QString Especie(const QString &codigoBanco, int especie);
};

}
