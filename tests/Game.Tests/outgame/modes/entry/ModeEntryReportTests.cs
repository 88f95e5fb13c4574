/*
 * Presses the button of a mode that is still locked and checks that a single attempt is reported,
 * with the stage required and the stage reached.
 */
using OutGame.Analytics;
using Xunit;

public sealed class ModeEntryReportTests
{
    [Fact]
    public void Whoever_comes_too_early_is_told_with_the_stage_that_he_lacks()
    {
        var told = new ToldEvents();
        using GameDriver driver = GameDriver.Start("1.Game", journal: new(told));
        driver.WaitForCamp();
        driver.SignIn();
        // With 0 cleared the player stands at stage 1, which is the reported "1".
        SaveLoadDataManager.Instance.Server.highestNormalStageCleared = 0;
        EventModeConfirmPopupUI way = Popups.Get<EventModeConfirmPopupUI>();
        way.Open(GameModeType.IcePuzzle);
        driver.Run(0.6f);
        // Even during a transition the reported reason is the missing stage.
        GameManager.Instance.onTransition = true;
        driver.Click(way.confirmButton);
        driver.Run(0.5f);
        ToldEvent tried = Assert.Single(told.Of(RtEvent.Content), static one =>
            one["phase"] == RtContentPhase.EntryAttempted
        );
        Assert.Equal(
            (RtLockReason.StageRequired, "4", "1"),
            (tried["lock_reason"], tried["required"], tried["current"])
        );
    }
}
