/*
 * Sets up a running game in the camp with the moon festival on, and takes the player through it by
 * clicks, keys and blows. The stages build on each other: the constructor opens the list of modes,
 * OpenEntry the festival's popup, Enter goes on to the timing measurement, and EnterSong skips
 * that. PlayToEnd then queues the blows and steps until the run is finished. Server answers for
 * the backend, and Borrowed gives a text to compare before and after a visit.
 */
using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>A player in the camp while the moon festival is on. He looks at the list of special modes.</summary>
sealed class FestivalNight : IDisposable
{
    readonly Queue<MoonCollectAttackTimeline.Press> _presses = new();

    public FestivalNight(int clearedStage = 20)
    {
        // Speaker comes from a property initializer, which runs before this body, so its mixer is
        // there already.
        Driver = GameDriver.Start("1.Game", sound: Speaker.Mixer, language: "en");
        new SceneObject("Speaker").Add(Speaker);
        Driver.WaitForCamp();
        Driver.SignIn("me");
        // The server, its event and the cleared stage are set before the popup is opened below, so
        // that the list is built with them in place.
        BackendClients.SetGenericEvent(Server);
        Server.Events.events = [Event()];
        Driver.Manager<SaveLoadDataManager>().Server.highestNormalStageCleared = clearedStage;
        Popups.Open<EventModePopupUI>().controller.ShowChallengeTab();
        Driver.Run(1);
    }

    public GameDriver Driver { get; }
    public TestSpeaker Speaker { get; } = new();
    public FestivalServer Server { get; } = new();
    public MoonFestivalPopupController Festival => Driver.Find<MoonFestivalPopupController>();
    public MoonFestivalEnterPopupUI Entry => Popups.Get<MoonFestivalEnterPopupUI>();
    public MoonFesUI Screen => Driver.Find<MoonFesUI>();
    public TransitionCanvasManager Covers => Driver.Find<TransitionCanvasManager>();

    /// <summary>All that a visit changes and has to give back: time, screens, camera and music.</summary>
    public string Borrowed
    {
        // As one text, a failed comparison shows which part differs. The camera's position and
        // height are rounded, so a tiny rest of its movement doesn't count.
        get
        {
            Canvas popups = PopupCanvasManager.Instance.Object.Get<Canvas>(),
                hud = FixedCanvasManager.Instance.Object.Get<Canvas>();
            CameraController camera = CameraController.Instance;
            var open = new List<PopupUI>();
            popups.Object.GetAllInChildren(open);
            return $"time {Driver.Game.Clock.Scale}, popups {popups.order} {popups.isHidden} "
                + $"{string.Join(' ', open.Select(static popup => $"{popup.Object.Name} {popup.canvasGroup.alpha}"))}"
                + $", hud {hud.isHidden}, "
                + $"camera {Vector2.Round(camera.Object.Position)} {camera.FixedWorldPosition} "
                + $"{MathF.Round(camera.Object.Get<Camera>().heightInCells, 1)}, waits "
                + $"{GameManager.Instance.InGamePlayPauseCheck()}, music "
                + $"{SoundManager.Instance.BgmDirector.IsHushed}";
        }
    }

    /// <summary>
    /// Made anew at each call, so a test can change its own event without touching another's.
    /// </summary>
    public static GenericEventStatus Event() =>
        new()
        {
            eventId = "moon",
            resourceId = MoonFestivalRules.ResourceId,
            currencyItemId = "2049",
            active = true,
            minigameEnabled = true,
            minigameRewardsAvailable = true,
            minigameRemaining = 1200,
        };

    public void OpenEntry()
    {
        Driver.Click(Festival.slotButton);
        Driver.Run(1);
    }

    /// <summary>Leaves the choice of songs.</summary>
    public void TurnBack()
    {
        Driver.Press(Key.Escape);
        Driver.Run(1);
    }

    /// <summary>Enters the festival, up to where the player's timing is measured.</summary>
    public void Enter()
    {
        OpenEntry();
        Driver.Click(Entry.enterButton);
        // The measurement is reached when the festival runs and the game's time stands still; the
        // first alone could hold while time still moves.
        Driver.StepUntil(() => MoonFestivalPlayController.IsRunning && Driver.Game.Clock.Scale == 0, 12);
        Driver.Run(1);
    }

    /// <summary>Skips that, up to the first beat of the song.</summary>
    public void EnterSong()
    {
        Enter();
        Driver.Click(Screen.skip);
        // An unfinished run isn't enough, as it could still be that of the calibration.
        Driver.StepUntil(() => Session.PlayRun is { Finished: false } && !Session.IsCalibration, 5);
    }

    /// <summary>
    /// Throws while the screen has no session, so Enter or EnterSong has to come before anything
    /// that plays.
    /// </summary>
    public MoonCollectSession Session => Screen.Session ?? throw new InvalidOperationException("Nobody plays.");

    /// <summary>Strikes whatever the song wants until it is over.</summary>
    public void PlayToEnd()
    {
        // Kept in a variable, so the loop below waits for the end of this very run even if the
        // session moves on to another. The loop has no limit of its own.
        MoonCollectRhythmRun run = Session.PlayRun;
        foreach (MoonCollectAttackTimeline.Press press in SongPlayer.WantedBy(run).OrderBy(press => press.time))
            _presses.Enqueue(press);
        while (!run.Finished)
            Step();
    }

    public void Step()
    {
        // A blow is struck just before the step in which it falls due, so up to one step early.
        // Attack takes no time, so it can't be placed more finely.
        while (
            _presses.TryPeek(out MoonCollectAttackTimeline.Press next)
            && next.time - Session.PlayTime < Clock.StepSeconds
        )
        {
            _presses.Dequeue();
            Session.Attack(next.direction);
        }
        Driver.Step();
    }

    public void Dispose() => Driver.Dispose();
}
