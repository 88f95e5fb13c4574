using Engine;
using OutGame.Boot;

namespace OutGame.Auth;

/// <summary>
/// Signs in beside the game, while the player plays already: whoever has an account here, and with
/// <see cref="GuestSession"/> also those who have none. If the server is away, it is tried again and again.
/// </summary>
public static class BackgroundSignIn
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
        for (int tries = 0; ; tries++)
        {
            if (AfterLast(await AuthManager.Instance.Automatic.TryOrAsk()) is { } end)
            {
                await end();
                return;
            }
            await Task.Delay(
                TimeSpan.FromSeconds(_waitSeconds[Math.Min(tries, _waitSeconds.Count - 1)]),
                Game.Current.Clock
            );
        }
    }

    /// <summary>What follows the last try; null when the next one may still work.</summary>
    static Func<Task>? AfterLast(AutoSignInResult result) =>
        result switch
        {
            AutoSignInResult.Success => AskWhetherItGoes,
            AutoSignInResult.Skipped => static () => Task.CompletedTask,
            AutoSignInResult.DeferredGuestEntry => AuthManager.Instance.StartBackgroundGuestAuthAsync,
            AutoSignInResult.ManualReauthRequired => AskAtNextStart,
            AutoSignInResult.Failed or AutoSignInResult.RetryableFailure or AutoSignInResult.BlockedByInitialization =>
                null,
        };

    /// <summary>
    /// If the deletion of the account was asked for on another device, the title lets the player think again, before he
    /// plays for nothing.
    /// </summary>
    static Task AskWhetherItGoes()
    {
        if (AuthRuntimeContext.Instance.AccountStatus == AccountStatusValues.DeletionRequested)
            ServerNotices.Instance.TellAtSafePoint(static () => ConnectionNotices.RestartToTitle("deletion_requested"));
        return Task.CompletedTask;
    }

    /// <summary>Only the player can prove who he is. His game isn't interrupted for that.</summary>
    static Task AskAtNextStart()
    {
        StartScene.AskFirst();
        return Task.CompletedTask;
    }
}
