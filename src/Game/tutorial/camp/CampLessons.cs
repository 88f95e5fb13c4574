using System.Collections;
using Engine;

/// <summary>The lessons of the first visits to the camp: its fire, and Hazel after the first defeat.</summary>
static class CampLessons
{
    const float FireSeconds = 1.5f;

    static SceneObject? Hazel => Game.Current.Scenes.Find<Npc_Hazel>()?.Object;

    public static IEnumerator Arrive(TutorialManager lessons, LessonHold hold, TutorialStepData step, SceneObject? hero)
    {
        FixedCanvasManager.Instance.SetRootAlpha(0);
        yield return lessons.Words.Co_SayAll(step, hero);
        lessons.Lights.Show(TutorialFloorTriggerType.Guide_Camp);
        GoIfPressed(Game.Current.Scenes.Find<CampFire>()?.ThisGrid, hold);
    }

    /// <summary>Lets the hero watch the flames before he speaks.</summary>
    public static IEnumerator LightFire(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        lessons.Lights.Hide(TutorialFloorTriggerType.Guide_Camp);
        yield return Wait.RealSeconds(FireSeconds);
        yield return lessons.Words.Co_SayAll(step, hero);
    }

    /// <summary>
    /// Hazel greets the hero after his first run. If he has lost, he lies on the ground until she has spoken.
    /// </summary>
    public static IEnumerator Fall(TutorialManager lessons, TutorialStepData step, SceneObject? target)
    {
        const int LineOfHero = 1;
        LessonWords words = lessons.Words;
        Player? hero = GameManager.Instance.ActivePlayer;
        bool lies = !GameManager.Instance.Waking.HasWon;
        lessons.Screen.ShowBlocker(fadesHud: true);
        if (lies)
            hero?.PlayWakeUpSequence(0);
        try
        {
            yield return words.Co_ShowAndWait(step, 0, Hazel ?? target);
            if (lies)
                hero?.PlayWakeUpSequence(1);
            for (int message = 1; message < step.messages.Length; message++)
            {
                SceneObject? speaker = message == LineOfHero ? hero?.Object : Hazel;
                yield return words.Co_ShowAndWait(step, message, speaker ?? target);
            }
            TutorialManager.ClearAllPlayerInputRestrictions();
            lessons.EndTutorialSequence();
            lessons.ShowMilestone(TutorialMilestoneType.TalkHazel);
            CampGoals.ShowWay(Hazel);
        }
        finally
        {
            // The hero must not stay on the ground when the lesson is broken off.
            if (lies && hero is { IsAlive: true })
                hero.FinishWakeUpSequence();
        }
    }

    public static IEnumerator OpenShop(TutorialManager lessons, TutorialStepData step, SceneObject? target)
    {
        CampGoals.ShowWay(null);
        yield return lessons.Words.Co_SayAll(step, Hazel ?? target);
        PopupCanvasManager.Instance.OpenKarmaShop();
    }

    public static IEnumerator LeaveShop(
        TutorialManager lessons,
        LessonHold hold,
        TutorialStepData step,
        SceneObject? target
    )
    {
        yield return lessons.Words.Co_SayAll(step, Hazel ?? target);
        GameManager.Instance.LessonRecords.FinishDeathLesson();
        KarmaShopPortal? portal = Game.Current.Scenes.Find<KarmaShopPortal>();
        CampGoals.ShowWay(portal?.Object);
        GoIfPressed(portal?.ThisGrid, hold);
    }

    /// <summary>
    /// Said after the first stage was won. It also ends the lesson of the camp, since the player knows by now how to
    /// leave it.
    /// </summary>
    public static IEnumerator LeaveCamp(TutorialManager lessons, TutorialStepData step, SceneObject? hero)
    {
        yield return lessons.Words.Co_SayAll(step, hero);
        lessons.CompleteCampTutorial();
    }

    /// <summary>Finds the person who speaks. If that person isn't there, the hero says the line himself.</summary>
    public static SceneObject? Find<T>(SceneObject? hero)
        where T : NPC => Game.Current.Scenes.Find<T>()?.Object ?? hero;

    /// <summary>
    /// Sends the hero to the goal of the lesson, if the click that ended the last line was on that goal.
    /// </summary>
    static void GoIfPressed(Grid? goal, LessonHold hold)
    {
        if (goal is null || !LessonScreen.Blocker.WasPressed(goal))
            return;
        hold.Free();
        GameManager.Instance.ActivePlayer?.thisController.Use(goal);
    }
}
