using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Xunit;

/// <summary>
/// A hero in the camp, on the real server, who enters special modes. The game can be closed and started again.
/// </summary>
public sealed class ModeGame : IDisposable
{
    /// <summary>From the end of a mode to the camp, also when the server is silent.</summary>
    public const float SoonSeconds = 15;

    readonly WallClock _time = new(WallClock.SomeDay);
    readonly OwnServer _server;

    public ModeGame()
    {
        _server = new(_time);
        Driver = Start();
    }

    public ForgetfulFiles Files { get; } = new();
    public GameDriver Driver { get; private set; }

    public static GameManager Run => GameManager.Instance;
    public static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    public static UserCurrencyManager Purse => UserCurrencyManager.Instance;
    public static TransitionCanvasManager Covers => TransitionCanvasManager.Instance;

    /// <summary>The hero enters the mode, and comes into its first room.</summary>
    public void Enter(GameModeType mode, int level = 1, int multiplier = 1)
    {
        BeDeveloper();
        Assert.True(Driver.Ask(_ => ModeTrial.Enter(mode, level, multiplier)));
        WaitForRun();
    }

    public void WaitForRun() => Driver.StepUntil(() => Whereabouts.IsInRun, maxSeconds: 15);

    /// <summary>The server takes the player for a developer, to whom every mode is open.</summary>
    public void BeDeveloper()
    {
        Task marked = _server.MarkDeveloper(AuthRuntimeContext.Uid);
        Driver.StepUntil(() => marked.IsCompletedSuccessfully, maxSeconds: 60);
    }

    /// <summary>All stages of the first chapter up to that one, counted from 0, lie behind him.</summary>
    public void Clear(int stage)
    {
        BeDeveloper();
        Driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(stage, ct));
        Driver.Ask(ct => CampaignProgressService.RefreshAsync(ct));
    }

    /// <summary>Walks north out of the camp, until that popup opens behind the gate.</summary>
    public void WalkTo(PopupUI opened)
    {
        Driver.StepUntil(
            () =>
            {
                Driver.Press(Key.W);
                return opened.IsOpen;
            },
            maxSeconds: 20
        );
        Driver.Run(0.7f);
    }

    /// <summary>In a challenge: the last boss of all falls, and the result is still to come.</summary>
    public void FellLastBoss()
    {
        Save.Progress.currentFloorInStage = 8;
        Run.MoveToNextFloor();
        Driver.StepUntil(static () => Run is { onTransition: false, CurrentRoom.Type: RoomType.Boss }, 15);
        Save.Progress.classicRun.currentSegmentIndex = 3;
        Driver.ClearRoom();
    }

    /// <summary>The hero falls in the old challenge.</summary>
    public static void FallBehindBossOn(int floor)
    {
        Save.Progress.classicRun.highestCheckpointFloorClearedThisRun = floor;
        Run.ActivePlayer.ForceKill();
    }

    /// <returns>The name by which the board knows the blessing.</returns>
    public string LayBlessing() => Driver.Lay(4, new(Driver.Content.Get<Bless>("long-sword"), 1)).InstanceID;

    /// <summary>The blessings that the hero has prepared in the camp.</summary>
    public static string Camp() =>
        string.Join(' ', Save.Runtime.bingo3x3.Concat(Save.Runtime.blessings.Select(one => one.instanceId)))
        + string.Join("", BingoManager.Instance.GetCursedSlots())
        + Save.Progress.campBlessSeed;

    /// <summary>Lets time pass on the server, which believes in no run that was too short.</summary>
    public void LetTimePass(double seconds) => _time.Begin += TimeSpan.FromSeconds(seconds);

    /// <returns>The button that leads home from the result.</returns>
    public Button WaitForVictory()
    {
        Button goOn = Covers.resultPanel.victoryConfirmButton;
        Driver.StepUntil(() => goOn is { Object.IsActive: true, isPressable: true }, 10);
        return goOn;
    }

    /// <summary>Reads the result and comes home to the camp.</summary>
    /// <returns>What the result has promised; the score of a raid.</returns>
    public string Confirm(bool isVictory, float maxSeconds = 40)
    {
        ResultPanel results = Covers.resultPanel;
        if (Save.CurrentGameMode == GameModeType.BorderBlockade)
            return GoHome(
                results.borderBlockadeConfirmButton,
                () => results.borderBlockadeFinalScoreText.Value,
                maxSeconds
            );
        return isVictory
            ? GoHome(results.victoryConfirmButton, () => AmountsOf(results.victoryRewardSlots), maxSeconds)
            : GoHome(results.defeatConfirmButton, () => AmountsOf(results.defeatRewardSlots), maxSeconds);
    }

    /// <summary>As after a kill: what isn't on the disk is gone.</summary>
    /// <param name="isAsked">Whether an interrupted run goes on; the question is left to the test.</param>
    public void Restart(bool isAsked = false)
    {
        Driver.Dispose();
        Driver = Start(isAsked);
    }

    /// <summary>How many keys the server counts.</summary>
    public int GoldenKeys() => Driver.Ask(ct => BackendClients.Wallet.GetKeysAsync(ct)).goldenKey;

    public void Dispose()
    {
        Driver.Dispose();
        _server.Dispose();
    }

    string GoHome(Button goOn, Func<string> read, float maxSeconds)
    {
        string promised = "";
        Driver.StepUntil(
            () =>
            {
                if (goOn is { Object.IsActive: true, isPressable: true })
                {
                    promised = read();
                    Driver.Click(goOn);
                }
                return Whereabouts.IsHome;
            },
            maxSeconds
        );
        return promised;
    }

    /// <summary>What the slots show, but for shells, which are found by chance.</summary>
    static string AmountsOf(ResultPanel.ResultRewardSlotDisplay[] slots) =>
        string.Join(
            ' ',
            slots
                .Where(slot => slot is { Object.IsOn: true, iconImage.picture.Name: not "icons/shell" })
                .Select(slot => slot.amountText.Value)
        );

    GameDriver Start(bool isAsked = false)
    {
        GameDriver driver = GameDriver.Start("1.Game", files: Files, server: new LastingServer(_server));
        driver.SignIn();
        driver.Ask(_ => Purse.SyncBalancesAsync(silent: true));
        driver.Ask(_ => Purse.RefreshKeysFromCloudAsync(showLoading: false));
        Task settled = EventAttemptPendingStore.RetryAbandonedV2RefundsAsync();
        driver.StepUntil(() => settled.IsCompleted, maxSeconds: 10);
        driver.StepUntil(
            () => isAsked ? Popups.Get<ContinuePopup>().IsOpen : !Run.InGamePlayPauseCheck(),
            maxSeconds: 10
        );
        if (isAsked)
            driver.Run(0.5f);
        return driver;
    }
}
