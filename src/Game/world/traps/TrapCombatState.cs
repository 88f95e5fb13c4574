/// <summary>Traps that act by themselves sleep whenever nobody fights in their room.</summary>
public static class TrapCombatState
{
    public static bool IsActiveCombat(RoomController? ownerRoom) =>
        ownerRoom is { HasLivingEnemies: true }
        && GameManager.Instance.CurrentState == GameManager.GameState.InRun
        && GameManager.Instance.CurrentRoomPhase == GameManager.RoomPhase.Active
        && GameManager.Instance.CurrentRoom == ownerRoom;
}
