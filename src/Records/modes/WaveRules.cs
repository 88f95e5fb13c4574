/// <summary>A run against waves.</summary>
public static class WaveRules
{
    /// <summary>Two floors with waves, and then the boss.</summary>
    public const int Floors = 3;
}
