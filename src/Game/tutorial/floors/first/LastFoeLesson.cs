using System.Collections;
using Engine;

/// <summary>Lets an arrow lead to the enemy that is left.</summary>
sealed class LastFoeLesson : TutorialStepData
{
    public override bool StopsHero => false;

    public override IEnumerator Teach(LessonHold hold, SceneObject? speaker)
    {
        Enemy? left = GameManager.Instance.CurrentRoom?.SpawnedEnemies.FirstOrDefault(static foe =>
            foe is { IsAlive: true, IsDie: false }
        );
        CampGoals.ShowWay(left?.Object);
        return base.Teach(hold, speaker);
    }
}
