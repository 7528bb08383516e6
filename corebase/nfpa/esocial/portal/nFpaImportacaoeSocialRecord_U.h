/*
 * Plain records for the import, one type for each kind of event, all built on the same base of
 * validity, identification and sending program. They hold values only; reading and storing them is
 * left to their users. Numbers start at 0 and texts empty, so a field that was not filled in looks
 * the same as one that holds 0 or nothing.
 */
#pragma once
#include "nDateTime.h"

// What the forms of eSocial's portal say of one period of a registration.
namespace nFpaImportacaoeSocialRecord_U {

// It has no virtual destructor, so an event must not be deleted through a pointer to this type.
struct TnEventoImportado {
    TDateTime InicioValidade, FimValidade;
    QString IdEvento, NrReciboEventoOriginal;
    int DescricaoProcEmi = 0; ///< the code of the kind of program that sent it
    QString VerProc;
};

/// The employer.
struct TEventoS1000 : TnEventoImportado {
    // Registration numbers are texts, which keeps their leading zeros.
    QString Cnpj, NomeRazaoSocial;
    int ClassificacaoTributaria = 0;
    QString IndicativoMicroempresa;
    int NaturezaJuridica = 0;
    QString IndicativoRegEletronico, IndicativoCooperativa, IndicativoConstrutora, IndicativoDesoneracaoFolha, IdentidadeEducativa,
        IndicativoEmpTrablhoTemp, NumeroEmpTrabalhoTemp, CPFContato, NomeContato, TelefoneFixoContato, TelefoneCelularContato, EmailContato,
        CNPJDesenvSoftware, RazaoSocialDesenvSoftware, NomeContatoDesenvSoftware, TelefoneDesenvSoftware, EmailDesenvSoftware;
    // The group has a script and an answer of its own, "GRUPO|2", apart from the values of the
    // form.
    int IndSituacaoPJ = 0, IndOpcaoRural = 0, Grupo = 0;
};

/// An establishment.
struct TEventoS1005 : TnEventoImportado {
    // In the portal's search for establishments 1 stands for CNPJ and 4 for CNO.
    int TipoInscricacao = 0;
    QString Inscricao, NomeEstab, CNAE;
    double RAT = 0, FAP = 0;
    QString RATAjustado;
    int IncluirProcessoAdmRAT = 0, TipoProcessoRAT = 0;
    QString NumeroProcessoRAT, CodigoSuspensaoRAT;
    int IncluirProcessoAdmFAP = 0, TipoProcessoFAP = 0;
    QString NumeroProcessoFAP, CodigoSuspensaoFAP;
    int TipoRegistroPonto = 0, IncluirAprendiz = 0, IndicativoAprendiz = 0;
    QString NumeroProcessoAprendiz;
    int ContratoAprendiz = 0, IncluirDeficiencia = 0, IndicativoDeficiencia = 0;
    QString NumeroProcessoDeficiencia;
};

/// A tax location.
struct TEventoS1020 : TnEventoImportado {
    QString CodigoLotacao;
    int TipoLotacao = 0;
    QString TipoInscricao, NumeroInscricao, Fpas, CodigoConvTerceiros, CodigoConvTerceirosSuspenso, TipoInscricaoContratante,
        NumeroInscricaoContratante, TipoInscricaoProprietario, NumeroInscricaoProprietario;
};

/// A position.
struct TEventoS1030 : TnEventoImportado {
    QString CodigoCargo, DescricaoCargo, CodigoCBO;
};

/// A function.
struct TEventoS1040 : TnEventoImportado {
    QString CodigoFuncao, DescricaoFuncao, CodigoCBO;
};

}
