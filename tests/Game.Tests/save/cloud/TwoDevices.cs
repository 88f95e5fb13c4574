using Engine;
using OutGame.Auth;

/// <summary>Two devices of one player, who goes from one to the other.</summary>
public abstract class TwoDevices : IDisposable
{
    /// <summary>A little longer than the pause between two copies of a save for the server.</summary>
    const float CopySeconds = 31;

    ForgetfulFiles _disk;

    protected TwoDevices()
    {
        _disk = Home = Devices.Add();
        Driver = Start(Home);
        Laptop = Devices.Add();
    }

    protected Devices Devices { get; } = new();
    protected ForgetfulFiles Home { get; }
    protected ForgetfulFiles Laptop { get; }

    /// <summary>The game that is played now.</summary>
    protected GameDriver Driver { get; set; }

    protected static GameManager Run => GameManager.Instance;
    protected static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    protected static string Told => PopupCanvasManager.Instance.systemMessageUI.messageText.Value;
    static string Refused => PopupCanvasManager.Instance.messages.systemMessageUIType2.messageText.Value;
    protected static ContinuePopup? Question => Popups.Get<ContinuePopup>() is { IsOpen: true } open ? open : null;

    public void Dispose()
    {
        Driver.Dispose();
        Devices.Dispose();
        GC.SuppressFinalize(this);
    }

    protected GameDriver Start(ForgetfulFiles disk, AccountPassage? accounts = null, bool tellsNews = false)
    {
        _disk = disk;
        GameDriver driver = Devices.Start(disk, accounts: accounts, tellsNews: tellsNews);
        driver.StepUntil(
            static () =>
                AuthManager.Instance.IsServerSessionReady
                && Run
                    is {
                        CurrentState: GameManager.GameState.Camp,
                        onTransition: false,
                        ActivePlayer.ThisGrid: not null
                    },
            30
        );
        return driver;
    }

    /// <summary>Plays another one of the games that are on at the same time.</summary>
    protected void Play(GameDriver driver)
    {
        Driver = driver;
        Devices.Clock.Game = driver.Game;
        driver.Game.Enter();
    }

    /// <summary>
    /// Closes this game and starts one on that device, which may begin anew with what the server tells.
    /// </summary>
    protected void GoTo(ForgetfulFiles disk)
    {
        Devices.Close(Driver);
        Driver = Start(disk);
        Driver.Run(3);
        if (Driver.Game.Application.RestartScene is null)
            return;
        Devices.Close(Driver);
        Driver = Start(disk);
        Driver.Run(1);
    }

    /// <summary>Plays on until the server has the save of this game.</summary>
    protected void SendCopy()
    {
        Save.Copies.Want();
        AwaitCopy();
    }

    protected void AwaitCopy() => Driver.Run(CopySeconds);

    /// <summary>
    /// Comes back to this game after a rest that is long enough for it to ask what was played elsewhere.
    /// </summary>
    protected void ComeBack()
    {
        Driver.Run(25);
        Driver.Press(Key.LeftShift);
    }

    /// <summary>Also takes words that were read a moment ago.</summary>
    protected void AwaitWords(string text, float maxSeconds) =>
        Driver.StepUntil(
            () => Game.Of<Texts>().Get(text) is var words && (words == Told || words == Refused),
            maxSeconds
        );

    protected void Enter()
    {
        Driver.WaitForPlay();
        Run.OnStageClear();
        WaitForRoom(0);
    }

    protected void Climb(int floor)
    {
        for (int next = Save.CurrentFloorInStage + 1; next <= floor; next++)
        {
            Run.MoveToNextFloor();
            WaitForRoom(next);
        }
    }

    /// <summary>Clears the last floor of the stage.</summary>
    protected static void Win()
    {
        Save.Progress.currentFloorInStage = 9;
        Run.OnStageClear();
    }

    protected void GiveUp()
    {
        Run.GiveUpFromSettingsToKarmaShop();
        Driver.StepUntil(() => !Save.ActiveRun.runInProgress, 30);
    }

    protected void AwaitQuestion()
    {
        // What the game learns from the server may come late, and begins it anew.
        Driver.StepUntil(() => Question is not null || Driver.Game.Application.RestartScene is not null, 10);
        if (Question is null)
            GoTo(_disk);
        Driver.StepUntil(() => Question is not null, 10);
        Driver.Run(1);
    }

    protected (string Run, int Floor) Continue()
    {
        AwaitQuestion();
        Driver.Click(Question.confirmButton);
        Driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(), 20);
        return (Save.ActiveRun.runId, Save.CurrentFloorInStage);
    }

    /// <summary>Goes on with the run on the laptop, while it is still open at home.</summary>
    protected GameDriver LeaveOn()
    {
        Driver.Ask(static _ => UserCurrencyManager.Instance.SyncBalancesAsync(silent: true));
        Enter();
        Climb(1);
        AwaitCopy();
        GameDriver atHome = Driver;
        Driver = Start(Laptop);
        Continue();
        return atHome;
    }

    void WaitForRoom(int floor) =>
        Driver.StepUntil(
            () =>
                !Run.onTransition
                && Run.CurrentRoom?.roomData.floor == floor
                && Run.CurrentRoomPhase != GameManager.RoomPhase.None,
            15
        );
}
