using Audio.SFX;
using Engine;

/// <summary>
/// The hidden mine goes down floor by floor: each is the same room, built anew under a cover. Nothing of it is told to
/// the server here.
/// </summary>
public sealed class MineFloors(GameManager game)
{
    bool _isBuilt;

    static bool IsHere =>
        SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.StoneDaily
        || SaveLoadDataManager.Instance.CurrentStage == StageType.StoneDaily;

    /// <summary>
    /// Whether the next floor was built. The room alone doesn't tell, since the floor that the hero has left looks the
    /// same.
    /// </summary>
    bool IsBuilt => _isBuilt && game.CurrentRoom is { IsAlive: true, Type: RoomType.HiddenMine };

    public void GoOn()
    {
        if (game.onTransition || !IsHere)
            return;
        Passage.Lead(game, Build, holdSeconds: 0, Arrive);
        Sfx.Play(SfxId.World_FloorTransition);
    }

    void Build()
    {
        _isBuilt = false;
        try
        {
            UIManager.Instance.ForceCloseAll();
            SaveLoadDataManager save = SaveLoadDataManager.Instance;
            game.BroadcastRoomExit(game.CurrentRoom?.roomData);
            // The rocks are drawn by the run's name, so each floor gets a new one.
            save.ActiveRun.runId = SpecialModeEntry.CreateName(GameModeType.StoneDaily, 0);
            save.ActiveRun.runSeed = 0;
            save.ActiveRun.rngEventSeq = 0;
            save.Progress.rooms.Clear();
            StageManager.Instance.Clear();
            game.StageFlow_BeginNewStage(StageType.StoneDaily);
            game.StartSavedRoom();
            _isBuilt = true;
        }
        catch (Exception problem)
        {
            Log.Error("[HiddenMine] the next floor could not be built", problem);
        }
    }

    /// <summary>If the next floor couldn't be built, the hero goes home.</summary>
    void Arrive()
    {
        if (!IsBuilt)
            game.Defeat.Leave();
        // The belt counts from 0 again on each floor, so the player is told that his finds aren't lost.
        else if (HiddenMineLocalState.HasVisitRewards())
            InGameMessageManager.Instance.ShowLocalizedMessage(
                "mine.packed",
                game.ActivePlayer?.Object,
                InGameMessageManager.Good
            );
    }
}
