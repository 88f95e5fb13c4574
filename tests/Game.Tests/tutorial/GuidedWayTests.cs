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
        play.MoveToNextFloor();
        driver.StepUntil(() => play is { onTransition: false, CurrentRoom.roomData.floor: 1 }, 10);
        var newcomer = new Newcomer(driver);
        newcomer.Until(() => play.CurrentState == GameManager.GameState.Camp, 200);
        Assert.Equal([BlessTag.Power, BlessTag.Power, BlessTag.Power], newcomer.Line);
        Fall();
        newcomer.Until(() => save.Server.campWakeUpTutorialDone, 100);
        Fall();
        newcomer.Until(() => save.Server.heroPickUpTutorialDone, 100);
        Fall();
        newcomer.Until(() => save.Server.astraContentUnlockTutorialDone, 100);
        newcomer.Until(() => play is { CurrentState: GameManager.GameState.InRun, onTransition: false }, 60);
        Assert.Equal(
        [
            TutorialStepType.WakeUp2, TutorialStepType.Alter, TutorialStepType.Bless, TutorialStepType.Pickaxe, TutorialStepType.AfterPickaxe, TutorialStepType.Bless2, TutorialStepType.AfterBless2, TutorialStepType.Floor2Arrival,
            TutorialStepType.Floor3Arrival, TutorialStepType.AlterActive, TutorialStepType.UnlockCurseSlot, TutorialStepType.Floor3Clear, TutorialStepType.BingoComplete, TutorialStepType.Floor4Clear,
            TutorialStepType.Floor5Arrival, TutorialStepType.Floor6Arrival,
        ], newcomer.Seen.Select(seen => seen.Step).Take(16));
        Assert.Equal(
        [
            TutorialStepType.CampArrival, TutorialStepType.CampBonfireInteract, TutorialStepType.GameOver, TutorialStepType.KarmaShop, TutorialStepType.KarmaShopReturn,
            TutorialStepType.CampWakeUp, TutorialStepType.HeroPickUp, TutorialStepType.AstraContentUnlock,
        ], newcomer.Seen.Select(seen => seen.Step).SkipWhile(step => step != TutorialStepType.CampArrival));
        Assert.Equal((true, true, true, true), (save.Server.campTutorialDone, save.Server.deathTutorialDone, save.Server.karmaTutorialDone, save.GetCharacterProgress(PlayerType.Archer).isUnlocked));
        Assert.Empty(newcomer.Lost);

        void Fall()
        {
            newcomer.Until(() => play is { CurrentState: GameManager.GameState.InRun, onTransition: false }, 100);
            play.ActivePlayer!.ForceKill(); // Whoever plays has one.
        }
    }
}
