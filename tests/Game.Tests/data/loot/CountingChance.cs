/// <summary>Always draws the same number, and knows how often it was asked.</summary>
public sealed class CountingChance(double number = 0.5) : IChance
{
    public int Draws { get; private set; }

    public float Part() => (float)NextDouble();

    public int Next(int least, int below) => least + (int)(NextDouble() * (below - least));

    public double NextDouble()
    {
        Draws++;
        return number;
    }
}
