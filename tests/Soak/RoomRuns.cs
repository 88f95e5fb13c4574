/*
 * Plays room after room through RoomFights, gathers what went wrong and how long building took,
 * and prints a summary. A problem in one room doesn't stop the others, but makes the exit code 1.
 */
using System.Text.Json;

/// <summary>Many <see cref="RoomFights"/> in a row.</summary>
static class RoomRuns
{
    [Trial(
        "--rooms",
        "lets a bot fight for that many rooms, ends the game in the middle of each, and looks whether a new one goes on"
    )]
    public static int Run(int rooms, int seed = 1)
    {
        var milliseconds = new List<double>();
        var wrong = new List<string>();
        for (int room = 0; room < rooms; room++)
            try
            {
                // Each room has a seed of its own: with seed 5 and three rooms they are 5, 6 and
                // 7, and what fails as room 7 can be repeated alone with seed 7.
                if (RoomFights.Play(seed + room, milliseconds) is { } problem)
                    wrong.Add($"room {seed + room}: {problem}");
            }
            catch (Exception problem)
            {
                wrong.Add($"room {seed + room}: {problem}");
            }
        foreach (string problem in wrong.Take(100))
            Console.Error.WriteLine(problem);
        milliseconds.Sort();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    rooms,
                    seed,
                    wrong = wrong.Count,
                    buildMilliseconds = new
                    {
                        median = Kills.At(milliseconds, 0.5),
                        of99In100 = Kills.At(milliseconds, 0.99),
                        most = Kills.At(milliseconds, 1),
                    },
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }
}
