using Engine;

/// <summary>A chance that always draws the same.</summary>
public sealed class FixedChance(double draw) : IChance
{
    public float Part() => (float)draw;

    public double NextDouble() => draw;

    public int Next(int least, int below) => least;
}
