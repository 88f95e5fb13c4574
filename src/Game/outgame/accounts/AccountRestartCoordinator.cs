using Engine;

namespace OutGame.Auth;

/// <summary>Whether the game is on its way from one account to another.</summary>
public static class AccountRestartCoordinator
{
    public static bool IsAccountTransitionActive() => Game.Find<Target>() is not null;
    public static bool TargetMatches(string? uid) => !string.IsNullOrEmpty(uid) && Game.Find<Target>()?.Uid == uid;
    public static void SetTargetUid(string targetUid) => Game.Current.Add(new Target(targetUid));

    /// <summary>A sign-in that was given up has ended after all, and put somebody else in the place of him who was meant.</summary>
    public static bool IsAuthStateBroken(out string reason) => (reason = Game.Find<Target>()?.Broken ?? "<none>") != "<none>";

    internal static void NoteLateCommit(string mode)
    {
        if (Game.Find<Target>() is { } target && !TargetMatches(Game.Of<IdentityService>().CurrentUser?.UserId)) target.Broken = $"late_{mode}";
    }

    /// <summary>He plays in his account.</summary>
    public static void Complete(string reason) => End($"is done: {reason}");

    /// <summary>He stays where he was.</summary>
    public static void FailAndRollback(string reason) => End($"has failed: {reason}");

    /// <summary>Tells one attempt to sign in from the next, also when it ends late.</summary>
    public static int NextCredentialCommitGeneration() => ++Game.Own<Commits>().Last;

    static void End(string how)
    {
        if (Game.Find<Target>() is not { } target) return;
        Log.Warning($"[ACCT-RESTART] the way to another account {how}");
        Game.Current.Remove(target);
    }

    sealed class Target(string uid)
    {
        public string Uid => uid;

        /// <summary>Null as long as nobody else has come between.</summary>
        public string? Broken { get; set; }
    }

    sealed class Commits
    {
        public int Last { get; set; }
    }
}
