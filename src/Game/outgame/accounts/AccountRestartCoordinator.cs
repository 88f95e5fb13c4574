using Engine;

namespace OutGame.Auth;

/// <summary>Whether the game is on its way from one account to another.</summary>
public static class AccountRestartCoordinator
{
    public static bool IsAccountTransitionActive() => Game.Find<Target>() is not null;
    public static bool TargetMatches(string? uid) => !string.IsNullOrEmpty(uid) && Game.Find<Target>()?.Uid == uid;
    public static void SetTargetUid(string targetUid) => Game.Current.Add(new Target(targetUid));

    sealed record Target(string Uid);
}
