using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>
/// The screen over a song: score, combo, hearts, the lanterns that show how far it is, the judgement of the newest
/// strike, the pads to strike with, and what the player reads before it begins.
/// </summary>
public sealed class MoonFesUI : Component, ISteered
{
    /// <summary>In front of the game's screens, behind covers and results.</summary>
    public const int Order = 32761;

    const double HelpSeconds = 4;

    public required Text score,
        combo;
    public required Group songPart,
        comboPart,
        help;
    public required SongHearts hearts;
    public required SongLanterns timer;
    public required SongCallView call;
    public required FullComboBanner fullCombo;
    public required TuningPanels tuning;
    public required SongPad up,
        right,
        down,
        left;

    /// <summary>The buttons over the pads, in the same order.</summary>
    public required Box faces;

    /// <summary>Off until a visit to the festival switches them on and listens to them.</summary>
    public required Button options,
        skip,
        retry;
    public required Text skipText,
        noticeText,
        countdown;
    public required Box notice;

    /// <summary>The game's own screens, as long as this one hides them.</summary>
    readonly List<Canvas> _hidden = [];
    readonly SongNumbers _numbers = new();
    SongPad[] _pads = [];
    MoonCollectSession? _session;
    MoonCollectRhythmRun? _run;
    bool _takesPresses = true;
    string? _skipping,
        _told;

    /// <summary>The song that is shown.</summary>
    public MoonCollectSession? Session => _session;

    /// <summary>Opens this screen over the game, whose own screens are hidden until it closes.</summary>
    public static MoonFesUI Open(Template template, MoonCollectSession session)
    {
        SceneObject made = template.Copy();
        MoonFesUI screen = made.Need<MoonFesUI>();
        screen.Bind(session);
        screen.Hide(FixedCanvasManager.InstanceOrNone?.Object.Get<Canvas>());
        screen.Hide(PopupCanvasManager.Instance.Object.Get<Canvas>());
        return screen;
    }

    public void Close() => Object.Destroy();

    /// <summary>During a song, directions strike and don't choose buttons.</summary>
    public bool Steer(Vector2 way, Touchable? at) => _takesPresses;

    public void Bind(MoonCollectSession session)
    {
        _session = session;
        session.FestivalAttack += Press;
        session.Judged += ShowJudgement;
        Refresh();
    }

    public void SetInputEnabled(bool isEnabled)
    {
        _takesPresses = isEnabled;
        _session?.SetPlayInputEnabled(isEnabled);
    }

    /// <summary>
    /// Shows the game's popups in place of this screen. The scenery of the song stays visible behind them.
    /// </summary>
    public void SetOptionsVisible(bool isVisible)
    {
        SetPopupCanvasVisible(isVisible);
        Object.Need<Canvas>().isHidden = isVisible;
    }

    public void SetPopupCanvasVisible(bool isVisible)
    {
        foreach (Canvas canvas in _hidden)
            if (canvas.IsAlive && canvas.Object.Get<PopupCanvasManager>() is not null)
                canvas.isHidden = !isVisible;
    }

    /// <param name="skipping">The key of the text on the button that skips the measurement.</param>
    /// <param name="told">The key of the text that says what went wrong; null when nothing did.</param>
    public void ShowWays(string skipping, string? told)
    {
        if (_skipping != skipping)
        {
            _skipping = skipping;
            skipText.Show(skipping);
        }
        if (_told == told)
            return;
        _told = told;
        notice.Object.IsOn = told is not null;
        if (told is not null)
            noticeText.Show(told);
    }

    public void SetTuningState(int state) => tuning.Set(state);

    public void FadeFullComboForTransition() => fullCombo.FadeOut();

    public void Refresh()
    {
        if (_session is not { } session)
            return;
        MoonCollectRhythmRun? run = session.PlayRun;
        if (_run != run)
            Reset(run);
        int chain = run?.Combo ?? 0;
        _numbers.Show(score, run?.Score ?? 0, combo, chain);
        timer.Show(run is null ? 0 : (float)(session.AudioTime / run.Chart.PlaybackDuration));
        call.Animate();
        tuning.Show(session);
        bool isMeasuring = session.IsCalibration;
        songPart.alpha = isMeasuring ? 0 : 1;
        comboPart.alpha = !isMeasuring && chain >= 2 ? 1 : 0;
        help.alpha =
            run is { Finished: false } && !isMeasuring ? 1 - SongCurve.Smooth(session.PlayTime - HelpSeconds) : 0;
        if (!isMeasuring)
        {
            hearts.Show(session.Settings, run?.HalfHearts ?? session.Settings.hearts * 2);
            fullCombo.TryShow(run);
        }
        ShowPads(session, isMeasuring);
    }

    void ShowPads(MoonCollectSession session, bool isMeasuring)
    {
        for (int lane = 0; lane < _pads.Length; lane++)
        {
            // A measurement takes presses of the left pad only.
            bool isSeen = !isMeasuring || lane == (int)MoonCollectDirection.Left;
            _pads[lane].Show(session, (MoonCollectDirection)lane, isSeen, _takesPresses);
            faces.Object.Children[lane].IsOn = isSeen && !_pads[lane].IsLit;
        }
    }

    protected override void Created()
    {
        Object.Need<Canvas>().order = Order;
        _pads = [up, right, down, left];
        foreach (Button button in (ReadOnlySpan<Button>)[options, skip, retry])
            button.Object.IsOn = false;
        countdown.Object.IsOn = notice.Object.IsOn = false;
    }

    protected override void LateUpdate() => Refresh();

    protected override void Destroyed()
    {
        Unbind();
        foreach (Canvas canvas in _hidden)
            if (canvas.IsAlive)
                canvas.isHidden = false;
    }

    void Unbind()
    {
        if (_session is not { } session)
            return;
        session.FestivalAttack -= Press;
        session.Judged -= ShowJudgement;
        _session = null;
    }

    void Hide(Canvas? canvas)
    {
        if (canvas is not { isHidden: false })
            return;
        canvas.isHidden = true;
        _hidden.Add(canvas);
    }

    void Reset(MoonCollectRhythmRun? run)
    {
        _run = run;
        _numbers.Reset();
        fullCombo.Reset();
        hearts.Reset();
        call.Reset();
    }

    void Press(MoonFestivalInput blow) => _pads[blow.direction].Press();

    void ShowJudgement(MoonCollectJudgement judgement)
    {
        MoonCollectSession session = _session!; // It has raised this.
        if (judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good && session.PlayRun is { } run)
            _pads[(int)run.Chart.notes[run.LastResolvedNote].direction]
                .Hit(
                    judgement == MoonCollectJudgement.Perfect
                        ? MoonCollectSession.CuePerfect
                        : MoonCollectSession.CueReady
                );
        call.Show(judgement, session);
    }
}
