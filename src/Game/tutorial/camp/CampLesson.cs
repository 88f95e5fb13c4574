using Engine;

/// <summary>A lesson of the camp, or of Hazel's room beside it.</summary>
abstract class CampLesson : TutorialStepData
{
    public override bool CanBegin => true;

    public override void Check(ContentCheck check)
    {
        base.Check(check);
        if (begins is not null || afterLesson is not null)
            check.Mistake("begins, afterLesson: HomecomingLessons says when a lesson of the camp has its turn");
    }

    /// <summary>Finds the person who speaks. If that person isn't there, the other one says the line.</summary>
    protected static SceneObject? Find<T>(SceneObject? other)
        where T : NPC => Game.Current.Scenes.Find<T>()?.Object ?? other;

    /// <summary>
    /// Sends the hero to the goal of the lesson, if the click that ended the last line was on that goal.
    /// </summary>
    protected static void GoIfPressed(Grid? goal, LessonHold hold)
    {
        if (goal is null || !LessonScreen.Blocker.WasPressed(goal))
            return;
        hold.Free();
        GameManager.Instance.ActivePlayer?.thisController.Use(goal);
    }
}
