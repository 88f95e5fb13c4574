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

    /// <summary>Takes an error of a game for a problem, unless it had no power.</summary>
    public void Hear(string error, bool hasPower) => Expect(!hasPower, error);

    /// <summary>Takes over all that the game has logged as an error until now.</summary>
    public void TakeErrors(GameDriver driver, string where)
    {
        foreach (string error in driver.Log.Errors)
            Add($"{where}: {error}");
        driver.Log.Errors.Clear();
        driver.Log.Warnings.Clear();
    }

    public void Expect(bool isRight, string problem)
    {
        if (!isRight)
            Add(problem);
    }
}
