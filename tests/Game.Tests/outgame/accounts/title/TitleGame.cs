using Engine;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>Starts of the game on one device, each at the title, with a server that outlives them.</summary>
/// <param name="server">That of another device; null for a new one.</param>
sealed class TitleGame(OwnServer? server = null) : IDisposable
{
    public OwnServer Server { get; } = server ?? new();
    public ForgetfulFiles Disk { get; } = new();

    /// <summary>Null while everybody is a guest.</summary>
    public ILoginPage? Page { get; set; }

    /// <summary>Hears what these starts log.</summary>
    public Action<string>? Told { get; set; }

    public static string? Uid => AuthRuntimeContext.ExistingInstance?.FirebaseUid;

    /// <param name="accounts">That of the game before, when this one begins in the same program.</param>
    public GameDriver Start(string scene = "0.Title", AccountPassage? accounts = null)
    {
        GameDriver driver = GameDriver.Start(
            scene,
            files: Disk,
            server: new LastingServer(Server),
            language: "en",
            page: Page,
            accounts: accounts
        );
        driver.Log.Told = Told;
        return driver;
    }

    /// <summary>Makes a guest account on this device, which has agreed to the terms if it is to.</summary>
    public string Join(bool agrees = true, string? server = null)
    {
        using GameDriver driver = Start("dim");
        if (server is not null)
            Game.Of<KeyValueStore>().SetText(OutGame.Backend.BackendEndpoints.PrefBaseUrl, server);
        driver.SignIn();
        if (agrees)
            driver.AgreeToTerms();
        driver.FinishSaving();
        return Uid;
    }

    /// <summary>Waits until the title shows that, and it hears presses.</summary>
    public static T WaitFor<T>(GameDriver driver, float maxSeconds)
        where T : Component
    {
        driver.StepUntil(() => driver.Game.Scenes.Find<T>() is not null, maxSeconds);
        // It comes out of the dark first.
        driver.Run(0.4f);
        return driver.Find<T>();
    }

    /// <summary>The only button that leads on; null if there is none.</summary>
    public static Button? ButtonInSight(GameDriver driver) =>
        TransitionCanvasManager.InstanceOrNone
            is { IsNetworkDisconnectOpen: true, Prompts.networkDisconnectOverlay.confirmButton: { } other }
            ? other
        : driver.Game.Scenes.Find<TitleTermsPopupController>() is { agreeAllAndStartButton: var all } ? all
        : driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton: { Object.IsActive: true } again } ? again
        : null;

    public void Dispose()
    {
        if (server is null)
            Server.Dispose();
    }
}
