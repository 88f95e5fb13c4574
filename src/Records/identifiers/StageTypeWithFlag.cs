/// <summary>The stages in which something may appear: any union of bits.</summary>
[Flags]
public enum StageTypeWithFlag
{
    None = 0,
    Camp = 1,
    Prison = 2,
    Sewer = 4,
    Library = 8,
    Kitchen = 16,
    Training = 32,
    ClockTower = 64,
    Garden = 128,
    ForbiddenForest = 256,
    Cethedral = 512,
    DesolateMausoleum = 1024,
    WhiteNightSnowfield = 2048,
    RedCanyon = 4096,
    FadedRoyalCapital = 8192,

    /// <summary>Came later than its neighbours, so its bit does not follow <see cref="Training"/>.</summary>
    Harbor = 16384,
    Gate = 32768,
}
