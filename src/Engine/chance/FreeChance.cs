namespace Engine;

/// <summary>
/// For sparks, voices and whatever may differ from one play to the next. A seed still repeats a whole test or demo.
/// </summary>
public sealed class FreeChance(int? seed = null) : IChance
{
    readonly Random _random = seed is { } known ? new Random(known) : new Random();

    public float Part() => _random.Next(0, (1 << 24) + 1) / (float)(1 << 24);

    public double NextDouble() => _random.NextDouble();

    public int Next(int least, int below) => below <= least ? least : _random.Next(least, below);
}
