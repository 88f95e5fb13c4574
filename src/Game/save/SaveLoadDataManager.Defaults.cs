/*
 * Builds the starting save of a new player in memory and returns it as JSON text, indented only on
 * request. The data is made afresh on each call, so a caller can't change what the next one gets.
 */
using System.Buffers;
using System.Text;

/// <summary>The save of somebody who has never played.</summary>
public partial class SaveLoadDataManager
{
    public string CreateDefaultGameDataJson(bool prettyPrint)
    {
        string json = _json.Write(CreateDefaultGameData());
        if (!prettyPrint) return json;
        // Indenting works on UTF-8 bytes, so the text is encoded for it and decoded again
        // afterwards.
        var text = new ArrayBufferWriter<byte>();
        LocalSaveWriter.Indent(Encoding.UTF8.GetBytes(json), text);
        return Encoding.UTF8.GetString(text.WrittenSpan);
    }

    static GameSaveData CreateDefaultGameData()
    {
        var data = new GameSaveData();
        ServerAuthorityData server = data.server;
        (server.satiety, server.goldenKey, server.dimensionKey) = (50, 3, 3);
        AddMissingHeroes(server);

        ActiveRunData run = data.activeRun;
        run.progress.currentStage = StageType.Prison;
        run.progress.linearStageState = new() { stageType = StageType.Prison, nodesPerStage = 10, defaultFloorsPerNode = 10 };
        run.player.playerId = BuildLegacyPlayerId(PlayerType.Warrior);
        (run.inventory.keys, run.inventory.pickaxes) = (3, 10);
        return data;
    }

    /// <summary>
    /// Heroes that already have a record keep it, so a second call adds nothing. Total is the
    /// excluded end of the loop, so a type numbered between Warrior and Total gets its record
    /// without a change here.
    /// </summary>
    static void AddMissingHeroes(ServerAuthorityData server)
    {
        for (PlayerType type = PlayerType.Warrior; type < PlayerType.Total; type++)
            if (!server.characterProgress.Exists(hero => hero.type == type))
                server.characterProgress.Add(new() { type = type, isUnlocked = IsStartingCharacter(type), unlockedSkinIndices = [0] });
    }
}
