using System.Collections;
using Engine;

/// <summary>
/// The last floor of a run. Once it is won, the run ends by itself after a moment, and the hero can't lose it any more.
/// </summary>
public sealed class FinalFloor(GameManager game)
{
    const float SecondsToLookAround = 3;

    Routine? _clearing;

    /// <summary>
    /// Whether the run ends with this floor. In a classic run, only the last of its stages has such a floor.
    /// </summary>
    public bool IsHere =>
        IsPlayed
        && StageManager.Instance.IsLastFloor(SaveLoadDataManager.Instance.CurrentFloorInStage)
        && StageManager.Instance.IsLastSegment;

    /// <summary>Whether the next floor is such a floor, and a boss waits there.</summary>
    public bool IsBossNext =>
        IsPlayed
        && SaveLoadDataManager.Instance.CurrentFloorInStage + 1 is var next
        && StageManager.Instance is { IsLastSegment: true } stages
        && stages.IsLastFloor(next)
        && stages.GetRoom(next) is { roomType: RoomType.Boss };

    /// <summary>Whether the boss is beaten. If the hero falls now, he has won all the same.</summary>
    public bool IsBossBeaten =>
        IsPlayed && game.CurrentRoom is { IsAlive: true, IsCleared: true, IsDecidedByBoss: true };

    bool IsPlayed => game.CurrentState is GameManager.GameState.InRun or GameManager.GameState.Tutorial;

    /// <summary>Called when a room is won. If the run ends with it, that happens by itself after a moment.</summary>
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
        steering?.Lock(this);
        // He can't step out of a blow that a boss has left behind.
        game.ActivePlayer?.HealthSystem.ApplyImmortal(RoomController.BossGraceSeconds);
        bool hasEnded = false;
        try
        {
            yield return Wait.Seconds(SecondsToLookAround);
            hasEnded = EndsWith(room);
        }
        finally
        {
            // When the stage ends here, the next room lets the player steer again.
            if (!hasEnded)
                steering?.Unlock(this);
        }
        if (hasEnded)
            game.OnStageClear();
    }
}
