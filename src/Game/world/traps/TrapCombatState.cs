/// <summary>Says whether there is a fight in a room. Most traps do nothing without one.</summary>
public static class TrapCombatState
{
    public static bool IsActiveCombat(RoomController? ownerRoom) =>
        ownerRoom is { HasLivingEnemies: true }
        && GameManager.Instance.CurrentState == GameManager.GameState.InRun
        && GameManager.Instance.CurrentRoomPhase == GameManager.RoomPhase.Active
        && GameManager.Instance.CurrentRoom == ownerRoom;
}
