/// <summary>The lines of a board. The last row and the last column are only on the large one.</summary>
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
