using System.Text.Json;

/// <summary>
/// Measures what whole runs cost, one after the other in one program: the longest step, and whether memory goes on
/// growing.
/// </summary>
static class RunTimes
{
    const int Runs = 20,
        Early = 10;

    public static IReadOnlyList<(string Name, double Value)> Measure(string soak)
    {
        using JsonDocument told = JsonDocument.Parse(Published.Run(soak, ["--whole-runs", $"{Runs}", "--unwatched"]));
        JsonElement steps = told.RootElement.GetProperty("stepMilliseconds"),
            megabytes = told.RootElement.GetProperty("megabytes");
        return
        [
            ($"Longest step of {Runs} whole runs, ms", steps.GetProperty("most").GetDouble()),
            ("99 of 100 steps are below, ms", steps.GetProperty("of99In100").GetDouble()),
            ($"Memory in use after {Early} whole runs, MB", megabytes[Early - 1].GetDouble()),
            ($"Memory in use after {Runs} whole runs, MB", megabytes[Runs - 1].GetDouble()),
        ];
    }
}
