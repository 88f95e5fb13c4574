using Engine;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Signs in whoever plays already, beside the game. He is asked nothing and waits for nothing; a server that is away is
/// tried until it is there.
/// </summary>
public static class GuestEntry
{
    static readonly IReadOnlyList<int> _waitSeconds = [2, 4, 8, 30, 60];

    /// <summary>
    /// Who has played here before is known without any server. His camp is his from the first step on; all else can
    /// wait until he sees it.
    /// </summary>
    public static void Recognise()
    {
        if (Game.Of<IdentityService>().CurrentUser is { } known)
            AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = known });
    }

    /// <summary>
    /// For somebody who plays on this device for the first time. All that needs an account begins when he has one.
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
                    // Asked for on another device. The title lets him think again, before he plays for nothing.
                    ServerNotices.Instance.TellAtSafePoint(static () =>
                        ConnectionNotices.RestartToTitle("deletion_requested")
                    );
                    return;
                case AutoSignInResult.Success or AutoSignInResult.Skipped:
                    return;
                case AutoSignInResult.DeferredGuestEntry:
                    await auth.StartBackgroundGuestAuthAsync();
                    return;
                // Only he can answer that, and not in the middle of a game.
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
