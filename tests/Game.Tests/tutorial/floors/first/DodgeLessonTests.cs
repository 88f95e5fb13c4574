/*
 * Checks that the EnemyEncounter lesson never leaves the hero stuck, either when it is refused or
 * when the settings are opened in its midst. The first test strikes the foe that would start it,
 * and the second drives the running lesson by keys.
 */
using Engine;
using Xunit;

public sealed class DodgeLessonTests : OnFirstFloor
{
    [Fact]
    public void A_refused_encounter_frees_the_hero()
    {
        // With the tutorial off, the blow below must not begin the lesson.
        Lessons.IsTutorialActive = false;
        // The foe of the lesson.
        Enemy ghoul = Play.CurrentRoom.SpawnedEnemies.First(enemy => enemy is TutorialGhoul { hitSignal: not null });
        ghoul.HealthSystem.TakeDamage(Fighters.Hit(5));
        Grid before = Play.ActivePlayer.ThisGrid;
        Driver.Press(Key.W);
        Driver.Run(0.4f);
        // The first W leaves him where he is, and only the second has to move him.
        Assert.Same(before, Play.ActivePlayer.ThisGrid);
        Driver.Press(Key.W);
        Driver.Run(0.4f);
        Assert.NotSame(before, Play.ActivePlayer.ThisGrid);
    }

    /// <summary>The same key that he is to press leads through the settings.</summary>
    [Fact]
    public void Whoever_looks_into_the_settings_still_learns_to_dodge()
    {
        BeginLesson(TutorialStepType.EnemyEncounter, 1);
        Driver.Press(Key.Escape);
        Driver.Run(0.5f);
        Driver.Press(Key.Down);
        Driver.Run(0.2f);
        Driver.Press(Key.Escape);
        Driver.StepUntil(static () => !Popups.Get<SettingsPopupUI>().Object.IsActive, 2);
        // Down was pressed inside the settings and must not count as the dodge. The step is still
        // open and needs the press below.
        Assert.Equal(TutorialStepType.EnemyEncounter, Lessons.CurrentStep);
        Driver.Press(Key.Down);
        Driver.StepUntil(() => Lessons.IsStepCompleted(TutorialStepType.EnemyEncounter), 1);
    }
}
