using Engine;
using Xunit;

/// <summary>From the second floor to the second run, by somebody who does only what he is shown.</summary>
public sealed class GuidedWayTests
{
    [Fact]
    public void Whoever_does_what_he_is_shown_learns_it_all()
    {
        using GameDriver driver = GameDriver.Start("1.Game", teaches: true);
        driver.SignIn();
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        (covers.firstRunOpeningRoot, covers.firstCharacterSelectRoot) = (null, null);
        GameManager play = driver.Find<GameManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        driver.StepUntil(() => driver.Find<TutorialManager>().CurrentStep == TutorialStepType.WakeUp, 10);
        driver.Run(0.5f);
        play.MoveToNextFloor();
        driver.StepUntil(() => play is { onTransition: false, CurrentRoom.roomData.floor: 1 }, 10);
        var newcomer = new Newcomer(driver);
        double began = driver.Game.Clock.RealTime;
        try
        {
            newcomer.Until(() => play.CurrentState == GameManager.GameState.Camp, 400);
            newcomer.Until(() => play.CurrentState == GameManager.GameState.InRun && !play.onTransition, 200);
            play.ActivePlayer!.ForceKill();
            newcomer.Until(() => save.Server.campWakeUpTutorialDone, 300);
            Fall();
            newcomer.Until(() => save.Server.heroPickUpTutorialDone, 300);
            Fall();
            newcomer.Until(() => save.Server.astraContentUnlockTutorialDone, 300);
            newcomer.Until(() => play.CurrentState == GameManager.GameState.InRun && !play.onTransition, 300);
        }
        finally
        {
            foreach ((TutorialStepType step, double at) in newcomer.Seen) Console.WriteLine($"{at - began,6:0.0} {step}");
            foreach (string line in driver.Log.Errors.Concat(driver.Log.Warnings)) Console.WriteLine(line);
            foreach (string lost in newcomer.Lost.Distinct()) Console.WriteLine("lost " + lost);
        }
        Assert.Empty(newcomer.Lost);

        void Fall()
        {
            newcomer.Until(() => play.CurrentState == GameManager.GameState.InRun && !play.onTransition, 300);
            play.ActivePlayer!.ForceKill();
        }
    }
}
