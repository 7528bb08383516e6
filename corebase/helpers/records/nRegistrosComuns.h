#pragma once
#include "nRegistroSQL.h"

// Users, states and persons as records. Enumerations are stored as their numbers.

enum TNIVELUSUARIO : int { nuDesconhecido, nuBásico, nuExperiente };
enum TFORMAAVISOAGENDA : int { faaDesconhecido, faaMostrarJanela, faaPiscar };
enum TREGIAOFISCAL : int {
    rfDesconhecida,
    rgSulSudestemenosEspiritoSanto,
    rgNorteNordesteCentroOestemaisEspiritoSanto,
    rgZonaFrancadeManausmaisExterior
};
enum TREGIAOGEOGR : int { rgDesconhecido, rgNorte, rgNordeste, rgSudeste, rgSul, rgCentroOeste, rgExterior };
enum TTIPOINSCR : int { ptiDesconhecido, ptiCPF, ptiCNPJ, ptiCEI, ptiOutrosExterior };
enum TFORMADUPLICATAPARCELA : int { pfdpDesconhecido, pfdpSequenciaNumerica, pfdpSequenciaAlfanumerica };
enum TORIGEMDADO : int { podDesconhecido, podAutomatico, podDigitado, podImportado };

struct TSQLUSUARIO : TSQLRecord {
    TSQLUSUARIO() : TSQLRecord("USUARIO", "CODIGOUSUARIO") {}
    N_COLUNA(QString, NOMEUSUARIO);
    N_COLUNA(QString, NOMEUSUARIOCOMPL);
    N_COLUNA(QString, SENHAUSUARIO);
    N_COLUNA(int64_t, TEMPOTOLERANCIA);
    N_COLUNA(int64_t, HORADIARIA);
    N_COLUNA(double, CUSTOHORA);
    N_COLUNA(TNIVELUSUARIO, NIVELUSUARIO);
    N_COLUNA(TFORMAAVISOAGENDA, FORMAAVISOAGENDA);
    N_COLUNA(TDateTime, DATABAIXAUSUARIO);
    N_COLUNA(QString, EMAILUSUARIO);
    N_COLUNA(QString, FILTROEMPRESA);
    N_COLUNA(bool, PELVOCONSULTARDOCSRECEBIDOS);
    N_COLUNA(int64_t, PELVOINTERVCONSULTAS);
    N_COLUNA(QString, PELVOAUTH);
    N_COLUNA(TDateTime, PELVODATAHORAULTIMACONSULTA);
};

struct TSQLESTADO : TSQLRecord {
    TSQLESTADO() : TSQLRecord("ESTADO", "SIGLAESTADO") {}
    N_COLUNA(QString, SIGLAESTADO);
    N_COLUNA(QString, NOMEESTADO);
    N_COLUNA(bool, ESTADOBRASIL);
    N_COLUNA(int64_t, CODIGOPAIS);
    N_COLUNA(double, ALIQICMSINTERNA);
    N_COLUNA(double, ALIQICMSEXTERNA);
    N_COLUNA(int64_t, CODIGOSINIEF);
    N_COLUNA(TREGIAOFISCAL, REGIAOFISCAL);
    N_COLUNA(TREGIAOGEOGR, REGIAOGEOGR);
    N_COLUNA(QString, MASCINSCRESTAD);
    N_COLUNA(bool, UTILIZAATIVEST);
    N_COLUNA(QString, MASCATIVESTAD);
    N_COLUNA(bool, SIMPLESFEDERAL);
    N_COLUNA(double, ALIQSIMPLESFEDERAL);
};

struct TSQLPESSOA : TSQLRecord {
    TSQLPESSOA() : TSQLRecord("PESSOA", "CODIGOPESSOA") {}
    N_COLUNA(QString, NOMEPESSOA);
    N_COLUNA(TTIPOINSCR, TIPOINSCR);
    N_COLUNA(QString, INSCRFEDERAL);
    N_COLUNA(QString, SUFRAMA);
    N_COLUNA(int64_t, SEQUENCIA);
    N_COLUNA(QString, LOGRADPESSOA);
    N_COLUNA(QString, ENDERECOPESSOA);
    N_COLUNA(int64_t, NUMENDERPESSOA);
    N_COLUNA(QString, COMPLENDERPESSOA);
    N_COLUNA(QString, BAIRROENDERPESSOA);
    N_COLUNA(QString, SIGLAESTADO);
    N_COLUNA(int64_t, CODIGOMUNIC);
    N_COLUNA(QString, CEPENDERPESSOA);
    N_COLUNA(int64_t, DDDFONE);
    N_COLUNA(int64_t, NUMEROFONE);
    N_COLUNA(bool, PRODUTRURAL);
    N_COLUNA(QString, INSCRPROD);
    N_COLUNA(QString, INSCRESTAD);
    N_COLUNA(QString, INSCRMUNIC);
    N_COLUNA(QString, EMAIL);
    N_COLUNA(QString, PAGINAINTERNET);
    N_COLUNA(TFORMADUPLICATAPARCELA, FORMADUPLICATAPARCELA);
    N_COLUNA(int64_t, CODIGOUSUARIO);
    N_COLUNA(TDateTime, DATAHORALCTO);
    N_COLUNA(TORIGEMDADO, ORIGEMDADO);
};
