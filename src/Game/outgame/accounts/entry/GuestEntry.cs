using Engine;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Signs in beside the game, while the player plays already: whoever has an account here, and with
/// <see cref="GuestSession"/> also those who have none. If the server is away, it is tried again and again.
/// </summary>
public static class GuestEntry
{
    static readonly IReadOnlyList<int> _waitSeconds = [2, 4, 8, 30, 60];

    /// <summary>
    /// Recognises a player who has been here before, without any server. So the camp is his from the first step on.
    /// </summary>
    public static void Recognise()
    {
        if (Game.Of<IdentityService>().CurrentUser is { } known)
            AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = known });
    }

    /// <summary>
    /// Makes an account for a player who is here for the first time. All that needs an account begins afterwards.
    /// </summary>
    public static async Task JoinAsync()
    {
        await AuthManager.Instance.StartBackgroundGuestAuthAsync();
        GameInitializationManager.Instance.KickPostAuthWarmup("deferred_guest");
    }

    public static async Task SignInAsync()
    {
        AuthManager auth = AuthManager.Instance;
        for (int tries = 0; ; tries++)
            switch (await auth.TryAutoSignInAsync())
            {
                case AutoSignInResult.Success
                    when AuthRuntimeContext.Instance.AccountStatus == AccountStatusValues.DeletionRequested:
                    // The deletion was asked for on another device. The title lets the player think again, before he
                    // plays for nothing.
                    ServerNotices.Instance.TellAtSafePoint(static () =>
                        ConnectionNotices.RestartToTitle("deletion_requested")
                    );
                    return;
                case AutoSignInResult.Success or AutoSignInResult.Skipped:
                    return;
                case AutoSignInResult.DeferredGuestEntry:
                    await auth.StartBackgroundGuestAuthAsync();
                    return;
                // Only the player can prove who he is. His game isn't interrupted for that, and the next start asks
                // him.
                case AutoSignInResult.ManualReauthRequired:
                case AutoSignInResult.Failed when auth.IsLoginLost:
                    StartScene.AskFirst();
                    return;
                default:
                    await Task.Delay(
                        TimeSpan.FromSeconds(_waitSeconds[Math.Min(tries, _waitSeconds.Count - 1)]),
                        Game.Current.Clock
                    );
                    break;
            }
    }
}
