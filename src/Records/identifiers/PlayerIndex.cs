/// <summary>A hero's place in a party of two.</summary>
public enum PlayerIndex
{
    Player1 = 0,
    Player2 = 1,

    /// <summary>How many there are; never a place.</summary>
    Total = 2,
}
