namespace Engine;

/// <summary>Differs from one play to the next. <see cref="SeededChance"/> is for what has to come again.</summary>
public sealed class FreeChance : IChance
{
    readonly Random _random = new();

    public float Part() => _random.Next(0, (1 << 24) + 1) / (float)(1 << 24);

    public double NextDouble() => _random.NextDouble();

    public int Next(int least, int below) => below <= least ? least : _random.Next(least, below);
}
