using OutGame.Platform;

/// <summary>A platform that answers as it was told to.</summary>
public sealed class ScriptedPlayGames : IPlayGames
{
    /// <summary>
    /// How the next calls are answered, one after the other: with this error, with success if it is empty, and not at
    /// all if it is null. All calls after those succeed.
    /// </summary>
    public Queue<string?> Errors { get; } = [];

    public string PlayerId { get; set; } = "player";

    /// <summary>In the order in which they came.</summary>
    public List<string> Unlocked { get; } = [];

    public int SignIns { get; private set; }

    public void Authenticate(
        string token,
        bool allowUi,
        string diagnosticRunId,
        int diagnosticRequestId,
        Action<PlatformResult?> answer
    )
    {
        SignIns++;
        Answer(error =>
            answer(new(token, error.Length == 0, error.Length == 0 ? PlayerId : null, error, diagnosticRequestId))
        );
    }

    public void Unlock(
        string token,
        string playerId,
        string achievementId,
        string diagnosticRunId,
        int diagnosticRequestId,
        Action<PlatformResult?> answer
    ) =>
        Answer(error =>
        {
            if (error.Length == 0)
                Unlocked.Add(achievementId);
            answer(new(token, error.Length == 0, null, error, diagnosticRequestId));
        });

    void Answer(Action<string> tell)
    {
        string? error = Errors.Count > 0 ? Errors.Dequeue() : "";
        if (error is not null)
            tell(error);
    }
}
