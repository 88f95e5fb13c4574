/// <summary>A run against waves.</summary>
public static class WaveRules
{
    /// <summary>Two with waves, and the boss behind them.</summary>
    public const int Floors = 3;
}
