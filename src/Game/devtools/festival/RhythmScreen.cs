/*
 * Shows a festival session's score, combo, hearts, calls and texts, and tells the session where
 * the four pads lie. Follow subscribes to the session's presses and judgements, and Leave, which
 * also runs on disabling, undoes that. Between the two, LateUpdate reads the session anew each
 * frame, while Press and Judge answer its events. Both paths meet in _calledAt: whichever sets it
 * starts the pop and fade of the call.
 */
using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>Tells a song's player how he does, and takes his presses.</summary>
public sealed class RhythmScreen : Component
{
    const double CallSeconds = 0.8, PopSeconds = 0.16;

    public required Text song, score, combo, word, detail, said;
    public required Image call, heart1, heart2, heart3;
    public required Group comboPart, callPart, saidPart;
    public required RhythmPad up, right, down, left;
    public required Picture perfect, good, miss;

    RhythmPad[] _pads = [];
    Image[] _hearts = [];
    MoonCollectSession? _session;
    MoonCollectRhythmRun? _run;
    /// <summary>
    /// Minus infinity means long ago: the time since is then infinite, so the call's alpha is 0 and
    /// Pop gives 1.
    /// </summary>
    double _calledAt = double.NegativeInfinity, _comboAt = double.NegativeInfinity;
    SongCall _call;
    /// <summary>
    /// No real count is -1, so the first frame with a session writes all the numbers and hearts.
    /// </summary>
    int _score = -1, _combo = -1, _halfHearts = -1;
    string _said = "";

    public void Follow(MoonCollectSession session)
    {
        // Without leaving first, a second Follow would leave the old handlers subscribed and each
        // press would count twice here.
        Leave();
        _session = session;
        session.FestivalAttack += Press;
        session.Judged += Judge;
    }

    public void Leave()
    {
        if (_session is not { } session) return;
        session.FestivalAttack -= Press;
        session.Judged -= Judge;
        _session = null;
    }

    protected override void Created()
    {
        // The index of a pad is used as the number of a MoonCollectDirection, so this order must
        // match that enum's values.
        _pads = [up, right, down, left];
        _hearts = [heart1, heart2, heart3];
    }

    protected override void LateUpdate()
    {
        if (_session is not { } session) return;
        for (int lane = 0; lane < _pads.Length; lane++) session.SetAttackArea((MoonCollectDirection)lane, _pads[lane].Object.Get<Box>()!.AreaOnCanvas, Matrix3x2.Identity); // A pad is a box.
        MoonCollectRhythmRun? run = session.PlayRun;
        // A new run starts without the call and pops of the one before.
        if (_run != run) (_run, _call, _calledAt, _comboAt) = (run, default, double.NegativeInfinity, double.NegativeInfinity);
        ShowNumbers(session, run);
        ShowCall(session);
    }

    protected override void Disabled() => Leave();

    void ShowNumbers(MoonCollectSession session, MoonCollectRhythmRun? run)
    {
        // Must come before _combo is overwritten below. Only growth pops: 4 to 5 does, 5 to 0
        // doesn't.
        if (run is not null && run.Combo > _combo) _comboAt = Clock.RealTime;
        if (_score != (run?.Score ?? 0)) score.Value = $"{_score = run?.Score ?? 0}";
        if (_combo != (run?.Combo ?? 0)) combo.Value = $"{_combo = run?.Combo ?? 0}";
        comboPart.alpha = _combo > 1 ? 1 : 0;
        combo.Object.LocalScale = new(Pop(_comboAt));
        int halfHearts = run?.HalfHearts ?? session.Settings.hearts * 2;
        if (_halfHearts == halfHearts) return;
        _halfHearts = halfHearts;
        // Each heart holds two halves. With 3 left, the hearts see 3, 1 and -1, and so become
        // full, half and empty.
        for (int i = 0; i < _hearts.Length; i++)
            _hearts[i].picture = (_halfHearts - i * 2) switch { >= 2 => session.Settings.heartFull, 1 => session.Settings.heartHalf, _ => session.Settings.heartEmpty };
    }

    void ShowCall(MoonCollectSession session)
    {
        if (_call != session.Call && session.Call.Title is { } title)
        {
            (_call, _calledAt) = (session.Call, Clock.RealTime);
            word.Show(title);
            word.color = _call.Color.WithAlpha(1);
            detail.Show(session.TimingDetails || _call.IsRecovery ? _call.Detail : "");
        }
        // Full for the first 0.6 seconds, then fading: at 0.7 seconds it is 0.5, at 0.8 it is 0.
        callPart.alpha = (float)Math.Clamp((CallSeconds - (Clock.RealTime - _calledAt)) * 5, 0, 1);
        callPart.Object.LocalScale = new(Pop(_calledAt));
        // Before and after a song there is time to read.
        bool isBetween = session.PlayRun is not { Finished: false } || session.PlayTime < 4 || session.PlayPaused || session.IsCalibration;
        saidPart.alpha = isBetween ? 1 : 0;
        if (!isBetween) return;
        string now = session.IsCalibration && session.PlayRun is { Finished: false } ? $"{session.CalibrationBeatLabel}\n{session.CalibrationProgress}" : session.JudgementText;
        if (_said != now) said.Value = _said = now;
    }

    void Press(MoonFestivalInput blow) => _pads[blow.direction].Press();

    void Judge(MoonCollectJudgement judgement)
    {
        // Lights the pad of the judged note, so LastResolvedNote must already point to it when the
        // event comes.
        if (judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good && _session?.PlayRun is { } run)
            _pads[(int)run.Chart.notes[run.LastResolvedNote].direction].Hit(judgement == MoonCollectJudgement.Perfect ? MoonCollectSession.CuePerfect : MoonCollectSession.CueReady);
        if (judgement is MoonCollectJudgement.Recovering or MoonCollectJudgement.WrongDirection or MoonCollectJudgement.Empty && _session is not null)
        {
            // Not even a press that is lost leaves its player guessing.
            _calledAt = Clock.RealTime;
            word.Value = "";
            detail.Value = _session!.JudgementText; // Asked in the line above.
        }
        // Recovering, a wrong direction and an empty press also fall to the miss picture.
        call.picture = judgement switch { MoonCollectJudgement.Perfect => perfect, MoonCollectJudgement.Good or MoonCollectJudgement.Recover => good, _ => miss };
    }

    float Pop(double since)
    {
        // The swelling shrinks with the square of the time left: 1.18 at once, 1.045 after 0.08
        // seconds, 1 from 0.16 on.
        float left = 1 - (float)Math.Clamp((Clock.RealTime - since) / PopSeconds, 0, 1);
        return 1 + 0.18f * left * left;
    }
}
