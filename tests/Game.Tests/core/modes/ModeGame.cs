using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>A hero in the camp, on the real server, who enters special modes. The game can be closed and started again.</summary>
public sealed class ModeGame : IDisposable
{
    readonly ForgetfulFiles _files = new();
    readonly OwnServer _server = new(TimeProvider.System);

    public ModeGame() => Driver = Start();

    public GameDriver Driver { get; private set; }

    // Part of every game.
    public static GameManager Run => GameManager.Instance!;
    public static SaveLoadDataManager Save => SaveLoadDataManager.Instance!;
    public static UserCurrencyManager Purse => UserCurrencyManager.Instance!;
    public static TransitionCanvasManager Covers => TransitionCanvasManager.Instance!;

    /// <summary>Into its first room, once it has begun.</summary>
    public void Enter(GameModeType mode, int level = 1, int multiplier = 1)
    {
        Assert.Null(Driver.Ask(_ => ModeTrial.Enter(mode, level, multiplier)));
        Driver.StepUntil(() => Run is { CurrentState: GameManager.GameState.InRun, onTransition: false } && Run.CurrentRoomPhase != GameManager.RoomPhase.None, maxSeconds: 15);
    }

    /// <summary>As after a kill: what isn't on the disk is gone.</summary>
    public void Restart()
    {
        Driver.Dispose();
        Driver = Start();
    }

    /// <summary>How many keys the server counts.</summary>
    public int GoldenKeys() => Driver.Ask(ct => OutGame.Backend.BackendClients.Wallet.GetKeysAsync(ct)).goldenKey;

    public void Dispose()
    {
        Driver.Dispose();
        _server.Dispose();
    }

    GameDriver Start()
    {
        GameDriver driver = GameDriver.Start("1.Game", files: _files, server: new LastingServer(_server));
        if (!Save.IsInitialized) Save.InitializeFromLocal();
        Task entry = GuestEntry.SignInAsync();
        driver.StepUntil(() => entry.IsCompleted, maxSeconds: 5);
        driver.Ask(_ => Purse.SyncBalancesAsync(silent: true));
        driver.Ask(_ => Purse.RefreshKeysFromCloudAsync(showLoading: false));
        Task settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        driver.StepUntil(() => settled.IsCompleted, maxSeconds: 10);
        driver.StepUntil(() => !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        return driver;
    }
}
