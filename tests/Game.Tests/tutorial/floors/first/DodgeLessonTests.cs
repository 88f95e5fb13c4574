using Engine;
using Xunit;

public sealed class DodgeLessonTests : OnFirstFloor
{
    [Fact]
    public void A_refused_encounter_frees_the_hero()
    {
        Lessons.IsTutorialActive = false;
        // The foe of the lesson.
        Enemy ghoul = Play.CurrentRoom.SpawnedEnemies.First(enemy => enemy is TutorialGhoul { hitSignal: not null });
        ghoul.HealthSystem.TakeDamage(Fighters.Hit(5));
        Grid before = Play.ActivePlayer.ThisGrid;
        Driver.Press(Key.W);
        Driver.Run(0.4f);
        Assert.Same(before, Play.ActivePlayer.ThisGrid);
        Driver.Press(Key.W);
        Driver.Run(0.4f);
        Assert.NotSame(before, Play.ActivePlayer.ThisGrid);
    }
}
