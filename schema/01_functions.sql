-- Column kinds and the functions that statements call.

-- Yes or no, as 1 or 0. An empty text is refused: compared with a number it would fail a whole query.
create domain SIMNAO as varchar(1) default '0' check (value <> '');

SET TERM ^ ;

-- The text for comparisons without case and accents.
create function F_COLLATEBR(TEXTO varchar(5000))
returns varchar(5000) collate WIN_PTBR deterministic as
begin
    return TEXTO;
end^

-- The same for statements that select from it: (select RESULT from F_COLLATEBR(...)).
create procedure F_COLLATEBR(TEXTO varchar(5000))
returns (RESULT varchar(5000) collate WIN_PTBR) as
begin
    RESULT = TEXTO;
    suspend;
end^

create function SUBSTR(TEXTO varchar(8000), INICIO integer, TAMANHO integer)
returns varchar(8000) deterministic as
begin
    return substring(TEXTO from INICIO for TAMANHO);
end^

-- Whole months only. The last day of a month stays a last day: 28/02 plus one month is 31/03.
create function ADD_MONTHS(DATA date, MESES double precision)
returns date deterministic as
    declare RESULTADO date;
begin
    RESULTADO = dateadd(cast(trunc(MESES) as integer) month to DATA);
    if (extract(day from DATA + 1) = 1) then
        RESULTADO = dateadd(-1 day to dateadd(1 month to RESULTADO - extract(day from RESULTADO) + 1));
    return RESULTADO;
end^

SET TERM ; ^
