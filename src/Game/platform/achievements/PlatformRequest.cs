namespace OutGame.Platform;

/// <summary>The request to the platform that is under way. There is never more than one.</summary>
/// <param name="achievementId">Null for a sign-in.</param>
/// <param name="generation">The generation of the tracker when the request was sent.</param>
/// <param name="deadline">In seconds since the start of the game.</param>
sealed class PlatformRequest(string? achievementId, int generation, double deadline, int diagnosticRequestId)
{
    double? _suspendedAt;

    public string Token { get; } = Guid.NewGuid().ToString("N");
    public string? AchievementId => achievementId;
    public int Generation => generation;
    public int DiagnosticRequestId => diagnosticRequestId;
    public string Kind => achievementId is null ? "authentication" : "unlock";
    public double Deadline { get; private set; } = deadline;

    /// <summary>
    /// Whether the time for an answer stands still. It does for a sign-in while the player isn't in the game, since the
    /// platform's own screen may lie over it.
    /// </summary>
    public bool IsSuspended => _suspendedAt is not null;

    public void FollowAbsence(bool isAway, double now)
    {
        if (achievementId is not null)
            return;
        if (isAway)
            _suspendedAt ??= now;
        else if (_suspendedAt is { } since)
        {
            Deadline += now - since;
            _suspendedAt = null;
        }
    }
}
