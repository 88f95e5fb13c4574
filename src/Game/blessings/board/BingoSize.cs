/// <summary>How many blessings lie in a row of the board.</summary>
public enum BingoSize
{
    Size3x3 = 3,
    Size4x4 = 4,
}
