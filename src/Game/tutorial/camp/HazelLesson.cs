using System.Collections;
using Engine;

/// <summary>
/// Hazel greets the hero after his first run. If he has lost, he lies on the ground until she has spoken.
/// </summary>
sealed class HazelLesson : CampLesson
{
    const int LineOfHero = 1;

    public override bool? IsSaved => Save.IsDeathTutorialDone;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        SceneObject? hazel = Find<Npc_Hazel>(speaker);
        Player? hero = GameManager.Instance.ActivePlayer;
        bool lies = !GameManager.Instance.Waking.HasWon;
        Screen.ShowBlocker(fadesHud: true);
        if (lies)
            hero?.PlayWakeUpSequence(0);
        try
        {
            yield return Words.Co_ShowAndWait(this, 0, hazel);
            if (lies)
                hero?.PlayWakeUpSequence(1);
            for (int message = 1; message < messages.Length; message++)
                yield return Words.Co_ShowAndWait(this, message, message == LineOfHero ? speaker : hazel);
            hold.Free();
            Lessons.EndTutorialSequence();
            Lessons.ShowMilestone(TutorialMilestoneType.TalkHazel);
            CampGoals.ShowWay(hazel);
        }
        finally
        {
            // The hero must not stay on the ground when the lesson is broken off.
            if (lies && hero is { IsAlive: true })
                hero.FinishWakeUpSequence();
        }
    }
}
