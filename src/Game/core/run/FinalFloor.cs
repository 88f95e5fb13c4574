using System.Collections;
using Engine;

/// <summary>
/// The last floor of a run. Once it is won nobody has to look for the exit, and nobody can lose any more.
/// </summary>
public sealed class FinalFloor(GameManager game)
{
    const float SecondsToLookAround = 3;

    Routine? _clearing;

    /// <summary>Nothing comes after this floor. A classic run goes on behind its bosses.</summary>
    public bool IsHere =>
        IsPlayed
        && StageManager.Instance.IsLastFloor(SaveLoadDataManager.Instance.CurrentFloorInStage)
        && StageManager.Instance.IsLastSegment;

    /// <summary>The boss is beaten, so a hero who falls now has won all the same.</summary>
    public bool IsBossBeaten =>
        IsPlayed
        && game.CurrentRoom is { IsAlive: true, IsCleared: true } room
        && (room.Type == RoomType.Boss || room.IsWaveBossRoom);

    bool IsPlayed => game.CurrentState is GameManager.GameState.InRun or GameManager.GameState.Tutorial;

    /// <summary>Soon the stage ends by itself.</summary>
    public void Won(RoomController room)
    {
        if (EndsWith(room) && _clearing is null or { HasEnded: true })
            _clearing = game.Run(Co_Clear(room));
    }

    public void FallVictorious()
    {
        if (!IsBossBeaten)
            return;
        game.onGameStop = true;
        game.OnStageClear();
    }

    bool EndsWith(RoomController room) =>
        room is { IsAlive: true, IsCleared: true, IsWaveBattleRoom: false }
        && room == game.CurrentRoom
        && game is { onTransition: false, CurrentState: GameManager.GameState.InRun }
        && IsHere;

    IEnumerator Co_Clear(RoomController room)
    {
        PlayerController? steering = game.ActivePlayer?.thisController;
        steering?.SetExternalInputLock(true);
        bool hasEnded = false;
        try
        {
            yield return Wait.Seconds(SecondsToLookAround);
            hasEnded = EndsWith(room);
        }
        finally
        {
            // After a clear the next room gives the hero back.
            if (!hasEnded)
                steering?.SetExternalInputLock(false);
        }
        if (hasEnded)
            game.OnStageClear();
    }
}
