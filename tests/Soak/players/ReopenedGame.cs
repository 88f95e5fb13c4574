using Engine;

/// <summary>
/// A game that can be closed in the middle of a run and opened again. The run must then go on where it was. The times
/// of all its steps are measured, except under covers.
/// </summary>
sealed class ReopenedGame
{
    public const int SlowMilliseconds = 16;
    const float LongestWaitSeconds = 60;

    ForgetfulFiles _files;
    GameDriver? _driver;

    public GameDriver Driver => _driver ?? throw new InvalidOperationException("The game is closed.");
    public bool IsOpen => _driver is not null;
    public GameManager Manager { get; private set; }
    public Findings Wrong { get; } = new();
    public Spread StepTimes { get; } = new();

    /// <summary>What is played, for the findings of a <see cref="Watch"/>. Null while nobody watches.</summary>
    public Func<string>? Watched { get; set; }

    /// <summary>Begins a game for somebody who has never played.</summary>
    public void Begin(int seed)
    {
        Close();
        _files = new();
        Open(seed);
    }

    public void Close()
    {
        if (_driver is null)
            return;
        TakeErrors("closing");
        _driver.Dispose();
        _driver = null;
    }

    /// <summary>Closes the game in the middle of a run, opens it again and continues the run.</summary>
    public void Reopen(int seed, string where)
    {
        SaveLoadDataManager save = Driver.Find<SaveLoadDataManager>();
        string run = save.ActiveRun.runId;
        int floor = save.CurrentFloorInStage;
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
        Driver.FinishSaving();
        Close();
        Open(seed);
        Until(() => Popups.Get<ContinuePopup>().IsOpen, "the question whether the run goes on");
        Driver.Run(0.5f);
        Driver.Click(Popups.Get<ContinuePopup>().confirmButton);
        Until(() => Whereabouts.IsInRun, "the room that was closed");
        save = Driver.Find<SaveLoadDataManager>();
        Wrong.Expect(
            save.ActiveRun.runId == run && save.CurrentFloorInStage == floor,
            $"{where}: {run} on floor {floor} goes on as {save.ActiveRun.runId} on floor {save.CurrentFloorInStage}"
        );
    }

    /// <summary>Counts what the game has logged as an error.</summary>
    public void TakeErrors(string where)
    {
        if (_driver is not null)
            Wrong.TakeErrors(_driver, where);
    }

    public void Until(Func<bool> happened, string what) =>
        Driver.StepUntil(happened, LongestWaitSeconds, () => Step(what), what);

    public void Step(string where)
    {
        bool isCovered = Driver.Find<TransitionCanvasManager>().IsCovered;
        StepWork work = StepWork.Measure(Driver);
        if (isCovered)
            return;
        StepTimes.Add(work.Milliseconds);
        if (work.Milliseconds > SlowMilliseconds)
            Console.Error.WriteLine(
                $"{work}: {where}, {Driver.Game.Clock.Time:F1}, "
                    + $"popup {UIManager.Instance.CurrentOpenPopup?.Object.Name}"
            );
    }

    void Open(int seed)
    {
        _driver = GameDriver.Start("1.Game", seed: seed, files: _files);
        Manager = _driver.Find<GameManager>();
        // Loads all sounds first, as the game does, so that no step has to.
        Game.Of<SoundBook>().ReadAll().GetAwaiter().GetResult();
        _driver.StepUntil(() => Manager is { CurrentRoom: not null, onTransition: false }, LongestWaitSeconds);
        if (Watched is { } where)
            Watch.Over(_driver, Wrong, where);
    }
}
