/*
 * Plays the given days through Month.Play with a fixed seed and 50 lies, prints the counts, and
 * returns 0 only if nothing was found wrong.
 */
using System.Diagnostics;
using System.Text.Json;
using Server;

/// <summary>Many lies for each run, through many days.</summary>
static class LiarMonth
{
    [Trial("--liar", "lets a liar and an honest bot play through the same days, and compares what they own")]
    public static async Task<int> Run(int days)
    {
        long start = Stopwatch.GetTimestamp();
        (List<string> wrong, int runs, int lies) = await Month.Play(ServerContent.Read(), days, lies: 50, seed: 2);
        // No more than 50 mistakes are spelled out, on the error stream to keep the JSON apart;
        // the count below covers them all.
        foreach (string mistake in wrong.Take(50))
            Console.Error.WriteLine(mistake);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    days,
                    runs,
                    lies,
                    wrong = wrong.Count,
                    seconds = Math.Round(Stopwatch.GetElapsedTime(start).TotalSeconds),
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }
}
