using Xunit;

public sealed class WakingTourTests
{
    /// <summary>It is lit with the rest of the piece, and nobody waits until he may press.</summary>
    [Fact]
    public void The_first_press_on_the_lit_button_wears_the_piece()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForCamp();
        Assert.True(driver.Find<TutorialManager>().StartTutorialSequence(TutorialStepType.CampWakeUp, driver.Find<GameManager>().ActivePlayer!.Object, forceStart: true)); // He stands in his camp.
        EquipUI bag = Popups.Get<EquipUI>();
        new Newcomer(driver).Until(() => driver.Game.Scenes.Find<ScreenPointer>()?.Found is { } lit && lit.Object == bag.selectionPanel.Object, 60);
        driver.Run(0.4f);
        driver.Click(bag.equipButton);
        driver.Run(1);
        Assert.Contains(driver.Find<SaveLoadDataManager>().Server.equipment, static piece => piece.isEquipped);
    }
}
