using Audio.SFX;
using OutGame.Backend;

/// <summary>
/// What the rules report during a play: strikes, and foes and hearts that were struck or have reached the hero. Here it
/// is shown, sounded and put into words.
/// </summary>
public sealed partial class MoonCollectSession
{
    /// <summary>Shows a strike of the hero. <see cref="Resolve"/> has already shown what it did to a foe.</summary>
    void Strike(
        SongPlay play,
        MoonCollectDirection lane,
        double inputTime,
        double executionTime,
        MoonCollectJudgement judgement
    )
    {
        bool isSong = play.Trial is null,
            isGood = judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good;
        if (isSong && judgement != MoonCollectJudgement.None)
            FestivalAttack?.Invoke(new((int)lane, inputTime, executionTime));
        int note = play.Run.LastResolvedNote;
        bool hasStruck = isGood || judgement == MoonCollectJudgement.Guarded;
        _scene.Hero.Strike(
            lane,
            executionTime,
            hasStruck ? play.Run.BlowSeconds(note, play.AttackSeconds) : play.AttackSeconds
        );
        if (!isSong || hasStruck || judgement == MoonCollectJudgement.Paired)
            _scene.Blows.Flash(
                lane,
                executionTime,
                isSong && judgement == MoonCollectJudgement.Perfect ? CuePerfect : CueReady
            );
        // Not only at the end of the step: the echo copies his pose.
        ShowHero(play, play.Time);
        if (!isSong)
            return;
        if (isGood)
            _scene.Echo(judgement == MoonCollectJudgement.Perfect);
        play.Sounds.Blow();
        if (judgement is not (MoonCollectJudgement.WrongDirection or MoonCollectJudgement.Empty))
            return;
        Say(judgement == MoonCollectJudgement.Empty ? "festival.say.empty" : "festival.say.wrong");
        Judged?.Invoke(judgement);
    }

    /// <summary>A skeleton has had the first of its two strikes.</summary>
    void BreakGuard(SongPlay play, int note)
    {
        play.Sounds.CancelFirst(note);
        play.Sounds.BreakGuard();
        _speech.CallGuarded(play.Run, note);
    }

    /// <summary>A foe or a heart was struck or has reached the hero, and leaves its lane.</summary>
    void Resolve(SongPlay play, int note, MoonCollectJudgement judgement)
    {
        double time = play.Time;
        play.Sounds.Cancel(note);
        Count(play, note, judgement);
        if (play.Trial is null && judgement != MoonCollectJudgement.RecoveryPassed)
            ShowResult(play, note, judgement);
        SongFoe? foe = _scene.Resolve(note, play.Run.Chart.notes[note].direction, judgement, time);
        if (judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good && foe?.Look is { } look)
            play.Sounds.Fall(look.Visual.deathSound);
        if (judgement == MoonCollectJudgement.Recover)
            _scene.Hero.Heal(time);
        if (judgement != MoonCollectJudgement.Miss)
            return;
        _scene.Hero.Hurt(time);
        Say(play.Trial is null ? "festival.say.missed" : "festival.say.measure.missed");
    }

    void ShowResult(SongPlay play, int note, MoonCollectJudgement judgement)
    {
        _speech.CallResult(play.Run, note, judgement);
        Judged?.Invoke(judgement);
        if (judgement is MoonCollectJudgement.Perfect or MoonCollectJudgement.Good)
            play.Sounds.Judge(judgement == MoonCollectJudgement.Perfect);
        if (judgement != MoonCollectJudgement.Recover)
            return;
        _scene.Blows.Heal();
        Sfx.Play(SfxId.Item_Potion_Pickup);
    }
}
