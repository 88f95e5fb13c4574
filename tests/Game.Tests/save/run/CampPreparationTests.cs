/*
 * Takes a snapshot of a prepared camp, begins a run of another mode and restores the snapshot,
 * then checks what comes back and what the run leaves behind.
 */
using Xunit;

public sealed class CampPreparationTests
{
    [Fact]
    public void The_camp_comes_back_after_a_run_of_another_mode()
    {
        using SavedGame game = new SavedGame().Load();
        SaveLoadDataManager save = game.Save;
        save.Progress.currentStage = StageType.Camp;
        save.Progress.campBlessSeed = 12;
        save.Runtime.player1.hp = 60;
        save.Runtime.player1.playerType = PlayerType.Kaen;
        // The board names the blessing by its instance id, so slot and blessing have to come back
        // together.
        save.Runtime.bingo3x3[4] = "s";
        save.Runtime.blessings.Add(new() { instanceId = "s", itemId = 1066 });
        SaveLoadDataManager.HubPreparationSnapshot camp = save.CreateHubPreparationSnapshot(includeBlessings: true);
        Runs.Begin(save, mode: GameModeType.GoldenGhoul);
        // Set after the snapshot, so that the end of the test can tell whether restoring
        // overwrites them.
        save.ActiveRun.runRewardMultiplier = 3;
        save.ActiveRun.runRewardScale = 1.5f;
        save.RestoreHubPreparationSnapshot(camp);
        Assert.Equal((GameModeType.Normal, StageType.Camp), (save.CurrentGameMode, save.CurrentStage));
        Assert.Equal(1, save.CurrentFloorInStage);
        Assert.Equal("", save.ActiveRun.runId);
        Assert.Equal(12, save.Progress.campBlessSeed);
        Assert.Equal(60, save.Runtime.player1.hp);
        // Only the runtime type was set above, but the selected one has to agree with it after
        // restoring.
        Assert.Equal(
            (PlayerType.Kaen, PlayerType.Kaen),
            (save.Runtime.player1.playerType, save.Local.selectedPlayerType)
        );
        Assert.Equal("s", save.Runtime.bingo3x3[4]);
        // What the run pays is still to be settled.
        Assert.Equal((3, 1.5f), (save.ActiveRun.runRewardMultiplier, save.ActiveRun.runRewardScale));
        Assert.Equal(1066, Assert.Single(save.Runtime.blessings).itemId);
    }
}
