using Engine;

/// <summary>
/// Tells how good the newest strike was: by a moon beside the upper lane, the fuller the better, and a few words.
/// </summary>
public sealed class SongCallView : Component
{
    const double Seconds = 1,
        FullSeconds = 0.15;
    const float Rise = 80;

    public required Image call;
    public required Text word,
        detail;
    public required Group group;
    public required Picture perfect,
        good,
        miss;

    double _at = double.NegativeInfinity;

    /// <summary>
    /// Shows a judgement. There is no moon for a heart, nor for a press that came before the hero could strike again.
    /// </summary>
    public void Show(MoonCollectJudgement judgement, MoonCollectSession session)
    {
        Picture? moon = judgement switch
        {
            MoonCollectJudgement.Perfect => perfect,
            MoonCollectJudgement.Good => good,
            MoonCollectJudgement.WrongDirection or MoonCollectJudgement.Empty or MoonCollectJudgement.Miss => miss,
            _ => null,
        };
        call.picture = moon;
        call.tint = Color.White.WithAlpha(moon is null ? 0 : 1);
        _at = Clock.RealTime;
        // A player whose press had no effect reads why, even with the details switched off.
        bool isLostPress =
            judgement
            is MoonCollectJudgement.WrongDirection
                or MoonCollectJudgement.Empty
                or MoonCollectJudgement.Recovering;
        bool hasDetail = judgement == MoonCollectJudgement.Recover || session.TimingDetails;
        Texts texts = Game.Of<Texts>();
        // Read only once: the words have faded before the player could change the language.
        word.Value = isLostPress ? "" : texts.Get(session.Call.Title);
        word.color = session.Call.Color.WithAlpha(1);
        detail.Value =
            isLostPress ? session.JudgementText
            : hasDetail ? texts.Get(session.Call.Detail)
            : "";
    }

    public void Reset() => _at = double.NegativeInfinity;

    public void Animate()
    {
        double t = Math.Clamp((Clock.RealTime - _at) / Seconds, 0, 1);
        group.alpha = 1 - SongCurve.Smooth((t - FullSeconds) / (1 - FullSeconds));
        Object.Need<Box>().Shift = new(0, Rise * (float)(1 - (1 - t) * (1 - t)));
    }
}
