using Engine;
using Xunit;

/// <summary>Tests that begin on the first floor, when the hero has woken up and has heard his first words.</summary>
public abstract class OnFirstFloor : IDisposable
{
    protected OnFirstFloor()
    {
        Driver = GameDriver.Start("1.Game", teaches: true, journal: new(Told));
        Newcomer.SkipStory(Driver);
        NewPlayer.Read(Driver, TutorialStepType.WakeUp);
    }

    protected ToldEvents Told { get; } = new();
    protected GameDriver Driver { get; }
    protected TutorialManager Lessons => Driver.Find<TutorialManager>();
    protected GameManager Play => Driver.Find<GameManager>();
    protected float HudAlpha => Driver.Find<FixedCanvasManager>().canvasGroup.alpha;
    protected SceneObject Hero => Play.ActivePlayer.Object;

    public void Dispose() => Driver.Dispose();

    /// <summary>Begins a lesson with the hero as its speaker, and plays on for that long.</summary>
    protected void BeginLesson(TutorialStepType step, float seconds = 0)
    {
        Assert.True(Lessons.StartTutorialSequence(step, Hero));
        Driver.Run(seconds);
    }
}
