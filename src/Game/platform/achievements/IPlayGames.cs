namespace OutGame.Platform;

/// <summary>
/// The service of a platform on which players show what they have achieved. No desktop has one so far.
/// </summary>
public interface IPlayGames
{
    /// <param name="token">Comes back with the answer.</param>
    /// <param name="allowUi">False for a silent try.</param>
    /// <param name="answer">Called once, on any thread, with a <see cref="PlatformResult"/>.</param>
    void Authenticate(
        string token,
        bool allowUi,
        string diagnosticRunId,
        int diagnosticRequestId,
        Action<PlatformResult?> answer
    );

    /// <inheritdoc cref="Authenticate"/>
    void Unlock(
        string token,
        string playerId,
        string achievementId,
        string diagnosticRunId,
        int diagnosticRequestId,
        Action<PlatformResult?> answer
    );
}

/// <param name="error">"signed_out", "player_changed" or another short word.</param>
public sealed record PlatformResult(
    string token,
    bool ok,
    string? playerId = null,
    string? error = null,
    int diagnosticRequestId = 0
);
