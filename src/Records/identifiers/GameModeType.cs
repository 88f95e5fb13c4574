/// <summary>The kind of run. Saves hold the numbers; pending rewards hold the names.</summary>
public enum GameModeType
{
    Normal = 0,
    Classic = 1,
    GoldenGhoul = 2,
    PvP = 3,
    Tutorial = 4,
    Stardust = 5,
    BorderBlockade = 6,
    StoneDaily = 7,
    TrialOfBlasphemer = 8,
    IcePuzzle = 9,
    Sokoban = 10,
}
