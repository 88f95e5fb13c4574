/*
 * Runs a festival session outside its normal flow, steered by keys. Started creates the session,
 * binds the hud to it and starts the first song; each change of song, level or place goes through
 * Choose, which starts anew. Update then drives the session: it strikes due notes if the tryout
 * plays by itself, advances the view, and reports a run that has just ended. Over a game, it also
 * pauses that game and hides its canvases, and Destroyed is what gives both back.
 */
using Engine;

/// <summary>Plays any song of the festival at any level, in a scene of its own or over the game.</summary>
public sealed class RhythmTryout : Tryout
{
    const int MeasuredBeats = 4,
        OffsetMs = 5;

    public required MoonFesUI hud;
    public required Text song,
        said;

    /// <summary>
    /// Holds only canvases that were visible before, so that Destroyed doesn't reveal any that the
    /// game itself had hidden.
    /// </summary>
    readonly List<Canvas> _hidden = [];
    MoonCollectSession? _session;
    PanelPause? _pause;
    /// <summary>
    /// The play time of the last Update. PlayUntil strikes what lies after it, up to and including
    /// the present time.
    /// </summary>
    double _playedUntil;
    bool _playsItself;
    string _said = "";

    public MoonCollectSession Session =>
        _session ?? throw new InvalidOperationException("The songs have not begun yet.");

    /// <summary>Whether it covers a running game, which is paused until X is pressed.</summary>
    public bool IsOverGame { get; set; }

    protected override void Started()
    {
        if (IsOverGame)
            CoverGame();
        // The session belongs to this object from here on and is disposed of in Destroyed.
        MoonCollectSession session = _session = MoonFesModeManager.RequireInstance().CreateSession();
        hud.Bind(session);
        On("song", Key.N, () => Choose(() => session.StepSong(1)));
        // Goes up one level and from the highest back to 1: if MaxLevel were 3, then 1, 2, 3 and 1
        // again.
        On("level", Key.L, () =>
            Choose(() =>
                session.SelectDifficulty(session.SelectedDifficulty.level % MoonCollectDifficulty.MaxLevel + 1)
            )
        );
        On("place", Key.T, () => Choose(() => session.StepTheme(1)));
        On("again", Key.Backspace, session.StartPlay);
        On("pause", Key.Space, StartOrPause);
        On("measure", Key.C, () => session.StartCalibration(MeasuredBeats));
        On("itself", Key.P, () => _playsItself = !_playsItself);
        On("practice", Key.K, () => session.PracticeMode = !session.PracticeMode);
        On("metronome", Key.M, () => session.MetronomeEnabled = !session.MetronomeEnabled);
        On("marks", Key.F, () => session.FocusTargets = !session.FocusTargets);
        On("details", Key.I, () => session.TimingDetails = !session.TimingDetails);
        On("earlier", Key.Minus, () => session.SetTimingOffset(session.TimingOffsetMs - OffsetMs));
        On("later", Key.Equals, () => session.SetTimingOffset(session.TimingOffsetMs + OffsetMs));
        On("no offset", Key.Digit0, () => session.SetTimingOffset(0));
        if (IsOverGame)
            On("leave", Key.X, Object.Destroy);
        Begin();
    }

    protected override void Update()
    {
        MoonCollectSession session = Session;
        double time = session.PlayTime;
        if (_playsItself && session.PlayRun is { } run)
            PlayUntil(session, run, time);
        // Moves on even while the player plays himself, so that switching to self-play doesn't
        // strike all the notes already gone by. When a song starts again, it falls back along with
        // the play time.
        _playedUntil = time;
        // Read before UpdateView, so that a run which ends within that call is seen as ended in
        // this one frame only, and is reported and shown once.
        bool wasOver = session.PlayRun is not { Finished: false };
        session.UpdateView();
        if (!wasOver && session.PlayRun is { Finished: true } ended)
        {
            Log.Info("[festival] " + session.TimingReport());
            if (IsOverGame && !session.IsCalibration)
                ShowResult(session, ended);
        }
        Tell(session);
    }

