using System.Text.Json;
using System.Text.Json.Nodes;

/// <summary>The problems that a trial finds. All are counted, and the first of them are printed at once.</summary>
sealed class Findings
{
    const int MostTold = 50;

    public int Count { get; private set; }

    public void Add(string problem)
    {
        if (Count++ < MostTold)
            Console.Error.WriteLine(problem);
    }

    /// <summary>
    /// Counts an error that a game has logged, unless its power had failed: then errors are expected.
    /// </summary>
    public void Hear(string error, bool hasPower)
    {
        if (hasPower)
            Add(error);
    }

    /// <summary>Counts all errors that the game has logged until now, and clears its log.</summary>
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

    /// <summary>Ends a trial: writes all its figures in one line, and how many problems there were.</summary>
    /// <returns>What the trial returns.</returns>
    public int Tell(params object[] figures)
    {
        JsonObject line = [];
        foreach (object some in figures)
        foreach ((string name, JsonNode? value) in JsonSerializer.SerializeToNode(some).AsObject())
            line[name] = value?.DeepClone();
        line["wrong"] = Count;
        Trials.Tell(line);
        return Count == 0 ? 0 : 1;
    }
}
