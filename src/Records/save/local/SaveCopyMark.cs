using System.Globalization;

/// <summary>
/// What this save knows of the server's copy. It lies in the save, so whoever loses that, or puts an old one back, is
/// told everything anew.
/// </summary>
public sealed class SaveCopyMark
{
    /// <summary>In place of <see cref="seen"/>: whoever has begun anew wants none of what was before.</summary>
    public const string Any = "*";

    /// <summary>
    /// Made by chance with the first copy after each start; empty before. A copied folder would take a lasting one
    /// along.
    /// </summary>
    public string device = "";

    /// <summary>How many were made since then.</summary>
    public int number;

    /// <summary>
    /// The last copy of each of the last starts before, by its name. Whatever the server has of those is in this save.
    /// </summary>
    public List<string> earlier = [];

    /// <summary>
    /// The last one of another device that went into this save, by the time at which the server got it.
    /// </summary>
    public string seen = "";

    /// <summary>
    /// The same copy by its device and number: a player who finds his own newest copy there knows that all since then
    /// was played on top of it.
    /// </summary>
    public string from = "";

    /// <summary>The run that came with it.</summary>
    public string fromRun = "";

    /// <summary>
    /// Where the run stood in the newest one of this device, which copies hold what was bought for the next run, and
    /// what that is, with a blank between them.
    /// </summary>
    public string run = "";

    public string Name => $"{device}/{number}";

    public SaveCopyMark Copy() => (SaveCopyMark)MemberwiseClone();

    /// <summary>Whether this save has become of that copy, or is the very one.</summary>
    public bool IsBuiltOn(string device, int number) => IsIn(earlier.Append(Name), device, number);

    /// <summary>
    /// Whether this save has become of the copy of that name, also when the copy came from elsewhere.
    /// </summary>
    public bool IsBuiltOn(string name) =>
        Read(name) is var (device, number) && IsIn(earlier.Append(Name).Append(from), device, number);

    /// <summary>As it is sent beside the question for the copy.</summary>
    public override string ToString() => string.Join('/', [Name, seen, .. earlier]);

    /// <summary>Reads what <see cref="ToString"/> has written. Any other text gives the mark of a new save.</summary>
    public static SaveCopyMark Parse(string? text) =>
        text?.Split('/') is [var device, var number, var seen, .. var earlier]
        && int.TryParse(number, CultureInfo.InvariantCulture, out int made)
            ? new()
            {
                device = device,
                number = made,
                seen = seen,
                earlier = [.. earlier.Chunk(2).Select(static name => string.Join('/', name))],
            }
            : new();

    static bool IsIn(IEnumerable<string> names, string device, int number) =>
        device.Length > 0 && names.Any(name => Read(name) is var (made, newest) && made == device && newest >= number);

    static (string Device, int Number)? Read(string name) =>
        name.Split('/') is [var device, var number] && int.TryParse(number, CultureInfo.InvariantCulture, out int made)
            ? (device, made)
            : null;
}
