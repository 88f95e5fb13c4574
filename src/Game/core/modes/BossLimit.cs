/// <summary>What happens when the time of a boss is over.</summary>
public enum BossLimit
{
    /// <summary>He becomes stronger.</summary>
    Enrages,

    /// <summary>The mode is lost.</summary>
    Loses,

    /// <summary>His time is never over.</summary>
    None,
}
