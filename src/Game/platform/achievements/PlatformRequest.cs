namespace OutGame.Platform;

/// <summary>The one question to the platform that waits for its answer.</summary>
/// <param name="achievementId">Null for a sign-in.</param>
/// <param name="generation">Of the tracker, when it was asked.</param>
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

    /// <summary>While the platform's own screen lies over the game, no time passes for a sign-in.</summary>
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
