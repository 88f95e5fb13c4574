using System.Globalization;
using System.Text.RegularExpressions;

/// <summary>Measures what the first picture costs, by the figures that the game writes into its log.</summary>
static partial class StartTimes
{
    const int Starts = 20,
        StartsForOneLarger = 3;

    /// <summary>What the figures in that line of the log mean, in their order.</summary>
    static readonly string[] _names =
    [
        "Start to first picture, s",
        "Draw calls of a picture",
        "Work until then, s",
        "Memory then, MB",
        "Allocated until then, MB",
        "Methods compiled until then",
    ];

    /// <summary>The place of the memory among these figures.</summary>
    const int MemoryFigure = 3;

    static readonly string[] _windows = ["540x960", "1920x1080"];

    /// <summary>
    /// The median of each figure, by its name. Memory hardly differs from start to start, so each size of the window
    /// needs only one.
    /// </summary>
    public static IReadOnlyList<(string Name, double Median)> Measure(string program)
    {
        string folder = Directory.CreateTempSubdirectory("bench-").FullName,
            demo = Path.Combine(folder, "start.demo"),
            shortDemo = Path.Combine(folder, "short.demo");
        File.WriteAllText(demo, "until warrior\nwait 0.1\nquit");
        // With twice the content nobody can sign in, and no warrior comes.
        File.WriteAllText(shortDemo, "wait 0.1\nquit");
        try
        {
            string twice = Path.Combine(folder, "twice"),
                larger = TwiceTheContent.Make(twice, program);
            List<double[]> starts = [],
                largerStarts = [];
            // They take turns, so that whatever slows the machine down meanwhile slows both.
            for (int i = 0; i <= Starts; i++)
            {
                starts.Add(Start(program, demo, folder));
                if (i % StartsForOneLarger == 0)
                    largerStarts.Add(Start(larger, shortDemo, twice));
            }
            return
            [
                .. _names.Select((name, i) => (name, Median(starts, i))),
                ("First picture with twice the content, s", Median(largerStarts, 0)),
                .. _windows.Select(size =>
                    (
                        $"Memory then in a window of {size}, MB",
                        Start(program, demo, folder, "--size", size)[MemoryFigure]
                    )
                ),
            ];
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>The median of a figure. The first start reads everything from the disk, so it doesn't count.</summary>
    static double Median(List<double[]> starts, int figure) =>
        starts.Skip(1).Select(start => start[figure]).Order().ElementAt(starts.Count / 2);

    static double[] Start(string program, string demo, string folder, params string[] options)
    {
        Match told = FirstPicture().Match(Published.Run(program, ["--demo", demo, "--data", folder, .. options]));
        return told.Success
            ? [.. told.Groups.Values.Skip(1).Select(figure => double.Parse(figure.Value, CultureInfo.InvariantCulture))]
            : throw new InvalidOperationException("The game showed no picture.");
    }

    [GeneratedRegex(
        @"first picture after ([\d.]+) s in (\d+) draw calls; ([\d.]+) s of work, "
            + @"(\d+) MB in memory, (\d+) MB allocated, (\d+) methods compiled"
    )]
    private static partial Regex FirstPicture();
}
