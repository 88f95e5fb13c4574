using Engine;
using OutGame.Auth;
using OutGame.Boot;

/// <summary>Starts of the game on one device, each at the title, with a server that outlives them.</summary>
sealed class TitleGame : IDisposable
{
    readonly ForgetfulFiles _disk = new();

    public OwnServer Server { get; } = new(TimeProvider.System);
    public ForgetfulFiles Disk => _disk;

    public static string? Uid => AuthRuntimeContext.ExistingInstance?.FirebaseUid;

    public GameDriver Start(string scene = "0.Title") => GameDriver.Start(scene, files: _disk, server: new LastingServer(Server), language: "en");

    /// <summary>Somebody plays here and has agreed to the terms, if he is to.</summary>
    public string Join(bool agrees = true, string? server = null)
    {
        using GameDriver driver = Start("dim");
        if (server is not null) Game.Of<KeyValueStore>().SetText(OutGame.Backend.BackendEndpoints.PrefBaseUrl, server);
        driver.SignIn();
        if (agrees) driver.Ask(ct => OutGame.Backend.BackendClients.Auth.AcceptTermsAsync(new() { acceptedTermsVersion = "1", acceptedPrivacyVersion = "1" }, ct));
        driver.FinishSaving();
        return Uid!; // He has just signed in.
    }

    public static bool IsInCamp => GameManager.InstanceOrNone is { CurrentState: GameManager.GameState.Camp, onTransition: false, ActivePlayer.ThisGrid: not null };

    /// <summary>Nothing leads on but this button.</summary>
    public static Button? ButtonInSight(GameDriver driver) =>
        TransitionCanvasManager.InstanceOrNone is { IsNetworkDisconnectOpen: true, networkDisconnectOverlay.confirmButton: { } other } ? other
        : driver.Game.Scenes.Find<TitleTermsPopupController>() is { agreeAllAndStartButton: var all } ? all
        : driver.Game.Scenes.Find<BootStatusPanel>() is { primaryButton: { Object.IsActive: true } again } ? again : null;

    public void Dispose() => Server.Dispose();
}
