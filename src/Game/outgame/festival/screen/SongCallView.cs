using Engine;

/// <summary>A moon beside the far lane tells how the newest blow was: the fuller, the better.</summary>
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

    /// <summary>A heart has no moon, nor has a press while the hero was still in a blow.</summary>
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
        // A player who loses a press reads why, even with the details switched off.
        bool isLostPress =
            judgement
            is MoonCollectJudgement.WrongDirection
                or MoonCollectJudgement.Empty
                or MoonCollectJudgement.Recovering;
        bool hasDetail = judgement == MoonCollectJudgement.Recover || session.TimingDetails;
        Texts texts = Game.Of<Texts>();
        // The texts are gone before the language can change, so they are read only once.
        word.Value = isLostPress ? "" : texts.Get(session.Call.Title);
        word.color = session.Call.Color.WithAlpha(1);
        detail.Value =
            isLostPress ? session.JudgementText
            : hasDetail ? texts.Get(session.Call.Detail)
            : "";
        Animate();
    }

    public void Reset()
    {
        _at = double.NegativeInfinity;
        Animate();
    }

    public void Animate()
    {
        double t = Math.Clamp((Clock.RealTime - _at) / Seconds, 0, 1);
        group.alpha = 1 - SongCurve.Smooth((t - FullSeconds) / (1 - FullSeconds));
        Object.Need<Box>().Shift = new(0, Rise * (float)(1 - (1 - t) * (1 - t)));
    }
}