    protected override void Destroyed()
    {
        // Started may not have run, so session and pause can still be null. A hidden canvas may
        // have been destroyed in the meantime, hence the check for each.
        _session?.Dispose();
        _pause?.End();
        foreach (Canvas canvas in _hidden)
            if (canvas.IsAlive)
                canvas.isHidden = false;
    }

    /// <summary>Shows the result as players see it, without telling the server. Afterwards the game goes on.</summary>
    void ShowResult(MoonCollectSession session, MoonCollectRhythmRun run)
    {
        // Confirming hides the result and hands over the destruction of this object, through which
        // the game is resumed.
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        hud.FadeFullComboForTransition();
        covers.Results.Show(
            new SongResult(run.Score, session.ResultPerfectCount, session.ResultGoodCount, session.ResultMissCount)
            {
                IsLost = !run.Completed,
            },
            onConfirm: () => covers.Results.Hide(Object.Destroy),
            before: session.PlayResultMusic
        );
    }

    /// <summary>Shows how the last notes were hit, but not while a song is played: nobody could read it then.</summary>
    void Tell(MoonCollectSession session)
    {
        string now = session.PlayRun is { Finished: false } && !session.PlayPaused ? "" : session.JudgementText;
        if (_said != now)
            said.Value = _said = now;
    }

    /// <summary>
    /// The change has to come first, since Begin starts whatever is selected by then.
    /// </summary>
    void Choose(Action change)
    {
        change();
        Begin();
    }

    void Begin()
    {
        MoonCollectSession session = Session;
        Texts texts = Game.Of<Texts>();
        // The text is given as a function that reads the session's selection whenever it is
        // called, not as a finished string.
        song.WriteBy(() =>
            $"{texts.Get(session.Settings.songs[session.SelectedSongIndex].title)}\n{session.SelectedDifficulty.level} "
            + $"· {texts.Get(session.SelectedDifficulty.title)}"
        );
        session.StartPlay();
    }

    /// <summary>
    /// A running song or measurement is paused or resumed. After its end, a measurement is repeated
    /// as a measurement and a song as a song.
    /// </summary>
    void StartOrPause()
    {
        if (Session.PlayRun is { Finished: false })
            Session.TogglePlayPause();
        else if (Session.IsCalibration)
            Session.StartCalibration(MeasuredBeats);
        else
            Session.StartPlay();
    }

    void CoverGame()
    {
        // Kept in a field because Destroyed has to end it.
        _pause = new PanelPause(this, hear: null);
        var all = new List<Canvas>();
        Game.Tree.Root.GetAllInChildren(all);
        foreach (Canvas canvas in all)
        {
            // The result is shown on the canvas of the covers.
            if (
                canvas.isHidden
                || canvas.Object.IsIn(Object)
                || canvas.Object.Get<TransitionCanvasManager>() is not null
            )
                continue;
            canvas.isHidden = true;
            _hidden.Add(canvas);
        }
    }

    /// <summary>Plays by itself: hits all notes whose time has come since the last step.</summary>
    void PlayUntil(MoonCollectSession session, MoonCollectRhythmRun run, double time)
    {
        // Goes through the whole chart each frame and lets the time window choose. If the last
        // step was at 1.00 and this one is at 1.02, a strike at 1.02 is made now and not again in
        // the next step, and one at 1.00 was already made. Recovery notes are left out.
        for (int i = 0; i < run.States.Length; i++)
        {
            if (run.IsRecovery(i))
                continue;
            // The attack carries the strike's own moment, not the frame's time, so that the frame
            // rate doesn't make it late.
            foreach (SongStrike strike in run.StrikesOf(i))
                if (run.Chart.TimeAtBeat(strike.Beat) is var moment && moment > _playedUntil && moment <= time)
                    session.Attack(strike.Lane, moment);
        }
    }
}
