using System.Collections;
using Engine;

/// <summary>
/// Brings the hero into the room that the save names: the first one of a stage, or the one in which the game was
/// closed.
/// </summary>
public sealed class SavedRoom(GameManager game)
{
    public void Enter()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Code outside of this game may come here without having begun a run.
        if (!save.ActiveRun.runInProgress)
            save.BeginRun();
        if (Find(StageManager.Instance, save.Progress) is not { } room)
            return;
        game.Rooms.LeaveFor(room);
        CharacterSpawnData start = RoomChange.StartOf(room, save.Player1.playerType);
        if (game.ActivePlayer is { } hero)
            game.HydrateAndPlace(hero, start, preserveCombatVitals: game.Mode is { KeepsVitals: true });
        else
            game.SpawnPlayerAt(start, -1);
        game.Rooms.ComeInto(room);
        game.Run(Co_Start(room));
    }

    /// <summary>A secret room that can't be built again leaves the hero on the floor that it lies beside.</summary>
    static RoomController? Find(StageManager stage, ProgressSave progress)
    {
        int floor = progress.currentFloorInStage;
        if (progress.inSecretRoom)
        {
            string where = $"baseFloor={floor}, secretType={progress.secretRoomType}";
            if (stage.GetSecretRoom(progress.secretRoomType)?.instantiatedRoom is { IsAlive: true } secret)
            {
                Log.Info($"[SecretRoom] Continue restore into secret room. {where}");
                return secret.Get<RoomController>();
            }
            Log.Warning($"[SecretRoom] Continue restore fell back to base floor room. {where}");
            progress.inSecretRoom = false;
            progress.secretRoomType = RoomType.Empty;
        }
        return stage.GetRoom(floor)?.instantiatedRoom?.Get<RoomController>();
    }

    /// <summary>Nothing begins before the player can see it.</summary>
    IEnumerator Co_Start(RoomController room)
    {
        do yield return null;
        while (TransitionCanvasManager.Instance.IsCovered);
        yield return game.CampBlessings.Co_LayWaiting();
        if (room.IsAlive && game.CurrentRoom == room)
        {
            game.BroadcastRoomStart(room.roomData);
            // If the game was closed between the boss's fall and the end of the stage, the stage ends now.
            if (room.Records.IsCleared)
                game.TryStartFinalRoomAutoClear(room);
        }
    }
}
