using Engine;

/// <summary>What a song played on plain lanes tells its player.</summary>
public sealed class RhythmScreen : Component
{
    const double CallSeconds = 0.8;

    public required Text song, score, combo, hearts, call;
    public required Box up, right, down, left;

    double _calledAt;
    bool _isNew;
    int _score = -1, _combo = -1, _hearts = -1;

    public Box PadOf(MoonCollectDirection lane) => lane switch
    {
        MoonCollectDirection.Up => up,
        MoonCollectDirection.Right => right,
        MoonCollectDirection.Down => down,
        _ => left,
    };

    public void Begin(string title, MoonCollectDifficulty difficulty)
    {
        Texts texts = Game.Of<Texts>();
        song.WriteBy(() => $"{texts.Get(title)}\n{difficulty.level} · {texts.Get(difficulty.title)}");
        call.Show("festival.tryout.ready");
        _calledAt = 0;
    }

    /// <summary>With the milliseconds by which a blow was early or late, so that nobody has to guess whose fault it was.</summary>
    public void Call(MoonCollectJudgement judgement, MoonCollectRhythmRun run)
    {
        if (judgement == MoonCollectJudgement.None) return;
        double late = (run.LastResolvedTime - run.LastResolvedTargetTime) * 1000;
        bool isBlow = judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good or MoonCollectJudgement.Guarded or MoonCollectJudgement.Paired;
        call.Show("festival.tryout." + judgement, isBlow ? late.ToString("+0;-0;0", null) : "");
        _isNew = true;
    }

    public void Show(MoonCollectRhythmRun run, double time)
    {
        if (_isNew) (_calledAt, _isNew) = (time, false);
        call.tint = Color.White.WithAlpha(run.Finished ? 1 : (float)Math.Clamp((CallSeconds - (time - _calledAt)) * 4, 0, 1));
        if (run.Finished) call.Show(run.Failed ? "festival.tryout.lost" : run.FullCombo ? "festival.tryout.full" : "festival.tryout.won");
        if (_score != run.Score) score.Value = $"{_score = run.Score}";
        if (_combo != run.Combo) combo.Value = $"{_combo = run.Combo}";
        if (_hearts != run.HalfHearts) hearts.Value = $"{(_hearts = run.HalfHearts) / 2f:0.#}";
    }
}
