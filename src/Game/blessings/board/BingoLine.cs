/// <summary>The lines of a board. Only the large board has the last row and the last column.</summary>
public enum BingoLine
{
    Row0 = 0,
    Row1 = 1,
    Row2 = 2,
    Row3 = 3,
    Col0 = 4,
    Col1 = 5,
    Col2 = 6,
    Col3 = 7,
    DiagTopLeft = 8,
    DiagTopRight = 9,
}
