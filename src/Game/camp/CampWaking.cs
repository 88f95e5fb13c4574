using System.Collections;
using Audio.BGM;
using Engine;
using OutGame.Analytics;

/// <summary>
/// After a run the hero wakes up in Hazel's karma shop. There the player can spend the karma that he has won, and then
/// her portal leads on into the camp.
/// </summary>
public sealed class CampWaking(GameManager game)
{
    const float MusicSeconds = 1,
        OpenSeconds = 0.9f,
        LyingSeconds = 1,
        RisingSeconds = 1.5f;

    /// <summary>Whether the hero has come from a run, and not yet gone on into the camp.</summary>
    bool _comesFromRun;

    /// <summary>Whether the hero has won his last run.</summary>
    public bool HasWon { get; private set; }

    /// <summary>
    /// Whether the portal opens when Hazel's counter closes. It does for a hero who has come from a run, even if all
    /// karma is spent.
    /// </summary>
    public bool OpensPortal => HoldsKarma || _comesFromRun;

    /// <summary>Whether there is karma left to spend at Hazel's counter.</summary>
    public static bool HoldsKarma => KarmaManager.Instance.CurrentKarmaPoints >= 1;

    /// <summary>
    /// Whether the game was closed in Hazel's shop before the hero could spend his karma, or hear her first lesson to
    /// its end.
    /// </summary>
    public static bool IsUnfinished(SaveLoadDataManager save) =>
        EmptyRun.IsAtHazel(save.ActiveRun) && (save.ActiveRun.runtimeKarmaPoints >= 1 || IsLessonOpen(save));

    public void Leave() => _comesFromRun = false;

    /// <summary>Brings the hero into the shop behind the cover of the result.</summary>
    /// <param name="isSlow">For the very first defeat, after which it stays dark for a while.</param>
    public void ComeFromResult(TransitionCanvasManager covers, bool hasFallen, bool isSlow)
    {
        Bgm.FadeOut(MusicSeconds);
        covers.Results.HideUnderCover(() => covers.Run(Co_Come(covers, hasFallen, isSlow)));
    }

    /// <summary>Ends the last run and puts the hero into the shop. Called behind a cover.</summary>
    public void Come(bool hasFallen)
    {
        AnalyticsEventManager.Instance.LogHazelRoomEnter();
        game.Arrival.News.ComeHome();
        HasWon = !hasFallen;
        using var way = new Passage(game);
        try
        {
            game.Home.BeginStay(CampHub.KarmaShop);
            Wake(hasFallen);
        }
        finally
        {
            game.EndWayHome();
        }
    }

    /// <summary>
    /// Puts the hero back into the shop when the game was closed there. He still has his karma and what he has bought.
    /// </summary>
    public void ComeBack()
    {
        game.Home.Restore(wasClosed: false, CampHub.KarmaShop);
        Wake(hasFallen: false);
    }

    /// <summary>Called whenever the hero stands in the shop.</summary>
    internal void Welcome()
    {
        FixedCanvasManager.InstanceOrNone?.SetRootAlpha(1);
        _comesFromRun = true;
        if (!HoldsKarma && SaveLoadDataManager.Instance.IsDeathTutorialDone)
            game.CurrentRoom!.Object.NeedInChildren<KarmaShopPortal>().Unlock(); // The hero has just entered that room.
    }

    static bool IsLessonOpen(SaveLoadDataManager save) =>
        save is { IsDeathTutorialStarted: true, IsDeathTutorialDone: false };

    IEnumerator Co_Come(TransitionCanvasManager covers, bool hasFallen, bool isSlow)
    {
        const float DarkSeconds = 2,
            DawnSeconds = 2.5f;
        using CoverHold cover = covers.Hold();
        if (isSlow)
            covers.SwapCover(TransitionType.Fade);
        try
        {
            Come(hasFallen);
            if (isSlow)
                yield return Wait.RealSeconds(DarkSeconds);
        }
        finally
        {
            cover.Open(TransitionType.Circle, duration: isSlow ? DawnSeconds : OpenSeconds);
        }
    }

    void Wake(bool hasFallen)
    {
        if (game.ActivePlayer is not { } hero)
            return;
        hero.HealthSystem.RestoreFullHealth();
        if (IsLessonOpen(SaveLoadDataManager.Instance))
        {
            hero.Run(Co_Learn(hero, hasFallen));
            return;
        }
        if (hasFallen)
            hero.Run(Co_WakeUp(hero));
        CampGoals.ResumeAtHazel();
    }

    /// <summary>Hazel's first lesson. A hero who has fallen lies there until she has spoken.</summary>
    IEnumerator Co_Learn(Player hero, bool hasFallen)
    {
        hero.thisController.Lock(this);
        try
        {
            // The lock ends whatever he does, also in the next step: he would get up again.
            yield return null;
            if (hasFallen)
                hero.PlayWakeUpSequence(0);
            while (TransitionCanvasManager.Instance.IsCovered)
                yield return null;
        }
        finally
        {
            hero.thisController.Unlock(this);
        }
        if (TutorialManager.Instance.StartTutorialSequence(TutorialStepType.GameOver, hero.Object))
            yield break;
        // The server has said meanwhile that he knows it already. Nothing else would show him the way on.
        Welcome();
        if (hasFallen)
            yield return Co_WakeUp(hero);
        CampGoals.ResumeAtHazel();
    }

    /// <summary>The hero gets up slowly, or at once when the player moves him.</summary>
    static IEnumerator Co_WakeUp(Player hero)
    {
        FixedCanvasManager.InstanceOrNone?.SetInputActive(false);
        try
        {
            hero.PlayWakeUpSequence(0);
            yield return Co_Lie(hero, LyingSeconds);
            hero.PlayWakeUpSequence(1);
            yield return Co_Lie(hero, RisingSeconds);
        }
        finally
        {
            hero.FinishWakeUpSequence();
            FixedCanvasManager.InstanceOrNone?.SetInputActive(true);
        }
    }

    static IEnumerator Co_Lie(Player hero, float seconds)
    {
        double end = hero.Clock.Time + seconds;
        while (!hero.Clock.IsOver(end) && !hero.MoveSystem.IsMoving)
            yield return null;
    }
}
