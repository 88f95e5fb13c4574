/// <summary>Traps that act by themselves sleep whenever nobody fights in their room.</summary>
public static class TrapCombatState
{
    public static bool IsActiveCombat(RoomController? ownerRoom) =>
        ownerRoom is { HasLivingEnemies: true }
        && GameManager.InstanceOrNone
            is { CurrentState: GameManager.GameState.InRun, CurrentRoomPhase: GameManager.RoomPhase.Active } game
        && game.CurrentRoom == ownerRoom;
}
