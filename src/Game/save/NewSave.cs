/// <summary>The save of somebody who has never played.</summary>
public static class NewSave
{
    public static GameSaveData Create()
    {
        var data = new GameSaveData();
        ServerAuthorityData server = data.server;
        // Shown until the server has answered. Its numbers for new accounts stand in content/economy/economy.json.
        server.satiety = 50;
        server.goldenKey = 3;
        server.dimensionKey = 3;
        HeroRecords.AddMissing(server);

        ActiveRunData run = data.activeRun;
        run.progress.currentStage = StageType.Prison;
        run.progress.linearStageState = new()
        {
            stageType = StageType.Prison,
            nodesPerStage = LinearStageState.UsualFloors,
            defaultFloorsPerNode = LinearStageState.UsualFloors,
        };
        run.player.playerId = HeroRecords.IdOf(PlayerType.Warrior);
        run.inventory.keys = LiveRun.FirstKeys;
        run.inventory.pickaxes = LiveRun.FirstPickaxes;
        return data;
    }
}
