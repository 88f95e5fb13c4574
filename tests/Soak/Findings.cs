/// <summary>What a trial finds wrong: all of it counts, and the first of it is told at once.</summary>
sealed class Findings
{
    const int MostTold = 50;

    public int Count { get; private set; }

    public void Add(string problem)
    {
        if (Count++ < MostTold)
            Console.Error.WriteLine(problem);
    }

    /// <summary>A game that has power logs no error.</summary>
    public void Hear(string error, bool hasPower) => Expect(!hasPower, error);

    public void Expect(bool isRight, string problem)
    {
        if (!isRight)
            Add(problem);
    }
}
