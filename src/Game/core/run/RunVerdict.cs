/// <summary>The server's answer to the report that a run has ended.</summary>
/// <param name="Refusal">
/// Why this end doesn't count: the server's own word, or <see cref="EndedElsewhere"/>. Null when it counts.
/// </param>
/// <param name="StarSeeds">How many it has paid; null when the device gives them.</param>
/// <param name="ForFirstClear">What it has paid besides; null when it names nothing.</param>
public sealed record RunVerdict(
    string? Refusal,
    int? StarSeeds = null,
    IReadOnlyList<RewardPopup.RewardItemData>? ForFirstClear = null
)
{
    /// <summary>
    /// The hero has fallen in this run on another device, and was paid for that, or a sweep there has ended it.
    /// </summary>
    public const string AlreadyDefeated = "ERR_RUN_ALREADY_DEFEATED";

    /// <summary>The hero has won in this run on another device.</summary>
    public const string AlreadyEnded = "ERR_RUN_ALREADY_ENDED";

    /// <summary>
    /// The server agrees, but it has paid before for the same run, which ended just as well on another device.
    /// </summary>
    public const string EndedElsewhere = "ENDED_ELSEWHERE";

    static readonly IReadOnlyList<string> _passing = ["timeout", "timed out", "network", "unavailable", "503"];

    /// <summary>Asked again later, the server may well say yes. A refusal without a reason is for good.</summary>
    public static bool MayPass(string error) =>
        error
            is "ERR_RUN_SESSION_PENDING"
                or "ERR_RUN_SESSION_MISMATCH"
                or "ERR_RUN_ID_MISMATCH"
                or "NULL_RESPONSE"
                or "TASK_CANCELED"
        || error.StartsWith("BOSS_KILL_RETRY:", StringComparison.Ordinal)
        || _passing.Any(word => error.Contains(word, StringComparison.OrdinalIgnoreCase));
}
