/// <summary>The effects on the board.</summary>
public enum UIEffectType
{
    CurseBreak = 1001,
    BingoPower = 1002,
    BingoTime = 1003,
    BingoChance = 1004,
    BingoScale = 1005,
}
