using OutGame.Auth;
using OutGame.Backend;

/// <summary>The ways in which a test signs its player in.</summary>
public static class SignIns
{
    /// <summary>
    /// Signs in as the game does by itself: as a new player, or as the one who has played on this disk before.
    /// </summary>
    public static void SignIn(this GameDriver driver)
    {
        Task entry = BackgroundSignIn.SignInAsync();
        driver.StepUntil(() => entry.IsCompleted, maxSeconds: 40);
    }

    /// <summary>Signs in as a newcomer in a scene without a start, and reads his save and his purse.</summary>
    public static void SignInWithPurse(this GameDriver driver)
    {
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        driver.Ask(_ => driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true));
    }

    /// <summary>Accepts the first terms. The server forgets an account after a month that has never done so.</summary>
    public static void AgreeToTerms(this GameDriver driver) =>
        driver.Ask(static ct =>
            BackendClients.Auth.AcceptTermsAsync(new() { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" }, ct)
        );

    /// <summary>
    /// Signs in a player whom only the game knows, for tests that answer in place of the server or cut the line.
    /// </summary>
    public static void SignIn(this GameDriver driver, string uid) =>
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = new(uid, _ => Task.FromResult<string?>(uid)) });
}
