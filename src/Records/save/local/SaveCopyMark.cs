using System.Globalization;

/// <summary>
/// What this save knows of the copies that devices have sent to the server. With it, the game can tell whether a copy
/// is already part of this save, or was played on from it elsewhere. It lies in the save itself: a player who loses
/// that, or puts an old one back, is offered the copies again. docs/copies.md shows all of it by an example.
/// </summary>
/// <remarks>
/// What happens, which fields it changes, and who does that:
/// <list type="bullet">
/// <item>
/// A copy is made: <see cref="number"/> and <see cref="run"/>, and with the first one after a start also
/// <see cref="device"/> and <see cref="earlier"/> (<c>CopyMarks.Next</c> and <c>NextJoined</c>).
/// </item>
/// <item>Copies from here are lost, since another device was faster: the same four (<c>CopyMarks.GoBack</c>).</item>
/// <item>
/// Another save is merged with this one: <see cref="earlier"/>, <see cref="from"/>, <see cref="fromRun"/>,
/// <see cref="thingsFrom"/> and <see cref="run"/> (<c>CopyMarks.JoinMarks</c>).
/// </item>
/// <item>
/// Only what lay ready comes from it: <see cref="thingsFrom"/> and <see cref="run"/> (<c>CopyMarks.JoinThings</c>).
/// </item>
/// <item>
/// The server may replace another device's copy, or has to send it again: <see cref="seen"/> (the three methods below,
/// called by <c>PulledSave</c>, <c>CopyMarks.Confirm</c> and <c>GameCloudSaveAdapter</c>).
/// </item>
/// </list>
/// </remarks>
public sealed class SaveCopyMark
{
    /// <summary>
    /// The value of <see cref="seen"/> for a player who has begun anew, and so wants none of the earlier copies.
    /// </summary>
    public const string Any = "*";

    /// <summary>
    /// A random name of this device, made with the first copy after each start and empty until then. If it lasted, a
    /// copied folder would give the same name to a second device.
    /// </summary>
    public string device = "";

    /// <summary>How many copies were made under that name.</summary>
    public int number;

    /// <summary>
    /// The names of the last copies that earlier starts have made, and of those that came with copies of other devices.
    /// All that the server has of those is in this save.
    /// </summary>
    public List<string> earlier = [];

    /// <summary>
    /// The last copy of another device that went into this save, by the time at which the server got it. The game
    /// changes it by <see cref="MarkSeen"/>, <see cref="AskAgain"/> and <see cref="IgnoreAll"/>, since the server may
    /// then replace that copy.
    /// </summary>
    public string seen = "";

    /// <summary>
    /// The same copy by its device and number. A device that finds its own newest copy here knows that this save was
    /// played on from it.
    /// </summary>
    public string from = "";

    /// <summary>The last run that came here from another device on which he had played it.</summary>
    public string fromRun = "";

    /// <summary>
    /// Copies of other devices of which only what lay ready for the next run came into this save, since their runs went
    /// on there. Named above, they would look as if those runs had gone on here.
    /// </summary>
    public List<string> thingsFrom = [];

    /// <summary>
    /// Where the run stood in the newest copy of this device, which copies hold what was bought for the next run, and
    /// what that is, with spaces between them. Only the game's <c>NewestCopy</c> reads it.
    /// </summary>
    public string run = "";

    public string Name => $"{device}/{number}";

    public SaveCopyMark Copy() => (SaveCopyMark)MemberwiseClone();

    /// <summary>
    /// Nothing more is wanted from the copy that the server got at that time. It isn't sent here again, and the next
    /// copy of this save replaces it: what wasn't taken over is gone from the server.
    /// </summary>
    public void MarkSeen(string sentAt) => seen = sentAt;

    /// <summary>
    /// The server sends the copy of another device again, and refuses those from here until that is taken.
    /// </summary>
    public void AskAgain() => seen = "";

    /// <summary>
    /// The player has begun anew. The next copy of this save replaces whatever the server has, and none is sent here
    /// before.
    /// </summary>
    public void IgnoreAll() => seen = Any;

    /// <summary>
    /// Whether all of that copy is in this save, which may then replace it. <see cref="from"/> doesn't count here: only
    /// <see cref="seen"/> says whether everything was taken over from that one.
    /// </summary>
    public bool Knows(string device, int number) => IsIn(earlier.Append(Name), device, number);

    /// <summary>
    /// Whether the player has gone on with this save after that copy.
    /// </summary>
    public bool IsPlayedOnFrom(string name) => IsIn([.. earlier, Name, from], name);

    /// <summary>Whether what lay ready in that copy came into this save. It may be used up here by now.</summary>
    public bool HasHadThingsOf(string name) => IsPlayedOnFrom(name) || IsIn(thingsFrom, name);

    /// <summary>The form in which it is sent when the game asks for the newest copy.</summary>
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

    static bool IsIn(IEnumerable<string> names, string name) =>
        Read(name) is var (device, number) && IsIn(names, device, number);

    static bool IsIn(IEnumerable<string> names, string device, int number) =>
        device.Length > 0 && names.Any(name => Read(name) is var (made, newest) && made == device && newest >= number);

    static (string Device, int Number)? Read(string name) =>
        name.Split('/') is [var device, var number] && int.TryParse(number, CultureInfo.InvariantCulture, out int made)
            ? (device, made)
            : null;
}
