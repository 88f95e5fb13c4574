using Engine;

namespace OutGame.Auth;

/// <summary>
/// Remembers a sign-in that took too long. It goes on and may change who plays, so no other one begins until it has
/// ended and <see cref="LateSignIns"/> has taken care of it.
/// </summary>
sealed class CredentialCommits
{
    Task? _pending;

    public bool IsPending => _pending is not null;

    /// <summary>Null until the sign-in that took too long has ended.</summary>
    public CompletedCredentialCommit? Completed { get; private set; }

    /// <param name="mode">The purpose in words, for the log and for others who build on the game.</param>
    /// <param name="expectedTargetUid">Whose account it must be; null for any.</param>
    /// <exception cref="AuthCommitTimeoutException">The sign-in took too long, and goes on.</exception>
    public async Task<T> Await<T>(
        Task<T> commit,
        TimeSpan limit,
        SignInPurpose purpose,
        string mode,
        string? expectedTargetUid
    )
    {
        int generation = AccountRestartCoordinator.NextCredentialCommitGeneration();
        try
        {
            return await commit.WaitAsync(limit, Game.Current.Clock);
        }
        catch (TimeoutException) when (commit.IsCompleted)
        {
            return await commit;
        }
        catch (TimeoutException)
        {
            _pending = commit;
            Completed = null;
            _ = Note(
                commit,
                new(commit, generation, purpose, mode, AuthRuntimeContext.Instance.FirebaseUid, expectedTargetUid)
            );
            string late = $"{mode} timed out (gen={generation}, {limit.TotalSeconds:0}s)";
            Log.Warning($"[auth] {late}; it goes on");
            throw new AuthCommitTimeoutException(late);
        }
    }

    public void ClearIfMatch(Task commit)
    {
        if (_pending != commit)
            return;
        _pending = null;
        Completed = null;
    }

    async Task Note(Task commit, CompletedCredentialCommit completed)
    {
        // WhenAny doesn't throw when the sign-in fails. LateSignIns looks at how it has ended.
        await Task.WhenAny(commit);
        // Another sign-in may be pending by now.
        if (_pending == commit)
            Completed = completed;
    }
}

/// <summary>Why a sign-in was begun. That decides what becomes of it when it ends too late.</summary>
public enum SignInPurpose
{
    /// <summary>To play as a guest.</summary>
    Guest,

    /// <summary>To play in the account of a login.</summary>
    Login,

    /// <summary>To link a login to the account that plays.</summary>
    Link,

    /// <summary>To prove that the remembered account is his.</summary>
    Proof,
}

/// <summary>A sign-in that has ended after all.</summary>
/// <param name="Mode">The purpose in words, for the log and for others who build on the game.</param>
/// <param name="SourceUid">The account that played when the sign-in was given up; null for none.</param>
/// <param name="ExpectedTargetUid">The account that it was to sign in; null for any.</param>
public sealed record CompletedCredentialCommit(
    Task Task,
    int Generation,
    SignInPurpose Purpose,
    string Mode,
    string? SourceUid,
    string? ExpectedTargetUid
);
