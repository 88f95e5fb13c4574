/// <summary>
/// A stage: its floors, theme and content. The number is also the stage code of room templates,
/// and the name is part of the key of a run. 90 to 99 are the stages of special modes.
/// </summary>
public enum StageType
{
    None = 0,
    Tutorial = 5,
    Camp = 6,
    Prison = 11,
    Sewer = 12,
    Library = 21,
    Kitchen = 24,
    Training = 25,
    Harbor = 26,
    ClockTower = 31,
    Garden = 32,
    ForbiddenForest = 33,
    Cethedral = 34,
    DesolateMausoleum = 41,
    WhiteNightSnowfield = 42,
    RedCanyon = 43,
    FadedRoyalCapital = 44,
    Gate = 45,
    GoldenGhoul = 91,
    Classic = 92,
    PvP = 93,
    BorderBlockade = 94,
    Stardust = 95,
    StoneDaily = 96,
    TrialOfBlasphemer = 97,
    IcePuzzle = 98,
    Sokoban = 99,
}
